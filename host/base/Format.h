#pragma once
// Composite formats, the same on every device whatever its language:
//   Format("{0:D2}:{1:D2}", 5, 7) == "05:07"      Format("{0}", true) == "True"
// Codes: D, F, N, X, x, P, E, G and patterns of 0 # , . and %; {0,8} and {0,-8} pad. A number that the arguments
// lack, or a stray brace, throws std::invalid_argument.
#include <cstdint>
#include <initializer_list>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace host {

class FormatArg {
 public:
  enum class Kind : uint8_t { Bool, Int, Uint, Float, Double, Text };

  FormatArg(bool value) : kind(Kind::Bool), integer(value) {}
  template <class T>
    requires(std::is_integral_v<T> && !std::is_same_v<T, bool> && !std::is_same_v<T, char>)
  FormatArg(T value) : kind(std::is_signed_v<T> ? Kind::Int : Kind::Uint), bytes(sizeof(T)), integer(static_cast<int64_t>(value)) {}
  template <class T>
    requires std::is_enum_v<T>
  FormatArg(T value) : FormatArg(static_cast<std::underlying_type_t<T>>(value)) {}
  FormatArg(float value) : kind(Kind::Float), number(value) {}
  FormatArg(double value) : kind(Kind::Double), number(value) {}
  FormatArg(std::string_view value) : kind(Kind::Text), text(value) {}
  FormatArg(const std::string& value) : kind(Kind::Text), text(value) {}
  FormatArg(const char* value) : kind(Kind::Text), text(value ? value : "") {}
  FormatArg(char value) : kind(Kind::Text), letter(value), text(&letter, 1) {}
  FormatArg(const FormatArg& other) { *this = other; }
  FormatArg& operator=(const FormatArg& other) {
    kind = other.kind;
    bytes = other.bytes;
    letter = other.letter;
    integer = other.integer;
    number = other.number;
    text = other.text.data() == &other.letter ? std::string_view(&letter, 1) : other.text;
    return *this;
  }

  Kind kind;
  uint8_t bytes = 8;
  char letter = 0;
  int64_t integer = 0;
  double number = 0;
  std::string_view text;
};

std::string FormatList(std::string_view format, std::span<const FormatArg> args);
// Into a text that is used again and again, whose memory serves again.
void FormatInto(std::string& text, std::string_view format, std::span<const FormatArg> args);

template <class... Args>
std::string Format(std::string_view format, const Args&... args) {
  if constexpr (sizeof...(Args) == 0) {
    return FormatList(format, {});
  } else {
    const FormatArg list[] = {FormatArg(args)...};
    return FormatList(format, list);
  }
}

// One value as "{0}" or "{0:code}" shows it.
std::string ToText(const FormatArg& value, std::string_view code = {});

}  // namespace host

using host::Format;
using host::ToText;
