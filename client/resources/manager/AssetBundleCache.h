#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

namespace Velkin::Resources {
struct DebugProviderInfo;
}

namespace Velkin::Resources::Standard {

class BundleHold;
class VlkBundleResource;

// The open bundles by name.
class AssetBundleCache {
 public:
  using Bundle = std::shared_ptr<VlkBundleResource>;

  int64_t PreferedCacheSize = 16 << 20;  // in bytes, as the next one
  int64_t CachedSize() const { return cachedSize; }
  int CachedBundleCount() const { return int(cachedBundles.size()); }

  Bundle operator[](const std::string& name) const;
  // Where the asset came from that somebody holds, or held last. An update may have moved it to another bundle meanwhile, yet
  // until nobody holds it any more everybody gets, and gives back, the same one.
  Bundle HomeOf(const std::string& assetName) const;
  // False where there is one of that name.
  bool CacheAssetBundle(Bundle bundle);
  // Closes it, and those that only it needed.
  void RemoveAssetBundle(Bundle bundle);
  // Has those hold it that need it, though it needs them.
  void HoldInCircle(const BundleHold& bundle, const std::vector<std::string>& neededBy);
  // Bundles that need each other hold each other. Closes those that nobody else holds.
  void CloseCircles();
  // Closes all, whoever holds them.
  void ClearAll();

  static std::string FormatSize(int64_t bytes);  // "1.5 MB"
  void DumpSimpleInfo(std::string& text) const;
  void DumpCacheInfo(std::string& text) const;
  std::vector<DebugProviderInfo> GetDebugReportInfos() const;

 private:
  friend class VlkBundleResource;

  std::unordered_map<std::string, Bundle> cachedBundles;
  std::unordered_map<std::string, VlkBundleResource*> homes;  // by asset
  int64_t cachedSize = 0;
  bool hasCircles = false;
};

}  // namespace Velkin::Resources::Standard
