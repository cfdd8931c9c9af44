#pragma once
#include <string>

#include "host/base/Log.h"

namespace SlgGame {

// The important log: what happened to the application as a whole. Any thread.
struct D2 {
  static void LogImportant(const std::string& content, host::LogType consoleLogType);
};

}  // namespace SlgGame
