/*
 * Collects console lines from any thread and hands them out newest first, as one text or as a
 * list. HandleLog only queues a line under the lock, and Update moves the queue into the cache.
 * The getters read the cache without locking, so a line appears only after the next Update.
 */
#include "diagnostics/debug/LogCache.h"

#include <re2/re2.h>

#include "host/base/Action.h"
#include "host/base/Format.h"
#include "host/base/Text.h"

using host::LogType;

namespace SlgGame {
namespace {
// Atomic because HandleLog counts before it takes the lock.
std::atomic<int32_t> indexAllo;
}

void LogCache::Initialize(int32_t count) {
  // Stops listening first, so a second Initialize doesn't register the handler twice.
  Dispose();
  maxCacheCount = size_t(std::max(count, 1));
  host::Console::Listen({this, &LogCache::HandleLog});
}

void LogCache::Dispose() {
  logItemList.clear();
  host::Console::Unlisten({this, &LogCache::HandleLog});
}

void LogCache::HandleLog(const std::string& logString, const std::string& stackTrace, LogType type) {
  LogItem item{++indexAllo, {}, type, logString, stackTrace};
  std::lock_guard hold(lock_);
  newLogs.push_back(std::move(item));
}

void LogCache::Update() {
  {
    std::lock_guard hold(lock_);
    // Both lists only change places, so the lock is held briefly and writers don't wait for the
    // trimming below.
    std::swap(newLogs, draining_);
  }
  for (LogItem& item : draining_) {
    if (logItemList.size() >= maxCacheCount) {
      // Drops a tenth at once, so a full cache isn't trimmed for every line: 2 of 20, and at least
      // 1 for limits below 10.
      size_t oldest = std::min(std::max<size_t>(maxCacheCount / 10, 1), logItemList.size());
      logItemList.erase(logItemList.begin(), logItemList.begin() + std::ptrdiff_t(oldest));
    }
    logItemList.push_back(std::move(item));
  }
  draining_.clear();
}

// Until `take` has had enough, and says false.
template <class Take>
void LogCache::Walk(bool log, bool warn, bool error, bool withColor, const std::string& regexPattern, Take take) const {
  // Quiet keeps RE2 from logging an error for a broken pattern.
  RE2 filter(regexPattern, RE2::Quiet);
  bool filters = !regexPattern.empty() && filter.ok();
  for (auto item = logItemList.rbegin(); item != logItemList.rend(); ++item) {
    bool isLog = item->type == LogType::Log, isWarning = item->type == LogType::Warning;
    // Whatever is neither a plain line nor a warning, such as an exception, goes by `error`.
    if (!(isLog ? log : isWarning ? warn : error)) continue;
    if (filters && !RE2::PartialMatch(item->logString, filter)) continue;
    std::string line = Format("[{0}] {1}", item->index, item->logString);
    if (!isLog && !isWarning) line += " \n" + item->stackTrace;
    if (withColor && !isLog) line = (isWarning ? "<color=#FFFF00>" : "<color=#FF0000>") + line + "</color>";
    if (!take(std::move(line))) return;
  }
}

std::string LogCache::GetLogString(bool log, bool warn, bool error, int32_t maxChars, bool withColor,
                                   const std::string& regexPattern) {
  std::string text;
  int64_t length = 0;
  Walk(log, warn, error, withColor, regexPattern, [&](std::string line) {
    text.append(line).append("\n");
    length += int64_t(host::Utf16Length(line)) + 1;
    // Checked after the line is added, so lines are never cut and even a limit of 0 gives the
    // newest one.
    if (length > maxChars) text += "......";
    return length <= maxChars;
  });
  return text;
}

const std::vector<std::string>& LogCache::GetLogList(bool log, bool warn, bool error, int32_t maxListCount, bool withColor,
                                                     const std::string& regexPattern) {
  logs.clear();
  Walk(log, warn, error, withColor, regexPattern, [&](std::string line) {
    logs.push_back(std::move(line));
    return std::ssize(logs) < maxListCount;
  });
  return logs;
}

}  // namespace SlgGame
