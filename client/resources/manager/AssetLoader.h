#pragma once
#include <unordered_map>

#include "resources/manager/LoadList.h"
#include "resources/manager/PendingAsset.h"
#include "resources/manager/VlkBundleResource.h"

namespace host {
class AssetRequest;
}

namespace Velkin::Resources::Standard {

class StandardResourceManager;

// An asset that is being loaded from an open bundle, and who waits for it.
struct AssetLoadInfo {
  BundleHold Bundle;
  std::string AssetName;
  const Type* AssetType = nullptr;
  LoadPriority Priority = LoadPriority::Default;
  bool IsLoading = false;
  std::shared_ptr<host::AssetRequest> Request;  // none where it could not begin
  std::vector<PendingAsset> Waiters;
};

class AssetLoader {
 public:
  explicit AssetLoader(StandardResourceManager& manager) : manager_(manager) {}

  int MaxLoadingCount = 0;
  int PendingAssets() const { return pendingLoad_.Count(); }
  float GetProgress(const std::string& assetName) const;

  void AddAssetLoad(const std::shared_ptr<VlkBundleResource>& bundle, PendingAsset asset);
  void Update(double deadline);
  void EndUpdate() { pendingLoad_.Join(); }
  void ClearOnLeaveScene();

 private:
  StandardResourceManager& manager_;
  LoadList<AssetLoadInfo> pendingLoad_;
  std::unordered_map<std::string, AssetLoadInfo*> byName_;
};

}  // namespace Velkin::Resources::Standard
