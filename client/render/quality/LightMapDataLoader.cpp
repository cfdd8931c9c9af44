/*
 * Puts a template's baked lightmaps among the scene's and points its renderers at them by index.
 * Enabling a loader finds or makes a place for each set of textures and counts the loader as a
 * user; disabling takes the count back and empties the places that nobody uses any more. The list
 * called used is shared by all loaders, with one element per loader and set. Indices of entries in
 * use must not shift, so only gaps at the end are cut off.
 */
#include "render/quality/LightMapDataLoader.h"

#include <algorithm>

#include "engine/core/D.h"
#include "host/objects/GameObject.h"

using host::Environment;
using host::LightmapData;

REGISTER(CustomLightMapDataMap);
REGISTER(LightMapDataLoader);

namespace {

// Each once for every enabled loader that uses it.
std::vector<CustomLightmapData> used;

// Renderers know their lightmap by its place, so an entry that goes leaves a gap for the next that comes.
bool IsGap(const LightmapData& lightmap) { return CustomLightmapData().IsA(lightmap); }

// Looks for the same textures first, then for a gap, and appends last. In a list of A, gap, B,
// asking for B gives 2, a new C takes 1, and a D after it is appended at 3.
int PlaceOf(const CustomLightmapData& data) {
  // Empty data would match a gap, so it is sorted out first and gets -1, no lightmap.
  if (data.IsNull()) return -1;
  std::vector<LightmapData>& all = Environment::Current().lightmaps;
  auto found = std::ranges::find_if(all, [&](const LightmapData& lightmap) { return data.IsA(lightmap); });
  if (found == all.end()) found = std::ranges::find_if(all, IsGap);
  // Growing the vector can move its elements, so the iterator is taken anew from emplace.
  if (found == all.end()) found = all.emplace(found);
  *found = *data.GetLightmapData();
  return int(found - all.begin());
}

}  // namespace

CustomLightmapData::CustomLightmapData(const host::LightmapData* lightmap) {
  if (lightmap) {
    LightmapColor = lightmap->lightmapColor;
    LightmapDir = lightmap->lightmapDir;
    ShadowMask = lightmap->shadowMask;
  }
}

std::optional<LightmapData> CustomLightmapData::GetLightmapData() const {
  return IsNull() ? std::nullopt : std::optional(LightmapData{LightmapColor, LightmapDir, ShadowMask});
}

bool CustomLightmapData::Equals(const CustomLightmapData& other) const {
  return LightmapColor.Same(other.LightmapColor) && LightmapDir.Same(other.LightmapDir) && ShadowMask.Same(other.ShadowMask);
}

void CustomLightmapData::Fields(host::FieldList& f) {
  f("LightmapColor", LightmapColor);
  f("LightmapDir", LightmapDir);
  f("ShadowMask", ShadowMask);
}

void MeshLightmapData::Fields(host::FieldList& f) {
  f("LightmapScaleOffset", LightmapScaleOffset);
  f("LightmapData", LightmapData);
}

void BakingData::Fields(host::FieldList& f) {
  f("lightmapBakeType", lightmapBakeType);
  f("mixedLightingMode", mixedLightingMode);
  f("isBaked", isBaked);
}

void EnvData::Fields(host::FieldList& f) { f("subtractiveShadowColor", subtractiveShadowColor); }

void CustomLightMapDataMap::Fields(host::FieldList& f) {
  f("LightMapDatas", LightMapDatas);
  f("mainLightData", mainLightData);
  f("envData", envData);
}

// Loaders keep their own lists. One that is disabled after this finds no use of its data and
// leaves the scene's entries alone.
void LightMapDataLoader::Clear() { used.clear(); }

void LightMapDataLoader::Awake() {
  for (host::Light* light : gameObject()->GetComponentsInChildren<host::Light>()) lights.emplace_back(light);
}

void LightMapDataLoader::Apply(bool counts) {
  if (!asset) return;
  // Renderers and data belong together by index, so with unequal lengths nothing is applied at
  // all.
  if (renders.size() != asset->LightMapDatas.size())
    return VlkGame::D::Error("[LightMapDataLoader:::OnEnable] renders length({0}) != datas length({1}) : {2}", renders.size(),
                             asset->LightMapDatas.size(), Name());
  for (size_t i = 0; i < renders.size(); ++i) {
    // An empty slot is passed over but keeps its index, so the pairs after it still match.
    if (!renders[i]) continue;
    const auto& [scaleOffset, data] = asset->LightMapDatas[i];
    renders[i]->LightmapIndex(PlaceOf(data));
    renders[i]->LightmapScaleOffset(scaleOffset);
    // Several renderers may share the same textures, yet the loader counts once. RefreshLM passes
    // false, since its loader was counted when it was enabled.
    if (counts && !data.IsNull() && !std::ranges::count(lightmapDatas, data)) {
      lightmapDatas.push_back(data);
      used.push_back(data);
    }
  }
  auto sun =
      std::ranges::find_if(lights, [](host::Light* light) { return light && light->Kind() == host::LightType::Directional; });
  const BakingData& baking = asset->mainLightData;
  // Only the first directional light gets the baked settings. Lights that have gone since Awake
  // are skipped.
  if (sun != lights.end()) (*sun)->BakingOutput({0, 0, baking.lightmapBakeType, baking.mixedLightingMode, baking.isBaked});
  Environment::Current().subtractiveShadowColor = asset->envData.subtractiveShadowColor;
}

void LightMapDataLoader::OnDisable() {
  std::vector<LightmapData>& all = Environment::Current().lightmaps;
  // Taking the list leaves it empty, so the next enabling counts afresh.
  for (const CustomLightmapData& data : std::exchange(lightmapDatas, {})) {
    auto use = std::ranges::find(used, data);
    if (use == used.end()) continue;
    used.erase(use);
    // If two loaders use A, the first to go removes one of its two elements and the entry stays;
    // the second finds none left and turns it into a gap.
    if (!std::ranges::count(used, data))
      std::ranges::replace_if(all, [&](const LightmapData& lightmap) { return data.IsA(lightmap); }, LightmapData());
  }
  while (!all.empty() && IsGap(all.back())) all.pop_back();
  // Their places may go to others.
  for (host::MeshRenderer* renderer : renders)
    if (renderer && asset) renderer->LightmapIndex(-1);
}
