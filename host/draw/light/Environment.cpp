/*
 * Works out the ambient light from one shared set of values. AmbientColors picks three colours by
 * the mode, and ProbeAt turns them into a light probe where there are no baked ones, so callers
 * get the same form either way.
 */
#include "host/draw/light/Environment.h"

#include "host/draw/ColorSpace.h"

namespace host {

Environment& Environment::Current() {
  // Isn't deleted at exit, so destructors of other static objects can still read it.
  static Environment* environment = new Environment;
  return *environment;
}

std::optional<std::array<Color, 3>> Environment::SkyColors() const {
  static const PropertyId sky = "_SkyColor", horizon = "_HorizonColor", ground = "_GroundColor";
  if (!skybox || !skybox->HasProperty(sky)) return {};
  return std::array{skybox->GetColor(sky), skybox->GetColor(horizon), skybox->GetColor(ground)};
}

std::array<Color, 3> Environment::AmbientColors() const {
  if (ambientMode == AmbientMode::Trilight) return {ambientSkyColor, ambientEquatorColor, ambientGroundColor};
  std::array flat{ambientLight, ambientLight, ambientLight};
  return ambientMode == AmbientMode::Skybox ? SkyColors().value_or(flat) : flat;
}

LightProbe Environment::ProbeAt(const Vec3& position) const {
  if (lightProbes && !lightProbes->probes.empty()) return lightProbes->At(position);
  LightProbe probe{position};
  auto [sky, equator, ground] = AmbientColors();
  for (int channel = 0; channel < 3; ++channel) {
    float up = GammaToLinear(sky.Vector()[channel]), down = GammaToLinear(ground.Vector()[channel]);
    float around = GammaToLinear(equator.Vector()[channel]), poles = (up + down) / 2 - around;
    // around + y (up - down) / 2 + yy poles, with yy written in the other terms.
    probe.light(channel, 0) = around + poles / 3;
    // With up 1, down 0.2 and around 0.3, poles is 0.3 and the terms are 0.4, 0.4, -0.05 and
    // -0.15. Facing up gives 0.4 + 0.4 + 0.05 + 0.15 = 1, facing sideways 0.3.
    probe.light(channel, 1) = (up - down) / 2;
    probe.light(channel, 6) = -poles / 6;
    probe.light(channel, 8) = -poles / 2;
  }
  return probe;
}

}  // namespace host
