#pragma once
// The one way in which a hit lands on units: a push and a flash, never damage. It only records, so it is for jobs.
// A unit that reacts already, sprints or dashes isn't pushed, and one that glows keeps its glow.
#include "battle/skills/BlobSkill.h"

namespace ECS::Zarn {

class HitEffectHelper {
 public:
  // All units of the army within the radius, whatever their height.
  static void DoHitEffect(CommandBuffer& writer, int sortKey, const BlobSelectTarget& selectTarget, const BlobHitEffect& hitEffect,
                          Entity army, const EntityManager& entities, const Vec3& hitPos, const Quat& srcRot);
  static void ApplyHitEffect(CommandBuffer& writer, int sortKey, Entity target, const BlobHitEffect& hitEffect,
                             const EntityManager& entities, const Vec3& srcPos, const Quat& srcRot, const Vec3& targetPos);
  // With a radius, those around `hitPos` of the army that `struck` is or belongs to; else `struck` alone, if it is a unit.
  static void DoAreaOrTargetHit(CommandBuffer& writer, int sortKey, const BlobSelectTarget& selectTarget,
                                const BlobHitEffect& hitEffect, Entity struck, const EntityManager& entities, const Vec3& hitPos,
                                const Quat& srcRot);

  // A direction of no length is the source's forward.
  static void ApplyMotion(CommandBuffer& writer, int sortKey, Entity unit, const BlobHittedMotion& motion, const Vec3& dir,
                          float sqrLength, const Quat& srcRot, const EntityManager& entities);
  static void ApplyMatEffect(CommandBuffer& writer, int sortKey, Entity unit, const BlobMatEffect& matEffect,
                             const EntityManager& entities);
};

}  // namespace ECS::Zarn
