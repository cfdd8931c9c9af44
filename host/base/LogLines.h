#pragma once
// For tests: hears what the console writes while it lives.
#include <mutex>
#include <string>
#include <vector>

#include "host/base/Action.h"
#include "host/base/Log.h"

namespace host {

class LogLines {
 public:
  LogLines() { Console::Listen({this, &LogLines::Hear}); }
  ~LogLines() { Console::Unlisten({this, &LogLines::Hear}); }
  LogLines(const LogLines&) = delete;
  LogLines& operator=(const LogLines&) = delete;

  // The lines since the last call, each followed by a line break.
  std::string Take() {
    std::lock_guard hold(lock_);
    return std::exchange(text_, "");
  }

 private:
  void Hear(const std::string& line, const std::string&, LogType) {
    std::lock_guard hold(lock_);
    text_ += line + "\n";
  }
  std::mutex lock_;
  std::string text_;
};

}  // namespace host
