/*
 * Appends entries to a log file whose name is fixed by Start, which must come before the first
 * AppendLine. One lock guards the path and the writing, so entries from several threads don't mix.
 */
#include "diagnostics/DatedLogFile.h"

#include "host/base/Date.h"
#include "host/base/Format.h"
#include "host/base/Strings.h"

namespace SlgGame {

void DatedLogFile::Start(const std::string& folder, std::string_view name) {
  // The game starts without the folder, too: the first entry then fails and says so.
  std::error_code failure;
  std::filesystem::create_directories(folder, failure);
  // Read once: entries after midnight still go to this file.
  host::Date today = host::Date::Now();
  std::lock_guard hold(lock_);
  path_ = Format("{0}/{1}_{2}_{3}_{4}.log", folder, name, today.year, today.month, today.day);
}

std::string DatedLogFile::Path() const {
  std::lock_guard hold(lock_);
  return path_;
}

void DatedLogFile::AppendLine(std::string_view text) {
  std::lock_guard hold(lock_);
  // `ate` puts the position at the end right away, so that 0 below means a new or empty file.
  std::ofstream file(path_, std::ios::binary | std::ios::app | std::ios::ate);
  if (file.tellp() == 0) file << host::kByteOrderMark;
  // The flush brings write errors out before the check.
  file << text << '\n' << std::flush;
  if (!file) throw std::runtime_error("Can't write to " + path_);
}

std::string DateAndTimeText() {
  host::Date now = host::Date::Now();
  return Format("{0:D2}/{1:D2}/{2:D4} {3:D2}:{4:D2}:{5:D2}", now.month, now.day, now.year, now.hour, now.minute, now.second);
}

}  // namespace SlgGame
