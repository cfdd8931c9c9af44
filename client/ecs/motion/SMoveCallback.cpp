/*
 * Calls a function once when an entity's move is over. The function waits in a map under an id,
 * which the entity carries in its CMoveCompleteCallback; the query finds those that carry one but
 * have no move left. Each update ends by dropping the entries whose entity has lost that
 * component.
 */
#include "ecs/motion/SMoveCallback.h"

#include "ecs/motion/Moves.h"
#include "engine/core/D.h"

namespace ECS {

REGISTER_SYSTEM(SMoveCallback, .group = "EndInitSystemGroup");

static SMoveCallback* inst = nullptr;

SMoveCallback* SMoveCallback::Inst() { return inst; }

void SMoveCallback::OnCreate() {
  inst = this;
  mQuery = GetEntityQuery(QueryDesc().All<CMoveCompleteCallback>().None<CMoveTo, CPathMove>());
}

void SMoveCallback::OnDestroy() { inst = nullptr; }

void SMoveCallback::AddCallback(Entity entity, Action<Entity> callback) {
  // An empty callback doesn't cancel an earlier one.
  if (!callback || !Entities().IsAlive(entity)) return;
  if (const auto* earlier = Entities().Find<CMoveCompleteCallback>(entity)) mCallbacks.erase(earlier->CallbackId);
  uint32_t id = mNextCallbackId++;
  Entities().AddComponentData(entity, CMoveCompleteCallback::Create(id));
  mCallbacks[id] = {entity, std::move(callback)};
}

void SMoveCallback::OnUpdate() {
  if (!mQuery.IsEmpty()) {
    mQuery.ToEntityArray(arrived_);
    for (Entity entity : arrived_) {
      // An earlier callback may have destroyed it, or sent it on.
      if (!mQuery.Matches(entity)) continue;
      // Out of the map before the call, so the callback may call AddCallback itself. An entity
      // sent on without a new callback keeps its spent id, and finds nothing here next time.
      auto waiting = mCallbacks.extract(Entities().Read<CMoveCompleteCallback>(entity).CallbackId);
      try {
        if (waiting) waiting.mapped().callback(entity);
      } catch (...) {
        VlkGame::D::Error("[SMoveCallback.OnUpdate] {0}", host::ExceptionText());
      }
    }
    // An entity sent on has a move again, so it doesn't match and keeps its new callback.
    Entities().RemoveComponent<CMoveCompleteCallback>(mQuery);
  }
  std::erase_if(mCallbacks,
                [&](const auto& entry) { return !Entities().HasComponent<CMoveCompleteCallback>(entry.second.entity); });
}

}  // namespace ECS
