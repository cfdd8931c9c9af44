/*
 * Divides a scroll area into pages and moves it between their normalized positions. A drag ends in
 * GlideToNearest, which hands the nearest page to ScrollToPage; that selects it and sets up a
 * glide, which Update carries out over MoveTime. The end of a drag is noticed by OnEndDrag or by
 * Update's watch on the area, and dragging_ holds the glide back until then.
 */
#include "ui/widgets/scrollers/ScrollPage.h"

#include "engine/core/D.h"
#include "host/base/Clock.h"
#include "host/base/Numbers.h"
#include "host/canvas/LayoutGroup.h"
#include "host/canvas/RectTransform.h"
#include "host/canvas/ScrollRect.h"
#include "host/canvas/Selectable.h"
#include "host/objects/Copies.h"

REGISTER(ScrollPage);

void ScrollPage::Start() {
  // A count from SetPageCount or from the fields stands: counting and the return to the first page
  // are then left out.
  if (pageCount_ > 0) return;
  Init();
  ResetToStart();
}

void ScrollPage::Init() {
  if (!rect) rect = GetComponent<host::ScrollRect>();
  if (!content && rect) {
    content = rect->Content();
    if (auto* grid = content ? content->GetComponent<host::GridLayoutGroup>() : nullptr)
      pagePerSize = (grid->CellSize() + grid->Spacing())[Axis()];
  }
  if (content && pagePerSize > 0) {
    host::Layout::RebuildNow(content);
    // A page that is partly filled counts too: 1000 units at 320 a page make 4.
    pageCount_ = std::max(host::Truncate(std::ceil(content->Size()[Axis()] / pagePerSize)), 0);
  }
  MakeToggles();
}
void ScrollPage::SetPageCount(int count) {
  if (!rect) rect = GetComponent<host::ScrollRect>();
  pageCount_ = std::max(count, 0);
  ResetToStart();
  MakeToggles();
}

void ScrollPage::UnInit() {
  for (const auto& toggle : toggles_)
    if (toggle) host::DestroyNow(toggle->gameObject());
  toggles_.clear();
}
void ScrollPage::MakeToggles() {
  UnInit();
  // The old index may lie beyond a smaller count: 7 becomes 2 with three pages, and 0 with none.
  curPageIndex_ = std::clamp(curPageIndex_, 0, std::max(pageCount_ - 1, 0));
  if (!pageToggle) return;
  pageToggle->SetActive(false);
  host::Transform* parent = pageToggle->transform()->Parent();
  for (int i = 0; i < pageCount_; ++i) {
    host::GameObject* node = host::GameObject::Instantiate(pageToggle, parent);
    node->transform()->LocalPose(host::Vec3(1), host::Quat(1, 0, 0, 0), host::Vec3(1));
    node->SetActive(true);
    auto* toggle = node->GetOrAddComponent<host::Toggle>();
    toggle->Group(parent ? parent->GetComponent<host::ToggleGroup>() : nullptr);
    toggles_.emplace_back(toggle);
  }
  Select(curPageIndex_);
}

float ScrollPage::PositionOf(int page) const {
  // The lower bound of 1 avoids a division by zero for a lone page. Of 5 pages the second lies at
  // 0.25, or in a vertical area at 0.75, since 1 is the top there.
  float part = float(page) / float(std::max(pageCount_ - 1, 1));
  return Axis() == 0 ? part : 1 - part;
}
float ScrollPage::Position() const { return rect ? rect->NormalizedPosition()[Axis()] : 0; }
void ScrollPage::Position(float position) {
  if (!rect) return;
  if (Axis() == 0) rect->HorizontalNormalizedPosition(position);
  else rect->VerticalNormalizedPosition(position);
}

void ScrollPage::Select(int page) {
  curPageIndex_ = page;
  // Each by itself: the toggles of a hidden page don't hear of their group.
  for (int i = 0; i < int(toggles_.size()); ++i)
    if (toggles_[size_t(i)]) toggles_[size_t(i)]->IsOn(i == page);
}
void ScrollPage::ResetToStart() {
  moving_ = false;
  Select(0);
  Position(PositionOf(0));
}
void ScrollPage::ScrollToPage(int page) {
  if (!rect) return;
  if (page < 0 || page >= pageCount_)
    return VlkGame::D::Error("[ScrollPage:::ScrollToPage] error ! ex : {0}", Format("{0} has no page {1}", Name(), page));
  moving_ = true;
  passed_ = 0;
  from_ = Position();
  Select(page);
  // Called as the glide begins, not on arrival, and last, so that a handler that calls
  // ScrollToPage again has the final word.
  if (onPageChange) onPageChange(page);
}
void ScrollPage::Update() {
  // An item that takes drags itself passes them on to the area alone.
  const bool dragWasOn = areaDrags_;
  areaDrags_ = rect && rect->IsDragging();
  // If OnEndDrag has started the glide already, it has cleared dragging_, and no second one starts
  // here.
  if (areaDrags_) dragging_ = true;
  else if (dragWasOn && dragging_) GlideToNearest();
  if (dragging_ || !moving_) return;
  passed_ += host::Clock::DeltaTime();
  float part = MoveTime > 0 ? std::min(passed_ / MoveTime, 1.0f) : 1;
  Position(from_ + (PositionOf(curPageIndex_) - from_) * part);
  moving_ = part < 1;
}
void ScrollPage::OnEndDrag(host::PointerEventData&) {
  if (!rect || !rect->IsDragging()) GlideToNearest();  // another finger may go on with it
}
void ScrollPage::GlideToNearest() {
  dragging_ = false;
  float position = Position();
  int nearest = 0;
  // Of three pages at 0, 0.5 and 1, a position of 0.3 picks the second; halfway between two the
  // lower index stays.
  for (int page = 1; page < pageCount_; ++page)
    if (std::abs(PositionOf(page) - position) < std::abs(PositionOf(nearest) - position)) nearest = page;
  if (pageCount_ > 0) ScrollToPage(nearest);
}

// The end of a drag never comes then: the page goes back to its place when it shows again.
void ScrollPage::OnDisable() {
  // A drag leaves curPageIndex_ alone, so the way back needs no onPageChange.
  if (std::exchange(dragging_, false)) {
    moving_ = true;
    passed_ = 0;
    from_ = Position();
  }
}

// Those that lie elsewhere on the screen stay this one's.
void ScrollPage::OnCopied(const host::Copies& copies) {
  // A page destroys the toggles in its list, so the copy gets only those that were copied along
  // with it.
  for (const auto& toggle : toggles_)
    if (host::Toggle* copy = copies.Of(toggle.get())) copies.Of(this)->toggles_.emplace_back(copy);
}
// Also a page that never showed has made toggles.
void ScrollPage::OnDestroyed() {
  Component::OnDestroyed();
  UnInit();
}

void ScrollPage::Fields(host::FieldList& f) {
  f("scrollPageType", scrollPageType);
  f("rect", rect);
  f("content", content);
  f("pagePerSize", pagePerSize);
  f("pageToggle", pageToggle);
  f("moveTime", MoveTime);
  f("pageCount", pageCount_);
}
