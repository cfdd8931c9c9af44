#pragma once
#include <exception>
#include <memory>

namespace ClientTools::Log {

class IDebugTextLog {
 public:
  virtual ~IDebugTextLog() = default;
  virtual void LogException(std::exception_ptr exception) = 0;
};

}  // namespace ClientTools::Log

// Hands exceptions to a text log, where somebody has installed one.
struct DebugTextLog {
  static std::shared_ptr<ClientTools::Log::IDebugTextLog> DebugLog;
  static void LogException(std::exception_ptr exception);
};
