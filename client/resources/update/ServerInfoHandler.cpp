/*
 * Asks the version service which content belongs to this app version and turns the answer into
 * settings, a notice address and the names of two bundle maps. Visit is the way in at launch:
 * CheckUpdate sends the request, DealVMSResult reads the reply, CheckMap compares the name with
 * the stored one, and the resulting code decides whether ResSyncLogic brings the content or asks
 * the player. The names are kept in static members, from which the provider configuration is built
 * later, so a check has to come before PrepareRemoteAssetProviderConfig. Visit also needs a living
 * ResSyncLogic.
 */
#include "resources/update/ServerInfoHandler.h"

#include <filesystem>

#include "facade/Game.h"
#include "facade/ZDebug.h"
#include "host/base/Clock.h"
#include "host/base/Text.h"
#include "host/device/Device.h"
#include "host/device/Preferences.h"
#include "host/web/WebRequest.h"
#include "net/http/HttpUtil.h"
#include "platform/LogEventKey.h"
#include "platform/SDKUtils.h"
#include "resources/GameConfig.h"
#include "resources/download/RemoteAssetProvider.h"
#include "resources/update/AdditionalResourceLogic.h"
#include "resources/update/OldDownloads.h"
#include "resources/update/ResSyncLogic.h"
#include "util/D2.h"

using Analytics::LogEventKey;
using SlgGame::Facade::Game, SlgGame::Facade::ZDebug;
using ZarnThird::SDKUtils;

namespace SlgGame {

// Both keep their values until a later reply has been read; a failed request leaves them alone.
// The first is stored without ".txt", the second with it.
std::string ServerInfoHandler::ResUpdateMD5, ServerInfoHandler::AdditionalMD5;

namespace {

using Code = ServerInfoHandler::VMSVersionCode;

// The table has to stay in the order of the enum, since the name is found by the distance from
// ERRORLOGIC.
const char* Name(Code code) {
  constexpr const char* kNames[] = {"ERRORLOGIC",    "ERRORNET",    "NOT_NEED_UPDATE", "NEED_UPDATE",
                                    "FORCED_UPDATE", "MAINTENANCE", "REVERT_VERSION",  "VERSION_NOT_FOUND"};
  return kNames[int(code) - int(Code::ERRORLOGIC)];
}

void Log(const std::string& text, host::LogType type = host::LogType::Log) { D2::LogImportant("[VMS] " + text, type); }

// `versions` is keyed by the third field of a line and holds the first two; `settings` keeps the
// order of the text.
struct VersionFile {
  std::map<std::string, std::pair<std::string, std::string>, std::less<>> versions;
  std::vector<std::pair<std::string, std::string>> settings;
};

// What the reviewers of the store need counts at once. Throws where two lines are for the same thing.
VersionFile Read(std::string_view text) {
  // Read as a version file, a web page could look like one that names no content, and CheckMap
  // would then delete the stored map.
  if (host::Trim(text).starts_with('<')) throw std::runtime_error("The version service answers with a web page");
  VersionFile file;
  std::set<std::string> notices, settings;
  auto once = [](bool fresh, const std::string& key) {
    if (!fresh) throw std::runtime_error("Two lines for " + key);
  };
  for (std::string_view line : host::Split(text, "\n")) {
    // A carriage return would stick to the last field, which is the version in content lines, and
    // the lookup by version would miss it.
    if (line.ends_with('\r')) line.remove_suffix(1);
    auto fields = host::Split(line, ":");
    // Skips blank lines, remarks and whatever has fewer than three fields.
    if (fields.size() < 3 || line.starts_with('#')) continue;
    std::string kind(fields[0]), key(fields[1]), value(fields[2]);
    if (kind.find(ServerInfoHandler::NoticeInfoKey) != kind.npos) {
      once(notices.insert(key).second, key);
    } else if (kind.find(ServerInfoHandler::GameConfigInfoKey) == kind.npos) {
      // A line "a:b:1_2_3" is filed under "1_2_3" as the pair a and b: a names the additional
      // content, b the main one. The notice address comes the same way, under "NoticeUrl", with
      // its flag first.
      once(file.versions.try_emplace(value, kind, key).second, value);
    } else if (key == "iOSReview") {
      GameConfig::IOSReviewEnvironment = value == "1";
    } else if (key == "IOSReviewServerIP") {
      GameConfig::IOSReviewServerIP = value;
    } else if (key == "IOSReviewServerPort") {
      GameConfig::IOSReviewServerPort = host::ParseNumber<int32_t>(value).value_or(0);
    } else {
      once(settings.insert(key).second, key);
      // Collected here and applied by the caller after the whole text has been read, so a
      // duplicate further down throws before any of these settings is changed.
      file.settings.emplace_back(key, value);
    }
  }
  return file;
}

void SetNoticeUrl(const std::pair<std::string, std::string>& entry) {
  auto& [secure, addresses] = entry;
  auto flag = host::ParseNumber<int32_t>(secure.empty() ? "0" : secure);
  if (!flag) throw std::runtime_error("No flag of the notice address: " + secure);
  if (addresses.empty()) return;
  GameConfig::NoticeUrl.clear();
  for (std::string_view address : host::Split(addresses, {&GameConfig::UrlSplitSymbol, 1}))
    GameConfig::NoticeUrl +=
        (GameConfig::NoticeUrl.empty() ? "" : ";") + std::string(*flag ? "https://" : "http://") + std::string(address);
  D2::LogImportant("remote notice url：" + GameConfig::NoticeUrl);
}

// The stored bundle map belongs to the name that the preference holds, also after a crash: first the map goes, then the
// name changes, and only then is the next map stored.
Code CheckMap(bool isStartUpCheck) {
  const std::string &name = ServerInfoHandler::ResUpdateMD5, key = ServerInfoHandler::LastServerBundleMapMd5Key;
  // At start-up a known name still means NEED_UPDATE, because the files of an interrupted update
  // have yet to be checked against the stored map. In a later check the same name means that
  // nothing has changed.
  if (!name.empty() && name == host::Preferences::GetString(key)) return isStartUpCheck ? Code::NEED_UPDATE : Code::NOT_NEED_UPDATE;
  // A missing file is no error here. Any other failure throws before the preference is touched,
  // and DealVMSResult turns it into ERRORLOGIC.
  std::filesystem::remove(GameConfig::GetLocalRemoteBundleMapPath());
  // No content for this version: the map is gone, so CheckLocalRemote finds nothing to do and
  // completes the launch.
  if (name.empty()) return Code::NOT_NEED_UPDATE;
  host::Preferences::SetString(key, name);
  host::Preferences::Save();
  return Code::NEED_UPDATE;
}

}  // namespace

ServerInfoHandler& ServerInfoHandler::Inst() {
  static ServerInfoHandler inst;
  return inst;
}

std::string ServerInfoHandler::GetApplicationVersion() {
  auto parts = host::Split(host::Device::Current().applicationVersion, ".");
  return parts.size() < 3 ? "0_0_0" : Format("{0}_{1}_{2}", parts[0], parts[1], parts[2]);
}

// An empty argument leaves the earlier value standing, so path and name can be given in separate
// calls.
void ServerInfoHandler::SetLocalBundleInfo(const std::string& localBundlePath, const std::string& localBundleMapName) {
  if (!localBundlePath.empty()) _localBundlePath = localBundlePath;
  if (!localBundleMapName.empty()) _localBundleMapName = localBundleMapName;
}

STTask<> ServerInfoHandler::Visit() {
  Game::TraceEventLog(LogEventKey::vmsAccessStart);
  SDKUtils::Inst().ClearSDKEventLogSign();
  SDKUtils::Inst().SDKSendEventLog(SDKUtils::AD_POINT_CHECKVERSION);
  // CheckUpdate reports its failures as codes below NOT_NEED_UPDATE, so the code tells whether the
  // service gave a usable answer.
  Code code = VMSCode = co_await CheckUpdate(true);
  if (code >= Code::NOT_NEED_UPDATE) Game::TraceEventLog(LogEventKey::vmsAccessComplete);
  Game::TraceEventLog(LogEventKey::patchPartStart);

  // When the player tries again, that visit brings the content, the optional one too.
  if (code != Code::NOT_NEED_UPDATE && code != Code::NEED_UPDATE) {
    // Waits until the launch is completed, which may be the work of a second visit started by the
    // retry button. Returning afterwards keeps the additional content from being started twice.
    co_await ResSyncLogic::Inst()->VMSErrorShowTips(int(code));
    co_return;
  }
  // Comes back once the launch is completed, so the additional content is taken up after the main
  // one.
  co_await ResSyncLogic::Inst()->CheckLocalRemote(code == Code::NEED_UPDATE);

  AdditionalResourceLogic* additional = AdditionalResourceLogic::Instance;
  if (!AdditionalMD5.empty()) {
    co_await additional->InitAdditionalInfo(AdditionalMD5);
  } else {
    Game::TraceEventLogWithString("AdditionalInitError", {});
    additional->SetHaveDownInfo(false);
    RemoveOldDownloads("");
  }
}

STTask<Code> ServerInfoHandler::CheckUpdate(bool isStartUpCheck) {
  HttpReqInfo request;
  // For version 1.2.3 this is "/alpha/android_1_2_3.txt". It is appended to each configured
  // address, and the results are joined with semicolons into one string.
  std::string file = Format("/{0}/android_{1}.txt", GameConfig::FORCE_OPEN_DEBUG ? "test" : "alpha", GetApplicationVersion());
  for (const std::string& url : GameConfig::UrlToArray(GameConfig::ServerPatchInfoUrl, file))
    request.UrlsStr += (request.UrlsStr.empty() ? "" : ";") + url;
  request.NeedQuit = request.CheckNet = request.SignIndexFlag = request.ShowTips = true;
  // Gives the count before lowering it: a setting of 2 answers 2, then 1, then 0 from there on.
  request.TestFailCall = [] { return ZDebug::TestvmsAccessReqError > 0 ? ZDebug::TestvmsAccessReqError-- : 0; };
  Log("CheckUpdate : " + request.UrlsStr);
  if (GameConfig::ServerPatchInfoUrl.empty()) Log("The setting ServerPatchInfoUrl is missing", host::LogType::Error);

  // Shared by the two result callbacks, because this method returns its task before the reply is
  // there.
  auto answer = std::make_shared<STTaskCompletionSource<Code>>();
  auto task = answer->Task();
  request.SuccResult = [this, isStartUpCheck, answer](host::WebRequest& reply) {
    // ERRORLOGIC is the code that stands if the reply is empty; a text that can be read replaces
    // it with the result of CheckMap.
    DealVMSResult(isStartUpCheck, *answer, reply.Text(), "", 0, Code::ERRORLOGIC);
  };
  // An empty url marks the final failure and completes the answer with ERRORNET. With a url it is
  // one failed attempt, which is logged while the task stays open. `start` moves along with each,
  // so the time covers that attempt and not the whole request.
  request.FailResult = [this, isStartUpCheck, answer, start = host::Clock::RealTime()](
                           const std::string& error, const std::string& url, int32_t index, bool viaIp) mutable {
    if (url.empty()) return DealVMSResult(isStartUpCheck, *answer, "", "", index, Code::ERRORNET);
    const double now = host::Clock::RealTime();
    const auto time = float(now - std::exchange(start, now));
    Log(Format("CheckUpdate net or http realUrl : {0}, retryIdx : {1}, costTime : {2}, error : {3}", url, index, time, error),
        viaIp && url.find("version") != url.npos ? host::LogType::Error : host::LogType::Warning);
    if (isStartUpCheck)
      Game::TraceEventLogWithString("vmsAccessReqError",
                                    {{"errorInfo", error}, {"errorUrl", url}, {"errorIdx", index}, {"errorCTime", time}});
  };
  request.FailShow = [](int32_t failures) {
    using Tips = ResSyncLogic::ResSyncTips;
    ResSyncLogic* sync = ResSyncLogic::Inst();
    // Failures 1, 3 and 5 show CHECKING1, CHECKING2 and CHECKING3, as halving them gives 0, 1 and
    // 2. Even counts and those above 5 leave the text as it is.
    if (sync && failures % 2 && failures <= 5) sync->ShowTips(Tips(int(Tips::CHECKING1) + failures / 2));
  };
  HttpUtil::Inst().DoRequest(std::move(request));
  return task;
}

// Completes the task with a code on both ways out, also when reading throws, so the caller doesn't
// have to catch errors of the reply.
void ServerInfoHandler::DealVMSResult(bool isStartUpCheck, STTaskCompletionSource<Code>& task, std::string_view text,
                                      const std::string& realUrl, int32_t index, Code code) {
  if (ZDebug::TestvmsAccessDealError > 0) {
    --ZDebug::TestvmsAccessDealError;
    text = "";
  }
  Log("verJson : " + std::string(text));
  std::string error;
  try {
    if (!text.empty()) {
      if (isStartUpCheck) Game::TraceEventLog(LogEventKey::vmsAccessBack);
      VersionFile file = Read(text);
      for (auto& [name, value] : file.settings)
        if (!GameConfig::Override(name, value))
          D2::LogImportant("[ServerInfoHandler] GameConfigInfoDic : " + name + " can't be set", host::LogType::Log);
      if (auto notice = file.versions.find("NoticeUrl"); notice != file.versions.end()) SetNoticeUrl(notice->second);
      // A version that isn't listed gets an empty pair here, which leaves both names empty and
      // means no content for it.
      auto& [additional, content] = file.versions[GetApplicationVersion()];
      AdditionalMD5 = additional.empty() ? "" : additional + ".txt";
      // Has to be set before CheckMap, which reads the name from this member.
      ResUpdateMD5 = content;
      code = CheckMap(isStartUpCheck);
    }
  } catch (...) {
    // Settings applied before the exception stay in force; the code alone tells the caller that
    // the reply failed.
    code = Code::ERRORLOGIC;
    error = host::ExceptionText();
  }
  Log(Format("VMSCode : {0}", Name(code)));
  // The codes are ordered: those from NOT_NEED_UPDATE on are answers, those below are failures,
  // which are logged and, at start-up, traced.
  if (code >= Code::NOT_NEED_UPDATE) return task.SetResult(code);
  if (error.empty()) error = Format("[VMS] errorCode == {0}", Name(code));
  Log(Format("CheckUpdate deal error : {0}, result : {1}, url: {2}", error, text, realUrl), host::LogType::Exception);
  if (isStartUpCheck)
    Game::TraceEventLogWithString("vmsAccessDealError", {{"errorInfo", error}, {"errorUrl", realUrl}, {"errorIdx", index}});
  task.SetResult(code);
}

void ServerInfoHandler::TrackEventAction(const std::string& eventName, const std::string& info) {
  Game::TraceEventLogWithString(eventName, info.empty() ? Utils::JsonTable() : Utils::JsonTable{{"info", info}});
}

// The suffix keeps the events of the additional content apart from those of the main one, which
// otherwise have the same names.
void ServerInfoHandler::TrackEventAction_Additional(const std::string& eventName, const std::string& info) {
  TrackEventAction(eventName + "_Additional", info);
}

std::string ServerInfoHandler::GetRealIp(const std::string& url) { return HttpUtil::Inst().GetRealIpUrl(url); }
// Answers true as often as the test counter says: 2 gives true, true, then false. The first
// comparison keeps the counter from falling below zero.
bool ServerInfoHandler::CheckServerMapError() {
  return ZDebug::TestremoteServerMapError > 0 && ZDebug::TestremoteServerMapError-- > 0;
}
std::string ServerInfoHandler::GetUpdateUrl() { return GameConfig::StoreUrl; }

// The part that both providers share. It needs at least one catalogue address; with a single one,
// the index is min(1, 0) = 0 and the backup is the same as the main address.
auto ServerInfoHandler::PrepareConfig(const std::string& folder) const -> RemoteAssetProviderConfig {
  RemoteAssetProviderConfig config;
  auto urls = GameConfig::UrlToArray(GameConfig::RemoteCatalogUrl, folder);
  config.RemoteURL = urls.front();
  config.RemoteBackURL = urls[std::min<size_t>(1, urls.size() - 1)];
  config.DownloadPath = GameConfig::DOWNLOAD_PATH();
  config.TimeOut = 10;
  config.GetRealIp = GetRealIp;
  config.CheckServerMapError = CheckServerMapError;
  return config;
}

// Goes by the name from the latest reply and by the packaged content given to SetLocalBundleInfo,
// so both have to be set before. An empty map content means that none was stored.
auto ServerInfoHandler::PrepareRemoteAssetProviderConfig(const std::string& localRemoteBundleMapContent) const
    -> RemoteAssetProviderConfig {
  RemoteAssetProviderConfig config = PrepareConfig("android/");
  config.ProviderType = Velkin::Resources::Standard::EProviderType::Remote;
  config.Priority = 3;
  config.RemoteBundlemapName = ResUpdateMD5 + ".txt";
  config.LastRemoteBundleMap = localRemoteBundleMapContent;
  config.LocalPath = _localBundlePath;
  config.LocalBundlemapFileName = _localBundleMapName;
  config.TrackEventAction = TrackEventAction;
  return config;
}

// Without a map name there is no provider to set up, and the result is empty. The name is used as
// given, with no ".txt" added, and the files lie in a folder of their own for each app version.
auto ServerInfoHandler::PrepareAdditionalAssetProviderConfig(const std::string& bundleMapFileName) const
    -> std::optional<RemoteAssetProviderConfig> {
  if (bundleMapFileName.empty()) return {};
  RemoteAssetProviderConfig config = PrepareConfig("android/" + GetApplicationVersion());
  config.ProviderType = Velkin::Resources::Standard::EProviderType::Additional;
  config.Priority = 2;
  config.RemoteBundlemapName = bundleMapFileName;
  config.NoLocal = true;
  config.FileTransferResume = true;
  config.TrackEventAction = TrackEventAction_Additional;
  return config;
}

int32_t ServerInfoHandler::GetVersion(const std::string& key) const {
  Log(Format("TryGetJsonData  key {0},  error {1}", key, "the reply is no JSON"), host::LogType::Error);
  return 0;
}
void ServerInfoHandler::DealGameStatic() { D2::LogImportant("DealGameStatic gameStaticData is null", host::LogType::Error); }

// Opens the store address and quits when the player accepts; the task ends with the launch.
STTask<> ServerInfoHandler::ShowForceUpdate() { return ResSyncLogic::Inst()->ForceUpdateShowTips(GetUpdateUrl()); }

}  // namespace SlgGame
