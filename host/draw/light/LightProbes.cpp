/*
 * Mixes baked light probes for a point and packs their coefficients for shaders.
 */
#include "host/draw/light/LightProbes.h"

#include <algorithm>

namespace host {

REGISTER(LightProbes);

std::array<Vec4, 7> SphericalHarmonicsL2::ShaderVectors() const {
  std::array<Vec4, 7> vectors;
  vectors[6].w = 1;
  for (size_t channel = 0; channel < 3; ++channel) {
    const float* c = coefficients[channel];
    // The -1 in c6 (3 zz - 1) is a constant, so it joins c0 here and leaves 3 c6 for zz below.
    vectors[channel] = {c[3], c[1], c[2], c[0] - c[6]};
    vectors[3 + channel] = {c[4], c[5], 3 * c[6], c[7]};
    vectors[6][int(channel)] = c[8];
  }
  return vectors;
}

void LightProbe::Fields(FieldList& f) {
  std::array<Vec3, 9> colors;
  for (int k = 0; k < 9; ++k) colors[size_t(k)] = {light(0, k), light(1, k), light(2, k)};
  f("position", position);
  f("light", colors);
  f("occlusion", occlusion);
  for (int k = 0; k < 9; ++k)
    for (int channel = 0; channel < 3; ++channel) light(channel, k) = colors[size_t(k)][channel];
}

LightProbe LightProbes::At(const Vec3& position) const {
  struct Near {
    float weight = 0;
    const LightProbe* probe = nullptr;
  } nearest[4];
  for (const LightProbe& probe : probes) {
    Vec3 to = probe.position - position;
    // The small term avoids a division by zero at a probe's own place. Distances of 1 and 2 weigh
    // about 1 and 0.25, which makes shares of 0.8 and 0.2.
    Near one{1 / (glm::dot(to, to) + 1e-6f), &probe};
    // Keeps the list sorted, heaviest first: a probe that is pushed out moves on to the next
    // place, and empty places stay at the end.
    for (Near& kept : nearest)
      if (one.weight > kept.weight) std::swap(one, kept);
  }
  float sum = nearest[0].weight + nearest[1].weight + nearest[2].weight + nearest[3].weight;
  // Without probes the light is black and the occlusion 1.
  LightProbe mixed{position, {}, Vec4(sum > 0 ? 0 : 1)};
  for (auto [weight, probe] : nearest) {
    if (!probe) break;
    mixed.occlusion += probe->occlusion * (weight / sum);
    for (int channel = 0; channel < 3; ++channel)
      for (int k = 0; k < 9; ++k) mixed.light(channel, k) += probe->light(channel, k) * (weight / sum);
  }
  return mixed;
}

}  // namespace host
