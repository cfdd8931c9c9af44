/*
 * Rotations, transforms, boxes and planes on top of GLM. FromEuler and ToEuler must agree on the
 * order of the turns, y * x * z, where the rightmost acts first.
 */
#include "host/base/Math.h"

namespace host {

Quat FromEuler(Vec3 degrees) {
  Vec3 half = glm::radians(degrees) * 0.5f;
  Quat x(std::cos(half.x), std::sin(half.x), 0, 0), y(std::cos(half.y), 0, std::sin(half.y), 0),
      z(std::cos(half.z), 0, 0, std::sin(half.z));
  return y * x * z;
}

Vec3 ToEuler(const Quat& q) {
  glm::mat3 m = glm::mat3_cast(q);
  // With R = Ry Rx Rz: the third column is (cx sy, -sx, cx cy).
  float sinX = glm::clamp(-m[2][1], -1.0f, 1.0f);
  Vec3 angles;
  angles.x = std::asin(sinX);
  // Near 90 degrees up or down, y and z turn about the same line and can't be told apart; y then
  // takes the whole turn and z is 0.
  if (std::abs(sinX) < 0.99999f) {
    angles.y = std::atan2(m[2][0], m[2][2]);
    angles.z = std::atan2(m[0][1], m[1][1]);
  } else {
    angles.y = std::atan2(-m[0][2], m[0][0]);
    angles.z = 0;
  }
  angles = glm::degrees(angles);
  for (int i = 0; i < 3; ++i) {
    if (angles[i] < 0) angles[i] += 360;
    // A tiny negative angle plus 360 can round to 360 itself, which becomes 0 here.
    if (angles[i] >= 360) angles[i] -= 360;
  }
  return angles;
}

Quat LookRotation(Vec3 forward, Vec3 up) {
  float length = glm::length(forward);
  if (length < 1e-6f) return Quat(1, 0, 0, 0);
  // Nearly all that turns does so on level ground.
  if (forward.y == 0 && up.x == 0 && up.z == 0 && up.y > 1e-6f) {
    // Half-angle formulas without a sine or cosine. Of two equal forms the one that doesn't
    // subtract nearly equal numbers is taken: straight back, (0, 0, -1), gives w 0 and y 2, scaled
    // to a half turn.
    const float w = forward.z >= 0 ? length + forward.z : forward.x, y = forward.z >= 0 ? forward.x : length - forward.z;
    const float scale = 1 / std::sqrt(w * w + y * y);
    return Quat(w * scale, 0, y * scale, 0);
  }
  Vec3 z = forward / length, x = glm::cross(up, z);
  // `up` is zero or in line with `forward`, so another reference takes its place; looking straight
  // up or down, x stays (1, 0, 0).
  if (glm::dot(x, x) < 1e-12f) x = glm::cross(std::abs(z.y) > 0.9f ? Vec3(0, 0, z.y > 0 ? -1 : 1) : Vec3(0, 1, 0), z);
  x = glm::normalize(x);
  return glm::normalize(glm::quat_cast(glm::mat3(x, glm::cross(z, x), z)));
}

// Scales first, then turns, then moves. `q` must have unit length.
Mat4 Compose(const Vec3& p, const Quat& q, const Vec3& s) {
  float xx = q.x * q.x * 2, yy = q.y * q.y * 2, zz = q.z * q.z * 2, xy = q.x * q.y * 2, xz = q.x * q.z * 2, yz = q.y * q.z * 2,
        wx = q.w * q.x * 2, wy = q.w * q.y * 2, wz = q.w * q.z * 2;
  return Mat4((1 - yy - zz) * s.x, (xy + wz) * s.x, (xz - wy) * s.x, 0,  //
              (xy - wz) * s.y, (1 - xx - zz) * s.y, (yz + wx) * s.y, 0,  //
              (xz + wy) * s.z, (yz - wx) * s.z, (1 - xx - yy) * s.z, 0,  //
              p.x, p.y, p.z, 1);
}

Bounds Bounds::Transformed(const Mat4& m) const {
  Vec3 x(m[0]), y(m[1]), z(m[2]);
  // Absolute columns add up the farthest reach on each axis: a quarter turn about z makes extents
  // (1, 2, 3) into (2, 1, 3).
  return {Vec3(m * Vec4(center, 1)), Abs(x) * extents.x + Abs(y) * extents.y + Abs(z) * extents.z};
}

bool Plane::Raycast(const Ray& ray, float& enter) const {
  float slope = glm::dot(ray.direction, normal);
  // From 5 above the ground straight down, slope is -1 and `enter` 5. A parallel ray gets 0 and so
  // counts as a miss, as does one that starts on the plane.
  enter = std::abs(slope) < 1e-6f ? 0 : -(glm::dot(ray.origin, normal) + distance) / slope;
  return enter > 0;
}

}  // namespace host
