#include "util/codecs/JsonTable.h"

#include <nlohmann/json.hpp>

#include "host/assets/Nesting.h"
#include "host/base/Text.h"

namespace Utils {
namespace {

using Json = nlohmann::ordered_json;

std::string Write(const Json& json) { return json.dump(-1, ' ', false, Json::error_handler_t::replace); }

JsonTable ToTable(Json& json) {
  JsonTable table;
  for (auto& [key, value] : json.items()) {
    JsonValue& to = table[key];
    if (value.is_string()) to = std::move(value.get_ref<std::string&>());
    else if (value.is_boolean()) to = value.get<bool>();
    else if (value.is_number_integer()) to = value.get<int64_t>();
    else if (value.is_number()) to = value.get<double>();
    else if (value.is_null()) to = nullptr;
    else to = JsonPart{Write(value)};
  }
  return table;
}

Json Parse(std::string_view text) {
  if (host::IsNestedTooDeeply(text)) return Json::value_t::discarded;
  return Json::parse(text, nullptr, false);
}

std::string_view Inner(const JsonTable& table, std::string_view key) {
  const JsonValue* value = Find(table, key);
  if (auto* text = std::get_if<std::string>(value)) return *text;
  auto* part = std::get_if<JsonPart>(value);
  return part ? part->json : std::string_view();
}

}  // namespace

std::string ToJson(const JsonTable& table) {
  Json json = Json::object();
  for (auto& [key, value] : table) {
    json[key] = std::visit(
        [](const auto& plain) -> Json {
          if constexpr (std::is_same_v<std::decay_t<decltype(plain)>, JsonPart>) return Parse(plain.json);
          else return plain;
        },
        value);
  }
  return Write(json);
}

std::optional<JsonTable> ParseTable(std::string_view text) {
  Json json = Parse(text);
  if (!json.is_object()) return std::nullopt;
  return ToTable(json);
}

const JsonValue* Find(const JsonTable& table, std::string_view key) {
  auto found = table.find(std::string(key));
  return found == table.end() ? nullptr : &found->second;
}

std::string Text(const JsonTable& table, std::string_view key, std::string_view none) {
  auto* text = std::get_if<std::string>(Find(table, key));
  return std::string(text ? *text : none);
}

double Number(const JsonTable& table, std::string_view key) {
  const JsonValue* value = Find(table, key);
  if (auto* whole = std::get_if<int64_t>(value)) return double(*whole);
  if (auto* real = std::get_if<double>(value)) return *real;
  auto* text = std::get_if<std::string>(value);
  return text ? host::ParseNumber<double>(*text).value_or(0) : 0;
}

std::optional<JsonTable> Table(const JsonTable& table, std::string_view key) { return ParseTable(Inner(table, key)); }

std::optional<std::vector<JsonTable>> Tables(const JsonTable& table, std::string_view key) {
  Json list = Parse(Inner(table, key));
  if (!list.is_array()) return std::nullopt;
  std::vector<JsonTable> tables;
  for (Json& one : list)
    if (one.is_object()) tables.push_back(ToTable(one));
  return tables;
}

std::vector<std::string> Texts(const JsonTable& table, std::string_view key) {
  std::vector<std::string> texts;
  for (const Json& one : Parse(Inner(table, key)))
    if (one.is_string()) texts.push_back(one);
  return texts;
}

}  // namespace Utils
