#pragma once
#include <array>
#include <cstdint>
#include <map>
#include <string>
#include <string_view>

namespace SlgGame {

// How the numbers of a battle are written.
struct BattleHelpUtils {
  static constexpr std::array<const char*, 5> FMT_SUF_SIZE{"", "k", "m", "b", "t"};
  static std::map<char, char> DefaultReplaceDic;  // characters that the image font draws as others

  static void InitConfig() { DefaultReplaceDic[','] = '.'; }
  static std::string ParseNumView(int64_t num);  // "1,234,567"
  // From `sizeBlock` on "1.2k", "2.5m": never rounded up.
  static std::string ParseNumViewToAdText(double count, int sizeBlock = 1000);
  // In the tags of an image font: "12" with ":r" is ":r1:r2".
  static std::string FromatAdvTextString(std::string_view str, std::string_view perfix);
};

}  // namespace SlgGame
