/*
 * Derives render settings from a light profile and lists the fields of the two asset classes.
 * ReflectionColorVector and ApplyMixLightMode work on the profile's own values, while
 * RequestTextures is given a camera and a profile that may be null. The two Fields methods pass
 * members to a FieldList, each under a name.
 */
#include "worldmap/view/environment/AmbientProfiles.h"

#include "host/draw/Camera.h"
#include "host/draw/ColorSpace.h"

namespace Velkin::BigSceneFx {

REGISTER(AmbientProfiles);
REGISTER(GlobalAmbientProfiles);
// Null until it is set; AmbientMgr::Initialize does so once its asset is loaded.
Ref<GlobalAmbientProfiles> GlobalAmbientProfiles::Inst;

// The intensity is applied after the conversion to linear; applied before, it would give another
// result, as the conversion isn't proportional. The whole vector is scaled, so a linear component
// of 0.5 at intensity 2 comes out as 1.
Vec4 AmbientProfiles::ReflectionColorVector() const { return host::GammaToLinear(ReflectionColor).Vector() * ReflectIntensity; }

void AmbientProfiles::ApplyMixLightMode(host::Light& light) const {
  // Without the flag the light keeps the output it has. With it the whole record is replaced, not
  // just the mode.
  if (ModifyMixLightMode) light.BakingOutput({0, 0, host::LightmapBakeType::Mixed, MixLightMode, true});
}

void AmbientProfiles::RequestTextures(host::Camera& camera, const AmbientProfiles* profile) {
  using enum host::CameraOption;
  // A missing profile switches both textures off, as an unset flag does. A set flag doesn't force
  // a texture on, but leaves the choice to the pipeline's settings.
  camera.RequiresDepthOption(profile && profile->DepthTexture ? UsePipelineSettings : Off);
  camera.RequiresColorOption(profile && profile->OpaqueTexture ? UsePipelineSettings : Off);
}

void AmbientProfiles::Fields(host::FieldList& f) {
  f("SceneType", SceneType);
  f("CloseBigSceneLight", CloseBigSceneLight);
  f("DirLightColor", DirLightColor);
  f("DirLightIntensity", DirLightIntensity);
  f("DirLightRotation", DirLightRotation);
  f("DirLightShadowStrength", DirLightShadowStrength);
  f("DirLightShadowNearPlane", DirLightShadowNearPlane);
  // While this is false, MixLightMode has no effect in ApplyMixLightMode.
  f("ModifyMixLightMode", ModifyMixLightMode);
  f("MixLightMode", MixLightMode);
  f("SetShadow", SetShadow);
  f("ShadowDistance", ShadowDistance);
  f("DirLightShadowBias", DirLightShadowBias);
  f("DirLightShadowNormalBias", DirLightShadowNormalBias);
  f("AmbientMode", AmbientMode);
  f("AmbientLight", AmbientLight);
  f("AmbientSkyColor", AmbientSkyColor);
  f("AmbientEquatorColor", AmbientEquatorColor);
  f("AmbientGroundColor", AmbientGroundColor);
  f("SkyBoxMaterial", SkyBoxMaterial);
  f("ReflectMode", ReflectMode);
  f("CustomReflection", CustomReflection);
  // Stored in gamma space; ReflectionColorVector does the conversion.
  f("ReflectionColor", ReflectionColor);
  f("ReflectIntensity", ReflectIntensity);
  f("RoleAmbientUseTrilight", RoleAmbientUseTrilight);
  f("RoleAmbientColor", RoleAmbientColor);
  f("RoleAmbientSkyColor", RoleAmbientSkyColor);
  f("RoleAmbientEquatorColor", RoleAmbientEquatorColor);
  f("RoleAmbientGroundColor", RoleAmbientGroundColor);
  f("RoleAmbientSHs", RoleAmbientSHs);
  f("RoleAmbientSHsCalculated", RoleAmbientSHsCalculated);
  f("SetFog", SetFog);
  f("EnableEnvFog", EnableEnvFog);
  f("EnableActorFog", EnableActorFog);
  f("FogMode", FogMode);
  f("FogColor", FogColor);
  f("FogColor_Far", FogColor_Far);
  f("FogColor_StartDistance", FogColor_StartDistance);
  f("FogColor_EndDistance", FogColor_EndDistance);
  f("SetFogDistance", SetFogDistance);
  f("FogStartDistance", FogStartDistance);
  f("FogEndDistance", FogEndDistance);
  f("FogStartHeight", FogStartHeight);
  f("FogEndHeight", FogEndHeight);
  f("FogHeightDistanceAdd", FogHeightDistanceAdd);
  f("FogCameraMaxHeight", FogCameraMaxHeight);
  f("FogGameBase", FogGameBase);
  f("fogDensity", fogDensity);
  f("postFile", postFile);
  f("lodBias", lodBias);
  f("EnableGlobalIBL", EnableGlobalIBL);
  f("DepthTexture", DepthTexture);
  f("OpaqueTexture", OpaqueTexture);
  // Unlike the two flags before it, this one plays no part in RequestTextures.
  f("TransTexture", TransTexture);
}

void GlobalAmbientProfiles::Fields(host::FieldList& f) {
  f("IBL_Diffuse_Cube", IBL_Diffuse_Cube);
  f("IBL_Diffuse_Intensity", IBL_Diffuse_Intensity);
  f("IBL_Diffuse_Cube_MipLevel", IBL_Diffuse_Cube_MipLevel);
  // The string is spelled just like the member; to the list it is a name of its own, which a
  // rename of the member wouldn't change.
  f("IBL_Diffse_Mode", IBL_Diffse_Mode);
  f("OceanWave_Height", OceanWave_Height);
  f("OceanWave_StartHeight", OceanWave_StartHeight);
  f("OceanWave_EndHeight", OceanWave_EndHeight);
  f("oceanMeshSize", oceanMeshSize);
  f("oceanMeshTexelNum", oceanMeshTexelNum);
}

}  // namespace Velkin::BigSceneFx
