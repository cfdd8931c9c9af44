/*
 * Turns a hit into component additions that are recorded on the units it reaches.
 * DoAreaOrTargetHit chooses between an area and the struck unit alone, DoHitEffect walks through
 * the army's children, and both end in ApplyHitEffect, which hands the unit to ApplyMotion and
 * ApplyMatEffect. The checks read the entities as they stand now, while the additions wait in the
 * command buffer, so a hit doesn't see what another has recorded but not yet played back.
 */
#include "battle/combat/HitEffectHelper.h"

#include "army/components/CArmy.h"
#include "battle/combat/Reactions.h"
#include "ecs/world/Links.h"
#include "ecs/world/WorldSystem.h"

namespace ECS::Zarn {

void HitEffectHelper::DoHitEffect(CommandBuffer& writer, int sortKey, const BlobSelectTarget& selectTarget,
                                  const BlobHitEffect& hitEffect, Entity army, const EntityManager& entities, const Vec3& hitPos,
                                  const Quat& srcRot) {
  if (!selectTarget.Valid() || !hitEffect.Valid() || !entities.HasComponent<CArmy>(army)) return;
  for (const ChildEntity& child : entities.FindBuffer<ChildEntity>(army)) {
    if (!entities.HasComponent<CArmyUnit>(child.Value)) continue;
    // The hit point is lifted or lowered to the unit's own height, so only the level distance
    // counts: a hit at (0, 5, 0) and a unit at (3, 0, 4) are 5 apart, compared as 25 with the
    // squared radius. The push is measured from the same point and so stays level too.
    Vec3 at = entities.Read<Translation>(child.Value).Value, level(hitPos.x, at.y, hitPos.z);
    if (Math::SqrLength(at - level) <= selectTarget.Radius * selectTarget.Radius)
      ApplyHitEffect(writer, sortKey, child.Value, hitEffect, entities, level, srcRot, at);
  }
}

void HitEffectHelper::ApplyHitEffect(CommandBuffer& writer, int sortKey, Entity target, const BlobHitEffect& hitEffect,
                                     const EntityManager& entities, const Vec3& srcPos, const Quat& srcRot, const Vec3& targetPos) {
  Vec3 dir = targetPos - srcPos;
  ApplyMotion(writer, sortKey, target, hitEffect.Motion, dir, Math::SqrLength(dir), srcRot, entities);
  ApplyMatEffect(writer, sortKey, target, hitEffect.MatEffect, entities);
}

void HitEffectHelper::DoAreaOrTargetHit(CommandBuffer& writer, int sortKey, const BlobSelectTarget& selectTarget,
                                        const BlobHitEffect& hitEffect, Entity struck, const EntityManager& entities,
                                        const Vec3& hitPos, const Quat& srcRot) {
  // Null here means that `struck` is taken for the army itself; DoHitEffect drops it if it has no
  // CArmy.
  const CArmyUnit* unit = entities.Find<CArmyUnit>(struck);
  if (selectTarget.Valid())
    DoHitEffect(writer, sortKey, selectTarget, hitEffect, unit ? unit->Army : struck, entities, hitPos, srcRot);
  else if (unit)
    ApplyHitEffect(writer, sortKey, struck, hitEffect, entities, hitPos, srcRot, entities.Read<Translation>(struck).Value);
}

void HitEffectHelper::ApplyMotion(CommandBuffer& writer, int sortKey, Entity unit, const BlobHittedMotion& motion, const Vec3& dir,
                                  float sqrLength, const Quat& srcRot, const EntityManager& entities) {
  const CArmyUnit* struck = entities.Find<CArmyUnit>(unit);
  if (!motion.Valid() || !struck || !struck->EnableHittedMotion) return;
  // CHittedMotion stays on until the run back is over. A second push in that time would take its
  // start from wherever the unit was just then, and the unit would lose its way back to its place.
  if (entities.HasComponent<CHittedMotion>(unit) || MovesByItself(entities, unit)) return;
  // The push has length 1, so that Dist alone sets how far it goes: (3, 0, 4) with a squared
  // length of 25 becomes (0.6, 0, 0.8). Where unit and hit point coincide, dividing would give no
  // usable direction.
  Vec3 push = sqrLength > Math::Epsilon ? dir / std::sqrt(sqrLength) : srcRot * Math::Forward();
  CommandWriter out = writer.Writer(sortKey);
  if (motion.MotionType == EHittedMotion::HitBack)
    out.AddComponentData(unit, CHittedBack::Create(motion.HitBack.Dist, push, motion.HitBack.Duration));
  else if (motion.MotionType == EHittedMotion::HitFly)
    out.AddComponentData(unit, CHittedFly::Create(motion.HitFly.Dist, push, motion.HitFly.Duration, motion.HitFly.Gravity));
  out.AddComponentData(unit, CHittedMotion::Create());
}

void HitEffectHelper::ApplyMatEffect(CommandBuffer& writer, int sortKey, Entity unit, const BlobMatEffect& matEffect,
                                     const EntityManager& entities) {
  if (matEffect.Valid() && !entities.HasComponent<CMaterialEffect>(unit))
    writer.Writer(sortKey).AddComponentData(unit, CMaterialEffect::Create(matEffect));
}

}  // namespace ECS::Zarn
