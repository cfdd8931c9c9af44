#pragma once
#include "host/base/Action.h"

namespace SlgGame::Facade {

struct CameraRenderTarget {
  // Whether cameras draw into a picture that is shown on the screen afterwards.
  static Func<bool> UseIntermediateRT;
};

}  // namespace SlgGame::Facade
