/*
 * Copies one entry of a bundle map into the record that the provider and the users of a bundle
 * share.
 */
#include <algorithm>

#include "resources/bundles/IAssetProvider.h"

namespace Velkin::Resources::Standard {

VlkBundleInfo::VlkBundleInfo(IAssetProvider* provider) : Provider(provider) {}

// A raw file `a.bin` in folder `d` gets the FinalName `d/a.bin`; a bundle keeps the bare name.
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

bool VlkBundleInfo::IsOptional() const { return Provider && Provider->IsOptional(); }

// The search keeps Files free of duplicates and in the order of adding.
void VlkBundleInfo::AddFile(const std::string& assetName) {
  if (std::ranges::find(Files, assetName) == Files.end()) Files.push_back(assetName);
}

}  // namespace Velkin::Resources::Standard
