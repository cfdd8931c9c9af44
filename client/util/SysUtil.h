#pragma once
#include <atomic>
#include <string_view>

namespace Utils {

class SysUtil {
 public:
  // While it is on, assertions report and the debug drawing helpers draw.
  static std::atomic<bool> isDebug;

  // A condition that doesn't hold is logged and stops in the debugger, where there is one.
  static void Assert(bool condition, std::string_view message);
  static void DebugBreak();
};

}  // namespace Utils
