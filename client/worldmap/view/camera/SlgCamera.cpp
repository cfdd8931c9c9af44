/*
 * Steers whichever engine camera is bound by passing each event on to a list of components, in the
 * order of the archetype. BindCamera and ChangeCamera share one path: unbind the old camera, set
 * the new one with its transform, run the bind pass, then tell the facade listeners. Profile and
 * mode changes are passes over the same list, and a pass stops having effect once a callback has
 * chosen another profile or mode. Unbinding clears the camera and its transform but keeps the
 * profile.
 */
#include "worldmap/view/camera/SlgCamera.h"

#include "facade/Cam.h"
#include "host/assets/BuiltIn.h"
#include "host/base/Format.h"
#include "host/draw/Camera.h"
#include "host/draw/post/Volume.h"
#include "host/objects/GameObject.h"
#include "host/objects/Scene.h"
#include "render/camera/CameraMgr.h"
#include "worldmap/view/camera/CameraControlCommandQueueComponent.h"
#include "worldmap/view/camera/CameraControlComponent.h"
#include "worldmap/view/camera/CameraLodComponent.h"
#include "worldmap/view/camera/CameraMovementComponent.h"
#include "worldmap/view/camera/CameraPostEffectComponent.h"
#include "worldmap/view/camera/CameraProfileComponent.h"
#include "worldmap/view/camera/Facade.h"
#include "worldmap/view/camera/TouchBridgeComponent.h"
#include "worldmap/view/environment/AmbientMgr.h"

namespace Velkin::BigSceneFx {

using SlgGame::CameraMgr;
using SlgGame::Facade::Cam;

const SlgCameraArchetype& DefaultSlgCameraArchetypes::EmptyCamera() {
  static const auto* empty = new SlgCameraArchetype;
  return *empty;
}

const SlgCameraArchetype& DefaultSlgCameraArchetypes::StandardCamera() {
  static const auto* standard = new SlgCameraArchetype({&TypeOf<TouchBridgeComponent>(), &TypeOf<CameraProfileComponent>(),
                                                        &TypeOf<CameraControlCommandQueueComponent>(),
                                                        &TypeOf<CameraControlComponent>(), &TypeOf<CameraMovementComponent>(),
                                                        &TypeOf<CameraLodComponent>(), &TypeOf<CameraPostEffectComponent>()});
  return *standard;
}

// Reads the count anew at each step, so a visit may lengthen the list without breaking the loop.
// The cast skips components of other kinds.
template <class Do>
void SlgCamera::ForEach(Do visit) const {
  for (int i = 0; i < ComponentCount(); ++i)
    if (auto* component = dynamic_cast<CameraComponent*>(GetComponentByIndex(i))) visit(*component);
}

SlgCamera::SlgCamera(const SlgCameraArchetype& archetype) : ArchetypeComponentContainer(archetype) {
  archetype.InitializeContainer(*this);
}

void SlgCamera::Start() {
  // The flag starts out true, so the first Start goes through as well; a second one without a
  // Dispose between them does nothing.
  if (std::exchange(_disposed, false)) ArchetypeComponentContainer::Start();
}

// Unbinds first, so that components get OnCameraUnBind before OnDestroy. The engine camera lives
// on. A repeated call finds nothing to unbind but runs OnDestroy again, which the components have
// to bear.
void SlgCamera::Dispose() {
  _disposed = true;
  UnBindCamera(false);
  ForEach([](CameraComponent& component) { component.OnDestroy(); });
}

host::Camera* SlgCamera::Camera() const { return _camera; }
void SlgCamera::Camera(host::Camera* camera) { _camera = camera; }
host::Transform* SlgCamera::CameraTransform() const { return _cameraTransform; }
void SlgCamera::CameraTransform(host::Transform* transform) { _cameraTransform = transform; }

void SlgCamera::Bind(host::Camera* camera) {
  _camera = camera;
  _cameraTransform = camera->transform();
  ForEach([](CameraComponent& component) { component.OnCameraBind(); });
  // That has switched on also those that a timeline or a path does without.
  if (CameraControlMode mode = ControlMode(); mode != CameraControlMode::StandardSlg) OnCameraControlModeChanged(mode);
}

void SlgCamera::BindCamera(host::Camera* camera) {
  if (camera && camera == Camera()) return;
  UnBindCamera(true);
  Bind(CreateDefCamera(camera));
  Facade::Camera::OnCameraBind(Camera());
  Cam::OnBigSceneCameraChanged(Camera());
}

void SlgCamera::ChangeCamera(host::Camera* newCamera) {
  if (newCamera && newCamera == Camera()) return;
  host::Camera* camera = newCamera ? newCamera : CameraMgr::Inst().DefaultSceneCamera();
  // Raised just on the way back with null, for the camera being left; the default that takes over
  // gets no AddBaseCamera below.
  if (!newCamera && Camera() && camera != Camera()) Cam::RemoveBaseCamera(Camera());
  if (!camera) return BindCamera(nullptr);
  UnBindCamera(false);
  Bind(camera);
  if (newCamera) Cam::AddBaseCamera(camera);
  Cam::OnBigSceneCameraChanged(camera);
}

void SlgCamera::UnBindCamera(bool destroy) {
  if (!_camera) return;
  // Components and listeners are told while the camera is still set, so they can undo what they
  // did to it.
  ForEach([](CameraComponent& component) { component.OnCameraUnBind(); });
  Facade::Camera::OnCameraUnBind();
  // Asked again, since one of the calls above may have destroyed or cleared the camera.
  if (destroy && _camera) host::Destroy(_camera->gameObject());
  _camera = nullptr;
  _cameraTransform = nullptr;
}

host::Camera* SlgCamera::CreateDefCamera(host::Camera* camera) {
  if (!camera) {
    camera = host::GameObject::Create("")->AddComponent<host::Camera>();
    camera->gameObject()->Tag("MainCamera");
  }
  host::GameObject* object = camera->gameObject();
  object->Name("default_camera");
  object->Layer(0);
  camera->RendererIndex(1);
  camera->RenderPostProcessing(true);
  camera->VolumeLayerMask(1);
  camera->CullingMask(0);
  camera->Depth(-1);
  camera->Clear(host::ClearFlags::Skybox);

  auto* volume = object->GetOrAddComponent<host::Volume>();
  volume->IsGlobal(true);
  volume->SharedProfile(host::BuiltIn::Load<host::VolumeProfile>("PostProcessing/MainPost"));
  host::Scene::DontDestroyOnLoad(object);
  return camera;
}

void SlgCamera::SetCameraRendering(bool enable, int32_t cullingMask) {
  if (!_camera) return;
  const AmbientProfiles* ambient = enable ? AmbientMgr::Inst().CurrentProfile() : nullptr;
  // The mask applies whether rendering is enabled or not; -1 turns into all bits set.
  _camera->CullingMask(unsigned(cullingMask));
  AmbientProfiles::RequestTextures(*_camera, ambient);
  _camera->RenderPostProcessing(enable && CameraMgr::Inst().EnablePostProcessing());
}

bool SlgCamera::IsSceneMgrCulling() const {
  // A profile alone isn't enough: after BindCamera(nullptr) the old profile is still set, but the
  // new camera's mask of 0 makes this false.
  return _curProfile && _curProfile->isBigSceneProfile && _camera && _camera->Enabled() && _camera->CullingMask() != 0;
}

bool SlgCamera::RaycastPlanePos(const host::Ray& ray, Vec3& hitPos) const {
  auto* control = GetComponent<CameraControlComponent>();
  return control && control->RaycastPlanePos(ray, hitPos);
}

CameraControlMode SlgCamera::ControlMode() const {
  auto* control = GetComponent<CameraControlComponent>();
  return control ? control->CurrentMode() : CameraControlMode::None;
}

// Both of these cancel flights, whose callbacks may apply the next profile or choose the next mode. That counts then.
void SlgCamera::OnCameraProfileApply(const std::shared_ptr<CameraProfile>& profile) {
  // Set before the pass, so that a callback that applies another profile shows as a difference.
  // Say A is being applied and the second component's Enable applies B: B gets a whole pass of its
  // own, and the rest of A's pass does nothing.
  _curProfile = profile;
  ForEach([&](CameraComponent& component) {
    if (_curProfile != profile) return;
    const auto& saved = profile->snapshot;
    std::string name = host::FullName(typeid(component));
    // Only a saved false turns a component off; without a snapshot, or without an entry for this
    // type, it goes on.
    component.Enable(!saved || !saved->ComponentEnable.contains(name) || saved->ComponentEnable.at(name));
    if (_curProfile == profile) component.OnCameraProfileApply(profile);
  });
  // Some go by the mode, which may not be that in which the profile was saved.
  if (_curProfile == profile && GetComponent<CameraControlComponent>()) OnCameraControlModeChanged(ControlMode());
}

void SlgCamera::OnCameraControlModeChanged(CameraControlMode mode) {
  // Compares with the mode at the start of the pass; once a callback has chosen another, the
  // remaining components are skipped.
  ForEach([&, current = ControlMode()](CameraComponent& component) {
    if (ControlMode() == current) component.OnCameraControlModeChanged(mode);
  });
}

void SlgCamera::SaveCameraCurrentState(CameraProfile& profile) const {
  // Replaces a former snapshot altogether. Without a control component it ends up with the enabled
  // flags alone.
  CameraProfile::StateSnapshot& saved = profile.snapshot.emplace(CameraProfile::StateSnapshot{});
  ForEach([&](CameraComponent& component) { saved.ComponentEnable[host::FullName(typeid(component))] = component.Enable(); });
  auto* control = GetComponent<CameraControlComponent>();
  if (!control) return;
  control->SaveCameraCurrentState(saved);
  saved.lastSaveRotation = control->RotationEuler();
  saved.lastSaveViewPos = control->ViewPos();
  saved.lastSaveViewDist = control->ViewDist();
  // The transform's place can differ from the computed one, which stands in when no camera is
  // bound.
  saved.lastSaveCameraPosition = _cameraTransform ? _cameraTransform->Position() : control->Context().FinalCameraPos();
}

std::string SlgCamera::GetDebugString() const {
  std::string text;
  ForEach([&](CameraComponent& component) {
    text += Format("{0} Enable:{1} {2}\n", host::FullName(typeid(component)), component.Enable(), component.GetDebugString());
  });
  return text;
}

}  // namespace Velkin::BigSceneFx
