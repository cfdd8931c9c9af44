/*
 * Converts one colour channel between gamma and linear, by the sRGB curve up to 1 and by a plain
 * 2.2 power for brighter values.
 */
#include "host/draw/ColorSpace.h"

namespace host {

float GammaToLinear(float value) {
  if (value <= 0.04045f) return value / 12.92f;
  return value < 1 ? std::pow((value + 0.055f) / 1.055f, 2.4f) : std::pow(value, 2.2f);
}

float LinearToGamma(float value) {
  if (value <= 0) return 0;
  if (value <= 0.0031308f) return 12.92f * value;
  if (value < 1) return 1.055f * std::pow(value, 0.4166667f) - 0.055f;
  return value == 1 ? 1 : std::pow(value, 0.45454544f);
}

}  // namespace host
