#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "host/base/Action.h"

namespace SlgGame::Message {
class MessageBase;
}

namespace SlgGame::Facade {

struct ZDebug {
  static bool IsDebug;  // start-up decides
  static bool ForceRequiresSrgbBlitToBackbuffer;

  static Action<> ShowFPS, HideFPS, ShowDebugUI, HideDebugUI;
  static Action<> ExitUIDisableMode;  // the screens that were hidden come back

  // Which lines (logs, warnings, errors), how many letters or lines, whether coloured, and a pattern they match.
  static Func<std::string, bool, bool, bool, int32_t, bool, const std::string&> GetLogString;
  static Func<const std::vector<std::string>&, bool, bool, bool, int32_t, bool, const std::string&> GetLogList;
  static Func<std::string, bool> GetNoviceGuideLogString;

  // Loads the map bit by bit, for tests of the server.
  static bool IsGmRequestMapData;
  static Action<const SlgGame::Message::MessageBase&> OnSetRetSimpleMapData;
  static Action<int32_t, int32_t> OnNextReqMapData;

  // So many tries of a step fail, for tests of launch and login.
  static int TestNetCheckRandomFail, TestvmsAccessReqError, TestvmsAccessDealError, TestremoteServerMapError;
  static int TestloginGameLoginRequestFail, TestloginGameLoginRequestInfoError, TestloginGameLoginRequestStopMaintenaceError,
      TestloginGameLoginRequestCodeError, TestloginServerConnectingFail, TestloadingBaseDataError;
};
using ODebug = ZDebug;  // its other name

}  // namespace SlgGame::Facade
