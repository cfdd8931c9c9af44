/*
 * Turns battle numbers into short text, and text into the tagged glyphs of the image font.
 */
#include "worldmap/objects/heads/popups/BattleHelpUtils.h"

#include "util/CommonUtil.h"

namespace SlgGame {

std::map<char, char> BattleHelpUtils::DefaultReplaceDic;

std::string BattleHelpUtils::ParseNumView(int64_t num) { return CommonUtil::ParseNumView(num); }

std::string BattleHelpUtils::ParseNumViewToAdText(double count, int sizeBlock) {
  if (count < sizeBlock) return host::ToText(count);
  size_t suffix = 0;
  // Divides at least once, so 500 with a sizeBlock of 100 is "0.5k". The last suffix ends the
  // loop: 1e15 stays "1000.0t".
  do {
    count /= 1000;
    ++suffix;
  } while (count >= 1000 && suffix + 1 < FMT_SUF_SIZE.size());
  // Cuts after one decimal before formatting could round: 1999 becomes 1.999, then 19 / 10, so
  // "1.9k".
  return host::Format("{0:0.0}{1}", std::trunc(count * 10) / 10, FMT_SUF_SIZE[suffix]);
}

std::string BattleHelpUtils::FromatAdvTextString(std::string_view str, std::string_view perfix) {
  std::string text;
  for (char c : str) {
    bool continues = (c & 0xC0) == 0x80;  // a character of several bytes has one tag
    // Only a leading byte gets the tag; one before a continuation byte would split the UTF-8
    // character.
    if (!continues) text += perfix;
    auto other = DefaultReplaceDic.find(c);
    text += other == DefaultReplaceDic.end() ? c : other->second;
  }
  return text;
}

}  // namespace SlgGame
