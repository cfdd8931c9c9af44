#pragma once
#include <array>
#include <vector>

#include "host/objects/DataAsset.h"

namespace host {

// Linear light from all around, as nine coefficients for each of red, green and blue. A surface that faces (x, y, z) gets
// c0 + c1 y + c2 z + c3 x + c4 xy + c5 yz + c6 (3 zz - 1) + c7 zx + c8 (xx - yy).
struct SphericalHarmonicsL2 {
  float coefficients[3][9] = {};

  float& operator()(int channel, int coefficient) { return coefficients[channel][coefficient]; }
  float operator()(int channel, int coefficient) const { return coefficients[channel][coefficient]; }
  void Clear() { *this = {}; }
  // As shaders read it: A of red, green and blue, B of red, green and blue, and C.
  std::array<Vec4, 7> ShaderVectors() const;
};

struct LightProbe {
  Vec3 position{0};
  SphericalHarmonicsL2 light;
  Vec4 occlusion{1};  // how much of up to four baked suns gets there

  // "light" is a list of up to nine [red, green, blue].
  void Fields(FieldList& f);
};

// Baked light at points of a scene, for what moves through it.
class LightProbes : public DataAsset {
  DESCRIBE(LightProbes, DataAsset)

 public:
  std::vector<LightProbe> probes;

  // The nearest four, the nearer the more.
  LightProbe At(const Vec3& position) const;
  void Fields(FieldList& f) override { f("probes", probes); }
  bool Strict() const override { return true; }
};

}  // namespace host
