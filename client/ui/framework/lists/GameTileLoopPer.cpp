/*
 * Spreads the filling of a list over frames. GameTileLoopPer::EnsureItems locks scrolling, makes
 * enough items to measure by and starts Step, which books itself for the next frame until the view
 * is full or the data run out; End then shows the items, unlocks scrolling and tells the owner.
 * The fill_ state ties this together: adding, removing and scrolling by index reach the base class
 * only once it is Ended, and Cancel takes it back to None. GameTilePerUpdate makes at most one
 * item itself and then calls the owner once a frame with the next count.
 */
#include "ui/framework/lists/GameTileLoopPer.h"

#include "engine/core/facade/Common.h"
#include "host/base/Clock.h"

using VlkGame::Facade::Common;

namespace VlkGame {

void GameTileLoopPer::OnInit() {
  GameTileLoop::OnInit();
  FindScrollRect();  // it may be scrolled before there are data
}

void GameTileLoopPer::EnsureItems(const ItemClass& item, int count) {
  CancleNextFramePreAdd();
  const int view = FindScrollRect();
  if (!scrollRect_) return;
  scrollRect_->Enabled(false);
  fill_ = Fill::Running;
  dataCount = std::max(count, 0);
  // The items from before go on, and two tell how large all are; the steps add the others.
  const int wanted = std::min(dataCount, view);
  // With 50 data, a view of 12 and no items yet, wanted is 12 and 2 are made here, so the steps
  // add 10. With 20 items from before, 12 stay.
  Resize(item, std::clamp(ChildCount(), std::min(wanted, 2), wanted));
  InitScorllRectMove();
  for (int i = 0; i < ChildCount(); ++i) ShowItem(i);
  curFrame = addGap;  // the first step is now
  Step();
}

void GameTileLoopPer::InitScorllRectMove() {
  if (!scrollRect_) return;
  canMove_ = ChildCount() > 0;
  if (canMove_) {
    MeasureItems();
    if (scrollIndex >= 0) ScrollToLine(scrollIndex / Per());
    scrollIndex = -1;
  }
  lastStart_ = m_startRowOrCol = StartLine();
  ExpandPadding();
}
void GameTileLoopPer::SetEnsureSizeLoop(int count) {
  dataCount = count;
  if (Ready()) MeasureSoon();
}

void GameTileLoopPer::Step() {
  if (!gameObject) return;
  // With addGap 1, a step that added items in frame 0 only counts in frame 1 and adds again in
  // frame 2.
  if (curFrame < addGap) {
    ++curFrame;
    return StepLater();
  }
  curFrame = 0;
  for (int added = 0; !IsPerAddFinish();) {
    if (perAddNum > 0 && added++ == perAddNum) return StepLater();
    int place = ChildCount();
    auto control = NewItem(item_);
    if (!control) break;  // without a template there is nothing more to come
    if (control->gameObject) OnAddItem(control->gameObject, m_startRowOrCol * Per() + place);
  }
  End();
}
void GameTileLoopPer::StepLater() {
  perAddChildAction = {this, &GameTileLoopPer::Step};
  Common::External::NextFrameOnce(perAddChildAction);
}

void GameTileLoopPer::End() {
  if (fill_ != Fill::Running) return;
  fill_ = Fill::Showing;
  ShowItems();
  if (fill_ != Fill::Showing || !scrollRect_) return;  // an item has hidden the list or filled it anew, or its screen is gone
  for (int i = 0; GetChildByIndex(i); ++i) GetChildByIndex(i)->gameObject()->SetActive(m_startRowOrCol * Per() + i < dataCount);
  LayOutContent();
  scrollRect_->Enabled(true);
  fill_ = Fill::Ended;
  OnEnsureSizeEnd();
}

void GameTileLoopPer::CancleNextFramePreAdd() { Common::External::Withdraw(std::exchange(perAddChildAction, nullptr)); }
void GameTileLoopPer::Cancel() {
  CancleNextFramePreAdd();
  Common::External::Withdraw({this, &GameTileLoopPer::SmoothStep});
  if (scrollRect_) scrollRect_->Enabled(true);
  fill_ = Fill::None;
}

void GameTileLoopPer::AddData(const ItemClass& item) {
  if (Ready()) GameTileLoop::AddData(item);
}
void GameTileLoopPer::RemoveOneData() {
  if (Ready()) GameTileLoop::RemoveOneData();
}
void GameTileLoopPer::ScrollToIndex(int index) {
  if (Ready() && dataCount > 0) GameTileLoop::ScrollToIndex(index);
  else SetScrollIndex(index);
}

void GameTileLoopPer::SmoothScrollToPosition(const host::Vec2& targetPosition, float duration, float startTime) {
  smoothTarget_ = targetPosition;
  smoothDuration_ = duration;
  // The same moment, as fine as the clock has it.
  const double now = host::Clock::Time();
  smoothStart_ = now - double(float(now) - startTime);
  SmoothStep();
}
void GameTileLoopPer::SmoothStep() {
  if (!scrollRect_ || scrollRect_->IsDragging()) return;  // a finger stops it
  auto passed = float(host::Clock::Time() - smoothStart_);
  if (passed >= smoothDuration_) return scrollRect_->NormalizedPosition(smoothTarget_);
  // Mixes from where the area is now, not from where it began, so it runs ahead of a straight
  // line: from 0 to 1 in 1 s, steps at 0.25 s and 0.5 s give 0.25 and then 0.625.
  scrollRect_->NormalizedPosition(
      glm::mix(scrollRect_->NormalizedPosition(), smoothTarget_, std::clamp(passed / smoothDuration_, 0.0f, 1.0f)));
  Common::External::NextFrameOnce({this, &GameTileLoopPer::SmoothStep});
}

void GameTileLoopPer::OnShow(const std::any& param) {
  GameTileLoop::OnShow(param);
  Cancel();
}
void GameTileLoopPer::OnHide() {
  GameTileLoop::OnHide();
  addGap = 1;
  Cancel();
}

void GameTilePerUpdate::EnsureItems(const ItemClass& item, int count) {
  PauseUpdate();
  int before = ChildCount();
  if (count != before) Visible(false);
  if (before < count) {
    AddItem(item);
    // Going from 2 items to 5 makes the third here; Step then announces 4 and 5 in the next two
    // frames and raises OnAddEnd in the one after.
    if (before + 1 < count) {
      totalCount_ = count;
      isCanUpdate_ = true;
      Common::External::NextFrameOnce({this, &GameTilePerUpdate::Step});
    }
  }
  RemoveFirst(before - count);
  EnsureSizeEnd();
}
void GameTilePerUpdate::EnsureSizeEnd() {
  currentCount_ = ChildCount();
  for (int i = 0; onUpdateItem && i < currentCount_ && GetChildByIndex(i); ++i) onUpdateItem(GetChildByIndex(i)->gameObject(), i);
  Visible(true);
  if (!isCanUpdate_) OnAddEnd();
}
void GameTilePerUpdate::Step() {
  // onAddItem may call PauseUpdate, and the next step is still booked below; the flag then ends it
  // here.
  if (!isCanUpdate_ || !gameObject) return;
  if (currentCount_ >= totalCount_) {
    isCanUpdate_ = false;
    return OnAddEnd();
  }
  ++currentCount_;
  if (onAddItem) onAddItem(currentCount_);
  Common::External::NextFrameOnce({this, &GameTilePerUpdate::Step});
}
void GameTilePerUpdate::PauseUpdate() {
  Common::External::Withdraw({this, &GameTilePerUpdate::Step});
  isCanUpdate_ = false;
}
void GameTilePerUpdate::OnHide() {
  GameTile::OnHide();
  PauseUpdate();
}

}  // namespace VlkGame
