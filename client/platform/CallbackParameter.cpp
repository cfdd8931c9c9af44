/*
 * Turns an SDK answer into a method name, a parsed table and a few ready fields, and offers
 * helpers to mask or read such tables. Both constructors end in Read, which derives the rest from
 * the two texts.
 */
#include "platform/CallbackParameter.h"

#include "host/base/Format.h"
#include "host/base/Numbers.h"

CallbackParameter::CallbackParameter(std::string_view methodName, std::string_view jsonParam)
    : MethodName(methodName), JsonParam(jsonParam) {
  Read();
}

// Splits at the first bar, so later bars stay in the JSON. Without a bar both texts stay empty,
// and Read takes it for a channel answer.
CallbackParameter::CallbackParameter(std::string_view param) {
  size_t bar = param.find('|');
  if (bar != param.npos) {
    MethodName = param.substr(0, bar);
    JsonParam = param.substr(bar + 1);
  }
  Read();
}

void CallbackParameter::Read() {
  if (MethodName.empty()) MethodName = "Callback_Brevon_Channel_Spreads";
  InnerData = Utils::ParseTable(JsonParam);
  // The mark is the text "1", or from some channels the number.
  if (InnerData) Success = host::Truncate(Utils::Number(*InnerData, "success"));
  Result = Success == 1;
  ErrorCode = GetValue("code", "0");
  Desc = GetValue("desc");
}

std::string CallbackParameter::GetValue(std::string_view key, std::string_view none) const {
  return InnerData ? Utils::Text(*InnerData, key, none) : std::string(none);
}

const Utils::JsonValue* CallbackParameter::GetObject(std::string_view key) const {
  return InnerData ? Utils::Find(*InnerData, key) : nullptr;
}

namespace BrevonSDK {

std::string Masked(std::string_view json) {
  auto table = Utils::ParseTable(json);
  // What can't be parsed is hidden whole.
  if (!table) return json.empty() ? "" : "***";
  for (auto value = table->begin(); value != table->end(); ++value) {
    const std::string& name = value->first;
    // {"code":"0","token":"x"} becomes {"code":"0","token":"***"}; a nested value is replaced
    // whole.
    if (name != "success" && name != "code" && name != "desc" && name != "id" && name != "usage" && name != "userId")
      value.value() = "***";
  }
  return Utils::ToJson(*table);
}

std::optional<std::string> Written(const Utils::JsonTable& table, std::string_view key) {
  const Utils::JsonValue* value = Utils::Find(table, key);
  // get_if returns null for a null pointer, so a missing key falls through to nullopt.
  if (auto* text = std::get_if<std::string>(value)) return *text;
  if (auto* whole = std::get_if<int64_t>(value)) return ToText(*whole);
  auto* number = std::get_if<double>(value);
  return number ? std::optional(ToText(*number)) : std::nullopt;
}

}  // namespace BrevonSDK
