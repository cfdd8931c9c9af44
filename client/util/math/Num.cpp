/*
 * Calculates with numbers split into a front and a power of ten. The fronts are expected to be at
 * least 1 and below 10, or zero, because isBig compares the powers first; sum carries and mul
 * rescales to keep it so.
 */
#include "util/math/Num.h"

#include <cmath>

#include "host/base/Format.h"
#include "host/base/Text.h"

namespace Utils {

Num::Num(double value) : Num(value, 0) {
  // Infinity and NaN have no power to split off and stay in front.
  if (!std::isfinite(value)) return;
  std::string text = host::ToText(value, "E6");
  size_t e = text.find('E');
  front = *host::ParseNumber<double>(text.substr(0, e));
  back = *host::ParseNumber<int>(text.substr(e + 1));
}

double Num::ToDouble() const { return front * std::pow(10.0, back); }

Num Num::sum(const Num& a, const Num& b) {
  const Num &big = isBig(a, b) ? a : b, &small = isBig(a, b) ? b : a;
  int gap = big.back - small.back;
  if (gap > c) return big;
  double m = small.front / std::pow(10.0, gap) + big.front;
  // Two fronts below 10 add up to less than 20, so one carry is enough.
  return m >= 10 ? Num(m / 10, big.back + 1) : Num(m, big.back);
}

Num Num::sub(const Num& a, const Num& b) {
  const Num &big = isBig(a, b) ? a : b, &small = isBig(a, b) ? b : a;
  int gap = big.back - small.back;
  if (gap > c) return big;
  double m = big.front - small.front / std::pow(10.0, gap);
  return m < 1 ? Num(m * 10, big.back - 1) : Num(m, big.back);
}

Num& Num::mul(Num& a, double factor) {
  a.front *= factor;
  // Dividing infinity by 10 never gets it below 10, so the loop below would not end.
  if (!std::isfinite(a.front)) return a;
  for (; a.front != 0 && std::abs(a.front) < 1; --a.back) a.front *= 10;
  for (; std::abs(a.front) >= 10; ++a.back) a.front /= 10;
  return a;
}

double Num::chu(const Num& little, const Num& big) {
  int gap = big.back - little.back;
  if (!isBig(big, Num(0, 0)) || gap > c) return 0;
  return little.front / (std::pow(10.0, gap) * big.front);
}

}  // namespace Utils
