#pragma once
#include <atomic>
#include <string>

#include "host/base/Log.h"

namespace SlgGame {

// The important log: what happened to the application as a whole, from this launch on, in log/important.log. Entries are
// numbered, timed, and on disk at once. Any thread.
class D2 {
 public:
  // Without it entries are dropped. The first entry of a launch describes the device.
  static std::atomic<bool> Enable;

  static void InitImportantLog();
  static void LogImportant(const std::string& content, host::LogType consoleLogType = host::LogType::Log);
  static void CloseImportantLog();

  // When the launch, the login and entering the map began and ended, in seconds of real time.
  static float LaunchStartTime, LaunchOverTime, LogingStartTime, LoginOverTime, EnteringOverTime;
  static void PrintLaunchTime();
};

}  // namespace SlgGame
