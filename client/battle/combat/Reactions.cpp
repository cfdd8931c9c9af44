/*
 * Moves units that a hit has pushed and brings them back to their place. PushSystem serves both
 * kinds of push: it notes the starting point on its first update, places the unit by the elapsed
 * time and at the end swaps the push for a CHittedMotionMoveBack aimed at that starting point.
 * SHittedMotionMoveBack then runs the unit home and takes off the CHittedMotion mark. Before each
 * step HasLeft lets a sprint or dash break off the whole chain. Components are added and removed
 * through the next frame's commands, while positions are written at once.
 */
#include "battle/combat/Reactions.h"

#include "army/components/ArmyMoves.h"
#include "army/components/CArmy.h"
#include "army/data/BattleData.h"
#include "army/queries/BattleHelper.h"
#include "army/systems/StraightWalk.h"
#include "battle/combat/CDead.h"
#include "battle/combat/Throw.h"
#include "ecs/animation/BattleDefine.h"
#include "ecs/animation/Requests.h"
#include "ecs/helper/EntityHelper.h"
#include "ecs/motion/PathPoint.h"
#include "ecs/world/Systems.h"

namespace ECS::Zarn {
namespace {

void Begin(CHittedBack& push) {
  // With Dist 2 and Duration 0.5, Acc is 2 * 2 * 2 * 2 = 16 and Speed 8, so the slide ends at 8 *
  // 0.5 + 0.5 * 16 * 0.25 = 6. A Duration near 0 comes with an InvDuration of 0, which makes both
  // 0 and leaves the unit where it is.
  push.Acc = 2 * push.Dist * push.InvDuration * push.InvDuration;
  push.Speed = push.Acc * push.Duration;
}
Vec3 PlaceOf(const CHittedBack& push) {
  // The last update runs past Duration; without the cap the end point would depend on the length
  // of that frame.
  float t = std::min(push.ElapsedTime, push.Duration);
  return EntityHelper::PullOnGround(push.SrcPos + push.Direction * (push.Speed * t + 0.5f * push.Acc * t * t));
}

// Who sprints or dashes off leaves what was done to him.
bool HasLeft(const EntityManager& entities, const CommandWriter& out, Entity unit) {
  // Both the pushes and the run back ask this first, so it clears the components of all stages
  // without asking which one the unit is in. The removals are only recorded, so on true the caller
  // has to return at once and leave the unit's Translation to the sprint or dash.
  if (!MovesByItself(entities, unit)) return false;
  out.RemoveComponent<CHittedBack>(unit);
  out.RemoveComponent<CHittedFly>(unit);
  out.RemoveComponent<CHittedMotionMoveBack>(unit);
  out.RemoveComponent<CHittedMotion>(unit);
  return true;
}

Throw ThrowOf(const CHittedFly& push) { return {push.SrcPos, push.DstPos, push.Duration, push.InvDuration, push.Gravity}; }
void Begin(CHittedFly& push) {
  push.SpeedXZ = push.Dist * push.InvDuration;
  push.DstPos = EntityHelper::PullOnGround(push.SrcPos + push.Direction * push.Dist);
  // DstPos has to be set before this, as StartSpeed aims at its height. With Duration 1, Gravity
  // 10 and a landing 1 higher, the speed is 1 + 5 = 6, and after 1 second the unit is 6 - 5 = 1
  // above its start.
  push.SpeedY0 = ThrowOf(push).StartSpeed();
}
Vec3 PlaceOf(const CHittedFly& push) { return ThrowOf(push).At(push.ElapsedTime, push.SpeedY0); }

// The overloads of Begin and PlaceOf above make the difference between the pushes; a new kind
// needs both of them, and the same state, direction and time fields.
template <class Push>
class PushSystem : public System {
  void OnCreate() override { query_ = WakeFor(QueryDesc().All<Push, Translation, Rotation>()); }

  void OnUpdate() override {
    query_.ParallelForEach([&entities = std::as_const(Entities()), &commands = NextFrameCommands(), delta = WorldDeltaTime()](
                               Entity unit, SortKey key, Push& push, Translation& at, Rotation& turn) {
      if (HasLeft(entities, commands.Writer(key), unit)) return;
      if (push.State == Push::EState::None) {
        push.State = Push::EState::Motion;
        // Taken when the push starts to run, not when the hit was recorded, and before the unit is
        // moved: this is the place that it will run back to.
        push.SrcPos = at.Value;
        // Turned against the push, so that the unit faces the blow and goes backwards.
        turn.Value = Math::CalcRotation(-push.Direction, turn.Value);
        Begin(push);
      }
      push.ElapsedTime += delta;
      at.Value = PlaceOf(push);
      if (!(push.ElapsedTime > push.Duration)) return;
      commands.Writer(key).template RemoveComponent<Push>(unit);
      commands.Writer(key).AddComponentData(unit, CHittedMotionMoveBack::Create(push.SrcPos, 0));
    });
  }

  Query query_;
};

}  // namespace

bool MovesByItself(const EntityManager& entities, Entity unit) {
  return entities.HasComponent<CMoveTo>(unit) || entities.HasComponent<CMotionAttack>(unit);
}

// Nothing else takes a unit along a curve for long.
bool Sprints(const EntityManager& entities, Entity unit) { return entities.HasComponent<BezierControlPoint>(unit); }

Vec3 HomeOf(const EntityManager& entities, Entity unit) {
  // The sprint is asked first: when one begins, HasLeft only records the removal of the push or
  // run back, so for a while the unit can have both, and the sprint's goal is the one that holds.
  if (const auto* sprint = entities.Find<CMoveTo>(unit)) return sprint->DstPos;
  if (const auto* run = entities.Find<CHittedMotionMoveBack>(unit)) return run->TargetPos;
  const auto* slide = entities.Find<CHittedBack>(unit);
  const auto* flight = entities.Find<CHittedFly>(unit);
  // Before its first update a push has no SrcPos yet, but it hasn't moved the unit either, so the
  // Translation is the answer.
  return slide && slide->State == CHittedBack::EState::Motion    ? slide->SrcPos
         : flight && flight->State == CHittedFly::EState::Motion ? flight->SrcPos
                                                                 : entities.Read<Translation>(unit).Value;
}

class SHittedBack : public PushSystem<CHittedBack> {};
REGISTER_SYSTEM(SHittedBack, .group = "SimulateSystemGroup");

class SHittedFly : public PushSystem<CHittedFly> {};
REGISTER_SYSTEM(SHittedFly, .group = "SimulateSystemGroup");

class SHittedMotionMoveBack : public System {
  void OnCreate() override { query_ = WakeFor(QueryDesc().All<CArmyUnit, CHittedMotionMoveBack, Translation>()); }

  void OnUpdate() override {
    query_.ParallelForEach(
        [&entities = std::as_const(Entities()), &commands = NextFrameCommands(), delta = WorldDeltaTime()](
            Entity entity, SortKey key, const CArmyUnit& unit, CHittedMotionMoveBack& run, Translation& at, const CDead* dead) {
          const LocalToWorld* armyPlace = entities.Find<LocalToWorld>(unit.Army);
          const CArmy* army = entities.Find<CArmy>(unit.Army);
          if (!armyPlace || !army) return;
          CommandWriter out = commands.Writer(key);
          if (HasLeft(entities, out, entity)) return;
          // A corpse doesn't stand up.
          auto play = [&](const FixedString32& clip) {
            if (!dead)
              out.AddComponentData(entity, CPlayAnimation::Create(clip, false, ELoopType::Loop, 0, BattleDefine::ClipNameNone));
          };
          // He who is on the march catches up with his army from wherever he is, or runs to his place where it has halted.
          const bool follows = entities.HasComponent<CFollowArmy>(entity), marches = follows && army->State == EArmyState::Move;
          if (run.State == CHittedMotionMoveBack::EState::None && !marches) {
            run.State = CHittedMotionMoveBack::EState::Motion;
            run.SrcPos = at.Value;
            // The army may have moved or turned since the hit, so a follower's place is worked out
            // anew; a unit that doesn't follow keeps the point where its push began.
            if (follows) run.TargetPos = BattleHelper::GetArmyUnitPos(unit, *army, entities);
            float speed = run.MoveSpeed > Math::Epsilon     ? run.MoveSpeed
                          : army->MoveSpeed > Math::Epsilon ? army->MoveSpeed
                                                            : unit.MoveSpeed;
            // From 3 away at speed 6 the run takes 0.5 seconds; from 12 away it would take 2 and
            // is cut to 1. The distance counts as at least 0.1 and the speed too, so Duration
            // stays above 0 even for a unit that is already there.
            run.Duration =
                std::min(1.f, std::sqrt(std::max(0.01f, Math::SqrDistanceXZ(run.SrcPos, run.TargetPos))) / std::max(0.1f, speed));
            play(BattleDefine::ClipNameRun);
          }
          // `marches` is asked anew on each update, so an army that sets off in the middle of a
          // run ends it at once, without another step.
          const bool over = marches || StepWalk(run, run.Duration, delta, run.TargetPos, at.Value);
          at.Value = EntityHelper::PullOnGround(at.Value);
          if (!over) return;
          out.RemoveComponent<CHittedMotionMoveBack>(entity);
          out.RemoveComponent<CHittedMotion>(entity);
          // The push turned the unit towards the blow and the run leaves its Rotation alone, so it
          // is turned back to the army's facing here.
          out.AddComponentData(entity, CRotateTo::Create(armyPlace->Rotation(), BattleData::Value().RotateDuration));
          if (!marches) play(army->GetDefaultClipName());  // a mecha flies on
        });
  }

  Query query_;
};
REGISTER_SYSTEM(SHittedMotionMoveBack, .group = "SimulateSystemGroup");

}  // namespace ECS::Zarn
