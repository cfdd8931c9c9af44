#pragma once
// The points of paths and curves. Nodes of the world map carry them too.
#include "ecs/Ecs.h"

namespace ECS {

struct PathPoint {
  static constexpr int kInlineCapacity = 2;
  static PathPoint Create(float time, const Vec3& pos, const Quat& rot, float speed, bool ignoreHeight) {
    return {time, pos, rot, ignoreHeight, speed};
  }

  float Time = 0;  // of arrival; never falls along a path
  Vec3 Pos{0};
  Quat Rot = kNoRotation;     // heading of the segment that leaves here
  bool IgnoreHeight = false;  // keep Pos.y; else on the ground
  float MoveSpeed = 0;
};

// One for each PathPoint: it bends the segment that starts there.
struct Bezier3ControlPoint {
  static constexpr int kInlineCapacity = 0;

  bool Valid = false;
  bool ControlPoint1Valid = false;  // cubic; else quadratic
  Vec3 ControlPoint0{0}, ControlPoint1{0};
};

// Makes a CMoveTo one curve of any degree, on the ground.
struct BezierControlPoint {
  static constexpr int kInlineCapacity = 4;
  BezierControlPoint(const Vec3& value = Vec3(0)) : Value(value) {}

  Vec3 Value;
};

}  // namespace ECS
