/*
 * Loads assets out of open bundles, with requests for the same name and bundle sharing one entry.
 * Update begins the loads and polls them, and passes what is over to the manager, also where no
 * request came about. The entry holds its bundle, which thus stays held during the load.
 */
#include "resources/manager/AssetLoader.h"

#include "host/assets/AssetBundle.h"
#include "resources/ResLogger.h"
#include "resources/manager/StandardResourceManager.h"

namespace Velkin::Resources::Standard {

void AssetLoader::AddAssetLoad(const std::shared_ptr<VlkBundleResource>& bundle, PendingAsset asset) {
  AssetLoadInfo*& entry = byName_[asset.Name];
  const Type& type = VlkAsset::LoadedAs(asset.Waiter->type);
  // The same name from another bundle gets a new entry, which takes over the name; the older one
  // stays in the list and ends by itself.
  if (entry && entry->Bundle.Bundle() == bundle) {
    pendingLoad_.Raise(*entry, asset.Priority);
    if (!entry->AssetType->Is(type) && !type.Is(*entry->AssetType))
      ResLogger::Error("BundleLoadInfo.AddPendingFile {0} != {1}, fileName={2}", type.Name(), entry->AssetType->Name(), asset.Name);
    // The type can change only until the load begins. A request whose type doesn't fit is logged
    // but still joins.
    if (!entry->IsLoading && !entry->AssetType->Is(type)) entry->AssetType = &type;
  } else {
    entry = &pendingLoad_.Add(std::make_unique<AssetLoadInfo>(
        AssetLoadInfo{.Bundle = BundleHold(bundle), .AssetName = asset.Name, .AssetType = &type, .Priority = asset.Priority}));
  }
  entry->Waiters.push_back(std::move(asset));
}

void AssetLoader::Update(double deadline) {
  auto look = [](AssetLoadInfo& entry) -> LoadStep {
    if (entry.IsLoading) {
      bool done = !entry.Request || entry.Request->IsDone();
      return {.counts = !done, .done = done};
    }
    // Set before the attempt, so that a load that fails to begin is not tried again but is over in
    // the next pass.
    entry.IsLoading = true;
    ResLogger::Guard([&] {
      if (entry.Bundle)
        entry.Request = entry.Bundle->AssetBundle->LoadAsset(entry.AssetName, *entry.AssetType, int(entry.Priority));
    });
    return {.counts = true};
  };
  pendingLoad_.Pass(MaxLoadingCount, deadline, look, [this](std::unique_ptr<AssetLoadInfo> entry) {
    // The name may belong to a newer entry by now, which must stay findable.
    if (auto found = byName_.find(entry->AssetName); found != byName_.end() && found->second == entry.get()) byName_.erase(found);
    manager_.OnAssetLoaded(*entry);
  });
}

float AssetLoader::GetProgress(const std::string& assetName) const {
  auto found = byName_.find(assetName);
  return found != byName_.end() && found->second->Request ? found->second->Request->Progress() : 0;
}

void AssetLoader::ClearOnLeaveScene() {
  byName_.clear();
  for (auto& entry : pendingLoad_.TakeAll())
    for (PendingAsset& asset : entry->Waiters) asset.Waiter->Answer(nullptr);
}

}  // namespace Velkin::Resources::Standard
