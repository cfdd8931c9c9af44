#pragma once
// The game's space: x right, y up, z forward (left-handed). Angles in degrees unless a name says otherwise.
#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>

namespace host {

using Vec2 = glm::vec2;
using Vec3 = glm::vec3;
using Vec4 = glm::vec4;
using Quat = glm::quat;
using Mat4 = glm::mat4;
// Red, green, blue, alpha from 0 to 1.
struct Color {
  float r = 1, g = 1, b = 1, a = 1;
  bool operator==(const Color&) const = default;
  Vec4 Vector() const { return {r, g, b, a}; }
};

struct Rect {
  float x = 0, y = 0, width = 0, height = 0;
  float xMax() const { return x + width; }
  float yMax() const { return y + height; }
  Vec2 Center() const { return {x + width / 2, y + height / 2}; }
  bool Contains(Vec2 p) const { return p.x >= x && p.y >= y && p.x < xMax() && p.y < yMax(); }
  bool operator==(const Rect&) const = default;
};

// Turns about z, then x, then y.
Quat FromEuler(Vec3 degrees);
// From 0 to 360 each.
Vec3 ToEuler(const Quat& rotation);
// Looks along `forward`; none for a zero vector.
Quat LookRotation(Vec3 forward, Vec3 up = {0, 1, 0});
Mat4 Compose(const Vec3& position, const Quat& rotation, const Vec3& scale);

}  // namespace host
