#pragma once
// The tags of a rich text, exactly those that the canvas sees in it. Places count UTF-16 units.
#include <string>
#include <string_view>
#include <vector>

#include "host/base/Math.h"

namespace VlkGame::Utils {

struct TextFormat {
  int style = 0;
  host::Color32 color;
  int size = 0, material = 0;
  host::Rect imageRect{0, 0, 1, 1};
  static TextFormat New() { return {}; }
};

struct TextFormatChange {
  int startPosition = 0, skipCharacters = 0;
  TextFormat format;
  int flags = 0;  // FormatFlags
  static TextFormatChange New() { return {}; }
};

// A link, from its opening "<" to the ">" of its closing tag.
struct TagIndexes {
  int start = 0, end = 0;
};

enum FormatFlags : int {
  kFormatBold = 1,
  kFormatItalic = 2,
  kFormatColor = 4,  // a link too
  kFormatSize = 8,
  kFormatMaterial = 16,
  kFormatImage = 32,
  kFormatPop = 32768,  // closes the other bits
};

enum FormattingTag : int {
  kInvalid = -1,
  kTagBold,
  kTagItalic,
  kTagColor,
  kTagSize,
  kTagMaterial,
  kTagImage,
  kTagX,
  kTagY,
  kTagWidth,
  kTagHeight,
  kTagHyperlink,
  kNumTags
};

class TextFormatting {
 public:
  // Both lists end up empty where the tags don't nest properly. A quad opens and closes at once, in two changes.
  static void GetFormatString(std::string_view input, std::vector<TextFormatChange>& format, std::vector<TagIndexes>& tagsIndexes);
  static bool ValidateFormat(const std::vector<TextFormatChange>& format);

  // These read at `pos` and leave it on the character that ends what they have read.
  static int GetTag(std::u16string_view input, int& pos, bool& closing);
  static int GetImageTag(std::u16string_view input, int& pos);  // a name before "="
  static std::string GetParameter(std::u16string_view input, int& pos, bool allowMultipleParamaters);
  static void ParseImageParameters(std::u16string_view input, int& pos, TextFormatChange& change);

  // "#" with 3, 4, 6 or 8 digits, or a name in small letters. White where it fails.
  static bool TryParseHtmlColor(std::string_view colorstring, host::Color32& colorOut);
  static bool IsHex(char16_t c) { return (c >= '0' && c <= '9') || ((c | 32) >= 'a' && (c | 32) <= 'f'); }
  static int HexCharToBytes(char16_t ch) { return !IsHex(ch) ? 0 : ch <= '9' ? ch - '0' : (ch | 32) - 'a' + 10; }
};

}  // namespace VlkGame::Utils
