#pragma once
// Collects reports of what went wrong. On this machine they go to the file crashes.jsonl in the persistent data folder,
// one JSON object a line.
#include <functional>
#include <map>
#include <string>

#include "host/base/Log.h"

namespace host {

class CrashReporter {
 public:
  struct Settings {
    std::string appId;  // of the service that takes the reports
    std::string channel, version, user;
    // What else a report tells. On the thread that reports.
    std::function<std::map<std::string, std::string>()> extras;
  };
  // From now on every error in the log is reported, and the exception or signal that ends the program. On the main thread.
  static void Start(Settings settings);
  static void Stop();
  static bool Started();

  // Any thread. Without Start, nothing happens.
  static void Report(const std::string& name, const std::string& message, const std::string& stack);
  static void User(const std::string& id);
  static void Scene(int scene);
  static void Data(const std::string& key, const std::string& value);
};

}  // namespace host
