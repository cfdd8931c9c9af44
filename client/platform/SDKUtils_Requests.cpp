#include <fstream>

#include "host/base/Folders.h"
#include "host/base/Log.h"
#include "host/device/Preferences.h"
#include "platform/AnalyticsUtils.h"
#include "platform/BrevonSDKAgent.h"
#include "platform/SDKUtils.h"
#include "util/CommonUtil.h"

namespace ZarnThird {
namespace {

constexpr std::string_view kShowTraceLog = "isShowTraceLog";
constexpr char kTraceKey[] = "统计日志";
std::ofstream eventLog;

void Log(const std::string& text) { host::Console::Write(host::LogType::Log, text); }

}  // namespace

std::set<std::string> SDKUtils::ReportSDKSendEventKey;

void SDKUtils::ExitGame(bool) { BrevonSDKAgent::Brevon_ExitGame(0); }
void SDKUtils::NetworkDiagnosis(Text checkTargetArray, Text extParams, Text isDisplay) {
  BrevonSDKAgent::Brevon_NetworkDiagnosis(checkTargetArray, extParams, isDisplay);
}

std::string SDKUtils::SDKGetServiceId() {
  if (_serviceId.empty()) _serviceId = BrevonSDKAgent::Brevon_GetServiceId();
  return _serviceId;
}
std::string SDKUtils::SDKGetLocaleId() { return BrevonSDKAgent::Brevon_GetLocaleId(); }
std::string SDKUtils::SDKGetAdjustAdid() {
  if (_adjustAdid.empty()) _adjustAdid = BrevonSDKAgent::Brevon_Channel_Spreads("getAdjustAdid", "{}");
  if (_adjustAdid == "VOID") _adjustAdid.clear();
  return _adjustAdid;
}

void SDKUtils::SDKSendEventLog(Text key, Utils::JsonTable info) {
  if (_adPointSign.contains(key)) return;
  using SlgGame::CommonUtil;
  auto add = [&](const char* name, const std::string& value) {
    if (!value.empty()) info.try_emplace(name, value);
  };
  add("uni_deviceId", CommonUtil::deviceCode());
  add("uni_accountId", CommonUtil::PlayerAccount);
  add("uni_roleId", CommonUtil::PlayerCharacterId ? std::to_string(CommonUtil::PlayerCharacterId) : "");
  add("gameLaunchIdentity", Analytics::AnalyticsUtils::GameLaunchIdentity);

  std::string json = Utils::ToJson(info);
  Log("打点日志数据TLog Key=" + key + "|jsonStr=" + json);
  WriteEventLog("TLog", key, json);
  BrevonSDKAgent::Brevon_SendAnalyticsInfoLog(key, json);
  if (!ReportSDKSendEventKey.contains(key)) _adPointSign.insert(key);
}

void SDKUtils::AnalyticsIdentify(Text firstId) { BaseCall(SDK_FUNC_EVENT_IDENTIFY, firstId); }
void SDKUtils::AnalyticsTrack(Text eventName, Text strLogs, const Utils::JsonTable& gameLogs) {
  BrevonSDKAgent::Brevon_SendGameInfoLog("1003", eventName, Utils::ToJson(gameLogs));
  WriteEventLog(kTraceKey, eventName, strLogs);
}
void SDKUtils::AnalyticsLogin(Text serverId_RoleId) {
  BaseCall(SDK_FUNC_EVENT_LOGIN, serverId_RoleId);
  WriteEventLog(kTraceKey, SDK_FUNC_EVENT_LOGIN, serverId_RoleId);
}
void SDKUtils::AnalyticsLogout() {
  BaseCall(SDK_FUNC_EVENT_LOGOUT);
  WriteEventLog(kTraceKey, SDK_FUNC_EVENT_LOGOUT);
}
void SDKUtils::AnalyticsTimeEventStart(Text eventName) {
  BaseCall(SDK_FUNC_EVENT_START, eventName);
  WriteEventLog(kTraceKey, eventName);
}
void SDKUtils::AnalyticsTimeEventEnd(Text eventName, const Utils::JsonTable& logs) {
  const std::string text = EventDicToString(logs);
  BaseCall(SDK_FUNC_EVENT_END, text);
  WriteEventLog(kTraceKey, eventName, text);
}

std::string SDKUtils::EventDicToString(const Utils::JsonTable& logs) {
  auto written = []<class T>(const T& value) -> std::string {
    if constexpr (std::is_same_v<T, Utils::JsonPart>) return value.json;
    else if constexpr (std::is_null_pointer_v<T>) return "";
    else return ToText(value);
  };
  std::string text;
  for (auto& [name, value] : logs) text += (text.empty() ? "" : ",") + name + "=" + std::visit(written, value);
  return text;
}

bool SDKUtils::IsShowTraceLog() {
  if (_isShowTraceLog < 0) _isShowTraceLog = host::Preferences::GetInt(kShowTraceLog);
  return _isShowTraceLog == 1;
}
void SDKUtils::IsShowTraceLog(bool show) {
  _isShowTraceLog = show;
  host::Preferences::SetInt(kShowTraceLog, show);
}

void SDKUtils::WriteEventLog(Text key, Text eventName, Text info) {
  if (!Inst().IsShowTraceLog()) return;
  std::string line = Format("[{0}] eventName={1}, info={2}", key, eventName, info);
  Log(line);
  if (!eventLog.is_open()) eventLog.open(host::Folders::PersistentData() + "/sdk_events.log", std::ios::app);
  eventLog << line << '\n';
}
void SDKUtils::CloseEventLog() { eventLog.close(); }

}  // namespace ZarnThird
