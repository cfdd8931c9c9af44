/*
 * Builds the path a node follows from its route points, giving headings to straight legs and
 * putting in the points of a cached road where SubBeziers has one. Execute fills two lists that
 * run in step, and Store copies them to the entity.
 */
#include "worldmap/scene/paths/JobSmoothPath.h"

#include "ecs/world/Math.h"
#include "worldmap/scene/Const.h"

namespace ECS::Zarn {

void JobSmoothPath::Execute() {
  SmoothedPathPoints.clear();
  ControlPoints.clear();
  IsBezier = false;
  auto put = [&](PathPoint point, const Quat& heading, const Bezier3ControlPoint& curve = {}) {
    point.Rot = heading;
    SmoothedPathPoints.push_back(point);
    ControlPoints.push_back(curve);
  };
  auto repeats = [&](size_t i) {
    return Velkin::BigSceneFx::GroundDistanceSqr(PathPoints[i].Pos, PathPoints[i + 1].Pos) < MinRotLimit;
  };

  Quat heading = kNoRotation;
  // SubBeziers is also read at i + 1, so it needs an entry for the last point too.
  for (size_t i = 0; i + 1 < PathPoints.size(); ++i) {
    const PathPoint &point = PathPoints[i], &next = PathPoints[i + 1];
    if (const BlobBezierPath* road = SubBeziers[i]) {
      IsBezier = true;
      for (size_t k = 0; k < road->PathPoints.size(); ++k) {
        // Time is shared out by distance: 3 along a road of 12, on a leg from 10 to 20, gives
        // 12.5. The lower limit avoids dividing by zero.
        float part = road->PathPoints[k].Distance / std::max(road->TotalDistance, 0.001f);
        put({.Time = point.Time + part * (next.Time - point.Time),
             .Pos = road->PathPoints[k].Pos,
             .IgnoreHeight = point.IgnoreHeight},
            kNoRotation, road->ControlPoints[k]);
      }
    } else if (!repeats(i)) {
      heading = Math::CalcRotationXZ(point.Pos, next.Pos, heading);
      put(point, heading);
      if (point.MoveSpeed == next.MoveSpeed && !SubBeziers[i + 1] && i + 2 < PathPoints.size() && repeats(i + 1)) ++i;
    }
  }
  // No leg starts here, so the heading of the last straight one is kept.
  if (!PathPoints.empty()) put(PathPoints.back(), heading);
}

void JobSmoothPath::Store(host::entities::EntityManager& entities, host::entities::Entity entity) const {
  auto fill = [&]<class T>(const std::vector<T>& elements) {
    auto buffer = entities.AddBuffer<T>(entity);
    buffer.Clear();
    buffer.AddRange(elements);
  };
  fill(SmoothedPathPoints);
  // Control points left from an earlier path would not match the new points.
  if (IsBezier) fill(ControlPoints);
  else entities.RemoveComponent<Bezier3ControlPoint>(entity);
}

}  // namespace ECS::Zarn
