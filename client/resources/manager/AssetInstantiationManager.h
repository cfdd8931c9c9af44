#pragma once
#include "resources/manager/LoadList.h"
#include "resources/manager/PendingAsset.h"
#include "resources/manager/VlkAsset.h"

namespace Velkin::Resources::Standard {

// An instance that somebody waits for. It has one reference on the asset, which passes to him.
struct InstantiateInfo {
  std::shared_ptr<VlkAsset> Asset;
  LoadPriority Priority = LoadPriority::Default;
  std::unique_ptr<AssetLoadTaskCompletionSource<>> Waiter;
};

// Makes new instances, a few in each frame.
class AssetInstantiationManager {
 public:
  int MaxInstantiateCount = 0;
  bool EnableAsyncInstantiate = false;
  int PendingAssets() const { return pendingAssets_.Count(); }

  // Takes over a reference. A spare instance is handed out at once.
  void TryInstantiate(std::shared_ptr<VlkAsset> asset, PendingAsset request);
  // A spare one or a new one, at once. Throws std::logic_error without a living asset.
  host::Object* TryInstantiateSync(const std::string& name, VlkAsset* asset);
  void Update(double deadline);
  void EndUpdate() { pendingAssets_.Join(); }
  void ClearOnLeaveScene();

 private:
  static void Deliver(InstantiateInfo& entry, host::Object* instance);

  LoadList<InstantiateInfo> pendingAssets_;
};

}  // namespace Velkin::Resources::Standard
