#pragma once
#include <vector>

#include "host/draw/Light.h"
#include "host/draw/light/Environment.h"
#include "host/draw/post/Volume.h"
#include "worldmap/view/ViewMath.h"

namespace Velkin::BigSceneFx {

// All the light of one scene at one time of day. A transition blends the sun, the ambient colours, the reflection's colour and
// the post-processing; everything else switches in one step.
class AmbientProfiles : public host::DataAsset {
  DESCRIBE_AS("AmbientProfiles", AmbientProfiles, host::DataAsset)

 public:
  using Color = host::Color;
  enum class ESceneType : int32_t { BigScene, Home, SubScene };

  ESceneType SceneType = ESceneType::BigScene;  // a sub-scene brings its own sun, and only switches the main one
  bool CloseBigSceneLight = false;
  Color DirLightColor;
  float DirLightIntensity = 1;
  Vec3 DirLightRotation{50, -30, 0};
  float DirLightShadowStrength = 1, DirLightShadowNearPlane = 0.1f;
  bool ModifyMixLightMode = false;
  host::MixedLightingMode MixLightMode = host::MixedLightingMode::Subtractive;
  bool SetShadow = false;    // whether the next three count
  float ShadowDistance = 0;  // 0 follows the view
  float DirLightShadowBias = 0, DirLightShadowNormalBias = 1;

  host::AmbientMode AmbientMode = host::AmbientMode::Flat;
  Color AmbientLight{0.8f, 0.8f, 0.8f, 1};
  Color AmbientSkyColor{0, 0, 0, 0}, AmbientEquatorColor{0, 0, 0, 0}, AmbientGroundColor{0, 0, 0, 0};
  Ref<host::Material> SkyBoxMaterial;
  host::ReflectionMode ReflectMode = host::ReflectionMode::Skybox;
  Ref<host::Texture> CustomReflection;
  Color ReflectionColor;
  float ReflectIntensity = 1;
  Vec4 ReflectionColorVector() const;  // linear, with the intensity

  // Of figures: one colour, or seven vectors as SphericalHarmonicsL2::ShaderVectors gives them.
  bool RoleAmbientUseTrilight = false;
  Color RoleAmbientColor{0.8f, 0.8f, 0.8f, 1};
  std::vector<Vec4> RoleAmbientSHs = std::vector<Vec4>(7, Vec4(0));

  bool SetFog = false;
  host::FogMode FogMode = host::FogMode::Linear;
  Color FogColor;
  float FogStartDistance = 20, FogEndDistance = 60, fogDensity = 1;
  Ref<host::VolumeProfile> postFile;
  float lodBias = 1;
  bool DepthTexture = false, OpaqueTexture = false;

  // For the studio's own tools and shaders: nothing here reads them.
  Color RoleAmbientSkyColor = RoleAmbientColor, RoleAmbientEquatorColor = RoleAmbientColor,
        RoleAmbientGroundColor = RoleAmbientColor;
  bool RoleAmbientSHsCalculated = false, EnableEnvFog = true, EnableActorFog = true, SetFogDistance = false;
  Color FogColor_Far;
  float FogColor_StartDistance = 10000, FogColor_EndDistance = 10001;
  float FogStartHeight = 20, FogEndHeight = 60, FogHeightDistanceAdd = 0, FogCameraMaxHeight = 1000, FogGameBase = 0;
  bool EnableGlobalIBL = false, TransTexture = false;

  bool DrivesMainLight() const { return SceneType == ESceneType::BigScene || SceneType == ESceneType::Home; }
  void ApplyMixLightMode(host::Light& light) const;
  // Lets the camera have the depth and the opaque texture where the profile asks for them; neither without a profile.
  static void RequestTextures(host::Camera& camera, const AmbientProfiles* profile);
  void Fields(host::FieldList& f) override;
};

// What holds in all scenes; the ambient manager loads it.
class GlobalAmbientProfiles : public host::DataAsset {
  DESCRIBE_AS("GlobalAmbientProfiles", GlobalAmbientProfiles, host::DataAsset)

 public:
  enum class IBL_Diffuse_Mode : int32_t { Engine, Global_Cube, Reflectio_Probe };
  static Ref<GlobalAmbientProfiles> Inst;

  Ref<host::Texture> IBL_Diffuse_Cube;
  float IBL_Diffuse_Intensity = 1, IBL_Diffuse_Cube_MipLevel = 0.6f;
  IBL_Diffuse_Mode IBL_Diffse_Mode = IBL_Diffuse_Mode::Engine;
  float OceanWave_Height = 105.2f, OceanWave_StartHeight = 119.5f, OceanWave_EndHeight = 115, oceanMeshSize = 200;
  int32_t oceanMeshTexelNum = 128;

  void Fields(host::FieldList& f) override;
};

}  // namespace Velkin::BigSceneFx
