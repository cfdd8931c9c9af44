/*
 * Packs the fog settings into global shader values on each update, so a changed field takes effect
 * with the next one.
 */
#include "render/effects/VkFogSetting.h"

#include "host/draw/Shader.h"

REGISTER(VkFogSetting);

Ref<VkFogSetting> VkFogSetting::Singleton;

void VkFogSetting::Update() {
  static const host::PropertyId fog = "vk_FogParams", pointFog = "vk_PointFogParams", noise = "vk_NoiseTex",
                                noisePlace = "vk_NoiseTillingOffset";
  distanceFogDensity = heightFogDensity = pointFogDensity = 1;
  host::PropertyBlock& globals = host::Shader::Globals();
  // The type is spread over flags: x is 0 for distance fog and -1 otherwise, z is 1 for height
  // fog. Height fog at 20 with a maximum of 1 gives (-1, 20, 1, 1).
  globals.SetVector(fog, {_fogType == FogType::Distance ? 0 : -1, useHeroHeight ? heroFogHeight : fogHeight,
                          _fogType == FogType::Height, maxFogDensity});
  globals.SetVector(pointFog, {fogColorMultiple, _fogType == FogType::Sphere, 0, noiseExtent});
  // Null is set on purpose when noise is off, or the last texture would stay in the globals. The
  // tiling may stay as it was.
  globals.SetTexture(noise, fogNoised ? noiseTex.get() : nullptr);
  if (fogNoised) globals.SetVector(noisePlace, noiseTillingOffset);
}

void VkFogSetting::Fields(host::FieldList& f) {
  f("_fogType", _fogType);
  f("useHeroHeight", useHeroHeight);
  f("fogHeight", fogHeight);
  f("heroFogHeight", heroFogHeight);
  f("maxFogDensity", maxFogDensity);
  f("fogColorMultiple", fogColorMultiple);
  f("fogNoised", fogNoised);
  f("noiseTex", noiseTex);
  f("noiseTillingOffset", noiseTillingOffset);
  f("noiseExtent", noiseExtent);
  f("distanceFogDensity", distanceFogDensity);
  f("heightFogDensity", heightFogDensity);
  f("pointFogDensity", pointFogDensity);
  f("lightFixIntensity", lightFixIntensity);
}
