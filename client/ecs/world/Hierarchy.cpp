/*
 * Keeps entity trees consistent and ends entities that are due. SChildLifeCycle repairs links
 * after a destruction, relying on link components that stay behind on a destroyed entity.
 * SLocalToParent carries root matrices down the same links. SAutoDestroy and SDestroyEffect only
 * record destruction for the next frame, and SChildLifeCycle then takes care of the trees they
 * leave.
 */
#include "ecs/helper/EntityHelper.h"
#include "ecs/particles/ParticleComponents.h"
#include "ecs/world/Systems.h"

namespace ECS {

// A destroyed entity is known by what it has lost. Its children go in this update, theirs in the next.
class SChildLifeCycle : public System {
  void OnCreate() override {
    deadParents_ = WakeFor(QueryDesc().All<ChildEntity>().None<Translation, LocalToWorld>());
    deadChildren_ = WakeFor(QueryDesc().All<CParentEntity>().None<LocalToWorld>());
  }

  void OnUpdate() override {
    EntityManager& entities = Entities();
    // The children are gathered first because removing components and destroying entities changes
    // the storage that the query is walking.
    orphans_.clear();
    deadParents_.ForEach([&](Buffer<const ChildEntity> children) {
      for (const ChildEntity& child : children) orphans_.push_back(child.Value);
    });
    entities.RemoveComponent<ChildEntity>(deadParents_);
    // The parent link must go before the destruction. It would otherwise outlast the child and
    // bring it back through deadChildren_ for another clean-up.
    entities.RemoveComponent<CParentEntity>(orphans_);
    entities.DestroyEntity(orphans_);

    deadChildren_.ForEach([&](Entity child, const CParentEntity& parent) {
      // This child ended on its own, so a surviving parent must forget it. A parent that has
      // already lost its list needs nothing.
      if (entities.HasComponent<ChildEntity>(parent.Value))
        EntityHelper::RemoveChildEntity(entities.GetBuffer<ChildEntity>(parent.Value), child);
    });
    entities.RemoveComponent<CParentEntity>(deadChildren_);
  }

  Query deadParents_, deadChildren_;
  std::vector<Entity> orphans_;
};
REGISTER_SYSTEM(SChildLifeCycle, .group = "InitSystemGroup");

// Descendants take their root's matrix as it is, without an offset of their own.
class SLocalToParent : public System {
  void OnCreate() override {
    roots_ = WakeFor(QueryDesc().All<LocalToWorld, ChildEntity, CTransfromHierarchyRoot>());
    followers_ = GetEntityQuery(QueryDesc().All<LocalToWorld, CParentEntity>().SoleWriterOf<LocalToWorld>());
  }

  void OnUpdate() override {
    roots_.ForEachChunk([&](Chunk& chunk, int) {
      // Changes are tracked by chunk, so one changed root counts as a change for every root stored
      // with it.
      bool changed = chunk.DidChange<LocalToWorld>(LastSystemVersion()) || chunk.DidChange<ChildEntity>(LastSystemVersion());
      const LocalToWorld* matrices = chunk.Read<LocalToWorld>();
      auto children = chunk.ReadBuffers<ChildEntity>();
      for (int i = 0; i < chunk.Count(); ++i)
        for (const ChildEntity& child : children[i]) Visit(child.Value, matrices[i], changed);
    });
  }

  // The walk goes on below unchanged entities, since a descendant's own matrix may have been
  // overwritten. The flag is passed by value: a change reaches everything beneath an entity but
  // not its siblings.
  void Visit(Entity entity, const LocalToWorld& above, bool changed) {
    static const LocalToWorld identity{Mat4(1)};
    const Chunk* chunk = Entities().GetChunk(entity);
    if (!chunk) return;
    // It was just linked, or the transform step has written over what it had from its root.
    changed |= chunk->DidChange<LocalToWorld>(LastSystemVersion());
    if (changed && followers_.Matches(entity)) Entities().SetComponentData(entity, above);
    // Read after the write above, so children receive the new matrix. An entity without one passes
    // on the identity.
    const LocalToWorld* own = Entities().Find<LocalToWorld>(entity);
    for (const ChildEntity& child : Entities().FindBuffer<ChildEntity>(entity)) Visit(child.Value, own ? *own : identity, changed);
  }

  Query roots_, followers_;
};
REGISTER_SYSTEM(SLocalToParent, .group = "TransformSystemGroup", .after = {"LocalToWorldSystem"});

class SAutoDestroy : public System {
  void OnCreate() override { query_ = WakeFor(QueryDesc().All<CDelayDestroy>()); }

  void OnUpdate() override {
    CommandBuffer& commands = NextFrameCommands();
    query_.ParallelForEach(
        [&commands, delta = WorldDeltaTime()](Entity entity, SortKey key, CDelayDestroy& delay) {
          // The comparison is strict: with a delay of 1 and steps of 0.5, the entity is marked on
          // the third update, at 1.5.
          if ((delay.ElapsedTime += delta) > delay.DelayTime) commands.Writer(key).DestroyEntity(entity);
        },
        32 * Query::kParallelFrom);
  }

  Query query_;
};
REGISTER_SYSTEM(SAutoDestroy, .group = "SimulateSystemGroup");

class SDestroyEffect : public System {
  void OnCreate() override { query_ = WakeFor(QueryDesc().All<CDestroyEffect>()); }

  void OnUpdate() override {
    CommandBuffer& commands = NextFrameCommands();
    query_.ParallelForEach([&](Entity entity, SortKey key) {
      if (!HasParticleSystem(entity)) commands.Writer(key).DestroyEntity(entity);
    });
  }

  // Searches the whole tree and stops at the first particle system. An entity with neither
  // particles nor children yields false, so it is marked on the first update that sees it.
  bool HasParticleSystem(Entity entity) const {
    return Entities().HasComponent<CParticleSystem>(entity) ||
           std::ranges::any_of(Entities().FindBuffer<ChildEntity>(entity),
                               [&](const ChildEntity& child) { return HasParticleSystem(child.Value); });
  }

  Query query_;
};
REGISTER_SYSTEM(SDestroyEffect, .group = "SimulateSystemGroup");

}  // namespace ECS
