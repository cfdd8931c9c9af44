/*
 * Switches nodes between named looks: a state lists nodes to show, place, colour, write on, tween
 * or animate, and nodes in `defaults` that it doesn't mention are hidden. SetState first takes
 * back unfinished hiding tweens, then applies the looks, then starts tweens and animations, and at
 * the end hides the rest and sets the timer for the callback. `farewells_` carries the hiding
 * tweens from one call to the next. UIStateGroup sets several such components at once, while
 * GameUIState and GameGroup are controls that remember the current name.
 */
#include "ui/framework/UIState.h"

#include "engine/core/TimerMod.h"
#include "host/animation/Animation.h"
#include "host/objects/Copies.h"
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
  // Tests before it counts down, so the unsigned index never passes below 0. With the names a, b,
  // a, a search for a gives 2.
  for (size_t i = states.size(); i-- > 0;)
    if (states[i].stateName == name) return int(i);
  return -1;
}
template <class List>
std::string NameAt(const List& states, int index) {
  // The sign is tested before the cast, which would turn -1 into a huge index.
  return index >= 0 && index < int(states.size()) ? states[size_t(index)].stateName : "";
}

// False where there is no node, or no more once its control has shown.
bool Wake(const Ref<GameObject>& node, GameUIComponent* control) {
  if (!node) return false;
  if (control) control->Visible(true);
  else node->SetActive(true);
  return bool(node);
}

// Of the node, and below it where that is asked for, but not of what is switched off there. The whole node may lie on a hidden
// tab: what plays on it waits until that shows.
template <class T>
std::vector<Ref<T>> PartsOf(const GameObject& node, bool below) {
  auto parts = below ? node.GetComponentsInChildren<T>(true) : node.GetComponents<T>();
  // Climbs from each part towards the node and stops at the first object that is switched off. For
  // node > A (off) > B, a part on B gets as far as A and is dropped. The node's own switch isn't
  // looked at.
  std::erase_if(parts, [&](const T* part) {
    const host::Transform* at = part->transform();
    while (at != node.transform() && at->gameObject()->ActiveSelf()) at = at->Parent();
    return at != node.transform();
  });
  // Refs, since starting one part may run code that destroys another before its turn.
  return {parts.begin(), parts.end()};
}

// Not where the game has shown the node meanwhile.
bool IsLeaving(const GameObject& node, const std::vector<Ref<UITweener>>& farewell) {
  return !node.ActiveSelf() || std::ranges::any_of(farewell, [](const auto& tween) { return tween && tween->Enabled(); });
}

void CallAfter(host::Component* owner, const Func<void>& callback, float seconds) {
  if (callback) TimerMod::SetTimeout({owner, [callback] { callback(); }}, seconds);
}

}  // namespace

bool UIState::SetState(std::string_view name, const Func<void>& callback) {
  // An unknown name becomes -1, which the other overload answers with false.
  return SetState(PlaceOf(runtimeStates, name), callback);
}

bool UIState::SetState(int index, const Func<void>& callback) {
  if (index < 0 || index >= int(runtimeStates.size())) return false;
  const RuntimeState& state = runtimeStates[size_t(index)];
  // Whatever the state does to these nodes, being listed here spares them from the hiding of
  // `defaults` below.
  std::vector<GameObject*> mentioned;
  auto mention = [&](const auto& entries) {
    for (const auto& entry : entries)
      if (entry.gameObject) mentioned.push_back(entry.gameObject);
  };
  mention(state.stateEnable);
  mention(state.statePos);
  mention(state.stateImage);
  mention(state.stateTextMesh);
  mention(state.stateAnim);
  // Erased and not taken back: TakeBackFarewell would rewind the tweens. Since this comes first,
  // it holds even for a node that other entries mention too.
  for (const GameStateTween& entry : state.stateTween) farewells_.erase(entry.tweener);  // it goes on from there
  // Before all else: it also moves what lies in the node, which this look may place.
  for (GameObject* node : mentioned) TakeBackFarewell(node);

  // The second argument only carries the control type that the entries need, such as GameLabel for
  // stateTextMesh.
  auto apply = [&]<class T>(const auto& entries, std::type_identity<T>) {
    for (const auto& entry : entries) {
      if (!entry.gameObject) continue;
      auto control = Make<T>(entry.gameObject);
      // It may be the first one that hides the node just now.
      if constexpr (!std::is_same_v<T, GameUIComponent>) ControlOf(entry.gameObject)->Visible(true);
      entry.Set(control.get());
    }
  };
  // Later kinds win. A node that stateEnable switches off but statePos also lists ends up visible,
  // because GameStatePos::Set shows it.
  apply(state.stateEnable, std::type_identity<GameUIComponent>());
  apply(state.statePos, std::type_identity<GameUIComponent>());
  apply(state.stateImage, std::type_identity<GameImage>());
  apply(state.stateTextMesh, std::type_identity<GameLabel>());
  // The parts play side by side, so the longest counts: a tween of 0.3 seconds and an animation of
  // 0.5 give 0.5.
  duration = 0;
  for (const GameStateTween& entry : state.stateTween) {
    if (!entry.tweener) continue;
    mentioned.push_back(entry.tweener);
    duration = std::max(duration, entry.Set(ControlOf(entry.tweener)));
  }
  for (const GameStateAnim& entry : state.stateAnim) {
    if (!entry.gameObject) continue;
    duration = std::max(duration, entry.Set(Make<GameUIComponent>(entry.gameObject).get()));
  }
  // Noted once all tweens and animations have started. The node is tested again because one of
  // them may have destroyed it, and Tweens() reads through it.
  for (const GameStateTween& entry : state.stateTween)
    if (entry.tweener && entry.activate && entry.playFinishHide) farewells_[entry.tweener] = entry.Tweens();

  for (const auto& node : defaults) {
    if (!node || !node->ActiveSelf() || std::ranges::find(mentioned, node.get()) != mentioned.end()) continue;
    // Rewound before the hiding, so that the node doesn't stay halfway through its tween until it
    // shows again.
    TakeBackFarewell(node);
    if (GameUIComponent* control = ControlOf(node)) control->Visible(false);
    else node->SetActive(false);
  }
  CallAfter(this, callback, duration);
  return true;
}

void UIState::TakeBackFarewell(GameObject* node) {
  auto farewell = farewells_.extract(node);
  // The note is gone by now in any case; the tweens are rewound only if the node is still on its
  // way out or hidden.
  if (!farewell || !IsLeaving(*node, farewell.mapped())) return;
  for (const auto& tween : farewell.mapped())
    if (tween) {
      // Has to come first: the finish handler would switch off a node that the new look is about
      // to show.
      tween->ClearOnFinish();
      tween->ResetToBeginning();
      tween->Enabled(false);
    }
}

// The copy knows of no farewell: its nodes are hidden, and whole when they show again.
void UIState::OnCopied(const host::Copies& copies) {
  for (const auto& [node, farewell] : farewells_) {
    GameObject* copy = node && IsLeaving(*node, farewell) ? copies.Of(node.get()) : nullptr;
    if (!copy) continue;
    copy->SetActive(false);
    for (const auto& tween : farewell)
      if (UITweener* its = copies.Of(tween.get())) {
        // Puts the copied tween where it started. A negative amountPerDelta means that it plays
        // backwards, from 1 to 0, so its start is 1; a forward one starts at 0.
        its->Sample(tween->amountPerDelta() < 0 ? 1 : 0, false);
        its->Enabled(false);
      }
  }
}

void UIState::GameStateEnable::Set(GameUIComponent* control) const {
  if (control) control->Visible(enable);
}
void UIState::GameStatePos::Set(GameUIComponent* control) const {
  if (!control) return;
  control->Visible(true);
  host::RectTransform* rect = control->Widget();
  if (!rect) return;
  rect->AnchoredPosition3D(anchoredPosition);
  rect->SizeDelta(sizeDelta);
  rect->LocalEulerAngles(roation);
  rect->LocalScale(scale);
}
void UIState::GameStateImage::Set(GameImage* image) const {
  if (!image) return;
  image->Visible(true);
  image->DynSize(isNativeSize);
  // Without a sprite name the picture stays and only the colour changes.
  if (!sprite.empty()) image->Sprite(sprite);
  image->Color(color);
}
void UIState::GameStateTextMesh::Set(GameLabel* label) const {
  if (!label) return;
  label->Visible(true);
  // A size of 0 or less keeps the label's own. The text has a flag instead, so a state can also
  // set it to nothing.
  if (fontSize > 0) label->FontSize(fontSize);
  if (isChangeContent) label->Text(content);
  label->Color(color);
}

std::vector<Ref<UITweener>> UIState::GameStateTween::Tweens() const { return PartsOf<UITweener>(*tweener, inclueChild); }
float UIState::GameStateTween::Set(GameUIComponent* control) const {
  if (!Wake(tweener, control)) return 0;
  const auto tweens = Tweens();
  UITweener* longest = nullptr;
  float seconds = 0;
  // Stops all tweens and finds the one that ends last. Delay 0.2 with duration 0.3 makes 0.5 and
  // beats 0 with 0.4. On a tie the later one is taken, since only a smaller sum is skipped.
  for (const auto& tween : tweens) {
    tween->Enabled(false);
    // Drops the hide handler that an earlier state may have left, which would switch the node off
    // at the end of this one.
    tween->ClearOnFinish();
    if (tween->delay + tween->duration < seconds) continue;
    longest = tween;
    seconds = tween->delay + tween->duration;
  }
  // Only the tween that ends last hides the node; an earlier one would cut the others short.
  if (playFinishHide && activate && longest)
    longest->SetOnFinished({{tweener.get(), [node = tweener] { node->SetActive(false); }}, true});
  for (const auto& tween : tweens) {
    if (!activate) break;
    if (!tween) continue;  // one that started before it has ended it
    // With isReset a tween starts at the end that its direction leaves: the beginning when
    // forward, the ending in reverse. Otherwise it goes on from where it stands.
    if (isTweenForwardOrReverse) {
      isReset ? tween->ResetAndPlayForward() : tween->PlayForward();
    } else {
      if (isReset) tween->ResetToEnding();
      tween->PlayReverse();
    }
  }
  // Under a hidden parent nothing plays yet, so the callback has nothing to wait for.
  return tweener && tweener->ActiveInHierarchy() ? seconds : 0;
}

float UIState::GameStateAnim::Set(GameUIComponent* control) const {
  if (!Wake(gameObject, control)) return 0;
  float seconds = 0;
  for (const auto& animation : PartsOf<host::Animation>(*gameObject, inclueChild)) {
    if (!animation || !animation->Clip()) continue;
    animation->Stop();
    animation->Play();
    // At speed 1 the length of the clip is also the time it takes, which is what gets returned.
    for (host::Animation::State& state : animation->States())
      if (state.clip == animation->Clip()) state.speed = 1;
    seconds = std::max(seconds, animation->Clip()->Length());
  }
  return gameObject && gameObject->ActiveInHierarchy() ? seconds : 0;
}

void UIState::Bind(std::span<const Control> controls) {
  // ControlOf searches from the front, so a second control on the same node is added behind the
  // first and doesn't replace it.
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
  // An unknown name leaves currentGroup and all states untouched.
  if (index < 0) return false;
  currentGroup = name;
  float duration = 0;
  for (const StateItem& item : states[size_t(index)].stateItems) {
    if (!item.state) continue;
    // Gets no callback of its own; the group's waits for the longest of the durations that these
    // calls set.
    item.state->SetState(item.selectName);
    duration = std::max(duration, item.state->duration);
  }
  CallAfter(this, callback, duration);
  return true;
}

void GameUIState::OnInit() {
  GameUIComponent::OnInit();
  state_ = gameObject->GetComponent<UIState>();
  // Only takes over the name that stateIndex points to; no state is applied here.
  if (state_) currentState_ = NameAt(state_->runtimeStates, state_->stateIndex);
}
bool GameUIState::SetState(std::string_view name, const Func<void>& callback) {
  // First, for the callback may set the next one.
  std::string before = std::exchange(currentState_, std::string(name));
  if (state_ && state_->SetState(name, callback)) return true;
  // Reached without a component or with an unknown name. The old name returns, and the callback is
  // never called.
  currentState_ = std::move(before);
  return false;
}
void GameGroup::OnInit() {
  GameUIComponent::OnInit();
  group_ = gameObject->GetComponent<UIStateGroup>();
  if (group_) currentState_ = NameAt(group_->states, group_->stateIndex);
}
bool GameGroup::SetGroup(std::string_view name, const Func<void>& callback) {
  // Set ahead of the call for the same reason as in GameUIState::SetState, and put back if that
  // fails.
  std::string before = std::exchange(currentState_, std::string(name));
  if (group_ && group_->SetGroup(name, callback)) return true;
  currentState_ = std::move(before);
  return false;
}

void UIState::GameStateEnable::Fields(host::FieldList& f) {
  f("gameObject", gameObject);
  f("enable", enable);
}
void UIState::GameStatePos::Fields(host::FieldList& f) {
  f("gameObject", gameObject);
  f("anchoredPosition", anchoredPosition);
  f("sizeDelta", sizeDelta);
  // The key is spelled like the member. Respelling it here alone would cut the field off from data
  // stored under this key.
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
void UIState::GameStateAnim::Fields(host::FieldList& f) {
  f("gameObject", gameObject);
  f("activate", activate);
  f("inclueChild", inclueChild);
}
void UIState::Fields(host::FieldList& f) {
  f("stateIndex", stateIndex);
  f("states", states);
  // SetState and GameUIState read this list, not `states`.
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
