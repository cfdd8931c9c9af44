/*
 * Keeps text inline behind a 16-bit length; reading goes through View, which points into the
 * object itself and must not outlive it.
 */
#pragma once
#include <algorithm>
#include <cstdint>
#include <string>
#include <string_view>

namespace host::entities {

// A short text inside a component. What doesn't fit is cut off, between two characters.
template <size_t kCapacity>
class FixedString {
 public:
  FixedString() = default;
  FixedString(std::string_view text) {
    // If the first byte left out continues a UTF-8 character, the cut moves back to that
    // character's start: with 29 bytes of room and a two-byte character at 28 and 29, the length
    // becomes 28.
    size_t length = std::min(text.size(), kCapacity);
    while (length > 0 && length < text.size() && (text[length] & 0xc0) == 0x80) --length;
    // copy adds no terminator; the zeroed array's spare byte serves as one.
    length_ = uint16_t(text.copy(bytes_, length));
  }
  FixedString(const char* text) : FixedString(std::string_view(text)) {}
  FixedString(const std::string& text) : FixedString(std::string_view(text)) {}

  std::string_view View() const { return {bytes_, length_}; }
  std::string ToString() const { return std::string(View()); }
  int Length() const { return length_; }
  bool IsEmpty() const { return length_ == 0; }
  size_t Hash() const { return std::hash<std::string_view>()(View()); }
  bool operator==(const FixedString& other) const { return View() == other.View(); }

 private:
  uint16_t length_ = 0;
  char bytes_[kCapacity + 1] = {};
};

using FixedString32 = FixedString<29>;
using FixedString64 = FixedString<61>;

}  // namespace host::entities
