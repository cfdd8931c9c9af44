#include "ui/framework/lists/GameTileLoopPer.h"

#include "engine/core/facade/Common.h"
#include "host/base/Clock.h"

using VlkGame::Facade::Common;

namespace VlkGame {
void GameTileLoopPer::EnsureItems(const ItemClass& item, int count) {
  CancleNextFramePreAdd();
  item_ = item;
  ended_ = false;
  int view = FindScrollRect();
  if (!scrollRect_) return;
  scrollRect_->Enabled(false);
  dataCount = std::max(count, 0);
  int wanted = std::min(dataCount, view);
  Resize(item, std::clamp(ChildCount(), std::min(wanted, 2), wanted));  // two tell how large they are
  if (ChildCount() > 0) MeasureItems();
  CountLines();
  if (int index = std::exchange(scrollIndex, -1); index >= 0) ScrollToLine(std::min(index / Per(), total_));
  lastStart_ = m_startRowOrCol = StartLine();
  ExpandPadding();
  for (int i = 0; i < ChildCount(); ++i) HandleItem(GetChildByIndex(i), m_startRowOrCol * Per() + i);
  curFrame = addGap;  // the first step is now
  if (IsPerAddFinish()) End();
  else Step();
}

void GameTileLoopPer::Step() {
  if (curFrame < addGap) {
    ++curFrame;
    return Common::External::NextFrameOnce({this, &GameTileLoopPer::Step});
  }
  curFrame = 0;
  for (int added = 0; !IsPerAddFinish();) {
    if (perAddNum > 0 && added++ == perAddNum) return Common::External::NextFrameOnce({this, &GameTileLoopPer::Step});
    int place = ChildCount();
    if (!NewItem(item_)) break;  // without a template there is nothing more to come
    HandleItem(GetChildByIndex(place), m_startRowOrCol * Per() + place);
  }
  End();
}

void GameTileLoopPer::End() {
  ShowItems();
  for (int i = 0; i < ChildCount(); ++i) GetChildByIndex(i)->gameObject()->SetActive(m_startRowOrCol * Per() + i < dataCount);
  LayOutContent();
  scrollRect_->Enabled(true);
  ended_ = true;
  OnEnsureSizeEnd();
}

void GameTileLoopPer::CancleNextFramePreAdd() { Common::External::NextFrameExecute -= {this, &GameTileLoopPer::Step}; }
void GameTileLoopPer::Cancel() {
  CancleNextFramePreAdd();
  if (scrollRect_) scrollRect_->Enabled(true);
  ended_ = false;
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
  smoothTarget_ = targetPosition, smoothDuration_ = duration, smoothStart_ = startTime;
  SmoothStep();
}
void GameTileLoopPer::SmoothStep() {
  if (!scrollRect_) return;
  float passed = host::Clock::Time() - smoothStart_;
  if (passed >= smoothDuration_) return scrollRect_->NormalizedPosition(smoothTarget_);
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
  for (int i = 0; onUpdateItem && i < currentCount_; ++i) onUpdateItem(GetChildByIndex(i)->gameObject(), i);
  Visible(true);
  if (!isCanUpdate_) OnAddEnd();
}
void GameTilePerUpdate::Step() {
  if (!isCanUpdate_) return;
  if (currentCount_ >= totalCount_) {
    isCanUpdate_ = false;
    return OnAddEnd();
  }
  ++currentCount_;
  if (onAddItem) onAddItem(currentCount_);
  Common::External::NextFrameOnce({this, &GameTilePerUpdate::Step});
}
void GameTilePerUpdate::PauseUpdate() {
  Common::External::NextFrameExecute -= {this, &GameTilePerUpdate::Step};
  isCanUpdate_ = false;
}
void GameTilePerUpdate::OnHide() {
  GameTile::OnHide();
  PauseUpdate();
}

}  // namespace VlkGame
