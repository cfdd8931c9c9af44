/*
 * Corrects the camera's height against the terrain in two ways. While the camera is low, Update
 * lifts it through the context's scene height offset; when a drag or zoom ends, it has the
 * standard controller ease the view to the sampled ground height. Start must run first, as the
 * other methods use its pointers unchecked, and both corrections need the lod profile of a big
 * scene.
 */
#include "worldmap/view/camera/controllers/CameraWithHeightController.h"

#include "game/GameState.h"
#include "host/base/Numbers.h"
#include "host/draw/Camera.h"
#include "worldmap/view/ActiveMap.h"
#include "worldmap/view/camera/CameraControlComponent.h"
#include "worldmap/view/camera/SlgCamera.h"
#include "worldmap/view/camera/controllers/StandardSlgCameraController.h"

namespace Velkin::BigSceneFx {

void CameraWithHeightController::Start(SlgCamera* owner) {
  _control = owner->GetComponent<CameraControlComponent>();
  _slgController = _control->GetController<StandardSlgCameraController>();
  Enable(true);
}

void CameraWithHeightController::OnCameraProfileApply(const std::shared_ptr<CameraProfile>& profile) {
  _terrainFlat = profile->terrainFlat;
  // Other scenes have no ground to keep above, but the map comes back after them.
  _lodProfiles = profile->isBigSceneProfile ? profile->lodProfile : nullptr;
  if (!_lodProfiles) _control->Context().CameraPos_SceneHeightOffset(Vec3(0));
  _lastCameraPosCache = Vec3(0);
}

// The camera stays where it is, but nothing else may be lifted by what stood in its way here.
void CameraWithHeightController::OnDisable() {
  CameraControllerContext& context = _control->Context();
  context.CameraPos(context.FinalCameraPos());
  context.CameraPos_SceneHeightOffset(Vec3(0));
  _lastCameraPosCache = Vec3(0);
}

void CameraWithHeightController::Update(CameraControllerContext& context) {
  if (!_slgController->Enable() || context.IsMoving || SlgGame::GameState::HomeState() != SlgGame::EHomeState::OutHome) return;
  if (!LoadedScene()) return;
  Vec3 camera = context.CameraPos();
  float baseHeight = camera.y - _terrainFlat;
  bool low = _lodProfiles && baseHeight < _lodProfiles->CheckMountainCollideHeightThreshold;
  // The length is squared, so the ground is looked up again only after a move of more than 0.3
  // units.
  if (host::SqrLength(camera - _lastCameraPosCache) > 0.09f) {
    _lastCameraPosCache = camera;
    // A camera that has jumped up from there isn't lifted any more.
    low ? Update_AvoidEnterGround(context, baseHeight) : context.CameraPos_SceneHeightOffset(Vec3(0));
  }
  float zoom = std::abs(context.TouchZoomOffset());
  // True in the one frame where the offset dies away: 0.02 before and 0 now ends a zoom, 0 and 0
  // doesn't.
  bool zoomEnded = std::exchange(_lastTouchZoomOffset, zoom) >= 1e-5f && zoom <= 1e-5f;
  if (low && (context.IsDragEnd || zoomEnded)) Update_BestFlat();
}

void CameraWithHeightController::Update_AvoidEnterGround(CameraControllerContext& context, float) {
  constexpr float kClearance = 0.1f;
  Scene* scene = LoadedScene();
  float ground = BigMapConst::TerrainFlat;
  bool known = scene && scene->GetMaxHeightWithRandom(_lastCameraPosCache.x, _lastCameraPosCache.z, 2, 4, ground);
  // std::max below would let a NaN through, since comparing with it is false.
  if (std::isnan(ground)) ground = BigMapConst::TerrainFlat;
  // With the camera at 5 and the ground at 5.3 the lift is 0.1 + 0.3 = 0.4; at 6 the sum is
  // negative and nothing is lifted.
  context.CameraPos_SceneHeightOffset({0, known ? std::max(kClearance - (_lastCameraPosCache.y - ground), 0.0f) : 0, 0});
}

void CameraWithHeightController::Update_BestFlat() {
  float flat = CalcBestFlat();
  if (flat < _terrainFlat) return;
  auto quarters = [](float height) { return host::RoundToInt(height * 4); };
  // Heights count as equal within a quarter step, so small differences start no motion: 10.05 and
  // 10.1 both give 40, while 10.2 gives 41.
  if (quarters(flat) != quarters(_slgController->TargetFlat())) _slgController->StartFlatMoving(flat);
}

float CameraWithHeightController::CalcBestFlat() const {
  static constexpr Vec2 kSamples[] = {{0.5f, 0.5f}, {0.5f, 0.25f}, {0.5f, 0}, {0.35f, 0.3f}, {0.65f, 0.3f}};
  Scene* scene = LoadedScene();
  host::Camera* camera = _slgController->Camera();
  float sum = 0;
  for (Vec2 point : kSamples)
    if (Vec3 hit; scene && camera && scene->GetRayHitGroundPos(camera->ViewportPointToRay(point), hit)) sum += hit.y;
  return std::max(sum / float(std::size(kSamples)), BigMapConst::BaseGroundHeight);
}

}  // namespace Velkin::BigSceneFx
