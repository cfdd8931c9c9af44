#pragma once
// The light that comes from no lamp, the sky and the fog. One for all scenes; cameras read it each time they draw.
#include <optional>
#include <vector>

#include "host/draw/Material.h"
#include "host/draw/Texture.h"
#include "host/draw/light/LightProbes.h"

namespace host {

// Skybox: the colours _SkyColor, _HorizonColor and _GroundColor of the sky's material; flat where it has none.
enum class AmbientMode { Skybox = 0, Trilight = 1, Flat = 3 };
enum class ReflectionMode { Skybox, Custom };
enum class FogMode { Linear = 1, Exponential, ExponentialSquared };

// Baked light, laid on a mesh's second set of texture coordinates. Any of the three may be none.
struct LightmapData {
  Ref<Texture> lightmapColor, lightmapDir, shadowMask;
};

struct Environment {
  static Environment& Current();

  AmbientMode ambientMode = AmbientMode::Flat;
  Color ambientLight{0.3f, 0.3f, 0.35f, 1};
  Color ambientSkyColor{0.3f, 0.3f, 0.35f, 1}, ambientEquatorColor = ambientSkyColor, ambientGroundColor = ambientSkyColor;

  // Drawn behind everything by cameras that clear to the skybox. The built-in shader "skybox" serves.
  Ref<Material> skybox;

  ReflectionMode defaultReflectionMode = ReflectionMode::Skybox;
  Ref<Texture> customReflection;  // a cube
  float reflectionIntensity = 1;

  bool fog = false;
  FogMode fogMode = FogMode::Linear;
  Color fogColor{0.5f, 0.5f, 0.5f, 1};
  float fogStartDistance = 0, fogEndDistance = 300, fogDensity = 0.01f;

  // Renderers name theirs by its place here.
  std::vector<LightmapData> lightmaps;
  // The darkest that the sun's shadows make a lightmap that holds the sun already.
  Color subtractiveShadowColor{0.42f, 0.48f, 0.63f, 1};
  // Replace the ambient light of renderers that have no lightmap.
  Ref<LightProbes> lightProbes;

  std::optional<std::array<Color, 3>> SkyColors() const;  // sky, horizon, ground
  // Sky, equator and ground as the mode makes them.
  std::array<Color, 3> AmbientColors() const;
  // The light probes at a place; the ambient light where there are none.
  LightProbe ProbeAt(const Vec3& position) const;
};

}  // namespace host
