#pragma once
#include <mutex>
#include <string>
#include <string_view>

namespace SlgGame {

// The file of the day on which it was started. It is open only while an entry is written. Any thread.
class DatedLogFile {
 public:
  // Makes the folder; the file there will be "NAME_2026_3_5.log".
  void Start(const std::string& folder, std::string_view name);
  std::string Path() const;
  // A new file begins with the byte-order mark. Throws std::runtime_error.
  void AppendLine(std::string_view text);

 private:
  mutable std::mutex lock_;
  std::string path_;
};

// Local time, as reports show it: "03/05/2026 13:04:05".
std::string DateAndTimeText();

}  // namespace SlgGame
