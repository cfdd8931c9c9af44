#pragma once
#include "ui/framework/lists/GameUIContainer.h"

namespace VlkGame {

// Makes its items a few at a time, so that a long list holds up no frame.
class GameUIContainerPer : public GameUIContainer {
 public:
  int totalCount = 0;  // wanted
  int perAddNum = 1;   // items a step; all at once for 0
  int addGap = 1;      // frames between two steps
  int curFrame = 0;    // of them gone by
  OnUpdateItem onAddItem;
  Action<> OnEnsureSizeEnd;
  Func<void> perAddChildAction;  // the step that waits for the next frame
  bool DisableEnsureSizeOver = false;

  bool IsPerAddFinish() { return ChildCount() >= totalCount; }
  void CancleNextFramePreAdd();
  void EnsureSizeOver(bool refreshLayout) override;
  void OnShow(const std::any& param) override;
  void OnHide() override;

 protected:
  void EnsureItems(const ItemClass& item, int count) override;

 private:
  void Step();
  void StepLater();
  ItemClass item_{};
};

}  // namespace VlkGame
