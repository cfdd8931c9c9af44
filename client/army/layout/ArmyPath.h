#pragma once
// Turns the server's routes into timed paths, so that marching is no more than moving a clock on. Main thread only.
#include <span>

#include "ecs/Ecs.h"

namespace Velkin::BigSceneFx {
class MarchPath;
}

namespace ECS::Zarn {

struct BPVector3;

class ArmyPath {
 public:
  // From where the army stands, through the points from `routeIndex` on that lie ahead. Unless `dontFixPos`, an army of
  // several units heads for where it should be by now, and ends with its centre on the last point.
  // Where no way is left, it keeps the path that it has.
  static void SetupArmyPath(Entity armyEntity, std::span<const BPVector3> routePosList, int32_t routeIndex, bool pause,
                            float vehicleOffset, bool dontFixPos);
  static bool SetupNodeMarchPath(Entity entity, const Velkin::BigSceneFx::MarchPath& marchPath, EntityManager& entityManager);
  static void ClearArmyPath(Entity army);
  // Seconds from one server time to another; never below 0.
  static float CalcDuration(int64_t ms0, int64_t ms1);
};

}  // namespace ECS::Zarn
