/*
 * Moves the units of a marching army to or towards their slots in each frame, and shows them as
 * they come out of the source city. FollowJob finds the army's pose, settles whether the unit is
 * still inside, and then either calls Follow and fits the animation to the way made, or, once the
 * army has left the Move state, swaps CFollowArmy for CMoveToFormationPoint, which ends the
 * follow.
 */
#include "army/components/ArmyMoves.h"
#include "army/queries/BattleHelper.h"
#include "army/systems/UnitJob.h"
#include "battle/combat/CDead.h"
#include "battle/combat/Reactions.h"
#include "ecs/animation/Requests.h"

namespace ECS::Zarn {

// Units close in on their slots instead of standing on them, so a marching formation bends round corners.
class SFollowArmy : public System {
  struct FollowJob : UnitJob {
    void Execute(Chunk& chunk) {
      const CArmyUnit* units = chunk.Read<CArmyUnit>();
      // The query doesn't ask for CPlaySpeed or CAnimationState, so a chunk may lack them and both
      // pointers are tested before use.
      const CPlaySpeed* speeds = chunk.Read<CPlaySpeed>();
      CFollowArmy* follows = chunk.Write<CFollowArmy>();
      Translation* places = chunk.Write<Translation>();
      Rotation* turns = chunk.Write<Rotation>();
      CAnimationState* animations = chunk.Write<CAnimationState>();
      for (int i = 0, count = chunk.Count(); i < count; ++i) {
        const CArmyUnit& unit = units[i];
        if (!pose.Find(unit.Army, entities)) continue;
        const CArmy& army = *pose.army;
        const Vec3 target = pose.Slot(unit, unit.GetOffset(army.State));
        if (follows[i].InSrcCity && unit.FormationPosition != EFormationPosition::Cannon) {
          // Where the way ends at the gate, its last rows come out, too. An army that is farther from there than its rows are long
          // has left, and may have turned round since.
          const bool isAtGate =
              Math::DistanceXZ(pose.position, army.BirthPosition) < Math::DistanceXZ(pose.position, target) + 0.5f;
          // The flag only goes from true to false here, as the block is entered only while it is
          // set. A slot 4 away from the army's position keeps the gate test open until the army is
          // 4.5 from BirthPosition. An army that stops moving fails the test too, so its hidden
          // units show before the follow ends below.
          follows[i].InSrcCity = isAtGate && army.State == EArmyState::Move &&
                                 BattleHelper::IsUnitInSrcCity(target, army.BirthPosition, pose.rotation);
          chunk.Write<CVisible>()[i].Value = !follows[i].InSrcCity;
        }
        if (army.State != EArmyState::Move) {
          Out().RemoveComponent<CFollowArmy>(chunk.Entities()[i]);
          Out().AddComponentData(chunk.Entities()[i], CMoveToFormationPoint::Create(true, false, false, 1));
          continue;
        }

        const float playSpeed = speeds && speeds[i].Value > 1 ? speeds[i].Value : 1, step = playSpeed * delta;
        // Follow returns a square, hence the root below. A way of 0.1 in a step of 0.05 is a speed
        // of 2, which for a MoveSpeed of 2 plays the clip at 1.
        const float moved = Follow(unit, target, step, places[i].Value, turns[i].Value);
        if (animations && moved > Math::Epsilon && army.MoveSpeed > Math::Epsilon)
          animations[i].SetPlaySpeed(std::sqrt(moved) / step / army.MoveSpeed, playSpeed > 1);
      }
    }

    // Gives the square of the way that it made.
    float Follow(const CArmyUnit& unit, const Vec3& target, float step, Vec3& position, Quat& rotation) const {
      const bool leads = unit.FormationPosition == EFormationPosition::MainHero, rigid = pose.army->UseMonsterRot;
      Vec3 motion = target - position;
      if (leads || rigid) {
        position = target;
      } else {
        const float behind = glm::dot(Math::NormalizeSafe(motion), pose.forward);
        // With a forward of length 1, a slot straight ahead gives a factor of 1.2, one to the side
        // 0.7 and one behind 0.2, so a unit that got ahead mostly lets the army catch up. The cap
        // of 1 keeps a long frame from overshooting the slot.
        motion *= std::min((0.5f * behind + 0.7f) * tuning.FollowArmySpeed * step, 1.0f);
        position += motion;
      }

      const float moved = Math::SqrLength(motion);
      const Quat heading = rigid ? pose.rotation : Math::CalcRotation(motion, rotation);
      const bool walks = moved > 9e-6f;
      // A unit that moved 0.003 or less turns only if its heading is off by more than about 16
      // degrees, which is a dot of 0.99. The absolute value is needed since a quaternion and its
      // negative are the same rotation.
      const bool turnsAtOnce = rigid || (walks ? leads : std::fabs(glm::dot(heading, rotation)) < 0.99f);
      if (turnsAtOnce) rotation = heading;
      else if (walks) rotation = Math::Slerp(rotation, heading, std::min(tuning.FollowArmyRotationSpeed * step, 1.0f));
      return moved;
    }

    ArmyPose pose;
  };

  void OnCreate() override {
    query_ = WakeFor(QueryDesc()
                         .All<CFollowArmy, Translation, Rotation, CVisible, CArmyUnit>()
                         .None<CDead, CHittedBack, CHittedFly, CHittedMotionMoveBack, CMotionAttack, CEnterCity>());
  }

  void OnUpdate() override { RunJob<FollowJob>(query_, Entities()); }

  Query query_;
};
REGISTER_SYSTEM(SFollowArmy, .group = "TransformSystemGroup", .after = {"LocalToWorldSystem"});

}  // namespace ECS::Zarn
