#pragma once
#include "ui/framework/lists/GameTileLoop.h"

namespace VlkGame {

// A list that makes its items a few at a time, so that opening it holds up no frame. It can't be scrolled meanwhile.
class GameTileLoopPer : public GameTileLoop {
 public:
  int perAddNum = 1;  // items a step; all at once for 0
  int addGap = 1;     // frames between two steps
  int curFrame = 0;   // of them gone by
  Action<> OnEnsureSizeEnd;
  Func<void> perAddChildAction;                  // the step that waits for the next frame
  Ref<host::ScrollRect>& scrRect = scrollRect_;  // stands still while it fills

  bool IsPerAddFinish() { return ChildCount() >= std::min(dataCount, m_viewItemCount); }
  void CancleNextFramePreAdd();
  void OnAddItem(GameObject* child, int dataIndex) { HandleItem(child->transform()->rectTransform(), dataIndex); }
  void InitScorllRectMove();  // measures the items there are, and takes the list to its start line
  void SetEnsureSizeLoop(int count) override;
  void RemoveOneData() override;
  void ScrollTo(int index) override { ScrollToIndex(index); }
  void ScrollToIndex(int index) override;
  // Towards a value of the scroll area, over seconds of game time. A finger stops that.
  void SmoothScrollToPosition(const host::Vec2& targetPosition, float duration, float startTime);
  void OnInit() override;
  void OnShow(const std::any& param) override;
  void OnHide() override;

 protected:
  void EnsureItems(const ItemClass& item, int count) override;
  void AddData(const ItemClass& item) override;

 private:
  enum class Fill { None, Running, Showing, Ended };
  bool Ready() { return fill_ == Fill::Ended && IsPerAddFinish(); }
  void Step();
  void StepLater();
  void End();
  void Cancel();
  void SmoothStep();

  Fill fill_ = Fill::None;
  host::Vec2 smoothTarget_{0};
  float smoothDuration_ = 0;
  double smoothStart_ = 0;
};

// A list without recycling: the owner adds one item a frame.
class GameTilePerUpdate : public GameTile {
 public:
  OnUpdateItem onUpdateItem;
  Func<void, int> onAddItem;  // with how many there are then
  Action<> OnAddEnd;

  void EnsureSizeEnd();
  void PauseUpdate();
  void SetTotalCount(int count) { totalCount_ = count; }
  void SetCanUpdate(bool flag) { isCanUpdate_ = flag; }
  void OnHide() override;

 protected:
  void EnsureItems(const ItemClass& item, int count) override;

 private:
  void Step();
  int currentCount_ = 0, totalCount_ = 0;
  bool isCanUpdate_ = false;
};

}  // namespace VlkGame
