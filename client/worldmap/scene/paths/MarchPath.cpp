/*
 * Places a march at the server's present time, working from the arrival times on its route instead
 * of stored progress. The member function passes its own route, index and speed to the static one,
 * which finds the point being approached and steps back from it by the time left.
 */
#include "worldmap/scene/paths/MarchPath.h"

#include "facade/BigScene.h"
#include "game/TimeMod.h"

namespace Velkin::BigSceneFx {

Vec3 MarchPath::CalculatePosition(bool calcHeight) {
  // The flag goes by reference and comes back false from a curve, so the ground may be asked only
  // after this call.
  Vec3 position = CalculatePosition(_routePostList, CurRouteIndex, SyncPos, calcHeight, Speed);
  if (calcHeight) Facade::Common::GetHeight(position);
  return position;
}

Vec3 MarchPath::CalculatePosition(std::span<const ECS::Zarn::BPVector3> route, int& routeIndex, const Vec3& syncPos,
                                  bool& calcHeight, float defaultSpeed) {
  if (route.empty()) return syncPos;
  int64_t now = SlgGame::TimeMod::Inst().GetServerTimeMS();
  if (now >= route.back().reachTime) return route.back().pos;

  // The last point is still ahead here, so the search ends inside the route.
  size_t index = 0;
  while (route[index].reachTime < now) ++index;
  routeIndex = int(index);
  const auto &next = route[index], *previous = index ? &route[index - 1] : nullptr;
  if (now == next.reachTime) return next.pos;

  auto remaining = float(std::nearbyint((double(next.reachTime) - double(now)) * 0.001 * 100) / 100);
  if (previous && previous->bezier) {
    calcHeight = false;
    // With 4 of 10 seconds left this is 0.4: a forward road is at 0.6, a reversed one at 0.4.
    // Without a duration the leg counts as finished.
    float left = previous->duration > 0 ? std::min(remaining / previous->duration, 1.0f) : 0;
    return previous->bezier->GetPositionByMovePercent(previous->bezierReverse ? left : 1 - left);
  }
  Vec3 back = (previous ? previous->pos : syncPos) - next.pos;
  back.y = 0;
  float length = glm::length(back);
  return length > 1e-5f ? next.pos + back / length * remaining * (next.speed > 0 ? next.speed : defaultSpeed) : next.pos;
}

}  // namespace Velkin::BigSceneFx
