#pragma once

namespace SlgGame::Facade {

struct ZDebug {
  static bool IsDebug;  // start-up decides
  // So many answers count as failed, for tests of the launch.
  static int TestvmsAccessDealError, TestremoteServerMapError;
};

}  // namespace SlgGame::Facade
