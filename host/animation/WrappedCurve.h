#pragma once
#include "host/animation/AnimationClip.h"

namespace host {

// A curve that may repeat itself before its first key and after its last. In a file: { "keys": [...], "wrap": "Loop" }
struct WrappedCurve {
  AnimationCurve curve;
  WrapMode wrap = WrapMode::ClampForever;

  float Evaluate(float time) const {
    float start = curve.keys.empty() ? 0 : curve.keys.front().time,
          length = curve.keys.empty() ? 0 : curve.keys.back().time - start;
    if (length <= 0 || (time >= start && time <= start + length)) return curve.Evaluate(time);
    if (wrap == WrapMode::Loop) time = start + glm::mod(time - start, length);
    if (wrap == WrapMode::PingPong) time = start + length - std::abs(glm::mod(time - start, 2 * length) - length);
    return curve.Evaluate(time);
  }
  void Fields(FieldList& f) {
    f("keys", curve);
    f("wrap", wrap);
  }
};

}  // namespace host
