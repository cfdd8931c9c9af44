#pragma once
#include "resources/bundles/BaseAssetProvider.h"

namespace Velkin::Resources::Standard {

// A folder whose files are all there: the packaged content.
class LocalAssetProvider : public BaseAssetProvider, public std::enable_shared_from_this<LocalAssetProvider> {
 public:
  LocalAssetProvider(std::string folder, std::string bundlemapFileName, int32_t priority)
      : BaseAssetProvider(std::move(folder), priority), bundlemapFileName_(std::move(bundlemapFileName)) {}

  // Reads the bundle map; fails, and the provider stays empty, where that can't be done.
  STTask<std::shared_ptr<IAssetProvider>> Initialize();

 private:
  std::string bundlemapFileName_;
};

}  // namespace Velkin::Resources::Standard
