#pragma once
// Texts as rows of bytes. What counts characters or reads numbers stands in Text.h.
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

namespace host {

inline std::span<const uint8_t> BytesOf(std::string_view text) {
  return {reinterpret_cast<const uint8_t*>(text.data()), text.size()};
}

inline constexpr std::string_view kByteOrderMark = "\xEF\xBB\xBF";
inline std::string_view WithoutByteOrderMark(std::string_view text) {
  return text.substr(text.starts_with(kByteOrderMark) ? kByteOrderMark.size() : 0);
}

// From left to right; what was put in is not searched again.
inline std::string ReplaceAll(std::string_view text, std::string_view part, std::string_view with) {
  std::string replaced;
  for (size_t at; !part.empty() && (at = text.find(part)) != text.npos; text.remove_prefix(at + part.size()))
    replaced.append(text.substr(0, at)).append(with);
  replaced.append(text);
  return replaced;
}

// A to Z only, the same on every device.
constexpr char Lower(char letter) { return letter >= 'A' && letter <= 'Z' ? char(letter - 'A' + 'a') : letter; }
inline std::string Lower(std::string_view text) {
  std::string lower(text);
  for (char& letter : lower) letter = Lower(letter);
  return lower;
}

}  // namespace host
