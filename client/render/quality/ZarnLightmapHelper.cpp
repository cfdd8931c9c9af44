/*
 * Finds the enabled helper that belongs to an ambient profile, and sets the shader globals for
 * baked lighting. Helpers enter a shared list while they are enabled, and TryFindLightmapHelper
 * searches it in that order. The keyword switches and Refresh write to global shader state, so
 * they affect more than the helper's own scene.
 */
#include "render/quality/ZarnLightmapHelper.h"

#include "host/draw/Light.h"
#include "host/draw/Shader.h"
#include "host/draw/light/Environment.h"
#include "host/objects/GameObject.h"
#include "worldmap/view/environment/AmbientProfiles.h"

using host::Shader;

REGISTER(ZarnLightmapHelper);
REGISTER(ZarnLightmapInit);

// Bare pointers that own nothing: OnDisable has to take each out before its helper goes.
static std::vector<ZarnLightmapHelper*> s_lightmapHelpers;

void ZarnLightmapHelper::OnEnable() { s_lightmapHelpers.push_back(this); }
void ZarnLightmapHelper::OnDisable() { std::erase(s_lightmapHelpers, this); }

// A null profile finds nothing; otherwise it would match a helper whose Owner is empty.
ZarnLightmapHelper* ZarnLightmapHelper::TryFindLightmapHelper(const AmbientProfiles* profile) {
  for (ZarnLightmapHelper* helper : s_lightmapHelpers)
    if (profile && helper->Owner.get() == profile) return helper;
  return nullptr;
}

void ZarnLightmapHelper::DisablePointLightingKeyword() { Shader::GlobalKeywords().DisableKeyword(s_zarnPointLighting); }
void ZarnLightmapHelper::EnablePointLightingKeyword() { Shader::GlobalKeywords().EnableKeyword(s_zarnPointLighting); }

void ZarnLightmapHelper::Refresh() {
  // Without a scene root the globals keep their former values.
  if (!sceneRoot) return;
  // The probes are sampled 20 units above the helper's own position.
  const auto c = host::Environment::Current().ProbeAt(transform()->Position() + host::Vec3(0, 20, 0)).light;
  Shader::GlobalKeywords().EnableKeyword("EVALUATE_SH_VERTEX");
  // Each colour channel gets its own vectors, named by one letter of "rgb": k = 1 writes
  // custom_SHAg. In the usual order of spherical harmonics, coefficients 1, 2 and 3 belong to y, z
  // and x, so taking 3, 1, 2 puts them in x, y, z order, with the constant term in w.
  for (int k = 0; k < 3; ++k) {
    Shader::Globals().SetVector(std::string("custom_SHA") + "rgb" [k], { c(k, 3), c(k, 1), c(k, 2), 0.96f * c(k, 0) });
    Shader::Globals().SetVector(std::string("custom_SHB") + "rgb" [k], { 0, 0, c(k, 8), 0 });
  }
  Shader::Globals().SetVector("custom_SHC", {c(0, 8), c(1, 8), c(2, 8), 1});
}

void ZarnLightmapHelper::Fields(host::FieldList& f) {
  f("Owner", Owner);
  f("sceneRoot", sceneRoot);
  f("mainLight", mainLight);
  f("mainLightIntensity", mainLightIntensity);
  f("mainLightColor", mainLightColor);
  f("lightmapBakeBounces", lightmapBakeBounces);
  f("UseAdditionalLightmap", UseAdditionalLightmap);
  f("enviromentSkyColor", enviromentSkyColor);
  f("enviromentEquatorColor", enviromentEquatorColor);
  f("enviromentGroundColor", enviromentGroundColor);
}
