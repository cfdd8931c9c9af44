#pragma once
#include <algorithm>
#include <span>
#include <vector>

#include "host/base/Math.h"
#include "host/base/Splines.h"

namespace Utils {

// Curves with two control points, and the control points that make a smooth curve through many knots. V is Vec3, or
// Vec4 for one value more.
class PathHelper {
 public:
  // `t` stays between 0 and 1.
  template <class V>
  static V Bezier3(float t, const V& p0, const V& p1, const V& p2, const V& p3) {
    return host::Bezier(std::clamp(t, 0.0f, 1.0f), p0, p1, p2, p3);
  }
  // How the point moves with `t`.
  template <class V>
  static V BezierTangent3(float t, const V& p0, const V& p1, const V& p2, const V& p3) {
    t = std::clamp(t, 0.0f, 1.0f);
    return 3.0f * (p1 - p0) + t * (6.0f * p0 - 12.0f * p1 + 6.0f * p2) + t * t * (9.0f * p1 - 3.0f * p0 - 9.0f * p2 + 3.0f * p3);
  }
  static float Bezier1(float t, float p0, float p1, float p2, float p3) { return Bezier3(t, p0, p1, p2, p3); }
  static float BezierTangent1(float t, float p0, float p1, float p2, float p3) { return BezierTangent3(t, p0, p1, p2, p3); }

  // Entry i belongs to the curve from knot i to the next; looped, the last one leads back to the first knot.
  template <class V>
  static void ComputeSmoothControlPoints(std::span<const V> knots, std::vector<V>& ctrl1, std::vector<V>& ctrl2);
  template <class V>
  static void ComputeSmoothControlPointsLooped(std::span<const V> knots, std::vector<V>& ctrl1, std::vector<V>& ctrl2);
};

}  // namespace Utils
