#pragma once
#include <cstdint>
#include <span>
#include <vector>

namespace Velkin::BigSceneFx {

// Smooths pictures of heights, one byte a pixel.
struct GaussBlur {
  // A square of 2 radius + 1 weights a side, row by row, that add up to 1.
  static std::vector<float> BuildGaussMatrix(int radius);
  // At the picture's edge only the weights inside it count.
  static int BlurPixelByte(std::span<const uint8_t> bytes, std::span<const float> weights, int x, int y, int width, int height,
                           int radius);
};

}  // namespace Velkin::BigSceneFx
