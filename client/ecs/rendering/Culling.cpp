// What is drawn, and how finely.
#include "ecs/assets/SAssetManage.h"
#include "ecs/helper/EntityHelper.h"
#include "ecs/motion/Attachments.h"
#include "ecs/rendering/CMeshRenderer.h"
#include "ecs/rendering/SceneHelper.h"
#include "ecs/world/EntitySettings.h"
#include "host/draw/Camera.h"
#include "host/entities/Gathered.h"
#include "host/objects/Transform.h"
#include "render/effects/EffectInfo.h"

namespace ECS {
namespace {

// What somebody wears may have loaded before him.
bool IsWearerLoading(const CAttachment& attachment, const EntityManager& entities) {
  // Only an attachment that follows its target's place has to wait for the target.
  if (!attachment.SynLocalWorld) return false;
  // Just the loads that bring a renderer count. An id for which no asset is found doesn't hold the
  // attachment back.
  return std::ranges::any_of(entities.FindBuffer<LoadingAsset>(attachment.Target), [](const LoadingAsset& loading) {
    const EntityAsset* asset = SAssetManage::Inst()->GetAssetById(loading.AssetId, false);
    return asset && asset->Request().AssetType == EAssetType::Renderer;
  });
}

}  // namespace

// Decides Visible anew in each update that has a camera. The systems that skip culled entities are
// registered after this one, so that they read this frame's answer.
class SRendererCulling : public System {
  void OnCreate() override { mQuery = WakeFor(QueryDesc().All<CCullingState, LocalToWorld, CBounds>()); }

  void OnUpdate() override {
    const host::Camera* camera = SceneHelper::RenderCamera();
    if (!camera) return;
    mQuery.ParallelForEach(
        [&entities = Entities(), planes = Math::CalcFrustumPlanes(*camera), eye = camera->transform()->Position()](
            CCullingState& state, const LocalToWorld& matrix, const CBounds& bounds, const CVisible* visible,
            const CParentEntity* parent, const CAttachment* attachment, const CViewDistance* reach) {
          Vec3 center;
          // InFrustum also fills in the center, so the distance test has to stay behind it.
          // Distances are compared as squares: a reach of 30 is held as 900. An entity that lacks
          // one of the optional components passes that component's test.
          state.Visible = (!visible || visible->Value) && EntityHelper::InFrustum(planes, bounds, matrix, center) &&
                          (!reach || Math::SqrLength(center - eye) < reach->SqrDistance) &&
                          (!parent || EntityHelper::IsEntityVisible(parent->Value, entities)) &&
                          !(attachment && IsWearerLoading(*attachment, entities));
        },
        4 * Query::kParallelFrom);
  }

  Query mQuery;
};
REGISTER_SYSTEM(SRendererCulling, .group = "PresentationSystemGroup");

namespace {

// The levels are chosen in parallel, but the walk only notes who changed. Apply is called from
// Drain, after the walk, so it may set shared values or touch objects without other entities being
// visited meanwhile.
class LodSystem : public System {
 protected:
  // For the entities whose level has changed.
  virtual void Apply(Entity entity, int32_t level) = 0;

  // Meshes are where their matrix says, and keep their level while they are culled; effects go by their translation.
  void Choose(bool meshes) {
    const host::Camera* camera = SceneHelper::RenderCamera();
    if (!camera) return;
    mQuery.ParallelForEach(
        [&, eye = camera->transform()->Position(), bias = EntitySettings::LodBias](
            Entity entity, SortKey key, CLodGroup& group, const CCullingState* culling, const LocalToWorld* matrix,
            const Translation* at) {
          // The query for effects doesn't ask for a culling state or a matrix, so those pointers
          // may be null when meshes is false; the flag must be tested first.
          if (meshes && !culling->Visible) return;
          int32_t level = group.CalcLod(eye, meshes ? matrix->Position() : at->Value, bias);
          // The new level is stored here, before Apply is called for it. An entity that stays at
          // its level is not noted, which spares it the costly part.
          if (std::exchange(group.CurrentLod, level) != level) changed_.Add(key, {entity, level});
        },
        8 * Query::kParallelFrom);
    changed_.Drain([&](const std::pair<Entity, int32_t>& change) { Apply(change.first, change.second); });
  }

  Query mQuery;

 private:
  host::entities::Gathered<std::pair<Entity, int32_t>> changed_;
};

}  // namespace

class SUpdateLod : public LodSystem {
  void OnCreate() override { mQuery = WakeFor(QueryDesc().All<CMeshRenderer, CCullingState, LocalToWorld, CLodGroup>()); }
  void OnUpdate() override { Choose(true); }

  void Apply(Entity entity, int32_t level) override {
    // The level must be set before the two updates, which read it. Equality of renderers looks at
    // the current mesh and materials, not at Lod: without the updates the changed copy would still
    // equal the old value.
    CMeshRenderer renderer = Entities().GetSharedComponentData<CMeshRenderer>(entity);
    renderer.Lod = level;
    renderer.UpdateMesh();
    renderer.UpdateMaterials();
    Entities().SetSharedComponentData(entity, renderer);
  }
};
REGISTER_SYSTEM(SUpdateLod, .group = "PresentationSystemGroup", .after = {"SRendererCulling"});

// Effects are chosen for even while out of view, and the level goes to the effect's own object
// rather than to a shared renderer.
class SUpdateEffectLod : public LodSystem {
  void OnCreate() override { mQuery = WakeFor(QueryDesc().All<EffectInfo, CEffect, Translation, CLodGroup>()); }
  void OnUpdate() override { Choose(false); }

  void Apply(Entity entity, int32_t level) override {
    // An entity may come without the object; its group has noted the level all the same.
    if (EffectInfo* info = Entities().GetComponentObject<EffectInfo>(entity)) info->SetLod(level);
  }
};
REGISTER_SYSTEM(SUpdateEffectLod, .group = "PresentationSystemGroup");

}  // namespace ECS
