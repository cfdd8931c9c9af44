/*
 * Moves or turns a button's target by tweens as the pointer comes and goes, and switches another
 * object at a click. ButtonMotion turns pointer events into Move, and its subclasses begin a tween
 * there and keep it in tween_. From that the base knows on disabling or copying that the target
 * may be away from rest, and has it put back.
 */
#include "ui/widgets/input/ButtonMotion.h"

#include "host/objects/Copies.h"
#include "ui/widgets/tween/TweenPlace.h"

using host::Quat;
using host::Vec3;

namespace VkGUI {

REGISTER(UIButtonActivate);
REGISTER(UIButtonOffset);
REGISTER(UIButtonRotation);

void UIButtonActivate::OnPointerClick(host::PointerEventData&) {
  if (target) target->SetActive(state);
}
void UIButtonActivate::Fields(host::FieldList& f) {
  f("target", target);
  f("state", state);
}

void ButtonMotion::Start() {
  if (!tweenTarget) tweenTarget = transform();
}
void ButtonMotion::OnDisable() {
  if (!tweenTarget || !HasMoved()) return;
  // The tween stops first, or it could go on moving the target after it was put back.
  tween_->Enabled(false);
  PutBack(*tweenTarget);
}
void ButtonMotion::OnCopied(const host::Copies& copies) {
  UITweener* copy = tweenTarget && HasMoved() ? copies.Of(tween_.get()) : nullptr;
  if (!copy) return;
  copy->Enabled(false);
  // The copy was made with the target in mid-motion, so its own target goes to the rest of the
  // original.
  PutBack(*copy->transform());
}
void ButtonMotion::Fields(host::FieldList& f) {
  f("tweenTarget", tweenTarget);
  f("hover", hover);
  f("pressed", pressed);
  f("duration", duration);
}

void UIButtonOffset::Move(const Vec3& by) {
  if (tweenTarget && !IsCarried()) Offset((HasMoved() ? rest_ : TweenedPlace().PlaceOf(*tweenTarget)) + by);
}
void UIButtonOffset::Offset(const Vec3& to) {
  if (!tweenTarget) return;
  const Vec3 at = TweenedPlace().PlaceOf(*tweenTarget);
  // A move begun during another keeps the old rest; otherwise quick taps would make some halfway
  // place the new one.
  if (!HasMoved()) rest_ = at;
  from_ = at;
  to_ = to;
  auto* tween = TweenPosition::Begin(tweenTarget->gameObject(), duration, to);
  tween->easeType = EaseType::linear;
  tween_ = tween;
}
// Not where a layout, say, has put it since its last move.
bool UIButtonOffset::HasMoved() const {
  const Vec3 at = TweenedPlace().PlaceOf(*tweenTarget);
  // On the straight way between both ends the two distances add up to its length. From (0,0) to
  // (3,4), a target at (3,0) gives 3 + 4 = 7 against 5.01, so something else has put it there.
  return tween_ && glm::distance(from_, at) + glm::distance(at, to_) < glm::distance(from_, to_) + 0.01f;
}
// By another tween, say that which shows its screen.
bool UIButtonOffset::IsCarried() const {
  for (auto* tween : tweenTarget->gameObject()->GetComponents<TweenPosition>())
    if (tween->Enabled() && !(tween_ == tween && tween->to == to_)) return true;
  return false;
}
void UIButtonOffset::PutBack(host::Transform& target) const { TweenedPlace().MoveTo(target, rest_); }

void UIButtonRotation::Start() {
  ButtonMotion::Start();
  // Taken once here; turns are reckoned from it, not from the present rotation.
  rest_ = tweenTarget->LocalRotation();
}
void UIButtonRotation::Rotation(const Quat& to) {
  if (!tweenTarget) return;
  auto* tween = TweenRotation::Begin(tweenTarget->gameObject(), duration, to);
  tween->easeType = EaseType::linear;
  tween_ = tween;
}

}  // namespace VkGUI
