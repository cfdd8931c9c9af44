#pragma once
// The engine's console. The game's own logs write here and also listen here.
#include <exception>
#include <string>
#include <string_view>

namespace host {

template <class R, class... Args>
class Func;

enum class LogType { Error, Assert, Warning, Log, Exception };

class Console {
 public:
  // Any thread. `stack` may be empty.
  static void Write(LogType type, std::string_view text, std::string_view stack = {});
  // "Type: message", one line a nested exception.
  static void WriteException(std::exception_ptr exception);

  // Called on the thread that logs, one call at a time: (text, stack, type). Guard what it touches.
  using Listener = Func<void, const std::string&, const std::string&, LogType>;
  static void Listen(Listener listener);
  static void Unlisten(const Listener& listener);

  // Lines less grave than this are dropped before anybody hears of them.
  static void Filter(LogType least);
  static bool Enabled(LogType type);
};

// "std::runtime_error: message" of the exception; the one being handled by default.
std::string ExceptionText(std::exception_ptr exception = std::current_exception());
// The call stack of this thread, a line a frame, without the `skip` innermost.
std::string StackText(int skip = 1);
// Stops in the debugger; without one, nothing happens.
void BreakIntoDebugger();

}  // namespace host
