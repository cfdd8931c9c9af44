#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "host/base/Math.h"

namespace host {

// A formatting tag in a text.
struct TextTag {
  enum Kind : uint8_t { Bold, Italic, Color, Size, Material, Quad, Font, Gradient, Sprite } kind = Bold;
  bool closing = false;
  size_t start = 0, length = 0;
  Color32 color;
  float size = 0, width = 1;
  std::string value, sprite;  // the name of an asset, and which of its sprites
};
// Fills `tags` in order; with `assets` also those from Font on. False where they don't nest properly, so that none counts.
bool FindTextTags(const std::function<char32_t(size_t)>& at, size_t length, bool assets, std::vector<TextTag>& tags);

}  // namespace host
