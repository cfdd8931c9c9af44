#pragma once
#include <array>
#include <span>
#include <vector>

#include "host/base/Math.h"

namespace Utils {

// Curves, and turning toward things.
class MathEx {
 public:
  using Vec2 = host::Vec2;
  using Vec3 = host::Vec3;
  using Quat = host::Quat;

  // With one control point, despite the names. `t` may leave 0 to 1.
  static Vec3 CalculateCubicBezierPoint(float t, const Vec3& p0, const Vec3& p1, const Vec3& p2);
  static Vec3 CalculateCubicBezierPoint(float t, std::span<const Vec3, 3> points) {
    return CalculateCubicBezierPoint(t, points[0], points[1], points[2]);
  }
  static Vec3 cubicBezier(const Vec3& from, const Vec3& control, const Vec3& target, float t) {
    return CalculateCubicBezierPoint(t, from, control, target);
  }
  static Vec3 cubicBezier(std::span<const Vec3, 3> pt, float t) { return CalculateCubicBezierPoint(t, pt); }
  // With two of them.
  static Vec3 Bezier3(float t, const Vec3& p0, const Vec3& p1, const Vec3& p2, const Vec3& p3);
  // Through the first and the last of the first `count` points, toward the others; zero without any.
  static Vec3 BezierMany(float t, std::span<const Vec3> points, int count);
  static Vec2 BezierMany(float t, std::span<const Vec2> points, int count);
  static Vec3 cubicBezierMany(float t, std::span<const Vec3> points, int count) { return BezierMany(t, points, count); }
  static int Calc_combination_number(int n, int k);

  // The control point of an arc: `v` away from the middle, `h` times, in the frame of the way from p1 to p0.
  static Vec3 GetBezierCenterPoint(const Vec3& p0, const Vec3& p1, float h, const Vec3& v);
  // Stops `minDis` before p1 on the way from p0.
  static Vec3 CulFormToPoint(const Vec3& p1, const Vec3& p0, float minDis);
  // Each corner of the route, between a point before it and one behind it, to round it with a curve.
  static std::vector<std::array<Vec3, 3>> CalcTurnPointPaths(const Vec3& pos, std::span<const Vec3> route, float minDis);

  static bool IsNaN(const Vec3& v) { return glm::any(glm::isnan(v)); }
  static bool IsNaN(const host::Vec4& v) { return glm::any(glm::isnan(v)); }

  // In radians, of two directions of length 1 or of where two rotations look.
  static float angle(const Vec3& a, const Vec3& b);
  static float angle(const Quat& from, const Quat& to);
  // At `torque` radians a second.
  static Quat rotateTowards(const Quat& from, Quat to, float torque, float deltaTime);
  static Quat rotateTowards(const Quat& from, const Vec3& direction, float torque, float deltaTime);
};

}  // namespace Utils
