#pragma once
#include <array>

#include "host/draw/light/LightProbes.h"

namespace Velkin::BigSceneFx {

struct SphericalHarmonicsL2Ex {
  using Probe = host::SphericalHarmonicsL2;
  using Basis = std::array<host::Vec4, 3>;  // nine values; the last one four times

  static constexpr float sqrtPI = 1.7724539f, fC0 = 0.2820948f, fC1 = 0.32573497f, fC2 = 0.2731371f, fC3 = 0.07884789f,
                         fC4 = 0.13656855f;
  static constexpr float kNormalizationConstants[9] = {fC0, -fC1, fC1, -fC1, fC2, -fC2, fC3, -fC2, fC4};

  static void SHEvalDirection9(const host::Vec3& direction, Basis& evaluated);
  static void AddToCoefficients(Probe& probe, int channel, const Basis& evaluated, float v);
  static void AddToCoefficients(Probe& probe, const Basis& evaluated, float r, float g, float b);
  static void AddWeighted(Probe& probe, const Probe& src, float weight);
};

// The light probe of a gradient: sky above, equator around, ground below. Main thread only.
class AmbientSH {
 public:
  static host::SphericalHarmonicsL2 Calculate(const host::Color& skyCol, const host::Color& equatorCol,
                                              const host::Color& groundCol);
  // Adds one face of the cube, in the colour that is being worked on: its two axes and its centre.
  static void ProcessFaces(const host::Vec3& basisX, const host::Vec3& basisY, const host::Vec3& basisZ);

 private:
  static host::SphericalHarmonicsL2 finalProbe;
  static host::Color faceColor;
};

}  // namespace Velkin::BigSceneFx
