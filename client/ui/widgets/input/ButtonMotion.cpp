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
  position_ = TweenedPlace().Get(*tweenTarget);
}
void UIButtonOffset::Move(const Vec3& by) {
  if (tweenTarget) TweenPosition::Begin(tweenTarget->gameObject(), duration, position_ + by);
}
void UIButtonOffset::OnDisable() {
  auto* tween = started_ && tweenTarget ? tweenTarget->GetComponent<TweenPosition>() : nullptr;
  if (!tween) return;
  tween->value(position_);
  tween->Enabled(false);
}

void UIButtonRotation::Start() {
  ButtonMotion::Start();
  rotation_ = tweenTarget->LocalRotation();
}
void UIButtonRotation::Move(const Vec3& by) {
  if (tweenTarget) TweenRotation::Begin(tweenTarget->gameObject(), duration, rotation_ * host::FromEuler(by));
}
void UIButtonRotation::OnDisable() {
  auto* tween = started_ && tweenTarget ? tweenTarget->GetComponent<TweenRotation>() : nullptr;
  if (!tween) return;
  tweenTarget->LocalRotation(rotation_);
  tween->Enabled(false);
}

}  // namespace VkGUI
