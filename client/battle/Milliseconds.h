#pragma once
// Skills and timers count whole milliseconds.
#include "ecs/animation/Requests.h"

namespace ECS::Zarn {

// Cut down to a whole number from `least` on, and to what fits.
inline uint32_t WholeNumber(float value, uint32_t least) {
  return value > float(least) ? (value < 0x1p32f ? uint32_t(value) : UINT32_MAX) : least;
}
inline uint32_t Milliseconds(float seconds, uint32_t least = 0) { return WholeNumber(seconds * 1000, least); }
// A time inside a skill.
inline uint32_t SkillMilliseconds(float seconds) { return Milliseconds(seconds, 10); }

// Nothing runs slower than the world. Buildings and townsfolk have no speed of their own.
inline float PaceOf(const CPlaySpeed* speed) { return speed && speed->Value > 1 ? speed->Value : 1; }

// What one update adds to a clock.
struct MillisecondStep {
  explicit MillisecondStep(float deltaTime) : deltaMs(Milliseconds(deltaTime, 1)) {}
  uint32_t At(const CPlaySpeed* speed) const {
    return speed && speed->Value > 1 ? WholeNumber(speed->Value * float(deltaMs), 1) : deltaMs;
  }

  uint32_t deltaMs;
};

}  // namespace ECS::Zarn
