/*
 * Sends both overloads through one helper, so that a single place names the Java class and stops
 * exceptions.
 */
#include "platform/ISDKUtils.h"

#include "engine/core/D.h"
#include "host/base/Log.h"

namespace ZarnThird {
namespace {

std::string Call(const std::string& funcName, const host::JavaArgs& args) {
  try {
    return host::Java::Call("zarnlibs.tessaly.bridge.SDKUtils", funcName, args);
  } catch (...) {
    // For the caller a failure looks like an empty answer; only the log tells them apart.
    VlkGame::D::Error("SDKUtils_android {0} error : {1}", funcName, host::ExceptionText());
    return "";
  }
}

}  // namespace

std::string SDKUtils_android::SDKCallFunc(const std::string& funcName, const std::optional<host::JavaArg>& obj) {
  // No obj means no argument at all, not an empty one.
  return Call(funcName, obj ? host::JavaArgs{*obj} : host::JavaArgs());
}
std::string SDKUtils_android::SDKCallFunc(const std::string& funcName, const host::JavaArg& obj1, const host::JavaArg& obj2) {
  return Call(funcName, {obj1, obj2});
}

}  // namespace ZarnThird
