#pragma once

namespace SlgGame::Facade {

struct ZDebug {
  static bool IsDebug;  // start-up decides
};

}  // namespace SlgGame::Facade
