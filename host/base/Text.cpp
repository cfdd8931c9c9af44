/*
 * Decodes, encodes, cuts and parses UTF-8. NextCharacter is the one decoder, which IsUtf8 and the
 * UTF-16 functions step through a text with; it moves at least one byte each time, so their loops
 * end. ToUtf8 goes the other way through AppendCharacter. Split and Trim return views, so the text
 * must outlive them.
 */
#include "host/base/Text.h"

#include <charconv>
#include <cstdint>

namespace host {

char32_t NextCharacter(std::string_view text, size_t& at) {
  // Past the end this reads 0, which is no continuation byte, so a sequence that is cut off fails
  // the check below.
  auto byte = [&](size_t i) { return i < text.size() ? uint8_t(text[i]) : 0u; };
  uint32_t first = byte(at);
  // How many bytes follow the first. 0xC0 and 0xC1 could only begin overlong forms, and 0xF5 and
  // above would pass U+10FFFF.
  int more = first < 0x80                    ? 0
             : first >= 0xC2 && first < 0xE0 ? 1
             : (first & 0xF0) == 0xE0        ? 2
             : first >= 0xF0 && first < 0xF5 ? 3
                                             : -1;
  if (more <= 0) {
    ++at;
    return more == 0 ? char32_t(first) : U'\uFFFD';
  }
  // The mask drops the length bits. E2 82 AC: 2, then 2 << 6 | 2 = 0x82, then 0x82 << 6 | 0x2C =
  // 0x20AC.
  char32_t value = first & (0x3F >> more);
  for (int i = 1; i <= more; ++i) {
    uint32_t next = byte(at + size_t(i));
    if ((next & 0xC0) != 0x80) {
      // Skips just the first byte, so that a good character right behind a broken start is still
      // read.
      ++at;
      return U'\uFFFD';
    }
    value = value << 6 | (next & 0x3F);
  }
  // Longer forms than needed and lone surrogates are bad too, or one character could be written in
  // several ways.
  bool tooLong = (more == 2 && value < 0x800) || (more == 3 && value < 0x10000);
  if (tooLong || value > 0x10FFFF || (value >= 0xD800 && value < 0xE000)) {
    ++at;
    return U'\uFFFD';
  }
  at += size_t(more) + 1;
  return value;
}

bool IsUtf8(std::string_view text) {
  for (size_t at = 0; at < text.size();) {
    if (uint8_t(text[at]) < 0x80) {
      ++at;
      continue;
    }
    size_t begin = at;
    // A U+FFFD that really stands in the text takes three bytes, while an error moves by one.
    if (NextCharacter(text, at) == U'\uFFFD' && at - begin != 3) return false;
  }
  return true;
}

void AppendCharacter(std::string& text, char32_t c) {
  if (c < 0x80) {
    text += char(c);
  } else if (c < 0x800) {
    text += char(0xC0 | c >> 6);
    text += char(0x80 | (c & 0x3F));
  } else if (c < 0x10000) {
    text += char(0xE0 | c >> 12);
    text += char(0x80 | (c >> 6 & 0x3F));
    text += char(0x80 | (c & 0x3F));
  } else {
    text += char(0xF0 | c >> 18);
    text += char(0x80 | (c >> 12 & 0x3F));
    text += char(0x80 | (c >> 6 & 0x3F));
    text += char(0x80 | (c & 0x3F));
  }
}

size_t Utf16Length(std::string_view text) {
  size_t units = 0;
  for (size_t at = 0; at < text.size();) units += NextCharacter(text, at) >= 0x10000 ? 2 : 1;
  return units;
}

std::string_view Utf16Left(std::string_view text, size_t units) {
  size_t at = 0;
  while (at < text.size()) {
    size_t next = at;
    size_t need = NextCharacter(text, next) >= 0x10000 ? 2 : 1;
    // A character of two units doesn't fit where one is left, so the cut falls before it.
    if (need > units) break;
    units -= need;
    at = next;
  }
  return text.substr(0, at);
}

std::u16string ToUtf16(std::string_view text) {
  std::u16string out;
  for (size_t at = 0; at < text.size();) {
    char32_t c = NextCharacter(text, at);
    if (c >= 0x10000) {
      out += char16_t(0xD800 + ((c - 0x10000) >> 10));
      out += char16_t(0xDC00 + ((c - 0x10000) & 0x3FF));
    } else {
      out += char16_t(c);
    }
  }
  return out;
}

std::string ToUtf8(std::u16string_view text) {
  std::string out;
  for (size_t i = 0; i < text.size(); ++i) {
    char32_t c = text[i];
    // A high and a low half make one character: D83D DE00 gives 0x10000 + 0xF400 + 0x200 =
    // 0x1F600. A half without its partner becomes U+FFFD.
    if (c >= 0xD800 && c < 0xDC00 && i + 1 < text.size() && text[i + 1] >= 0xDC00 && text[i + 1] < 0xE000)
      c = 0x10000 + ((c - 0xD800) << 10) + (text[++i] - 0xDC00);
    else if (c >= 0xD800 && c < 0xE000) c = U'\uFFFD';
    AppendCharacter(out, c);
  }
  return out;
}

std::vector<std::string_view> Split(std::string_view text, std::string_view separator) {
  std::vector<std::string_view> parts;
  size_t at = 0;
  for (size_t end; !separator.empty() && (end = text.find(separator, at)) != text.npos; at = end + separator.size())
    parts.push_back(text.substr(at, end - at));
  parts.push_back(text.substr(at));
  return parts;
}

std::string_view Trim(std::string_view text) {
  constexpr std::string_view white = " \t\r\n\v\f";
  size_t begin = text.find_first_not_of(white);
  if (begin == text.npos) return {};
  return text.substr(begin, text.find_last_not_of(white) - begin + 1);
}

template <class T>
std::optional<T> ParseNumber(std::string_view text) {
  text = Trim(text);
  // from_chars knows no plus sign. In "+-5" it stays, so that the text is refused.
  if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
  T value{};
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  // The number must reach the end of the text: "12px" gives none.
  if (error != std::errc() || end != text.data() + text.size()) return {};
  return value;
}
// The template's body is in this file, so other files can use it just for these types.
template std::optional<int32_t> ParseNumber(std::string_view);
template std::optional<int64_t> ParseNumber(std::string_view);
template std::optional<float> ParseNumber(std::string_view);
template std::optional<double> ParseNumber(std::string_view);

}  // namespace host
