#include "ui/widgets/tween/TweenValue.h"

#include "engine/core/D.h"
#include "host/canvas/RectTransform.h"
#include "host/canvas/ScrollRect.h"
#include "host/canvas/Slider.h"
#include "host/canvas/Text.h"

namespace VkGUI {

REGISTER(TweenScrollRect);
REGISTER(TweenProgressBarValue);
REGISTER(TweenSlider);
REGISTER(TweenText);
REGISTER(TweenVector3);

namespace {

// One that can't go on ends, so that it says so once.
template <class T>
T* Moved(UITweener& tween) {
  T* found = tween.GetComponent<T>();
  if (found) return found;
  VlkGame::D::Error("[{0}] {1} has no {2}", tween.GetType().Name(), tween.Name(), TypeOf<T>().Name());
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
  auto* scroll = Moved<host::ScrollRect>(*this);
  if (!scroll) return;
  if (scroll->Horizontal()) scroll->HorizontalNormalizedPosition(position);
  else scroll->VerticalNormalizedPosition(position);
}

float TweenProgressBarValue::value() {
  auto* slider = gameObject()->GetComponentInChildren<host::Slider>(true);
  return slider ? slider->Value() : 0;
}
void TweenProgressBarValue::value(const float& value) {
  if (auto* slider = gameObject()->GetComponentInChildren<host::Slider>(true)) slider->Value(value);
}

void TweenSlider::value(const float& value) {
  value_ = value;
  bool turns = FixSliderValueRange && (from > 1 || to > 1) && value > 1;
  if (auto* slider = Moved<host::Slider>(*this)) slider->Value(turns ? value - std::floor(value) : value);
}
void TweenSlider::Fields(host::FieldList& f) {
  TweenTo::Fields(f);
  f("fixSliderValueRange", FixSliderValueRange);
}

void TweenText::value(const float& value) {
  value_ = value;
  double unit = std::pow(10, digits);
  if (auto* label = Moved<host::TextGraphic>(*this)) label->text(host::ToText(std::nearbyint(value * unit) / unit));
}
void TweenText::Fields(host::FieldList& f) {
  TweenTo::Fields(f);
  f("digits", digits);
}

void TweenVector3::OnUpdate(float factor, bool isFinished) {
  TweenTo::OnUpdate(factor, isFinished);
  if (valueUpdateCall) valueUpdateCall(value_, isFinished);
}

}  // namespace VkGUI
