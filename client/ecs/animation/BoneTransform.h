#pragma once
#include "ecs/world/Math.h"

namespace ECS {

struct BoneTransform {
  static const BoneTransform Identity;
  static BoneTransform Mul(const BoneTransform& root, const BoneTransform& child) {
    return {root.Position + root.Scale * (root.Rotation * child.Position), root.Rotation * child.Rotation,
            root.Scale * child.Scale};
  }
  static BoneTransform Lerp(const BoneTransform& src, const BoneTransform& dst, float t) {
    return {src.Position + (dst.Position - src.Position) * t, Math::Slerp(src.Rotation, dst.Rotation, t),
            src.Scale + (dst.Scale - src.Scale) * t};
  }

  Vec3 Position{0};
  Quat Rotation = kNoRotation;
  Vec3 Scale{1};
};
inline const BoneTransform BoneTransform::Identity;

// A hand or a weapon's tip that others can follow: in the world, as it was last posed.
struct BoneTransformElement {
  static constexpr int kInlineCapacity = 2;
  BoneTransformElement SetValue(const BoneTransform& val) const { return {Name, val}; }

  FixedString32 Name;
  BoneTransform Value;
};

}  // namespace ECS
