/*
 * Places items on an ellipse and turns them together. Each item holds its angle at rest;
 * UpdateEnhanceScrollView draws them turned by an offset from there, and TurnRest adds such an
 * offset to the rest angles. curAngleValue is the offset so far in a drag, but the whole turn in a
 * timed move, of which Update draws a growing part. Whoever breaks off either one must first add
 * what is drawn to the rest, or the ring jumps.
 */
#include "ui/widgets/scrollers/ScrollEllipse.h"

namespace VkGUI {

REGISTER(ScrollEllipseBaseItem);
REGISTER(ScrollEllipseItem);
REGISTER(ScrollEllipseDrag);
REGISTER(ScrollEllipse);

void ScrollEllipseDrag::OnBeginDrag(host::PointerEventData& data) {
  CarouselDrag::OnBeginDrag(data);
  if (auto* ring = dynamic_cast<ScrollEllipse*>(carousel_.get())) ring->OnDragEnhanceViewBegin(data.delta);
}

void ScrollEllipse::Init() {
  items_.clear();
  IsDrag = false;
  if (!TakeItems(TypeOf<ScrollEllipseBaseItem>())) return;
  for (const auto& item : listItems) {
    items_.emplace_back(static_cast<ScrollEllipseBaseItem*>(item.get()));
    items_.back()->CurAngle(startAngle + float(item->CurveOffSetIndex()) * 360 / float(Count()));
  }
  curCenterItem = listItems[size_t(startCenterIndex)];
  TurnRest(ChangeAngle());
  LerpTweenToTarget(0, 0, false);
}

float ScrollEllipse::ChangeAngle() const {
  float angle = static_cast<ScrollEllipseBaseItem*>(curCenterItem.get())->CurAngle();
  // The shorter way round for a start angle of 270: from 30 it gives -120 rather than 240, from
  // 180 it gives 90.
  return startAngle - angle - (angle <= 90 ? 360.0f : 0.0f);
}
void ScrollEllipse::TurnRest(float degrees) {
  for (const auto& item : items_)
    if (item) item->CurAngle(item->CurAngle() + degrees);
}

void ScrollEllipse::UpdateEnhanceScrollView(float degrees) {
  std::erase(items_, nullptr);
  for (const auto& item : items_) {
    float angle = glm::radians(item->CurAngle() + degrees);
    item->LocalPosition({center.x + longR * std::cos(angle), center.y + r * std::sin(angle), 0});
  }
  sorted_ = items_;
  // Highest first, so the lowest gets the greatest depth. The index settles equal heights, as this
  // sort is not stable.
  std::ranges::sort(sorted_, {}, [](const auto& item) { return std::pair(-item->LocalPosition().y, item->CurveOffSetIndex()); });
  int depth = 0;
  for (const auto& item : sorted_) {
    item->SetItemDepth(depth++);
    // With center.y at 0 this is 1 at the lowest point, 0.5 at the sides and 0 at the top; a
    // minScale of 0.5 then gives scales of 1, 0.75 and 0.5.
    float front = r != 0 ? std::min(std::abs(item->LocalPosition().y / (2 * r) - 0.5f), 1.0f) : 1;
    item->transform()->LocalScale(host::Vec3(minScale + (1 - minScale) * front));
  }
}

void ScrollEllipse::LerpTweenToTarget(float, float targetValue, bool needTween) {
  enableLerpTween = needTween;
  if (needTween) {
    curAngleValue = targetValue;
    mCurrentDuration = 0;
  } else {
    UpdateEnhanceScrollView(targetValue);
    OnTweenOver();
  }
}

void ScrollEllipse::Update() {
  if (!enableLerpTween) return;
  UpdateEnhanceScrollView(curAngleValue * AdvanceTween());
  if (enableLerpTween) return;
  TurnRest(curAngleValue);  // before anybody hears of it and moves on
  OnTweenOver();
}

void ScrollEllipse::RestHere() {
  // Halted a quarter through a turn of 90, the items rest 22.5 degrees further on, just where they
  // were drawn.
  TurnRest(curAngleValue * TweenPart());
  curAngleValue = 0;
}

// What is hidden during a drag never hears of its end.
void ScrollEllipse::OnDisable() {
  Carousel::OnDisable();
  if (IsDrag) OnDragEnhanceViewEnd();
}

// Who takes hold of a ring that turns, or that another finger drags, drags it on from where it is.
void ScrollEllipse::OnDragEnhanceViewBegin(const host::Vec2&) {
  if (IsDrag) {
    TurnRest(curAngleValue);
  } else if (enableLerpTween) {
    enableLerpTween = false;
    // Lets the end of the drag settle the ring on an item even if the finger never moves sideways.
    IsDrag = true;
    RestHere();
  }
  curAngleValue = 0;
}

void ScrollEllipse::OnDragEnhanceViewMove(const host::Vec2& delta) {
  if (delta.x == 0) return;
  IsDrag = true;
  curAngleValue += delta.x;
  LerpTweenToTarget(0, curAngleValue, false);
}
void ScrollEllipse::OnDragEnhanceViewEnd(const host::Vec2&) {
  if (!std::exchange(IsDrag, false)) return;  // a finger that slipped up or down has clicked, and the ring turns
  TurnRest(curAngleValue);
  ScrollEllipseBaseItem* closest = Closest();
  if (!closest) return;
  preCenterItem = std::exchange(curCenterItem, closest);
  canChangeItem = false;
  // If the drag left the nearest items at 320 and 230, the second is closer to 270 and the ring
  // turns on by 40.
  LerpTweenToTarget(0, startAngle - closest->CurAngle(), true);
}
ScrollEllipseBaseItem* ScrollEllipse::Closest() const {
  ScrollEllipseBaseItem* closest = nullptr;
  for (const auto& item : items_)
    if (item && (!closest || std::abs(item->CurAngle() - startAngle) < std::abs(closest->CurAngle() - startAngle))) closest = item;
  return closest;
}

void ScrollEllipse::Fields(host::FieldList& f) {
  Carousel::Fields(f);
  f("r", r);
  f("longR", longR);
  f("startAngle", startAngle);
  f("minScale", minScale);
  f("center", center);
}

}  // namespace VkGUI
