/*
 * Writes the launch tips and the progress to the log as text, and keeps no state but whether the
 * loading is active.
 */
#include "app/ResSyncLoading.h"

#include "host/base/Format.h"
#include "host/base/Log.h"

namespace SlgGame {

void ResSyncLoading::BeginLoad() { active_ = true; }

void ResSyncLoading::ShowTips(const std::string& tips) { host::Console::Write(host::LogType::Log, tips); }

void ResSyncLoading::ShowLaunchUI(const std::string& tips, float, float) { ShowTips(tips); }

void ResSyncLoading::SetProgressInfo(float progress) { host::Console::Write(host::LogType::Log, Format("{0:P0}", progress)); }

void ResSyncLoading::SetProgressInfo(int64_t now, int64_t max) {
  host::Console::Write(host::LogType::Log, GetSizeShow(now) + "/" + GetSizeShow(max));
}

// 1023 gives "1023Bytes", 1536 gives "1.5Kb" and 1258291 gives "1.2Mb". Just below a limit the
// smaller unit stays: 1048575 gives "1024.0Kb".
std::string ResSyncLoading::GetSizeShow(int64_t bytes) {
  if (bytes < 1024) return std::to_string(bytes) + "Bytes";
  if (bytes < 1024 * 1024) return Format("{0:F1}Kb", double(bytes) / 1024);
  return Format("{0:F1}Mb", double(bytes) / (1024 * 1024));
}

}  // namespace SlgGame
