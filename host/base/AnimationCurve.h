#pragma once
#include <vector>

namespace host {

// A value over time, drawn through its keys by their tangents. Before the first and after the last key it stands still.
struct AnimationCurve {
  struct Key {
    float time = 0, value = 0, inTangent = 0, outTangent = 0;
    bool operator==(const Key&) const = default;
  };
  std::vector<Key> keys;  // by time

  static AnimationCurve Line() { return {{{0, 0, 0, 1}, {1, 1, 1, 0}}}; }

  // 0 without any key.
  float Evaluate(float time) const;
  bool operator==(const AnimationCurve&) const = default;
};

}  // namespace host
