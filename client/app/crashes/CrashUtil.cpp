/*
 * Connects the game to the platform's crash reporter. Init creates the extra data and starts the
 * reporter with a callback, through which each report fetches fresh values. The other calls are
 * handed straight on to the reporter, which also holds the state of being started.
 */
#include "app/crashes/CrashUtil.h"

#include "app/crashes/CrashExtraData.h"
#include "facade/Game.h"
#include "host/phone/CrashReporter.h"
#include "platform/LogEventKey.h"
#include "resources/GameConfig.h"
#include "util/CommonUtil.h"

namespace SlgGame {

using Analytics::LogEventKey;
using host::CrashReporter;

CrashUtil::CrashUtil() = default;

CrashUtil& CrashUtil::Inst() {
  static auto* inst = new CrashUtil;  // reports come until the very end
  return *inst;
}

void CrashUtil::Init() {
  // The reporter's own state decides, so a second call neither replaces the extra data nor traces
  // the steps again.
  if (IsInitialized()) return;
  Facade::Game::TraceEventLog(LogEventKey::crashInitialStart);
  // Must exist before the reporter starts, since a report may ask for the extras from then on.
  extraData_ = std::make_unique<CrashExtraData>();
  CrashReporter::Start({.appId = GameConfig::CRASHREPORT_ID,
                        .channel = GameConfig::APP_PLATFORM,
                        .version = GameConfig::GetFullClientVersion(),
                        .user = CommonUtil::deviceCode(),
                        .extras = [this] { return LogCallbackExtrasHandler(); }});
  Facade::Game::TraceEventLog(LogEventKey::crashInitialComplete);
}

bool CrashUtil::IsInitialized() const { return CrashReporter::Started(); }
void CrashUtil::SetUserId(const std::string& id) { CrashReporter::User(id); }
void CrashUtil::SetScene(int scene) { CrashReporter::Scene(scene); }
void CrashUtil::AddSceneData(const std::string& key, const std::string& value) { CrashReporter::Data(key, value); }
void CrashUtil::ReportException(const std::string& name, const std::string& message, const std::string& stackTrace) {
  CrashReporter::Report(name, message, stackTrace);
}

std::map<std::string, std::string> CrashUtil::LogCallbackExtrasHandler() {
  // Before Init there is no extra data, and the answer is an empty map instead of a null access.
  return extraData_ ? extraData_->ExtraData() : std::map<std::string, std::string>();
}
std::string CrashUtil::GetExtraMessage() { return extraData_ ? extraData_->GetCrashString() : ""; }

}  // namespace SlgGame
