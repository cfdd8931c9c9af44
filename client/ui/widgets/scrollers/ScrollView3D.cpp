/*
 * Lays out a row of items by curves, all from one number, curHorizontalValue, to which an item
 * adds its own fixed offset. Drags change the number through ScrollTo and Bounded; letting go
 * starts Coast, which runs from Update frame by frame until OnEndScroll picks the item nearest the
 * middle. That and MoveToCenter begin a tween, during which curHorizontalValue already holds the
 * end and TweenedValue() what is shown. Init has to fill items_ first; it stays in list order,
 * while sorted_ is scratch space for depths and ranks.
 */
#include "ui/widgets/scrollers/ScrollView3D.h"

#include "host/base/Clock.h"
#include "ui/widgets/EmptyGraphic.h"

namespace VkGUI {

REGISTER(ScrollView3DBaseItem);
REGISTER(ScrollView3DItem);
REGISTER(ScrollView3DDrag);
REGISTER(ScrollView3D);

constexpr float kMiddle = 0.5f;
constexpr float kBeyond = 0.2f;  // a row with ends can be pulled so far over them
constexpr float kHair = 0.0001f;

void ScrollView3DBaseItem::UpdateScrollViewItems(float x, int, float y, float z, float scale) {
  transform()->LocalPosition({x, y, z});
  transform()->LocalScale({scale, scale, 1});
}

void ScrollView3D::Init() {
  items_.clear();
  m_Draging = m_Scrolling = false;
  if (!TakeItems(TypeOf<ScrollView3DBaseItem>())) return;
  // Rounded to four decimals: six items are 0.1667 apart. With five and mCenterIndex 2 the offsets
  // run from -0.4 to 0.4 in steps of 0.2, so that a value of 0.5 shows item 2 in the middle.
  dFactor = float(std::nearbyint(10000.0 / Count()) / 10000);
  for (const auto& item : listItems) {
    items_.emplace_back(static_cast<ScrollView3DBaseItem*>(item.get()));
    items_.back()->CenterOffSet(dFactor * float(item->CurveOffSetIndex() - (Count() - 1) + mCenterIndex));
  }
  if (!GetComponent<host::Graphic>()) gameObject()->AddComponent<EmptyGraphic>();  // all of it can be dragged
  gameObject()->GetOrAddComponent<ScrollView3DDrag>()->SetScrollView(this);

  totalHorizontalWidth = cellWidth * float(Count());
  totalVerticalWidth = yFixedPositionValue * float(Count());
  curCenterItem = listItems[size_t(mCenterIndex)];
  curHorizontalValue = kMiddle - OffsetOf(mCenterIndex - !clickScroll);
  LerpTweenToTarget(0, curHorizontalValue, false);
  enableLerpTween = true;
}

// Of the nearest item, in a row too short to have that one.
float ScrollView3D::OffsetOf(int index) const {
  const auto& item = items_[size_t(std::clamp(index, 0, int(items_.size()) - 1))];
  return item ? item->CenterOffSet() : 0;
}

float ScrollView3D::GetXPosValue(float sliderValue, float added) const {
  // Five cells of 100 on a straight curve: value 0.5 and offset 0.2 give 0.7 * 500 - 250 = 100,
  // one cell right of the middle.
  return positionCurve.Evaluate(sliderValue + added) * totalHorizontalWidth - totalHorizontalWidth / 2;
}
float ScrollView3D::GetYPosValue(float xvalue) const {
  return ypositionCurve.Evaluate(totalHorizontalWidth != 0 ? xvalue / totalHorizontalWidth : 0) * totalVerticalWidth;
}

void ScrollView3D::UpdateEnhanceScrollView(float value) {
  std::erase(items_, nullptr);
  for (const auto& item : items_) {
    float offset = item->CenterOffSet(), x = GetXPosValue(value, offset);
    item->UpdateScrollViewItems(x, Count(), GetYPosValue(x), GetZPosValue(value, offset), GetScaleValue(value, offset));
  }
  sorted_ = items_;
  // The index breaks ties: two items equally far from the middle can have the same depth, and this
  // sort doesn't promise to keep equals in order.
  std::ranges::sort(sorted_, {}, [&](const auto& item) {
    return std::pair(depthCurve.Evaluate(value + item->CenterOffSet()), item->CurveOffSetIndex());
  });
  int depth = 0;
  for (const auto& item : sorted_) item->SetItemDepth(depth++);
  if (UpdateViewItems) UpdateViewItems();
}

void ScrollView3D::SortEnhanceItem() {
  std::erase(items_, nullptr);
  sorted_ = items_;
  std::ranges::sort(sorted_, {},
                    [](const auto& item) { return std::pair(item->transform()->LocalPosition().x, item->CurveOffSetIndex()); });
  int rank = 0;
  for (const auto& item : sorted_) item->RealIndex(rank++);
}
int ScrollView3D::GetMoveCurveFactorCount(const CarouselItem* from, const CarouselItem* to) {
  SortEnhanceItem();
  return from && to ? std::abs(from->RealIndex() - to->RealIndex()) : 0;
}

void ScrollView3D::MoveToCenter() {
  float way = dFactor * float(GetMoveCurveFactorCount(preCenterItem, curCenterItem));
  // The ranks are fresh only because the call above has sorted. An item on the right comes to the
  // middle by a lower value: one place in a row of five is -0.2.
  if (preCenterItem && preCenterItem->RealIndex() < curCenterItem->RealIndex()) way = -way;
  LerpTweenToTarget(curHorizontalValue, curHorizontalValue + wayLeft_ + way, true);
}
void ScrollView3D::RestHere() {
  // Read before curHorizontalValue changes, as it depends on it. A move from 0.5 to 0.3 halted at
  // 0.4 leaves -0.1, and a next step to the right then ends at 0.4 - 0.1 - 0.2 = 0.1.
  float shown = TweenedValue();
  wayLeft_ = curHorizontalValue - shown;
  curHorizontalValue = shown;
}

void ScrollView3D::LerpTweenToTarget(float originValue, float targetValue, bool needTween) {
  enableLerpTween = needTween;
  wayLeft_ = 0;
  // A jump leaves curHorizontalValue to the callers, which set it beforehand; with the origin
  // equal to it, TweenedValue() stands still.
  originHorizontalValue = needTween ? originValue : targetValue;
  if (needTween) {
    curHorizontalValue = targetValue;
    mCurrentDuration = 0;
  } else {
    SortEnhanceItem();
    UpdateEnhanceScrollView(targetValue);
    OnTweenOver();
  }
}

void ScrollView3D::Update() {
  if (m_Scrolling) return Coast();
  if (!enableLerpTween) return;
  float part = AdvanceTween();
  UpdateEnhanceScrollView(TweenedValue());
  if (part >= 1) OnTweenOver();
}

float ScrollView3D::Bounded(float value) const {
  int count = int(items_.size());
  if (loop) return value;
  // Five items with offsets from -0.4 to 0.4: the value stays between 0.5 - 0.4 - 0.2 = -0.1 and
  // 0.5 + 0.4 + 0.2 = 1.1.
  if (clickScroll) return std::min(std::max(value, kMiddle - OffsetOf(count - 1) - kBeyond), kMiddle - OffsetOf(0) + kBeyond);
  float middle = value < 0 ? -kMiddle : kMiddle, most = middle - OffsetOf(count / 2 - 2);
  return value > most ? most - kHair : std::max(value, middle - OffsetOf(count - count / 2));
}
void ScrollView3D::ScrollTo(float deltaNum) {
  if (deltaNum == 0 || items_.empty()) return;
  curHorizontalValue = Bounded(curHorizontalValue + factor * deltaNum);
  LerpTweenToTarget(0, curHorizontalValue, false);
}

// Who takes hold of a row that still moves drags it on from where it is.
void ScrollView3D::TakeHold() {
  // During a tween curHorizontalValue is its end, and the row would jump there.
  if (std::exchange(enableLerpTween, false)) curHorizontalValue = TweenedValue();
  m_Scrolling = false;
}

void ScrollView3D::OnDragEnhanceViewMove(const host::Vec2& delta) {
  if (cancelDrag) return;
  if (!std::exchange(m_Draging, true)) TakeHold();
  ScrollTo(Along(delta));
}
void ScrollView3D::OnDragEnhanceViewEnd(const host::Vec2& delta) {
  if (cancelDrag && !m_Draging) return;
  m_Velocity = dragSpeed;
  // A finger that rested gives 0: Coast then stops in its first frame and OnEndScroll takes over.
  scrollDelta = Along(delta);
  scrollType = scrollDelta < 0 ? ScrollType::Left : ScrollType::Right;
  m_Draging = canChangeItem = false;
  m_Scrolling = true;
}

// What is hidden during a drag never hears of its end.
void ScrollView3D::OnDisable() {
  Carousel::OnDisable();
  // Otherwise m_Draging would stay set and CheckCanSetTarget() would go on refusing clicks.
  if (m_Draging) OnDragEnhanceViewEnd({0, 0});
}

void ScrollView3D::Coast() {
  const float left = std::pow(m_DecelerationRate, host::Clock::RealDeltaTime());
  // At the default rate a frame of 0.02 s gives left as about 0.961. A speed of 2 falls to 1.92,
  // and a step above some 44 pixels shrinks as well: 300 becomes 288 before the speed is taken
  // off.
  m_Velocity *= left;
  // A flick too hard for what will still be taken off would never end.
  if (std::abs(scrollDelta) > 0.9f * m_Velocity / (1 - left)) scrollDelta *= left;
  float ahead = scrollType == ScrollType::Right ? 1 : -1, before = curHorizontalValue;
  scrollDelta -= m_Velocity * ahead;
  // The run is over when the braking has turned the step round, or when a row with ends has left 0
  // to 1.
  if (scrollDelta * ahead >= 0 && (GoesRound() || !CheckBounds())) {
    ScrollTo(scrollDelta);
    if (curHorizontalValue != before) return;  // a hard flick would lean on the row's end
  }
  scrollDelta = 0;
  m_Scrolling = false;
  OnEndScroll();
}

void ScrollView3D::OnEndScroll() {
  std::erase(items_, nullptr);
  if (cancelDrag || !clickScroll || items_.empty()) return;
  float value = curHorizontalValue;
  if (!GoesRound()) value = value > 1 ? 1 - kHair : std::max(value, 0.0f);
  auto wayTo = [&](const auto& item) {
    float way = kMiddle - item->CenterOffSet() - value;
    // The shortest way round: at value 1.3 the item with offset 0.2 is -1 away, a full turn, which
    // becomes 0.
    return GoesRound() ? std::remainder(way, 1.0f) : way;
  };
  auto nearest = *std::ranges::min_element(items_, {}, [&](const auto& item) { return std::abs(wayTo(item)); });
  preCenterItem = std::exchange(curCenterItem, nearest);
  LerpTweenToTarget(value, value + wayTo(nearest), true);
}

void ScrollView3D::Fields(host::FieldList& f) {
  Carousel::Fields(f);
  f("loop", loop);
  f("clickScroll", clickScroll);
  f("isVertical", isVertical);
  f("cancelDrag", cancelDrag);
  f("scaleCurve", scaleCurve);
  f("positionCurve", positionCurve);
  f("ypositionCurve", ypositionCurve);
  f("zpositionCurve", zpositionCurve);
  f("depthCurve", depthCurve);
  f("cellWidth", cellWidth);
  f("yFixedPositionValue", yFixedPositionValue);
  f("zFixedPositionValue", zFixedPositionValue);
  f("factor", factor);
  f("dragSpeed", dragSpeed);
  f("decelerationRate", m_DecelerationRate);
}

}  // namespace VkGUI
