/*
 * Sends a unit dashing at the enemy's rear and back to its place in the formation. The skill event
 * picks a goal and attaches a CMotionAttack; the update system then drives that component frame by
 * frame through a leg out and a leg back, writes position and rotation itself, and deals hits on
 * the way out. The component carries the state between frames, and its removal ends the dash.
 */
#include "army/components/CArmy.h"
#include "army/queries/ArmyHelper.h"
#include "army/queries/BattleHelper.h"
#include "battle/combat/CDead.h"
#include "battle/combat/HitEffectHelper.h"
#include "battle/combat/Reactions.h"
#include "battle/events/SkillEventSystem.h"

namespace ECS::Zarn {

class SSEMotionAttack : public SkillEventSystem<SSEMotionAttack, SEMotionAttack, CArmyUnit, Translation> {
 public:
  struct SkillJob : SkillEventJob {
    void Start(const Cast& cast, const BlobSEMotionAttack& data) {
      const CArmyUnit& unit = entities.Read<CArmyUnit>(cast.caster);
      const CArmy* army = entities.Find<CArmy>(unit.Army);
      const CArmy* enemy = army ? entities.Find<CArmy>(army->TargetArmy) : nullptr;
      // With its own army or the target army gone there is nothing to dash at: no component is
      // added, and the walk breaks off this caster's remaining events of this kind for the update.
      if (!enemy) {
        postponeRest = true;
        return;
      }
      thread_local std::vector<Entity> backRows;
      ArmyHelper::GetArmyLastRowUnits(army->TargetArmy, *enemy, entities, backRows);
      // An empty last row falls back to the position of the army itself. The goal is read once as
      // a plain point, so the dash heads for where that unit stood and doesn't follow it.
      Vec3 goal = entities.Read<Translation>(backRows.empty() ? army->TargetArmy : RandUnit(backRows)).Value;
      // The two halves of the formation bow out to opposite sides.
      float width = army->GetBoundingSphere().Radius * (unit.GetOffset(army->State).x > 0 ? 1 : -1);
      Out().AddComponentData(cast.caster, CMotionAttack::Create(data, cast.event.Duration(), goal, width));
    }
  };
};
REGISTER_SYSTEM(SSEMotionAttack, .group = "SkillEventSystemGroup");

// On one thread and in order: a dash hits by the positions of units that may be dashing themselves.
class SMotionAttack : public System {
  using EState = CMotionAttack::EState;

  void OnCreate() override {
    // A unit that dies in mid-dash drops out of the query, so it is moved no further here and
    // keeps its component.
    query_ = WakeFor(QueryDesc().All<CBattleUnit, CArmyUnit, CMotionAttack, Translation, Rotation>().None<CDead>());
  }

  void OnUpdate() override {
    const EntityManager& entities = Entities();
    CommandBuffer& commands = NextFrameCommands();
    query_.ForEach([&](Entity entity, SortKey key, const CArmyUnit& unit, CMotionAttack& attack, Translation& at, Rotation& turn) {
      const CArmy* army = entities.Find<CArmy>(unit.Army);
      const Translation* armyAt = entities.Find<Translation>(unit.Army);
      const Rotation* armyTurn = entities.Find<Rotation>(unit.Army);
      if (!army || !armyAt || !armyTurn) return commands.Writer(key).RemoveComponent<CMotionAttack>(entity);
      // The first update only prepares: the leg starts from the unit's slot in the army, wherever
      // the unit itself stands, and movement begins with the next update. Each leg gets half the
      // time, so a Duration of 2 gives 1 out and 1 back.
      if (attack.State == EState::None) {
        attack.SrcPos = BattleHelper::GetArmyUnitPos(*army, armyAt->Value, armyTurn->Value, unit);
        attack.StateDuration = attack.Duration * 0.5f;
        attack.InvStateDuration = InverseDuration(attack.StateDuration);
        return BeginLeg(attack, EState::MoveTo, turn.Value);
      }
      // Both are kept from before the step, because the new rotation comes from the step just made
      // and the hit is dealt from the old position.
      Vec3 from = at.Value;
      Quat facing = turn.Value;
      attack.StateElapsedTime += WorldDeltaTime();
      at.Value = PlaceOf(attack);
      turn.Value = Math::CalcRotation(at.Value - from, facing);
      bool over = attack.StateElapsedTime > attack.StateDuration;
      if (attack.State == EState::MoveBack) {
        if (over) commands.Writer(key).RemoveComponent<CMotionAttack>(entity);
      } else if (over) {
        // With the ends swapped, PlaceOf serves both legs. The way back ends at the slot as it was
        // on the first update, even if the army has moved since.
        std::swap(attack.SrcPos, attack.DstPos);
        BeginLeg(attack, EState::MoveBack, facing);
      } else {
        HitEffectHelper::DoHitEffect(commands, key, attack.SelectTarget, attack.HitEffect, army->TargetArmy, entities, from,
                                     facing);
      }
    });
  }

  static void BeginLeg(CMotionAttack& attack, EState leg, const Quat& facing) {
    // Needs SrcPos and DstPos already set for this leg, since the rotation between them is the
    // frame in which PlaceOf applies the curve.
    attack.SrcRotation = Math::CalcRotationXZ(attack.SrcPos, attack.DstPos, facing);
    attack.State = leg;
    attack.StateElapsedTime = 0;
  }

  // Without a curve it runs straight.
  static Vec3 PlaceOf(const CMotionAttack& attack) {
    // Time is capped at the leg's length, so a late frame lands exactly on DstPos: of 0.5, an
    // elapsed 0.2 gives 0.4 and 0.6 gives 1.
    float t = Math::Saturate(std::min(attack.StateElapsedTime, attack.StateDuration) * attack.InvStateDuration);
    const Blob<BlobMotionCurve>& curve = attack.State == EState::MoveTo ? attack.AttackMotionCurve : attack.BackMotionCurve;
    // The factor touches x alone; a negative one mirrors the bow to the other side and leaves y
    // and z as drawn.
    Vec3 offset = curve ? curve->Evaluate(t) * Vec3(attack.CurveXFactor, 1, 1) : Vec3(0);
    return attack.SrcPos + (attack.DstPos - attack.SrcPos) * t + attack.SrcRotation * offset;
  }

  Query query_;
};
REGISTER_SYSTEM(SMotionAttack, .group = "SimulateSystemGroup");

}  // namespace ECS::Zarn
