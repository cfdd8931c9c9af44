#pragma once
#include "util/codecs/JsonTable.h"

// One answer of the publisher's SDK.
struct CallbackParameter {
  CallbackParameter(std::string_view methodName, std::string_view jsonParam);
  // "METHOD|JSON" in one text.
  explicit CallbackParameter(std::string_view param);

  bool Result = false;  // it succeeded
  int Success = 0;
  std::string MethodName, ErrorCode, Desc;
  std::string JsonParam;  // as it came
  std::optional<Utils::JsonTable> InnerData;

  // `none` unless the value is there and a text.
  std::string GetValue(std::string_view key, std::string_view none = {}) const;
  const Utils::JsonValue* GetObject(std::string_view key) const;
  const Utils::JsonTable* GetInnerData() const { return InnerData ? &*InnerData : nullptr; }

 private:
  void Read();
};

namespace BrevonSDK {

// What the SDK is told and tells, for logs and for whoever watches it: the values that nobody could log in, pay or spend
// with. Of the others only the names.
std::string Masked(std::string_view json);

// An id, a count or a price: channels send them as texts or as numbers. None for anything else.
std::optional<std::string> Written(const Utils::JsonTable& table, std::string_view key);

}  // namespace BrevonSDK
