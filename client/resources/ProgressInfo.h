#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <unordered_set>
#include <vector>

namespace Velkin::Resources {

namespace Standard {
class VlkBundleInfo;
}

struct BundleProgressInfo {
  std::shared_ptr<Standard::VlkBundleInfo> BundleInfo;
  int32_t CurrentBytes = 0, TotalBytes = 0;
  bool NeedDownload = false;
};

// How much of what some assets or bundles need is on the device. Name them, let the resource manager fill it in again
// and again, and read the sums.
class ProgressInfo {
 public:
  ProgressInfo() = default;
  explicit ProgressInfo(std::vector<std::string> requestedAssets) : requestedAssets(std::move(requestedAssets)) {}

  std::vector<std::string> requestedAssets, RequestedBundles;
  // Leaves out what was there at the first look; the names of those bundles go to AlreadyDownloadSet, where there is one.
  bool RemoveAlreadyDownload = false;
  std::unordered_set<std::string>* AlreadyDownloadSet = nullptr;
  int64_t AlreadyDownloadSize = 0;  // doesn't count for the percentage
  bool DontCareDependOnBundle = false;

  // From here on the manager's. Only content of the content servers counts.
  bool Initialized = false;
  std::vector<BundleProgressInfo> includedBundles;
  int64_t TotalBytes = 0, CurrentBytes = 0;                                 // of what was missing at the first look
  int64_t TotalBytesAll = 0, CurrentBytesAll = 0;                           // of everything
  int64_t IgnoreDependsOnTotalBytes = 0, IgnoreDependsOnTotalBytesAll = 0;  // without what the named ones depend on

  // In percent; 100 where there is nothing to load.
  float Progress() const;
  std::string ProgressStr() const;  // "50.00%"
  // A copy of the figures, for those who show them while the rest goes on.
  void MirrorData();
  float MirrorProgress() const { return mirrorProgress_; }
  const std::string& MirrorProgressStr() const { return mirrorProgressStr_; }
  int64_t MirrorTotalBytesAll = 0, MirrorCurrentBytesAll = 0, MirrorAlreadyDownloadSize = 0;
  std::string PrintInfo() const;  // in MB, for logs

 private:
  float mirrorProgress_ = 0;
  std::string mirrorProgressStr_;
};

}  // namespace Velkin::Resources
