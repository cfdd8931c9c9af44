/*
 * Finds the batched instances that the visible override areas reach, and hides them or asks for an
 * effect. OnUpdate collects the areas and a box round them all, then runs one job for each group
 * near that box, in parallel; the job applies the areas one after the other. States are written at
 * once, so a later area sees what an earlier one took, while the effect requests wait in the
 * command buffer.
 */
#include "worldmap/view/batching/SOverride.h"

#include "host/base/Clock.h"
#include "host/entities/World.h"
#include "worldmap/scene/nodes/NodeWorldySystem.h"
#include "worldmap/view/batching/BatchingComponents.h"
#include "worldmap/view/batching/NodeViewport.h"

namespace Velkin::BigSceneFx {

using namespace host::entities;

REGISTER_SYSTEM(SOverride, .world = kNodeWorld, .after = {"SViewportRefresh"}, .before = {"SFalling"}, .automatic = false);

bool SOverride::NeedRefresh = false;

// For one group.
struct SOverride::CalculateBatchingOverrideJob {
  Entity entity;
  const CBatchingGroup& group;
  Buffer<const CBufferBatchingInstBounds> instances;
  Buffer<CBufferBatchingInstState> states;
  CommandWriter commands;
  float now;
  // Of the instances, once an area reaches the group: side by side, as hundreds of areas may ask for them.
  struct Footprint {
    Vec3 centre;
    float radius;
  };
  std::vector<Footprint>& footprints;

  // The buffer is asked for each time: the conversion may take it away before these commands are played back.
  template <class Request>
  void EnsureBufferHasComponent(const Request& request) const {
    commands.AddComponent<Request>(entity);
    commands.AppendToBuffer(entity, request);
  }

  void Apply(const Area& area) const {
    const auto [position, settings] = area;
    uint32_t kind = uint32_t(group.ResType);
    // Shifting a 32-bit value by 32 or more is undefined, so such kinds are turned away first.
    // Kind 3 needs the filter's bit of value 8.
    if (kind >= 32 || !(settings.ResTypeFilter >> kind & 1)) return;
    Vec3 size = group.WorldBounds.Size();
    // 0.71 is just over half the square root of 2, so this circle encloses the box's ground plan:
    // sides of 10 and 6 need 5.83 and get 7.1.
    if (!Reaches(position, group.WorldBounds.center, settings.Radius + 0.71f * std::max(size.x, size.z))) return;

    bool fall = group.CanFalling && settings.EffectFlag & EOverrideEffect::Falling;
    bool burn = group.CanFire && settings.EffectFlag & EOverrideEffect::Fire;
    bool blow = group.CanFire && settings.EffectFlag & EOverrideEffect::Blow;
    // Goes on from what is there, so the first area that gets this far fills the list and later
    // ones find it complete.
    for (int k = int(footprints.size()), count = std::min(instances.Length(), states.Length()); k < count; ++k) {
      const host::Bounds& box = instances[k].WorldBounds;
      // Half the way from the middle to a corner: extents of 3 and 4 give 2.5, so an area that
      // just touches a corner doesn't count.
      footprints.push_back({box.center, 0.5f * glm::length(Vec2(box.extents.x, box.extents.z))});
    }
    for (int k = -1; const Footprint& footprint : footprints) {
      ++k;
      if (!Reaches(position, footprint.centre, settings.Radius + footprint.radius)) continue;
      CBufferBatchingInstState& state = states[k];
      if (state.IsOverride() || state.IsFallingOrGrassEffect()) continue;
      if (fall) EnsureBufferHasComponent(CBufferBatchingInstFalling{k, now});
      if (burn) EnsureBufferHasComponent(CBufferBatchingInstBurning{k, now, position, settings.Radius});
      if (blow) EnsureBufferHasComponent(CBufferBatchingInstBlowing{k, now, position, settings.Radius});
      state.SetFalling(fall);
      state.SetGrassEffect(burn || blow);
      // With none of the three effects, whether the area didn't ask or the group doesn't allow it,
      // the instance simply vanishes.
      state.SetOverride(!fall && !burn && !blow);
    }
  }

  // False for a place that is not a number.
  static bool Reaches(const Vec3& from, const Vec3& to, float reach) { return GroundDistanceSqr(from, to) <= reach * reach; }
};

void SOverride::OnCreate() {
  _overrideAreaQuery = GetEntityQuery(QueryDesc().All<CVisible, CPos, COverrideArea>().None<CForceInvisible>());
  _batchingGroupQuery = GetEntityQuery(QueryDesc().All<CBatchingGroup>());
}

void SOverride::OnUpdate() {
  double now = host::Clock::RealTime();
  if (now - LastUpdateTime < UpdateInterval || !ShowsTreeEffects(Entities())) return;
  // Noted just for a pass that runs, so time spent at other map levels counts towards the
  // interval.
  LastUpdateTime = host::Clock::Coarse(now);
  NeedRefresh = false;
  _areas.clear();
  _overrideAreaQuery.ForEach([&](const CPos& pos, const COverrideArea& area) { _areas.push_back({pos.Value, area}); });
  if (_areas.empty()) return;

  // The areas are those in view, the groups those of all the land that was ever seen.
  Vec3 low(INFINITY), high(-INFINITY);
  for (const auto& [position, settings] : _areas) {
    low = glm::min(low, position - std::fabs(settings.Radius));
    high = glm::max(high, position + std::fabs(settings.Radius));
  }

  CommandBuffer& commands = NodeWorldySystem::Inst().CreateCommandBuffer();
  _batchingGroupQuery.ParallelForEach([&](Entity entity, SortKey key, const CBatchingGroup& group,
                                          Buffer<const CBufferBatchingInstBounds> instances,
                                          Buffer<CBufferBatchingInstState> states) {
    const auto& [centre, extents] = group.WorldBounds;
    const Vec3 apart = glm::max(low - centre, centre - high);
    // A coarse test before the job. Apply's own reach adds 1.42 times the larger extent, so 1.5
    // drops no group that it would accept.
    if (!group.CanOverride || std::max(apart.x, apart.z) > 1.5f * std::max(extents.x, extents.z)) return;
    // Kept by each thread to reuse its memory from group to group, which is why it must be emptied
    // for each.
    thread_local std::vector<CalculateBatchingOverrideJob::Footprint> footprints;
    footprints.clear();
    CalculateBatchingOverrideJob job{entity, group, instances, states, commands.Writer(key), host::Clock::Coarse(now), footprints};
    for (const Area& area : _areas) job.Apply(area);
  });
}

}  // namespace Velkin::BigSceneFx
