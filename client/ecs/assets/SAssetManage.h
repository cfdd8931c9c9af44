/*
 * Hands out assets for entities' requests and keeps them findable both by request and by numeric
 * id. The Create functions share one signature, that of CreateAsset, and all end in Make, which
 * takes an object from the pool and initialises it. They differ only in the class of asset that
 * they build, so one of them can stand in the creator table for each asset type.
 */
#pragma once
#include "ecs/assets/EntityGameObject.h"
#include "host/base/Action.h"
#include "host/entities/System.h"

namespace ECS {

// Serves the entities' asset requests, and takes back what destroyed entities held. An asset that nobody holds stays,
// unless its request said AutoDestroyAsset.
class SAssetManage : public System {
 public:
  using CreateAsset = Func<EntityAsset*, uint32_t, const AssetRequest&>;

  static SAssetManage* Inst();

  // Destroys all assets three frames from now, whoever holds them.
  void Release();
  EntityAsset* GetAssetById(uint32_t id, bool logError) const;
  // Acquires nothing. None, and a line in the log, for a type that there isn't.
  EntityAsset* GetOrCreateAsset(const AssetRequest& request);
  int AssetCount() const { return int(mAssetsById.size()); }

  template <class TAsset, class TInstance>
  EntityAsset* CreateGameObjectAsset(uint32_t id, const AssetRequest& request) {
    // Holds for EntityGameObject itself too, since a class counts as its own base here; the form
    // below relies on that.
    static_assert(std::is_base_of_v<EntityGameObject<TInstance>, TAsset>);
    return Make<TAsset>(id, request);
  }
  // Called with one explicit type, the two-type form drops out because TInstance can't be deduced
  // from the arguments.
  template <class TInstance>
  EntityAsset* CreateGameObjectAsset(uint32_t id, const AssetRequest& request) {
    return CreateGameObjectAsset<EntityGameObject<TInstance>, TInstance>(id, request);
  }
  EntityAsset* CreateGameObjectAsset(uint32_t id, const AssetRequest& request) {
    return CreateGameObjectAsset<GameObjectInstance>(id, request);
  }
  EntityAsset* CreateEffectAsset(uint32_t id, const AssetRequest& request) {
    return CreateGameObjectAsset<EffectInstance>(id, request);
  }
  EntityAsset* CreateRendererAsset(uint32_t id, const AssetRequest& request) { return Make<EntityRenderer>(id, request); }
  EntityAsset* CreateComponentAsset(uint32_t id, const AssetRequest& request) { return Make<EntityComponent>(id, request); }
  EntityAsset* CreateMaterialAsset(uint32_t id, const AssetRequest& request) { return Make<EntityMaterial>(id, request); }

 protected:
  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override;

 private:
  // Requests that compare equal must give the same hash, or the map would hold one asset twice.
  struct RequestHash {
    size_t operator()(const AssetRequest& request) const { return request.Hash(); }
  };

  template <class TAsset>
  EntityAsset* Make(uint32_t id, const AssetRequest& request) {
    TAsset* asset = ReferencePool::Acquire<TAsset>();
    // Ties the pooled object to its id and request, so nothing may use it before this.
    asset->Init(Entities(), id, request);
    return asset;
  }
  void HandleAssetRequests();
  void HandleReleaseAssets();
  void HandleDestroyAssets();
  void DestroyAsset(EntityAsset* asset);
  void DestroyAll();

  std::unordered_map<AssetRequest, EntityAsset*, RequestHash> mAssetsByRequest;
  std::unordered_map<uint32_t, EntityAsset*> mAssetsById;
  std::vector<EntityAsset*> mAutoDestroyAssets;
  uint32_t mNextAssetId = 1;
  Query mAssetRequestQuery, mDestroyedQuery;
  // Indexed by the type's number, so the array grows with the enum.
  std::array<CreateAsset, size_t(EAssetType::Num)> mAssetCreators;
  int mReleaseFrame = 0;
  std::vector<std::pair<Entity, AssetRequest>> requests_;
  std::vector<AssetReference> released_;
};

}  // namespace ECS
