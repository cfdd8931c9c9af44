#pragma once
// The arc of a unit that is knocked off its feet.
#include "ecs/Ecs.h"

namespace ECS::Zarn {

struct Throw {
  // Upwards, so that it lands on `to` when its time is up.
  float StartSpeed() const { return (to.y - from.y) * invDuration + 0.5f * gravity * duration; }
  Vec3 At(float elapsed, float startSpeed) const {
    float t = std::max(0.f, std::min(elapsed, duration));
    Vec3 point = from + (to - from) * (t * invDuration);
    return {point.x, from.y + startSpeed * t - 0.5f * gravity * t * t, point.z};
  }

  Vec3 from, to;
  float duration, invDuration, gravity;
};

}  // namespace ECS::Zarn
