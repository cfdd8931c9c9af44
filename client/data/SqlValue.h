#pragma once
// One value on its way into a statement: bound as a parameter, or written into a condition. It only looks at texts and
// bytes; they must outlive it.
#include <concepts>
#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

struct sqlite3_stmt;

namespace ZSqlite {

using Bytes = std::vector<uint8_t>;

class SqlValue {
 public:
  SqlValue(std::nullptr_t) {}
  template <std::same_as<bool> T>  // and nothing that turns into one, as pointers do
  SqlValue(T value) : value_(value) {}
  // All that fit a database integer; characters and unsigned 64-bit numbers don't.
  template <std::integral T>
    requires(!std::same_as<T, bool>)
  SqlValue(T value) {
    if constexpr (Character<T>) value_ = Unknown{"Char", uint64_t(value)};
    else if constexpr (std::unsigned_integral<T> && sizeof(T) == 8) value_ = Unknown{"UInt64", value};
    else value_ = int64_t(value);
  }
  SqlValue(float value) : value_(value) {}
  SqlValue(double value) : value_(value) {}
  // A view without data is an absent text.
  SqlValue(std::string_view text) {
    if (text.data()) value_ = text;
  }
  SqlValue(const std::string& text) : value_(std::string_view(text)) {}
  SqlValue(const char* text) : SqlValue(text ? std::string_view(text) : std::string_view()) {}
  SqlValue(const std::optional<std::string>& text) {
    if (text) value_ = std::string_view(*text);
  }
  SqlValue(std::span<const uint8_t> bytes) : value_(bytes) {}
  SqlValue(const Bytes& bytes) : value_(std::span<const uint8_t>(bytes)) {}

  // Parameters count from 1.
  void Bind(sqlite3_stmt* statement, int index) const;
  // As part of a statement's text: texts quoted, True as 1.
  std::string Literal() const;
  // As people read it.
  std::string Text() const;

 private:
  template <class T>
  static constexpr bool Character =
      std::same_as<T, char> || std::same_as<T, wchar_t> || std::same_as<T, char16_t> || std::same_as<T, char32_t>;
  struct Unknown {
    const char* type;
    uint64_t value;
  };
  std::variant<std::nullptr_t, bool, int64_t, float, double, std::string_view, std::span<const uint8_t>, Unknown> value_;
};

}  // namespace ZSqlite
