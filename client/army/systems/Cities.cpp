// Units that guard a city, and units that enter one.
#include "army/components/ArmyMoves.h"
#include "army/components/ArmyParts.h"
#include "army/components/CBattleUnit.h"
#include "army/systems/StraightWalk.h"
#include "army/systems/UnitJob.h"
#include "battle/skills/CTimingPlaySkill.h"

namespace ECS::Zarn {

// A guard lets go of a soldier who has marched out of reach.
class SGarrsion : public System {
  // Compared with a squared distance, so the reach itself is about 1.41.
  static constexpr float kSquareReach = 2;

  void OnCreate() override { query_ = WakeFor(QueryDesc().All<CGarrison, CBattleUnit, Translation, Rotation, CTimingPlaySkill>()); }

  void OnUpdate() override {
    query_.ParallelForEach(
        [&commands = NextFrameCommands(), &entities = std::as_const(Entities())](
            Entity entity, SortKey key, const CGarrison& garrison, const Translation& at, CBattleUnit& guard, Rotation& turn) {
          const Translation* target = entities.Find<Translation>(guard.TargetUnit);
          // A target that has no translation, or isn't following its army, is kept at whatever
          // distance.
          if (!target || !entities.HasComponent<CFollowArmy>(guard.TargetUnit)) return;
          if (Math::SqrLength(target->Value - at.Value) <= kSquareReach) return;
          // The components go when the commands are played, while the target and the rotation
          // change at once. With CRotateTo gone, SRotateTo no longer turns the guard away from
          // DefaultRot.
          commands.Writer(key).RemoveComponent<CTimingPlaySkill>(entity);
          commands.Writer(key).RemoveComponent<CRotateTo>(entity);
          guard.TargetUnit = {};
          turn.Value = garrison.DefaultRot;
        });
  }

  Query query_;
};
// After the turn, whose last step would otherwise undo the resting rotation.
REGISTER_SYSTEM(SGarrsion, .group = "SimulateSystemGroup", .after = {"SRotateTo"});

// Takes a unit on a timed walk to the spot where its city stood at the start, and destroys the
// unit at the end.
class SEnterCity : public System {
  struct EnterJob : UnitJob {
    void Execute(Chunk& chunk) {
      const CArmyUnit* units = chunk.Read<CArmyUnit>();
      CEnterCity* walks = chunk.Write<CEnterCity>();
      Translation* places = chunk.Write<Translation>();
      for (int i = 0; i < chunk.Count(); ++i)
        if (!Step(chunk.Entities()[i], units[i], walks[i], places[i].Value)) Out().DestroyEntity(chunk.Entities()[i]);
    }

    // False once it is inside, or the city is gone.
    bool Step(Entity entity, const CArmyUnit& unit, CEnterCity& walk, Vec3& position) const {
      const Translation* city = entities.Find<Translation>(walk.City);
      if (!city) return false;
      // The first step fixes the goal and the duration, and then moves on in the same update. A
      // city that moves later doesn't bend the walk, but one that vanishes ends it.
      if (walk.State == CEnterCity::EState::None) {
        walk.DstPos = city->Value;
        StartWalk(walk, position, WalkDuration(position, walk.DstPos, walk.MoveSpeed));
        // For a unit that already stands at the goal the direction would be a zero vector.
        if (walk.MoveDuration > 0) TurnAlong(entity, walk.DstPos - position);
      }
      walk.State = CEnterCity::EState::Move;
      Vec3 point;
      if (StepWalk(walk, delta, walk.DstPos, point)) return false;
      // The height is added after the pull to the ground, which would otherwise swallow it: over
      // ground at 3, a MoveOffset.y of 2 puts the unit at 5.
      position = EntityHelper::PullOnGround(point) + Vec3(0, unit.MoveOffset.y, 0);
      return true;
    }
  };

  void OnCreate() override { query_ = WakeFor(QueryDesc().All<CArmyUnit, CEnterCity, Translation, Rotation>()); }
  void OnUpdate() override { RunJob<EnterJob>(query_, Entities()); }

  Query query_;
};
REGISTER_SYSTEM(SEnterCity, .group = "LateSimulationSystemGroup");

}  // namespace ECS::Zarn
