/*
 * Splits packed colour digits into float channels: 0xFF8000 gives 1, 0.502, 0.
 */
#pragma once
#include "host/base/Math.h"

namespace SlgGame {

// 0xRRGGBB.
constexpr host::Color Rgb(uint32_t digits, float alpha = 1) {
  return {float(digits >> 16 & 255) / 255, float(digits >> 8 & 255) / 255, float(digits & 255) / 255, alpha};
}

}  // namespace SlgGame
