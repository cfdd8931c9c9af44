#pragma once
// Names and plain values in their order: what a service takes and gives as a JSON object.
#include <tsl/ordered_map.h>

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace Utils {

// A list or an object inside, as it was written.
struct JsonPart {
  std::string json;
};
using JsonValue = std::variant<std::string, bool, int64_t, double, JsonPart, std::nullptr_t>;
using JsonTable = tsl::ordered_map<std::string, JsonValue>;

std::string ToJson(const JsonTable& table);
// None for everything but a JSON object.
std::optional<JsonTable> ParseTable(std::string_view json);

// None where there is no such name.
const JsonValue* Find(const JsonTable& table, std::string_view key);
// `none` unless the value is there and a text.
std::string Text(const JsonTable& table, std::string_view key, std::string_view none = {});
// Also of a text that is a number; 0 for everything else.
double Number(const JsonTable& table, std::string_view key);
// The object, the objects or the texts under a name, also where they were written into a text.
std::optional<JsonTable> Table(const JsonTable& table, std::string_view key);
std::optional<std::vector<JsonTable>> Tables(const JsonTable& table, std::string_view key);
std::vector<std::string> Texts(const JsonTable& table, std::string_view key);

}  // namespace Utils
