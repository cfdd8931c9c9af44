#pragma once
#include "util/Logger.h"

namespace Tessaly::IM {

// For tests: the errors that the chat logs while this lives.
class LoggedErrors {
 public:
  LoggedErrors() { Utils::Logger::ErrorHandler += {this, &LoggedErrors::Hear}; }
  ~LoggedErrors() { Utils::Logger::ErrorHandler -= {this, &LoggedErrors::Hear}; }
  std::vector<std::string> Take() {
    std::lock_guard hold(lock_);
    return std::exchange(lines_, {});
  }

 private:
  void Hear(const std::string& line) {
    std::lock_guard hold(lock_);
    lines_.push_back(line);
  }
  std::mutex lock_;
  std::vector<std::string> lines_;
};

}  // namespace Tessaly::IM
