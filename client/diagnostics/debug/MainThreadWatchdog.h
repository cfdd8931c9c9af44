#pragma once
#include <stop_token>
#include <string>
#include <thread>

#include "host/objects/Component.h"

// Looks at the frame counter every three seconds, from a thread that ends with the component, and keeps a log file for threads.
class MainThreadWatchdog : public host::Component {
  DESCRIBE(MainThreadWatchdog, host::Component)

 public:
  static std::thread::id MainThread;
  static std::string logFilePath();

  static void CheckMainThread(std::stop_token stop);
  // Any thread. Throws where the file can't be written.
  static void LogToFile(const std::string& prefix, const std::string& content, const std::string& callstack);

 protected:
  void Start() override;
  void OnDestroy() override { thread_ = {}; }

 private:
  std::jthread thread_;
};
