#pragma once
// The launch update: brings the downloaded content up to date before play, with the launch screen and its questions.
//
//   ResSyncLogic sync;                      one a process, at start-up; Update once a frame
//   sync.Begin();                           when the engine is ready, and again whenever the update shall run anew
//   sync.SetLocalBundleInfo(folder, map);   the packaged content
//   co_await sync.CheckUpdate();            version service, downloads, patches; then the game can load
//
// What goes wrong becomes a question to the player, who tries again or leaves the game. However an update was interrupted,
// the next launch completes it. Main thread only.
#include <memory>
#include <optional>
#include <string>

#include "engine/core/STTask.h"
#include "resources/download/IRemoteSynchronizationHandler.h"

namespace host {
enum class Reachability : uint8_t;
}

namespace Velkin::Resources::Standard {
class IAssetProvider;
}

namespace SlgGame {

class ResSyncLoading;

class ResSyncLogic : public Velkin::Resources::Standard::IRemoteSynchronizationHandler {
  using Handler = Velkin::Resources::Standard::IRemoteSynchronizationHandler;
  using NetErrorType = Velkin::Resources::Standard::NetErrorType;

 public:
  // How far a launch is. It only goes on.
  enum class ResSyncTips : int32_t {
    DEFAULT,
    STARTING,
    DECOMPRESSING_PATCH,
    DOWNLOADINGFF,
    DOWNLOADINGOD,
    CHECKING,
    CHECKING1,
    CHECKING2,
    CHECKING3,
    DOWNLOADING,
    PRELOADING,
  };

  static ResSyncLogic* Inst();  // the one that there is

  ResSyncLogic();
  ~ResSyncLogic();

  void Begin();
  void Update();
  // Takes the launch screen down; who waits for the launch goes on.
  void Destroy();

  void SetLocalBundleInfo(const std::string& localBundlePath, const std::string& localBundleMapName);
  STTask<> CheckUpdate();
  // Completed when the content of this launch is in place; none after Destroy.
  STTaskCompletionSource<>* STSource() { return _source ? &*_source : nullptr; }
  bool IsUpToDate() const { return _upToDate; }  // this launch has brought an update to its end

  // Shows a step, unless the launch is past it. Gives the text that is shown.
  std::string ShowTips(ResSyncTips tips);
  void SetProgress(float percent);  // 0 to 1
  void ShowClientVersion();

  // What follows the answer of the version service: content, or questions after which the player leaves the game.
  STTask<> CheckLocalRemote(bool haveResUpdate);
  STTask<> VMSErrorShowTips(int errorCode);  // or tries again
  STTask<> ForceUpdateShowTips(std::string url);
  STTask<> MaintainedShowTips();
  STTask<> VMSNotfindShowTips();
  STTask<> DoRevertVersion() { return VMSNotfindShowTips(); }
  STTask<> RetryVisit();
  static void LoadErrorShowTips();  // for what can't be mended in this launch
  static void QuitApp();

  // The steps towards the content.
  STTask<> LoadLastRemoteBundlemapText();
  STTask<> CheckFileAndDownloadIfNeed();
  // Asks before mobile data is used. `doPause`, if any, holds the downloads back from then on.
  void ShowDownloadTips(int64_t size, Func<void> goAction, Handler::Pause doPause = {});
  void RefreshProgressShow();
  STTask<> PatchBundle();
  void DoFakeSuccess();  // the launch goes on without further downloads

  void ReportDownloadSize(int64_t downloadedSize, int64_t totalSize) override;
  void ShowUpdateConfirmation(int64_t totalSize, Handler::Begin doBegin, Handler::Pause doPause, Func<void> doStop) override;
  void UpdateDownloadProgress(int64_t downloadedBytes) override;
  void OnGotRemoteBundleMapInfo(const std::string& content) override;
  void OnNetworkError(NetErrorType type, const std::string& resName, const std::string& info, Func<void> retryCb) override;
  void OnBeginDownload() override;
  void OnDownloadCompleted() override;

 private:
  void FollowAssetPacks();
  void CheckCleanLocalRemoteFile();
  STTask<> Launched() const;
  STTask<> RetryDownload(Func<void> retry);
  STTask<> AskAndWait(const std::string& text, const char* okKey, Func<void> okAction);

  std::unique_ptr<ResSyncLoading> _resLoading;
  std::optional<STTaskCompletionSource<>> _source;
  std::string _loadLastRemoteBundlemapStr;
  Ref<Velkin::Resources::Standard::IAssetProvider> _provider;
  std::string _map;  // the name of the bundle map that it goes by
  ResSyncTips _nowRsyncTips = ResSyncTips::DEFAULT;
  Handler::Pause _pauseAction;  // once downloads were allowed
  int64_t _totalSize = 0, _nowDonwloadedSize = 0, _nowDownloadSize = 0;
  host::Reachability _nowNetworkReachability;
  int _progressSign = 0;  // quarters of the download that were traced
  bool _storedMapDropped = false, _upToDate = false;
};

}  // namespace SlgGame
