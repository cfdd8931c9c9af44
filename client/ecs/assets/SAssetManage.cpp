/*
 * Serves the asset requests that entities hold in buffers, shares one asset among equal requests
 * and destroys those no longer used. Each update handles requests first, then releases, then
 * overdue assets, so one that is asked for again just in time is kept. Assets are filed both by id
 * and by request, and the two maps must change together. A second system, run after the first,
 * finishes conversions that had to wait for a load.
 */
#include "ecs/assets/SAssetManage.h"

#include "ecs/assets/EntityDataCache.h"
#include "ecs/world/WorldSystem.h"
#include "engine/core/D.h"
#include "engine/core/Profiling.h"
#include "host/base/Clock.h"

namespace ECS {

using VlkGame::D;
using VlkGame::Profiling;

REGISTER_SYSTEM(SAssetManage, .group = "EndInitSystemGroup");

static SAssetManage* inst = nullptr;

SAssetManage* SAssetManage::Inst() { return inst; }

void SAssetManage::OnCreate() {
  inst = this;
  mAssetRequestQuery = GetEntityQuery(QueryDesc().All<AssetRequest>());
  // An entity with references but neither Translation nor LocalToWorld counts as destroyed. A
  // living holder must keep at least one of the two, or its assets are released.
  mDestroyedQuery = GetEntityQuery(QueryDesc().All<AssetReference>().None<Translation, LocalToWorld>());
  auto serve = [this](EAssetType type, EntityAsset* (SAssetManage::*create)(uint32_t, const AssetRequest&)) {
    mAssetCreators[size_t(type)] = {this, create};
  };
  serve(EAssetType::Renderer, &SAssetManage::CreateRendererAsset);
  serve(EAssetType::NormalComponent, &SAssetManage::CreateComponentAsset);
  serve(EAssetType::GameObject, &SAssetManage::CreateGameObjectAsset);
  serve(EAssetType::Effect, &SAssetManage::CreateEffectAsset);
  serve(EAssetType::Material, &SAssetManage::CreateMaterialAsset);
  serve(EAssetType::Mesh, &SAssetManage::CreateRendererAsset);
}

void SAssetManage::OnDestroy() {
  DestroyAll();
  inst = nullptr;
}

void SAssetManage::OnUpdate() {
  HandleAssetRequests();
  HandleReleaseAssets();
  HandleDestroyAssets();
  // Release only notes the frame: asked for in frame 100, the assets go in the first update from
  // frame 103 on. 0 means nothing was asked.
  if (mReleaseFrame != 0 && host::Clock::FrameCount() > mReleaseFrame + 2) DestroyAll();
}

void SAssetManage::Release() { mReleaseFrame = host::Clock::FrameCount(); }

EntityAsset* SAssetManage::GetAssetById(uint32_t id, bool logError) const {
  if (auto found = mAssetsById.find(id); found != mAssetsById.end()) return found->second;
  if (logError) D::Error("Asset {0} not exist", id);
  return nullptr;
}

EntityAsset* SAssetManage::GetOrCreateAsset(const AssetRequest& request) {
  if (size_t(request.AssetType) >= mAssetCreators.size())
    return D::Error("Unsupport AssetRequestType: {0}", request.AssetType), nullptr;
  if (auto found = mAssetsByRequest.find(request); found != mAssetsByRequest.end()) {
    // An unused asset may be queued for destruction. If it stayed queued, its next release could
    // queue it twice, and the second entry would outlive the asset.
    if (found->second->RefCount() == 0) std::erase(mAutoDestroyAssets, found->second);
    return found->second;
  }
  Profiling::SampleMarker("SAssetManage.CreateAsset");
  uint32_t id = mNextAssetId++;
  EntityAsset* asset = mAssetCreators[size_t(request.AssetType)](id, request);
  mAssetsById[id] = asset;
  mAssetsByRequest[request] = asset;
  return asset;
}

void SAssetManage::HandleAssetRequests() {
  // Requests are copied out before any is served, because Acquire may convert at once and change
  // entities while the chunks are being walked.
  requests_.clear();
  mAssetRequestQuery.ForEachChunk([&](Chunk& chunk, int) {
    if (!chunk.DidChange<AssetRequest>(LastSystemVersion())) return;
    auto buffers = chunk.WriteBuffers<AssetRequest>();
    for (int i = 0; i < chunk.Count(); ++i) {
      if (buffers[i].IsEmpty()) continue;
      for (const AssetRequest& request : buffers[i]) requests_.emplace_back(chunk.Entities()[i], request);
      buffers[i].Clear();
    }
  });
  // What the conversions ask for in turn must count as new in the next update.
  Entities().NextSystemVersion();
  for (const auto& [entity, request] : requests_) {
    // Serving an earlier request may have destroyed this entity.
    if (!Entities().IsAlive(entity)) continue;
    if (EntityAsset* asset = GetOrCreateAsset(request)) asset->Acquire(entity);
  }
}

void SAssetManage::HandleReleaseAssets() {
  if (mDestroyedQuery.IsEmpty()) return;
  Profiling::SampleMarker("SAssetManage.ReleaseAsset");
  released_.clear();
  mDestroyedQuery.ForEach([&](Buffer<const AssetReference> held) { released_.insert(released_.end(), held.begin(), held.end()); });
  // Comes after the copying, as it takes the buffers away. The entities then no longer match the
  // query, so each reference is released once.
  Entities().RemoveComponent<AssetReference>(mDestroyedQuery);
  for (const AssetReference& reference : released_) {
    // Not logged: DestroyAll may have removed the asset while entities still referred to it. Ids
    // don't start over there, so an old reference can't hit a newer asset.
    EntityAsset* asset = GetAssetById(reference.AssetId, false);
    if (!asset || !asset->Release(reference.InstanceId, GetWorld().ElapsedTime())) continue;
    if (asset->RefCount() == 0 && asset->AutoDestroy()) mAutoDestroyAssets.push_back(asset);
  }
}

void SAssetManage::HandleDestroyAssets() {
  // Leaves the list either because it is in use again or because it was destroyed. Freed at 100
  // seconds, an asset goes in the first update after 130.
  std::erase_if(mAutoDestroyAssets, [&](EntityAsset* asset) {
    if (asset->RefCount() > 0) return true;
    bool due = GetWorld().ElapsedTime() - asset->FreeTime() > EntityAsset::DestroyDelay;
    if (due) DestroyAsset(asset);
    return due;
  });
}

void SAssetManage::DestroyAsset(EntityAsset* asset) {
  // Both maps are cleared while the asset still knows its request and id; giving it back comes
  // last.
  mAssetsByRequest.erase(asset->Request());
  mAssetsById.erase(asset->Id());
  ReferencePool::Release(asset);
}

void SAssetManage::DestroyAll() {
  // Emptied first, since its pointers would otherwise outlive the assets.
  mAutoDestroyAssets.clear();
  while (!mAssetsById.empty()) DestroyAsset(mAssetsById.begin()->second);
  EntityDataCache::ClearCache();  // clips of the same names may be others after an update
  mReleaseFrame = 0;
}

// Finishes the entities whose assets were still loading.
class SAssetConversion : public System {
  void OnCreate() override { query_ = WakeFor(QueryDesc().All<LoadingAsset>()); }

  void OnUpdate() override {
    Profiling::SampleMarker("SAssetConversion.ConvertAsset");
    waiting_.clear();
    // Copied out because Convert may add or remove components, which mustn't happen during the
    // walk.
    query_.ForEach([&](Entity entity, Buffer<const LoadingAsset> assets) {
      for (const LoadingAsset& asset : assets) waiting_.emplace_back(entity, asset);
    });
    for (const auto& [entity, loading] : waiting_) {
      EntityAsset* asset = SAssetManage::Inst()->GetAssetById(loading.AssetId, true);
      // Still loading: the entry stays for the next update. A missing asset goes on instead, so
      // that its entry is removed and doesn't wait forever.
      if (asset && asset->State() != EntityAsset::EState::Ready) continue;
      if (asset && Entities().IsAlive(entity)) asset->Convert(entity, loading.InstanceId);
      // Asked again, as the conversion itself may have destroyed the entity.
      if (!Entities().IsAlive(entity)) continue;
      // Fetched only now, and searched by value, since the conversion may have moved or changed
      // the buffer.
      Buffer<LoadingAsset> assets = Entities().GetBuffer<LoadingAsset>(entity);
      assets.RemoveAt(int(std::ranges::find(assets, loading) - assets.begin()));
      // Without the component the entity no longer matches the query.
      if (assets.IsEmpty()) Entities().RemoveComponent<LoadingAsset>(entity);
    }
  }

  Query query_;
  std::vector<std::pair<Entity, LoadingAsset>> waiting_;
};
REGISTER_SYSTEM(SAssetConversion, .group = "EndInitSystemGroup", .after = {"SAssetManage"});

}  // namespace ECS
