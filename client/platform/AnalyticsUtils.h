#pragma once
// Events for those who watch how the game is used: each gets the time, the device and the language, and goes to the
// publisher's SDK. Most callers use the slots of SlgGame::Facade::Game, which Init fills. Main thread only.
#include "host/base/Action.h"
#include "platform/LogEventKey.h"
#include "util/codecs/JsonTable.h"

namespace Analytics {

// A dialog that the player got to see.
struct TracePopUpData {
  std::string popUpWindowUITemplate, popUpWindowTitle, popUpWindowContent;
  int popUpWindowErrorCode = 0;  // 0 for none
};

class AnalyticsUtils {
 public:
  static void Init();
  static void Dispose();

  // `properties` win over what every event gets.
  static void DoTraceRecordWithString(const std::string& key, const Utils::JsonTable& properties = {});
  // A step of the launch. The first one gives the launch its identity.
  static void DoLoginTraceRecord(LogEventKey key);
  static void DoTracePopUpEventLog(const TracePopUpData& data);
  static void DoTracePopUpEventLogWithDic(const TracePopUpData& data, const Utils::JsonTable& properties);

  // What the hot-update half knows after the login: for every event, and for dialogs that come without properties.
  static Utils::JsonTable TracePropAfterLogin;
  static Func<Utils::JsonTable> GetTracePropObjectsAfterLogin;

  static std::string GameLaunchIdentity;
  static int64_t LaunchTime;  // when it got it, in ms
};

}  // namespace Analytics
