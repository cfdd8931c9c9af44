/*
 * Reads a color from text, either hexadecimal digits after a '#' or one of a fixed list of names.
 * Long forms and names pass through one packed number with red in the highest byte and alpha in
 * the lowest; short forms are widened digit by digit. Other text gives an empty optional.
 */
#include <charconv>

#include "host/base/Math.h"

namespace host {
namespace {

struct NamedColor {
  std::string_view name;
  uint32_t rgba;
};
constexpr NamedColor kColors[] = {
    {"red", 0xff0000ff},    {"cyan", 0x00ffffff},    {"blue", 0x0000ffff},  {"darkblue", 0x0000a0ff}, {"lightblue", 0xadd8e6ff},
    {"purple", 0x800080ff}, {"yellow", 0xffff00ff},  {"lime", 0x00ff00ff},  {"fuchsia", 0xff00ffff},  {"white", 0xffffffff},
    {"silver", 0xc0c0c0ff}, {"grey", 0x808080ff},    {"black", 0x000000ff}, {"orange", 0xffa500ff},   {"brown", 0xa52a2aff},
    {"maroon", 0x800000ff}, {"green", 0x008000ff},   {"olive", 0x808000ff}, {"navy", 0x000080ff},     {"teal", 0x008080ff},
    {"aqua", 0x00ffffff},   {"magenta", 0xff00ffff}, {"transparent", 0}};

Color32 FromBits(uint32_t rgba) { return {uint8_t(rgba >> 24), uint8_t(rgba >> 16), uint8_t(rgba >> 8), uint8_t(rgba)}; }

}  // namespace

std::optional<Color32> ParseColor(std::string_view text) {
  if (text.starts_with('#')) {
    text.remove_prefix(1);
    uint32_t bits = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), bits, 16);
    // Refuses a missing digit, a number too large for 32 bits, and anything left after the digits.
    if (error != std::errc() || end != text.data() + text.size()) return {};
    // Without alpha the color is opaque: ff0000 becomes ff0000ff.
    if (text.size() == 6) return FromBits(bits << 8 | 255);
    if (text.size() == 8) return FromBits(bits);
    // Here too alpha is filled in, so f80 becomes f80f. Multiplying by 17 then doubles each digit:
    // 8 turns into 0x88.
    if (text.size() == 3) bits = bits << 4 | 15;
    else if (text.size() != 4) return {};
    return Color32{uint8_t((bits >> 12 & 15) * 17), uint8_t((bits >> 8 & 15) * 17), uint8_t((bits >> 4 & 15) * 17),
                   uint8_t((bits & 15) * 17)};
  }
  // Names must match exactly, in lower case.
  for (const NamedColor& color : kColors)
    if (color.name == text) return FromBits(color.rgba);
  return {};
}

}  // namespace host
