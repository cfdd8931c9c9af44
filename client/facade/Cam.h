#pragma once
#include "host/base/Action.h"

namespace host {
class Camera;
}

namespace SlgGame::Facade {

// Which cameras draw the game. The camera manager fills these.
struct Cam {
  static Func<host::Camera*> GetMainCamera;
  static Action<host::Camera*> AddOverlayCamera, RemoveOverlayCamera, AddBaseCamera, RemoveBaseCamera;
  static Action<> RevertoToDefaultCamera;
  static Action<host::Camera*> ChangeCameraState;  // its post-processing is new: who had put effects of his own there does so again
  static Action<host::Camera*> OnMainCameraChanged, OnBigSceneCameraChanged;
};

}  // namespace SlgGame::Facade
