#pragma once
#include <map>
#include <string>

#include "host/base/Action.h"

namespace Analytics {
enum class LogEventKey;
}

namespace SlgGame::Facade {

// What happens to the application as a whole.
struct Game {
  static Action<> OnApplicationPause, OnApplicationResume;
  // A step for those who watch how far players get.
  static Action<Analytics::LogEventKey> TraceEventLog;
  // An event for those who watch how the game is used, with its fields.
  static Action<const std::string&, const std::map<std::string, std::string>&> TraceEventLogWithString;
};

}  // namespace SlgGame::Facade
