#pragma once
#include "ecs/Ecs.h"

namespace ECS::Zarn {

// A unit with this timer casts one of its own skills now and then. Times are milliseconds.
struct CTimingPlaySkill {
  static CTimingPlaySkill Create(bool faceToTarget, bool isGarrsion) {
    return {.FaceToTarget = faceToTarget, .IsGarrison = isGarrsion};
  }

  bool Running = false;  // else it is armed in the next update
  bool FaceToTarget = false;
  bool Loop = false;
  uint32_t ElapsedTime = 0, Interval = 0;  // time with a skill on doesn't count
  glm::uvec2 IntervalRange{0};
  bool IsGarrison = false;  // needs a target, and loops as fast as it may
};

}  // namespace ECS::Zarn
