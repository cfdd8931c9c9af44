#pragma once
#include <string>

namespace SlgGame {

struct JsonUtil {
  // Indented for reading; a text that is no JSON, or nested too deeply, stays as it is.
  static std::string FormatToJson(const std::string& text);
};

}  // namespace SlgGame
