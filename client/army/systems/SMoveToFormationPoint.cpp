#include "army/components/ArmyMoves.h"
#include "army/components/ArmyParts.h"
#include "army/components/CBattleUnit.h"
#include "army/queries/ArmyHelper.h"
#include "army/systems/StraightWalk.h"
#include "army/systems/UnitJob.h"
#include "battle/combat/CDead.h"
#include "battle/combat/Reactions.h"

namespace ECS::Zarn {

// The slot is found anew in each frame, so the walk ends on it even where the army moves on. Who is pushed, or out on a sprint,
// walks on when he is back.
class SMoveToFormationPoint : public System {
  struct MoveJob : UnitJob {
    void Execute(Chunk& chunk) {
      const CArmyUnit* units = chunk.Read<CArmyUnit>();
      CBattleUnit* fighters = chunk.Write<CBattleUnit>();
      CMoveToFormationPoint* walks = chunk.Write<CMoveToFormationPoint>();
      Translation* places = chunk.Write<Translation>();
      for (int i = 0; i < chunk.Count(); ++i)
        if (pose.Find(fighters[i].Army, entities)) Step(chunk.Entities()[i], units[i], fighters[i], walks[i], places[i].Value);
    }

    void Step(Entity entity, const CArmyUnit& unit, CBattleUnit& fighter, CMoveToFormationPoint& walk, Vec3& position) {
      const CArmy& army = *pose.army;
      const bool keepsOrder = army.State == EArmyState::Fight && army.DontEnterFightFormation;
      const Vec3& offset = unit.GetOffset(keepsOrder ? EArmyState::Normal : army.State);
      Vec3 target = pose.Slot(unit, offset);
      if (army.IsIgnoreHeight()) target.y += offset.y;
      if (IsUnstarted(walk)) Start(entity, unit, walk, position, target);
      if (!StepWalk(walk, delta, target, position)) return;

      Out().Call(entity, End);
      if (!army.IgnoreRotation) Turn(entity, pose.rotation);
      if (IsMarchMecha(unit.FormationPosition)) rand.NextUInt();
      else Idle(entity, army);
      if (!army.InFighting) return;
      thread_local std::vector<Entity> enemies;
      ArmyHelper::GetArmyUnits(army.TargetArmy, entities, enemies);
      fighter.TargetUnit = RandUnit(enemies);
      StartTimedSkills(entity);
    }

    // One that is too far from its slot is put there at once.
    void Start(Entity entity, const CArmyUnit& unit, CMoveToFormationPoint& walk, const Vec3& position, const Vec3& target) {
      const CArmy& army = *pose.army;
      const float ownSpeed = walk.UseArmyMoveSpeed ? MoveSpeedOf(unit, army) : unit.MoveSpeed;
      const float speed = walk.CareCenter ? ownSpeed * walk.AddSpeed : ownSpeed;
      const bool inReach = walk.CareCenter || walk.IsJoinOther || Math::SqrDistanceXZ(position, target) < 3 * army.Radius;
      const float duration = inReach ? WalkDuration(position, target, speed, walk.IsJoinOther ? INFINITY : 1) : 0;
      StartWalk(walk, position, army.IgnoreRotation ? 0 : duration);
      if (duration == 0) return;
      if (!army.IgnoreRotation) TurnAlong(entity, target - position);
      if (IsMarchMecha(unit.FormationPosition)) rand.NextUInt();
      else Run(entity, army);
    }

    // One that its army has asked for since then, as it turned to its enemy, has yet to start.
    static void End(EntityManager& entities, Entity entity) {
      const CMoveToFormationPoint* walk = entities.Find<CMoveToFormationPoint>(entity);
      if (walk && !IsUnstarted(*walk)) entities.RemoveComponent<CMoveToFormationPoint>(entity);
    }

    ArmyPose pose;
  };

  void OnCreate() override {
    query_ = WakeFor(QueryDesc()
                         .All<CVisible, Translation, Rotation, CMoveToFormationPoint, CArmyUnit, CBattleUnit>()
                         .None<CSubUnit, CDead, CMotionAttack, CMoveTo, CHittedBack, CHittedFly, CHittedMotionMoveBack>());
  }

  void OnUpdate() override { RunJob<MoveJob>(query_, Entities()); }

  Query query_;
};
REGISTER_SYSTEM(SMoveToFormationPoint, .group = "TransformSystemGroup", .after = {"LocalToWorldSystem"});

}  // namespace ECS::Zarn
