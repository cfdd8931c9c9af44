/*
 * Fits each marker to the army that it follows, by copying the centre and radius of the army's
 * fighting or standing bounds on every update, and removes the marker once its target has no
 * CArmy.
 */
#include "army/systems/SArmyBounds.h"

#include "army/components/ArmyParts.h"
#include "army/systems/UnitJob.h"

namespace ECS::Zarn {

REGISTER_SYSTEM(SArmyBounds, .group = "SimulateSystemGroup", .automatic = false);

void SArmyBounds::OnCreate() { query_ = WakeFor(QueryDesc().All<CArmyBounds, CFollowOnGround, Scale>()); }

void SArmyBounds::OnUpdate() {
  query_.ParallelForEach([&commands = NextFrameCommands(), &entities = std::as_const(Entities())](
                             Entity marker, SortKey key, CFollowOnGround& follow, Scale& scale) {
    const CArmy* army = entities.Find<CArmy>(follow.Target);
    // Entities can't be destroyed during the parallel walk, so this is queued.
    if (!army) return commands.Writer(key).DestroyEntity(marker);
    const BoundingSphere& bounds = army->State == EArmyState::Fight ? army->FightBounding : army->StandBounding;
    follow.LocalPosition = bounds.Center;
    scale.Value = bounds.Radius;
  });
}

}  // namespace ECS::Zarn
