/*
 * Drives the launch update from the first look at the installed package to content that is ready
 * to load. The constructor runs Begin, which opens _source, the completion source that the waiting
 * coroutines hang on. After the version check, CheckLocalRemote reads the stored bundle map and
 * starts a synchronization, which reports back through the handler methods: sizes, confirmation,
 * progress, errors and the end of the download. PatchBundle then applies the patches, and
 * DoFakeSuccess completes _source. Beside this, Update watches for a change to mobile data and
 * holds the downloads back until the player agrees.
 */
#include "resources/update/ResSyncLogic.h"

#include <filesystem>
#include <fstream>

#include "facade/Game.h"
#include "game/GameQuit.h"
#include "game/launch/AlertLogic.h"
#include "game/launch/ResSyncLoading.h"
#include "host/base/Files.h"
#include "host/device/Device.h"
#include "localization/LocalizationMod.h"
#include "platform/LogEventKey.h"
#include "resources/GameConfig.h"
#include "resources/ResourceManagerExtensions.h"
#include "resources/TheResources.h"
#include "resources/download/FileCheck.h"
#include "resources/download/RemoteAssetProvider.h"
#include "resources/manager/ResourceManagerExtensions.h"
#include "resources/manager/StandardResourceManager.h"
#include "resources/packs/GoogleAssetPackUtils.h"
#include "resources/update/BundlePatches.h"
#include "resources/update/DecompressHandler.h"
#include "resources/update/OldDownloads.h"
#include "resources/update/ServerInfoHandler.h"
#include "util/D2.h"

using Analytics::LogEventKey;
using host::Device, host::Reachability;
using namespace Velkin::Resources;

namespace SlgGame {
namespace {

ResSyncLogic* inst = nullptr;

void LogSync(const std::string& text) { D2::LogImportant("[ResSync] " + text, host::LogType::Log); }
void Trace(LogEventKey key) { Facade::Game::TraceEventLog(key); }

template <class... Args>
std::string Text(std::string_view key, const Args&... args) {
  return LocalizationMod::Inst().GetStaticText(key, args...);
}

// A button without an action isn't there.
struct Button {
  Func<void> action;
  std::string label = "Cancel";
};
void Ask(const std::string& text, const Button& ok, const Button& cancel, Func<void> close) {
  AlertLogic::Inst().ShowAlert(Text("title_tips"), text, ok.action, cancel.action, std::move(close), ok.label, cancel.label);
}

// The first button has no action, so the one that is left sits in the cancel slot: it runs
// `again`, while closing the alert quits the game.
void AskForRoom(Func<void> again) {
  Ask(Text("connect_diskunenough"), {nullptr, ""}, {std::move(again), Text("btn_yes")}, ResSyncLogic::QuitApp);
}

// FreeDisk counts in units of 1024 * 1024 bytes, so it is scaled up before it is compared with a
// size in bytes.
bool FitsOnDevice(int64_t bytes) { return Device::FreeDisk() * 1024 * 1024 >= bytes; }
// Counts the old downloads as free room without deleting them. With 300 MB needed, 200 MB free and
// 150 MB of old files, 150 MB are left to find and the answer is yes. The remainder may drop below
// zero, which fits as well.
bool FitsWithoutOldDownloads(int64_t bytes) {
  if (FitsOnDevice(bytes)) return true;
  for (const std::string& file : OldDownloads()) bytes -= int64_t(Standard::LengthOf(file));
  return FitsOnDevice(bytes);
}

}  // namespace

ResSyncLogic* ResSyncLogic::Inst() { return inst; }

ResSyncLogic::ResSyncLogic() : _resLoading(std::make_unique<ResSyncLoading>()) {
  // Set before Begin, so that code reached from there already finds this object through Inst.
  inst = this;
  FollowAssetPacks();
  Begin();
}

ResSyncLogic::~ResSyncLogic() {
  if (inst == this) inst = nullptr;
}

// Where the store delivers the packaged content in packs, they come before everything else.
void ResSyncLogic::FollowAssetPacks() {
  // The hooks go through ShowTips, which doesn't step back: once "on-demand" has been shown, a
  // later "fast-follow" leaves the text as it is.
  auto& packs = Standard::GoogleAssetPackUtils::Inst();
  packs.OnProgress = Func<void, float>(this, &ResSyncLogic::SetProgress);
  packs.OnRetrieving = Func<void, const std::string&>(this, [this](const std::string& pack) {
    if (pack == "fast-follow") ShowTips(ResSyncTips::DOWNLOADINGFF);
    if (pack == "on-demand") ShowTips(ResSyncTips::DOWNLOADINGOD);
  });
  packs.OnNoAccount = Func<void>([] { Ask(Text("tips_google_account_unlogin"), {QuitApp, Text("btn_yes")}, {}, QuitApp); });
}

// Whether a package with other content was installed over the old one. Only from the second Begin on is it known who has to
// remember it: with asset packs, their download does.
void ResSyncLogic::CheckCleanLocalRemoteFile() {
  int32_t saved = GameConfig::SavedPkgBaseVVer(), base = GameConfig::PackageBaseVVer();
  LogSync(Format("CheckCleanLocalRemoteFile saved : {0}, base : {1}", saved, base));
  // Equal versions mean the same package as before, and the stored map stays. Otherwise the map,
  // the current version and the decompress state all describe the old package, so they are reset
  // together.
  if (saved == base) return;
  if (std::filesystem::remove(GameConfig::GetLocalRemoteBundleMapPath())) LogSync("over install package, clean localRemoteFile");
  GameConfig::CurrVVer(base);
  DecompressHandler::ResetDecompressState();
  // With asset packs the saved version stays different here, so the next Begin comes through this
  // clean-up again until the new version has been saved elsewhere.
  if (!GameConfig::IsAAB()) GameConfig::SavedPkgBaseVVer(base);
}

void ResSyncLogic::Begin() {
  // ShowTips refuses a step that isn't ahead of the current one, so this has to be reset before
  // STARTING can be shown again.
  _nowRsyncTips = ResSyncTips::DEFAULT;
  _progressSign = 0;
  _pauseAction = nullptr;
  _storedMapDropped = _upToDate = false;
  _totalSize = _nowDonwloadedSize = _nowDownloadSize = 0;
  // Taken as the starting point: a launch that is on mobile data from the beginning is no change
  // for Update, and ShowUpdateConfirmation asks about it instead.
  _nowNetworkReachability = Device::Current().reachability;
  // Whoever still waits for the previous run is let go first, because emplace destroys the old
  // source.
  if (_source) _source->TrySetResult();
  _source.emplace();
  _resLoading->BeginLoad();
  ShowTips(ResSyncTips::STARTING);
  CheckCleanLocalRemoteFile();
}

void ResSyncLogic::Destroy() {
  _resLoading->Dispose();
  _pauseAction = nullptr;
  if (_source) _source->TrySetResult();
  _source.reset();
}

void ResSyncLogic::Update() {
  _resLoading->Update();  // the game may go on to show it
  if (!_source || _source->IsCompleted()) return;
  // Leaving before the reachability is stored keeps a change that happens during a question: it is
  // noticed in the first frame after the alert is gone.
  if (AlertLogic::Inst().Shown()) return;  // one question after the other
  const Reachability now = Device::Current().reachability, before = std::exchange(_nowNetworkReachability, now);
  if (now == before || now != Reachability::MobileData) return;
  // The rest would cost the player money: he is asked first.
  int64_t rest = _totalSize - _nowDonwloadedSize - _nowDownloadSize;
  if (!_pauseAction || rest < 1) return;
  // The downloads are held while the question is open, and the player's consent releases them with
  // false. ShowDownloadTips gets no pause action here and so keeps the one in use.
  _pauseAction(true);
  ShowDownloadTips(rest, {this, [this] { _pauseAction(false); }});
}

void ResSyncLogic::SetLocalBundleInfo(const std::string& localBundlePath, const std::string& localBundleMapName) {
  ServerInfoHandler::Inst().SetLocalBundleInfo(localBundlePath, localBundleMapName);
}

STTask<> ResSyncLogic::CheckUpdate() {
  ShowTips(ResSyncTips::CHECKING);
  return ServerInfoHandler::Inst().Visit();
}

STTask<> ResSyncLogic::Launched() const { return _source ? _source->Task() : STTask<>(); }

void ResSyncLogic::DoFakeSuccess() {
  Trace(LogEventKey::patchPartComplete);
  if (_source) _source->TrySetResult();
}

void ResSyncLogic::QuitApp() { GameQuit(); }

// A stored map is reason enough to check the files, even without news from the server, since an
// earlier update may have stopped halfway. With neither, the launch is completed on the spot.
STTask<> ResSyncLogic::CheckLocalRemote(bool haveResUpdate) {
  co_await LoadLastRemoteBundlemapText();
  if (haveResUpdate || !_loadLastRemoteBundlemapStr.empty()) co_return co_await CheckFileAndDownloadIfNeed();
  Trace(LogEventKey::vmsCheckLocalRemoteEmpty);
  DoFakeSuccess();
}

// Ends at once.
STTask<> ResSyncLogic::LoadLastRemoteBundlemapText() {
  Trace(LogEventKey::vmsLoadLastRemoteBundlemapTextStart);
  std::ifstream file(GameConfig::GetLocalRemoteBundleMapPath(), std::ios::binary);
  // A file that can't be opened gives an empty string, which CheckLocalRemote takes for "no map".
  // Reading through the buffer leaves the stream's state alone, so the test below tells whether
  // the file was opened.
  _loadLastRemoteBundlemapStr.assign(std::istreambuf_iterator<char>(file), {});
  if (file) Trace(LogEventKey::vmsLoadLastRemoteBundlemapTextComplete);
  co_return;
}

STTask<> ResSyncLogic::CheckFileAndDownloadIfNeed() {
  Trace(LogEventKey::overallCheckStart);
  // The object may be gone by the time an awaited step returns, so `self` is tested before members
  // are used again.
  Ref<ResSyncLogic> self = this;
  auto* resources = TheResources();
  auto config = ServerInfoHandler::Inst().PrepareRemoteAssetProviderConfig(std::exchange(_loadLastRemoteBundlemapStr, ""));
  // Remembers which map this synchronization goes by. RetryDownload compares it with the server's
  // newest name to choose between going on and starting over.
  _map = ServerInfoHandler::ResUpdateMD5;
  auto provider = co_await Standard::ResourceManagerExtensions::AddRemoteAssetProvider(resources, std::move(config));
  if (!self) co_return;
  _provider = provider.get();
  Standard::ResourceManagerExtensions::SynchronizeRemoteAssets(provider, this, false);
  // The synchronization reports its end through the handler methods, so the wait is for _source,
  // which they complete.
  co_await Launched();
}

// What the servers had at the start of the download, they may have replaced since.
STTask<> ResSyncLogic::RetryDownload(Func<void> retry) {
  Ref<ResSyncLogic> self = this;
  co_await ServerInfoHandler::Inst().CheckUpdate(false);
  if (!self || !_provider) co_return;
  const std::string& newest = ServerInfoHandler::ResUpdateMD5;
  if (newest == _map) co_return retry();
  dynamic_cast<Standard::StandardResourceManager&>(*TheResources()).UnregisterAssetProvider(_provider);
  // UpdateDownloadProgress accepts only growing numbers, so the count of the dropped download
  // would hide the start of the new one.
  _nowDownloadSize = 0;
  co_await CheckLocalRemote(!newest.empty());
}

void ResSyncLogic::ReportDownloadSize(int64_t downloadedSize, int64_t totalSize) {
  _totalSize = totalSize;
  _nowDonwloadedSize = downloadedSize;
  RefreshProgressShow();
}

// Without it the next launch asks the server for the map again, and that is all.
void ResSyncLogic::OnGotRemoteBundleMapInfo(const std::string& content) {
  LogSync("Get RemoteBundleMap content");
  try {
    host::WriteFile(GameConfig::GetLocalRemoteBundleMapPath(), content);
  } catch (...) {
    D2::LogImportant("[ResSync] " + host::ExceptionText(), host::LogType::Error);
  }
}

void ResSyncLogic::ShowUpdateConfirmation(int64_t totalSize, Handler::Begin doBegin, Handler::Pause doPause, Func<void> doStop) {
  // Nothing is missing, so the launch ends here, without a download and without PatchBundle.
  if (totalSize < 1) return DoFakeSuccess();
  Trace(LogEventKey::patchDownload);
  if (!FitsWithoutOldDownloads(totalSize)) {
    // The room is measured again after the player had a chance to free some. If it still isn't
    // enough, the game quits instead of asking a second time.
    Func<void> again(this, [=, this] {
      if (FitsWithoutOldDownloads(totalSize)) ShowUpdateConfirmation(totalSize, doBegin, doPause, doStop);
      else QuitApp();
    });
    return AskForRoom(again);
  }
  _resLoading->ShowUpdateAlert(totalSize);
  // Old downloads are deleted at the last moment, after any question about mobile data, and only
  // if the new content doesn't fit beside them. A file that can't be removed is passed over.
  Func<void> begin = [totalSize, doBegin] {
    std::error_code none;
    if (!FitsOnDevice(totalSize))
      for (const std::string& file : OldDownloads()) std::filesystem::remove(file, none);
    doBegin(nullptr, false);
  };
  // Until the player agrees, _pauseAction isn't set by this call; ShowDownloadTips stores it
  // together with the consent.
  if (Device::Current().reachability == Reachability::MobileData) return ShowDownloadTips(totalSize, begin, doPause);
  _pauseAction = doPause;
  begin();
}

// Asks with the size in the text and on the button. Refusing and closing the alert come to the
// same: the cancellation is traced and the game quits.
void ResSyncLogic::ShowDownloadTips(int64_t size, Func<void> goAction, Handler::Pause doPause) {
  std::string text = ResSyncLoading::GetSizeShow(size);
  Func<void> go(this, [=, this] {
    if (doPause) _pauseAction = doPause;
    if (goAction) goAction();
  });
  Func<void> leave = [] {
    Trace(LogEventKey::patchDownloadCancel);
    QuitApp();
  };
  Ask(Text("connect_updatetips", text), {go, text + "\n" + Text("btn_download")}, {leave, Text("btn_no")}, leave);
}

void ResSyncLogic::OnBeginDownload() {
  LogSync("OnBeginDownload");
  Trace(LogEventKey::patchDownloadStart);
  ShowTips(ResSyncTips::DOWNLOADING);
  _resLoading->OnStratOrEndDownload(true);
}

// Keeps the shown figure from going back: after 60 MB, a count that restarts at 40 MB changes
// nothing until it is above 60 MB.
void ResSyncLogic::UpdateDownloadProgress(int64_t downloadedBytes) {
  // What a failed download has left counts again once it goes on.
  if (downloadedBytes > _nowDownloadSize) {
    _nowDownloadSize = downloadedBytes;
    RefreshProgressShow();
  }
}

void ResSyncLogic::RefreshProgressShow() {
  int64_t now = std::min(_totalSize, _nowDonwloadedSize + _nowDownloadSize);
  LogSync(Format("Now Download progress : {0}  , {1}", now, _totalSize));
  // Each quarter is traced once per Begin, and several may be due in one call: with 110 of 200
  // bytes, 440 reaches 200 and 400 but not 600, so 25 and 50 percent are sent. A total of 0 is
  // kept out, as it would pass for all four.
  constexpr LogEventKey kQuarters[] = {LogEventKey::patchDownload25Percent, LogEventKey::patchDownload50Percent,
                                       LogEventKey::patchDownload75Percent, LogEventKey::patchDownload100Percent};
  while (_totalSize > 0 && _progressSign < 4 && now * 4 >= _totalSize * (_progressSign + 1)) Trace(kQuarters[_progressSign++]);
  _resLoading->SetProgressInfo(now, _totalSize);
}

void ResSyncLogic::OnDownloadCompleted() {
  LogSync("Download finish");
  Trace(LogEventKey::patchDownloadComplete);
  // The task isn't awaited: the handler returns while the patching goes on, and those who wait for
  // the launch hear of its end through _source.
  PatchBundle();
}

STTask<> ResSyncLogic::PatchBundle() {
  Ref<ResSyncLogic> self = this;
  Trace(LogEventKey::BSDiffStart);
  bool room = co_await ApplyBundlePatches();
  if (!self) co_return;
  // With some of the files still old, the game would be neither the old one nor the new.
  if (!room) co_return AskForRoom({this, [this] { PatchBundle(); }});
  // Set before the launch is completed, so that whoever wakes up on _source already reads the
  // right answer from IsUpToDate.
  _upToDate = true;
  Trace(LogEventKey::BSDiffEnd);
  Facade::Game::OnResSyncLoadingComplete();
  DoFakeSuccess();
}

void ResSyncLogic::OnNetworkError(NetErrorType type, const std::string& resName, const std::string& info, Func<void> retryCb) {
  std::string name = Standard::NameOf(type);
  LogSync(Format("NetWorkError type : {0}, resName : {1}, info : {2}", name, resName, info));
  // A failure to report the error must not keep the player from being asked about it.
  try {
    Facade::Game::TraceEventLogWithString("ResSyncLogicNetError", {{"NetErrorType", name}, {"resName", resName}, {"info", info}});
  } catch (...) {
    LogSync(host::ExceptionText());
  }
  if (_pauseAction) _pauseAction(true);
  // Against None, mobile data looks like a new change to Update, which can then put its question
  // again after this one.
  if (AlertLogic::Inst().Shown()) _nowNetworkReachability = Reachability::None;  // what he is asked, he is asked again
  // The failed step is started first, then the downloads held back above are released.
  Func<void> retry(this, [this, retryCb] {
    if (retryCb) retryCb();
    if (_pauseAction) _pauseAction(AlertLogic::Inst().Shown());  // meanwhile there may be another question
  });

  // The map may be wrong, or the server's files newer: the next launch asks for the map again.
  std::string storedMap = GameConfig::GetLocalRemoteBundleMapPath();
  std::error_code none;
  if (type == NetErrorType::DownBundleInfo) std::filesystem::remove(storedMap, none);
  // One that can't be read is of no use: once it is gone, the server's is taken.
  const bool isAboutStoredMap = type != NetErrorType::DownBundleMap && info.find(storedMap) != info.npos;
  // Dropped once per Begin without asking the player. If the same complaint returns, it goes on to
  // a question, so a map that keeps failing can't cause an endless retry.
  if (isAboutStoredMap && !_storedMapDropped) {
    _storedMapDropped = true;
    std::filesystem::remove(storedMap, none);
    return retry();
  }
  // Goes through RetryDownload, not straight to `retry`, because the server's map may have changed
  // in the meantime.
  Button again{{this, [this, retry] { RetryDownload(retry); }}, Text("btn_retry")};
  if (type == NetErrorType::DownBundleMap) Ask(Text("connect_servermap_exception"), again, {}, QuitApp);
  else if (type == NetErrorType::SynchronizeResError) Ask(Text("tips_quit_error"), again, {}, {});
  else if (type == NetErrorType::QuitGame) LoadErrorShowTips();
  else Ask(Text("tips_download_error"), again, {}, {});
}

// The task returned ends with the launch, not with the player's answer, so the caller stays
// suspended while the question is open and during any new attempt.
STTask<> ResSyncLogic::AskAndWait(const std::string& text, const char* okKey, Func<void> okAction) {
  Ask(text, {std::move(okAction), Text(okKey)}, {}, QuitApp);
  return Launched();
}

STTask<> ResSyncLogic::ForceUpdateShowTips(std::string url) {
  return AskAndWait(Text("tips_mother_bag_too_old"), "btn_go_update", [url] {
    if (!url.empty()) Device::OpenUrl(url);
    QuitApp();
  });
}
STTask<> ResSyncLogic::MaintainedShowTips() { return AskAndWait(Text("connect_maintained"), "btn_yes", QuitApp); }
STTask<> ResSyncLogic::VMSNotfindShowTips() { return AskAndWait(Text("connect_versionnotfind"), "btn_yes", QuitApp); }
STTask<> ResSyncLogic::VMSErrorShowTips(int errorCode) {
  // Where nothing can be stored, that is why.
  const std::string text = FitsOnDevice(1) ? Text("connect_connection_exception", errorCode) : Text("connect_diskunenough");
  return AskAndWait(text, "btn_retry", {this, [this] { RetryVisit(); }});
}
void ResSyncLogic::LoadErrorShowTips() { Ask(Text("tips_quit_error"), {QuitApp, Text("btn_yes")}, {}, {}); }

// Started from a button, where nobody awaits the task. An exception would be lost there, so it is
// handed to _source and reaches those who wait for the launch.
STTask<> ResSyncLogic::RetryVisit() {
  Ref<ResSyncLogic> self = this;
  try {
    co_await ServerInfoHandler::Inst().Visit();
  } catch (...) {
    // Whoever waits for the launch has to know.
    if (self && _source) _source->TrySetException(std::current_exception());
  }
}

std::string ResSyncLogic::ShowTips(ResSyncTips tips) {
  // One key for each step from STARTING to DOWNLOADING, in the order of the enum: CHECKING is 5
  // and STARTING 1, so index 4 gives "launch_checking_updates". A new step needs its key at the
  // same place.
  constexpr const char* kKeys[] = {
      "launch_starting",           "launch_decompressing_patch",   "launch_downloading_ff",        "launch_downloading_od",
      "launch_checking_updates",   "launch_checking_updates_tip1", "launch_checking_updates_tip2", "launch_checking_updates_tip3",
      "launch_downloading_updates"};
  if (_nowRsyncTips >= tips) return "";
  _nowRsyncTips = tips;
  // This step has no key in the table, so it is handled before the lookup and gives back an empty
  // text.
  if (tips == ResSyncTips::PRELOADING) {
    if (GameConfig::IOSReviewEnvironment) _resLoading->ShowTips("");
    else _resLoading->ShowLaunchUI("", 8, 0.15f);
    return "";
  }
  if (tips > ResSyncTips::PRELOADING) return "";
  std::string text = Text(kKeys[int(tips) - int(ResSyncTips::STARTING)]) + "...";
  _resLoading->ShowTips(text);
  return text;
}

// Takes a fraction for the bar, as the asset packs report it; the downloads go through
// RefreshProgressShow with byte counts.
void ResSyncLogic::SetProgress(float percent) {
  LogSync(Format("Now Download progress : {0}", percent));
  _resLoading->SetProgressInfo(percent);
}

void ResSyncLogic::ShowClientVersion() { _resLoading->ShowClientVersion(); }

}  // namespace SlgGame
