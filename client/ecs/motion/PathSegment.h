#pragma once
#include "ecs/motion/PathPoint.h"
#include "ecs/world/Math.h"

namespace ECS {

// The way from one point of a path to the next.
struct PathSegment {
  PathSegment(std::span<const PathPoint> path, std::span<const Bezier3ControlPoint> curves, size_t index)
      : from(path[index]), to(path[index + 1]), curve(index < curves.size() && curves[index].Valid ? &curves[index] : nullptr) {}

  // One that takes no time is at its end.
  Vec3 PositionAt(float time) const {
    float gap = to.Time - from.Time, t = gap > 0.001f ? (time - from.Time) / gap : 1;
    if (!curve) return from.Pos + (to.Pos - from.Pos) * t;
    return curve->ControlPoint1Valid ? Math::BezierLerp(from.Pos, curve->ControlPoint0, curve->ControlPoint1, to.Pos, t)
                                     : Math::BezierLerp(from.Pos, curve->ControlPoint0, to.Pos, t);
  }

  const PathPoint &from, &to;
  const Bezier3ControlPoint* curve;  // none where it is straight
};

}  // namespace ECS
