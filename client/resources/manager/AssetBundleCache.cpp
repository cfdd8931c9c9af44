/*
 * Keeps the open bundles by name, the sum of their sizes, and the links between them. A bundle
 * holds a reference on those it needs, so closing one can close others in turn. Such counting
 * cannot end a circle of bundles that need each other, which is why CloseCircles searches for
 * those separately. Several bundles may share a name if their files differ. The rest writes
 * reports about what is cached.
 */
#include "resources/manager/AssetBundleCache.h"

#include <algorithm>
#include <map>

#include "host/base/Format.h"
#include "resources/DebugReport.h"
#include "resources/ResLogger.h"
#include "resources/manager/VlkBundleResource.h"

namespace Velkin::Resources::Standard {

AssetBundleCache::Bundle AssetBundleCache::operator[](const std::string& name) const {
  // Where several bundles have this name, it returns just one of them; the lookup by VlkBundleInfo
  // tells them apart.
  auto found = cachedBundles.find(name);
  return found == cachedBundles.end() ? nullptr : found->second;
}

AssetBundleCache::Bundle AssetBundleCache::operator[](const VlkBundleInfo& info) const {
  const auto [first, last] = cachedBundles.equal_range(info.Name);
  const auto found = std::find_if(first, last, [&](auto& one) { return one.second->BundleInfo->IsSameFile(info); });
  return found == last ? nullptr : found->second;
}

AssetBundleCache::Bundle AssetBundleCache::HomeOf(const std::string& assetName) const {
  auto found = homes.find(assetName);
  return found == homes.end() ? nullptr : found->second->shared_from_this();
}

bool AssetBundleCache::CacheAssetBundle(Bundle bundle) {
  if ((*this)[*bundle->BundleInfo]) {
    ResLogger::Error("CacheAssetBundle repeat {0} ", bundle->Name());
    return false;
  }
  // The size is added before the pointer is moved into the map, and RemoveAssetBundle takes the
  // same amount off again.
  cachedSize += bundle->Size();
  cachedBundles.emplace(bundle->Name(), std::move(bundle));
  return true;
}

void AssetBundleCache::RemoveAssetBundle(Bundle bundle) {
  // A list, not recursion: a chain of bundles may be long.
  std::vector<Bundle> closing{std::move(bundle)};
  while (!closing.empty()) {
    Bundle one = std::move(closing.back());
    closing.pop_back();
    // A bundle can get into the list although it was closed before; without this its size would be
    // subtracted twice.
    if (one->Released()) continue;
    one->Unload();
    cachedSize -= one->Size();
    const auto [first, last] = cachedBundles.equal_range(one->Name());
    // Compared by pointer, as another bundle may have the same name.
    const auto place = std::find_if(first, last, [&](auto& entry) { return entry.second == one; });
    if (place != last) cachedBundles.erase(place);
    // The links are taken out first and then released one by one. A needed bundle that nobody
    // refers to any longer joins the list and is closed as well.
    for (Bundle& needed : std::exchange(one->dependsOn, {})) {
      --needed->referenceCount;
      if (!needed->HasReference()) closing.push_back(std::move(needed));
    }
  }
}

void AssetBundleCache::Link(VlkBundleResource& bundle, const std::vector<std::string>& needs) {
  // A name is linked to each cached bundle that bears it, but a bundle already linked is skipped,
  // so it is counted once per user.
  for (const std::string& name : needs)
    for (auto [at, last] = cachedBundles.equal_range(name); at != last; ++at)
      if (!std::ranges::count(bundle.dependsOn, at->second)) bundle.AddDependency(BundleHold(at->second));
}

// Finds bundles that are held only by one another. If A and B need each other, both have a count
// of 1; without the links inside the cache 0 is left, and both are closed. With one more user of
// A, A keeps 1, passes this on to B, and both stay.
void AssetBundleCache::CloseCircles() {
  for (auto& [name, bundle] : cachedBundles) bundle->otherHolders = bundle->referenceCount;
  for (auto& [name, bundle] : cachedBundles)
    for (const Bundle& needed : bundle->dependsOn) --needed->otherHolders;
  auto isHeld = [](const Bundle& bundle) { return bundle->BundleInfo->BundlePersistent || bundle->otherHolders > 0; };
  // Being held spreads from a user to what it needs, one link or more per round. A round without a
  // change ends it, and a mark is never taken back, so the loop cannot run forever.
  for (bool more = true; std::exchange(more, false);) {
    for (auto& [name, user] : cachedBundles) {
      for (const Bundle& needed : user->dependsOn) {
        if (!isHeld(user) || isHeld(needed)) continue;
        needed->otherHolders = 1;
        more = true;
      }
    }
  }
  // Collected first, because closing a bundle erases from the map that is being walked.
  std::vector<Bundle> unheld;
  for (auto& [name, bundle] : cachedBundles)
    if (!isHeld(bundle)) unheld.push_back(bundle);
  for (Bundle& bundle : unheld) RemoveAssetBundle(std::move(bundle));
}

void AssetBundleCache::ClearAll() {
  for (auto& [name, bundle] : std::exchange(cachedBundles, {})) {
    bundle->Unload();
    // Bundles in a circle own each other through these pointers and would never be freed if the
    // links stayed.
    bundle->dependsOn.clear();
  }
  cachedSize = 0;
}

std::string AssetBundleCache::FormatSize(int64_t bytes) {
  const char* sign = bytes < 0 ? "-" : "";
  // Negated as an unsigned number, since the lowest int64_t has no positive counterpart. 1023
  // gives "1023 B" and 1536 gives "1.5 KB".
  uint64_t size = bytes < 0 ? -uint64_t(bytes) : uint64_t(bytes);
  if (size < 1 << 10) return Format("{0}{1} B", sign, size);
  if (size < 1 << 20) return Format("{0}{1:F1} KB", sign, float(size) / (1 << 10));
  if (size < 1 << 30) return Format("{0}{1:F1} MB", sign, float(size) / (1 << 20));
  return Format("{0}{1:F1} GB", sign, float(size) / (1 << 30));
}

void AssetBundleCache::DumpSimpleInfo(std::string& text) const {
  size_t freeAssets = 0, freeBundles = 0;
  std::map<std::string, std::pair<int64_t, int>> groups;  // size and number, by the name's first word
  for (auto& [name, bundle] : cachedBundles) {
    for (auto& [asset, record] : bundle->Assets()) freeAssets += !record->HasReference();
    freeBundles += !bundle->HasReference();
    // "town_walls" counts under "town"; a name without an underscore forms a group of its own.
    auto& [size, count] = groups[name.substr(0, name.find('_'))];
    size += bundle->Size();
    ++count;
  }
  text += Format("CachedBundles: {0}\nCachedSize: {1}\nPreferedCacheSize: {2}\n", cachedBundles.size(), FormatSize(cachedSize),
                 FormatSize(PreferedCacheSize));
  text += Format("FreeAssetCount: {0}, FreeBundleCount: {1}\n\nGroups:\n", freeAssets, freeBundles);
  for (auto& [group, sum] : groups) text += Format("{0}, Size: {1}, Count: {2}\n", group, FormatSize(sum.first), sum.second);
}

void AssetBundleCache::DumpCacheInfo(std::string& text) const {
  std::vector<Bundle> bundles;
  for (auto& [name, bundle] : cachedBundles) bundles.push_back(bundle);
  // Largest first, and by name where sizes are equal, so the order does not depend on the map.
  std::ranges::sort(bundles,
                    [](auto& a, auto& b) { return a->Size() != b->Size() ? a->Size() > b->Size() : a->Name() < b->Name(); });
  int place = 0;
  for (const Bundle& bundle : bundles) {
    text += Format("[{0}]{1}, Size: {2}, ReferenceCount: {3}, ", ++place, bundle->Name(), FormatSize(bundle->Size()),
                   bundle->ReferencedCount());
    text += Format("HasAssetBundle: {0}, BundlePersistent: {1}\n", !bundle->Released(), bundle->BundleInfo->BundlePersistent);
    text += Format("DependsOn: {0}\n", bundle->BundleInfo->DependsOn.size());
    for (auto& needed : bundle->BundleInfo->DependsOn) text += "\t" + needed + "\n";
    text += Format("AssetCount: {0}\n", bundle->AssetCount());
    int number = 0;
    // Copied into a sorted map to list the assets by name.
    for (auto& [name, asset] : std::map(bundle->Assets().begin(), bundle->Assets().end()))
      text += Format("\t[{0}] {1}, ReferenceCount: {2}, CanRelease: {3}, PoolCount: {4}\n", ++number, name, asset->Reference(),
                     !asset->HasReference(), asset->PoolCount());
  }
}

std::vector<DebugProviderInfo> AssetBundleCache::GetDebugReportInfos() const {
  std::vector<DebugProviderInfo> infos;
  // One entry per asset, together with the bundle it lies in; a bundle without assets does not
  // appear.
  for (auto& [name, bundle] : cachedBundles)
    for (auto& [assetName, asset] : bundle->Assets())
      infos.push_back({assetName,
                       "None",
                       host::ToText(asset->FreeTime()),
                       int64_t(asset->FreeTime()),
                       asset->Reference(),
                       "true",
                       {{name, bundle->ReferencedCount(), bundle->Released() ? "false" : "true"}}});
  std::sort(infos.begin(), infos.end());
  return infos;
}

}  // namespace Velkin::Resources::Standard
