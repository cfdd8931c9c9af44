/*
 * Finds the ground point at the middle of the screen, using a camera and a scene that Update picks
 * up while it has none and OnDisable drops; until both have been found, the query answers false.
 */
#include "worldmap/view/camera/controllers/CameraStoryController.h"

#include "engine/core/D.h"
#include "host/draw/Camera.h"
#include "worldmap/view/ActiveMap.h"
#include "worldmap/view/camera/SlgCamera.h"

namespace Velkin::BigSceneFx {

void CameraStoryController::Update(CameraControllerContext&) {
  if (!_camera) _camera = _owner->Camera();
  if (!_scene) _scene = LoadedScene();
}

bool CameraStoryController::GetScreenCenterGroundPos(Vec3& pos) const {
  try {
    return _camera && _scene && _scene->GetRayHitGroundPos(_camera->ViewportPointToRay({0.5f, 0.5f}), pos);
  } catch (...) {
    VlkGame::D::Error("[CameraStoryController] GetScreenCenterGroundPos Exception: {0}", host::ExceptionText());
    return false;
  }
}

}  // namespace Velkin::BigSceneFx
