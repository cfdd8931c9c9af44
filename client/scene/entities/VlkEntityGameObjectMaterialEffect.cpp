#include "scene/entities/VlkEntityGameObjectMaterialEffect.h"

using host::Material;

namespace Velkin::Entities::Materials {

void VlkEntityGameObjectMaterialEffect::ApplyMaterialEffect(const MaterialEffectInfo& info) {
  currentEffect = info;
  if (!go || !go->IsLoaded()) return;
  if (mNewMatDic.empty()) RecordBasicMaterials();
  clearMaterialEffectInfoFlag = false;
  ClearMaterialEffect();
  clearMaterialEffectInfoFlag = true;
  auto [effect, made] = mMatEffectDic.try_emplace(info.Name, go, info);
  if (!made) effect->second.UpdateInfo(info);
  effect->second.Apply();
}

void VlkEntityGameObjectMaterialEffect::ClearMaterialEffect() {
  if (clearMaterialEffectInfoFlag) currentEffect = {};
  RestoreBasicMaterials();
}

// Whatever stands in a first slot and is of no effect is the basic material from now on.
void VlkEntityGameObjectMaterialEffect::RecordBasicMaterials() {
  ForEachEffectSlot(*go, [&](host::Renderer* renderer, Material* first) {
    for (auto& [name, effect] : mMatEffectDic)
      if (effect.Owns(renderer, first)) return;
    Material* before = std::exchange(mNewMatDic[renderer], first);
    if (before != first) host::DestroyNow(before);
  });
}

void VlkEntityGameObjectMaterialEffect::RestoreBasicMaterials() {
  if (mNewMatDic.empty() || !go->IsLoaded()) return;
  ForEachEffectSlot(*go, [&](host::Renderer* renderer, Ref<Material>& first) {
    if (auto found = mNewMatDic.find(renderer); found != mNewMatDic.end()) first = found->second;
  });
  go->UpdateRendererMaterials();
}

void VlkEntityGameObjectMaterialEffect::RefreshMaterialEffectBasicMaterial() {
  if (mMatEffectDic.empty()) return;
  // The other effects must not be made from the current one.
  RecordBasicMaterials();
  RestoreBasicMaterials();
  for (auto& [name, effect] : mMatEffectDic) effect.RefreshBasicMaterial();
  if (currentEffect.Name.empty()) return;
  if (auto current = mMatEffectDic.find(currentEffect.Name); current != mMatEffectDic.end()) current->second.Apply();
}

void VlkEntityGameObjectMaterialEffect::OnPostLoad() {
  if (!currentEffect.Name.empty()) ApplyMaterialEffect(currentEffect);
}

void VlkEntityGameObjectMaterialEffect::OnDestroy() {
  // While an effect has their slots nobody else knows of these copies.
  for (auto& [renderer, basic] : mNewMatDic) host::DestroyNow(basic);
  mNewMatDic.clear();
  mMatEffectDic.clear();
}

}  // namespace Velkin::Entities::Materials
