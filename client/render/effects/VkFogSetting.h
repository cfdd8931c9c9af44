#pragma once
#include "host/draw/Texture.h"
#include "host/objects/Component.h"

enum class FogType { Distance, Height, Sphere };

// Hands a sub-scene's fog to all shaders in every frame: vk_FogParams, vk_PointFogParams, vk_NoiseTex, vk_NoiseTillingOffset.
class VkFogSetting : public host::Component {
  DESCRIBE(VkFogSetting, host::Component)

 public:
  static Ref<VkFogSetting> Singleton;  // that started last

  FogType _fogType = FogType::Distance;
  bool useHeroHeight = false;
  float fogHeight = 0, heroFogHeight = 0;
  float maxFogDensity = 1, fogColorMultiple = 1;
  bool fogNoised = false;
  Ref<host::Texture> noiseTex;
  host::Vec4 noiseTillingOffset{0.05f, 0.07f, 1, 1};
  float noiseExtent = 5;
  // Old files hold these: the densities become 1, and nothing reads the last.
  float distanceFogDensity = 1, heightFogDensity = 0, pointFogDensity = 0, lightFixIntensity = 0;

  bool UseHeroHeight() const { return useHeroHeight; }
  void HeroFogHeight(float height) { heroFogHeight = height; }

  void Fields(host::FieldList& f) override;

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void Start() override { Singleton = this; }
  void Update() override;
};
