#pragma once
// Small arithmetic that camera, light and visuals share.
#include <algorithm>

#include "host/base/Math.h"

namespace Velkin::BigSceneFx {

using host::Quat;
using host::Vec2;
using host::Vec3;
using host::Vec4;

namespace ViewMath {

inline constexpr Quat kIdentity{1, 0, 0, 0};

inline float SqrLength(const Vec3& v) { return glm::dot(v, v); }
inline bool IsNan(const Vec3& v) { return std::isnan(v.x) || std::isnan(v.y) || std::isnan(v.z); }
inline bool Same(const Vec3& a, const Vec3& b) { return SqrLength(a - b) < 1e-10f; }
inline bool Same(const Quat& a, const Quat& b) { return glm::dot(a, b) > 0.999999f; }
inline float Clamp01(float value) { return std::clamp(value, 0.0f, 1.0f); }
// For limits that come from data: where they cross, the upper one holds.
inline float Limit(float value, float low, float high) { return std::min(std::max(value, low), high); }

// Zero for next to nothing.
inline Vec3 Unit(const Vec3& v) {
  float length = glm::length(v);
  return length > 1e-5f ? v / length : Vec3(0);
}
inline Vec3 ForwardOf(const Quat& rotation) { return Unit(rotation * Vec3(0, 0, 1)); }

// The short way round; `t` counts from 0 to 1.
inline Quat Blend(const Quat& from, const Quat& to, float t) {
  t = Clamp01(t);
  return glm::normalize(from * (1 - t) + to * (glm::dot(from, to) < 0 ? -t : t));
}
inline host::Color Blend(const host::Color& from, const host::Color& to, float t) {
  Vec4 mixed = from.Vector() + (to.Vector() - from.Vector()) * t;
  return {mixed.r, mixed.g, mixed.b, mixed.a};
}

}  // namespace ViewMath
}  // namespace Velkin::BigSceneFx
