#pragma once
#include <string>
#include <string_view>

namespace SlgGame {

struct MapUtils {
  // The text in a colour (hex digits without "#"); unchanged without one.
  static std::string ParseColorText(std::string_view text, std::string_view colorValue);
};

}  // namespace SlgGame
