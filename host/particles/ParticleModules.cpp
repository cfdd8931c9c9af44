/*
 * Lists the particle settings by name for the field list, and turns three even draws into a start
 * and a direction.
 */
#include "host/particles/ParticleModules.h"

#include <glm/gtc/constants.hpp>

namespace host {

// Whatever the list does to the pair goes back into the range.
static void Read(FieldList& f, const char* name, MinMax& range) {
  Vec2 both(range.min, range.max);
  f(name, both);
  range = {both.x, both.y};
}

void ParticleMain::Fields(FieldList& f) {
  f("duration", duration);
  f("startDelay", startDelay);
  f("loop", loop);
  f("playOnAwake", playOnAwake);
  Read(f, "startLifetime", startLifetime);
  Read(f, "startSpeed", startSpeed);
  Read(f, "startSize", startSize);
  f("startColor", startColor);
  f("force", force);
  f("worldSpace", worldSpace);
  f("simulationSpeed", simulationSpeed);
  f("maxParticles", maxParticles);
}

void ParticleEmission::Fields(FieldList& f) {
  f("enabled", enabled);
  f("rateOverTime", rateOverTime);
  f("bursts", bursts);
}

void ParticleShape::Fields(FieldList& f) {
  f("kind", kind);
  f("radius", radius);
  f("thickness", thickness);
  f("angle", angle);
  f("size", size);
}

Ray ParticleShape::Pick(const Vec3& draws) const {
  constexpr Vec3 kUp(0, 1, 0);
  if (kind == Kind::Box) return {(draws - 0.5f) * size, kUp};
  if (kind == Kind::Point) return {Vec3(0), kUp};
  float turn = draws.x * glm::two_pi<float>(), inner = 1 - glm::clamp(thickness, 0.0f, 1.0f);
  Vec3 outwards(std::cos(turn), 0, std::sin(turn));
  if (kind == Kind::Cone || kind == Kind::Circle) {
    // The square root spreads points evenly over the area: at thickness 1 a draw of 0.25 lands at
    // half the radius. A cone of 25 degrees leans by 12.5 there.
    float out = std::sqrt(glm::mix(inner * inner, 1.0f, draws.y)), lean = glm::radians(angle) * out;
    return {outwards * (radius * out), kind == Kind::Circle ? outwards : kUp * std::cos(lean) + outwards * std::sin(lean)};
  }
  // An even height spreads directions evenly over the sphere. The cube root below does so for the
  // volume: at thickness 1 a draw of 0.125 lands at half the radius.
  float height = kind == Kind::Sphere ? draws.z * 2 - 1 : draws.z;
  Vec3 direction = outwards * std::sqrt(1 - height * height) + kUp * height;
  return {direction * (radius * std::cbrt(glm::mix(inner * inner * inner, 1.0f, draws.y))), direction};
}

}  // namespace host
