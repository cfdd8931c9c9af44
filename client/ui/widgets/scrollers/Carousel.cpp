/*
 * Carries clicks, drags and steps to a carousel that brings one item to its centre. TakeItems has
 * to run first, as it numbers the items and connects their callbacks. A click or Step then reaches
 * SetHorizontalTargetItemIndex, which names the new centre, locks further steps and calls
 * MoveToCenter. AdvanceTween counts the time and lifts the lock, and OnTweenOver passes the
 * selected state on, which reports the item's index.
 */
#include "ui/widgets/scrollers/Carousel.h"

#include "host/base/Clock.h"
#include "host/base/Log.h"
#include "host/canvas/Selectable.h"

namespace VkGUI {

void CarouselItem::ListenToButton() {
  if (auto* button = GetComponent<host::Button>()) button->OnClick += {this, &CarouselItem::OnClickEnhanceItem};
}
void CarouselItem::OnClickEnhanceItem() {
  if (SetHorizontalTarget) SetHorizontalTarget(this);
}
void CarouselItem::SetSelectState(bool isCenter) {
  center_ = isCenter;
  if (isCenter && SelectItem) SelectItem(index_);
}

void CarouselDrag::OnBeginDrag(host::PointerEventData& data) {
  pointer_ = data.pointerId;
  // The drag that began last takes over; moves and the end of an earlier one no longer pass Leads.
  if (carousel_) carousel_->drag_ = this;
}
bool CarouselDrag::Leads(const host::PointerEventData& data) const {
  return carousel_ && carousel_->drag_ == this && data.pointerId == pointer_;
}
void CarouselDrag::OnDrag(host::PointerEventData& data) {
  if (Leads(data)) carousel_->OnDragEnhanceViewMove(data.delta);
}
void CarouselDrag::OnEndDrag(host::PointerEventData& data) {
  if (Leads(data)) {
    // Cleared before the carousel is told, so that an item disabled during that call doesn't end
    // the drag a second time.
    carousel_->drag_ = nullptr;
    carousel_->OnDragEnhanceViewEnd(data.delta);
  }
}
// What is hidden never hears of the end.
void CarouselDrag::OnDisable() {
  if (carousel_ && carousel_->drag_ == this) {
    carousel_->drag_ = nullptr;
    carousel_->OnDragEnhanceViewEnd(host::Vec2(0));
  }
}

void Carousel::Start() {
  if (test && !listItems.empty()) Init();
}

bool Carousel::TakeItems(const Type& kind) {
  // Drops empty entries as well as items of another kind, so the loop below can use each one
  // unchecked.
  std::erase_if(listItems, [&](const auto& item) { return !item || !item->GetType().Is(kind); });
  canChangeItem = true;
  enableLerpTween = false;
  curCenterItem = nullptr;
  if (listItems.empty()) return false;
  // With an even number this is the lower of the two middle places: 5 items give 2, and 4 give 1.
  mCenterIndex = (Count() - 1) / 2;
  for (int i = Count(); i-- > 0;) {
    CarouselItem& item = *listItems[size_t(i)];
    item.CurveOffSetIndex(i);
    item.SetSelectState(false);
    item.SelectItem = {this, &Carousel::OnSelectItem};
    item.SetHorizontalTarget = {this, &Carousel::SetHorizontalTargetItemIndex};
    if (auto* drag = item.GetComponent<CarouselDrag>()) drag->SetScrollView(this);
  }
  if (startCenterIndex < 0 || startCenterIndex >= Count()) {
    host::Console::Write(host::LogType::Error, "## startCenterIndex < 0 || startCenterIndex >= listItems.Count  out of index ##");
    startCenterIndex = mCenterIndex;
  }
  return true;
}

void Carousel::OnSelectItem(int index) {
  if (SelectItem) SelectItem(index);
}

void Carousel::SetHorizontalTargetItemIndex(CarouselItem* selectItem) {
  // An item that has left the list is refused, since its index may now belong to another.
  if (!selectItem || !MayMove() || std::ranges::find(listItems, selectItem, &Ref<CarouselItem>::get) == listItems.end()) return;
  if (selectItem == curCenterItem) {
    // The centre item is already selected and OnTweenOver won't report it again, so a repeated
    // click is reported directly.
    if (needReClick) OnSelectItem(selectItem->CurveOffSetIndex());
    return;
  }
  canChangeItem = false;
  preCenterItem = std::exchange(curCenterItem, selectItem);
  MoveToCenter();
}
void Carousel::Step(int by) {
  if (!canChangeItem || !curCenterItem || listItems.empty()) return;
  // Adding the count wraps a step back: from 0 by -1 among 5 items gives 4. It does so once, so by
  // must not be below minus the count.
  SetHorizontalTargetItemIndex(listItems[size_t((curCenterItem->CurveOffSetIndex() + by + Count()) % Count())]);
}

void Carousel::DisableLerpTween() {
  // Without a running tween nothing happens; with one, the lock is lifted here because
  // AdvanceTween won't reach its end.
  if (!std::exchange(enableLerpTween, false)) return;
  RestHere();
  canChangeItem = true;
}

float Carousel::AdvanceTween() {
  mCurrentDuration = std::min(mCurrentDuration + host::Clock::DeltaTime(), lerpDuration);
  if (mCurrentDuration >= lerpDuration) {
    canChangeItem = true;
    enableLerpTween = false;
  }
  // The call that ends the tween still returns its part, measured at the full duration.
  return TweenPart();
}
void Carousel::OnTweenOver() {
  for (int i = 0; i < Count(); ++i)  // not the last one alone: its move may have been cut short
    if (CarouselItem* item = listItems[size_t(i)]; item && item->IsCenter() && item != curCenterItem) item->SetSelectState(false);
  // Runs after the others are deselected, and only if the item isn't selected yet, so that its
  // selection is reported once.
  if (curCenterItem && !curCenterItem->IsCenter()) curCenterItem->SetSelectState(true);
}

void Carousel::Fields(host::FieldList& f) {
  f("test", test);
  f("listItems", listItems);
  f("startCenterIndex", startCenterIndex);
  f("needReClick", needReClick);
  f("lerpDuration", lerpDuration);
}

}  // namespace VkGUI
