/*
 * Stands between the provider that downloads optional content and the game that shows it.
 * InitAdditionalInfo clears the state and hands this object to the provider as its handler; the
 * provider then reports back through the overridden methods, which set the sizes and flags that
 * the getters read. ShowUpdateConfirmation brings three callbacks, and BeginDownload, Pause and
 * StopDownload pass the player's wishes on to them. Before that call, or after a Reset, such a
 * wish changes no more than the flags.
 */
#include "resources/update/AdditionalResourceLogic.h"

#include "facade/Game.h"
#include "host/base/Guarded.h"
#include "host/base/Log.h"
#include "host/device/Device.h"
#include "resources/ResourceManagerExtensions.h"
#include "resources/TheResources.h"
#include "resources/download/RemoteAssetProvider.h"
#include "resources/manager/ResourceManagerExtensions.h"
#include "resources/update/OldDownloads.h"
#include "resources/update/ServerInfoHandler.h"

using namespace Velkin::Resources;
using SlgGame::Facade::Game;

namespace SlgGame {

AdditionalResourceLogic* AdditionalResourceLogic::Instance = nullptr;

AdditionalResourceLogic::AdditionalResourceLogic() {
  if (Instance) host::Console::Write(host::LogType::Error, "Multi AdditionalResourceLogic Instance !!!!");
  Instance = this;
}

AdditionalResourceLogic::~AdditionalResourceLogic() {
  // An older object that is destroyed after a newer one was made leaves the newer one registered.
  if (Instance == this) Instance = nullptr;
}

// After a restart, or with another list, nothing of the last download goes on.
void AdditionalResourceLogic::Reset() {
  // The provider, haveDownInfo and the game's own two callbacks are kept, as they are not bound to
  // a single list.
  existingSize = downloadingSize = totalSize = 0;
  isDownloading = isPause = isCompleted = ConfigGetOver = false;
  beginDownload = nullptr;
  doPause = nullptr;
  doStop = nullptr;
}

STTask<> AdditionalResourceLogic::InitAdditionalInfo(std::string additionalMd5) {
  Reset();
  haveDownInfo = true;
  Ref<AdditionalResourceLogic> self = this;
  auto config = ServerInfoHandler::Inst().PrepareAdditionalAssetProviderConfig(additionalMd5);
  if (!config) co_return;
  if (provider) {
    // Whoever waits for a bundle still gets it.
    provider->RemoteBundlemapName(config->RemoteBundlemapName);
  } else {
    auto added = co_await Standard::ResourceManagerExtensions::AddRemoteAssetProvider(TheResources(), std::move(*config));
    // This object may be gone by the time the provider is added, and then no member may be
    // touched.
    if (!self) co_return;
    provider = dynamic_cast<Standard::RemoteAssetProvider*>(added.get());
  }
  provider->SynchronizeResource(this, true);
}

void AdditionalResourceLogic::BeginDownload(const std::vector<std::string>* bundleNames, bool isPrioritize) {
  isDownloading = true;
  if (beginDownload) beginDownload(bundleNames, isPrioritize);
}

void AdditionalResourceLogic::Pause(bool pause) {
  isPause = pause;
  if (doPause) doPause(pause);
}

void AdditionalResourceLogic::StopDownload() {
  if (doStop) doStop();
}

void AdditionalResourceLogic::SetHaveDownInfo(bool flag) {
  haveDownInfo = flag;
  // Where there is no such content, a cleared state counts as completed, so that nobody waits for
  // it.
  if (flag) return;
  Reset();
  isCompleted = true;
}

void AdditionalResourceLogic::ReportDownloadSize(int64_t downloadedSize, int64_t total) {
  existingSize = downloadedSize;
  totalSize = total;
  isCompleted = downloadedSize >= total;
}

void AdditionalResourceLogic::ShowUpdateConfirmation(int64_t total, Handler::Begin begin, Handler::Pause pause, Func<void> stop) {
  isCompleted = false;
  beginDownload = std::move(begin);
  doPause = std::move(pause);
  doStop = std::move(stop);
  // The callback is taken out before it is called, so it runs once and may set a successor. Free
  // space is brought to bytes first: 300 free units hold a total of 314572800, but not one byte
  // more.
  if (auto ready = std::exchange(OnReadyToDownload, nullptr)) ready(host::Device::FreeDisk() * 1024 * 1024 >= total);
}

void AdditionalResourceLogic::UpdateDownloadProgress(int64_t downloadedBytes) {
  downloadingSize = downloadedBytes;
  if (OnDownloadedSizeUpdate) OnDownloadedSizeUpdate(DownloadedSize());
}

void AdditionalResourceLogic::OnGotRemoteBundleMapInfo(const std::string& content) {
  ConfigGetOver = true;
  RemoveOldDownloads(content);
}

void AdditionalResourceLogic::OnDownloadCompleted() {
  OnReadyToDownload = nullptr;
  isCompleted = true;
  // Makes DownloadedSize equal to the total: of 100 bytes with 30 there before, 70 count as
  // downloaded.
  downloadingSize = totalSize - existingSize;
  Game::OnAdditionalContentDownloaded();
}

void AdditionalResourceLogic::OnNetworkError(NetErrorType type, const std::string& resName, const std::string& info,
                                             Func<void> retryCb) {
  std::string name = Standard::NameOf(type);
  host::Guarded(
      [&] { Game::TraceEventLogWithString("AdditionalNetError", {{"NetErrorType", name}, {"resName", resName}, {"info", info}}); });
  // These two are only traced: the game isn't told, and the flags stay as they are.
  if (type == NetErrorType::RecordingLog || type == NetErrorType::SynchronizeResError) return;
  bool one = type == NetErrorType::DownBundleForInstance;  // which the game waits for; the rest goes on
  std::string message = type == NetErrorType::QuitGame ? info : "Down " + resName + (one ? ",Error : " : ",Error ") + info;
  Game::OnAdditionalDownloadError(message, type, retryCb);
  if (one) return;
  Pause(true);
  isDownloading = false;
}

}  // namespace SlgGame
