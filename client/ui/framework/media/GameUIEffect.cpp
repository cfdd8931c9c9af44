/*
 * Loads an effect by name, hangs its instance below the control's node and keeps layer, order,
 * scale and masking in step with the screen. PrefabName or OnShow leads to Load, which replaces
 * the resource in actor_, and Loaded then applies what was asked for meanwhile. The setters act on
 * the instance if there is one. Otherwise order, layer and rotation wait in optionals that the
 * next Loaded uses up, while scale and masking are kept for each later instance too.
 */
#include "ui/framework/media/GameUIEffect.h"

#include "host/canvas/Canvas.h"
#include "host/particles/ParticleSystem.h"
#include "ui/framework/UILogicBase.h"
#include "ui/framework/facade/UI.h"
#include "ui/widgets/effects/UIEffectScale.h"
#include "ui/widgets/input/ControlSound.h"

using Externals = VlkGame::Facade::UI::Externals;

namespace VlkGame {

// Rows may be cloned from one that shows an effect. Theirs are for their own controls to choose.
void GameUIEffect::OnInit() {
  GameUIComponent::OnInit();
  // Backwards, because destroying a child at once shifts the indexes of those after it.
  for (int i = gameObject->transform()->ChildCount(); i-- > 0;) {
    auto* scale = gameObject->transform()->Child(i)->GetComponent<UIEffectScale>();
    if (scale && scale->strayed) host::DestroyNow(scale->gameObject());
  }
}

void GameUIEffect::PrefabName(const std::string& name) {
  // The same name does nothing once a load was begun, even if it is still running. Without actor_
  // it goes on, so repeating the name can start a load that was put off while hidden.
  if (name == prefabName_ && actor_) return;
  prefabName_ = name;
  if (Visible() || loadResOnHide_) Load();
}
void GameUIEffect::PrefabNameSpecialSound(const std::string& name) {
  // Must be asked before the name changes, as it compares with the former one.
  bool there = name == prefabName_ && ActorGameObject() && Visible();
  prefabName_ = name;
  if (name.empty() || !gameObject) return;
  if (Scale()) Scale()->Dirty(true);
  if (there) return;
  if (!Visible()) Visible(true);
  // Switched off and on again, so an instance that is already there gets activated anew.
  EffectVisible(false);
  if (HasBegun()) EffectVisible(true);  // showing it may have loaded it
  else Load();
}

void GameUIEffect::Load() {
  if (prefabName_.empty() || (!IgnoreLowQualityLoadCheck && !Externals::CanLoadEffect(prefabName_))) return;
  DisposeActor();
  actor_ = std::make_unique<Velkin::Resources::GameObjectResource>();
  // Subscribed before Load, so that even a load that finished at once would be heard.
  actor_->OnResLoaded += {this, &GameUIEffect::Loaded};
  actor_->Name(prefabName_);
  actor_->Load();
}

void GameUIEffect::Loaded() {
  GameObject* actor = ActorGameObject();
  if (!actor) return;
  // The control's node may have gone while the effect was loading.
  if (!gameObject) return DisposeActor();
  actor->SetActive(true);
  actor->transform()->Parent(gameObject->transform(), false);
  actor->transform()->LocalPosition(host::Vec3(0));
  actor->transform()->LocalRotation(rotation_.value_or(host::Quat(1, 0, 0, 0)));
  rotation_.reset();
  actor->transform()->LocalScale(scale_);

  host::Canvas* canvas = LogicHandler ? LogicHandler->Canvas() : nullptr;
  const bool hidden = canvas && !canvas->Enabled();
  const int ownLayer = hidden ? Externals::LayerOutUI : Externals::LayerDefUI;
  // A layer set beforehand wins over the one that follows from the canvas.
  actor->SetLayerRecursively(layer_.value_or(ownLayer));
  layer_.reset();
  effScale_ = actor->GetOrAddComponent<UIEffectScale>();
  effScale_->ofControl = true;
  if (isUseDefultOrder_) effScale_->RecordEffectOrder();
  else effScale_->RefreshEffectOrder();
  if (!effScale_->useNormal) effScale_->normalCustomOrder = 0;
  effScale_->Maskable(maskable_);
  // An order asked for with SetOrder wins and is used up here. A later effect in the same control
  // follows the canvas again, unless SetOrder is called before it has loaded.
  if (auto order = std::exchange(order_, std::nullopt)) SetOrder(*order);
  else if (canvas) SetOrderWithCanvas(canvas->SortingOrder());
  effScale_->SetModifiedMaterial();
  // A copy goes out, since a handler that calls PrefabName would change the string its argument
  // refers to. It comes last because that call may also dispose of this instance.
  OnLoadEndCallBack(std::string(prefabName_));  // it may choose another one
}

void GameUIEffect::DisposeActor() {
  // Must come before the reset: Scale finds the component only while actor_ still has the
  // instance.
  host::DestroyNow(Scale());  // the instance may serve another screen next, or the map
  actor_.reset();
}
void GameUIEffect::EffectVisible(bool visible) {
  if (ActorGameObject()) ActorGameObject()->SetActive(visible);
}

void GameUIEffect::SetLayer(int layer) {
  if (ActorGameObject()) ActorGameObject()->SetLayerRecursively(layer);
  else layer_ = layer;
}
UIEffectScale* GameUIEffect::Scale() const { return ActorGameObject() ? effScale_.get() : nullptr; }
void GameUIEffect::SetOrder(int order) {
  if (Scale()) Scale()->SetSortingOrderForce(order);
  else order_ = order;
}
// Not stored without an instance, because Loaded reads the canvas's order itself.
void GameUIEffect::SetOrderWithCanvas(int order) {
  if (Scale()) Scale()->SetSortingOrder(order);
}
void GameUIEffect::Maskable(bool maskable) {
  maskable_ = maskable;
  if (Scale()) Scale()->Maskable(maskable);
}
void GameUIEffect::SetRotation(float yaw, float pitch, float roll) {
  host::Quat rotation = host::FromEuler({yaw, 0, roll}) * host::FromEuler({yaw, 0, pitch});
  if (ActorGameObject()) ActorGameObject()->transform()->LocalRotation(rotation);
  else rotation_ = rotation;
}
void GameUIEffect::SetScale(float x, float y, float z) {
  scale_ = {x, y, z};
  if (ActorGameObject()) ActorGameObject()->transform()->LocalScale(scale_);
}

void GameUIEffect::SetAutoHide(float seconds) {
  if (!CachedVisible()) return;
  // The newest time counts: after SetAutoHide(1), a SetAutoHide(0) hides without waiting for the
  // rest of the second.
  Externals::Cancel({this, &GameUIEffect::HideSelf});
  Externals::After(seconds, {this, &GameUIEffect::HideSelf}, false);
}
void GameUIEffect::HideSelf() { Visible(false); }
void GameUIEffect::Refresh() {
  if (Scale()) Scale()->ResetToBegin();
}
void GameUIEffect::ForceRefersh() {
  Refresh();
  if (Scale()) Scale()->ForceUpdate();
}
void GameUIEffect::StopParticleSystem() {
  if (!Visible() || !ActorGameObject()) return;
  for (auto* system : ActorGameObject()->GetComponentsInChildren<host::ParticleSystem>()) system->Stop(false);
}

void GameUIEffect::OnShow(const std::any& param) {
  GameUIComponent::OnShow(param);
  // Catches up on a name chosen while hidden, and tries a failed load again at each showing.
  if (showPlaySound && !HasBegun()) Load();
}
// One that failed may have come meanwhile.
bool GameUIEffect::HasBegun() const {
  return actor_ && actor_->Name() == prefabName_ && actor_->ResStatus() != Velkin::Resources::ResStatus::ERROR;
}
void GameUIEffect::OnHide() {
  GameUIComponent::OnHide();
  // Otherwise the time of this showing would run on and hide the next one.
  Externals::Cancel({this, &GameUIEffect::HideSelf});
  SetVisible(false);
  auto* audio = ActorGameObject() ? ActorGameObject()->GetComponent<VkGUI::UIAudio>() : nullptr;
  if (audio && !audio->ValidAudio.empty()) Facade::UI::StopValidAudio(audio->ValidAudio);
  else Facade::UI::StopEffectAudio(prefabName_);
}
void GameUIEffect::OnCanvasEnableChange(bool enable) {
  GameUIComponent::OnCanvasEnableChange(enable);
  // While the effect is still loading this lands in layer_, so a canvas switched meanwhile decides
  // the layer in Loaded.
  SetLayer(enable ? Externals::LayerDefEffect : Externals::LayerOutUI);
}
void GameUIEffect::Dispose() {
  Externals::Cancel({this, &GameUIEffect::HideSelf});
  DisposeActor();
}

}  // namespace VlkGame
