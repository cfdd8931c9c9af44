/*
 * Picks a level of detail for visible nodes and passes changes on to their owners in two steps.
 * SLodGroup works out the level, from a node's own distance rules or from its LOD group, stores it
 * in CLodLevel and queues a CLodChanged entity if it is new. SLodProcess collects and destroys
 * those entities, then hands the node's level to its CLodObject.
 */
#include "worldmap/scene/nodes/SLodGroup.h"

#include <algorithm>

#include "host/base/Guarded.h"
#include "worldmap/scene/nodes/CViewport.h"
#include "worldmap/scene/nodes/Components.h"
#include "worldmap/scene/nodes/NodeWorldySystem.h"

namespace Velkin::BigSceneFx {

using host::entities::Buffer;
using host::entities::QueryDesc;
using host::entities::SortKey;

REGISTER_SYSTEM(SLodGroup, .world = kNodeWorld, .after = {"SViewportCulling"});
REGISTER_SYSTEM(SLodProcess, .world = kNodeWorld, .group = "InitializationSystemGroup", .after = {"SVisibleProcess"});

void SLodGroup::OnCreate() {
  _lodGroupQuery = WakeFor(QueryDesc().All<CLodGroup, CLodLevel, CVisible>());
  _viewLodAndDistQuery = WakeFor(QueryDesc().All<CBufferLodViewAndDist, CLodLevel, CVisible, CPos>());
  _eventArchettype = Entities().CreateArchetype<CLodChanged>();
}

void SLodGroup::OnUpdate() {
  const CViewport& view = Entities().GetSingleton<CViewport>();
  if (!view.Enable) return;
  auto& commands = NodeWorldySystem::Inst().CreateCommandBuffer();
  auto choose = [&](Entity node, SortKey key, CLodLevel& level, int32_t chosen) {
    // What a flight comes upon would stay a hole in the land until it ends.
    if (view.IsMoving && level.CurrentValue != -1) return;
    // The level is stored at once, but the event entity only recorded, as the query is still being
    // walked. An unchanged level makes no event.
    if (std::exchange(level.CurrentValue, chosen) == chosen) return;
    auto writer = commands.Writer(key);
    writer.SetComponentData(writer.CreateEntity(_eventArchettype), CLodChanged{node});
  };

  _viewLodAndDistQuery.ParallelForEach([&](Entity node, SortKey key, CLodLevel& level, const CPos& position,
                                           Buffer<const CBufferLodViewAndDist> rules) {
    Vec3 way = position.Value - view.ViewCenter;
    // The first fitting rule wins, so nearer ones must come first. With DistSqr 100 and then 400
    // for the same view level, a node 8 away takes the first, one 15 away the second, and one 25
    // away DefalutValue.
    auto rule = std::ranges::find_if(rules, [&](const CBufferLodViewAndDist& rule) {
      return rule.MinViewLod <= view.CurrentViewLod && view.CurrentViewLod <= rule.MaxViewLod && glm::dot(way, way) < rule.DistSqr;
    });
    choose(node, key, level, rule == rules.end() ? level.DefalutValue : rule->LodIndex);
  });
  _lodGroupQuery.ParallelForEach([&](Entity node, SortKey key, CLodLevel& level, const CLodGroup& group) {
    choose(node, key, level,
           group.CalculateLevel(ECS::LODGroupExtensions::CalculateDistanceSqr(group.WorldReferencePoint, view.LodParam)));
  });
}

void SLodProcess::OnCreate() { events_ = WakeFor(QueryDesc().All<CLodChanged>()); }

void SLodProcess::OnUpdate() {
  changed_.clear();
  events_.ForEach([&](const CLodChanged& event) { changed_.push_back(event.Target); });
  Entities().DestroyEntity(events_);
  // The event holds no level: it is read here, so the owner gets the one that is current now.
  for (Entity node : changed_)
    if (const CLodObject* owner = Entities().Find<CLodObject>(node); owner && owner->Object)
      host::Guarded([&] { owner->Object->UpdateLodLevel(Entities().Read<CLodLevel>(node).CurrentValue); });
}

}  // namespace Velkin::BigSceneFx
