/*
 * Ties a scene's camera components to one of the engine's cameras. Modifiers register with the
 * controller when they start; an update runs the components first and then lets the controller
 * place the camera. Entering a scene wraps a camera and tells the components, and switching or
 * restoring may replace them all. Replaced components are kept until the next update, since one of
 * them may have asked for the change.
 */
#include "scene/cameras/VlkCamera.h"

#include "host/draw/Camera.h"
#include "host/objects/GameObject.h"
#include "host/objects/Scene.h"
#include "scene/base/Services.h"

namespace Velkin::Camera {

// The camera names its controller only after its components have started.
void ICameraOffsetModifier::Start() {
  if (auto* controller = Owner()->GetComponent<ICameraControllerComponent>()) controller->RegisterCameraOffsetModifier(this);
}

void ICameraOffsetModifier::OnDestroy() {
  if (auto* controller = Owner()->GetComponent<ICameraControllerComponent>()) controller->RemoveCameraOffsetModifier(this);
}

void VlkCameraControllerComponent::RegisterCameraOffsetModifier(ICameraOffsetModifier* modifier) {
  // Starting twice must not make a modifier count twice in the sum.
  if (std::ranges::find(offsetModifier, modifier, &Ref<ICameraOffsetModifier>::get) == offsetModifier.end())
    offsetModifier.emplace_back(modifier);
}

void VlkCameraControllerComponent::RemoveCameraOffsetModifier(ICameraOffsetModifier* modifier) {
  std::erase_if(offsetModifier, [&](const auto& one) { return one.get() == modifier; });
}

Vec3 VlkCameraControllerComponent::CameraOffset() const {
  Vec3 offset(0);
  for (ICameraOffsetModifier* modifier : offsetModifier)
    if (modifier && modifier->Enable()) modifier->UpdateCameraOffset(offset);
  return offset;
}

}  // namespace Velkin::Camera

using Velkin::Camera::ICameraControllerComponent;
using Velkin::Camera::VlkCameraComponent;
using Velkin::Common::Archetype;

namespace VelkinImpl::Camera {

// The components start before a camera is wrapped, so a Start that asks for its position gets the
// std::logic_error of Wrapped.
SceneCamera::SceneCamera(const Archetype* archetype) : BaseUpdatedContainer(archetype, Unstarted()), originalArchetype(archetype) {
  Start();
  camController = GetComponent<ICameraControllerComponent>();
}

host::Camera* SceneCamera::Camera() const { return _camera; }

host::Camera& SceneCamera::Wrapped() const {
  if (!_camera) throw std::logic_error("The scene has no camera");
  return *_camera;
}

int SceneCamera::CameraCullingMask() const { return _camera ? int(_camera->CullingMask()) : cullMask; }

// Without a camera the mask is only remembered, and Wrap overwrites it with that of the next
// camera.
void SceneCamera::CameraCullingMask(int mask) {
  cullMask = mask;
  if (_camera) _camera->CullingMask(unsigned(mask));
}

bool SceneCamera::IsActive() const { return Wrapped().Enabled(); }
void SceneCamera::IsActive(bool active) { Wrapped().Enabled(active); }
host::Vec3 SceneCamera::Position() const { return Wrapped().transform()->Position(); }
void SceneCamera::Position(const Vec3& position) { Wrapped().transform()->Position(position); }
host::Quat SceneCamera::Rotation() const { return Wrapped().transform()->Rotation(); }
void SceneCamera::Rotation(const host::Quat& rotation) { Wrapped().transform()->Rotation(rotation); }

void SceneCamera::Wrap(host::Camera* camera) {
  _camera = camera;
  if (camera) cullMask = int(camera->CullingMask());
}

void SceneCamera::SwitchCamera(host::Camera* camera, const Archetype* newArchetype) {
  // Checked before anything changes, so a failed switch leaves camera and components as they were.
  if (!camera) throw std::invalid_argument("SwitchCamera needs a camera");
  Wrap(camera);
  if (newArchetype) ChangeArchetype(newArchetype);
}

void SceneCamera::RestoreCamera() {
  Wrap(oriCamera);
  ChangeArchetype(originalArchetype);
}

// All components take their leave before any is retired, because a modifier's OnDestroy still
// looks for the controller among them. The new controller is set before OnEnter, so that the new
// components can ask for it there.
void SceneCamera::ChangeArchetype(const Archetype* archetype) {
  ForEach([](VlkCameraComponent& component) {
    component.OnLeave();
    component.OnDestroy();
  });
  camController = nullptr;
  Retire();
  resetArchetype(archetype);
  camController = GetComponent<ICameraControllerComponent>();
  ForEach([](VlkCameraComponent& component) { component.OnEnter(); });
}

void SceneCamera::Update() {
  // Only now are the components replaced since the last update released; doing it during the
  // change could destroy the one whose Update is running.
  retired.clear();
  BaseUpdatedContainer::Update();
  // The controller is read after the components' updates, as these may have replaced it. One that
  // was not started is still disabled and places nothing, unless it enabled itself.
  if (_camera && camController && camController->Enable()) camController->UpdateCameraTransform();
}

void SceneCamera::Enter(host::Camera* camera) {
  oriCamera = camera;
  Wrap(camera);
  // With no camera neither the listeners nor the components hear of the scene.
  if (!camera) return Velkin::Scenes::Base::LogError("Not find Main Camera...");
  onMainCameraReseted_(this);
  ForEach([](VlkCameraComponent& component) { component.OnEnter(); });
}

void SceneCamera::OnLeaveScene() {
  ForEach([](VlkCameraComponent& component) { component.OnLeave(); });
}

// Destroys the camera of the scene before only if it is still the one that was entered with; one
// that came by SwitchCamera is left alone. In the constructor there is none yet.
void VlkCamera::OnEnterScene() {
  // At once, or it would be found again, and be gone at the end of the frame.
  if (_camera && _camera.Same(oriCamera)) host::DestroyNow(_camera->gameObject());
  host::Camera* main = host::Camera::Main();
  Enter(main ? main : CreateDefCamera());
}

host::Camera* VlkCamera::CreateDefCamera() {
  auto* object = host::GameObject::Create("default_camera");
  object->Tag("MainCamera");
  auto* camera = object->AddComponent<host::Camera>();
  camera->CullingMask(0);
  // It outlives the loading of scenes, until OnEnterScene destroys it in favour of another.
  host::Scene::DontDestroyOnLoad(object);
  return camera;
}

void SubSceneCamera::OnEnterScene(host::GameObject* sceneRoot) {
  host::Camera* camera = UserSceneCamera ? sceneRoot->GetComponentInChildren<host::Camera>() : host::Camera::Main();
  if (camera)
    own_ = {camera->CullingMask(), camera->Enabled(), camera->transform()->LocalPosition(), camera->transform()->LocalRotation()};
  Enter(camera);
}

void SubSceneCamera::OnLeaveScene() {
  // The components go first, so that whatever they do on leaving is overwritten by the saved
  // state. That goes back to the camera entered with, even if another was switched to since.
  SceneCamera::OnLeaveScene();
  if (!UserSceneCamera || !oriCamera) return;
  oriCamera->CullingMask(own_.mask);
  oriCamera->Enabled(own_.active);
  oriCamera->transform()->LocalPosition(own_.position);
  oriCamera->transform()->LocalRotation(own_.rotation);
}

}  // namespace VelkinImpl::Camera
