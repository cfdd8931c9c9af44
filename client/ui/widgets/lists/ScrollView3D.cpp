/*
 * Lays a carousel's items along curves and lets a flick run on after the drag. One number, value_,
 * shifts the whole row: drags and flicks change it through ScrollTo, and Display then derives each
 * item's position, scale and drawing order from it. While a flick runs, Update slows it down here;
 * otherwise the base class has its turn.
 */
#include "ui/widgets/lists/ScrollView3D.h"

#include "host/base/Clock.h"
#include "ui/widgets/EmptyGraphic.h"

namespace VkGUI {

REGISTER(ScrollView3DItem);
REGISTER(ScrollView3DDrag);
REGISTER(ScrollView3D);

constexpr float kSpeedKept = 0.135f;  // of a flick, after a second
constexpr float kBeyond = 0.2f;       // a row with ends can be pulled so far over them

void ScrollView3D::Init() {
  gameObject()->GetOrAddComponent<EmptyGraphic>();  // all of it can be dragged
  // Init can run again without adding a second component.
  gameObject()->GetOrAddComponent<ScrollView3DDrag>()->SetScrollView(this);
  dragging_ = running_ = false;
  Carousel::Init();
}

// Neighbours are as far apart as the row has room for.
float ScrollView3D::PlaceOf(int index) const {
  // With 5 items and value_ at 0, item 2 is at 0.9 and item 3 at 1.1, which a loop brings back to
  // 0.1. So in a loop WayTo is never more than half a row.
  float place = 0.5f + float(index) / float(Count()) + value_;
  return loop ? place - std::floor(place) : place;
}
float ScrollView3D::WayTo(int index) const { return 0.5f - PlaceOf(index); }

void ScrollView3D::Display() {
  sorted_ = listItems;
  std::erase(sorted_, nullptr);
  float width = cellWidth * float(Count()), height = yFixedPositionValue * float(Count());
  for (const auto& item : sorted_) {
    float place = PlaceOf(item->CurveOffSetIndex()), x = positionCurve.Evaluate(place) * width - width / 2,
          scale = scaleCurve.Evaluate(place);
    item->transform()->LocalPosition(
        {x, width > 0 ? ypositionCurve.Evaluate(x / width) * height : 0, zpositionCurve.Evaluate(place) * zFixedPositionValue});
    item->transform()->LocalScale({scale, scale, 1});
  }
  // Siblings are drawn in order, so moving each to the end by rising depth leaves the highest on
  // top.
  std::ranges::stable_sort(sorted_, {},
                           [this](const auto& item) { return depthCurve.Evaluate(PlaceOf(item->CurveOffSetIndex())); });
  for (const auto& item : sorted_) item->transform()->SetAsLastSibling();
  if (UpdateViewItems) UpdateViewItems();
}

void ScrollView3D::ScrollTo(float deltaNum) {
  if (deltaNum == 0 || listItems.empty()) return;
  value_ += factor * deltaNum;
  // At 0 the first item is in the middle. With 5 items the last is there at -0.8, so value_ stays
  // within -1 and 0.2.
  if (!loop) value_ = std::clamp(value_, -float(Count() - 1) / float(Count()) - kBeyond, kBeyond);
  Display();
}
void ScrollView3D::OnDragEnhanceViewMove(const host::Vec2& delta) {
  // The base's CanMove is asked, since the one of this class refuses while a drag or a flick is
  // under way, and a drag must go on and may catch a flick.
  if (cancelDrag || !Carousel::CanMove()) return;
  running_ = false;
  dragging_ = true;
  ScrollTo(Along(delta));
}
void ScrollView3D::OnDragEnhanceViewEnd(const host::Vec2& delta) {
  if (!std::exchange(dragging_, false)) return;
  running_ = true;
  step_ = Along(delta);
  speed_ = dragSpeed;
}

void ScrollView3D::Update() {
  if (!running_) return Carousel::Update();
  speed_ *= std::pow(kSpeedKept, host::Clock::RealDeltaTime());
  float before = value_, slower = std::abs(step_) - speed_;
  // The step shrinks by speed_ each frame and keeps its sign; at 0 ScrollTo changes nothing, which
  // ends the flick below.
  step_ = slower > 0 ? std::copysign(slower, step_) : 0;
  ScrollTo(step_);
  if (value_ != before) return;  // neither at rest nor at an end
  running_ = false;
  if (clickScroll) Glide(Nearest());
}

void ScrollView3D::Fields(host::FieldList& f) {
  Carousel::Fields(f);
  f("loop", loop);
  f("clickScroll", clickScroll);
  f("isVertical", isVertical);
  f("cancelDrag", cancelDrag);
  f("scaleCurve", scaleCurve.keys);
  f("positionCurve", positionCurve.keys);
  f("ypositionCurve", ypositionCurve.keys);
  f("zpositionCurve", zpositionCurve.keys);
  f("depthCurve", depthCurve.keys);
  f("cellWidth", cellWidth);
  f("yFixedPositionValue", yFixedPositionValue);
  f("zFixedPositionValue", zFixedPositionValue);
  f("factor", factor);
  f("dragSpeed", dragSpeed);
}

}  // namespace VkGUI
