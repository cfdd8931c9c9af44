#pragma once
// Texts are UTF-8. Where the game counts characters it counts UTF-16 units.
#include <string>
#include <string_view>

namespace host {

size_t Utf16Length(std::string_view text);
// The first `units` units, never half a character.
std::string_view Utf16Left(std::string_view text, size_t units);
// Bad bytes become U+FFFD.
std::u16string ToUtf16(std::string_view text);
std::string ToUtf8(std::u16string_view text);
// Reads one character at `at` and moves behind it; U+FFFD for a bad byte.
char32_t NextCharacter(std::string_view text, size_t& at);
void AppendCharacter(std::string& text, char32_t character);

}  // namespace host
