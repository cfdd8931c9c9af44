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

class VlkBundleInfo;
class VlkBundleResource;

// The open bundles. Those of an update, and of optional content, may bear the names of others.
class AssetBundleCache {
 public:
  using Bundle = std::shared_ptr<VlkBundleResource>;

  int64_t PreferedCacheSize = 16 << 20;  // in bytes, as the next one
  int64_t CachedSize() const { return cachedSize; }
  int CachedBundleCount() const { return int(cachedBundles.size()); }

  Bundle operator[](const std::string& name) const;
  Bundle operator[](const VlkBundleInfo& info) const;
  // Where the asset came from that somebody holds, or held last. An update may have moved it to another bundle meanwhile, yet
  // until nobody holds it any more everybody gets, and gives back, the same one.
  Bundle HomeOf(const std::string& assetName) const;
  // False where it is there.
  bool CacheAssetBundle(Bundle bundle);
  // Closes it, and those that only it needed.
  void RemoveAssetBundle(Bundle bundle);
  // Has it hold what it needs: all open ones of those names, as its assets may find what they use in any of them.
  void Link(VlkBundleResource& bundle, const std::vector<std::string>& needs);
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

  std::unordered_multimap<std::string, Bundle> cachedBundles;  // by name
  std::unordered_map<std::string, VlkBundleResource*> homes;   // by asset
  int64_t cachedSize = 0;
};

}  // namespace Velkin::Resources::Standard
