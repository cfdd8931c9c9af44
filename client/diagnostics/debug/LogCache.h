#pragma once
#include <deque>
#include <mutex>
#include <string>
#include <vector>

#include "host/base/Log.h"

namespace SlgGame {

// The latest lines of the console, for log screens. HandleLog runs on any thread, all else on the main one.
class LogCache {
 public:
  struct LogItem {
    int32_t index = 0;  // from 1, through the whole run
    std::string time;
    host::LogType type = host::LogType::Log;
    std::string logString, stackTrace;
  };

  ~LogCache() { Dispose(); }

  void Initialize(int32_t maxCacheCount);
  void Dispose();
  void HandleLog(const std::string& logString, const std::string& stackTrace, host::LogType type);
  // Takes in the lines that have come.
  void Update();

  // The newest first. A pattern that is no regular expression filters nothing.
  std::string GetLogString(bool log, bool warn, bool error, int32_t maxChars, bool withColor, const std::string& regexPattern);
  // The next call refills the list.
  const std::vector<std::string>& GetLogList(bool log, bool warn, bool error, int32_t maxListCount, bool withColor,
                                             const std::string& regexPattern);

 private:
  template <class Take>
  void Walk(bool log, bool warn, bool error, bool withColor, const std::string& regexPattern, Take take) const;

  std::deque<LogItem> logItemList;  // the oldest leave at the front
  size_t maxCacheCount = 0;
  std::vector<std::string> logs;

  std::mutex lock_;
  std::vector<LogItem> newLogs, draining_;
};

}  // namespace SlgGame
