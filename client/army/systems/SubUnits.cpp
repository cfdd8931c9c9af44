/*
 * Walks sub-units in two stages: first to a point given relative to their army, then towards their
 * target until it is within fighting distance. Both systems share SubUnitJob, which finds the
 * army's pose and passes each visible unit to the Step of the job; Step starts the walk on its
 * first call, advances it through StepWalk and calls Arrive at the end. Arrive removes the walk
 * component and, if the army is fighting, starts the timed skills.
 */
#include "army/components/ArmyMoves.h"
#include "army/components/ArmyParts.h"
#include "army/components/CBattleUnit.h"
#include "army/systems/StraightWalk.h"
#include "army/systems/UnitJob.h"
#include "battle/combat/CDead.h"
#include "battle/skills/CTimingPlaySkill.h"

namespace ECS::Zarn {
namespace {

// Calls Job::Step for each unit that shows, with its army's pose at hand.
template <class Job, class Walk>
struct SubUnitJob : UnitJob {
  void Execute(Chunk& chunk) {
    const CVisible* visible = chunk.Read<CVisible>();
    const CArmyUnit* units = chunk.Read<CArmyUnit>();
    const CBattleUnit* fighters = chunk.Read<CBattleUnit>();
    Walk* walks = chunk.Write<Walk>();
    Translation* places = chunk.Write<Translation>();
    for (int i = 0; i < chunk.Count(); ++i)
      if (visible[i].Value && pose.Find(fighters[i].Army, entities))
        static_cast<Job*>(this)->Step(chunk.Entities()[i], units[i], fighters[i], walks[i], places[i].Value);
  }

  void Arrive(Entity entity) const {
    Out().template RemoveComponent<Walk>(entity);
    if (pose.army->InFighting) StartTimedSkills(entity);
  }

  // Filled anew for each unit by Find, so Step and Arrive may rely on it only for the unit at
  // hand.
  ArmyPose pose;
};

}  // namespace

// To a point in the army's frame. The mechas of a march drop this way too.
class SSubUnitsMoveToPoint : public System {
  struct MoveJob : SubUnitJob<MoveJob, CSubUnitMovePoint> {
    void Step(Entity entity, const CArmyUnit& unit, const CBattleUnit&, CSubUnitMovePoint& walk, Vec3& position) {
      const CArmy& army = *pose.army;
      // The offset's height is added after PullOnGround, so the point keeps its height above what
      // that returns. It is found again in each frame and moves with the army, while the duration
      // stays as set at the start.
      const Vec3 target =
          EntityHelper::PullOnGround(pose.position + pose.rotation * walk.DstPosOffset) + Vec3(0, walk.DstPosOffset.y, 0);
      if (IsUnstarted(walk)) {
        // WalkDuration is capped at 1 s by default: a way of 6 at speed 3 takes 1 s, not 2. A way
        // of 0.1 or less gives 0, so the unit skips the turn and run and arrives in this same
        // step.
        StartWalk(walk, position, WalkDuration(position, target, MoveSpeedOf(unit, army)));
        if (walk.MoveDuration > 0) {
          TurnAlong(entity, target - position);
          Run(entity, army);
        }
      }
      if (!StepWalk(walk, delta, target, position)) return;
      // Execute passes over hidden units, so a unit that is hidden here gets no further Step until
      // something shows it again.
      if (walk.IsShrink) entities.Write<CVisible>(entity).Value = false;
      Turn(entity, pose.rotation);
      Idle(entity, army);
      Arrive(entity);
    }
  };

  void OnCreate() override {
    query_ = WakeFor(QueryDesc().All<CSubUnitMovePoint, CVisible, Translation, CArmyUnit, CBattleUnit>().None<CDead>());
  }
  void OnUpdate() override { RunJob<MoveJob>(query_, Entities()); }

  Query query_;
};
REGISTER_SYSTEM(SSubUnitsMoveToPoint, .group = "TransformSystemGroup", .after = {"LocalToWorldSystem"});

// Then towards its target, until that is in reach.
class SSubUnitsMoveToTarget : public System {
  struct MoveJob : SubUnitJob<MoveJob, CSubUnitMoveTarget> {
    void Step(Entity entity, const CArmyUnit& unit, const CBattleUnit& fighter, CSubUnitMoveTarget& walk, Vec3& position) {
      const LocalToWorld* matrix = entities.Find<LocalToWorld>(fighter.TargetUnit);
      const CArmyUnit* enemy = entities.Find<CArmyUnit>(fighter.TargetUnit);
      const CArmy* enemyArmy = matrix && enemy ? entities.Find<CArmy>(enemy->Army) : nullptr;
      // Without a living target entity and its army the unit stays where it is and keeps its walk
      // component, so it goes on once a target is found.
      if (!enemyArmy) return;

      const CArmy& army = *pose.army;
      const Vec3 way = (matrix->Position() - position) * Vec3(1, 0, 1);
      // At a distance of 10, with a FightDistance of 2 and radii of 1 and 3, the gap is 4. Heights
      // are left out of it. When no gap remains, the unit arrives at once, even in the middle of a
      // walk.
      const float distance = glm::length(way), gap = distance - unit.FightDistance - army.Radius - enemyArmy->Radius;
      if (gap >= Math::Epsilon) {
        if (IsUnstarted(walk)) {
          // Timed skills are taken off for the walk; Arrive starts them again if the army is
          // fighting.
          Out().RemoveComponent<CTimingPlaySkill>(entity);
          const float speed = MoveSpeedOf(unit, army);
          // The destination is fixed at the start. If the enemy moves later, the walk still ends
          // here, unless the gap closes first.
          walk.DstPos = EntityHelper::PullOnGround(position + Math::NormalizeSafe(way) * gap);
          StartWalk(walk, position, speed > Math::Epsilon && distance > 0.01f ? std::min(distance / speed, 1.0f) : 0);
          if (walk.MoveDuration > 0) {
            TurnAlong(entity, way);
            Run(entity, army);
          }
        }
        if (!StepWalk(walk, delta, walk.DstPos, position)) return;
      }
      walk.ElapsedTime = 0;
      Arrive(entity);
    }
  };

  void OnCreate() override {
    // Leaving out CSubUnitMovePoint makes the second stage wait until the first has removed its
    // component.
    query_ = WakeFor(QueryDesc()
                         .All<CSubUnitMoveTarget, CSubUnit, CVisible, Translation, CArmyUnit, CBattleUnit>()
                         .None<CSubUnitMovePoint, CDead>());
  }
  void OnUpdate() override { RunJob<MoveJob>(query_, Entities()); }

  Query query_;
};
REGISTER_SYSTEM(SSubUnitsMoveToTarget, .group = "TransformSystemGroup", .after = {"LocalToWorldSystem"});

}  // namespace ECS::Zarn
