#pragma once
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "resources/bundles/IAssetBundle.h"
#include "resources/bundles/VlkBundleInfo.h"
#include "resources/manager/VlkAsset.h"

namespace Velkin::Resources::Standard {

class AssetBundleCache;
class BundleHold;

// One open bundle with the assets that were loaded from it. It is closed, with all of them, when nobody holds it any more:
// no asset that is in use, no load, and no bundle that needs it.
class VlkBundleResource : public std::enable_shared_from_this<VlkBundleResource> {
 public:
  using Asset = std::shared_ptr<VlkAsset>;

  VlkBundleResource(AssetBundleCache& cache, std::shared_ptr<VlkBundleInfo> info, std::shared_ptr<IAssetBundle> bundle)
      : BundleInfo(std::move(info)), AssetBundle(std::move(bundle)), mCache(cache) {}

  const std::shared_ptr<VlkBundleInfo> BundleInfo;
  std::shared_ptr<IAssetBundle> AssetBundle;  // none once it is closed
  const std::string& Name() const { return BundleInfo->Name; }
  int32_t Size() const { return BundleInfo->Size; }
  bool Released() const { return !AssetBundle; }

  int ReferencedCount() const { return referenceCount; }
  bool HasReference() const { return BundleInfo->BundlePersistent || referenceCount > 0; }
  void RetainReference(int count = 1) { referenceCount += count; }
  void ReleaseReference();
  // A bundle that this one needs, and holds from now on.
  void AddDependency(BundleHold bundle);

  const std::unordered_map<std::string, Asset>& Assets() const { return loadedAssets; }
  int AssetCount() const { return int(loadedAssets.size()); }
  Asset operator[](const std::string& assetName) const;
  Asset AddAsset(const std::string& name, host::Object* object, FreeAssetsManager& freeAssets);
  void RemoveAsset(const std::string& name);
  // Somebody holds the asset from now on: all others get it from here, too.
  void BecomeHomeOf(const std::string& assetName);

 private:
  friend class AssetBundleCache;
  void LeaveHomeOf(const std::string& assetName);
  void Unload();

  AssetBundleCache& mCache;
  int referenceCount = 0;
  int otherHolders = 0;  // for CloseCircles: who holds it from outside
  std::vector<std::shared_ptr<VlkBundleResource>> dependsOn;
  std::unordered_map<std::string, Asset> loadedAssets;
};

// One reference on an open bundle, or none.
class BundleHold {
 public:
  BundleHold() = default;
  explicit BundleHold(std::shared_ptr<VlkBundleResource> bundle) : bundle_(std::move(bundle)) {
    if (bundle_) bundle_->RetainReference();
  }
  BundleHold(const BundleHold& other) : BundleHold(other.bundle_) {}
  BundleHold(BundleHold&& other) noexcept = default;
  BundleHold& operator=(BundleHold other) noexcept {
    std::swap(bundle_, other.bundle_);
    return *this;
  }
  ~BundleHold() {
    if (bundle_) bundle_->ReleaseReference();
  }

  const std::shared_ptr<VlkBundleResource>& Bundle() const { return bundle_; }
  VlkBundleResource* operator->() const { return bundle_.get(); }
  explicit operator bool() const { return bundle_ && !bundle_->Released(); }
  // The reference passes to the caller.
  std::shared_ptr<VlkBundleResource> Detach() { return std::exchange(bundle_, nullptr); }

 private:
  std::shared_ptr<VlkBundleResource> bundle_;
};

}  // namespace Velkin::Resources::Standard
