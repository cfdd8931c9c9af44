#include "resources/bundles/IAssetProvider.h"

namespace Velkin::Resources::Standard {

VlkBundleInfo::VlkBundleInfo(IAssetProvider* provider, const VlkBundleMapItem& item, const std::string& folder)
    : Name(item.Name),
      FinalName(item.IsRaw ? folder + "/" + item.FinalName : item.FinalName),
      MD5(item.MD5),
      Size(item.Size),
      IsRaw(item.IsRaw),
      BundleType(item.BundleType),
      Files(item.Assets),
      DependsOn(item.Dependencies),
      Provider(provider) {}

}  // namespace Velkin::Resources::Standard
