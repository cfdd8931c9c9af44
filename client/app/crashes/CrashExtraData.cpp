/*
 * Collects the names and values that go with a crash report. The constructor stores what describes
 * the device, and RefreshExtraData lays the changing facts of the game over it in the same map.
 * Reports can come from any thread, so the map is touched under a lock, and game state is read on
 * the main thread only. Callers get copies, never the map itself.
 */
#include "app/crashes/CrashExtraData.h"

#include "app/GameMain.h"
#include "facade/ZDebug.h"
#include "game/GameState.h"
#include "game/TimeMod.h"
#include "host/base/Clock.h"
#include "host/base/Date.h"
#include "host/base/Format.h"
#include "host/base/Log.h"
#include "host/base/MainThread.h"
#include "host/device/Device.h"
#include "host/device/Screen.h"
#include "localization/LocalizationMod.h"
#include "net/MessageDispatch.h"
#include "render/quality/QualityMod.h"
#include "resources/update/ServerInfoHandler.h"
#include "ui/framework/FrameMgr.h"
#include "util/CommonUtil.h"
#include "util/EnumValues.h"
#include "util/codecs/JsonTable.h"

namespace SlgGame {

using host::Clock;
using host::Device;

CrashExtraData::CrashExtraData() {
  const Device& device = Device::Current();
  // Needs no lock, as no other thread can know the object before it is constructed.
  _extraData = {{"ScreenSolution", Format("{0}x{1}", host::Screen::Width(), host::Screen::Height())},
                {"deviceModel", device.model},
                {"deviceName", device.name},
                {"deviceType", device.IsMobile() ? "Handheld" : "Desktop"},
                {"deviceUId", CommonUtil::deviceCode()},
                {"gDId", std::to_string(device.graphicsId)},
                {"gDName", device.graphicsName},
                {"gDVdr", device.graphicsVendor},
                {"gDVer", device.graphicsVersion},
                {"gDVdrID", std::to_string(device.graphicsVendorId)},
                {"graphicsMemorySize", Format("{0}MB", device.graphicsMemory)},
                {"systemMemorySize", Format("{0}MB", device.systemMemory)},
                {"EngineVersion", device.engineVersion},
                {"AppVersion", device.applicationVersion},
                {"isDebug", Format("{0}", Facade::ZDebug::IsDebug)}};
}

void CrashExtraData::RefreshExtraData() {
  // Decides how much may be read: the modules and player data below aren't made for access from
  // other threads.
  const bool main = host::MainThread::IsCurrent();
  Map now{{"DateTime", " (" + host::Date::Now().Stamp() + ")"},
          {"TimeZone", std::to_string(Clock::LocalOffsetMinutes() / 60)},
          {"realtimeSinceStartup", Format("{0}", Clock::RealTimeNow())},
          {"frame", std::to_string(GameMain::SafeFrameCount())},
          {"RunInMainThread", Format("{0}", main)}};
  if (main) {
    // merge only adds names that `now` doesn't have yet, so a name used in both lists would keep
    // the value from the first.
    now.merge(Map{{"QualityLevel", std::string(Utils::EnumName(QualityMod::Inst().Level()))},
                  {"SystemLanguage", LanguageName(Device::Current().language)},
                  {"Language", LocalizationMod::Inst().CurrentLangName()},
                  {"ResVersion", ServerInfoHandler::ResUpdateMD5},
                  {"GameState", GameState::CurrentStateName()},
                  {"PlayerAccount", CommonUtil::PlayerAccount},
                  {"PlayerId", std::to_string(CommonUtil::PlayerCharacterId)},
                  {"ServerId", std::to_string(CommonUtil::PlayerServerId)},
                  {"PlayerInfo", CommonUtil::PlayerInfo::GetPlayerInfo()},
                  {"TraceMsg", VlkGame::MessageDispatch::GetLastHandleMsgInfo()},
                  {"TraceFrameShow", VlkGame::FrameMgr::Inst().GetTraceUIShowInfo()}});
    auto& time = TimeMod::Inst();
    // Which name is written tells the reader whether the clock had been matched with the server.
    // Both are in seconds: 1500 milliseconds become 1.
    if (time.HasSyncServerTime) now["ServerTime"] = std::to_string(time.GetServerTimeMS() / 1000);
    else now["LocalUTCTime"] = std::to_string(Clock::UtcMilliseconds() / 1000);
  }
  // Taken only after all values are gathered. The mutex isn't recursive, so a getter that led back
  // here with the lock held would block for good.
  std::lock_guard guard(lock_);
  // Overwrites name by name and removes nothing. That is how the device's entries, and the main
  // thread's last values, survive a refresh from another thread.
  for (auto& [name, value] : now) _extraData[name] = std::move(value);
}

CrashExtraData::Map CrashExtraData::ExtraData() {
  RefreshExtraData();
  // The lock is taken anew here, so a refresh by another thread may slip in between; the copy is
  // then merely newer.
  return ExtraDataNoRefresh();
}
CrashExtraData::Map CrashExtraData::ExtraDataNoRefresh() {
  std::lock_guard guard(lock_);
  // The copy is finished before the guard lets go, so the caller can read it without the lock.
  return _extraData;
}

// Nothing derived from gathering or JSON errors gets out; their text takes the place of the data,
// so a report still says something.
std::string CrashExtraData::GetCrashString() {
  try {
    Utils::JsonTable table;
    for (auto& [name, value] : ExtraData()) table[name] = value;
    return Utils::ToJson(table);
  } catch (...) {
    return "GetString Exception" + host::ExceptionText();
  }
}

}  // namespace SlgGame
