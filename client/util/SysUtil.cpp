#include "util/SysUtil.h"

#include "host/base/Log.h"

namespace Utils {

std::atomic<bool> SysUtil::isDebug{true};

void SysUtil::Assert(bool condition, std::string_view message) {
  if (condition || !isDebug) return;
  host::Console::Write(host::LogType::Error, "assert failed:\n" + std::string(message));
  DebugBreak();
}

void SysUtil::DebugBreak() {
  if (isDebug) host::BreakIntoDebugger();
}

}  // namespace Utils
