#pragma once
#include "resources/bundles/BaseAssetProvider.h"

namespace Velkin::Resources::Standard {

// A bundle that lies within the pack that lists its file.
class GoogleAssetBundle : public EngineAssetBundle {
 public:
  using EngineAssetBundle::EngineAssetBundle;

 protected:
  Place Find() const override;
};

// The packaged content, where it came in asset packs of the store.
class GoogleAssetProvider : public BaseAssetProvider {
 public:
  // The bundle map lies among the packaged files.
  GoogleAssetProvider(std::string bundlemapFileName, int32_t priority);
  STTask<std::shared_ptr<IAssetProvider>> Initialize() override;

  virtual float GetProgress(const std::string& bundleName) const;  // of opening it; 0 for unknown ones
  virtual void Dispose();                                          // closes all bundles, with what came from them
  virtual std::string AssetProviderName() const { return "GoogleAssetProvider"; }

 protected:
  Info Register(const VlkBundleMapItem& item) override;
  std::shared_ptr<EngineAssetBundle> MakeBundle(Info info) const override;

 private:
  std::string bundlemapFileName_;
};

}  // namespace Velkin::Resources::Standard
