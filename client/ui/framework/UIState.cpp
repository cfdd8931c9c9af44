#include "ui/framework/UIState.h"

#include "engine/core/TimerMod.h"
#include "ui/framework/controls/GameImage.h"
#include "ui/framework/controls/GameLabel.h"

using host::GameObject;
using VkGUI::UITweener;

namespace VlkGame {

REGISTER(UIState);
REGISTER(UIStateGroup);

namespace {

// The later of two with one name counts.
template <class List>
int PlaceOf(const List& states, std::string_view name) {
  for (size_t i = states.size(); i-- > 0;)
    if (states[i].stateName == name) return int(i);
  return -1;
}
template <class List>
std::string NameAt(const List& states, int index) {
  return index >= 0 && index < int(states.size()) ? states[size_t(index)].stateName : "";
}

void CallAfter(host::Component* owner, const Func<void>& callback, float seconds) {
  if (callback) TimerMod::SetTimeout({owner, [callback] { callback(); }}, seconds);
}

}  // namespace

bool UIState::SetState(std::string_view name, const Func<void>& callback) {
  return SetState(PlaceOf(runtimeStates, name), callback);
}

bool UIState::SetState(int index, const Func<void>& callback) {
  if (index < 0 || index >= int(runtimeStates.size())) return false;
  const RuntimeState& state = runtimeStates[size_t(index)];
  std::vector<const GameObject*> mentioned;
  auto shown = [&]<class T>(GameObject* node, std::type_identity<T>, bool visible) {
    mentioned.push_back(node);
    auto control = Make<T>(node);
    control->Visible(visible);
    return control;
  };

  for (const GameStateEnable& entry : state.stateEnable)
    if (entry.gameObject) shown(entry.gameObject, std::type_identity<GameUIComponent>(), entry.enable);
  for (const GameStatePos& entry : state.statePos) {
    if (!entry.gameObject) continue;
    host::RectTransform* rect = shown(entry.gameObject, std::type_identity<GameUIComponent>(), true)->Widget();
    if (!rect) continue;
    rect->AnchoredPosition3D(entry.anchoredPosition);
    rect->SizeDelta(entry.sizeDelta);
    rect->LocalEulerAngles(entry.roation);
    rect->LocalScale(entry.scale);
  }
  for (const GameStateImage& entry : state.stateImage) {
    if (!entry.gameObject) continue;
    auto image = shown(entry.gameObject, std::type_identity<GameImage>(), true);
    image->DynSize(entry.isNativeSize);
    if (!entry.sprite.empty()) image->Sprite(entry.sprite);
    image->Color(entry.color);
  }
  for (const GameStateTextMesh& entry : state.stateTextMesh) {
    if (!entry.gameObject) continue;
    auto label = shown(entry.gameObject, std::type_identity<GameLabel>(), true);
    if (entry.fontSize > 0) label->FontSize(entry.fontSize);
    if (entry.isChangeContent) label->Text(entry.content);
    label->Color(entry.color);
  }
  duration = 0;
  for (const GameStateTween& entry : state.stateTween) {
    if (!entry.tweener) continue;
    mentioned.push_back(entry.tweener);
    duration = std::max(duration, entry.Set(ControlOf(entry.tweener)));
  }

  for (const auto& node : defaults) {
    if (!node || !node->ActiveSelf() || std::ranges::find(mentioned, node.get()) != mentioned.end()) continue;
    if (GameUIComponent* control = ControlOf(node)) control->Visible(false);
    else node->SetActive(false);
  }
  CallAfter(this, callback, duration);
  return true;
}

float UIState::GameStateTween::Set(GameUIComponent* control) const {
  if (!tweener->ActiveSelf()) {
    if (control) control->Visible(true);
    else tweener->SetActive(true);
  }
  auto tweens = inclueChild ? tweener->GetComponentsInChildren<UITweener>() : tweener->GetComponents<UITweener>();
  UITweener* longest = nullptr;
  float seconds = 0;
  for (UITweener* tween : tweens) {
    tween->Enabled(false);
    tween->ClearOnFinish();
    if (tween->delay + tween->duration < seconds) continue;
    longest = tween;
    seconds = tween->delay + tween->duration;
  }
  if (playFinishHide && activate && longest)
    longest->SetOnFinished({{tweener.get(), [node = tweener] { node->SetActive(false); }}, true});
  for (UITweener* tween : tweens) {
    if (!activate) break;
    if (isTweenForwardOrReverse) {
      if (isReset) tween->ResetToBeginning();
      tween->PlayForward();
    } else {
      if (isReset) tween->ResetToEnding();
      tween->PlayReverse();
    }
  }
  return seconds;
}

void UIState::Bind(std::span<const Control> controls) {
  for (const Control& control : controls)
    if (control && control->gameObject && ControlOf(control->gameObject) != control.get())
      bound_.push_back({control->gameObject, control});
}
GameUIComponent* UIState::ControlOf(const GameObject* node) const {
  for (const Bound& bound : bound_)
    if (bound.node == node) return bound.control.get();
  return nullptr;
}

bool UIStateGroup::SetGroup(std::string_view name, const Func<void>& callback) {
  int index = PlaceOf(states, name);
  if (index < 0) return false;
  currentGroup = name;
  float duration = 0;
  for (const StateItem& item : states[size_t(index)].stateItems) {
    if (!item.state) continue;
    item.state->SetState(item.selectName);
    duration = std::max(duration, item.state->duration);
  }
  CallAfter(this, callback, duration);
  return true;
}

void GameUIState::OnInit() {
  GameUIComponent::OnInit();
  state_ = gameObject->GetComponent<UIState>();
  if (state_) currentState_ = NameAt(state_->runtimeStates, state_->stateIndex);
}
bool GameUIState::SetState(std::string_view name, const Func<void>& callback) {
  if (!state_ || !state_->SetState(name, callback)) return false;
  currentState_ = name;
  return true;
}
void GameGroup::OnInit() {
  GameUIComponent::OnInit();
  group_ = gameObject->GetComponent<UIStateGroup>();
  if (group_) currentState_ = NameAt(group_->states, group_->stateIndex);
}
bool GameGroup::SetGroup(std::string_view name, const Func<void>& callback) {
  if (!group_ || !group_->SetGroup(name, callback)) return false;
  currentState_ = name;
  return true;
}

void UIState::GameStateEnable::Fields(host::FieldList& f) {
  f("gameObject", gameObject);
  f("enable", enable);
}
void UIState::GameStatePos::Fields(host::FieldList& f) {
  f("gameObject", gameObject);
  f("anchoredPosition", anchoredPosition);
  f("sizeDelta", sizeDelta);
  f("roation", roation);
  f("scale", scale);
}
void UIState::GameStateImage::Fields(host::FieldList& f) {
  f("gameObject", gameObject);
  f("sprite", sprite);
  f("color", color);
  f("isNativeSize", isNativeSize);
}
void UIState::GameStateTextMesh::Fields(host::FieldList& f) {
  f("gameObject", gameObject);
  f("color", color);
  f("fontSize", fontSize);
  f("isChangeContent", isChangeContent);
  f("content", content);
}
void UIState::GameStateTween::Fields(host::FieldList& f) {
  f("tweener", tweener);
  f("activate", activate);
  f("isReset", isReset);
  f("isTweenForwardOrReverse", isTweenForwardOrReverse);
  f("inclueChild", inclueChild);
  f("playFinishHide", playFinishHide);
}
void UIState::RuntimeState::Fields(host::FieldList& f) {
  f("stateName", stateName);
  f("stateEnable", stateEnable);
  f("statePos", statePos);
  f("stateImage", stateImage);
  f("stateTextMesh", stateTextMesh);
  f("stateTween", stateTween);
}
void UIState::Fields(host::FieldList& f) {
  f("stateIndex", stateIndex);
  f("runtimeStates", runtimeStates);
  f("defaults", defaults);
}
void UIStateGroup::StateItem::Fields(host::FieldList& f) {
  f("state", state);
  f("selectName", selectName);
}
void UIStateGroup::State::Fields(host::FieldList& f) {
  f("stateName", stateName);
  f("stateItems", stateItems);
}
void UIStateGroup::Fields(host::FieldList& f) {
  f("stateIndex", stateIndex);
  f("states", states);
}

}  // namespace VlkGame
