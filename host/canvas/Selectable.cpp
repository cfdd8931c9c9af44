/*
 * Pointer and selection events only set or clear flags in a control; one method then turns the
 * flags into a colour fade or a swapped sprite, so each change of a flag is followed by a call to
 * it. Whether a control may be used depends on its own switch and on the canvas groups from its
 * object upwards, an answer kept until groups or parents change. Toggles enter themselves in their
 * group's list while enabled and leave it when disabled or moved to another group. The group uses
 * that list to switch the others off when one goes on.
 */
#include "host/canvas/Selectable.h"

#include "host/canvas/Canvas.h"
#include "host/canvas/EventSystem.h"
#include "host/canvas/Image.h"
#include "host/draw/Sprite.h"
#include "host/objects/Copies.h"

namespace host {

REGISTER(Selectable);
REGISTER(Button);
REGISTER(Toggle);
REGISTER(ToggleGroup);

void ColorBlock::Fields(FieldList& f) {
  f("normal", normal);
  f("highlighted", highlighted);
  f("pressed", pressed);
  f("selected", selected);
  f("disabled", disabled);
  f("colorMultiplier", colorMultiplier);
  f("fadeDuration", fadeDuration);
}

void SpriteState::Fields(FieldList& f) {
  f("highlighted", highlighted);
  f("pressed", pressed);
  f("selected", selected);
  f("disabled", disabled);
}

void Selectable::Interactable(bool interactable) {
  if (interactable == interactable_) return;
  interactable_ = interactable;
  // The switch is already off here, so if this call leads back into ShowState, the disabled look
  // is chosen.
  if (!interactable && selected_ && EventSystem::Current()) EventSystem::Current()->SetSelected(nullptr);
  ShowState(false);
}
void Selectable::Transition(TransitionKind transition) {
  if (transition == transition_) return;
  // The old look has to be undone before transition_ changes: SwapSprite does nothing unless
  // transition_ is still SpriteSwap.
  if (transition_ == TransitionKind::ColorTint && TargetGraphic()) TargetGraphic()->CrossFadeColor({}, 0, true);
  SwapSprite(nullptr);
  transition_ = transition;
  ShowState(true);
}
void Selectable::Colors(const ColorBlock& colors) {
  if (colors == colors_) return;
  colors_ = colors;
  ShowState(false);
}
void Selectable::Sprites(const SpriteState& sprites) {
  sprites_ = sprites;
  ShowState(false);
}

// The graphic found on the object isn't stored, so it is looked up at each call and one added
// later is found too.
Graphic* Selectable::TargetGraphic() const { return target_.Assigned() || !gameObject() ? target_.get() : GetComponent<Graphic>(); }
void Selectable::TargetGraphic(Graphic* graphic) {
  target_ = graphic;
  ShowState(true);
}

void Selectable::Select() {
  if (EventSystem* events = EventSystem::Current()) events->SetSelected(gameObject());
}

// Does nothing unless the transition is SpriteSwap and the target is an Image, so callers needn't
// check either. Null takes the override away.
void Selectable::SwapSprite(Sprite* sprite) {
  if (auto* image = transition_ == TransitionKind::SpriteSwap ? dynamic_cast<Image*>(TargetGraphic()) : nullptr)
    image->OverrideSprite(sprite);
}

// Where several flags are set, the first in the order disabled, pressed, selected, highlighted
// wins: a pressed control under the pointer looks pressed. While inactive nothing is shown;
// OnEnable catches up.
void Selectable::ShowState(bool instant) {
  if (!ActiveAndEnabled()) return;
  SwapSprite(!IsInteractable() ? sprites_.disabled
             : pressed_        ? sprites_.pressed
             : selected_       ? sprites_.selected
             : inside_         ? sprites_.highlighted
                               : nullptr);
  Graphic* graphic = transition_ == TransitionKind::ColorTint ? TargetGraphic() : nullptr;
  if (!graphic) return;
  const Color& color = !IsInteractable() ? colors_.disabled
                       : pressed_        ? colors_.pressed
                       : selected_       ? colors_.selected
                       : inside_         ? colors_.highlighted
                                         : colors_.normal;
  // The multiplier also works on alpha: at 2, the default disabled alpha of 0.5 becomes 1.
  float m = colors_.colorMultiplier;
  graphic->CrossFadeColor({color.r * m, color.g * m, color.b * m, color.a * m}, instant ? 0 : colors_.fadeDuration, true);
}

void Selectable::OnPointerDown(PointerEventData& data) {
  if (data.button != InputButton::Left) return;
  if (IsInteractable() && EventSystem::Current()) EventSystem::Current()->SetSelected(gameObject());
  // Set even when the control can't be used. The disabled look goes first, so the press shows only
  // if the control becomes usable while the button is held.
  pressed_ = true;
  ShowState(false);
}
void Selectable::OnPointerUp(PointerEventData& data) {
  if (data.button != InputButton::Left) return;
  pressed_ = false;
  ShowState(false);
}
void Selectable::OnPointerEnter(PointerEventData&) {
  inside_ = true;
  ShowState(false);
}
void Selectable::OnPointerExit(PointerEventData&) {
  inside_ = false;
  ShowState(false);
}
void Selectable::OnSelect(BaseEventData&) {
  selected_ = true;
  ShowState(false);
}
void Selectable::OnDeselect(BaseEventData&) {
  selected_ = false;
  ShowState(false);
}

// Walks up from the control's own object. The first active group that forbids decides, and one
// that ignores its parents ends the walk, so a forbidding group above it has no effect. A disabled
// group is passed over, along with its wish to ignore parents.
void Selectable::OnCanvasGroupChanged() {
  bool allow = true;
  for (Transform* at = transform(); at && allow; at = at->Parent()) {
    auto* group = at->GetComponent<CanvasGroup>();
    if (!group || !group->ActiveAndEnabled()) continue;
    allow = group->Interactable();
    if (group->IgnoreParentGroups()) break;
  }
  if (allow == groupsAllow_) return;
  groupsAllow_ = allow;
  ShowState(false);
}

void Selectable::OnEnable() {
  UIBehaviour::OnEnable();
  // Before ShowState, which needs the current answer of the groups; they may have changed while
  // this was disabled.
  OnCanvasGroupChanged();
  ShowState(true);
}
void Selectable::OnDisable() {
  // Cleared so that the control doesn't come back pressed or highlighted. The sprite is taken off
  // directly, because ShowState does nothing on an inactive control.
  pressed_ = inside_ = selected_ = false;
  SwapSprite(nullptr);
  if (EventSystem* events = EventSystem::Current(); events && events->CurrentSelected() == gameObject())
    events->SetSelected(nullptr);
  UIBehaviour::OnDisable();
}
void Selectable::OnParentChanged() { OnCanvasGroupChanged(); }

// The pressed, inside and selected flags and the groups' answer are left out: events and the walk
// over the parents set them.
void Selectable::Fields(FieldList& f) {
  f("interactable", interactable_);
  f("transition", transition_);
  f("colors", colors_);
  f("sprites", sprites_);
  f("targetGraphic", target_);
}

void Button::OnPointerClick(PointerEventData& data) {
  if (data.button == InputButton::Left && ActiveAndEnabled() && IsInteractable()) OnClick();
}

void Toggle::Graphic(host::Graphic* graphic) {
  graphic_ = graphic;
  ShowMark(true);
}

// joined_ tells whether this toggle stands in the group's list, which holds plain pointers, so it
// has to be erased before group_ changes. An inactive toggle only remembers the group and joins in
// OnEnable.
void Toggle::Group(ToggleGroup* group) {
  if (group == group_.get()) return;
  if (joined_ && group_) std::erase(group_->toggles_, this);
  group_ = group;
  joined_ = false;
  if (!group || !ActiveAndEnabled()) return;
  group->toggles_.push_back(this);
  joined_ = true;
  // Of two that are on, the one chosen later stays: with number 3 this one goes off if another has
  // 5. On equal numbers the newcomer stays.
  if (on_ && group->AnyChosenAfter(this)) Set(false, true);  // while this one was hidden
  else if (on_) group->SwitchedOn(this, true);
}

void Toggle::Set(bool on, bool notify) {
  static int choices = 0;
  // One count serves all toggles, so numbers from different groups can be compared. A toggle that
  // is already on gets a new number too, though nothing else happens.
  if (on) chosen_ = ++choices;
  if (on == on_) return;
  // The last one of a group stays on.
  if (!on && joined_ && group_ && !group_->allowSwitchOff_) {
    // Off for a moment, so that AnyTogglesOn sees only the others.
    on_ = false;
    bool other = group_->AnyTogglesOn();
    on_ = true;
    if (!other) return;
  }
  // Must come before SwitchedOn: the others may go off only because this one already counts as on.
  // Their events also come before this one's.
  on_ = on;
  if (on && joined_ && group_) group_->SwitchedOn(this, notify);
  ShowMark(false);
  if (notify) OnValueChanged(on_);
}

void Toggle::ShowMark(bool instant) {
  if (graphic_) graphic_->CrossFadeAlpha(on_ ? 1 : 0, instant ? 0 : 0.1f, true);
}

void Toggle::OnPointerClick(PointerEventData& data) {
  if (data.button == InputButton::Left && ActiveAndEnabled() && IsInteractable()) IsOn(!on_);
}

void Toggle::OnEnable() {
  Selectable::OnEnable();
  if (ToggleGroup* group = group_.get()) {
    // Group returns early when given the group it already has, so the field is emptied first to
    // make it join.
    group_ = nullptr;
    Group(group);
  }
  ShowMark(true);
}
void Toggle::OnDisable() {
  // Only the list entry goes; group_ stays, so that OnEnable can join again.
  if (joined_ && group_) std::erase(group_->toggles_, this);
  joined_ = false;
  Selectable::OnDisable();
}

void Toggle::OnCopied(const Copies& copies) {
  Selectable::OnCopied(copies);
  // Fields doesn't list the number, so it is handed to the copy here.
  copies.Of(this)->chosen_ = chosen_;
}

void Toggle::Fields(FieldList& f) {
  Selectable::Fields(f);
  f("isOn", on_);
  f("graphic", graphic_);
  f("group", group_);
}

void ToggleGroup::SwitchedOn(const Toggle* toggle, bool notify) {
  // Goes by index because handlers called from Set may add or remove toggles, which would
  // invalidate iterators.
  for (size_t i = 0; i < toggles_.size(); ++i)
    if (toggles_[i] != toggle) toggles_[i]->Set(false, notify);
}
bool ToggleGroup::AnyChosenAfter(const Toggle* toggle) const {
  // Strictly greater, so the toggle itself never counts.
  return std::ranges::any_of(toggles_, [toggle](const Toggle* other) { return other->on_ && other->chosen_ > toggle->chosen_; });
}
bool ToggleGroup::AnyTogglesOn() const {
  return std::any_of(toggles_.begin(), toggles_.end(), [](const Toggle* toggle) { return toggle->IsOn(); });
}

}  // namespace host
