#pragma once
#include "host/canvas/ScrollRect.h"
#include "ui/framework/lists/GameTile.h"

namespace VlkGame {

// A list of any length in a scroll area. There are only as many items as the view shows, and a line more; those that
// leave it at one end come back at the other, for other data:
//
//   list->onUpdateItem = {this, &ServersUI::ShowServer};  // (node, data index)
//   list->EnsureSize<ServerItem>(int(servers.size()));
//
// The layout keeps room for all other lines, so that the content is as long as the whole list. A line is a row of a list
// that scrolls up and down, or a column of one that scrolls sideways.
class GameTileLoop : public GameTile {
 public:
  OnUpdateItem onUpdateItem;

  // Of the template, set before the first sizing.
  int addRowOrCol = 1;  // lines beyond those in view
  bool IsUpToDownOrLeftToRight = true;
  bool isDirectionOpposite = false;  // swaps the sides on which the layout keeps room
  int FixScrollHeight = 0;           // of the view, while that has no height
  int ViewSpaceOffset = 0;           // added to its height
  host::Vec2 m_itemStartPosOffset{0};

  int dataCount = 0;
  int scrollIndex = -1;     // to scroll to as soon as the items are measured
  int m_startRowOrCol = 0;  // the first line that has items
  int m_viewItemCount = 0, m_viewItemRowCount = 1, m_viewItemColCount = 1;
  bool m_isVertical = false;
  host::Vec2 currentPos{0};
  float ViewSpace = 0;                                                           // how long the view is
  const std::vector<Ref<host::RectTransform>>& lastChildOrderList = childList_;  // in the order of their data

  // More or less data, shown anew.
  void DataCount(int count);
  template <class T>
  void AddOneData() {
    AddData(Of<T>());
  }
  virtual void RemoveOneData();
  void ForceUpdate() { ScorwRectMove({0, 0}); }

  // Near the middle of the view, or at its start.
  virtual void ScrollTo(int index);
  virtual void ScrollToIndex(int index);
  virtual void SetScrollIndex(int index) { scrollIndex = index; }

  // Which item shows the data; -1 for none.
  int GetViewIndexByDataIndex(int dataIndex);
  int ViewItemRowCount() const { return m_viewItemRowCount; }
  int ViewItemColCount() const { return m_viewItemColCount; }
  int TotalItemRowOrCol() const;  // of all data
  host::RectOffset OldPadding() const { return uiTile_ ? uiTile_->Padding() : host::RectOffset(); }
  void SetGridSize(const host::Vec2& size) { gridSize_ = size; }

  // After each arrangement, with the value of the scroll area.
  void AddOnScrollRectMove(const Func<void, host::Vec2>& onCall) { onScrollRectMove_ += onCall; }
  void RemoveOnScrollRectMove(const Func<void, host::Vec2>& onCall) { onScrollRectMove_ -= onCall; }
  virtual void ScorwRectMove(host::Vec2 value);
  // Gives the first `count` items the data from the start line on.
  virtual void VerticalRectMove(int count) { Recycle(count); }
  virtual void HorticalRectMove(int count) { Recycle(count); }
  int ForceRefreshScrollRect();  // measures the view: how many items it takes
  void NextFrameRun();           // measures the items, once they are laid out
  virtual void SetEnsureSizeLoop(int count);
  // Shows data on an item; the layout has a place for it.
  virtual void HandleItem(host::RectTransform* item, int dataIndex);

  template <class T>
  Ptr<T> AddChild_T() {
    return std::static_pointer_cast<T>(NewItem(Of<T>()));
  }
  void Clear() override;
  void OnInit() override;
  void OnHide() override;
  using GameTile::Dispose;
  void Dispose() override;

 protected:
  void EnsureItems(const ItemClass& item, int count) override;
  virtual void AddData(const ItemClass& item);  // what AddOneData does

  int Axis() const { return m_isVertical ? 1 : 0; }
  int Per() const { return std::max(m_isVertical ? m_viewItemColCount : m_viewItemRowCount, 1); }  // items a line
  int ViewLines() const { return m_isVertical ? m_viewItemRowCount : m_viewItemColCount; }
  int ShownLines() const { return ViewLines() - addRowOrCol; }
  int FindScrollRect();  // how many items the view takes
  bool MeasureItems();   // false before they are laid out
  void MeasureSoon();
  void LayOutContent();
  int StartLine() const;
  float PaddingBefore() const;  // the first line
  void ExpandPadding();
  void SetPos(int line, float before = 0);
  void SetPosToEnd();
  void ScrollToLine(int line);
  void Resize(const ItemClass& item, int count);
  void ShowItem(int place);  // its data, unless a callback has taken the item away

  ItemClass item_{};  // of the items there are

  Ref<host::ScrollRect> scrollRect_;
  bool canMove_ = false;  // the items are measured
  int lastStart_ = -1;    // which line the items were last arranged for; -1: all are shown anew

 private:
  void Arrange();
  void ArrangeNow();
  void Recycle(int count);
  int Across() const;
  int BottomStart() const;   // the last line that the first item may show
  bool ViewResized() const;  // since it was measured
  void FillView();

  bool arranging_ = false;  // its callbacks run
  host::Vec2 viewSize_{0};  // when it was measured
  host::Vec2 gridSize_{0};  // from one item to the next
  Action<host::Vec2> onScrollRectMove_;
};

}  // namespace VlkGame
