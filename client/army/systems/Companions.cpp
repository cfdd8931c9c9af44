// What keeps to an army's centre: its icon, and an army that is glued to it.
#include "army/components/ArmyMoves.h"
#include "army/components/ArmyParts.h"
#include "army/queries/ArmyHelper.h"
#include "army/systems/UnitJob.h"

namespace ECS::Zarn {

class SArmyIcon : public System {
  void OnCreate() override { query_ = WakeFor(QueryDesc().All<CArmyIcon, Rotation, Translation>()); }

  void OnUpdate() override {
    query_.ParallelForEach(
        [&entities = std::as_const(Entities()), delta = WorldDeltaTime()](const CArmyIcon& icon, Translation& at, Rotation& turn) {
          // An army without a matrix or a CArmy leaves the icon at its last place, where it goes
          // on turning.
          if (entities.HasComponent<LocalToWorld>(icon.Army) && entities.HasComponent<CArmy>(icon.Army))
            at.Value = ArmyHelper::GetArmyCenter(icon.Army, entities);
          // The spin is about the icon's own up axis. Without normalizing, small errors would add
          // up over the frames.
          turn.Value = glm::normalize(turn.Value * glm::angleAxis(icon.RotateSpeed * delta, Math::Up()));
        });
  }

  Query query_;
};
REGISTER_SYSTEM(SArmyIcon, .group = "SimulateSystemGroup");

class SGluing : public System {
  void OnCreate() override { query_ = WakeFor(QueryDesc().All<CArmy, Translation, Rotation, CGluing>()); }

  void OnUpdate() override {
    query_.ParallelForEach(
        [&entities = std::as_const(Entities())](const CArmy& army, const CGluing& gluing, Translation& at, Rotation& turn) {
          ArmyPose other;
          if (!other.Find(army.TargetArmy, entities)) return;
          turn.Value = other.rotation;
          // Lays the two centres on each other and adds Offset along the world's axes. Without
          // rotation or Offset, a centre at z = -1 in the other army and at z = -3 in this one
          // puts this army 2 ahead of the other.
          at.Value = gluing.Offset + other.position +
                     other.rotation * (other.army->GetBoundingSphere().Center - army.GetBoundingSphere().Center);
        });
  }

  Query query_;
};
REGISTER_SYSTEM(SGluing, .group = "TransformSystemGroup", .after = {"LocalToWorldSystem"});

}  // namespace ECS::Zarn
