#pragma once
// Texts are UTF-8. Where the game counts characters it counts UTF-16 units.
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace host {

size_t Utf16Length(std::string_view text);
// The first `units` units, never half a character.
std::string_view Utf16Left(std::string_view text, size_t units);
bool IsUtf8(std::string_view text);
// Bad bytes become U+FFFD.
std::u16string ToUtf16(std::string_view text);
std::string ToUtf8(std::u16string_view text);
// Reads one character at `at` and moves behind it; U+FFFD for a bad byte.
char32_t NextCharacter(std::string_view text, size_t& at);
void AppendCharacter(std::string& text, char32_t character);

// The parts between separators, empty ones too; an empty text is one empty part. They point into `text`.
std::vector<std::string_view> Split(std::string_view text, std::string_view separator);
// Without white space at both ends.
std::string_view Trim(std::string_view text);
// A whole text as a number, the same on every device: white space around it, a sign and, for float and double, a point
// and an exponent. None for anything else, and for what is out of range. For int32_t, int64_t, float and double.
template <class T>
std::optional<T> ParseNumber(std::string_view text);

}  // namespace host
