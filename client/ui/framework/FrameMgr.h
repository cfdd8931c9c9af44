#pragma once
#include "host/draw/Camera.h"

namespace VlkGame {

// The game's windows.
class FrameMgr {
 public:
  static FrameMgr& Inst();
  host::Ref<host::Camera> uiCamera;  // sees the windows; none before they are set up
};

}  // namespace VlkGame
