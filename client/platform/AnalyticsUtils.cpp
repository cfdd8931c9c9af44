#include "platform/AnalyticsUtils.h"

#include "facade/Game.h"
#include "game/TimeMod.h"
#include "host/base/Clock.h"
#include "host/base/Date.h"
#include "host/base/Random.h"
#include "host/device/Device.h"
#include "localization/LangMainMod.h"
#include "localization/LocalizationMod.h"
#include "platform/SDKUtils.h"
#include "util/CommonUtil.h"
#include "util/EnumValues.h"

namespace Analytics {

using SlgGame::CommonUtil;
using SlgGame::Facade::Game;
using Utils::JsonTable;
using ZarnThird::SDKUtils;

namespace {

constexpr std::string_view kFunnel = "login_funnel";

std::string TimeText(int64_t utcMilliseconds) {
  host::Date date = host::Date::Utc(utcMilliseconds);
  return Format("{0:D4}-{1:D2}-{2:D2} {3:D2}:{4:D2}:{5:D2}.{6:D3}", date.year, date.month, date.day, date.hour, date.minute,
                date.second, date.millisecond);
}

std::string GetEventId(std::string_view key, int64_t time) {
  std::string adjustId = SDKUtils::Inst().SDKGetAdjustAdid();
  std::string id = Format("{0}_{1}_{2}_{3}_{4}_{5}_", key, time, CommonUtil::deviceCode(), adjustId.empty() ? "0" : adjustId,
                          CommonUtil::PlayerAccount, CommonUtil::PlayerCharacterId);
  for (int i = 0; i < 20; ++i) id += "1234567890abcdefghijklmnopqrstuvwxyz"[host::Random::Range(0, 36)];
  return id;
}

void Forget() {
  AnalyticsUtils::LaunchTime = 0;
  AnalyticsUtils::GameLaunchIdentity.clear();
  AnalyticsUtils::TracePropAfterLogin.clear();
}

}  // namespace

JsonTable AnalyticsUtils::TracePropAfterLogin;
Func<JsonTable> AnalyticsUtils::GetTracePropObjectsAfterLogin;
std::string AnalyticsUtils::GameLaunchIdentity;
int64_t AnalyticsUtils::LaunchTime = 0;

void AnalyticsUtils::Init() {
  SDKUtils::Inst().AnalyticsIdentify(CommonUtil::deviceCode());
  Forget();
  DoLoginTraceRecord(LogEventKey::gameLaunch);
  Game::TraceEventLog = {&DoLoginTraceRecord};
  Game::TraceEventLogWithString = {&DoTraceRecordWithString};
  Game::OnTracePopUpEventLog = {&DoTracePopUpEventLog};
  Game::OnTracePopUpEventLogWithDic = {&DoTracePopUpEventLogWithDic};
}

void AnalyticsUtils::Dispose() {
  Forget();
  Game::TraceEventLog = nullptr;
  Game::TraceEventLogWithString = nullptr;
  Game::OnTracePopUpEventLog = nullptr;
  Game::OnTracePopUpEventLogWithDic = nullptr;
}

void AnalyticsUtils::DoTraceRecordWithString(const std::string& key, const JsonTable& properties) {
  const int64_t client = host::Clock::UtcMilliseconds();
  auto& time = SlgGame::TimeMod::Inst();
  const int64_t now = time.HasSyncServerTime ? time.GetServerTimeMS() : client;
  if (key == kFunnel && GameLaunchIdentity.empty()) {
    GameLaunchIdentity = GetEventId(key, now);
    LaunchTime = now;
  }
  JsonTable event{
      {"event_time", TimeText(now)},
      {"uni_isSupportGPUInstancing", true},
      {"ram", host::Device::Current().systemMemory},
      {"is_emulator", CommonUtil::IsAndroidSimulator()},
      {"uni_clientLanguage", std::string(SlgGame::LangMainMod::CodeOf(SlgGame::LocalizationMod::Inst().CurrentLanguage()))},
      {"client_time", client},
      {"dtevent_time", TimeText(client)}};
  for (auto& [name, value] : properties) event[name] = value;
  for (auto& [name, value] : TracePropAfterLogin) event[name] = value;
  event["logname"] = key;
  std::string json = Utils::ToJson(event);
  SDKUtils::Inst().AnalyticsTrack(key, json, {{"actId", key}, {"actName", key}, {"detail", json}});
}

void AnalyticsUtils::DoLoginTraceRecord(LogEventKey key) {
  DoTraceRecordWithString(std::string(kFunnel), {{"step_id", std::string(Utils::EnumName(key))}});
}

void AnalyticsUtils::DoTracePopUpEventLog(const TracePopUpData& data) {
  DoTracePopUpEventLogWithDic(data, GetTracePropObjectsAfterLogin ? GetTracePropObjectsAfterLogin() : JsonTable());
}

void AnalyticsUtils::DoTracePopUpEventLogWithDic(const TracePopUpData& data, const JsonTable& properties) {
  JsonTable event = properties;
  event["popUpWindowUITemplate"] = data.popUpWindowUITemplate;
  event["popUpWindowTitle"] = data.popUpWindowTitle;
  event["popUpWindowContent"] = data.popUpWindowContent;
  if (data.popUpWindowErrorCode) event["popUpWindowErrorCode"] = data.popUpWindowErrorCode;
  DoTraceRecordWithString("popUpWindow", event);
}

}  // namespace Analytics
