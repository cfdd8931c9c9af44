#pragma once
#include <vector>

#include "ecs/motion/PathPoint.h"
#include "util/math/BezierPath.h"

namespace ECS::Zarn {

// A curved road in the direction in which it is travelled.
struct BlobBezierPath {
  struct PathPoint {
    Vec3 Pos{0};
    float Distance = 0;  // from the start
  };

  int64_t Id = 0;
  float TotalDistance = 0;
  std::vector<PathPoint> PathPoints;
  std::vector<Bezier3ControlPoint> ControlPoints;  // of the curve that starts at each
  Vec3 StartPos{0}, EndPos{0};

  static BlobBezierPath Create(const Utils::BezierPathBase& section, bool isReverse);
  static int64_t GetId(int32_t id, bool isReverse) { return int64_t(isReverse) << 32 | uint32_t(id); }
};

// By the section's id: one that changes later keeps what it was. Main thread only.
struct BezierPathCache {
  // Good until Clear.
  static const BlobBezierPath* GetOrAddPath(const Utils::BezierPathBase& section, bool isReverse);
  static void Clear();
};

}  // namespace ECS::Zarn
