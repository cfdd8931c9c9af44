/*
 * Plays a visual effect at the position that a skill event names and applies the event's hit
 * there. Start decides whether the event counts for this caster, then PlayEffect resolves the
 * position once and uses it for both. The hit doesn't hang on the effect: an event that names none
 * still strikes.
 */
#include "army/components/CArmy.h"
#include "army/queries/BattleHelper.h"
#include "battle/combat/HitEffectHelper.h"
#include "battle/events/SkillEventSystem.h"

namespace ECS::Zarn {

// An effect at a point or on an entity, and a hit there. The effect outlasts a stop of the skill.
class SSEEffect : public SkillEventSystem<SSEEffect, SEEffect, CBattleUnit, CCullingState> {
 public:
  struct SkillJob : SkillEventJob {
    void Start(const Cast& cast, const BlobSEEffect& data) {
      // Leaving here drops the hit along with the effect.
      if (IsCut(cast.skill, cast.caster)) return;
      const CBattleUnit& unit = UnitOf(cast);
      // Layer 0 fits any unit; otherwise the layers must match, so an event for layer 2 does
      // nothing on a unit at layer 1.
      if (data.BuffLayerIndex == 0 || data.BuffLayerIndex == unit.BuffLayerIndex)
        PlayEffect(cast.caster, data, unit, cast.event.Duration());
    }

    bool PlayEffect(Entity caster, const BlobSEEffect& data, const CBattleUnit& unit, float duration) const {
      const CArmy* army = entities.Find<CArmy>(unit.Army);
      if (!army) return false;
      // The flag and the position chosen by it go into GetSkillPosition together, so the two must
      // stay in step.
      bool big = data.UseBigModelInfo && BattleHelper::CanUseBigModelInfo(caster, data.BigModelPos, unit, entities);
      const BlobSkillPosition& where = big ? data.BigModelPos : data.Pos;
      Vec3 pos, offset;
      Entity anchor;
      if (!BattleHelper::GetSkillPosition(caster, where, unit, entities, big, pos, offset, anchor)) return false;
      Quat facing = WorldRotation(caster);
      // The first match wins: with both ApplyRotation and UseArmyRotation set, the army's rotation
      // is ignored.
      Quat frame = data.ApplyRotation     ? kNoRotation
                   : data.UseArmyRotation ? WorldRotation(unit.Army)
                   : anchor               ? WorldRotation(anchor)
                                          : glm::inverse(facing);
      // With an anchor the effect is placed by its offset from that entity, without one by the
      // resolved position itself.
      if (NamesEffect(data.ResName))
        EntityHelper::PlayEffect(data.IsChargeEffect ? world.EffectArchetypeSynVisable() : world.EffectArchetype(),
                                 world.EffectEntityArchetype(), commands, jobIndex,
                                 {.TargetEntity = anchor,
                                  .Entities = &entities,
                                  .ResName = data.ResName,
                                  .Layer = EffectLayer(army->EffectLayer),
                                  .LocalPosition = anchor ? offset : pos,
                                  .LocalRotation = frame * data.LocalRotation,
                                  .LocalScale = data.Scale * unit.EffectScale,
                                  .Duration = duration,
                                  .UseEffectDuration = true,
                                  .BoneName = where.BindPointName,
                                  .Follow = data.Follow,
                                  .ApplyRotation = data.ApplyRotation},
                                 true);
      // The hit takes the caster's facing, whatever frame the effect was turned by, and the
      // resolved position even where the effect hangs on an anchor.
      HitEffectHelper::DoAreaOrTargetHit(commands, jobIndex, data.SelectTarget, data.HitEffect, anchor, entities, pos, facing);
      return true;
    }
  };
};
REGISTER_SYSTEM(SSEEffect, .group = "SkillEventSystemGroup");

}  // namespace ECS::Zarn
