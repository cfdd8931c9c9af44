#pragma once
#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace ZSqlite {

struct JsonValue;
using JsonList = std::vector<JsonValue>;
using JsonTable = std::map<std::variant<std::string, int64_t>, JsonValue>;

struct JsonValue : std::variant<std::nullptr_t, bool, int64_t, double, std::string, JsonList, JsonTable> {
  using variant::variant;
};

// Compact texts that look like JSON and are read more freely: white space anywhere, either bracket closes, a backslash
// keeps the next character as it is and means nothing else. Number keys are written bare, and read as texts.
struct Jsonparser {
  // Of a table or a list; throws for anything else.
  static std::string pack(const JsonValue& dict);
  // Null where the text holds neither. What is left open at its end is returned as far as it went. Throws at values that
  // are no value, as 1E5 (a fraction needs its point).
  static JsonValue unpack(std::string_view jsonstr);
};

}  // namespace ZSqlite
