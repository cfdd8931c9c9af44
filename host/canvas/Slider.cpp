/*
 * Turns a value into the anchors of a bar's parts, and a pointer's place on the bar back into a
 * value. Both controls send changes of the value through their Set, which limits it, stores it,
 * moves the parts and then, if asked, raises the event; an unchanged value stops there. A drag
 * relies on two things kept from its start: which pointer it belongs to, and how far from the
 * handle's centre it took hold.
 */
#include "host/canvas/Slider.h"

#include "host/canvas/RectTransform.h"

namespace host {

REGISTER(Slider);
REGISTER(Scrollbar);

namespace {

// Relies on the order of the enumerators: the two horizontal directions come first and give 0, the
// vertical ones give 1.
int Axis(BarDirection direction) { return direction >= BarDirection::BottomToTop; }
bool Reversed(BarDirection direction) { return direction == BarDirection::RightToLeft || direction == BarDirection::TopToBottom; }

// Anchors a part of a bar from one place to another along it.
void Span(RectTransform* rect, BarDirection direction, float from, float to) {
  if (!rect) return;
  if (Reversed(direction)) {
    // Mirrored and then swapped to keep from below to: 0 to 0.3 becomes 0.7 to 1.
    from = 1 - from;
    to = 1 - to;
    std::swap(from, to);
  }
  // Across the bar the part keeps anchors 0 and 1, its parent's full breadth.
  Vec2 min(0), max(1);
  min[Axis(direction)] = from;
  max[Axis(direction)] = to;
  rect->Anchors(min, max);
}

RectTransform* Above(RectTransform* rect) { return rect && rect->Parent() ? rect->Parent()->rectTransform() : nullptr; }

}  // namespace

void Slider::MinValue(float value) {
  if (value == min_) return;
  min_ = value;
  // Brings the value inside the new bounds, with an event if that moves it. Show is still needed
  // after it, since an unchanged value can stand elsewhere: 5 is at 0.5 of 0 to 10, but at 0.25 of
  // 0 to 20.
  Set(value_, true);
  Show();
}
void Slider::MaxValue(float value) {
  if (value == max_) return;
  max_ = value;
  Set(value_, true);
  Show();
}
void Slider::WholeNumbers(bool whole) {
  if (whole == wholeNumbers_) return;
  wholeNumbers_ = whole;
  Set(value_, true);
  Show();
}
void Slider::Direction(BarDirection direction) {
  direction_ = direction;
  Show();
}
void Slider::FillRect(RectTransform* rect) {
  fill_ = rect;
  Show();
}
void Slider::HandleRect(RectTransform* rect) {
  handle_ = rect;
  Show();
}

// Equal bounds give 0 instead of a division by zero. Bounds in falling order work too: 5 between
// 10 and 0 gives 0.5.
float Slider::NormalizedValue() const { return max_ == min_ ? 0 : std::clamp((Value() - min_) / (max_ - min_), 0.0f, 1.0f); }

void Slider::Set(float value, bool notify) {
  // std::clamp needs its lower bound first, and MinValue may lie above MaxValue.
  value = std::clamp(value, std::min(min_, max_), std::max(min_, max_));
  if (wholeNumbers_) value = std::nearbyint(value);
  if (value == value_) return;
  value_ = value;
  Show();
  if (notify) OnValueChanged(value);
}

void Slider::Show() {
  const float part = NormalizedValue();
  // Moving the parts can change this bar's own rectangle and call OnRectChanged, which would come
  // back here. The earlier flag is restored rather than cleared, so a nested call doesn't end the
  // outer one's guard.
  const bool outer = std::exchange(showing_, true);
  Span(fill_, direction_, 0, part);
  // Both anchors on one point, so the handle moves without being stretched along the bar.
  Span(handle_, direction_, part, part);
  showing_ = outer;
}

void Slider::Follow(const PointerEventData& data) {
  RectTransform* area = handle_ ? Above(handle_) : Above(fill_);
  int axis = Axis(direction_);
  Vec2 point;
  if (!area || area->Size()[axis] <= 0 || !area->ScreenToLocal(data.position, data.pressCamera, point)) return;
  float start = axis == 0 ? area->Rect().x : area->Rect().y;
  // With the area starting at -100 and 200 long, a point at 50 held 10 past the handle's centre
  // gives (50 - 10 + 100) / 200 = 0.7; a reversed bar takes 0.3.
  float part = std::clamp((point[axis] - grip_[axis] - start) / area->Size()[axis], 0.0f, 1.0f);
  NormalizedValue(Reversed(direction_) ? 1 - part : part);
}

void Slider::OnPointerDown(PointerEventData& data) {
  if (data.button != InputButton::Left || !ActiveAndEnabled() || !IsInteractable()) return;
  Selectable::OnPointerDown(data);
  // The handle keeps its place under the finger; a press beside it jumps there.
  grip_ = Vec2(0);
  if (handle_ && handle_->Contains(data.position, data.pressCamera)) {
    if (handle_->ScreenToLocal(data.position, data.pressCamera, grip_)) grip_ -= handle_->Rect().Center();
  } else {
    // With no grip, the handle's centre goes to the pointer.
    Follow(data);
  }
}
void Slider::OnDrag(PointerEventData& data) {
  if (data.pointerId == pointer_ && data.button == InputButton::Left && ActiveAndEnabled() && IsInteractable()) Follow(data);
}

void Slider::OnEnable() {
  Selectable::OnEnable();
  // Fields gives access to value_ without passing Set, so it is limited and rounded here, without
  // an event. Set shows nothing if the value was fine, hence the Show.
  SetValueWithoutNotify(value_);
  Show();
}
// A part may hold the bar, which changes with it.
void Slider::OnRectChanged() {
  if (!showing_) Show();
}

void Slider::Fields(FieldList& f) {
  Selectable::Fields(f);
  f("fillRect", fill_);
  f("handleRect", handle_);
  f("direction", direction_);
  f("minValue", min_);
  f("maxValue", max_);
  f("wholeNumbers", wholeNumbers_);
  f("value", value_);
}

void Scrollbar::Set(float value, bool notify) {
  value = std::clamp(value, 0.0f, 1.0f);
  if (value == value_) return;
  value_ = value;
  Show();
  if (notify) OnValueChanged(value);
}
void Scrollbar::Size(float size) {
  size = std::clamp(size, 0.0f, 1.0f);
  if (size == size_) return;
  size_ = size;
  Show();
}
void Scrollbar::Direction(BarDirection direction) {
  direction_ = direction;
  Show();
}
void Scrollbar::HandleRect(RectTransform* rect) {
  handle_ = rect;
  Show();
}
void Scrollbar::Show() { Span(handle_, direction_, value_ * (1 - size_), value_ * (1 - size_) + size_); }

void Scrollbar::OnPointerDown(PointerEventData& data) {
  if (data.button != InputButton::Left || !ActiveAndEnabled() || !IsInteractable()) return;
  Selectable::OnPointerDown(data);
  RectTransform* area = Above(handle_);
  Vec2 point;
  // A press on the handle moves nothing yet and is left to the drag. The area is tested first,
  // since it is null when there is no handle.
  if (!area || handle_->Contains(data.position, data.pressCamera) || !area->ScreenToLocal(data.position, data.pressCamera, point))
    return;
  // Beside the handle: one page towards the finger.
  int axis = Axis(direction_);
  float at = (point[axis] - (axis == 0 ? area->Rect().x : area->Rect().y)) / area->Size()[axis];
  if (Reversed(direction_)) at = 1 - at;
  // With size 0.2 and value 0.5 the handle begins at 0.4: a press at 0.1 leads to 0.3, one at 0.9
  // to 0.7. Set keeps the result within 0 and 1.
  Value(value_ + (at < value_ * (1 - size_) ? -size_ : size_));
}
void Scrollbar::OnBeginDrag(PointerEventData& data) {
  if (data.pointerId != pointer_) return;
  grip_ = Vec2(0);
  // Measured from where the press began, even if that was beside the handle; the drag then moves
  // the handle on from where it stands instead of jumping.
  if (handle_ && handle_->ScreenToLocal(data.pressPosition, data.pressCamera, grip_)) grip_ -= handle_->Rect().Center();
}
void Scrollbar::OnDrag(PointerEventData& data) {
  RectTransform* area = Above(handle_);
  int axis = Axis(direction_);
  Vec2 point;
  if (data.pointerId != pointer_ || data.button != InputButton::Left || !ActiveAndEnabled() || !IsInteractable() || !area ||
      size_ >= 1 || !area->ScreenToLocal(data.position, data.pressCamera, point))
    return;
  float start = axis == 0 ? area->Rect().x : area->Rect().y, length = area->Size()[axis];
  float center = (point[axis] - grip_[axis] - start) / length;
  // The reverse of Show: for size 0.2 a centre at 0.5 gives (0.5 - 0.1) / 0.8 = 0.5. A size of 1
  // would divide by zero and has returned above.
  float part = (center - size_ / 2) / (1 - size_);
  Value(Reversed(direction_) ? 1 - part : part);
}

void Scrollbar::OnEnable() {
  Selectable::OnEnable();
  Show();
}

void Scrollbar::Fields(FieldList& f) {
  Selectable::Fields(f);
  f("handleRect", handle_);
  f("direction", direction_);
  f("size", size_);
  f("value", value_);
}

}  // namespace host
