#pragma once
// Where an entity of the default world is. "LocalToWorldSystem", in "TransformSystemGroup", makes the matrix from the
// other four, in chunks where one of them changed. "LateSimulationSystemGroup" ends that world's simulation.
#include "host/base/Math.h"
#include "host/entities/Entity.h"

namespace host::entities {

struct Translation {
  Vec3 Value{0};
};
struct Rotation {
  Quat Value{1, 0, 0, 0};
};
struct Scale {
  float Value = 1;
};
// Beside a Scale it counts only where its axes differ.
struct NonUniformScale {
  Vec3 Value{1};

  bool AxesDiffer() const { return std::fabs(Value.x - Value.y) > 0.01f || std::fabs(Value.x - Value.z) > 0.01f; }
};

// Zeros until it is first computed, so that nothing shows at the origin meanwhile.
struct LocalToWorld {
  Mat4 Value{0};

  Vec3 Right() const { return Value[0]; }
  Vec3 Up() const { return Value[1]; }
  Vec3 Forward() const { return Value[2]; }
  Vec3 Position() const { return Value[3]; }
  Vec3 TransformPoint(const Vec3& point) const { return Position() + TransformVector(point); }
  Vec3 TransformVector(const Vec3& v) const { return Right() * v.x + Up() * v.y + Forward() * v.z; }
  Quat Rotation() const { return LookRotation(Forward(), Up()); }
};

// The entity's matrix is not its own: the transform step leaves it alone.
struct Parent {
  Entity Value;

  void EntityFields(EntityVisitor visit) { visit(Value); }
};

}  // namespace host::entities
