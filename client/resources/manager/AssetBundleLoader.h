#pragma once
#include <optional>
#include <unordered_map>

#include "resources/bundles/IAssetProvider.h"
#include "resources/manager/LoadList.h"
#include "resources/manager/PendingAsset.h"
#include "resources/manager/VlkBundleResource.h"

namespace Velkin::Resources::Standard {

class StandardResourceManager;

// A bundle that is being opened, and who waits for it.
struct BundleLoadInfo {
  std::shared_ptr<VlkBundleInfo> Info;
  LoadPriority Priority = LoadPriority::Default;
  bool IsLoading = false;
  STTask<std::shared_ptr<IAssetBundle>> Task;
  // Those it needs; they are open before it is handed over.
  struct BundleLoadEntry {
    std::string BundleName;
    std::shared_ptr<VlkBundleInfo> Info;  // none where nobody knows it
    STTask<BundleHold> Task;
  };
  std::vector<BundleLoadEntry> Dependencies;
  bool ClosesCircle = false;  // some of those need it, and would wait for it as it waits for them

  std::vector<PendingAsset> Assets;
  std::vector<STTaskCompletionSource<BundleHold>> Waiters;

  bool IsFileReady() const;        // open, or it has failed
  bool IsDependencyReady() const;  // each has been handed over, or has failed
  bool BundleIsInDowning() const;
};

// Opens bundles, a few at a time. Those that must be downloaded first have a queue of their own.
class AssetBundleLoader {
 public:
  explicit AssetBundleLoader(StandardResourceManager& manager) : manager_(manager) {}

  int MaxLoadingCount = 0;
  int PendingBundles() const { return pendingBundles_.Count() + pendingNetBundles_.Count(); }

  void AddBundleLoadInfo(const std::shared_ptr<VlkBundleInfo>& info, PendingAsset asset);
  STTask<BundleHold> AddBundleLoadInfo(const std::shared_ptr<VlkBundleInfo>& info, LoadPriority priority);
  void Update(double deadline);
  void EndUpdate();

  // Ends when nothing is being opened. Then nothing is started until the list is cleared.
  STTask<> TryOnLeaveScene();
  void ClearOnLeaveScene();

 private:
  using Entry = std::unique_ptr<BundleLoadInfo>;
  BundleLoadInfo& Find(const std::shared_ptr<VlkBundleInfo>& info, LoadPriority priority);
  void BeginLoad(BundleLoadInfo& entry);
  LoadStep Look(BundleLoadInfo& entry);
  std::vector<const BundleLoadInfo*> WithNeeds(const BundleLoadInfo& entry) const;
  bool InFlight() const;

  StandardResourceManager& manager_;
  LoadList<BundleLoadInfo> pendingBundles_;
  LoadList<BundleLoadInfo, LoadOrder::NewestFirst> pendingNetBundles_;
  std::unordered_map<const VlkBundleInfo*, BundleLoadInfo*> byBundle_;
  std::optional<STTaskCompletionSource<>> waitLeaveScene_;
};

}  // namespace Velkin::Resources::Standard
