#pragma once
// Geometry for entity systems. All but CalcFrustumPlanes and TestBezierCoefs may be called from jobs.
#include <array>
#include <span>

#include "ecs/Ecs.h"

namespace ECS {

struct BezierControlPoint;

enum class ELerpFunction : int32_t { Linear, Sin, Cos, Exp2, Exp3, Num };

class Math {
 public:
  static constexpr float Epsilon = 1e-10f;

  static constexpr Vec3 Up() { return {0, 1, 0}; }
  static constexpr Vec3 Down() { return {0, -1, 0}; }
  static constexpr Vec3 Right() { return {1, 0, 0}; }
  static constexpr Vec3 Left() { return {-1, 0, 0}; }
  static constexpr Vec3 Forward() { return {0, 0, 1}; }
  static constexpr Vec3 Back() { return {0, 0, -1}; }

  static Vec3 BezierLerp(const Vec3& p0, const Vec3& p1, const Vec3& p2, float t);
  static Vec3 BezierLerp(const Vec3& p0, const Vec3& p1, const Vec3& p2, const Vec3& p3, float t);
  // `coefs` are those of CalcBezierCoefs, two more than there are control points.
  static Vec3 BezierLerp(const Vec3& srcPos, const Vec3& dstPos, std::span<const BezierControlPoint> refPoints,
                         std::span<const int32_t> coefs, float t);
  // A row of Pascal's triangle, of `order` numbers and two at least.
  static void CalcBezierCoefs(std::span<int32_t> coefs, int order);
  static void TestBezierCoefs();
  // The control point of an arc: `v` away from the middle, `h` times, in the frame of the level way from p1 to p0.
  static Vec3 GetBezierCenterPoint(const Vec3& p0, const Vec3& p1, float h, const Vec3& v);

  // No rotation where either direction is degenerate, or they are parallel.
  static Quat LookRotationSafe(const Vec3& forward, const Vec3& up);
  // The same as its three axes.
  static glm::mat3 LookAxesSafe(const Vec3& forward, const Vec3& up) {
    auto usable = [](float square) { return square > 1e-35f && square < 1e35f; };
    float forwardSquare = SqrLength(forward), upSquare = SqrLength(up);
    Vec3 x = glm::cross(up, forward);
    float sideSquare = SqrLength(x);
    if (!usable(forwardSquare) || !usable(upSquare) || !usable(sideSquare)) return glm::mat3(1);
    Vec3 z = forward * (1 / std::sqrt(forwardSquare));
    x *= 1 / std::sqrt(sideSquare);
    return {x, glm::cross(z, x), z};
  }
  // The short way round.
  static Quat Slerp(const Quat& from, Quat to, float t);
  static Quat CalcRotation(const Vec3& dir, const Quat& defaultRot);
  static Quat CalcRotationXZ(const Vec3& dir, const Quat& defaultRot) { return CalcRotation({dir.x, 0, dir.z}, defaultRot); }
  static Quat CalcRotationXZ(const Vec3& p0, const Vec3& p1, const Quat& defaultRot) { return CalcRotationXZ(p1 - p0, defaultRot); }

  static float SqrLength(const Vec3& v) { return v.x * v.x + v.y * v.y + v.z * v.z; }
  static float SqrDistanceXZ(const Vec3& p0, const Vec3& p1) { return SqrLength({p1.x - p0.x, 0, p1.z - p0.z}); }
  static float DistanceXZ(const Vec3& p0, const Vec3& p1) { return RootOrZero(SqrDistanceXZ(p0, p1)); }
  static float Distance(const Vec3& p0, const Vec3& p1) { return RootOrZero(SqrLength(p1 - p0)); }
  // Never 0.
  static float LengthSafe(const Vec3& v) { return std::sqrt(SqrLength(v) >= Epsilon ? SqrLength(v) : Epsilon); }
  // Zero where it is too short to have a direction.
  static Vec3 NormalizeSafe(const Vec3& v) { return SqrLength(v) > 1.17549435e-38f ? v * (1 / std::sqrt(SqrLength(v))) : Vec3(0); }
  static float Cross(const Vec2& u, const Vec2& v) { return u.y * v.x - u.x * v.y; }

  // Polygons are convex, and go clockwise with x to the right and y up. `hitPos` is where the segment enters.
  static bool IntersectPolygon(const Vec2& p0, const Vec2& p1, std::span<const Vec2> verts, Vec2& hitPos);
  static bool IntersectPolygon(const Vec3& p0, const Vec3& p1, std::span<const Vec2> verts, Vec3& hitPos);
  static bool IsInPolygon(const Vec2& p, const Vec2& center, float radius, std::span<const Vec2> verts);
  static bool RaycastSphere(const Vec3& origin, const Vec3& dir, const Vec3& center, float radius, float& distsq);

  static float Saturate(float t) { return t > 0 ? (t < 1 ? t : 1) : 0; }
  static float ApplyLerpFunction(ELerpFunction e, float t);
  static bool IsNonUniformScale(const Vec3& s);
  static bool IsInvalid(float v) { return !std::isfinite(v); }
  static bool IsInvalid(const Vec3& v) { return IsInvalid(v.x) || IsInvalid(v.y) || IsInvalid(v.z); }
  static bool IsInvalid(const Vec4& v) { return IsInvalid(Vec3(v)) || IsInvalid(v.w); }
  static bool IsInvalid(const Quat& q) { return IsInvalid(Vec4(q.x, q.y, q.z, q.w)); }
  static bool Equals(float a, float b) { return std::fabs(a - b) < Epsilon; }

  static void CalcMatrixRS(const Mat4& mat, Quat& r, float& s);
  static Vec3 Scale(const Vec3& f3, const Vec3& scale) { return f3 * scale; }
  static glm::mat3 Scale(const glm::mat3& m, const Vec3& scale) { return {m[0] * scale.x, m[1] * scale.y, m[2] * scale.z}; }
  static glm::mat3 quatToMatrix(const Vec4& q) { return glm::mat3_cast(Quat(q.w, q.x, q.y, q.z)); }

  // x to the power of y, for y from 2 to 3.
  static float approximatePow2_3(float x, float y) { return x * x + (x * x * x - x * x) * (std::isnan(y) ? 1 : Saturate(y - 2)); }
  static Vec4 convertToLinear(const Vec4& p) {
    return {approximatePow2_3(p.x, 2.2f), approximatePow2_3(p.y, 2.2f), approximatePow2_3(p.z, 2.2f), p.w};
  }

  static std::array<Vec4, 6> CalcFrustumPlanes(const host::Camera& camera);
  static bool InFrustum(std::span<const Vec4> planes, const Vec3& center, float radius) {
    for (const Vec4& plane : planes)
      if (plane.x * center.x + plane.y * center.y + plane.z * center.z + plane.w < -radius) return false;
    return true;
  }

 private:
  static float RootOrZero(float square) { return square > Epsilon ? std::sqrt(square) : 0; }
};

// Rotation and scale, then a shift. Quaternions are (x, y, z, w).
struct AffineX {
  AffineX() = default;
  AffineX(const Vec3& t, const glm::mat3& rs) : rs(rs), t(t) {}
  static AffineX Compose(const Vec3& t, const Vec4& r, const Vec3& s) { return {t, Math::Scale(Math::quatToMatrix(r), s)}; }
  static AffineX Compose(const Vec3& t, const Vec4& r) { return {t, Math::quatToMatrix(r)}; }
  static AffineX Compose(const Mat4& m) { return {Vec3(m[3]), glm::mat3(m)}; }
  static const AffineX Identity;

  glm::mat3 rs{1};
  Vec3 t{0};
};

}  // namespace ECS
