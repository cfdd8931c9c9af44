#include "ui/widgets/input/ButtonMotion.h"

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
  started_ = true;
  if (!tweenTarget) tweenTarget = transform();
}
void ButtonMotion::Fields(host::FieldList& f) {
  f("tweenTarget", tweenTarget);
  f("hover", hover);
  f("pressed", pressed);
  f("duration", duration);
}

void UIButtonOffset::Start() {
  ButtonMotion::Start();
  position_ = TweenedPlace().PlaceOf(*tweenTarget);
}
TweenPosition* UIButtonOffset::Tween() const { return tweenTarget ? tweenTarget->GetComponent<TweenPosition>() : nullptr; }
bool UIButtonOffset::Rests() const { return !moved_ && !(Tween() && Tween()->Enabled()); }

void UIButtonOffset::Move(const Vec3& by) {
  if (Rests() && tweenTarget) position_ = TweenedPlace().PlaceOf(*tweenTarget);  // a layout may have moved it
  Offset(position_ + by);
}
void UIButtonOffset::Offset(const Vec3& to) {
  moved_ = to != position_;
  if (tweenTarget) TweenPosition::Begin(tweenTarget->gameObject(), duration, to)->easeType = EaseType::linear;
}
void UIButtonOffset::OnDisable() {
  if (!started_ || !Tween() || Rests()) return;
  Tween()->value(position_);
  Tween()->Enabled(false);
  moved_ = false;
}

void UIButtonRotation::Start() {
  ButtonMotion::Start();
  rotation_ = tweenTarget->LocalRotation();
}
void UIButtonRotation::Rotation(const Quat& to) {
  if (tweenTarget) TweenRotation::Begin(tweenTarget->gameObject(), duration, to)->easeType = EaseType::linear;
}
void UIButtonRotation::OnDisable() {
  auto* tween = started_ && tweenTarget ? tweenTarget->GetComponent<TweenRotation>() : nullptr;
  if (!tween) return;
  tweenTarget->LocalRotation(rotation_);
  tween->Enabled(false);
}

}  // namespace VkGUI
