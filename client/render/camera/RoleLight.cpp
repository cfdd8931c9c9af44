/*
 * Hands shaders the ambient light of figures through global properties, as one flat colour or as a
 * gradient of vectors, with a keyword that says which of the two holds. RoleLight works it out
 * from its own colours at each update, while AmbientApplyer takes it from a profile, together with
 * the scene's ambient light, sky, reflection and fog. Both write to the same global state, so
 * whoever writes last wins.
 */
#include "render/camera/RoleLight.h"

#include "host/draw/ColorSpace.h"
#include "host/draw/RenderQuality.h"
#include "host/draw/Shader.h"
#include "worldmap/view/environment/AmbientProfiles.h"
#include "worldmap/view/environment/AmbientSH.h"

using host::PropertyId;
using host::Shader;
using host::Vec4;
using Velkin::BigSceneFx::AmbientProfiles;

REGISTER(RoleLight);
REGISTER(AmbientApplyer);

static void UseGradient(bool on) {
  static const PropertyId keyword = "_ROLE_GI_TRILIGHT";
  Shader::GlobalKeywords().Keyword(keyword, on);
}

void RoleAmbient::Flat(const host::Color& color) {
  static const PropertyId name = "_RoleAmbientColor";
  UseGradient(false);
  Shader::Globals().SetColor(name, host::GammaToLinear(color));
}

void RoleAmbient::Gradient(std::span<const Vec4> vectors, bool forScreens) {
  // The flag picks the row: false for the world's figures, true for those of screens. Within a row
  // the order must match the vectors: the first goes to SHAr, the seventh to SHC.
  static const PropertyId names[2][7] = {
      {"_RoleAmbientSHAr", "_RoleAmbientSHAg", "_RoleAmbientSHAb", "_RoleAmbientSHBr", "_RoleAmbientSHBg", "_RoleAmbientSHBb",
       "_RoleAmbientSHC"},
      {"_RoleAmbientSHAr_Custom", "_RoleAmbientSHAg_Custom", "_RoleAmbientSHAb_Custom", "_RoleAmbientSHBr_Custom",
       "_RoleAmbientSHBg_Custom", "_RoleAmbientSHBb_Custom", "_RoleAmbientSHC_Custom"}};
  UseGradient(true);
  // Vectors beyond the seventh are ignored; with fewer, the remaining properties keep their
  // earlier values.
  for (size_t i = 0; i < std::min(vectors.size(), std::size(names[0])); ++i)
    Shader::Globals().SetVector(names[forScreens][i], vectors[i]);
}

void RoleAmbient::Apply(const AmbientProfiles& profile) {
  if (profile.RoleAmbientUseTrilight) Gradient(profile.RoleAmbientSHs, false);
  else Flat(profile.RoleAmbientColor);
}

void RoleLight::Update() {
  if (colorType == COLOR_TYPE::SINGLE) return RoleAmbient::Flat(roleAmbientColor);
  // The swap below touches the first three vectors only: one that starts (0, 0.5, 0) becomes (0,
  // 0, 0.5), so what changed with height now changes with depth.
  auto vectors = Velkin::BigSceneFx::AmbientSH::Calculate(roleAmbientSkyColor, roleAmbientEquatorColor, roleAmbientGroundColor)
                     .ShaderVectors();
  // The artists' colours are made for this order: the sky's comes from ahead.
  for (Vec4& linear : std::span(vectors).first(3)) std::swap(linear.y, linear.z);
  RoleAmbient::Gradient(vectors, colorType == COLOR_TYPE::UI_TRIANGLE);
}

void RoleLight::Fields(host::FieldList& f) {
  f("colorType", colorType);
  f("roleAmbientColor", roleAmbientColor);
  f("roleAmbientSkyColor", roleAmbientSkyColor);
  f("roleAmbientEquatorColor", roleAmbientEquatorColor);
  f("roleAmbientGroundColor", roleAmbientGroundColor);
}

void AmbientApplyer::OnEnable() {
  // Without a profile all surroundings stay as they are.
  if (!mDstProfile) return;
  const AmbientProfiles& profile = *mDstProfile;
  RoleAmbient::Apply(profile);
  host::RenderQuality::Current().lodBias = profile.lodBias;

  // These settings are global: they outlast this component's being disabled, until something else
  // writes them.
  host::Environment& around = host::Environment::Current();
  around.ambientMode = profile.AmbientMode;
  // Colours are written only for the mode that uses them. Under another mode the earlier ones stay
  // in place.
  if (profile.AmbientMode == host::AmbientMode::Flat) around.ambientLight = profile.AmbientLight;
  if (profile.AmbientMode == host::AmbientMode::Trilight) {
    around.ambientSkyColor = profile.AmbientSkyColor;
    around.ambientEquatorColor = profile.AmbientEquatorColor;
    around.ambientGroundColor = profile.AmbientGroundColor;
  }
  around.skybox = profile.SkyBoxMaterial;
  around.defaultReflectionMode = profile.ReflectMode;
  // Tint, picture and intensity belong to a custom reflection alone; otherwise their old values
  // are kept.
  if (profile.ReflectMode == host::ReflectionMode::Custom) {
    Shader::Globals().SetVector("_EnvironmentReflectionColor", profile.ReflectionColorVector());
    around.customReflection = profile.CustomReflection;
    around.reflectionIntensity = profile.ReflectIntensity;
  }
  around.fog = profile.SetFog;
  if (profile.SetFog) {
    around.fogMode = profile.FogMode;
    around.fogColor = profile.FogColor;
  }
  // Distances and density are written even with fog off, unlike mode and colour, so they are
  // already the profile's if fog is switched on later.
  around.fogStartDistance = profile.FogStartDistance;
  around.fogEndDistance = profile.FogEndDistance;
  around.fogDensity = profile.fogDensity;
}

void AmbientApplyer::Fields(host::FieldList& f) { f("mDstProfile", mDstProfile); }
