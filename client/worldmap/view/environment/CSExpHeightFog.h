#pragma once
// Height fog is drawn by the scene's shaders; this decides which fog holds, and which of its keywords are on.
#include "host/objects/Component.h"
#include "worldmap/view/environment/AmbientProfiles.h"

namespace Velkin::BigSceneFx {

class CSExpHeightFog;

class ExpHeightFogProfiles : public host::DataAsset {
  DESCRIBE_AS("ExpHeightFogProfiles", ExpHeightFogProfiles, host::DataAsset)

  static host::AnimationCurve Constant(float value) { return {{{0, value}, {1, value}}}; }

 public:
  Ref<AmbientProfiles> Owner;  // the ambient that it belongs to
  float minCameraHeight = 0, maxCameraHeight = 500, maxObserverHeightDifference = 0.5f;
  float fog1Density = 0.0001f, fog1HeightFalloff = 250, fog1HeightOffset = 0;
  float fog2Density = 0.2f, fog2HeightFalloff = 60, fog2HeightOffset = 0;
  host::Color fogColor;

  Ref<host::Texture> fogMaskTexture;  // no mask, no fog
  Ref<host::Texture> fogMask2Texture;
  bool fogMaskRwithOldRule = true;
  Vec2 maskMinPosXZ{0}, maskSizeXZ{1};
  float maskGHeightAddMax = 20;
  host::AnimationCurve heightAddCurve = Constant(1);

  bool useDirectionalLightInscattering = false;
  host::AnimationCurve directionalInscatteringSizeAddCurve = Constant(0.5f);
  Vec3 directionalLightDirection{0, 0, 1};
  float directionalInscatteringStartDistance = 0.01f;
  host::Color directionalInscatteringColor{1, 0.92156863f, 0.015686275f, 1};
  float directionalInscatteringExponent = 10;
  host::AnimationCurve directionalInscatteringExponentCurve = Constant(1);
  float fogStartHeight = 0, fogEyeRayMaxLength = 100;

  bool useColorNoise = false;
  Ref<host::Texture> NoiseTexture;
  host::Color NoiseColor{0.5f, 0.5f, 0.5f, 1};
  Vec3 colorNoiseOffset{0, 1, 0};
  float colorNoiseTilingXZRatio = 0.8f, colorNoiseTiling = 1, colorNoiseIntensity = 0.5f;
  host::AnimationCurve colorNoiseTilingCurve = Constant(1), colorNoiseIntensityCurve = Constant(1);

  bool useDensityNoise = false;
  Vec3 densityNoiseOffset{0, 1, 0};
  float densityNoiseTiling = 1, densityNoiseIntensity = 0.5f;
  host::AnimationCurve densityNoiseTilingCurve = Constant(1), densityNoiseIntensityCurve = Constant(1);
  bool tempVal_IsGrass = false;

  void Fields(host::FieldList& f) override;
};

// Stands beside the ambient manager's component, and adopts the fog of each ambient that is applied.
class CSExpHeightFogProfilesUser : public host::Component {
  DESCRIBE_AS("CSExpHeightFogProfilesUser", CSExpHeightFogProfilesUser, host::Component)

 public:
  static bool bExpHeightFogEnableInGrass;  // whether the world map may have one
  static void SetExpHeightFogEnableInGrass(bool value);
  static void AddFog(CSExpHeightFog* fog);
  static void RemoveFog(CSExpHeightFog* fog);
  // The first registered that is on and belongs to the ambient.
  static CSExpHeightFog* TryFindExpHeightProfiles(const AmbientProfiles* ambientProfile);

  Ref<ExpHeightFogProfiles> Profiles;
  Ref<host::Light> m_appliedLight;
  Vec3 m_fogPos{0};
  Ref<host::Camera> m_camera;

  void Apply(const AmbientProfiles* ambientProfiles, host::Light* dirLight, host::Camera* cam);
  void Apply(ExpHeightFogProfiles* inProfiles, host::Light* dirLight);
  void Apply() { RefreshShaderKey(); }
  void RefreshQualityMode();
  void RefreshMaskTexture(host::Texture* mask);  // only of the world map's fog
  void RefreshEnable();
  void RefreshShaderKey();

  static void DisableExpHeightFog();
  static void SetLowQualityExpHeightFog();
  static void SetHighQualityExpHeightFog();

  void Fields(host::FieldList& f) override { f("Profiles", Profiles); }

 protected:
  void OnEnable() override { RefreshShaderKey(); }
  void OnDisable() override { DisableExpHeightFog(); }
};

// A fog that stands in a scene.
class CSExpHeightFog : public CSExpHeightFogProfilesUser {
  DESCRIBE_AS("CSExpHeightFog", CSExpHeightFog, CSExpHeightFogProfilesUser)

 protected:
  void OnEnable() override {
    if (Profiles) AddFog(this);
  }
  void OnDisable() override { RemoveFog(this); }
};

// A mark for the studio's tools.
class CSExpHeightFogInit : public host::Component {
  DESCRIBE_AS("CSExpHeightFogInit", CSExpHeightFogInit, host::Component)
};

}  // namespace Velkin::BigSceneFx
