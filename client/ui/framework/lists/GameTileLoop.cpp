/*
 * Shows a list of any length on a small set of items, which are moved from one end to the other as
 * the content scrolls. Sizing measures the view, makes the items and waits until the layout has
 * given them a size; only then does DataCount arrange them and allow scrolling by index. From then
 * on each scroll event works out the first line from the content's position, and Recycle gives
 * other data to the items that changed ends. Padding on the layout stands in for the lines without
 * items, so it is set anew after each change of the start line.
 */
#include "ui/framework/lists/GameTileLoop.h"

#include "engine/core/D.h"
#include "engine/core/facade/Common.h"
#include "host/canvas/InputField.h"
#include "host/canvas/Layout.h"
#include "host/canvas/LayoutElement.h"
#include "ui/framework/GameObjectUtil.h"

using host::RectTransform;
using host::Vec2;
using VlkGame::Facade::Common;

namespace VlkGame {
namespace {

// Rounds up, so a last line that is only partly filled counts: 7 items at 3 a line make 3 lines.
// `per` must not be 0, which Per() ensures.
int Lines(int items, int per) { return items / per + (items % per != 0); }

// What the layout will give an item, as far as that is known before it has any.
Vec2 SizeOfItems(const host::LayoutGroup& layout, const host::GameObject* item) {
  if (auto* grid = dynamic_cast<const host::GridLayoutGroup*>(&layout)) return grid->CellSize();
  auto* wish = item ? item->GetComponent<host::LayoutElement>() : nullptr;
  if (!wish) return item && item->transform()->rectTransform() ? item->transform()->rectTransform()->SizeDelta() : Vec2(0);
  // A size that is zero or negative counts as not set, and the other one is taken instead.
  auto first = [](float one, float other) { return one > 0 ? one : other; };
  if (dynamic_cast<const host::HorizontalLayoutGroup*>(&layout))
    return {first(wish->MinWidth(), wish->PreferredWidth()), first(wish->PreferredHeight(), wish->MinHeight())};
  return {first(wish->PreferredWidth(), wish->MinWidth()), first(wish->MinHeight(), wish->PreferredHeight())};
}
Vec2 SpacingOf(const host::LayoutGroup& layout) {
  if (auto* grid = dynamic_cast<const host::GridLayoutGroup*>(&layout)) return grid->Spacing();
  auto* row = dynamic_cast<const host::HorizontalOrVerticalLayoutGroup*>(&layout);
  if (!row) return Vec2(0);
  return dynamic_cast<const host::HorizontalLayoutGroup*>(&layout) ? Vec2(row->Spacing(), 0) : Vec2(0, row->Spacing());
}

}  // namespace

void GameTileLoop::OnInit() {
  GameTile::OnInit();
  if (!uiTile_) return D::Error("[GameTileLoop] {0} has no layout group", UIUtil::GameObjectUtil::GetFullNameForDebug(gameObject));
  // Only a first estimate, needed to work out how many items to make. MeasureItems replaces it
  // with the real size of the first item.
  gridSize_ = SizeOfItems(*uiTile_, TemplateGameObject()) + SpacingOf(*uiTile_);
}

int GameTileLoop::FindScrollRect() {
  // Scrolling by index is held back from here until DataCount has run again, as the step and the
  // number of items may both change.
  canMove_ = false;
  if (!uiTile_) return 0;
  if (!scrollRect_) {
    scrollRect_ = gameObject->GetComponentInParent<host::ScrollRect>();
    if (!scrollRect_ || !scrollRect_->Content()) {
      D::Error("[GameTileLoop] {0} lies in no scroll area", UIUtil::GameObjectUtil::GetFullNameForDebug(gameObject));
      scrollRect_ = nullptr;
      return 0;
    }
    // Reached only while no scroll area is held, so measuring the view again does not add the
    // listener twice.
    scrollRect_->OnValueChanged += {this, &GameTileLoop::ScorwRectMove};
  }
  return ForceRefreshScrollRect();
}

// With a view of 500, a step of 120 and one extra line, this gives ceil(4.17) + 1 = 6 lines; at 3
// items a line that is 18 items. A step below 1 counts as 1, which avoids a division by zero. The
// view's size is kept so that ViewResized can notice a later change.
int GameTileLoop::ForceRefreshScrollRect() {
  if (!scrollRect_) return 0;
  m_isVertical = scrollRect_->Vertical();
  viewSize_ = scrollRect_->rectTransform()->Size();
  ViewSpace = viewSize_[Axis()];
  if (m_isVertical) ViewSpace += float(ViewSpaceOffset);
  if (m_isVertical && ViewSpace == 0) ViewSpace = float(FixScrollHeight);
  (m_isVertical ? m_viewItemRowCount : m_viewItemColCount) =
      addRowOrCol + int(std::ceil(ViewSpace / std::max(gridSize_[Axis()], 1.0f)));
  (m_isVertical ? m_viewItemColCount : m_viewItemRowCount) = Across();
  return m_viewItemCount = m_viewItemColCount * m_viewItemRowCount;
}

// How many items the layout puts side by side.
int GameTileLoop::Across() const {
  auto* grid = dynamic_cast<const host::GridLayoutGroup*>(uiTile_.get());
  if (!grid) return 1;
  auto fixed = m_isVertical ? host::GridConstraint::FixedColumnCount : host::GridConstraint::FixedRowCount;
  if (grid->Constraint() == fixed) return grid->ConstraintCount();
  int axis = 1 - Axis();
  float step = gridSize_[axis];
  float room = grid->rectTransform()->Size()[axis] - float(axis == 0 ? grid->Padding().Horizontal() : grid->Padding().Vertical());
  // The last item in a line needs no spacing after it, so one spacing is added to the room: 320
  // wide with cells of 100 and spacing 10 gives 330 / 110 = 3, where 320 / 110 would give 2. The
  // small addition keeps rounding from losing an item that fits exactly.
  return step > 0 ? std::max(int((room + grid->Spacing()[axis] + 0.001f) / step), 1) : 1;
}

void GameTileLoop::Resize(const ItemClass& item, int count) {
  item_ = item;
  int before = ChildCount();
  for (int i = before; i < count; ++i)
    if (!NewItem(item)) break;
  RemoveFirst(before - count);
  if (ChildCount() == before) return;
  RefreshLayout();
  LayOutContent();  // until what holds the list has grown, they are squeezed into the room of fewer
}

void GameTileLoop::EnsureItems(const ItemClass& item, int count) {
  // FindScrollRect returns 0 without a layout or scroll area, and then no items are made.
  // Otherwise there are never more items than data or than the view takes.
  Resize(item, std::min(std::max(count, 0), FindScrollRect()));
  CheckRunTween(false);
  SetEnsureSizeLoop(count);
}
bool GameTileLoop::ViewResized() const { return scrollRect_ && scrollRect_->rectTransform()->Size() != viewSize_; }
// There are more or fewer data, or there is room for more or fewer items, as in a turned phone.
void GameTileLoop::FillView() {
  // This also stores the new view size, so the scroll event that NextFrameRun may raise further
  // down does not lead back here.
  const int view = FindScrollRect();
  if (item_.create) Resize(item_, std::min(dataCount, view));  // others are made by their screen
  ShowItems();
  NextFrameRun();
}
void GameTileLoop::SetEnsureSizeLoop(int count) {
  dataCount = count;
  ShowItems();
  NextFrameRun();
}

// Needs at least one item, which the caller checks. A length of 0 along the scrolling axis means
// that the layout has not run yet.
bool GameTileLoop::MeasureItems() {
  Vec2 size = GetChildByIndex(0)->Size();
  if (size[Axis()] == 0) return false;
  gridSize_ = size + SpacingOf(*uiTile_);
  return true;
}
void GameTileLoop::NextFrameRun() {
  if (!gameObject) return D::Error("[GameTileLoop] {0} UI is Destroy, nextFrame error", LogicHandlerName());
  if (!uiTile_) return;
  // Tries again each frame until the first item has a size. Without items there is nothing to
  // measure, and DataCount runs at once.
  if (ChildCount() > 0 && !MeasureItems()) return MeasureSoon();
  DataCount(dataCount);
}
void GameTileLoop::MeasureSoon() { Common::External::NextFrameOnce({this, &GameTileLoop::NextFrameRun}); }

int GameTileLoop::TotalItemRowOrCol() const { return Lines(dataCount, Per()); }
// From this line on the items reach the end of the data: 10 lines with items for 6 give 4. A list
// shorter than that stays at 0.
int GameTileLoop::BottomStart() const { return std::max(TotalItemRowOrCol() - ViewLines(), 0); }

void GameTileLoop::DataCount(int count) {
  dataCount = std::max(count, 0);
  if (!scrollRect_) return;
  canMove_ = ChildCount() > 0;
  // Makes Recycle show every item again, even if the start line has not changed.
  lastStart_ = -1;
  // Must come after canMove_ is set, or ScrollTo would only store the index again. With no items
  // that is what happens, and the index waits for the next data.
  if (scrollIndex >= 0) ScrollTo(scrollIndex);
  Arrange();
  LayOutContent();
  ForceUpdate();
}
// Before the scroll area looks whether its content is still in view.
void GameTileLoop::LayOutContent() {
  if (scrollRect_) host::Layout::RebuildNow(scrollRect_->Content());
}

int GameTileLoop::StartLine() const {
  bool forward = m_isVertical == IsUpToDownOrLeftToRight;  // the content moves up, or right
  float moved = (scrollRect_->Content()->AnchoredPosition() - scrollRect_->ContentStart())[Axis()] * (forward ? 1.0f : -1.0f);
  float line = gridSize_[Axis()], before = std::max(m_itemStartPosOffset[Axis()], PaddingBefore());
  if (moved < 0 || line == 0) return 0;
  // With a step of 120 and 10 before the first line, a content moved by 370 starts at line
  // floor(360 / 120) = 3. The upper bound keeps the items on the last lines when the content is
  // pulled beyond its end.
  return std::clamp(int(std::floor((moved - before) / line)), 0, BottomStart());
}
float GameTileLoop::PaddingBefore() const {
  const host::RectOffset padding = OldPadding();
  if (IsUpToDownOrLeftToRight) return float(m_isVertical ? padding.top : padding.left);
  return float(m_isVertical ? padding.bottom : padding.right);
}

void GameTileLoop::ScorwRectMove(Vec2 value) {
  if (dataCount < 1 || !scrollRect_) return;
  // Comes before the check of canMove_, so that a changed view is measured again even while the
  // items are not ready.
  if (ViewResized()) return FillView();
  if (!canMove_ || ChildCount() == 0) return;
  currentPos = scrollRect_->Content()->AnchoredPosition();
  Arrange();
  onScrollRectMove_(value);
}

void GameTileLoop::Arrange() {
  m_startRowOrCol = StartLine();
  if (m_isVertical) VerticalRectMove(ChildCount());
  else HorticalRectMove(ChildCount());
}

// All items take their new places before the first callback, which may change the list.
void GameTileLoop::Recycle(int count) {
  // Scrolling within a line ends here, without a callback or a new layout.
  if (m_startRowOrCol == lastStart_) return;
  count = std::clamp(count, 0, ChildCount());
  int moved = (m_startRowOrCol - lastStart_) * Per();
  auto items = childList_.begin();
  // Items are reused only if some of them stay in view. A first arrangement, a move by as many
  // items as there are, or a missing item fills all places anew. With a count of 0 this also
  // holds, so the branches below always have a first and a last item.
  bool jump = lastStart_ < 0 || std::abs(moved) >= count || std::find(items, items + count, nullptr) != items + count;
  const bool refresh = std::exchange(lastStart_, m_startRowOrCol) < 0;
  // While this is set, a callback that scrolls only moves the content and does not arrange the
  // items in the midst of this run. The former value is put back for nested calls.
  const bool outer = std::exchange(arranging_, true);
  auto show = [&](int place) {
    if (RectTransform* item = refresh ? nullptr : GetChildByIndex(place)) host::InputField::EndWritingIn(item->gameObject());
    ShowItem(place);
  };
  if (jump) {
    for (int i = 0; i < count; ++i) show(i);
  } else if (moved > 0) {
    // The nodes must follow the order of the list, as the layout places them by it. Of A to F
    // moved by 2, first A and then B go to the last item's index, which leaves C D E F A B.
    int back = items[count - 1]->SiblingIndex();
    std::rotate(items, items + moved, items + count);
    for (int i = count - moved; i < count; ++i) items[i]->SiblingIndex(back);
    for (int i = count - moved; i < count; ++i) show(i);
  } else {
    // The other way round: of A to F moved back by 2, F goes to the front and then E, so that E F
    // A B C D remains. Going upwards through the places would swap the two.
    int front = items[0]->SiblingIndex();
    std::rotate(items, items + count + moved, items + count);
    for (int i = -moved - 1; i >= 0; --i) items[i]->SiblingIndex(front);
    for (int i = -moved - 1; i >= 0; --i) show(i);
  }
  arranging_ = outer;
  ExpandPadding();
}

void GameTileLoop::ShowItem(int place) {
  if (RectTransform* item = GetChildByIndex(place)) HandleItem(item, m_startRowOrCol * Per() + place);
}

void GameTileLoop::HandleItem(RectTransform* item, int dataIndex) {
  bool shown = dataIndex >= 0 && dataIndex < dataCount;
  if (shown && onUpdateItem) {
    try {
      onUpdateItem(item->gameObject(), dataIndex);
    } catch (...) {  // the other items are shown all the same
      D::Error("[GameTileLoop] {0}, item {1}: {2}", UIUtil::GameObjectUtil::GetFullNameForDebug(gameObject), dataIndex,
               host::ExceptionText());
    }
  }
  // The callback may have destroyed the node.
  if (item->Alive()) item->gameObject()->SetActive(shown);
}

void GameTileLoop::ExpandPadding() {
  if (!uiTile_) return;
  float line = gridSize_[Axis()];
  int before = int(std::ceil(line * float(m_startRowOrCol))),
      after = int(std::ceil(std::max(line * float(BottomStart()) - float(before), 0.0f)));
  if (IsUpToDownOrLeftToRight == isDirectionOpposite) std::swap(before, after);
  host::RectOffset room;
  (m_isVertical ? room.top : room.left) = before;
  (m_isVertical ? room.bottom : room.right) = after;
  uiTile_->Room(room);
}

void GameTileLoop::SetPosToEnd() {
  if (!uiTile_) return;
  const int padding = m_isVertical ? uiTile_->Padding().Vertical() : uiTile_->Padding().Horizontal();
  // The step counts a spacing after the last line too, which is taken off here. Ten lines of 100
  // with spacing 10, padding 20 and a view of 500 move by 1100 - 490 = 610, the content's 1110
  // less the view.
  SetPos(TotalItemRowOrCol(), ViewSpace + SpacingOf(*uiTile_)[Axis()] - float(padding));
}
void GameTileLoop::SetPos(int line, float before) {
  if (!scrollRect_) return;
  float way = std::max(gridSize_[Axis()] * float(line) - before, 0.0f);
  Vec2 position = scrollRect_->ContentStart();
  position[Axis()] += m_isVertical == IsUpToDownOrLeftToRight ? way : -way;
  // Otherwise movement left from a drag could carry the content away from the new position.
  scrollRect_->StopMovement();
  scrollRect_->Content()->AnchoredPosition(position);
}
// The scroll area may end this frame where it began it, and say nothing.
void GameTileLoop::ArrangeNow() {
  if (scrollRect_ && !arranging_) Arrange();
}
void GameTileLoop::ScrollTo(int index) {
  if (!canMove_) return SetScrollIndex(index);
  scrollIndex = -1;
  const int total = TotalItemRowOrCol(), shown = ShownLines(), line = std::min(index / Per() + 1, total);
  if (line < shown) SetPos(0);
  else if (line > total - shown) SetPosToEnd();
  else SetPos(line - shown / 2);
  ArrangeNow();
}
void GameTileLoop::ScrollToIndex(int index) {
  if (!canMove_) return SetScrollIndex(index);
  scrollIndex = -1;
  ScrollToLine(Lines(index, Per()));
  ArrangeNow();
}
void GameTileLoop::ScrollToLine(int line) {
  const int total = TotalItemRowOrCol(), shown = ShownLines();
  line = std::min(line, total);
  if (line >= shown && line > total - shown) SetPosToEnd();
  else SetPos(line);
}

int GameTileLoop::GetViewIndexByDataIndex(int dataIndex) {
  int at = dataIndex - std::max(lastStart_, 0) * Per();
  return at >= 0 && at < ChildCount() && dataIndex < dataCount ? at : -1;
}

void GameTileLoop::AddData(const ItemClass& item) {
  ++dataCount;
  if (ChildCount() < FindScrollRect()) item_ = item;
  FillView();
}
void GameTileLoop::RemoveOneData() {
  if (dataCount < 1) return;
  // An item goes only when there are fewer data than items; otherwise the items are just filled
  // again.
  if (--dataCount < ChildCount()) RemoveChildByIndex(ChildCount() - 1);
  FillView();
}

void GameTileLoop::Clear() {
  GameTile::Clear();
  // With no data the padding kept for lines out of view goes back to 0.
  DataCount(0);
}
void GameTileLoop::OnHide() {
  // A measurement still waiting would otherwise run on the hidden list.
  Common::External::Withdraw({this, &GameTileLoop::NextFrameRun});
  dataCount = 0;
  scrollIndex = 0;  // the next data is shown from the start, unless it is told to scroll before that comes
  canMove_ = false;
  GameTile::OnHide();
}
void GameTileLoop::Dispose() {
  Common::External::Withdraw({this, &GameTileLoop::NextFrameRun});  // filled while its screen was closed
  GameTile::Dispose();
}

}  // namespace VlkGame
