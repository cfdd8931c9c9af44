#pragma once
#include <optional>
#include <string>

#include "host/phone/Java.h"

namespace ZarnThird {

// The makers' device bridge: functions by name, which answer with a text.
class ISDKUtils {
 public:
  virtual ~ISDKUtils() = default;
  virtual std::string SDKCallFunc(const std::string& funcName, const std::optional<host::JavaArg>& obj = {}) = 0;
  virtual std::string SDKCallFunc(const std::string& funcName, const host::JavaArg& obj1, const host::JavaArg& obj2) = 0;
};

// A function that fails is logged, and answers with the empty text.
class SDKUtils_android : public ISDKUtils {
 public:
  std::string SDKCallFunc(const std::string& funcName, const std::optional<host::JavaArg>& obj = {}) override;
  std::string SDKCallFunc(const std::string& funcName, const host::JavaArg& obj1, const host::JavaArg& obj2) override;
};

}  // namespace ZarnThird
