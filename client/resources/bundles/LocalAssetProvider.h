#pragma once
#include "resources/bundles/BaseAssetProvider.h"

namespace Velkin::Resources::Standard {

// A folder whose files are all there: the packaged content.
class LocalAssetProvider : public BaseAssetProvider {
 public:
  LocalAssetProvider(std::string folder, std::string bundlemapFileName, int32_t priority)
      : BaseAssetProvider(std::move(folder), priority), bundlemapFileName_(std::move(bundlemapFileName)) {}

  STTask<std::shared_ptr<IAssetProvider>> Initialize() override { return ReadBundleMap(Folder() + "/" + bundlemapFileName_); }

 private:
  std::string bundlemapFileName_;
};

}  // namespace Velkin::Resources::Standard
