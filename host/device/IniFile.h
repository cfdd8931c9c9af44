#pragma once
#include <optional>
#include <string>

namespace host {

// Files of "[section]" and "key = value" lines. The case of sections and keys doesn't matter.
struct IniFile {
  static std::optional<std::string> Read(const std::string& path, const std::string& section, const std::string& key);
  // The rest of the file stays; a missing one is made. False where it can't be written, and for texts with a line end.
  static bool Write(const std::string& path, const std::string& section, const std::string& key, const std::string& value);
};

}  // namespace host
