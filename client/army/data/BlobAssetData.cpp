/*
 * Loads a data asset by name, lets it build the blob that jobs read, and keeps both in statics,
 * one pair for each asset type. Init borrows the asset from the resources and Destroy gives it
 * back under the same name, while SetData puts another asset in its place. The blob is built by
 * CreatBlobAsset in both cases, so readers see a finished one or none.
 */
#include "army/data/BlobAssetData.h"

#include "army/data/ArmyFormationData.h"
#include "army/data/ArmyMatrixData.h"
#include "army/data/BattleData.h"
#include "engine/core/D.h"
#include "engine/core/VlkRoot.h"
#include "resources/TheResources.h"

using Velkin::Resources::TheResources;

namespace ECS::Zarn {

host::Object* LoadDataAsset(const std::string& resName, const host::Type& type) {
  try {
    // No resources, a null asset and an unknown name all end at the log line below.
    auto* resources = TheResources();
    if (host::Object* asset = resources ? resources->GetAssetSync(resName, type) : nullptr) return asset;
  } catch (const std::out_of_range&) {
    // No bundle has the name.
  }
  VlkGame::D::Error("The data asset {0} can't be loaded", resName);
  return nullptr;
}

void ReleaseDataAsset(const std::string& resName) {
  if (auto* resources = TheResources()) resources->ReleaseAsset(resName);
}

template <class TData, class TBlob>
host::Ref<TData> BlobAssetData<TData, TBlob>::Data;
template <class TData, class TBlob>
Blob<TBlob> BlobAssetData<TData, TBlob>::Ref;
template <class TData, class TBlob>
const TBlob BlobAssetData<TData, TBlob>::kEmpty{};
template <class TData, class TBlob>
std::string BlobAssetData<TData, TBlob>::sResName;
template <class TData, class TBlob>
bool BlobAssetData<TData, TBlob>::sInited = false;
template <class TData, class TBlob>
bool BlobAssetData<TData, TBlob>::sBorrowed = false;

template <class TData, class TBlob>
void BlobAssetData<TData, TBlob>::Init(const std::string& resName) {
  // The flag is set before loading, so a failed load is not tried or logged again until Destroy
  // resets it.
  if (std::exchange(sInited, true)) return;
  sResName = resName;
  Data = static_cast<TData*>(LoadDataAsset(resName, host::TypeOf<TData>()));
  sBorrowed = bool(Data);
  CreatBlobAsset();
}

template <class TData, class TBlob>
void BlobAssetData<TData, TBlob>::CreatBlobAsset() {
  // Without data the present Ref stays, which is why SetData drops it first.
  if (!Data) return;
  auto blob = std::make_shared<TBlob>();
  // Filled before it goes into Ref, so that no half-built blob can be read there.
  Data->BuildBlob(*blob);
  Ref = std::move(blob);
}

template <class TData, class TBlob>
void BlobAssetData<TData, TBlob>::Destroy() {
  if (!std::exchange(sInited, false)) return;
  Ref = nullptr;
  Data = nullptr;
  // Only what Init loaded is given back, and only after Data has let go of it.
  if (std::exchange(sBorrowed, false)) ReleaseDataAsset(sResName);
}

template <class TData, class TBlob>
void BlobAssetData<TData, TBlob>::SetData(TData* data) {
  Ref = nullptr;
  Data = data;
  CreatBlobAsset();
}

// The member bodies are in this source file, so each further pair of types needs its own line
// here.
template class BlobAssetData<BattleData, BlobBattleData>;
template class BlobAssetData<ArmyFormationData, BlobArmyFormation>;
template class BlobAssetData<ArmyMatrixData, BlobArmyMatrix>;

}  // namespace ECS::Zarn
