#pragma once
// What all systems of timed moves share.
#include "ecs/helper/EntityHelper.h"
#include "ecs/world/Systems.h"

namespace ECS {

template <class Move>
bool IsOver(const Move& move) {
  return move.ElapsedTime > move.Duration;
}

// A new move may be added between this step and the playback, and must stay.
template <class Move, class... Also>
void RemoveIfOver(EntityManager& entities, Entity entity) {
  const Move* move = entities.Find<Move>(entity);
  if (move && IsOver(*move)) {
    entities.RemoveComponent<Move>(entity);
    (entities.RemoveComponent<Also>(entity), ...);
  }
}

struct TimedStep {
  // Moves the time on, and gives the progress from 0 to 1. The step that passes the duration ends the move.
  template <class... Also, class Move>
  float Advance(Move& move, Entity entity, SortKey key) const {
    move.ElapsedTime += delta;
    if (!IsOver(move)) return Math::Saturate(move.ElapsedTime * move.InvDuration);
    commands.Writer(key).Call(entity, RemoveIfOver<Move, Also...>);
    return 1;
  }

  // A target that is gone leaves the end point where it last was, as does one that was made in this frame.
  template <class Move>
  void Aim(Move& move) const {
    const LocalToWorld* matrix = move.Target ? entities.Find<LocalToWorld>(move.Target) : nullptr;
    if (matrix && matrix->Value[3].w != 0)
      move.DstPos = EntityHelper::GetTargetBonePosition(move.Target, entities, move.DstBoneName, move.BoneIndex);
  }

  const EntityManager& entities;
  CommandBuffer& commands = NextFrameCommands();
  float delta = WorldDeltaTime();
};

inline float Remap(const Blob<BlobCurve>& curve, float t) { return curve ? curve->Evaluate(t) : t; }

}  // namespace ECS
