#pragma once
// Small arithmetic on directions, rotations and parts of a whole.
#include <algorithm>

#include "host/base/Math.h"

namespace host {

inline constexpr Vec3 kRight{1, 0, 0}, kUp{0, 1, 0}, kForward{0, 0, 1};

inline float Clamp01(float value) { return std::clamp(value, 0.0f, 1.0f); }
// For limits that come from data: where they cross, the upper one holds.
inline float Limit(float value, float low, float high) { return std::min(std::max(value, low), high); }

template <int N>
float SqrLength(const glm::vec<N, float>& v) {
  return glm::dot(v, v);
}
// As far as anybody can see.
template <int N>
bool Same(const glm::vec<N, float>& a, const glm::vec<N, float>& b) {
  return SqrLength(a - b) < 1e-10f;
}
inline bool Same(const Quat& a, const Quat& b) { return glm::dot(a, b) > 0.999999f; }
inline bool IsNan(const Vec3& v) { return std::isnan(v.x) || std::isnan(v.y) || std::isnan(v.z); }

// Zero for one that is too short to have a direction.
template <int N>
glm::vec<N, float> Normalized(const glm::vec<N, float>& v) {
  float length = glm::length(v);
  return length > 1e-5f ? v / length : glm::vec<N, float>(0);
}
inline Vec3 Flat(const Vec3& v) { return {v.x, 0, v.z}; }
inline Vec3 ForwardOf(const Quat& rotation) { return Normalized(rotation * kForward); }

// The short way round, at an even pace.
inline Quat Slerp(const Quat& from, Quat to, float t) {
  float cosine = glm::dot(from, to);
  if (cosine < 0) {
    cosine = -cosine;
    to = -to;
  }
  if (cosine >= 0.9995f) return glm::normalize(from * (1 - t) + to * t);
  float angle = std::acos(cosine);
  return (from * std::sin(angle * (1 - t)) + to * std::sin(angle * t)) / std::sqrt(1 - cosine * cosine);
}
// The short way round, a little faster in the middle; `t` counts from 0 to 1.
inline Quat Mix(const Quat& from, const Quat& to, float t) {
  t = Clamp01(t);
  return glm::normalize(from * (1 - t) + to * (glm::dot(from, to) < 0 ? -t : t));
}
inline Color Mix(const Color& from, const Color& to, float t) {
  Vec4 mixed = from.Vector() + (to.Vector() - from.Vector()) * t;
  return {mixed.r, mixed.g, mixed.b, mixed.a};
}

// Cuts the stretch of the ray from `enter` to `leave` down to what lies in the box; false where nothing is left.
inline bool ClipToBox(const Ray& ray, const Vec3& min, const Vec3& max, float& enter, float& leave) {
  for (int i = 0; i < 3; ++i) {
    if (ray.direction[i] == 0) {
      if (!(ray.origin[i] >= min[i] && ray.origin[i] <= max[i])) return false;
      continue;
    }
    float a = (min[i] - ray.origin[i]) / ray.direction[i], b = (max[i] - ray.origin[i]) / ray.direction[i];
    if (std::isnan(a + b)) return false;
    enter = std::max(enter, std::min(a, b));
    leave = std::min(leave, std::max(a, b));
    if (!(enter <= leave)) return false;
  }
  return true;
}

}  // namespace host
