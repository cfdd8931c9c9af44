#pragma once
#include <algorithm>

#include "host/base/Math.h"

namespace host {

// One step of a critically damped spring, for floats and vectors: it arrives in about `smoothTime` and never goes beyond its
// target. Keep `velocity` from step to step.
template <class T>
T SmoothDamp(const T& current, const T& target, T& velocity, float smoothTime, float seconds) {
  float omega = 2 / std::max(smoothTime, 0.0001f), x = omega * seconds;
  float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
  T away = current - target, push = (velocity + omega * away) * seconds;
  T left = (away + push) * decay;
  bool beyond = glm::dot(away, left) < 0;
  velocity = beyond ? T(0) : (velocity - omega * push) * decay;
  return beyond ? target : target + left;
}

}  // namespace host
