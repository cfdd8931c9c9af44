#pragma once
#include "host/objects/Component.h"

namespace host {
class Light;
}
namespace Velkin::BigSceneFx {
class AmbientProfiles;
}

// Belongs to the custom lighting that a scene is baked with.
class ZarnLightmapHelper : public host::Component {
  DESCRIBE(ZarnLightmapHelper, host::Component)

 public:
  using AmbientProfiles = Velkin::BigSceneFx::AmbientProfiles;
  static constexpr const char* s_zarnPointLighting = "_ZARN_BAKE_ADDITIONAL_LIGHTING";

  Ref<AmbientProfiles> Owner;
  Ref<host::GameObject> sceneRoot;

  // For the studio's baking tools.
  static constexpr float s_intensityUsedBaking = 5;
  static constexpr host::Color s_colorUsedBaking{};
  static constexpr const char *s_prefixTmpTex = "Tmp_", *s_suffixTmpTex = "tga";
  Ref<host::Light> mainLight;
  float mainLightIntensity = 1;
  host::Color mainLightColor, enviromentSkyColor, enviromentEquatorColor, enviromentGroundColor;
  int lightmapBakeBounces = 0;
  bool UseAdditionalLightmap = true;

  // The first enabled one of that ambient.
  static ZarnLightmapHelper* TryFindLightmapHelper(const AmbientProfiles* profile);
  // For each ambient that is applied. The game is never played under the baking's lamps, with a helper or without.
  static void Apply(const AmbientProfiles* /*profile*/) { OFF(); }
  void Apply() { OFF(); }
  static void OFF() { DisablePointLightingKeyword(); }
  static void DisablePointLightingKeyword();
  static void EnablePointLightingKeyword();
  // Hands the light probes above it to all shaders, as custom_SHAr and so on.
  void Refresh();

  void Fields(host::FieldList& f) override;

 protected:
  void OnEnable() override;
  void OnDisable() override;
};

// A mark for the studio's tools.
class ZarnLightmapInit : public host::Component {
  DESCRIBE(ZarnLightmapInit, host::Component)
};
