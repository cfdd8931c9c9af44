#pragma once
#include "resources/IResourceManager.h"

namespace Velkin::Resources::Standard {

// One request for an asset, or for an instance of it.
struct PendingAsset {
  std::string Name;
  LoadPriority Priority = LoadPriority::Default;
  bool Instance = false;
  std::unique_ptr<AssetLoadTaskCompletionSource<>> Waiter;
};

}  // namespace Velkin::Resources::Standard
