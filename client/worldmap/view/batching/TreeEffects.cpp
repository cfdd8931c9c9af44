/*
 * Converts requests recorded on batching groups into separate effect entities, with one system per
 * kind of request. OnUpdate walks the active groups, flags each requested instance as overridden
 * and queues entities that carry the matching effect component and a mesh. Entity changes go
 * through a command buffer, so they don't happen during the walk.
 */
#include "worldmap/view/batching/TreeEffects.h"

#include "host/entities/World.h"
#include "worldmap/view/batching/NodeViewport.h"
#include "worldmap/view/batching/SBatchingGroupRender.h"

namespace Velkin::BigSceneFx {

using namespace host::entities;

namespace {

CRenderFalling EffectOf(const CBufferBatchingInstFalling& request, const CBufferBatchingInstBounds& instance) {
  return CRenderFalling::Create(request.StartFallingTime, instance.Matrix, instance.WorldBounds);
}
// With a radius of 3, Create stores 4.5 and, at a speed of 0.5, a total time of 9; blowing over
// the same area takes 3.
CRenderBurning EffectOf(const CBufferBatchingInstBurning& request, const CBufferBatchingInstBounds& instance) {
  return CRenderBurning::Create(request.StartTime, instance.Matrix, request.CenterPos, request.Radius);
}
CRenderBlowing EffectOf(const CBufferBatchingInstBlowing& request, const CBufferBatchingInstBounds& instance) {
  return CRenderBlowing::Create(request.StartTime, instance.Matrix, request.CenterPos, request.Radius);
}

}  // namespace

template <class Request>
void STreeEffectConversion<Request>::OnCreate() {
  _requests = WakeFor(QueryDesc().All<CBatchingGroup, Request>());
}

template <class Request>
void STreeEffectConversion<Request>::OnUpdate() {
  constexpr bool kFalls = std::is_same_v<Request, CBufferBatchingInstFalling>;
  const auto* renderer = GetWorld().template GetExistingSystem<SBatchingGroupRender>();
  // Leaving here keeps the requests on their groups, so a later update can still convert them.
  if (!renderer || !ShowsTreeEffects(Entities())) return;
  CommandWriter commands = GetWorld().template GetExistingSystem<EndSimulationCommands>()->CreateCommandBuffer().Writer();

  _requests.ForEach([&](Entity entity, const CBatchingGroup& group, Buffer<const Request> requests,
                        Buffer<const CBufferBatching> batches, Buffer<const CBufferBatchingInstBounds> instances,
                        Buffer<CBufferBatchingInstState> states) {
    if (!group.Active) return;
    for (const Request& request : requests) {
      int index = request.InstIndex;
      if (index < 0 || index >= instances.Length()) continue;
      // There may be fewer states than instances; the effect is created even so.
      if (index < states.Length()) states[index].SetOverride(true);
      // A tree falls with all parts of its finest level; fire and wind take its first mesh.
      for (int i = 0; i < batches.Length(); ++i) {
        const RenderMesh* mesh = renderer->GetBatchRenderMesh(batches[i].InternalBatchId);
        // With CanFall set on two of three batches that have meshes, a fall makes two entities and
        // a fire one.
        if (!mesh || !(kFalls ? batches[i].CanFall : i == 0)) continue;
        Entity effect = commands.CreateEntity();
        commands.AddComponentData(effect, EffectOf(request, instances[index]));
        commands.AddSharedComponentData(effect, SCDRenderMesh::Create(*mesh));
      }
    }
    // Taking off the whole buffer, skipped indices included, keeps its requests from being
    // converted again.
    commands.RemoveComponent<Request>(entity);
  });
}

// The member bodies live in this source file, so a new kind of request needs its own line here to
// link.
template class STreeEffectConversion<CBufferBatchingInstFalling>;
template class STreeEffectConversion<CBufferBatchingInstBurning>;
template class STreeEffectConversion<CBufferBatchingInstBlowing>;

REGISTER_SYSTEM(SFalling, .world = kNodeWorld, .after = {"SOverride", "SLodGroup"});
REGISTER_SYSTEM(SBurning, .world = kNodeWorld, .after = {"SFalling"});
REGISTER_SYSTEM(SBlowing, .world = kNodeWorld, .after = {"SBurning"});

}  // namespace Velkin::BigSceneFx
