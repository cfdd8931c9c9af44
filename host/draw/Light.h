#pragma once
#include <vector>

#include "host/objects/Component.h"

namespace host {

enum class LightType { Directional = 1, Point = 2 };
enum class LightShadows { None, Hard, Soft };
enum class LightmapBakeType { Mixed = 1, Baked = 2, Realtime = 4 };
enum class MixedLightingMode { IndirectOnly, Subtractive, Shadowmask };

// How much of a sun the lightmaps hold already; things without a lightmap get all of it.
struct LightBakingOutput {
  int probeOcclusionLightIndex = -1;  // which value of a light probe's occlusion dims the sun; -1: none
  int occlusionMaskChannel = -1;      // which channel of a shadow mask does
  LightmapBakeType lightmapBakeType = LightmapBakeType::Realtime;
  MixedLightingMode mixedLightingMode = MixedLightingMode::Shadowmask;
  bool isBaked = false;
};

// Directional lights shine everywhere along their object's forward axis: the brightest for a camera's layers is its
// sun, the others are not seen. Point lights (lamps) reach as far as their range and cast no shadows.
class Light : public Component {
  DESCRIBE(Light, Component)

 public:
  LightType Kind() const { return kind_; }
  void Kind(LightType kind) { kind_ = kind; }
  const host::Color& Color() const { return color_; }
  void Color(const host::Color& color) { color_ = color; }
  float Intensity() const { return intensity_; }
  void Intensity(float intensity) { intensity_ = intensity; }
  float BounceIntensity() const { return bounce_; }  // scales lightmaps that hold only its bounced light
  void BounceIntensity(float intensity) { bounce_ = intensity; }
  float Range() const { return range_; }
  void Range(float range) { range_ = range; }
  unsigned CullingMask() const { return cullingMask_; }  // the layers that it lights and that cast its shadows
  void CullingMask(unsigned mask) { cullingMask_ = mask; }

  // Distance, resolution and biases are the pipeline's (PipelineAsset).
  LightShadows Shadows() const { return shadows_; }
  void Shadows(LightShadows shadows) { shadows_ = shadows; }
  float ShadowStrength() const { return shadowStrength_; }  // 0 to 1
  void ShadowStrength(float strength) { shadowStrength_ = strength; }
  // More room towards the sun, in which casters keep their true depth.
  float ShadowNearPlane() const { return shadowNearPlane_; }
  void ShadowNearPlane(float distance) { shadowNearPlane_ = distance; }
  const LightBakingOutput& BakingOutput() const { return baking_; }
  void BakingOutput(const LightBakingOutput& output) { baking_ = output; }

  void Fields(FieldList& f) override;

  // The brightest directional light; none where none is on.
  static Light* Main();
  static const std::vector<Light*>& All();  // that are on

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  LightType kind_ = LightType::Directional;
  LightShadows shadows_ = LightShadows::None;
  host::Color color_;
  float intensity_ = 1, bounce_ = 1, range_ = 10, shadowStrength_ = 1, shadowNearPlane_ = 0.2f;
  unsigned cullingMask_ = ~0u;
  LightBakingOutput baking_;
};

}  // namespace host
