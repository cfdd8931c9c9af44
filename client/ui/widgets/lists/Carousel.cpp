/*
 * Brings items to the middle by moving one number, value_, at which a derived class draws them
 * all. Init numbers the items, ties them to the carousel and jumps to the first one; later moves
 * start in Glide, which records the start and the way, and run in Update until the new middle is
 * reported. Drags are handed to the derived class.
 */
#include "ui/widgets/lists/Carousel.h"

#include <limits>

#include "engine/core/D.h"
#include "host/base/Clock.h"
#include "host/canvas/Selectable.h"

namespace VkGUI {

void CarouselItem::Start() {
  if (auto* button = GetComponent<host::Button>()) button->OnClick += {this, &CarouselItem::OnClickEnhanceItem};
}
void CarouselItem::OnClickEnhanceItem() {
  if (carousel_) carousel_->SetHorizontalTargetItemIndex(this);
}

void CarouselDrag::OnDrag(host::PointerEventData& data) {
  if (carousel_) carousel_->OnDragEnhanceViewMove(data.delta);
}
void CarouselDrag::OnEndDrag(host::PointerEventData& data) {
  if (carousel_) carousel_->OnDragEnhanceViewEnd(data.delta);
}

void Carousel::Init() {
  std::erase(listItems, nullptr);
  moving_ = false;
  center_ = nullptr;
  if (listItems.empty()) return;
  for (int i = 0; i < Count(); ++i) {
    CarouselItem& item = *listItems[size_t(i)];
    item.carousel_ = this;
    item.index_ = i;
    item.center_ = false;
    if (auto* drag = item.GetComponent<CarouselDrag>()) drag->SetScrollView(this);
  }
  int first = startCenterIndex;
  if (first < -1 || first >= Count())
    VlkGame::D::Error("## startCenterIndex < 0 || startCenterIndex >= listItems.Count  out of index ## {0}", Name());
  // Takes the one halfway for -1 and for an index out of range: of 5 items number 2, of 4 number
  // 1.
  if (first < 0 || first >= Count()) first = (Count() - 1) / 2;
  center_ = listItems[size_t(first)];
  value_ += WayTo(first);
  Display();
  MarkCenter();
}

void Carousel::SetHorizontalTargetItemIndex(CarouselItem* selectItem) {
  if (!selectItem || !CanMove()) return;
  if (selectItem != center_) Glide(selectItem);
  else if (needReClick && SelectItem) SelectItem(selectItem->index_);
}
void Carousel::Step(int by) {
  // Adding Count() keeps a step back from the first item from going negative: of 5 items, (0 - 1 +
  // 5) % 5 is 4.
  if (center_) SetHorizontalTargetItemIndex(listItems[size_t((center_->index_ + by + Count()) % Count())]);
}

void Carousel::Glide(CarouselItem* to) {
  if (!to) return;
  if (center_ && center_ != to) center_->center_ = false;
  center_ = to;
  from_ = value_;
  way_ = WayTo(to->index_);
  passed_ = 0;
  moving_ = true;
}
void Carousel::Update() {
  if (!moving_) return;
  passed_ += host::Clock::DeltaTime();
  // Without a duration the move ends in a single update, and nothing is divided by zero.
  float part = lerpDuration > 0 ? std::min(passed_ / lerpDuration, 1.0f) : 1;
  value_ = from_ + way_ * part;
  Display();
  if (part < 1) return;
  moving_ = false;
  MarkCenter();
}
void Carousel::MarkCenter() {
  // The exchange marks the item and tells whether it was marked before, so a glide back to the
  // same middle is not reported again.
  if (center_ && !std::exchange(center_->center_, true) && SelectItem) SelectItem(center_->index_);
}

CarouselItem* Carousel::Nearest() const {
  constexpr float kGone = std::numeric_limits<float>::infinity();
  // An item that is gone counts as infinitely far, so any other is preferred.
  auto way = [&](const Ref<CarouselItem>& item) { return item ? std::abs(WayTo(item->index_)) : kGone; };
  auto nearest = std::ranges::min_element(listItems, {}, way);
  return nearest == listItems.end() ? nullptr : nearest->get();
}

void Carousel::Fields(host::FieldList& f) {
  f("listItems", listItems);
  f("startCenterIndex", startCenterIndex);
  f("needReClick", needReClick);
  f("lerpDuration", lerpDuration);
}

}  // namespace VkGUI
