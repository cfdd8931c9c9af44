/*
 * Evaluates curves, builds rotations from directions and tests segments, points and rays against
 * simple shapes. For a curve with any number of control points, CalcBezierCoefs must fill the
 * coefficients before BezierLerp reads them. The polygon tests judge sides by the sign of Cross,
 * so they depend on the clockwise order of the vertices. Rotations guard against directions too
 * short or too long to normalize.
 */
#include "ecs/world/Math.h"

#include <numbers>

#include "ecs/motion/PathPoint.h"
#include "host/base/Format.h"
#include "host/base/Log.h"
#include "host/base/Numbers.h"
#include "host/base/Vectors.h"
#include "host/entities/Transforms.h"
#include "util/math/MathEx.h"

namespace ECS {

const AffineX AffineX::Identity;

Vec3 Math::BezierLerp(const Vec3& p0, const Vec3& p1, const Vec3& p2, float t) {
  return Utils::MathEx::CalculateCubicBezierPoint(t, p0, p1, p2);
}

Vec3 Math::BezierLerp(const Vec3& p0, const Vec3& p1, const Vec3& p2, const Vec3& p3, float t) {
  return Utils::MathEx::Bezier3(t, p0, p1, p2, p3);
}

Vec3 Math::BezierLerp(const Vec3& srcPos, const Vec3& dstPos, std::span<const BezierControlPoint> refPoints,
                      std::span<const int32_t> coefs, float t) {
  // The size is checked first because subtracting 2 from a smaller unsigned size would wrap round.
  if (coefs.size() < 2 || refPoints.size() < coefs.size() - 2)
    throw std::invalid_argument("BezierLerp: too few points or coefficients");
  Vec3 sum(0);
  for (size_t i = 0, last = coefs.size() - 1; i <= last; ++i) {
    const Vec3& point = i == 0 ? srcPos : i == last ? dstPos : refPoints[i - 1].Value;
    // Each point is weighted by its coefficient, (1 - t)^(last - i) and t^i. Coefficients 1, 2, 1
    // at t = 0.5 give 0.25, 0.5, 0.25. As pow(0, 0) is 1, t = 0 and t = 1 land on the end points.
    sum += point * float(coefs[i] * std::pow(double(1 - t), double(last - i)) * std::pow(double(t), double(i)));
  }
  return sum;
}

void Math::CalcBezierCoefs(std::span<int32_t> coefs, int order) {
  if (std::ssize(coefs) < std::max(order, 2)) throw std::invalid_argument("CalcBezierCoefs: too little room");
  coefs[0] = coefs[1] = 1;
  for (int k = 2; k < order; ++k) {
    coefs[k] = 1;
    // Going from right to left keeps the left neighbour at its value from the previous row: 1, 2,
    // 1 becomes 1, 3, 3, 1.
    for (int j = k - 1; j > 0; --j) coefs[j] = host::WrapAdd(coefs[j], coefs[j - 1]);
  }
}

void Math::TestBezierCoefs() {
  std::array<int32_t, 16> coefs;
  std::string text = Format("TestBezierCoefs({0}):\n", coefs.size());
  for (int order = 3; order < std::ssize(coefs); ++order) {
    CalcBezierCoefs(coefs, order);
    text += Format("order({0}): ", order);
    for (int i = 0; i < order; ++i) text += Format("{0} ", coefs[i]);
    text += "\n";
  }
  host::Console::Write(host::LogType::Log, text);
}

Vec3 Math::GetBezierCenterPoint(const Vec3& p0, const Vec3& p1, float h, const Vec3& v) {
  // Points that coincide seen from above give no direction to build the arc's frame from.
  return SqrDistanceXZ(p0, p1) < 1e-6f ? p0 : Utils::MathEx::GetBezierCenterPoint(p0, p1, h, v);
}

Quat Math::LookRotationSafe(const Vec3& forward, const Vec3& up) { return glm::quat_cast(LookAxesSafe(forward, up)); }

Quat Math::Slerp(const Quat& from, Quat to, float t) { return host::Slerp(from, to, t); }

Quat Math::CalcRotation(const Vec3& dir, const Quat& defaultRot) {
  const float square = SqrLength(dir);
  // Written as a negation so that NaN also ends in the default rotation.
  if (!(square > Epsilon)) return defaultRot;
  // A level direction cannot be parallel to up, so it skips the guarded route. A vertical one
  // takes it and gets no rotation, not defaultRot.
  return dir.y == 0 && square < 1e35f ? host::LookRotation(dir, Up()) : LookRotationSafe(dir, Up());
}

bool Math::IntersectPolygon(const Vec2& p0, const Vec2& p1, std::span<const Vec2> verts, Vec2& hitPos) {
  hitPos = Vec2(0);
  Vec2 way = p1 - p0;
  // The part of the segment inside all edges so far, as fractions of its length. From (-1, 0.5) to
  // (1, 0.5) through the unit square at the origin, the left edge raises enter to 0.5, so the hit
  // is (0, 0.5). A start inside leaves enter at 0 and is itself the hit.
  float enter = 0, leave = 1;
  for (size_t i = 0; i < verts.size(); ++i) {
    const Vec2& a = verts[(i ? i : verts.size()) - 1];
    Vec2 edge = verts[i] - a;
    float den = Cross(way, edge), num = Cross(edge, p0 - a);
    if (std::fabs(den) < Epsilon) {
      // Parallel to this edge and outside it, the segment can never get in.
      if (num < 0) return false;
      continue;
    }
    if (den < 0) enter = std::max(enter, num / den);
    else leave = std::min(leave, num / den);
    if (enter > leave) return false;
  }
  hitPos = p0 + way * enter;
  return true;
}

bool Math::IntersectPolygon(const Vec3& p0, const Vec3& p1, std::span<const Vec2> verts, Vec3& hitPos) {
  Vec2 hit;
  bool hits = IntersectPolygon(Vec2(p0.x, p0.z), Vec2(p1.x, p1.z), verts, hit);
  hitPos = hits ? Vec3(hit.x, p0.y, hit.y) : Vec3(0);
  return hits;
}

bool Math::IsInPolygon(const Vec2& p, const Vec2& center, float radius, std::span<const Vec2> verts) {
  // A cheap rejection before the edge tests. The circle must enclose the polygon, or points inside
  // it would be refused.
  if (glm::dot(p - center, p - center) > radius * radius) return false;
  for (size_t i = 0; i < verts.size(); ++i) {
    const Vec2& a = verts[(i ? i : verts.size()) - 1];
    if (Cross(a - verts[i], a - p) < 0) return false;
  }
  return true;
}

bool Math::RaycastSphere(const Vec3& origin, const Vec3& dir, const Vec3& center, float radius, float& distsq) {
  distsq = SqrLength(center - origin);
  float along = glm::dot(dir, center - origin);
  // `dir` must have unit length. A center 5 ahead and 1 aside gives distsq 26 and along 5, leaving
  // 1 to compare with the squared radius. For a center behind, the origin is the nearest point.
  // distsq stays the squared distance to the center, hit or not.
  return (along < 0 ? distsq : distsq - along * along) < radius * radius;
}

float Math::ApplyLerpFunction(ELerpFunction e, float t) {
  constexpr float kQuarterTurn = std::numbers::pi_v<float> / 2;
  switch (e) {
    case ELerpFunction::Sin: return std::sin(t * kQuarterTurn);
    case ELerpFunction::Cos: return 1 - std::cos(t * kQuarterTurn);
    case ELerpFunction::Exp2: return t * t;
    case ELerpFunction::Exp3: return t * t * t;
    default: return t;
  }
}

bool Math::IsNonUniformScale(const Vec3& s) { return NonUniformScale{s}.AxesDiffer(); }

void Math::CalcMatrixRS(const Mat4& mat, Quat& r, float& s) {
  // The scale is read from the z axis alone, so it stands for the whole matrix only when scaling
  // is uniform. A vanishing axis gives scale 0 and no rotation.
  float square = SqrLength(mat[2]);
  r = square < Epsilon ? kNoRotation : LookRotationSafe(mat[2], mat[1]);
  s = square < Epsilon ? 0 : std::sqrt(square);
}

}  // namespace ECS
