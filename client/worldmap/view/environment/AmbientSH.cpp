/*
 * Turns three gradient colours into a light probe of nine coefficients per channel by sampling a
 * cube face by face. Calculate clears the shared probe, sets the shared face colour and lets
 * ProcessFaces add each of the six faces; the Ex helpers evaluate the basis and do the sums.
 * ProcessFaces works on those two statics, so both must be set before it runs.
 */
#include "worldmap/view/environment/AmbientSH.h"

#include "host/draw/ColorSpace.h"
#include "worldmap/view/ViewMath.h"

namespace Velkin::BigSceneFx {

using Ex = SphericalHarmonicsL2Ex;

void Ex::SHEvalDirection9(const Vec3& direction, Basis& evaluated) {
  float x = direction.x, y = direction.y, z = direction.z;
  // Straight up, (0, 1, 0), gives 0.282, -0.489, 0, 0, then 0, 0, -0.315, 0, and last -0.546.
  evaluated = {Vec4(0.2820948f, -0.48860252f * y, 0.48860252f * z, -0.48860252f * x),
               Vec4(1.0925485f * x * y, -1.0925485f * y * z, 0.9461747f * (z * z - 0.33333334f), -1.0925485f * x * z),
               Vec4(0.54627424f * (x * x - y * y))};
}

void Ex::AddToCoefficients(Probe& probe, int channel, const Basis& evaluated, float v) {
  for (int k = 0; k < 9; ++k) probe(channel, k) += evaluated[size_t(k / 4)][k % 4] * v;
}

void Ex::AddToCoefficients(Probe& probe, const Basis& evaluated, float r, float g, float b) {
  AddToCoefficients(probe, 0, evaluated, r);
  AddToCoefficients(probe, 1, evaluated, g);
  AddToCoefficients(probe, 2, evaluated, b);
}

void Ex::AddWeighted(Probe& probe, const Probe& src, float weight) {
  for (int channel = 0; channel < 3; ++channel)
    for (int k = 0; k < 9; ++k) probe(channel, k) += src(channel, k) * weight;
}

host::SphericalHarmonicsL2 AmbientSH::finalProbe;
host::Color AmbientSH::faceColor;

host::SphericalHarmonicsL2 AmbientSH::Calculate(const host::Color& skyCol, const host::Color& equatorCol,
                                                const host::Color& groundCol) {
  static constexpr Vec3 kCubemapOrthoBases[6][3] = {{{0, 0, -1}, {0, -1, 0}, {-1, 0, 0}}, {{0, 0, 1}, {0, -1, 0}, {1, 0, 0}},
                                                    {{1, 0, 0}, {0, 0, 1}, {0, -1, 0}},   {{1, 0, 0}, {0, 0, -1}, {0, 1, 0}},
                                                    {{1, 0, 0}, {0, -1, 0}, {0, 0, -1}},  {{-1, 0, 0}, {0, -1, 0}, {0, 0, 1}}};
  finalProbe.Clear();
  for (const auto& [u, v, centre] : kCubemapOrthoBases) {
    // Light adds up linearly, so the colours leave gamma space before they are weighted.
    faceColor = host::GammaToLinear(centre.y > 0 ? skyCol : centre.y < 0 ? groundCol : equatorCol);
    ProcessFaces(u, v, centre);
  }
  return finalProbe;
}

void AmbientSH::ProcessFaces(const Vec3& basisX, const Vec3& basisY, const Vec3& basisZ) {
  Ex::Probe face;
  float sum = 0;
  // Two by two texels, each weighted by the solid angle that it covers.
  for (float v : {-0.5f, 0.5f}) {
    for (float u : {-0.5f, 0.5f}) {
      Ex::Basis basis;
      Ex::SHEvalDirection9(host::Normalized(basisX * u + basisY * v + basisZ), basis);
      // With u and v at 0.5 either way, square is 1.5 and a texel weighs 4 / (1.5 * 1.2247) =
      // 2.177.
      float square = u * u + v * v + 1, weight = 4 / (square * std::sqrt(square));
      Ex::AddToCoefficients(face, basis, weight * faceColor.r, weight * faceColor.g, weight * faceColor.b);
      sum += weight;
    }
  }
  for (int channel = 0; channel < 3; ++channel)
    for (int k = 0; k < 9; ++k) face(channel, k) *= Ex::kNormalizationConstants[k];
  // Scales the face's weights to a sixth of the sphere, 4 pi / 6, whatever their sum. With one
  // linear colour c on all faces, coefficient 0 comes to 4 pi * 0.2821 * 0.2821 * c = c.
  Ex::AddWeighted(finalProbe, face, 12.566371f / sum / 6);
}

}  // namespace Velkin::BigSceneFx
