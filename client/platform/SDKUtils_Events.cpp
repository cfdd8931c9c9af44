/*
 * Reports game events to the SDK agent and mirrors them in the console. SDKSendEventLog adds the
 * common ids to the caller's table, sends it as JSON and notes the key in _adPointSign. The
 * Analytics calls go out through BaseCall or the agent and, except for AnalyticsIdentify, also
 * write to the trace log, which WriteEventLog fills only while IsShowTraceLog is on.
 */
#include "facade/ZDebug.h"
#include "host/base/Log.h"
#include "host/device/Preferences.h"
#include "platform/AnalyticsUtils.h"
#include "platform/BrevonSDKAgent.h"
#include "platform/SDKUtils.h"
#include "util/CommonUtil.h"

namespace ZarnThird {
namespace {

using host::Console;
using host::LogType;

constexpr std::string_view kShowTraceLog = "isShowTraceLog";
constexpr char kTraceKey[] = "统计日志";

}  // namespace

std::set<std::string> SDKUtils::ReportSDKSendEventKey;

void SDKUtils::SDKSendEventLog(Text key, Utils::JsonTable& info) {
  // A key goes out once, unless ReportSDKSendEventKey lists it: only unlisted keys are put into
  // _adPointSign at the end.
  if (_adPointSign.contains(key)) return;
  using SlgGame::CommonUtil;
  auto add = [&](const char* name, const std::string& value) {
    // try_emplace keeps a value the caller has already set under the same name. The table is the
    // caller's own, so the added fields stay in it after the call.
    if (!value.empty()) info.try_emplace(name, value);
  };
  add("uni_deviceId", CommonUtil::deviceCode());
  add("uni_accountId", CommonUtil::PlayerAccount);
  // Id 0 means no role yet, so uni_roleId is left out.
  add("uni_roleId", CommonUtil::PlayerCharacterId ? std::to_string(CommonUtil::PlayerCharacterId) : "");
  add("gameLaunchIdentity", Analytics::AnalyticsUtils::GameLaunchIdentity);

  std::string json = Utils::ToJson(info);
  if (SlgGame::Facade::ZDebug::IsDebug) Console::Write(LogType::Error, "sdklog---" + key);
  Console::Write(LogType::Log, "打点日志数据TLog Key=" + key + "|jsonStr=" + json);
  WriteEventLog("TLog", key, json);
  BrevonSDKAgent::Brevon_SendAnalyticsInfoLog(key, json);
  if (!ReportSDKSendEventKey.contains(key)) _adPointSign.insert(key);
}

void SDKUtils::SDKSendCityLevelLog(int level) {
  // Levels up to 20 are reported, and 25: 20 passes, 21 and 24 don't.
  if (level < 21 || level == 25) SDKSendEventLog(AD_POINT_CITYLEVEL + std::to_string(level));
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

// Joins entries in the table's order, as "a=1,b=x"; a null value gives "a=", and a JsonPart goes
// in as its raw JSON.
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
  // A negative value means the preference has not been read yet.
  if (_isShowTraceLog < 0) _isShowTraceLog = host::Preferences::GetInt(kShowTraceLog);
  return _isShowTraceLog == 1;
}
void SDKUtils::IsShowTraceLog(bool show) {
  _isShowTraceLog = show;
  host::Preferences::SetInt(kShowTraceLog, show);
}

void SDKUtils::WriteEventLog(Text key, Text eventName, Text info) {
  if (Inst().IsShowTraceLog()) Console::Write(LogType::Error, Format("[{0}] eventName={1}, info={2}", key, eventName, info));
}

}  // namespace ZarnThird
