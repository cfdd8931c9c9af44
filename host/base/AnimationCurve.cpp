/*
 * Finds the two keys around a moment and blends them with a cubic Hermite polynomial.
 */
#include "host/base/AnimationCurve.h"

#include <algorithm>

namespace host {

float AnimationCurve::Evaluate(float time) const {
  if (keys.empty()) return 0;
  // The first key later than time: among keys at the same time the last one counts, and span can't
  // be zero.
  auto next = std::ranges::upper_bound(keys, time, {}, &Key::time);
  if (next == keys.begin()) return keys.front().value;
  if (next == keys.end()) return keys.back().value;
  const Key &a = next[-1], &b = *next;
  float span = b.time - a.time, t = (time - a.time) / span, t2 = t * t, t3 = t2 * t;
  return (2 * t3 - 3 * t2 + 1) * a.value + (t3 - 2 * t2 + t) * span * a.outTangent + (3 * t2 - 2 * t3) * b.value +
         (t3 - t2) * span * b.inTangent;
}

}  // namespace host
