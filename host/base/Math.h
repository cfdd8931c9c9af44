#pragma once
// The game's space: x right, y up, z forward (left-handed). Angles in degrees unless a name says otherwise.
#include <cmath>
#include <cstdint>
#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>
#include <optional>
#include <string_view>

namespace host {

using Vec2 = glm::vec2;
using Vec3 = glm::vec3;
using Vec4 = glm::vec4;
using Quat = glm::quat;
using Mat4 = glm::mat4;
inline constexpr Quat kNoRotation{1, 0, 0, 0};
inline Vec3 Abs(const Vec3& v) { return {std::fabs(v.x), std::fabs(v.y), std::fabs(v.z)}; }  // quicker than GLM's

// Red, green, blue, alpha from 0 to 1.
struct Color {
  float r = 1, g = 1, b = 1, a = 1;
  bool operator==(const Color&) const = default;
  Vec4 Vector() const { return {r, g, b, a}; }
};

// The same in bytes, as pixels and vertices hold it.
struct Color32 {
  uint8_t r = 255, g = 255, b = 255, a = 255;
  bool operator==(const Color32&) const = default;
};
inline Color32 ToColor32(const Color& c) {
  auto byte = [](float v) { return uint8_t(v <= 0 ? 0 : v >= 1 ? 255 : v * 255 + 0.5f); };
  return {byte(c.r), byte(c.g), byte(c.b), byte(c.a)};
}
inline Color ToColor(Color32 c) { return {c.r / 255.0f, c.g / 255.0f, c.b / 255.0f, c.a / 255.0f}; }
// "#" with 3, 4, 6 or 8 digits, or one of the common names in small letters.
std::optional<Color32> ParseColor(std::string_view text);

struct Rect {
  float x = 0, y = 0, width = 0, height = 0;
  float xMax() const { return x + width; }
  float yMax() const { return y + height; }
  Vec2 Center() const { return {x + width / 2, y + height / 2}; }
  bool Contains(Vec2 p) const { return p.x >= x && p.y >= y && p.x < xMax() && p.y < yMax(); }
  bool operator==(const Rect&) const = default;
};

struct Ray {
  Vec3 origin{0}, direction{0};
  Vec3 Point(float distance) const { return origin + direction * distance; }
};

// A box along the axes.
struct Bounds {
  Vec3 center{0}, extents{0};
  static Bounds Between(const Vec3& min, const Vec3& max) { return {(min + max) * 0.5f, (max - min) * 0.5f}; }
  Vec3 Min() const { return center - extents; }
  Vec3 Max() const { return center + extents; }
  Vec3 Size() const { return extents * 2.0f; }
  void Encapsulate(const Bounds& other) { *this = Between(glm::min(Min(), other.Min()), glm::max(Max(), other.Max())); }
  bool Contains(const Vec3& p) const { return glm::all(glm::lessThanEqual(glm::abs(p - center), extents)); }
  // The box around this one after `matrix`.
  Bounds Transformed(const Mat4& matrix) const;
};

// Turns about z, then x, then y.
Quat FromEuler(Vec3 degrees);
// From 0 to 360 each.
Vec3 ToEuler(const Quat& rotation);
// Looks along `forward`; none for a zero vector.
Quat LookRotation(Vec3 forward, Vec3 up = {0, 1, 0});
Mat4 Compose(const Vec3& position, const Quat& rotation, const Vec3& scale);

// The points where normal * point + distance is 0.
struct Plane {
  Vec3 normal{0, 1, 0};
  float distance = 0;
  // How far along the ray they meet; false where that is behind it, or never.
  bool Raycast(const Ray& ray, float& enter) const;
};

}  // namespace host
