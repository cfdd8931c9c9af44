/*
 * Tweens the target's scale and fades a material's "_Color" when a pointer goes down and up. Awake
 * fits both scales to the object and fetches the tween; Start settles the target and has
 * ChangeBtnColor pick the material. Press and release run through the same private Scale and
 * FadeTo, so a new one takes over from what is still moving. OnDisable puts both at rest at once.
 */
#include "ui/widgets/input/UIButtonScale.h"

#include "host/base/Clock.h"
#include "host/canvas/Image.h"
#include "host/canvas/Selectable.h"
#include "host/draw/Material.h"
#include "host/objects/Copies.h"
#include "ui/widgets/helpers/OwnLook.h"
#include "ui/widgets/input/ControlSound.h"
#include "ui/widgets/tween/TweenPlace.h"

using host::Color;
using host::Image;
using host::Material;
using host::Vec3;

namespace VkGUI {

REGISTER(UIButtonScale);

int UIButtonScale::clickSound = 1, UIButtonScale::clickGraySound = 1;

namespace {

constexpr std::string_view kGray = "GrayMaterial";

}  // namespace

void UIButtonScale::Awake() {
  // A scale of (-2, 2, 1) turns the default pressedState into (2.2, 2.2, 1.1). The flag keeps a
  // clone's Awake from multiplying again, which would give 4.4.
  if (!std::exchange(fitted_, true)) {
    // A mirrored button stays as large as others.
    Vec3 scale = transform()->LocalScale(), size(std::abs(scale.x), std::abs(scale.y), scale.z);
    normalState *= size;
    pressedState *= size;
  }
  // Now, before its screen may play it.
  tween_ = (tweenTarget ? tweenTarget->gameObject() : gameObject())->GetOrAddComponent<TweenScale>();
  tween_->Enabled(false);
}

void UIButtonScale::Start() {
  if (!tweenTarget) {
    tweenTarget = transform();
    button_ = GetComponent<host::Button>();
  }
  ChangeBtnColor();
}

void UIButtonScale::ChangeBtnColor() {
  auto* image = GetComponent<Image>();
  if (!CanChangeColor || !image) return;
  if (button_) button_->Transition(host::Selectable::TransitionKind::None);
  Material* material = image->Material();
  if (material->Name() == kGray) return;
  // Another material is lit directly, without a copy. After the first pass ownLight_ comes through
  // here too, so a colour that is already lit isn't multiplied again.
  if (material != image->DefaultMaterial()) {
    light_ = material;
    return;
  }
  // Fading the default material itself would tint other images that draw with it.
  if (!ownLight_) ownLight_ = material->Clone();
  ownLight_->Name("ButtonChangeLightMat");
  light_ = ownLight_;
  Color color = material->GetColor("_Color");
  // With a base of 1, a ChangeColor of 0.75 and the factor 2, a channel becomes 1.5. Nothing
  // clamps it here, and alpha is fixed at 1.
  pressedColor_ = {color.r * ChangeColor.r * ChangeColorIndentity, color.g * ChangeColor.g * ChangeColorIndentity,
                   color.b * ChangeColor.b * ChangeColorIndentity, 1};
  image->Material(light_);
  if (ChangeAllBtnImgs)
    for (Image* other : gameObject()->GetComponentsInChildren<Image>(true)) other->Material(light_);
}

void UIButtonScale::OnPointerDown(host::PointerEventData&) {
  if (!IsDisableSound) PlayUiSound(IsGray ? clickGraySound : clickSound);
  Scale(pressedState);
  HavePressed = true;
}
void UIButtonScale::Scale(const Vec3& to) {
  // A button that can't be used tweens to its normal size, but the fade below still runs.
  Scale(button_ && !button_->Interactable() ? normalState : to, NormalToPressedDuration, NormalToPressedCurve);
  FadeTo(pressedColor_, NormalToPressedColorSpeed);
}
void UIButtonScale::OnPointerUp(host::PointerEventData&) { PlayOnPointUpEffect(); }
void UIButtonScale::PlayOnPointUpEffect() {
  HavePressed = false;
  Scale(normalState, PressedToNormalDuration, PressedToNormalCurve);
  FadeTo({}, PressedToNormalColorSpeed);
}

void UIButtonScale::Scale(const Vec3& to, float duration, const host::AnimationCurve& curve) {
  if (!tweenTarget) return;
  if (tween_ && tween_->gameObject() != tweenTarget->gameObject()) tween_ = nullptr;  // the target came later
  tween_ = TweenScale::Begin(tweenTarget->gameObject(), duration, to, tween_.get());
  tween_->animationCurve = curve;
}

// Starts from the present colour, so a release halfway through a press doesn't jump.
void UIButtonScale::FadeTo(const Color& to, float speed) {
  if (light_) CrossFade(light_->GetColor("_Color"), to, speed);
}
void UIButtonScale::CrossFade(const Color& from, const Color& to, float speed) {
  StopRoutine(fade_);
  fade_ = StartRoutine(Fade(from, to, speed));
}
// The colours come by value because the coroutine can outlive what the caller's references point
// to. At speed 10 and 0.02 s a frame, part rises by 0.2, so a fade takes about 0.1 s. At speed 0
// part never gets to 1.
host::Routine UIButtonScale::Fade(Color from, Color to, float speed) {
  fadesTo_ = to;
  for (float part = 0; part < 1 && light_; co_await host::NextFrame()) {
    part = std::min(part + host::Clock::DeltaTime() * speed, 1.0f);
    light_->SetColor("_Color", Between(from, to, part));
  }
  fadesTo_.reset();
}

// Nobody sees a hidden button come back to its size.
void UIButtonScale::OnDisable() {
  bool pressed = std::exchange(HavePressed, false);
  if (tweenTarget && tween_ && (pressed || tween_->Enabled())) {
    tween_->Enabled(false);
    tweenTarget->LocalScale(normalState);
  }
  StopRoutine(fade_);
  // A stopped Fade doesn't reach its reset, so fadesTo_ still holds the goal. A pressed button
  // goes to the default colour instead, since its own goal was the lit one.
  std::optional<Color> end = std::exchange(fadesTo_, {});
  if (light_ && (pressed || end)) light_->SetColor("_Color", pressed ? Color() : *end);
}
void UIButtonScale::OnDestroy() { host::DestroyNow(ownLight_); }

// The copy isn't pressed, and lights up by itself.
void UIButtonScale::OnCopied(const host::Copies& copies) {
  TweenScale* tween = tween_ && (HavePressed || tween_->Enabled()) ? copies.Of(tween_.get()) : nullptr;
  if (tween) {
    tween->Enabled(false);
    tween->value(normalState);
  }
  if (!ownLight_) return;
  for (Image* image : gameObject()->GetComponentsInChildren<Image>(true)) {
    Image* copy = copies.Of(image);
    // If it stayed, ChangeBtnColor of the copy would take this material for its light, and both
    // buttons would light up together.
    if (copy && copy->Material() == ownLight_) copy->Material(nullptr);
    OwnLook* look = copy ? copy->GetComponent<OwnLook>() : nullptr;
    if (look && look->material == ownLight_) look->material.reset();
  }
}

void UIButtonScale::Fields(host::FieldList& f) {
  f("tweenTarget", tweenTarget);
  f("normalState", normalState);
  f("pressedState", pressedState);
  f("fitted", fitted_);
  f("normalToPressedDuration", NormalToPressedDuration);
  f("pressedToNormalDuration", PressedToNormalDuration);
  f("normalToPressedCurve", NormalToPressedCurve.keys);
  f("pressedToNormalCurve", PressedToNormalCurve.keys);
  f("canChangeColor", CanChangeColor);
  f("changeAllBtnImgs", ChangeAllBtnImgs);
  f("changeColor", ChangeColor);
  f("changeColorIndentity", ChangeColorIndentity);
  f("normalToPressedColorSpeed", NormalToPressedColorSpeed);
  f("pressedToNormalColorSpeed", PressedToNormalColorSpeed);
  f("isDisableSound", IsDisableSound);
}

}  // namespace VkGUI
