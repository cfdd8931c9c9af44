/*
 * Computes a flight from a start to a target in a set time, with the path between them left to an
 * interchangeable shape. SetPerformance must come before Update, which counts down the delay,
 * eases the target, asks the shape for a position and calls OnImpact once at the end.
 */
#include "scene/battle/FixedTimeTrajectory.h"

#include <numbers>

#include "host/base/Clock.h"
#include "host/base/Random.h"
#include "host/base/SmoothDamp.h"
#include "host/objects/Fields.h"

namespace Velkin::Projectile {

Vec3 NormalEffect::Update(const Vec3& startPos, const Vec3& tarPos, float normalizedTime) const {
  return glm::mix(startPos, tarPos, std::clamp(normalizedTime, 0.0f, 1.0f));
}

Vec3 ParabolaEffect::Update(const Vec3& startPos, const Vec3& tarPos, float normalizedTime) const {
  // With MaxHeight 4 the path is 2 above the straight line at half time and back on it at the end.
  float height = std::sin(std::numbers::pi_v<float> * normalizedTime) * float(MaxHeight) * 0.5f;
  return NormalEffect().Update(startPos, tarPos, normalizedTime) + host::kUp * height;
}

void ParabolaEffect::Fields(host::FieldList& f) { f("MaxHeight", MaxHeight); }

// Drawn once a flight, so the path does not jitter from frame to frame.
void RangeRandomEffect::Init() { RandomAngle = host::Random::Range(-RandomRange, RandomRange); }

Vec3 RangeRandomEffect::Update(const Vec3& startPos, const Vec3& tarPos, float normalizedTime) const {
  // Turns the whole way to the target about the vertical axis, so this path ends beside the target
  // at the same distance.
  return NormalEffect().Update(startPos, startPos + host::FromEuler({0, RandomAngle, 0}) * (tarPos - startPos), normalizedTime);
}

void RangeRandomEffect::Fields(host::FieldList& f) {
  f("RandomRange", RandomRange);
  f("RandomAngle", RandomAngle);
}

void FixedTimeTrajectory::SetPerformance(const Vec3& start, const Vec3& target, Shape projectileEffect, float duration,
                                         float delayTime) {
  if (!projectileEffect) throw std::invalid_argument("A flight needs a shape");
  tarPos = wantedTarPos = target;
  position = startPos = start;
  durationTime = duration;
  delayPlayTime = delayTime;
  curTime = 0;
  orientation = host::kForward;
  effect = std::move(projectileEffect);
  effect->Init();
}

void FixedTimeTrajectory::Update() {
  if (finished) return;
  float dt = host::Clock::DeltaTime();
  // Time left over from the delay is not carried into the flight.
  if (delayPlayTime > 0) delayPlayTime -= dt;
  else curTime += dt;
  tarPos = host::SmoothDamp(tarPos, wantedTarPos, tarVelocity, 0.3f, dt);
  // Tested before the division below, so a duration of 0 or NaN lands on the first update.
  if (!(curTime < durationTime)) {
    // Position and finished are set first, so that handlers of OnImpact see the final state.
    position = tarPos;
    finished = true;
    return OnImpact();
  }
  Vec3 next = effect->Update(startPos, tarPos, curTime / durationTime);
  if (Vec3 heading = host::Normalized(next - position); heading != Vec3(0)) orientation = heading;
  position = next;
}

}  // namespace Velkin::Projectile
