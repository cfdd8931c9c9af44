/*
 * Reaches the device through `utils`, guarded by the list of functions that the bridge says it
 * has. `CheckHaveFunc` loads that list when needed, and the queries and both `BaseCall` forms go
 * through it before calling. Values that stay the same are cached in fields, while memory,
 * country, operator and notification state are asked for each time.
 */
#include "host/base/Log.h"
#include "host/base/Text.h"
#include "localization/LocalizationMod.h"
#include "platform/SDKUtils.h"
#include "util/D2.h"

namespace ZarnThird {

// A failed or empty answer leaves the list empty, so the next check asks again; once it holds an
// entry it is kept for the component's life.
void SDKUtils::RefreshFuncList() {
  if (!_funcList.empty()) return;
  std::string reply = utils->SDKCallFunc(SDK_FUNC_GETMETHODS);
  auto methods = Utils::ParseTable(reply);
  if (!methods) return SlgGame::D2::LogImportant("[SDKUtils] RefreshFuncList fail : " + reply, host::LogType::Log);
  for (auto& [name, listed] : *methods) {
    auto* mark = std::get_if<int64_t>(&listed);
    // Entries read before the bad one stay: {"getNewMac":1,"jumpApp":"1"} leaves `getNewMac`
    // usable and `jumpApp` unknown.
    if (!mark) return SlgGame::D2::LogImportant("[SDKUtils] RefreshFuncList fail : no number for " + name, host::LogType::Log);
    _funcList[name] = int(*mark);
  }
}

bool SDKUtils::CheckHaveFunc(Text funcName) {
  RefreshFuncList();
  auto found = _funcList.find(funcName);
  // A function listed with 0 counts as missing.
  return found != _funcList.end() && found->second == 1;
}

bool SDKUtils::BaseCall(Text funcName, const std::optional<host::JavaArg>& obj) {
  if (!CheckHaveFunc(funcName)) return false;
  utils->SDKCallFunc(funcName, obj);
  // True means that the call was made, not that the device did what was asked.
  return true;
}

bool SDKUtils::BaseCall(Text funcName, const host::JavaArg& obj1, const host::JavaArg& obj2) {
  if (!CheckHaveFunc(funcName)) {
    host::Console::Write(host::LogType::Error, "sdkutils.java---找不到方法---" + funcName);
    return false;
  }
  utils->SDKCallFunc(funcName, obj1, obj2);
  return true;
}

// `answer` is the caller's cache field and is filled in place. An empty reply is not remembered,
// so the next call asks again.
std::string SDKUtils::AskOnce(std::string& answer, Text funcName) {
  if (answer.empty() && CheckHaveFunc(funcName)) answer = utils->SDKCallFunc(funcName);
  return answer;
}

std::string SDKUtils::SDKGetGAID() {
  AskOnce(_gaid, SDK_FUNC_GETGAID);
  // "VOID" is wiped from the cache too, so callers see an empty id and a later call tries again.
  if (_gaid == "VOID") _gaid.clear();
  return _gaid;
}
std::string SDKUtils::SDKMAC() { return AskOnce(_mac, SDK_FUNC_GETMAC); }
std::string SDKUtils::SDKIMEI() { return AskOnce(_imei, SDK_FUNC_GETIMEI); }

std::string SDKUtils::SDKIsNotificationEnabled() {
  return CheckHaveFunc(SDK_FUNC_ISNOTIFICATIONENABLED) ? utils->SDKCallFunc(SDK_FUNC_ISNOTIFICATIONENABLED) : "-1";
}
std::string SDKUtils::SDKGetNetworkOperatorName() {
  return CheckHaveFunc(SDK_FUNC_GETNETWORKOPERATORNAME) ? utils->SDKCallFunc(SDK_FUNC_GETNETWORKOPERATORNAME) : "";
}
std::string SDKUtils::SDKGetCountry() { return CheckHaveFunc(SDK_FUNC_GETCOUNTRY) ? utils->SDKCallFunc(SDK_FUNC_GETCOUNTRY) : ""; }

bool SDKUtils::SDKIsSimulator() {
  // "-1" means not asked yet. A reply of "0" is kept as well, so a real device is asked once.
  if (_isEmulator == "-1" && CheckHaveFunc(SDK_FUNC_ISSIMULATOR)) _isEmulator = utils->SDKCallFunc(SDK_FUNC_ISSIMULATOR);
  return _isEmulator == "1";
}

float SDKUtils::SDKGetFreeMem() {
  if (!CheckHaveFunc(SDK_FUNC_GETFREEMEM)) return -1;
  auto bytes = host::ParseNumber<int64_t>(utils->SDKCallFunc(SDK_FUNC_GETFREEMEM));
  // Converting before dividing keeps the fraction: 1572864 bytes give 1.5. A reply that is no
  // number gives -1.
  return bytes ? float(*bytes) / (1 << 20) : -1;
}

void SDKUtils::SDKOpenNotification(bool showTips) {
  Utils::JsonTable dialog{{"show", showTips ? "1" : "0"}};
  // Without tips the bridge gets only "show" as "0", and no texts are looked up.
  if (showTips) {
    auto& texts = SlgGame::LocalizationMod::Inst();
    dialog["title"] = texts.GetStaticText("title_tips");
    dialog["msg"] = texts.GetStaticText("tips_push_content");
    dialog["go"] = texts.GetStaticText("btn_go_open");
    dialog["cancel"] = texts.GetStaticText("btn_refuse");
  }
  BaseCall(SDK_FUNC_OPENNOTIFICATION, Utils::ToJson(dialog));
}

// Uses the form with two arguments, which also logs an error when the function is missing.
bool SDKUtils::SDKJumpApp(Text pkgName, Text uri) { return BaseCall(SDK_FUNC_JUMPAPP, pkgName, uri); }

}  // namespace ZarnThird
