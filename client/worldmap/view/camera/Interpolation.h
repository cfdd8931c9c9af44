#pragma once
#include <cmath>
#include <cstdint>

namespace Velkin::BigSceneFx {

// How every timed motion of the camera gets from its start to its end.
struct Interpolation {
  enum class Method : int32_t { Linear, SimulatedAccelerationAndDeceleration };

  // 0 at the start and 1 at the end; not clamped.
  static float GetProgress(float curValue, float startValue, float endValue, Method method) {
    float t = (curValue - startValue) / (endValue - startValue);
    switch (method) {
      case Method::Linear: return t;
      case Method::SimulatedAccelerationAndDeceleration:
        return t < 0.7f ? t / 0.7f * t : std::sqrt((t - 0.7f) / 0.3f) * 0.3f + 0.7f;
    }
    return 1;
  }
};

}  // namespace Velkin::BigSceneFx
