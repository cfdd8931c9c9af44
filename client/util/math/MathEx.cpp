/*
 * Evaluates Bezier curves, finds the points that round off a route, and turns rotations by limited
 * steps. BezierMany weighs any number of points itself, while the fixed forms go to the shared
 * spline helper. Distances along a route ignore height. Turning first measures the angle between
 * two looking directions and then covers the share of it that fits into the time given.
 */
#include "util/math/MathEx.h"

#include <algorithm>
#include <cmath>

#include "host/base/Numbers.h"
#include "host/base/Splines.h"
#include "host/base/Vectors.h"
#include "util/math/MathUtil.h"

using namespace host;

namespace Utils {
namespace {

template <class V>
V BezierOfMany(float t, std::span<const V> points, int count) {
  V sum(0);
  double choices = 1;  // n over i
  int n = count - 1;
  for (int i = 0; i <= n; ++i) {
    // pow(0, 0) is 1, so t = 0 gives exactly the first point and t = 1 the last.
    sum += points[size_t(i)] * float(choices * std::pow(1.0 - t, n - i) * std::pow(double(t), i));
    // Leads from one binomial to the next without factorials: for n = 3 it runs 1, 3, 3, 1.
    choices = choices * (n - i) / (i + 1);
  }
  return sum;
}

Vec3 Level(const Vec3& v) { return Normalized(Flat(v)); }

}  // namespace

Vec3 MathEx::CalculateCubicBezierPoint(float t, const Vec3& p0, const Vec3& p1, const Vec3& p2) { return Bezier(t, p0, p1, p2); }

Vec3 MathEx::Bezier3(float t, const Vec3& p0, const Vec3& p1, const Vec3& p2, const Vec3& p3) { return Bezier(t, p0, p1, p2, p3); }

Vec3 MathEx::BezierMany(float t, std::span<const Vec3> points, int count) {
  // `count` must not exceed the number of points. A negative one counts as 0.
  return BezierOfMany(t, points.first(size_t(std::max(count, 0))), count);
}
Vec2 MathEx::BezierMany(float t, std::span<const Vec2> points, int count) {
  return BezierOfMany(t, points.first(size_t(std::max(count, 0))), count);
}

int MathEx::Calc_combination_number(int n, int k) {
  std::vector<int32_t> row(size_t(n) + 1, 1);
  // Pascal's triangle in a single row. j runs downward so that row[j - 1] still belongs to the row
  // before: 1 3 3 1 becomes 1 4 6 4 1.
  for (int i = 1; i <= n; ++i)
    for (int j = i - 1; j > 0; --j) row[size_t(j)] = WrapAdd(row[size_t(j)], row[size_t(j) - 1]);
  return row.at(size_t(k));
}

Vec3 MathEx::GetBezierCenterPoint(const Vec3& p0, const Vec3& p1, float h, const Vec3& v) {
  return (p0 + p1) * 0.5f + LookRotation(Level(p0 - p1)) * v * h;
}

Vec3 MathEx::CulFormToPoint(const Vec3& p1, const Vec3& p0, float minDis) {
  return minDis < MathUtil::DistanceTo(p1, p0, true) ? p1 - Level(p1 - p0) * minDis : p0;
}

std::vector<std::array<Vec3, 3>> MathEx::CalcTurnPointPaths(const Vec3& pos, std::span<const Vec3> route, float minDis) {
  std::vector<std::array<Vec3, 3>> corners;
  for (size_t i = 0; i + 1 < route.size(); ++i) {
    const Vec3 &previous = i ? route[i - 1] : pos, &corner = route[i], &next = route[i + 1];
    // Half a leg at most, so that the curves of neighbouring corners cannot overlap. With legs of
    // 4 and 10 and a minDis of 3, both points lie 2 from the corner.
    minDis = std::min({MathUtil::DistanceTo(previous, corner, true) / 2, MathUtil::DistanceTo(corner, next, true) / 2, minDis});
    corners.push_back({corner - Level(corner - previous) * minDis, corner, corner - Level(corner - next) * minDis});
  }
  return corners;
}

float MathEx::angle(const Vec3& a, const Vec3& b) {
  double cosine = glm::dot(a, b);  // a little beyond 1 at times
  return std::isnan(cosine) ? 0 : float(std::acos(std::clamp(cosine, -1.0, 1.0)));
}
// Roll is not measured: rotations that look the same way are 0 apart, and rotateTowards then
// returns the target at once.
float MathEx::angle(const Quat& from, const Quat& to) { return angle(from * Vec3(0, 0, 1), to * Vec3(0, 0, 1)); }

Quat MathEx::rotateTowards(const Quat& from, Quat to, float torque, float deltaTime) {
  float turn = angle(from, to);
  if (!(turn > 0.01f)) return to;
  float need = turn / torque;
  if (need <= deltaTime) return to;
  // A turn of 1 radian at a torque of 2 needs 0.5 seconds, so a step of 0.1 covers a fifth of it.
  return Slerp(from, to, deltaTime / need);
}

Quat MathEx::rotateTowards(const Quat& from, const Vec3& direction, float torque, float deltaTime) {
  return rotateTowards(from, LookRotation(direction), torque, deltaTime);
}

}  // namespace Utils
