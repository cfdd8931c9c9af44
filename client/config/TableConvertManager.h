#pragma once
#include <array>
#include <string>
#include <string_view>
#include <vector>

namespace SlgGame {

// Texts of rewards as grids of two columns, each text converted once.
struct TableConvertManager {
  using Grid = std::vector<std::array<std::string, 2>>;

  // "a_3#b": (a, 3), (b, 0)
  static const Grid& ConvertTo2dArray(std::string_view value);
  // Ids and counts in parallel: items split at ';', groups at '#'. Empty when the groups don't match.
  static const Grid& ConvertItemRewardTo2dArray(std::string_view id, std::string_view count);  // the first group
  static const Grid& ConvertItemRewardTo2dArrayAll(std::string_view id, std::string_view count);
  // Throws std::invalid_argument at a part that is no number.
  static std::vector<int32_t> Convert2IntArray(std::string_view content, char separator);
};

}  // namespace SlgGame
