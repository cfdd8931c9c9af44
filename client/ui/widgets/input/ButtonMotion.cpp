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
void UIButtonOffset::Offset(const Vec3& to) {
  if (tweenTarget) TweenPosition::Begin(tweenTarget->gameObject(), duration, to)->easeType = EaseType::linear;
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
