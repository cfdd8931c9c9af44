#pragma once
#include <memory>
#include <string>
#include <vector>

#include "host/base/Ref.h"
#include "resources/bundles/BundleMap.h"

namespace Velkin::Resources::Standard {

class IAssetProvider;

// What a provider knows of one bundle or raw file. The provider and everybody who uses the bundle share it.
class VlkBundleInfo {
 public:
  explicit VlkBundleInfo(IAssetProvider* provider);
  // For a raw file, FinalName is its whole path.
  VlkBundleInfo(IAssetProvider* provider, const VlkBundleMapItem& item, const std::string& folder);

  std::string Name, FinalName, MD5;
  int32_t Size = 0;
  bool IsRaw = false;
  EBundleType BundleType = EBundleType::None;
  std::vector<std::string> Files, DependsOn;   // its assets, and the bundles that it needs
  void AddFile(const std::string& assetName);  // once
  bool IsOptional() const;                     // as its provider
  bool IsSameFile(const VlkBundleInfo& other) const { return FinalName == other.FinalName && MD5 == other.MD5; }

  bool BundlePersistent = false;  // stays open once it is
  bool IsFileComplete = true;     // false while it must be downloaded
  const host::Ref<IAssetProvider> Provider;
};

}  // namespace Velkin::Resources::Standard
