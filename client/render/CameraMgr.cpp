/*
 * Remembers the camera that the world map binds and whether the inner city is shown. Start puts
 * OnGotDefaultCamera on the map's bind event and Dispose takes it off. A null camera is reported
 * and the earlier one is kept.
 */
#include "render/CameraMgr.h"

#include "engine/core/D.h"
#include "facade/Game.h"
#include "host/draw/Camera.h"
#include "worldmap/view/camera/Facade.h"

namespace SlgGame {

using MapCamera = Velkin::BigSceneFx::Facade::Camera;

bool CameraMgr::isInnerCityCamera = false;

CameraMgr& CameraMgr::Inst() {
  static auto* inst = new CameraMgr;
  return *inst;
}

void CameraMgr::Start() { MapCamera::OnCameraBind += {this, &CameraMgr::OnGotDefaultCamera}; }
void CameraMgr::Dispose() { MapCamera::OnCameraBind -= {this, &CameraMgr::OnGotDefaultCamera}; }

void CameraMgr::IsInnerCityCamera(bool inner) {
  // Comes before the flag is written, so a listener that asks IsInnerCityCamera still reads the
  // old value.
  if (inner != isInnerCityCamera) Facade::Game::EnterOrOutCity(inner);
  isInnerCityCamera = inner;
}

host::Camera* CameraMgr::DefaultSceneCamera() const { return _defaultCamera; }

void CameraMgr::OnGotDefaultCamera(host::Camera* camera) {
  if (camera) _defaultCamera = camera;
  else VlkGame::D::Error("OnGotDefaultCamera is null!");
}

void CameraMgr::EnablePostProcessing(bool enable) {
  _enablePostProcessing = enable;
  if (_defaultCamera) _defaultCamera->RenderPostProcessing(enable);
}

}  // namespace SlgGame
