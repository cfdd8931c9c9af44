/*
 * Counts the holders of one bundle, keeps its loaded assets by name, and registers in the cache
 * which bundle is home to an asset name. When the last holder lets go, it asks the cache to remove
 * it; Unload then cuts the assets loose before closing the bundle itself.
 */
#include "resources/manager/VlkBundleResource.h"

#include "resources/ResLogger.h"
#include "resources/manager/AssetBundleCache.h"

namespace Velkin::Resources::Standard {

void VlkBundleResource::ReleaseReference() {
  if (Released()) return;
  if (referenceCount < 1) return ResLogger::Error("bundle {0} reference is {1}", Name(), referenceCount);
  --referenceCount;
  if (!HasReference()) mCache.RemoveAssetBundle(shared_from_this());
}

void VlkBundleResource::AddDependency(BundleHold bundle) {
  if (auto needed = bundle.Detach()) dependsOn.push_back(std::move(needed));
}

VlkBundleResource::Asset VlkBundleResource::operator[](const std::string& assetName) const {
  auto found = loadedAssets.find(assetName);
  return found == loadedAssets.end() ? nullptr : found->second;
}

VlkBundleResource::Asset VlkBundleResource::AddAsset(const std::string& name, host::Object* object, FreeAssetsManager& freeAssets) {
  BecomeHomeOf(name);
  return loadedAssets[name] = std::make_shared<VlkAsset>(name, object, *this, freeAssets);
}

void VlkBundleResource::RemoveAsset(const std::string& name) {
  LeaveHomeOf(name);
  loadedAssets.erase(name);
}

// The latest claim wins. That is why LeaveHomeOf erases an entry only if it still points here:
// another bundle may have claimed the name since.
void VlkBundleResource::BecomeHomeOf(const std::string& assetName) { mCache.homes[assetName] = this; }
void VlkBundleResource::LeaveHomeOf(const std::string& assetName) {
  auto home = mCache.homes.find(assetName);
  if (home != mCache.homes.end() && home->second == this) mCache.homes.erase(home);
}

void VlkBundleResource::Unload() {
  // Taken out first, so lookups find nothing during the teardown, while this local map keeps the
  // assets alive through Forget.
  const auto assets = std::exchange(loadedAssets, {});
  for (auto& [name, asset] : assets) LeaveHomeOf(name);
  // Comes before the bundle is unloaded, so spare instances are destroyed while what they are made
  // of still exists.
  for (auto& [name, asset] : assets) asset->Forget();
  if (auto bundle = std::exchange(AssetBundle, nullptr)) bundle->Unload(true);
}

}  // namespace Velkin::Resources::Standard
