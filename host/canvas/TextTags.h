#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "host/base/Math.h"

namespace host {

// A formatting tag in a text.
struct TextTag {
  // X to Height belong inside a quad. A link changes nothing in how its words look.
  enum Kind : uint8_t { Bold, Italic, Color, Size, Material, Quad, X, Y, Width, Height, Link, Font, Gradient, Sprite } kind = Bold;
  static constexpr std::string_view Names[] = {"b", "i",     "color",  "size", "material", "quad",     "x",
                                               "y", "width", "height", "a",    "font",     "gradient", "sprite"};
  bool closing = false;
  size_t start = 0, length = 0;
  size_t afterName = 0;  // its "=", blank or ">"
  Color32 color;
  float size = 0, width = 1;
  std::string value, sprite;  // the name of an asset, and which of its sprites

  // Whether that name stands at `at`, in small letters or capitals, with something behind it.
  static bool IsNameAt(std::u16string_view text, size_t at, Kind kind);
  // The tag whose "<" stands at `start`, without its values; with `assets` also those from Font on.
  static std::optional<TextTag> At(std::u16string_view text, size_t start, bool assets);
};
// Fills `tags` in order. False where they don't nest properly, so that none counts.
bool FindTextTags(std::u16string_view text, bool assets, std::vector<TextTag>& tags);
// What a player wrote, for a text with tags of the game's: what looks like a tag in it is none after an invisible blank.
std::string AsWritten(std::string text);

}  // namespace host
