/*
 * Carries tweened numbers into scroll areas, sliders, texts, sound sources and a plain callback.
 * The slider, text and vector tweens keep the last number written, since the component holds a
 * wrapped or rounded form of it or there is none; the others read it back from the component. When
 * the component is missing, some kinds report an error and end, while others read 0 and ignore
 * writes.
 */
#include "ui/widgets/tween/TweenValue.h"

#include "engine/core/D.h"
#include "host/canvas/RectTransform.h"
#include "host/canvas/ScrollRect.h"
#include "host/canvas/Slider.h"
#include "host/canvas/Text.h"
#include "host/canvas/TextMesh.h"
#include "host/sound/SoundSource.h"

namespace VkGUI {

REGISTER(TweenScrollRect);
REGISTER(TweenProgressBarValue);
REGISTER(TweenSlider);
REGISTER(TweenText);
REGISTER(TweenTextMesh);
REGISTER(TweenVolume);
REGISTER(TweenVector3);

namespace {

// One that can't go on ends, so that it says so once.
template <class T>
T* Moved(UITweener& tween, T* found, const char* error) {
  if (found) return found;
  VlkGame::D::Error(error);
  tween.Stop();
  return nullptr;
}

}  // namespace

float TweenScrollRect::value() {
  auto* scroll = GetComponent<host::ScrollRect>();
  if (!scroll) return 0;
  return scroll->Horizontal() ? scroll->HorizontalNormalizedPosition() : scroll->VerticalNormalizedPosition();
}
void TweenScrollRect::value(const float& position) {
  auto* scroll = GetComponent<host::ScrollRect>();
  if (!scroll) return;
  if (scroll->Horizontal()) scroll->HorizontalNormalizedPosition(position);
  else scroll->VerticalNormalizedPosition(position);
}

host::Slider* TweenProgressBarValue::Bar() {
  // Inactive children count too. A slider once found is kept; a search without result is repeated
  // at the next call.
  if (!bar_) bar_ = gameObject()->GetComponentInChildren<host::Slider>(true);
  return bar_;
}
float TweenProgressBarValue::value() { return Bar() ? bar_->Value() : 0; }
void TweenProgressBarValue::value(const float& value) {
  if (Bar()) bar_->Value(value);
}

TweenSlider* TweenSlider::Begin(host::Slider* slider, float duration, float delay, float from, float to) {
  return BeginBetween(slider->gameObject(), duration, delay, from, to);
}
void TweenSlider::value(const float& value) {
  // Kept before wrapping, so value() gives 2.25 while the slider stands at 0.25.
  value_ = value;
  // From 0 to 3, a value of 2.25 shows as 0.25 and exactly 1 as a full bar. With both ends at most
  // 1 nothing is wrapped, so a curve that overshoots to 1.1 doesn't throw the bar back to 0.1.
  bool turns = FixSliderValueRange && (from > 1 || to > 1) && value > 1;
  if (auto* slider = Moved(*this, GetComponent<host::Slider>(), "Slider null"))
    slider->Value(turns ? value - std::floor(value) : value);
}
void TweenSlider::Fields(host::FieldList& f) {
  TweenTo::Fields(f);
  f("fixSliderValueRange", FixSliderValueRange);
}

TweenText* TweenText::Begin(host::TextGraphic* label, float duration, float delay, float from, float to) {
  return BeginBetween(label->gameObject(), duration, delay, from, to);
}
host::TextGraphic* TweenText::Label() const { return GetComponent<host::TextGraphic>(); }
host::TextGraphic* TweenTextMesh::Label() const { return GetComponent<host::TextMesh>(); }
void TweenText::value(const float& value) {
  value_ = value;
  // With digits at 1 the unit is 10, and 3.14 becomes 31.4, then 31, then 3.1. With digits at 0,
  // 2.5 shows as 2.
  double unit = std::pow(10, digits);
  if (auto* label = Moved(*this, Label(), "Text null")) label->text(host::ToText(std::nearbyint(value * unit) / unit));
}
void TweenText::Fields(host::FieldList& f) {
  TweenTo::Fields(f);
  f("digits", digits);
}

float TweenVolume::value() {
  auto* source = GetComponent<host::SoundSource>();
  return source ? source->Volume() : 0;
}
void TweenVolume::value(const float& volume) {
  auto* source = GetComponent<host::SoundSource>();
  if (!source) {
    VlkGame::D::Error("TweenVolume needs a sound source to work with: {0}", Name());
    return Enabled(false);
  }
  source->Volume(volume);
  source->Enabled(volume > 0.01f);
}

TweenVector3* TweenVector3::Begin(host::GameObject* go, float duration, float delay, const host::Vec3& from, const host::Vec3& to,
                                  Call valueUpdateCall) {
  // Restart samples at once when the new duration is 0, which would hand a value to the previous
  // run's callback.
  if (auto* used = go->GetComponent<TweenVector3>(); used && used->tweenGroup == 0) used->valueUpdateCall = nullptr;
  auto* tween = UITweener::Begin<TweenVector3>(go, duration);
  tween->delay = delay;
  tween->valueUpdateCall = std::move(valueUpdateCall);
  // Delay and callback have to be in place first: without a duration this calls back at once, with
  // true.
  tween->Set(from, to);
  return tween;
}
void TweenVector3::OnUpdate(float factor, bool isFinished) {
  TweenTo::OnUpdate(factor, isFinished);
  // Runs a copy, since a Begin from inside the callback replaces the stored function while it is
  // being executed.
  if (Call call = valueUpdateCall) call(value_, isFinished);  // it may begin the next run
}

}  // namespace VkGUI
