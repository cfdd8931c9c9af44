/*
 * Reads the text of the packaged bundle map and registers its bundles; `self` keeps the provider
 * alive during the wait.
 */
#include "resources/bundles/LocalAssetProvider.h"

#include "resources/ReadFile.h"

namespace Velkin::Resources::Standard {

STTask<std::shared_ptr<IAssetProvider>> LocalAssetProvider::Initialize() {
  auto self = shared_from_this();
  BundleMap map;
  map.ReadFrom(co_await ReadText(Folder() + "/" + bundlemapFileName_));
  RegiestBundleMap(map.Bundles());
  co_return self;
}

}  // namespace Velkin::Resources::Standard
