/*
 * Builds analytics events as JSON tables and hands them to SDKUtils. An event starts at
 * DoTraceRecordWithString, directly or through the login and dialog helpers, gets its common
 * properties in PrepareBaseproperties, and is sent as text from the shared sendProperties table.
 * Init must run first: it clears what an earlier run left, records the launch and fills Game's
 * slots, which Dispose empties again. Times come from the server's clock once that is synchronised
 * and from the device's before.
 */
#include "platform/AnalyticsUtils.h"

#include <arpa/inet.h>
#include <ifaddrs.h>

#include "facade/Game.h"
#include "game/TimeMod.h"
#include "host/base/Date.h"
#include "host/base/Random.h"
#include "host/device/Device.h"
#include "host/draw/Graphics.h"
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

// Serves both as the key of launch steps and as the test for who may create the launch identity,
// so the two cannot drift apart.
constexpr std::string_view kFunnel = "login_funnel";
// Holds the table of the latest event; PrepareBaseproperties replaces it and returns a reference
// to it.
JsonTable sendProperties;

std::string TimeText(int64_t utcMilliseconds) {
  host::Date date = host::Date::Utc(utcMilliseconds);
  // Pads with zeros to a fixed width: month 3 becomes 03 and millisecond 7 becomes 007, so these
  // texts sort in order of time.
  return Format("{0:D4}-{1:D2}-{2:D2} {3:D2}:{4:D2}:{5:D2}.{6:D3}", date.year, date.month, date.day, date.hour, date.minute,
                date.second, date.millisecond);
}

void Forget() {
  AnalyticsUtils::LaunchTime = 0;
  AnalyticsUtils::GameLaunchIdentity.clear();
  AnalyticsUtils::TracePropAfterLogin.clear();
  sendProperties.clear();
}

}  // namespace

JsonTable AnalyticsUtils::TracePropAfterLogin;
Func<JsonTable> AnalyticsUtils::GetTracePropObjectsAfterLogin;
std::string AnalyticsUtils::GameLaunchIdentity;
int64_t AnalyticsUtils::LaunchTime = 0;

void AnalyticsUtils::Init() {
  SDKUtils::Inst().SDKGetAdjustAdid();
  SDKUtils::Inst().AnalyticsIdentify(CommonUtil::deviceCode());
  // Must come before the first step: DoLoginTraceRecord creates an identity only where there is
  // none, and clearing afterwards would wipe the new one.
  Forget();
  DoLoginTraceRecord(LogEventKey::gameLaunch);
  // Plain assignment replaces what the slot held, so a second Init does not make an event go out
  // twice.
  Game::TraceEventLog = {&DoLoginTraceRecord};
  Game::TraceEventLogWithString = {&DoTraceRecordWithString};
  Game::OnTracePopUpEventLog = {&DoTracePopUpEventLog};
  // An absent table, unlike an empty one, lets DoTracePopUpEventLogWithDic fall back on
  // GetTracePropObjectsAfterLogin.
  Game::OnTracePopUpEventLogWithDic = {[](const TracePopUpData& data, const JsonTable& properties) {
    // Whoever has none can only give an empty table here.
    DoTracePopUpEventLogWithDic(data, properties.empty() ? std::nullopt : std::optional(properties));
  }};
}

void AnalyticsUtils::Dispose() {
  Forget();
  Game::TraceEventLog = nullptr;
  Game::TraceEventLogWithString = nullptr;
  Game::OnTracePopUpEventLog = nullptr;
  Game::OnTracePopUpEventLogWithDic = nullptr;
}

// Later writes win: a "ram" in properties replaces the device's value, and one in
// TracePropAfterLogin replaces both. event_time is the moment passed in, while client_time and
// dtevent_time are the device's clock, once as a number and once as text. The table is built apart
// and moved in last, so properties may even be the reference that the previous call returned.
const JsonTable& AnalyticsUtils::PrepareBaseproperties(int64_t time, const JsonTable& properties) {
  const int64_t client = GetUTCTime(true);
  JsonTable event{{"event_time", TimeText(time)},
                  {UNI_isSupportGPUInstancing, host::Graphics::SupportsInstancing()},
                  {"ram", host::Device::Current().systemMemory},
                  {"is_emulator", CommonUtil::IsAndroidSimulator()},
                  {UNI_clientLanguage, GetTranslateToStr()},
                  {"client_time", client},
                  {"dtevent_time", TimeText(client)}};
  for (auto& [name, value] : properties) event[name] = value;
  for (auto& [name, value] : TracePropAfterLogin) event[name] = value;
  return sendProperties = std::move(event);
}

void AnalyticsUtils::DoTraceRecordWithString(const std::string& key, const JsonTable& properties) {
  // Read once, so the identity, LaunchTime and event_time of the first step agree to the
  // millisecond.
  const int64_t now = GetNowTime(true);
  if (key == kFunnel && GameLaunchIdentity.empty()) {
    GameLaunchIdentity = GetEventId(key, now);
    LaunchTime = now;
  }
  PrepareBaseproperties(now, properties);
  // Set after the merge, so no property of the same name can displace the key.
  sendProperties["logname"] = key;
  std::string json = Utils::ToJson(sendProperties);
  SDKUtils::Inst().AnalyticsTrack(key, json, {{"actId", key}, {"actName", key}, {"detail", json}});
}

void AnalyticsUtils::DoLoginTraceRecord(LogEventKey key) {
  DoTraceRecordWithString(std::string(kFunnel), {{"step_id", std::string(Utils::EnumName(key))}});
}

void AnalyticsUtils::DoTracePopUpEventLog(const TracePopUpData& data) { DoTracePopUpEventLogWithDic(data); }

// Takes the given properties, else asks GetTracePropObjectsAfterLogin if it is set, else starts
// empty. An empty table that is passed in counts as given and stops the fallback.
void AnalyticsUtils::DoTracePopUpEventLogWithDic(const TracePopUpData& data, const std::optional<JsonTable>& properties) {
  JsonTable event = properties ? *properties : GetTracePropObjectsAfterLogin ? GetTracePropObjectsAfterLogin() : JsonTable();
  auto add = [&](const std::string& name, Utils::JsonValue value) {
    // emplace leaves an existing entry alone and reports false. A table that already holds
    // popUpWindowTitle therefore throws before anything is sent, also when the fallback supplied
    // it.
    if (!event.emplace(name, std::move(value)).second) throw std::invalid_argument("The event already has " + name);
  };
  add("popUpWindowUITemplate", data.popUpWindowUITemplate);
  add("popUpWindowTitle", data.popUpWindowTitle);
  add("popUpWindowContent", data.popUpWindowContent);
  if (data.popUpWindowErrorCode) add("popUpWindowErrorCode", data.popUpWindowErrorCode);
  DoTraceRecordWithString("popUpWindow", event);
}

void AnalyticsUtils::Login(const std::string& serverId_RoleId) { SDKUtils::Inst().AnalyticsLogin(serverId_RoleId); }
void AnalyticsUtils::Logout() { SDKUtils::Inst().AnalyticsLogout(); }
void AnalyticsUtils::TimeEventStart(const std::string& eventName) { SDKUtils::Inst().AnalyticsTimeEventStart(eventName); }
void AnalyticsUtils::TimeEventEnd(const std::string& eventId, const JsonTable& logs) {
  SDKUtils::Inst().AnalyticsTimeEventEnd(eventId, logs);
}

int64_t AnalyticsUtils::GetNowTime(bool milliseconds) {
  auto& time = SlgGame::TimeMod::Inst();
  if (!time.HasSyncServerTime) return GetUTCTime(milliseconds);
  return milliseconds ? time.GetServerTimeMS() : time.GetServerTime();
}

int64_t AnalyticsUtils::GetUTCTime(bool milliseconds) {
  return milliseconds ? int64_t(SlgGame::TimeMod::GetUtcTimeStampMS()) : SlgGame::TimeMod::GetUtcTimeStamp();
}

// Joins the parts with underscores and adds 20 random characters. With key login_funnel, time 1700
// and no adjust id it begins login_funnel_1700_, then the device code, then _0_. The key may
// contain underscores itself, so splitting at them does not give fixed positions.
std::string AnalyticsUtils::GetEventId(std::string_view key, int64_t time) {
  std::string adjustId = SDKUtils::Inst().SDKGetAdjustAdid();
  std::string id = Format("{0}_{1}_{2}_{3}_{4}_{5}_", key, time, CommonUtil::deviceCode(), adjustId.empty() ? "0" : adjustId,
                          CommonUtil::PlayerAccount, CommonUtil::PlayerCharacterId);
  // The alphabet has 36 characters, at indexes 0 to 35; change the bound together with it.
  for (int i = 0; i < 20; ++i) id += "1234567890abcdefghijklmnopqrstuvwxyz"[host::Random::Range(0, 36)];
  return id;
}

std::string AnalyticsUtils::GetTranslateToStr() {
  return std::string(SlgGame::LangMainMod::CodeOf(SlgGame::LocalizationMod::Inst().CurrentLanguage()));
}

std::string AnalyticsUtils::GetPackageId() {
  switch (host::Platform platform = host::Device::Current().platform) {
    case host::Platform::Android: return "GoolgePlay";  // as the service spells it
    case host::Platform::IPhone: return "AppleStore";
    default: return std::string(Utils::EnumName(platform));
  }
}

std::string AnalyticsUtils::GetIp() {
  ifaddrs* first = nullptr;
  if (getifaddrs(&first) != 0) return "";
  // Frees the list on the early return inside the loop as well.
  std::unique_ptr<ifaddrs, decltype(&freeifaddrs)> list(first, freeifaddrs);
  for (ifaddrs* at = first; at; at = at->ifa_next) {
    // An interface may have no address at all, so the pointer is tested before its family is read.
    if (!at->ifa_addr || at->ifa_addr->sa_family != AF_INET) continue;
    char text[INET_ADDRSTRLEN] = "";
    inet_ntop(AF_INET, &reinterpret_cast<sockaddr_in*>(at->ifa_addr)->sin_addr, text, sizeof text);
    if (std::string_view(text) != "127.0.0.1") return text;
  }
  return "";
}

// 7 gives 07, 12 stays 12, and -3 stays -3 because negative numbers get no zero.
std::string AnalyticsUtils::PartTimeFormat(int number) { return (number >= 0 && number < 10 ? "0" : "") + std::to_string(number); }

}  // namespace Analytics
