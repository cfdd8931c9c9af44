#pragma once
#include <atomic>
#include <mutex>
#include <string>

#include "host/base/Action.h"

namespace Tessaly::Utils {

// The log of connections, chat and table cells. It writes nowhere itself: each line, with its time, goes to whoever
// listens to its level. Any thread may log and listen; listeners run on the thread that logs.
class Logger {
 public:
  enum class Level { Info = 0, Warn = 1, Error = 2 };
  static std::atomic<Level> LogLevel;  // Warn at first

  class Event {
   public:
    void operator+=(Func<void, const std::string&> listener);
    void operator-=(const Func<void, const std::string&>& listener);

   private:
    friend class Logger;
    void Raise(const std::string& message);
    std::mutex lock_;
    Action<const std::string&> listeners_;
  };
  static Event InfoHandler, WarnHandler, ErrorHandler;

  static void Info(const std::string& msg);
  static void Warn(const std::string& msg);
  static void Error(const std::string& msg) { ErrorHandler.Raise(msg); }
};

}  // namespace Tessaly::Utils
