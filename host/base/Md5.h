#pragma once
#include <array>
#include <cstdint>
#include <iosfwd>
#include <string>
#include <string_view>

namespace host {

using Md5Digest = std::array<uint8_t, 16>;

Md5Digest Md5(std::string_view bytes);
// As 32 lower-case hexadecimal digits.
std::string Md5Text(std::string_view bytes);
std::string Md5Text(std::istream& stream);  // from its position to its end
// What the game's keys are made of: any character outside ASCII counts as "?".
std::string Md5OfAscii(std::string_view text);

// Two lower-case digits a byte.
std::string HexText(std::string_view bytes);

}  // namespace host
