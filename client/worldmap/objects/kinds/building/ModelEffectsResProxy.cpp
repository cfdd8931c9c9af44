/*
 * Loads the effects named in the model's row, hangs them under the model and shows or hides them
 * along with it. LoadMineResEffect asks for each name, OnInstanceEffect takes what arrives, and
 * ReleaseEffect gives all of it back. The load counter tells a current answer from a late one, and
 * setting_ is set only while a load holds.
 */
#include "worldmap/objects/kinds/building/ModelEffectsResProxy.h"

#include "config/tables/TableModel_Map.h"
#include "engine/core/D.h"
#include "host/base/Text.h"
#include "resources/TheResources.h"
#include "resources/handles/ModelSettings.h"
#include "worldmap/objects/display/parts/IsLowQuality.h"

using Velkin::Resources::TheResources;

namespace SlgGame {

using VlkGame::D;

void ModelEffectsResProxy::OnRelease() {
  ReleaseEffect();  // before the model goes to its cache with them
  Base::OnRelease();
}

void ModelEffectsResProxy::ShowModel() {
  Base::ShowModel();
  if (!LodUIControl) return;
  // It may have loaded while the camera was far.
  if (!setting_ && ModelInSight() && VF::IsLoaded(_modelHandle)) LoadMineResEffect();
  ShowModelEffect(ModelInSight());
}

void ModelEffectsResProxy::HideModel() {
  Base::HideModel();
  ShowModelEffect(false);
}

void ModelEffectsResProxy::OnLodChanged(int32_t lod) {
  if (!_baseData) return;
  Base::OnLodChanged(lod);
  ShowOrHideLod3Icon();
  // Lods 0 and 1 show the effects; from 2 on they are hidden.
  ShowModelEffect(lod < 2);
}

void ModelEffectsResProxy::LoadMineResEffect() {
  const TableMain::TableModel_Map* row = Build() ? Build()->ModelMapCfg() : nullptr;
  if (!row || !_mainGo) return;
  // This raises load_, so it must come before the callbacks below capture the number.
  ReleaseEffect();
  row_ = row;
  if (row->Model_Effect.empty() || IsLowQuality()) return;
  auto names = host::Split(row->Model_Effect, "#");
  // Each name has two scales, x and z, so 3 names need 6 values. The division drops a remainder,
  // so 7 would pass as well.
  if (names.size() != row->Model_Effect_Scale.size() / 2)
    return D::Error("Model_Map,id={0},Model_Effect leng = {1},Model_Effect_Scale leng ={2}", row->id, names.size(),
                    row->Model_Effect_Scale.size());
  if (!(setting_ = MapModelSetting())) return D::Error("Model_Map,id={0},MapModelSetting is null", row->id);
  for (std::string_view name : names)
    TheResources()->Instantiate<host::GameObject>(std::string(name),
                                                  {this, [this, load = load_](const std::string& name, host::GameObject* instance) {
                                                     // The number was captured by value. After another
                                                     // load or a release it no longer matches, and the
                                                     // instance goes straight back.
                                                     if (load == load_) OnInstanceEffect(name, instance);
                                                     else if (instance) TheResources()->ReleaseInstance(name, instance);
                                                   }});
}

void ModelEffectsResProxy::OnInstanceEffect(const std::string& name, host::GameObject* instance) {
  if (!instance) return;
  host::GameObject* model = VF::TryGetGameObject(_modelHandle);
  if (!model || !setting_) {
    D::Error("_modelHandle is null");
    return TheResources()->ReleaseInstance(name, instance);
  }
  setting_->DynamicAttackList.push_back(instance);
  effectObjList.push_back(instance);
  // ReleaseEffect reads this name to return the instance, so it has to stay the resource's name.
  instance->Name(name);
  instance->transform()->Parent(model->transform(), false);
  instance->transform()->LocalPose(host::Vec3(0), {1, 0, 0, 0}, GetEffectScale(name));
  instance->Layer(23);
  instance->SetActive(showsModelEffect_ && !transparency_.IsOn());
}

// The place of the name gives the place of its pair: with "a#b" and scales 1, 2, 3, 4, b gets (3,
// 1, 4). An unknown name keeps scale 1.
host::Vec3 ModelEffectsResProxy::GetEffectScale(const std::string& name) const {
  if (!row_) return host::Vec3(1);
  auto names = host::Split(row_->Model_Effect, "#");
  auto at = size_t(std::ranges::find(names, name) - names.begin());
  const auto& scales = row_->Model_Effect_Scale;
  return at < names.size() && 2 * at + 1 < scales.size() ? host::Vec3(scales[2 * at], 1, scales[2 * at + 1]) : host::Vec3(1);
}

void ModelEffectsResProxy::ReleaseEffect() {
  ++load_;
  for (host::GameObject* effect : effectObjList) {
    if (!effect) continue;
    // The model's list must forget the effect before the instance is returned, or it would keep a
    // pointer to it.
    if (setting_) std::erase(setting_->DynamicAttackList, effect);
    TheResources()->ReleaseInstance(std::string(effect->Name()), effect);
  }
  effectObjList.clear();
  setting_ = nullptr;
}

}  // namespace SlgGame
