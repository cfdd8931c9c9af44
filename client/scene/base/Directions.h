#pragma once
#include "host/base/Math.h"

namespace Velkin::Scenes::Base {

inline constexpr host::Vec3 kRight{1, 0, 0}, kUp{0, 1, 0}, kForward{0, 0, 1};
inline constexpr host::Quat kNoTurn{1, 0, 0, 0};

// Zero for one that is too short to have a direction.
template <class Vector>
Vector Normalized(const Vector& v) {
  float length = glm::length(v);
  return length > 1e-5f ? v / length : Vector(0);
}

inline host::Vec3 Flat(const host::Vec3& v) { return {v.x, 0, v.z}; }

}  // namespace Velkin::Scenes::Base
