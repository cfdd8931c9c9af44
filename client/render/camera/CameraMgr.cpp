/*
 * Keeps a list of base cameras and makes one of them the main one. Requests arrive through the
 * events that Listen wires up; adding or removing a base camera leads to SetMainCamera, which
 * switches the camera on, settles the screens' camera, applies the quality and then announces the
 * change. The screens' camera is either an overlay in the main camera's stack or a base camera by
 * itself, and UseUICameraIgnoreScale moves it between the two. Overlay calls work on
 * _currentMainCamera, so that must be set before them.
 */
#include "render/camera/CameraMgr.h"

#include "ecs/rendering/SceneHelper.h"
#include "engine/core/D.h"
#include "facade/Cam.h"
#include "facade/Castle.h"
#include "facade/Game.h"
#include "facade/Quality.h"
#include "facade/Wiring.h"
#include "facade/ZDebug.h"
#include "game/GameState.h"
#include "host/draw/Camera.h"
#include "host/draw/post/PostEffects.h"
#include "host/draw/post/Volume.h"
#include "host/objects/GameObject.h"
#include "render/passes/MaskBlurAndDesaturate.h"
#include "render/quality/QualityMod.h"
#include "ui/framework/FrameMgr.h"
#include "worldmap/view/camera/Facade.h"

using host::Camera;
using VlkGame::D;

namespace SlgGame {
namespace {

using Cameras = std::vector<Ref<Camera>>;

Camera* UICamera() { return VlkGame::FrameMgr::Inst().UICamera(); }

bool Holds(const Cameras& cameras, const Camera* camera) { return std::ranges::count(cameras, camera, &Ref<Camera>::get); }

void Remove(Cameras& cameras, const Camera* camera) {
  // Entries that have become empty go too, whichever camera is asked for.
  std::erase_if(cameras, [&](const Camera* listed) { return !listed || listed == camera; });
}

void Switch(Camera& camera, bool on) {
  camera.Enabled(on);
  camera.gameObject()->SetActive(on);
}

}  // namespace

bool CameraMgr::isInnerCityCamera = false, CameraMgr::isZoomCamera = false, CameraMgr::IsCardBattleCamera = false;

CameraMgr& CameraMgr::Inst() {
  static auto* inst = new CameraMgr;
  return *inst;
}

void CameraMgr::Start() {
  Listen(true);
  Facade::Cam::GetMainCamera = {this, &CameraMgr::OnGetMainCamera};
  // Takes the same way as any other base camera, so the present main one is switched off and the
  // change is announced.
  Facade::Cam::RevertoToDefaultCamera = [this] {
    if (_defaultCamera) OnAddBaseCamera(_defaultCamera);
  };
  if (Camera* main = Camera::Main()) OnAddBaseCamera(main);
  // Follows the main camera, whose stack the screens' camera is taken out of here if it was put
  // there.
  UseUICameraIgnoreScale(true);
}

void CameraMgr::Dispose() {
  Listen(false);
  Facade::Cam::GetMainCamera = nullptr;
  Facade::Cam::RevertoToDefaultCamera = nullptr;
  isInnerCityCamera = isZoomCamera = IsCardBattleCamera = false;  // a restart leads to none of these scenes
  _enablePostProcessing = true;
}

void CameraMgr::Listen(bool on) {
  // Start and Dispose share this list, so an event added here is both hooked up and let go.
  const Wiring wire{on};
  using Facade::Cam;
  wire(Cam::AddOverlayCamera, {this, &CameraMgr::OnAddOverlayCamera});
  wire(Cam::RemoveOverlayCamera, {this, &CameraMgr::OnRemoveOverlayCamera});
  wire(Cam::AddBaseCamera, {this, &CameraMgr::OnAddBaseCamera});
  wire(Cam::RemoveBaseCamera, {this, &CameraMgr::OnRemoveBaseCamera});
  wire(Velkin::BigSceneFx::Facade::Camera::OnCameraBind, {this, &CameraMgr::OnGotDefaultCamera});
  wire(Facade::Quality::OnQualitySettingChanged, {this, &CameraMgr::OnQualityChanged});
  wire(Cam::ChangeCameraState, {this, &CameraMgr::ApplyCameraQuality});
}

void CameraMgr::IsInnerCityCamera(bool inner) {
  if (inner != isInnerCityCamera) Facade::Game::EnterOrOutCity(inner);
  isInnerCityCamera = inner;
}

void CameraMgr::IsZoomCamera(bool zoom) {
  isZoomCamera = zoom;
  // The call stack is gathered only in debug mode and when someone has hooked up the log.
  if (Facade::ZDebug::IsDebug && Facade::Build::AddIsZoomCameraLog) Facade::Build::AddIsZoomCameraLog(zoom, host::StackText());
}

Camera* CameraMgr::CurrentMainCamera() const { return _currentMainCamera; }
Camera* CameraMgr::OnGetMainCamera() const { return _currentMainCamera ? _currentMainCamera.get() : Camera::Main(); }
Camera* CameraMgr::DefaultSceneCamera() const { return _defaultCamera; }

void CameraMgr::OnGotDefaultCamera(Camera* camera) {
  if (!camera) return D::Error("OnGotDefaultCamera is null!");
  OnAddBaseCamera(camera);
  // Set here as well, because OnAddBaseCamera returns early for a camera that is already the main
  // one and listed. The default camera bound before loses its protection from removal with this
  // line.
  ECS::SceneHelper::Camera = _defaultCamera = camera;
}

void CameraMgr::OnAddBaseCamera(Camera* camera) {
  if (!camera) return D::Error("[CameraMgr.OnAddBaseCamera] arg is null!");
  // One that was removed last stays the main one in name, switched off.
  if (camera == _currentMainCamera && Holds(_baseCameraList, camera)) return;
  // May be the very camera that is being added, if it was removed last; SetMainCamera then
  // switches it on again.
  if (_currentMainCamera) Switch(*_currentMainCamera, false);
  // A camera listed already keeps its place, so becoming the main one again doesn't move it to the
  // end.
  if (!Holds(_baseCameraList, camera)) _baseCameraList.emplace_back(camera);
  SetMainCamera(*camera);
}

void CameraMgr::OnRemoveBaseCamera(Camera* camera) {
  if (!camera) return D::Error("[CameraMgr.OnRemoveBaseCamera] arg is null!");
  // The default camera is left as it is, listed and with its overlays, even when it is the main
  // one.
  if (IsDefaultCamera(camera)) return;
  Switch(*camera, false);
  camera->Overlays().clear();
  Remove(_baseCameraList, camera);
  // Removing a camera in the background leaves the main one alone. The search for a successor is
  // for when the main one itself goes or no longer exists.
  if (_currentMainCamera && camera != _currentMainCamera) return;
  // The last listed follows: with A, B and C listed, removing the main C brings back B. Remove has
  // just dropped the empty entries, so the last one can be dereferenced.
  if (!_baseCameraList.empty()) SetMainCamera(*_baseCameraList.back());
  else if (GameState::CurrentState() == GameState::NORMAL) D::Error("[CameraMgr.OnRemoveBaseCamera] not found camera!!!!!");
}

void CameraMgr::SetMainCamera(Camera& camera) {
  Switch(camera, true);
  camera.gameObject()->Tag("MainCamera");
  // Must come before the overlay calls below, which change the stack of _currentMainCamera.
  _currentMainCamera = &camera;
  camera.Antialiasing(host::AntialiasingMode::None);
  // The new main camera has a stack of its own, so the screens' camera is entered there if it is
  // an overlay. Other overlays of the former main camera don't move over.
  if (UICamera() && UICamera()->IsOverlay()) OnAddOverlayCamera(UICamera());
  else SetBaseUICamera(false, false);
  ApplyCameraQuality(&camera);
  ECS::SceneHelper::Camera = &camera;
  // Comes last, so that listeners find the stack, the quality and SceneHelper already set for the
  // new camera.
  Facade::Cam::OnMainCameraChanged(&camera);
}

// Makes the screens' camera a base camera. Without setFlag, the choice about the render scale
// stays as it was.
void CameraMgr::SetBaseUICamera(bool setFlag, bool ignoreScale) {
  Camera* ui = UICamera();
  if (!ui) return;
  // Taken out of the stack first, so that it isn't listed as an overlay once it is a base camera.
  OnRemoveOverlayCamera(ui);
  ui->AllowHdr(false);
  ui->IsOverlay(false);
  if (!setFlag) return;
  useUICameraIgnoreScale = ignoreScale;
  ui->IgnoreRenderScale(ignoreScale);
}

void CameraMgr::UseUICameraIgnoreScale(bool ignore) {
  if (std::exchange(useUICameraIgnoreScale, ignore) == ignore) return;
  if (ignore) SetBaseUICamera(true, true);
  else if (_currentMainCamera) OnAddOverlayCamera(UICamera());
}

void CameraMgr::OnAddOverlayCamera(Camera* camera) {
  if (!camera) return;
  if (!_currentMainCamera) return D::Error("[CameraMgr.OnAddOverlayCamera] there is no main camera for {0}", camera->Name());
  // This and the lines below turn back what SetBaseUICamera set on the screens' camera. They also
  // run for one that is in the stack already.
  camera->AllowHdr(true);
  camera->RequiresColorTexture(false);
  camera->RequiresDepthTexture(false);
  camera->IsOverlay(true);
  camera->IgnoreRenderScale(false);
  Cameras& stack = _currentMainCamera->Overlays();
  // A newcomer goes in before the last entry: X and the screens' camera become X, the newcomer,
  // the screens' camera. The screens' camera itself, or the first overlay, goes to the end.
  if (!Holds(stack, camera)) stack.emplace(stack.end() - (stack.empty() || camera == UICamera() ? 0 : 1), camera);
}

void CameraMgr::OnRemoveOverlayCamera(Camera* camera) {
  if (_currentMainCamera) Remove(_currentMainCamera->Overlays(), camera);
}

void CameraMgr::EnablePostProcessing(bool enable) {
  _enablePostProcessing = enable;
  for (Camera* camera : _baseCameraList)
    if (camera) camera->RenderPostProcessing(enable);
  // The main camera may have left the list, when it was the last to be removed, so it is served
  // separately.
  if (_currentMainCamera) _currentMainCamera->RenderPostProcessing(enable);
}

void CameraMgr::OnQualityChanged() {
  for (Camera* camera : _baseCameraList) ApplyCameraQuality(camera);
  // Separate for the same reason as in EnablePostProcessing; null is passed over.
  ApplyCameraQuality(_currentMainCamera);
}

void CameraMgr::ApplyCameraQuality(Camera* camera) {
  if (!camera) return;
  camera->RenderPostProcessing(_enablePostProcessing);
  auto* volume = camera->GetComponent<host::Volume>();
  // Without a volume, only the switch for post processing applies.
  if (!volume) return;
  const auto& quality = QualityMod::Inst().CurrentQuality;
  auto allow = [&](const Type& type, bool QualityInfo::* enabled) {
    // An effect missing from the profile is skipped. While no CurrentQuality is set, the effects
    // that are present are turned off.
    if (host::VolumeComponent* effect = volume->Profile().Get(type)) effect->active = quality && *quality.*enabled;
  };
  allow(TypeOf<host::Bloom>(), &QualityInfo::enableBloom);
  allow(TypeOf<host::DepthOfField>(), &QualityInfo::enableDepthOfField);
  allow(TypeOf<MaskBlurAndDesaturate>(), &QualityInfo::enableMaskBlurAndDesaturate);
}

}  // namespace SlgGame
