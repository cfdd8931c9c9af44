#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "host/base/Action.h"

namespace Velkin::Resources::Standard {

enum class NetErrorType : int32_t {
  RecordingLog = 0,
  SynchronizeResError = 1,  // the synchronization failed
  QuitGame = 2,
  DownBundleMap = 3,  // no server gives the bundle map
  DownBundleForInstance = 4,
  DownBundleInfo = 5,  // files could not be downloaded
};

inline const char* NameOf(NetErrorType type) {
  constexpr const char* kNames[] = {"RecordingLog",  "SynchronizeResError",   "QuitGame",
                                    "DownBundleMap", "DownBundleForInstance", "DownBundleInfo"};
  return kNames[int(type)];
}

// Who follows a synchronization and decides when it may download. Main thread.
class IRemoteSynchronizationHandler : public host::Tracked {
 public:
  // Downloads the named bundles with all they need, or everything.
  using Begin = Func<void, const std::vector<std::string>* /* none: all */, bool /* before all others */>;
  using Pause = Func<void, bool>;

  virtual ~IRemoteSynchronizationHandler() = default;
  virtual void ReportDownloadSize(int64_t downloadedSize, int64_t totalSize) = 0;
  // Only where something must be downloaded. Nothing is until `doBegin` is called. `doStop` drops what has not begun.
  virtual void ShowUpdateConfirmation(int64_t totalSize, Begin doBegin, Pause doPause, Func<void> doStop) = 0;
  virtual void UpdateDownloadProgress(int64_t downloadedBytes) = 0;
  virtual void OnGotRemoteBundleMapInfo(const std::string& content) = 0;
  // Everything waits until `retryCb` is called.
  virtual void OnNetworkError(NetErrorType type, const std::string& resName, const std::string& info, Func<void> retryCb) = 0;
  virtual void OnBeginDownload() = 0;
  virtual void OnDownloadCompleted() = 0;
};

}  // namespace Velkin::Resources::Standard
