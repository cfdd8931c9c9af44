#pragma once
#include <cstdint>
#include <list>
#include <string>

namespace Velkin::Resources::Standard {

class AssetBundleCache;
class VlkAsset;

// The assets that nobody holds. From time to time those that are free the longest are released, as long as the open
// bundles are larger than they should be.
class FreeAssetsManager {
 public:
  explicit FreeAssetsManager(AssetBundleCache& cache) : mBundleCache(cache) {}

  float MinimalGCInterval = 3;      // seconds between two looks
  float ReleaseAssetDelay = 15;     // seconds that an asset stays at least
  int MaxReleaseAssetPerFrame = 8;  // only for reports: a pass goes on until the cache is small enough

  void AddFreeAsset(VlkAsset& asset);
  void RemoveFreeAsset(VlkAsset& asset);
  void Update();
  // Forced, it releases all of them.
  void DoGC(bool force);

  void DumpSimpleInfo(std::string& text) const;
  void DumpCacheInfo(std::string& text) const;

 private:
  AssetBundleCache& mBundleCache;
  std::list<VlkAsset*> mFreeAssets;  // the longest free first
  float mLastGCElapsedTime = 0;
};

}  // namespace Velkin::Resources::Standard
