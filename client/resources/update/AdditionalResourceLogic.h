#pragma once
// Content that the game can start without: known by name from the start, downloaded when it is first wanted, or in the
// background when the game says so. The game's scripts show it to the player. Main thread only.
#include <string>

#include "engine/core/STTask.h"
#include "resources/download/IRemoteSynchronizationHandler.h"

namespace Velkin::Resources::Standard {
class RemoteAssetProvider;
}

namespace SlgGame {

class AdditionalResourceLogic : public Velkin::Resources::Standard::IRemoteSynchronizationHandler {
  using Handler = Velkin::Resources::Standard::IRemoteSynchronizationHandler;
  using NetErrorType = Velkin::Resources::Standard::NetErrorType;

 public:
  static AdditionalResourceLogic* Instance;  // the last one made

  AdditionalResourceLogic();
  ~AdditionalResourceLogic();

  // Makes the content of a list known. Completes when the list is on its way.
  STTask<> InitAdditionalInfo(std::string additionalMd5);

  // Whether the download may fit on the device. Called once, when it is known what is missing.
  Func<void, bool> OnReadyToDownload;
  Func<void, int64_t> OnDownloadedSizeUpdate;

  // The named bundles with all they need, or everything. Nothing starts before it is known what is missing.
  void BeginDownload(const std::vector<std::string>* bundleNames, bool isPrioritize);
  void Pause(bool pause);
  void StopDownload();  // what has begun is completed

  bool IsDownloading() const { return isDownloading; }
  bool IsPaused() const { return isPause; }
  int64_t TotalSize() const { return totalSize; }
  int64_t DownloadedSize() const { return existingSize + downloadingSize; }
  bool Completed() const { return isCompleted; }  // nothing is missing
  void SetIsCompleted(bool flag) { isCompleted = flag; }
  bool HaveDownInfo() const { return haveDownInfo; }  // this version has such content
  void SetHaveDownInfo(bool flag);
  bool ConfigGetOver = false;  // its list has arrived

  void ReportDownloadSize(int64_t downloadedSize, int64_t totalSize) override;
  void ShowUpdateConfirmation(int64_t totalSize, Handler::Begin doBegin, Handler::Pause doPause, Func<void> doStop) override;
  void UpdateDownloadProgress(int64_t downloadedBytes) override;
  void OnGotRemoteBundleMapInfo(const std::string& content) override;
  void OnNetworkError(NetErrorType type, const std::string& resName, const std::string& info, Func<void> retryCb) override;
  void OnBeginDownload() override {}
  void OnDownloadCompleted() override;

 private:
  void Reset();

  Ref<Velkin::Resources::Standard::RemoteAssetProvider> provider;
  int64_t existingSize = 0, downloadingSize = 0, totalSize = 0;
  Handler::Begin beginDownload;
  Handler::Pause doPause;
  Func<void> doStop;
  bool isDownloading = false, isPause = false, isCompleted = false, haveDownInfo = false;
};

}  // namespace SlgGame
