#pragma once
#include "engine/core/VlkModule.h"
#include "host/base/Ref.h"

namespace host {
class Camera;
}

namespace SlgGame {

// Knows the cameras of the game's scenes.
class CameraMgr : public VlkGame::VlkModule {
 public:
  static CameraMgr& Inst();

  // The inner city stands upright: its ground lies in x and y. Facade::Game::EnterOrOutCity hears of a change just before.
  static bool IsInnerCityCamera() { return isInnerCityCamera; }
  static void IsInnerCityCamera(bool inner);
  bool IsShowLog = false;  // the strategy camera logs the moves and zooms that it is given

  // The one that the world map bound last.
  host::Camera* DefaultSceneCamera() const;
  void OnGotDefaultCamera(host::Camera* camera);
  bool EnablePostProcessing() const { return _enablePostProcessing; }
  void EnablePostProcessing(bool enable);

  void Start() override;
  void Dispose() override;

 private:
  static bool isInnerCityCamera;
  Ref<host::Camera> _defaultCamera;
  bool _enablePostProcessing = true;
};

}  // namespace SlgGame
