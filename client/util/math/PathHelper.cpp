#include "util/math/PathHelper.h"

using host::Vec3;
using host::Vec4;

namespace Utils {

// Equal slopes and bends on both sides of every knot, and no bend at the ends, give one equation a curve, in which only
// neighbours meet: forward elimination, then back.
template <class V>
void PathHelper::ComputeSmoothControlPoints(std::span<const V> knots, std::vector<V>& ctrl1, std::vector<V>& ctrl2) {
  ctrl1.assign(knots.size(), V(0));
  ctrl2.assign(knots.size(), V(0));
  if (knots.empty()) return;
  if (knots.size() == 1) {
    ctrl1[0] = ctrl2[0] = knots[0];
    return;
  }
  if (knots.size() == 2) {
    ctrl1[0] = knots[0] + (knots[1] - knots[0]) * 0.33333f;
    ctrl2[0] = knots[0] + (knots[1] - knots[0]) * 0.66666f;
    return;
  }
  size_t last = knots.size() - 2;
  std::vector<float> b(last + 1);
  b[0] = 2;
  ctrl1[0] = knots[0] + 2.0f * knots[1];
  for (size_t i = 1; i <= last; ++i) {
    float a = i < last ? 1 : 2;
    V r = i < last ? 4.0f * knots[i] + 2.0f * knots[i + 1] : 8.0f * knots[i] + knots[i + 1];
    float m = a / b[i - 1];
    b[i] = (i < last ? 4 : 7) - m;
    ctrl1[i] = r - m * ctrl1[i - 1];
  }
  ctrl1[last] /= b[last];
  for (size_t i = last; i-- > 0;) ctrl1[i] = (ctrl1[i] - ctrl1[i + 1]) / b[i];
  for (size_t i = 0; i < last; ++i) ctrl2[i] = 2.0f * knots[i + 1] - ctrl1[i + 1];
  ctrl2[last] = (knots[last + 1] + ctrl1[last]) * 0.5f;
}

// The ends of an open path bend freely; with a few knots repeated before and behind, that is far from what is kept.
template <class V>
void PathHelper::ComputeSmoothControlPointsLooped(std::span<const V> knots, std::vector<V>& ctrl1, std::vector<V>& ctrl2) {
  if (knots.size() < 2) return ComputeSmoothControlPoints(knots, ctrl1, ctrl2);
  size_t more = std::min(knots.size() - 1, size_t(4));
  std::vector<V> padded(knots.end() - std::ptrdiff_t(more), knots.end());
  padded.insert(padded.end(), knots.begin(), knots.end());
  padded.insert(padded.end(), knots.begin(), knots.begin() + std::ptrdiff_t(more));
  ComputeSmoothControlPoints(std::span<const V>(padded), ctrl1, ctrl2);
  for (auto* control : {&ctrl1, &ctrl2}) {
    control->erase(control->begin(), control->begin() + std::ptrdiff_t(more));
    control->resize(knots.size());
  }
}

template void PathHelper::ComputeSmoothControlPoints(std::span<const Vec3>, std::vector<Vec3>&, std::vector<Vec3>&);
template void PathHelper::ComputeSmoothControlPoints(std::span<const Vec4>, std::vector<Vec4>&, std::vector<Vec4>&);
template void PathHelper::ComputeSmoothControlPointsLooped(std::span<const Vec3>, std::vector<Vec3>&, std::vector<Vec3>&);
template void PathHelper::ComputeSmoothControlPointsLooped(std::span<const Vec4>, std::vector<Vec4>&, std::vector<Vec4>&);

}  // namespace Utils
