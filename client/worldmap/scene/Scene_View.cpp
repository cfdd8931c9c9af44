/*
 * Connects the scene to its camera and turns the camera's state into knowledge that is refreshed
 * once a frame. SetCamera supplies the camera and its two components, without which the frame
 * update only switches the view off. Otherwise the update copies the state, compares it with the
 * last frame, and works out the sizes and ground positions that follow from it, passing some on to
 * the ECS side. When the camera starts a move to another tile, unloaded tiles along the way are
 * requested first and the move itself can be held back until they are there.
 */
#include "ecs/rendering/SceneHelper.h"
#include "ecs/world/BattleSettings.h"
#include "engine/core/D.h"
#include "game/GameState.h"
#include "game/input/InputMod.h"
#include "host/draw/Camera.h"
#include "host/objects/Transform.h"
#include "ui/framework/CameraUtils.h"
#include "worldmap/scene/Scene.h"
#include "worldmap/scene/geometry/BreshenhamUtils.h"
#include "worldmap/scene/height/IGround.h"
#include "worldmap/scene/layers/LayerSystem.h"
#include "worldmap/scene/layers/WaitContentLoadedTask.h"
#include "worldmap/scene/nodes/NodeHelper.h"
#include "worldmap/scene/tiles/TileContent.h"
#include "worldmap/view/camera/CameraControlComponent.h"
#include "worldmap/view/camera/CameraLodComponent.h"
#include "worldmap/view/camera/Facade.h"
#include "worldmap/view/camera/SlgCamera.h"
#include "worldmap/view/environment/AmbientMgr.h"

namespace Velkin::BigSceneFx {
namespace {

using VlkGame::D;

bool HitLevel(const host::Ray& ray, float height, Vec3& hit) {
  float distance;
  // The plane takes its offset with the opposite sign: a height of 5 gives y - 5 = 0. On a miss
  // the hit stays as the caller left it.
  if (!host::Plane{{0, 1, 0}, -height}.Raycast(ray, distance)) return false;
  hit = ray.Point(distance);
  return true;
}

// From the eye, since after a jump the near plane may still lie below the ground.
host::Ray RayFromEye(const host::Camera& camera, const Vec2& viewport) {
  host::Ray ray = camera.ViewportPointToRay(viewport);
  // The camera's ray starts on the near plane, so its origin is moved back by that distance.
  ray.origin -= ray.direction * camera.NearClip();
  return ray;
}

}  // namespace

void Scene::SetCamera(SlgCamera* slgCamera) {
  // The camera must not be null, as it is used at once.
  _slgCamera = slgCamera;
  _sceneCamera = slgCamera->Camera();
  _cameraControlComponent = slgCamera->GetArchetypeComponent<CameraControlComponent>();
  _cameraLodComponent = slgCamera->GetArchetypeComponent<CameraLodComponent>();
  // Removing before adding keeps one subscription when SetCamera is called again. Otherwise a
  // single start would run the handler, and with it the move action, twice.
  Facade::Camera::OnCameraStartMoving -= {this, &Scene::OnCameraStartMoving};
  Facade::Camera::OnCameraStartMoving += {this, &Scene::OnCameraStartMoving};
  Facade::Camera::OnCameraEndMoving -= {this, &Scene::OnCameraEndMoving};
  Facade::Camera::OnCameraEndMoving += {this, &Scene::OnCameraEndMoving};
}

void Scene::ChangeCamera(host::Camera* camera) {
  // A null camera is refused and the former one stays in use.
  if (camera) _sceneCamera = camera;
  else D::Error("[Scene Camera] OnBigSceneCameraChanged new camera is null!");
}

host::Camera* Scene::Camera() {
  // Falls back to the SlgCamera's own camera when none is held, so callers should come through
  // here and not read the field.
  if (!_sceneCamera && _slgCamera) _sceneCamera = _slgCamera->Camera();
  return _sceneCamera;
}

host::Transform* Scene::CameraTransform() { return Camera() ? Camera()->transform() : nullptr; }

AmbientMgr& Scene::AmbientMgr() const { return AmbientMgr::Inst(); }

// Sets both flags together so that the ECS side and the scene's knowledge agree.
void Scene::EnableView(bool enable) { ECS::SceneHelper::IsViewportEnable = currentKnow.IsViewportEnable = enable; }

void Scene::UpdateFrameKnowledge() {
  Knowledge& know = currentKnow;
  know.BeginFrame();
  EnableView(_slgCamera && _cameraControlComponent && _cameraLodComponent && _slgCamera->IsSceneMgrCulling());
  // While the view is off, the version stands still and nothing below is refreshed.
  if (!know.IsViewportEnable) return;

  ++know.Version;
  const CameraControllerContext& context = _cameraControlComponent->Context();
  know.ViewPos = context.ViewPos();
  know.ViewDist = context.ViewDist();
  know.TargetViewPos = context.TargetMovingViewPos;
  know.IsMoving = context.IsMoving;
  know.IsZooming = context.IsZooming;
  know.IsFollowing = context.IsFollowing;
  know.IsTouchInerital = context.IsTouchInerital;
  know.ReleaseSpeed = context.ReleaseSpeed;
  know.CurrentLod = _cameraLodComponent->CurrentLod();
  know.CurrentViewLod = _cameraLodComponent->CurrentViewLod();
  know.IsTouch = SlgGame::InputMod::Inst().TouchCount() > 0;
  know.CameraRotation = CameraTransform()->EulerAngles();
  const Vec3 eye = CameraTransform()->Position();
  // Stores the new eye position and compares it with the old one in a single step.
  const bool moved = std::exchange(know.CameraPosition, eye) != eye;
  // Comes after the fields above are filled and before the change flags are read below.
  Knowledge::CompareDiff(know, _lastKnow);

  // The lens follows a jump one frame later, the window can change its shape while the camera rests, and a fly-over moves the
  // camera while the view position stays.
  Vec2 size(50);
  // Works from the ViewDist stored above, so zooming shows up as a change of size too.
  GetViewportWorldSize(size);
  const bool resized = std::exchange(know.ViewportWorldSize, size) != size;
  if (resized || moved || know.IsRotationChanged) {
    GetScreenCenterGroundPos(know.ScreenCenterGroundPos);
    // Half the longer side plus a margin of 5, kept within 25 and 400. A view of 100 by 60 gives
    // 55, one of 20 by 30 gives 20 and is raised to 25, and one 1000 wide gives 505 and is cut to
    // 400.
    know.ViewRadius = std::clamp(std::max(size.x, size.y) * 0.5f + 5, 25.0f, 400.0f);
    // After the centre, whose height it goes by: before the first frame that is 0, far below the ground.
    know.CameraToFarPlaneDistance = CalcCameraToFarGroundPos(know.CameraToFarPlaneDistance);
  }
  // Only a change that ends at MAP_LOD2 or above forces culling here.
  if (know.IsLodChanged && know.CurrentLod >= Const::MAP_LOD2) ForceCullingNextFrame(true);
  ECS::SceneHelper::CurrentViewCenterGroundPos = know.ScreenCenterGroundPos;
  ECS::Zarn::BattleSettings::MapLod(know.CurrentLod);
  ECS::Zarn::BattleSettings::ViewLod(know.CurrentViewLod);
}

float Scene::CalcCameraToFarGroundPos(float fallback) {
  Vec3 top;
  // Casts through the middle of the top edge of the screen onto a level plane at the height of the
  // screen centre. If the view rises above the horizon there is no hit, and the caller's fallback,
  // the previous distance, stays.
  if (!HitLevel(RayFromEye(*Camera(), {0.5f, 1}), currentKnow.ScreenCenterGroundPos.y, top)) return fallback;
  // The 10 is a margin beyond the hit: a point 300 away gives 310.
  return glm::distance(CameraTransform()->Position(), top) + 10;
}

bool Scene::GetScreenCenterGroundPos(Vec3& pos) {
  host::Camera* camera = Camera();
  if (!camera) return false;
  try {
    host::Ray ray = RayFromEye(*camera, {0.5f, 0.5f});
    // Below MAP_LOD3 the ray is tested against the real ground. From there on a flat plane at the
    // base height stands in for it.
    return currentKnow.CurrentLod < Const::MAP_LOD3 ? GetRayHitGroundPos(ray, pos)
                                                    : HitLevel(ray, BigMapConst::BaseGroundHeight, pos);
  } catch (...) {
    Vec3 at = camera->transform()->Position();
    D::Error("[GetScreenCenterGroundPos]Exception: {0}, camPos={1} fov={2}, near={3}, far={4}", host::ExceptionText(),
             Format("({0}, {1}, {2})", at.x, at.y, at.z), camera->FieldOfView(), camera->NearClip(), camera->FarClip());
    // An exception ends here as a plain false, so the frame update that called this carries on.
    return false;
  }
}

bool Scene::GetViewportWorldSize(Vec2& widthHeight) {
  host::Camera* camera = Camera();
  if (!camera) return false;
  // The height of the view at distance ViewDist, measured square to the line of sight and not
  // along the ground. With a field of view of 60 degrees and a distance of 100 it is 0.577 * 100 *
  // 2, about 115, and an aspect of 2 makes it about 231 wide.
  float height = std::tan(glm::radians(camera->FieldOfView()) / 2) * currentKnow.ViewDist * 2;
  widthHeight = {height * camera->Aspect(), height};
  return true;
}

bool Scene::GetViewportWorldSize(float& width, float& height) {
  // Both sides come out as 0 when there is no camera.
  Vec2 size{0};
  bool known = GetViewportWorldSize(size);
  width = size.x;
  height = size.y;
  return known;
}

const std::array<Vec3, 4>& Scene::GetScreenCornerWorldGroundPos() {
  // The order is bottom left, top left, top right, bottom right. The returned reference is to a
  // member that the next call overwrites, so copy it to keep it.
  constexpr Vec2 kCorners[] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
  if (!Camera()) return D::Error("[GetScreenCornerWorldGroundPos] _sceneCamera is null!"), _cornersPos;
  Vec3 point{0};
  for (size_t i = 0; i < _cornersPos.size(); ++i) {
    GetRaycastPlanePos(Camera()->ViewportPointToRay(kCorners[i]), point);
    _cornersPos[i] = point;
  }
  return _cornersPos;
}

bool Scene::GetViewportGroundPos(const Vec3& viewportPos, Vec3& hit) const {
  // Goes by the SlgCamera's own camera, even after ChangeCamera has put another one into the
  // scene.
  host::Camera* camera = _slgCamera ? _slgCamera->Camera() : nullptr;
  return camera && GetRayHitGroundPos(camera->ViewportPointToRay(Vec2(viewportPos)), hit);
}

bool Scene::GetScreenGroundPos(const Vec3& screenPos, Vec3& hit) const {
  return GetRayHitGroundPos(SlgGame::CameraUtils::ScreenPointToRayExtend(_slgCamera ? _slgCamera->Camera() : nullptr, screenPos),
                            hit);
}

bool Scene::GetRayHitGroundPos(const host::Ray& ray, Vec3& hit) const {
  return _groundInterface && _groundInterface->GetRayHitGroundPos(ray, hit);
}

bool Scene::GetRaycastPlanePos(const host::Ray& ray, Vec3& hit) const {
  return _slgCamera && _slgCamera->RaycastPlanePos(ray, hit);
}

float Scene::GetViewLodDistValue(int viewLod) const {
  // Gives 0 before a camera with a LOD component is set.
  return _cameraLodComponent ? _cameraLodComponent->GetViewLodDistValue(viewLod) : 0;
}

bool Scene::IsStoryMode() const {
  return _cameraControlComponent && _cameraControlComponent->CurrentMode() == CameraControlMode::Story;
}

void Scene::OnSingleTouchEnd(int, int, bool isMoving) {
  // A touch that didn't move, or one outside the OutHome state, needs no forced culling.
  if (isMoving && SlgGame::GameState::HomeState() == SlgGame::EHomeState::OutHome) ForceCullingNextFrame(true);
}

void Scene::OnCameraStartMoving(const Vec3& currentPos, const Vec3& targetPos, const Func<void>& moveAction) {
  Int2 from = GetTilePos(currentPos), to = GetTilePos(targetPos);
  // Every way out of this method either runs moveAction or hands it to the waiting task. A path
  // that did neither would leave the camera standing.
  if (!EnableMovingPreloading || !EnableUpdate || from == to) return moveAction();
  Layer* tiles = LayerSystem::Inst().GetLayer("LayerTile");
  if (!tiles) {
    D::Error("[Scene.OnCameraStartMoving] not found layer: LayerTile");
    return moveAction();
  }
  // Allows one tile beyond each edge, whose neighbours can still lie on the map, and keeps the
  // line short for far targets. With 100 tiles in an axis, 250 becomes 100 and -30 becomes -1.
  PreloadAlong(*tiles, glm::clamp(from, -1, _tileCountInAxis), glm::clamp(to, -1, _tileCountInAxis));
  // Everything on the way is loaded or has no content, so there is nothing to wait for.
  if (_lastPreloadContentList.empty()) return moveAction();
  auto wait = std::make_shared<WaitContentLoadedTask>();
  wait->CompleteCallback = moveAction;
  wait->MaxWaitTime = 1;
  wait->AddContent(_lastPreloadContentList);
  tiles->AddTask(std::move(wait));
}

// From both ends towards the middle, the target first: that is where the player looks longest.
void Scene::PreloadAlong(Layer& tiles, Int2 from, Int2 to) {
  constexpr Int2 NEIGHBOUR_WITHSELF[] = {{0, 0}, {-1, 0}, {0, 1}, {1, 0}, {0, -1}};
  constexpr size_t kEnough = 8;
  _lastPreloadContentList.clear();
  const std::vector<Int2>& line = BreshenhamUtils::DrawLine(from, to);
  // The limit is checked once for each point of the line, not for each neighbour. A list of 7 can
  // still grow by 5, so it ends with 12 at most.
  for (size_t i = 0; i < line.size() && _lastPreloadContentList.size() < kEnough; ++i) {
    for (Int2 offset : NEIGHBOUR_WITHSELF) {
      // Even steps count back from the target and odd ones forward from the start. A line of 5
      // points is visited as 4, 0, 3, 1, 2.
      int id = GetTileId(line[i % 2 ? i / 2 : line.size() - 1 - i / 2] + offset);
      auto* tile = dynamic_cast<TileContent*>(tiles.GetContentByKey(id));
      // Places without tile content and tiles that are loaded already don't count towards the
      // limit.
      if (!tile || tile->IsLoaded()) continue;
      _lastPreloadContentList.push_back(tile);
      NodeHelper::SetForceVisible(id, tiles.ID, true);
      tile->SetAllTerrainForceVisible(true, nullptr);
    }
  }
}

}  // namespace Velkin::BigSceneFx
