/*
 * Lets code scroll the content along one axis: Scroll sets a target within the content's ends, and
 * LateUpdate closes in on it, ever more slowly, unless a drag begins or the object is enabled
 * anew.
 */
#include "ui/widgets/scrollers/ScrollRectCustom.h"

#include "host/base/Clock.h"
#include "host/canvas/RectTransform.h"

REGISTER(ScrollRectCustom);

void ScrollRectCustom::Scroll(float offset, float speed) {
  if (!Content() || !rectTransform()) return;
  float hidden = std::max((Content()->Size() - rectTransform()->Size())[Axis()], 0.0f);
  // With 600 units hidden, an offset of -200 from -500 stops at -600.
  target_ = std::clamp(Content()->LocalPosition()[Axis()] + offset, -hidden, 0.0f);
  smonthSpeed = speed;
  scrolling_ = true;
}

void ScrollRectCustom::OnBeginDrag(host::PointerEventData& data) {
  ScrollRect::OnBeginDrag(data);
  scrolling_ = false;
}
void ScrollRectCustom::OnEnable() {
  ScrollRect::OnEnable();
  scrolling_ = false;
}

void ScrollRectCustom::LateUpdate() {
  ScrollRect::LateUpdate();
  if (!scrolling_ || IsDragging() || !Content()) return;
  host::Vec3 position = Content()->LocalPosition();
  float& at = position[Axis()];
  // At speed 5 a frame of 0.02 seconds covers a tenth of what is left; the limit of 1 keeps a long
  // frame from overshooting.
  at += (target_ - at) * std::clamp(smonthSpeed * host::Clock::DeltaTime(), 0.0f, 1.0f);
  if (std::abs(target_ - at) < 0.01f) {
    at = target_;
    scrolling_ = false;
  }
  Content()->LocalPosition(position);
}

void ScrollRectCustom::Fields(host::FieldList& f) {
  ScrollRect::Fields(f);
  f("smonthSpeed", smonthSpeed);
}
