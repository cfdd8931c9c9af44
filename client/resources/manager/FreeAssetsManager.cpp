/*
 * Keeps the assets that nobody holds in the order they became free, and releases from the front
 * while the open bundles take too much room.
 */
#include "resources/manager/FreeAssetsManager.h"

#include "host/base/Clock.h"
#include "host/base/Format.h"
#include "resources/manager/AssetBundleCache.h"
#include "resources/manager/VlkAsset.h"

namespace Velkin::Resources::Standard {

// The list node moves between the asset and this list, so nothing is allocated and at_ stays
// valid. RemoveFreeAsset may be called only for an asset that is in this list.
void FreeAssetsManager::AddFreeAsset(VlkAsset& asset) { mFreeAssets.splice(mFreeAssets.end(), asset.link_); }
void FreeAssetsManager::RemoveFreeAsset(VlkAsset& asset) { asset.link_.splice(asset.link_.end(), mFreeAssets, asset.at_); }

void FreeAssetsManager::Update() {
  mLastGCElapsedTime += host::Clock::RealDeltaTime();
  if (mLastGCElapsedTime <= MinimalGCInterval) return;
  mLastGCElapsedTime = 0;
  DoGC(false);
}

void FreeAssetsManager::DoGC(bool force) {
  while (!mFreeAssets.empty() && (force || mBundleCache.CachedSize() >= mBundleCache.PreferedCacheSize)) {
    VlkAsset& oldest = *mFreeAssets.front();
    // Those behind it were added later, so none of them is due either.
    if (!force && host::Clock::RealTime() - oldest.FreeTime() < ReleaseAssetDelay) break;
    // Taken out before the release, so the list never points to an asset that is gone.
    RemoveFreeAsset(oldest);
    oldest.Release();
  }
  mBundleCache.CloseCircles();
}

void FreeAssetsManager::DumpSimpleInfo(std::string& text) const { text += Format("FreeAssets: {0}\n", mFreeAssets.size()); }
void FreeAssetsManager::DumpCacheInfo(std::string& text) const {
  DumpSimpleInfo(text);
  for (const VlkAsset* asset : mFreeAssets) text += "\t" + asset->Name() + "\n";
}

}  // namespace Velkin::Resources::Standard
