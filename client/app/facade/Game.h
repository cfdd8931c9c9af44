#pragma once
#include <string>

#include "host/base/Action.h"
#include "util/JsonTable.h"

namespace Analytics {
enum class LogEventKey;
struct TracePopUpData;
}  // namespace Analytics

namespace SlgGame::Facade {

// What happens to the application as a whole.
struct Game {
  static Action<> OnApplicationPause, OnApplicationResume;
  // A step for those who watch how far players get.
  static Action<Analytics::LogEventKey> TraceEventLog;
  // An event for those who watch how the game is used, with its fields.
  static Action<const std::string&, const Utils::JsonTable&> TraceEventLogWithString;
  // A dialog that the player got to see.
  static Action<const Analytics::TracePopUpData&> OnTracePopUpEventLog;
  static Action<const Analytics::TracePopUpData&, const Utils::JsonTable&> OnTracePopUpEventLogWithDic;
};

}  // namespace SlgGame::Facade
