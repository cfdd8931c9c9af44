/*
 * Finds the height fog that belongs to the ambient profile in force and writes it to the shaders'
 * globals. Fogs enter and leave a shared list through AddFog and RemoveFog. Apply looks there for
 * one whose profile is owned by the ambient, RefreshEnable decides whether it may show, and
 * RefreshShaderKey either writes its values and the keyword for the quality level or clears the
 * fog. Changes of the quality, the mask or the grass switch also end in RefreshShaderKey.
 */
#include "worldmap/view/environment/CSExpHeightFog.h"

#include "host/base/Log.h"
#include "host/objects/Transform.h"
#include "render/quality/QualityMod.h"
#include "worldmap/view/environment/AmbientMgr.h"

namespace Velkin::BigSceneFx {

using host::Shader;

namespace {

constexpr const char *kLowKeyword = "_EXP_HEIGHT_FOG_VERTEX_LOW", *kSimpleKeyword = "_EXP_HEIGHT_FOG_SIMPLE";
// Kept in the order of registration: where two active fogs fit the same ambient, the earlier one
// wins.
std::vector<Ref<CSExpHeightFog>> s_fogs;

// As the shaders' fog text reads it. The heights count from the fog's own object.
void ShowMist(const ExpHeightFogProfiles& fog, float ground) {
  host::PropertyBlock& globals = Shader::Globals();
  // Packs density, world height, falloff and fogEyeRayMaxLength, in that order. Ground 100, start
  // height 10 and offset -2 put the layer at 108.
  auto layer = [&](float density, float offset, float falloff) {
    return host::Vec4(density, ground + fog.fogStartHeight + offset, falloff, fog.fogEyeRayMaxLength);
  };
  globals.SetTexture("_ExponentialFogMask1", fog.fogMaskTexture);
  globals.SetColor("_MistColor", fog.fogColor);
  // The corner goes into x and y, the size into z and w.
  globals.SetVector("_MistPlace", {fog.maskMinPosXZ, fog.maskSizeXZ});
  globals.SetVectorArray("_MistLayers", std::array{layer(fog.fog1Density, fog.fog1HeightOffset, fog.fog1HeightFalloff),
                                                   layer(fog.fog2Density, fog.fog2HeightOffset, fog.fog2HeightFalloff)});
}

}  // namespace

REGISTER(ExpHeightFogProfiles);
REGISTER(CSExpHeightFogProfilesUser);
REGISTER(CSExpHeightFog);
REGISTER(CSExpHeightFogInit);

bool CSExpHeightFogProfilesUser::bExpHeightFogEnableInGrass = false;

void CSExpHeightFogProfilesUser::SetExpHeightFogEnableInGrass(bool value) {
  bExpHeightFogEnableInGrass = value;
  // With no user yet, the flag is simply kept and read at the next Apply.
  if (auto* user = AmbientMgr::Inst().AmbinetUser(); user && user->ExpHeightFogCtrl) user->ExpHeightFogCtrl->RefreshEnable();
}

void CSExpHeightFogProfilesUser::AddFog(CSExpHeightFog* fog) {
  // Null and repeated registrations are dropped, so a fog is listed once at most.
  if (fog && std::ranges::find(s_fogs, fog, &Ref<CSExpHeightFog>::get) == s_fogs.end()) s_fogs.push_back(fog);
}

void CSExpHeightFogProfilesUser::RemoveFog(CSExpHeightFog* fog) { std::erase(s_fogs, fog); }

// Owners are compared by pointer, so another profile with equal values doesn't match. Inactive
// fogs are passed over but stay listed.
CSExpHeightFog* CSExpHeightFogProfilesUser::TryFindExpHeightProfiles(const AmbientProfiles* ambientProfile) {
  for (CSExpHeightFog* fog : s_fogs)
    if (ambientProfile && fog && fog->ActiveAndEnabled() && fog->Profiles && fog->Profiles->Owner.get() == ambientProfile)
      return fog;
  return nullptr;
}

void CSExpHeightFogProfilesUser::Apply(const AmbientProfiles* ambientProfiles, host::Light* dirLight, host::Camera* cam) {
  CSExpHeightFog* fog = TryFindExpHeightProfiles(ambientProfiles);
  // Without a fog the profile becomes null, which makes RefreshEnable turn the component off and
  // clear the mist.
  Profiles = fog ? fog->Profiles : nullptr;
  // Taken once: if the fog's object moves later, the mist keeps its old height until the next
  // Apply.
  if (fog) m_fogPos = fog->transform()->Position();
  m_appliedLight = dirLight;
  m_camera = cam;
  RefreshEnable();
}

// Swaps the profile and the light alone; the enabled state and the height of the last fog found
// stay as they were. While the component is disabled, the profile is kept but nothing shows.
void CSExpHeightFogProfilesUser::Apply(ExpHeightFogProfiles* inProfiles, host::Light* dirLight) {
  Profiles = inProfiles;
  m_appliedLight = dirLight;
  RefreshShaderKey();
}

void CSExpHeightFogProfilesUser::RefreshEnable() {
  const AmbientProfiles* owner = Profiles ? Profiles->Owner.get() : nullptr;
  // A profile without an owner is reported and stays off, since the scene type that decides below
  // comes from the owner.
  if (Profiles && !owner)
    host::Console::Write(host::LogType::Error,
                         "[CSExpHeightFogProfilesUser.RefreshEnable] Profiles.Owner is null! " + Profiles->Name());
  // A fog owned by a Home or SubScene profile shows without further conditions; one of a BigScene
  // profile needs the grass switch.
  Enabled(owner && (owner->SceneType != AmbientProfiles::ESceneType::BigScene || bExpHeightFogEnableInGrass));
  // Must follow Enabled, whose new state it reads.
  RefreshShaderKey();
}

void CSExpHeightFogProfilesUser::RefreshQualityMode() {
  if (Enabled()) RefreshShaderKey();
}

void CSExpHeightFogProfilesUser::RefreshShaderKey() {
  using enum SlgGame::QualityLevel;
  // A profile without a mask counts as no fog at all.
  if (!Enabled() || !Profiles || !Profiles->fogMaskTexture) return DisableExpHeightFog();
  ShowMist(*Profiles, m_fogPos.y);
  SlgGame::QualityLevel level = SlgGame::QualityMod::Inst().Level();
  // A level that fits neither branch leaves the keyword as it was.
  if (level == Low) SetLowQualityExpHeightFog();
  else if (level >= Medium && level <= VeryHigh) SetHighQualityExpHeightFog();
}

void CSExpHeightFogProfilesUser::RefreshMaskTexture(host::Texture* mask) {
  if (!Profiles || !Profiles->Owner || Profiles->Owner->SceneType != AmbientProfiles::ESceneType::BigScene) return;
  // Stored in the profile itself, so later refreshes write this mask too. With null,
  // RefreshShaderKey clears the fog.
  Profiles->fogMaskTexture = mask;
  Shader::Globals().SetTexture("_ExponentialFogMask1", mask);
  RefreshShaderKey();
}

// Clears the colour and both keywords. Mask, place and layers keep their last values in the
// globals until they are written again.
void CSExpHeightFogProfilesUser::DisableExpHeightFog() {
  Shader::Globals().SetColor("_MistColor", {0, 0, 0, 0});
  Shader::GlobalKeywords().DisableKeyword(kLowKeyword);
  Shader::GlobalKeywords().DisableKeyword(kSimpleKeyword);
}

void CSExpHeightFogProfilesUser::SetLowQualityExpHeightFog() { Shader::GlobalKeywords().EnableKeyword(kLowKeyword); }
// High quality is marked only by the absence of the low keyword, so a step from Low to Medium has
// to turn it off.
void CSExpHeightFogProfilesUser::SetHighQualityExpHeightFog() { Shader::GlobalKeywords().DisableKeyword(kLowKeyword); }

// Of these, the colour, the mask with its place, the start height, the ray length and both layers'
// density, offset and falloff reach the shaders through ShowMist. It copies them when it runs, so
// a value edited afterwards shows at the next refresh.
void ExpHeightFogProfiles::Fields(host::FieldList& f) {
  f("Owner", Owner);
  f("minCameraHeight", minCameraHeight);
  f("maxCameraHeight", maxCameraHeight);
  f("maxObserverHeightDifference", maxObserverHeightDifference);
  f("fog1Density", fog1Density);
  f("fog1HeightFalloff", fog1HeightFalloff);
  f("fog1HeightOffset", fog1HeightOffset);
  f("fog2Density", fog2Density);
  f("fog2HeightFalloff", fog2HeightFalloff);
  f("fog2HeightOffset", fog2HeightOffset);
  f("fogColor", fogColor);
  f("fogMaskTexture", fogMaskTexture);
  f("fogMask2Texture", fogMask2Texture);
  f("fogMaskRwithOldRule", fogMaskRwithOldRule);
  f("maskMinPosXZ", maskMinPosXZ);
  f("maskSizeXZ", maskSizeXZ);
  f("maskGHeightAddMax", maskGHeightAddMax);
  f("heightAddCurve", heightAddCurve);
  f("useDirectionalLightInscattering", useDirectionalLightInscattering);
  f("directionalInscatteringSizeAddCurve", directionalInscatteringSizeAddCurve);
  f("directionalLightDirection", directionalLightDirection);
  f("directionalInscatteringStartDistance", directionalInscatteringStartDistance);
  f("directionalInscatteringColor", directionalInscatteringColor);
  f("directionalInscatteringExponent", directionalInscatteringExponent);
  f("directionalInscatteringExponentCurve", directionalInscatteringExponentCurve);
  f("fogStartHeight", fogStartHeight);
  f("fogEyeRayMaxLength", fogEyeRayMaxLength);
  f("useColorNoise", useColorNoise);
  f("NoiseTexture", NoiseTexture);
  f("NoiseColor", NoiseColor);
  f("colorNoiseOffset", colorNoiseOffset);
  f("colorNoiseTilingXZRatio", colorNoiseTilingXZRatio);
  f("colorNoiseTiling", colorNoiseTiling);
  f("colorNoiseTilingCurve", colorNoiseTilingCurve);
  f("colorNoiseIntensity", colorNoiseIntensity);
  f("colorNoiseIntensityCurve", colorNoiseIntensityCurve);
  f("useDensityNoise", useDensityNoise);
  f("densityNoiseOffset", densityNoiseOffset);
  f("densityNoiseTiling", densityNoiseTiling);
  f("densityNoiseTilingCurve", densityNoiseTilingCurve);
  f("densityNoiseIntensity", densityNoiseIntensity);
  f("densityNoiseIntensityCurve", densityNoiseIntensityCurve);
  f("tempVal_IsGrass", tempVal_IsGrass);
}

}  // namespace Velkin::BigSceneFx
