#include "ui/framework/lists/GameUIContainerPer.h"

#include "engine/core/facade/Common.h"

using VlkGame::Facade::Common;

namespace VlkGame {

void GameUIContainerPer::EnsureItems(const ItemClass& item, int count) {
  item_ = item;
  totalCount = count;
  curFrame = addGap;  // the first step is now
  CancleNextFramePreAdd();
  Step();
}

void GameUIContainerPer::StepLater() {
  perAddChildAction = {this, &GameUIContainerPer::Step};
  Common::External::NextFrameOnce(perAddChildAction);
}
void GameUIContainerPer::CancleNextFramePreAdd() { Common::External::Withdraw(std::exchange(perAddChildAction, nullptr)); }

void GameUIContainerPer::Step() {
  if (!Visible()) return;
  if (curFrame < addGap) {
    ++curFrame;
    return StepLater();
  }
  curFrame = 0;
  int count = ChildCount();
  if (count >= totalCount) {
    RemoveFirst(count - totalCount);
    for (int i = 0; perAddNum > 0 && onAddItem && GetChildByIndex(i); ++i) onAddItem(GetChildByIndex(i)->gameObject(), i);
    count = ChildCount();  // who heard of it may have asked for more
  }
  for (int added = 0; count < totalCount; ++count) {
    if (perAddNum > 0 && added++ == perAddNum) {
      RefreshLayout();
      return StepLater();
    }
    auto control = AddItem(item_);
    if (!control) break;  // without a template there is nothing more to come
    if (onAddItem && control->gameObject) onAddItem(control->gameObject, count);  // who heard of it may have taken it out
    count = std::max(count, ChildCount() - 1);                                    // it may have asked for more
  }
  if (Visible()) EnsureSizeOver(true);  // what an item showed may have hidden the list
}

void GameUIContainerPer::EnsureSizeOver(bool refreshLayout) {
  if (!DisableEnsureSizeOver) GameUIContainer::EnsureSizeOver(refreshLayout);
  OnEnsureSizeEnd();
}

void GameUIContainerPer::OnShow(const std::any& param) {
  GameUIContainer::OnShow(param);
  CancleNextFramePreAdd();
}
void GameUIContainerPer::OnHide() {
  GameUIContainer::OnHide();
  addGap = 1;
  CancleNextFramePreAdd();
}

}  // namespace VlkGame
