/*
 * Hands out instances of loaded assets, spare ones at once and new ones in turn. A request without
 * a spare waits in the list until Update makes its instance, and both ways end in Deliver, which
 * settles who has the reference on the asset.
 */
#include "resources/manager/AssetInstantiationManager.h"

#include <stdexcept>

#include "resources/ResLogger.h"

namespace Velkin::Resources::Standard {

void AssetInstantiationManager::TryInstantiate(std::shared_ptr<VlkAsset> asset, PendingAsset request) {
  InstantiateInfo entry{std::move(asset), request.Priority, std::move(request.Waiter)};
  if (host::Object* spare = entry.Asset->InstantiateFromPool()) Deliver(entry, spare);
  else pendingAssets_.Add(std::make_unique<InstantiateInfo>(std::move(entry)));
}

host::Object* AssetInstantiationManager::TryInstantiateSync(const std::string& name, VlkAsset* asset) {
  if (!asset || !asset->AssetValid()) throw std::logic_error("VlkAsset " + name + " is null or asset not valid");
  host::Object* spare = asset->InstantiateFromPool();
  return spare ? spare : asset->InstantiateSync();
}

// Only a waiter that takes a real instance keeps the reference. Otherwise the instance, if there
// is one, goes back to the asset first, and then the reference is given up.
void AssetInstantiationManager::Deliver(InstantiateInfo& entry, host::Object* instance) {
  const bool taken = entry.Waiter->Answer(instance);
  if (taken && instance) return;
  if (instance) entry.Asset->ReleaseAssetInstance(instance, true);
  entry.Asset->ReleaseReference();
}

void AssetInstantiationManager::Update(double deadline) {
  // Each entry is over in one step and takes a place. With a limit of 4, a pass serves 4 entries,
  // but up to 32 while they are MostPrior or above.
  pendingAssets_.Pass(
      MaxInstantiateCount, deadline, [](InstantiateInfo&) { return LoadStep{.counts = true, .done = true}; },
      [](std::unique_ptr<InstantiateInfo> entry) {
        // A spare may have come back while the request waited.
        host::Object* instance = entry->Asset->InstantiateFromPool();
        if (!instance) ResLogger::Guard([&] { instance = entry->Asset->InstantiateSync(); });
        Deliver(*entry, instance);
      });
}

void AssetInstantiationManager::ClearOnLeaveScene() {
  for (auto& entry : pendingAssets_.TakeAll()) Deliver(*entry, nullptr);
}

}  // namespace Velkin::Resources::Standard
