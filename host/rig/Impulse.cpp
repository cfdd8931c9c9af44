#include "host/rig/Impulse.h"

#include <numbers>

#include "host/base/Clock.h"

namespace host {

REGISTER(ImpulseSource);

namespace {

struct Impulse {
  ImpulseDefinition definition;
  double began;

  // From 1 to 0.
  float Left() const {
    auto passed = float(Clock::Time() - began);
    return passed >= 0 && passed < definition.duration ? 1 - passed / definition.duration : 0;
  }
  float Strength() const { return Left() * glm::length(definition.amplitude); }
};

std::vector<Impulse> impulses;

}  // namespace

void ImpulseSource::GenerateImpulse() const {
  // While time stands still, each frame's would stay for good.
  std::erase_if(impulses, [&](const Impulse& old) {
    return old.Left() == 0 || (old.began == Clock::Time() && old.definition.amplitude == definition.amplitude);
  });
  impulses.push_back({definition, Clock::Time()});
}

Vec3 ImpulseSource::Offset() {
  auto strongest = std::ranges::max_element(impulses, {}, &Impulse::Strength);
  if (strongest == impulses.end()) return Vec3(0);
  // Each axis at a pace of its own, so that the way is no straight line.
  glm::dvec3 turns = glm::dvec3(1, 1.31, 0.77) * (strongest->definition.frequency * Clock::Time());
  return strongest->definition.amplitude * strongest->Left() * glm::sin(2 * std::numbers::pi_v<float> * Vec3(glm::fract(turns)));
}

}  // namespace host
