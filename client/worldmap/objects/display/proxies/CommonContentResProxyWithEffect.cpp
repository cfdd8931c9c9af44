/*
 * Hands out particle effects by name, keeps hidden ones for reuse, and drives the sunken look of
 * the model during a battle. LoadEffect moves a handle from a name's cached list to its showing
 * list, the hiding calls move it back, and DestroyAllEffect gives both lists up. The model's
 * setting is looked up when first needed and remembered together with the parts list found on it,
 * which DestroyModel puts back before the base lets go of the model. Whether those parts are
 * active depends on showsModelEffect_ and on the transparency together.
 */
#include "worldmap/objects/display/proxies/CommonContentResProxyWithEffect.h"

#include "engine/core/D.h"
#include "host/draw/MeshRenderer.h"
#include "resources/handles/ModelSettings.h"
#include "worldmap/objects/display/CommonObjectContent.h"
#include "worldmap/objects/kinds/building/IMapBattleMarch.h"
#include "worldmap/view/visuals/SimpleGameObjParam.h"

namespace SlgGame {

using Velkin::BigSceneFx::View::SimpleGameObjParam;

void CommonContentResProxyWithEffect::OnRelease() {
  transparency_.Release();
  CommonContentResProxy::OnRelease();
  // Set back after the base's release, because LeaveModelParts still needs the old value if the
  // model is destroyed on the way.
  showsModelEffect_ = true;
}

void CommonContentResProxyWithEffect::HideModel() {
  HideAllEffect();
  CommonContentResProxy::HideModel();
}

void CommonContentResProxyWithEffect::DestroyModel() {
  DestroyAllEffect();
  LeaveModelParts();
  CommonContentResProxy::DestroyModel();
}

// Another object will get this model from the cache, with all parts that its makers gave it, and none that came since.
void CommonContentResProxyWithEffect::LeaveModelParts() {
  if (mapModelSetting) {
    // The list goes back first, so that SetPartsActive walks the model's own parts and not those
    // added since.
    mapModelSetting->DynamicAttackList = ownParts_;
    if (!showsModelEffect_) SetPartsActive(true);
  }
  mapModelSetting = nullptr;
  ownParts_.clear();
}

void CommonContentResProxyWithEffect::SetPartsActive(bool active) {
  for (host::GameObject* part : mapModelSetting->DynamicAttackList)
    if (part) part->SetActive(active);
}

// Takes the handle that was hidden longest ago. With one cached at version 3, a call for version 3
// just attaches and shows it and runs the callback at once, while version 4 sets it up and loads
// it again. A new scale or rotation therefore reaches a reused effect only along with another
// version.
int32_t CommonContentResProxyWithEffect::LoadEffect(const std::string& effectName, host::GameObject* target, int32_t version,
                                                    float scale, const Func<void, int>& callback, float Rotation) {
  Effects& effects = effects_[effectName];
  int32_t handle = 0;
  if (!effects.cached.empty()) {
    handle = effects.cached.front();
    effects.cached.erase(effects.cached.begin());
  }
  const bool isNew = VF::IsInvalid(handle);
  if (isNew) handle = VF::CreateCommonlyGameObject(CommonlyGameObjType::ParticleGameObject, -1);
  // Listed before the load, so that a HideEffect from within the callback already finds the
  // handle.
  effects.showing.push_back(handle);

  const bool changed = isNew || VF::GetVersion(handle) != version;
  if (changed) {
    SimpleGameObjParam param;
    param.Layer(23);
    param.SetScale(scale);
    if (Rotation > 0) param.SetRotation(Rotation);
    VF::SetParam(handle, param);
    VF::SetVersion(handle, version);
    VF::SetResName(handle, effectName);
  }
  VF::AttachTo(handle, target);
  VF::SetVisible(handle, true);
  if (changed) VF::Load(handle, callback);
  else if (callback) callback(handle);
  return handle;
}

void CommonContentResProxyWithEffect::Effects::Hide() {
  // Handles that are no longer valid are dropped here: they are not cached, and the whole showing
  // list is cleared.
  for (int32_t handle : showing)
    if (VF::IsValid(handle)) {
      cached.push_back(handle);
      VF::SetVisible(handle, false);
    }
  showing.clear();
}

void CommonContentResProxyWithEffect::HideEffect(const std::string& effectName) {
  auto found = effects_.find(effectName);
  // A name stays known from its first LoadEffect until DestroyAllEffect, so hiding it twice logs
  // nothing.
  if (found == effects_.end())
    return VlkGame::D::Error("[{0}.HideEffect] 找不到特效：{1}", host::FullName(typeid(*this)), effectName);
  found->second.Hide();
}

void CommonContentResProxyWithEffect::HideAllEffect() {
  for (auto& [name, effects] : effects_) effects.Hide();
}

void CommonContentResProxyWithEffect::DestroyAllEffect() {
  // The map is emptied before the first object goes, so code that runs during the destruction
  // finds no half-destroyed entries.
  for (auto& [name, effects] : std::exchange(effects_, {}))
    for (auto* handles : {&effects.showing, &effects.cached})
      for (int32_t& handle : *handles) {
        VF::Detach(handle);
        VF::DestroyGameObject(handle, true, false);
      }
}

MapModelSetting* CommonContentResProxyWithEffect::MapModelSetting() {
  host::GameObject* model = VF::TryGetGameObject(_modelHandle);
  if (!model) return nullptr;
  // The object may have got another model since.
  if (mapModelSetting && mapModelSetting->gameObject() == model) return mapModelSetting;
  mapModelSetting = model->GetComponent<SlgGame::MapModelSetting>();
  if (!mapModelSetting) {
    VlkGame::D::Error("模型 {0} 上会发生战斗 但是未添加配置 MapModelSetting！！！ 无法正常隐藏 必须要添加 否则手机会爆炸！",
                      model->Name());
    mapModelSetting = model->AddComponent<SlgGame::MapModelSetting>();
    mapModelSetting->MeshRenderer = model->GetComponentInChildren<host::MeshRenderer>(true);
  }
  ownParts_ = mapModelSetting->DynamicAttackList;
  return mapModelSetting;
}

void CommonContentResProxyWithEffect::StartChangeModelToTransparent() {
  _owner->Steps.After(0.5f, {this, &CommonContentResProxyWithEffect::ChangeModelToTransparent});
}

void CommonContentResProxyWithEffect::ChangeModelToTransparent() {
  IMapBattleMarch* build = GetBattleBuild();
  if (!build || !build->InBattle() || transparency_.IsOn() || !_mainGo) return;
  // Without a loaded model the step is put off by another half second, and the checks above end
  // the repetition once the battle is over.
  if (SlgGame::MapModelSetting* setting = MapModelSetting()) transparency_.Begin(*_mainGo, *setting);
  else StartChangeModelToTransparent();  // once there is a model
}

void CommonContentResProxyWithEffect::RevertModelToTransparent() {
  // The battle may be over within the half second.
  _owner->Steps.Cancel({this, &CommonContentResProxyWithEffect::ChangeModelToTransparent});
  transparency_.Revert();
  // Has to follow Revert, since ShowModelEffect asks whether the transparency is on. Parts that
  // were switched off during the battle stay off.
  ShowModelEffect(showsModelEffect_);
}

void CommonContentResProxyWithEffect::ShowModelEffect(bool show) {
  // The wish is kept even while the battle overrides it: with show true and the transparency on,
  // the parts stay inactive until RevertModelToTransparent applies it.
  showsModelEffect_ = show;
  if (mapModelSetting) SetPartsActive(show && !transparency_.IsOn());
}

}  // namespace SlgGame
