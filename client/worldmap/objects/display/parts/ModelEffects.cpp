/*
 * Loads the effects named in a model's row, hangs them below the model and gives them back on
 * Release. Requests are answered by callback, so each carries the load count of its time, and
 * Release raises that count to disown those still on their way. An arrived effect stands in two
 * lists: effectObjList for giving it back, and the model's DynamicAttackList, through which it is
 * shown and hidden.
 */
#include "worldmap/objects/display/parts/ModelEffects.h"

#include "config/tables/TableModel_Map.h"
#include "engine/core/D.h"
#include "host/base/Text.h"
#include "render/quality/QualityMod.h"
#include "resources/ResourceManagerExtensions.h"
#include "resources/handles/ModelSettings.h"
#include "worldmap/objects/display/proxies/CommonContentResProxyWithEffect.h"

namespace SlgGame {

using VlkGame::D;

namespace {
Velkin::Resources::IResourceManager* Resources() {
  return Velkin::Resources::ResourceManagerExtensions::GetResourceManager(Velkin::Vlk::Root());
}
}  // namespace

bool IsLowQuality() {
  QualityMod& quality = QualityMod::Inst();
  return quality.Level() == QualityLevel::Low || (quality.qualityConfig && quality.AutoLevel() == QualityLevel::Low);
}

void ModelEffects::Load(const TableMain::TableModel_Map* row) {
  if (!row || !proxy_.MainGo()) return;
  // Also raises the count that the callbacks below capture.
  Release();
  row_ = row;
  if (row->Model_Effect.empty() || IsLowQuality()) return;
  auto names = host::Split(row->Model_Effect, "#");
  // Each name needs two numbers, for x and z: "a#b" goes with four. On a mismatch none is loaded.
  if (names.size() != row->Model_Effect_Scale.size() / 2)
    return D::Error("Model_Map,id={0},Model_Effect leng = {1},Model_Effect_Scale leng ={2}", row->id, names.size(),
                    row->Model_Effect_Scale.size());
  if (!(setting_ = proxy_.MapModelSetting())) return D::Error("Model_Map,id={0},MapModelSetting is null", row->id);
  for (std::string_view name : names)
    Resources()->Instantiate<host::GameObject>(std::string(name),
                                               {this, [this, load = load_](const std::string& name, host::GameObject* instance) {
                                                  if (load == load_) OnInstanceEffect(name, instance);
                                                  else if (instance) Resources()->ReleaseInstance(name, instance);
                                                }});
}

void ModelEffects::OnInstanceEffect(const std::string& name, host::GameObject* instance) {
  if (!instance) return;
  host::GameObject* model = CommonContentResProxy::VF::TryGetGameObject(proxy_.ModelHandle());
  // The model may have gone between request and arrival; the instance then goes straight back.
  if (!model || !setting_) {
    D::Error("_modelHandle is null");
    return Resources()->ReleaseInstance(name, instance);
  }
  setting_->DynamicAttackList.push_back(instance);
  effectObjList.push_back(instance);
  // Release gives the instance back under this name, and GetEffectScale looks up the same one.
  instance->Name(name);
  instance->transform()->Parent(model->transform(), false);
  instance->transform()->LocalPose(host::Vec3(0), {1, 0, 0, 0}, GetEffectScale(name));
  instance->Layer(23);
  // Obeys the last Show, even one that came before this effect did.
  instance->SetActive(shown_);
}

host::Vec3 ModelEffects::GetEffectScale(const std::string& name) const {
  if (!row_) return host::Vec3(1);
  auto names = host::Split(row_->Model_Effect, "#");
  // With "a#b" and scales 2, 3, 4, 5, b is at 1 and gets (4, 1, 5). An unknown name keeps scale 1,
  // and a repeated one takes the numbers of its first place.
  auto at = size_t(std::ranges::find(names, name) - names.begin());
  const auto& scales = row_->Model_Effect_Scale;
  return at < names.size() && 2 * at + 1 < scales.size() ? host::Vec3(scales[2 * at], 1, scales[2 * at + 1]) : host::Vec3(1);
}

void ModelEffects::Show(bool show) {
  shown_ = show;
  if (!setting_) return;
  // Goes over the model's whole list, so entries put there by others switch too.
  for (host::GameObject* effect : setting_->DynamicAttackList)
    if (effect) effect->SetActive(show);
}

void ModelEffects::Release() {
  ++load_;
  for (host::GameObject* effect : effectObjList) {
    if (!effect) continue;
    // Taken out before it is given back, so the model's list keeps no pointer to it.
    if (setting_) std::erase(setting_->DynamicAttackList, effect);
    Resources()->ReleaseInstance(std::string(effect->Name()), effect);
  }
  effectObjList.clear();
  setting_ = nullptr;
}

}  // namespace SlgGame
