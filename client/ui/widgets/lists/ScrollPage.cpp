/*
 * Splits a scroll rect into pages, with a toggle for each where there is a template, and snaps to
 * the nearest page when a drag ends. Pages are normalized positions from 0 to 1 along one axis.
 * ScrollToPage only notes the start and the goal; Update then moves the content frame by frame,
 * and waits while a drag goes on.
 */
#include "ui/widgets/lists/ScrollPage.h"

#include "engine/core/D.h"
#include "host/base/Clock.h"
#include "host/canvas/LayoutGroup.h"
#include "host/canvas/RectTransform.h"
#include "host/canvas/ScrollRect.h"
#include "host/canvas/Selectable.h"

namespace VkGUI {

REGISTER(ScrollPage);

// A count that is already set wins over measuring one in Init.
void ScrollPage::Start() {
  if (pageCount_ > 0) return;
  Init();
  ResetToStart();
}

void ScrollPage::Init() {
  rect_ = GetComponent<host::ScrollRect>();
  host::RectTransform* content = rect_ ? rect_->Content() : nullptr;
  if (!content) return VlkGame::D::Error("[ScrollPage] {0} has no scroll area with a content", Name());
  if (auto* grid = content->GetComponent<host::GridLayoutGroup>()) {
    // The size must be up to date before it is measured. Three cells of 300 with a spacing of 20
    // make 940; 940 / 320 is 2.94, rounded up to 3, as no spacing follows the last cell.
    host::Layout::RebuildNow(content);
    float page = (grid->CellSize() + grid->Spacing())[Axis()];
    if (page > 0) pageCount_ = int(std::ceil(content->Size()[Axis()] / page));
  }
  MakeToggles();
}
void ScrollPage::SetPageCount(int count) {
  if (!rect_) rect_ = GetComponent<host::ScrollRect>();
  pageCount_ = std::max(count, 0);
  MakeToggles();
  ResetToStart();
}

void ScrollPage::DropToggles() {
  for (const auto& toggle : toggles_)
    if (toggle) host::DestroyNow(toggle->gameObject());
  toggles_.clear();
}
void ScrollPage::MakeToggles() {
  DropToggles();
  if (!pageToggle) return;
  pageToggle->SetActive(false);
  host::Transform* parent = pageToggle->transform()->Parent();
  for (int i = 0; i < pageCount_; ++i) {
    host::GameObject* node = host::GameObject::Instantiate(pageToggle, parent);
    node->SetActive(true);
    auto* toggle = node->GetOrAddComponent<host::Toggle>();
    toggle->Group(parent ? parent->GetComponent<host::ToggleGroup>() : nullptr);
    toggle->IsOn(i == 0);
    toggles_.emplace_back(toggle);
  }
}

// Of 5 pages, page 1 lies at 0.25 across but at 0.75 down, as vertical positions count from the
// bottom. The max keeps a single page from dividing by zero.
float ScrollPage::PositionOf(int page) const {
  float part = float(page) / float(std::max(pageCount_ - 1, 1));
  return Axis() == 0 ? part : 1 - part;
}
float ScrollPage::Position() const { return rect_ ? rect_->NormalizedPosition()[Axis()] : 0; }
void ScrollPage::Position(float position) {
  if (!rect_) return;
  if (Axis() == 0) rect_->HorizontalNormalizedPosition(position);
  else rect_->VerticalNormalizedPosition(position);
}

void ScrollPage::ResetToStart() {
  moving_ = false;
  curPageIndex_ = 0;
  Position(PositionOf(0));
}
void ScrollPage::ScrollToPage(int page) {
  if (!rect_) return;
  if (page < 0 || page >= pageCount_) return VlkGame::D::Error("[ScrollPage:::ScrollToPage] {0} has no page {1}", Name(), page);
  moving_ = true;
  curPageIndex_ = page;
  passed_ = 0;
  // A move that interrupts another goes on from where the content is now.
  from_ = Position();
  if (size_t(page) < toggles_.size() && toggles_[size_t(page)]) toggles_[size_t(page)]->IsOn(true);
  if (onPageChange) onPageChange(page);
}
void ScrollPage::Update() {
  if (dragging_ || !moving_) return;
  passed_ += host::Clock::DeltaTime();
  float part = MoveTime > 0 ? std::min(passed_ / MoveTime, 1.0f) : 1;
  Position(from_ + (PositionOf(curPageIndex_) - from_) * part);
  moving_ = part < 1;
}
void ScrollPage::OnEndDrag(host::PointerEventData&) {
  dragging_ = false;
  float position = Position();
  int nearest = 0;
  // On a tie the lower page stays.
  for (int page = 1; page < pageCount_; ++page)
    if (std::abs(PositionOf(page) - position) < std::abs(PositionOf(nearest) - position)) nearest = page;
  if (pageCount_ > 0) ScrollToPage(nearest);
}

void ScrollPage::Fields(host::FieldList& f) {
  f("scrollPageType", scrollPageType);
  f("pageToggle", pageToggle);
  f("moveTime", MoveTime);
  f("pageCount", pageCount_);
}

}  // namespace VkGUI
