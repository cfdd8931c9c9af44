#pragma once
#include "resources/bundles/BaseAssetProvider.h"

namespace Velkin::Resources::Standard {

// The packaged content, where it came in asset packs of the store.
class GoogleAssetProvider : public BaseAssetProvider, public std::enable_shared_from_this<GoogleAssetProvider> {
 public:
  // The bundle map lies among the packaged files.
  GoogleAssetProvider(std::string bundlemapFileName, int32_t priority);
  STTask<std::shared_ptr<IAssetProvider>> Initialize();

 protected:
  Info Register(const VlkBundleMapItem& item) override;
  std::shared_ptr<EngineAssetBundle> MakeBundle(Info info) const override;

 private:
  std::string bundlemapFileName_;
};

}  // namespace Velkin::Resources::Standard
