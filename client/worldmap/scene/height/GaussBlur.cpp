/*
 * Blurs a byte picture one pixel at a time with a square Gaussian kernel. The weights must be
 * passed with the radius they were built for, because their row length is worked out from it.
 */
#include "worldmap/scene/height/GaussBlur.h"

#include <algorithm>
#include <cmath>

#include "host/base/Numbers.h"

namespace Velkin::BigSceneFx {

std::vector<float> GaussBlur::BuildGaussMatrix(int radius) {
  // Radius 0 would otherwise give a sigma of 0 and a weight of NaN.
  if (radius < 1) return {1};
  float sigma = float(radius) / 2.57f, sum = 0;
  std::vector<float> weights;
  for (int i = -radius; i <= radius; ++i)
    for (int k = -radius; k <= radius; ++k) sum += weights.emplace_back(std::exp(-float(i * i + k * k) / (2 * sigma * sigma)));
  for (float& weight : weights) weight /= sum;
  return weights;
}

int GaussBlur::BlurPixelByte(std::span<const uint8_t> bytes, std::span<const float> weights, int x, int y, int width, int height,
                             int radius) {
  // In doubles the sums are exact, so that level ground doesn't sink by one.
  double sum = 0, used = 0;
  for (int row = std::max(0, y - radius); row <= std::min(y + radius, height - 1); ++row) {
    for (int column = std::max(0, x - radius); column <= std::min(x + radius, width - 1); ++column) {
      // At radius 2 the pixel itself has the weight at 2 * 5 + 2 = 12.
      double weight = weights[size_t((row - y + radius) * (2 * radius + 1) + column - x + radius)];
      sum += weight * bytes[size_t(row) * size_t(width) + size_t(column)];
      used += weight;
    }
  }
  return host::Truncate(sum / used);
}

}  // namespace Velkin::BigSceneFx
