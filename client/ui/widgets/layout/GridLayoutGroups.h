#pragma once
#include "host/canvas/LayoutGroup.h"
#include "host/canvas/RectTransform.h"

// Cells that snake along one column, back along the next one to its left, and so on.
class CustomGridLayoutGroup : public host::LayoutGroup {
  DESCRIBE(CustomGridLayoutGroup, host::LayoutGroup)

 public:
  enum class Corner { UpperToDown, DownToUpper };  // the latter begins with the last child, at the lower edge

  Corner startCorner() const { return startCorner_; }
  void startCorner(Corner corner) { Set(startCorner_, corner); }
  const host::Vec2& cellSize() const { return cellSize_; }
  void cellSize(const host::Vec2& size) { Set(cellSize_, size); }
  const host::Vec2& spacing() const { return spacing_; }
  void spacing(const host::Vec2& spacing) { Set(spacing_, spacing); }
  int row() const { return row_; }  // cells in a column
  void row(int cells) { Set(row_, std::max(cells, 1)); }

  void SetLayoutHorizontal() override { PlaceCells(); }
  void SetLayoutVertical() override { PlaceCells(); }
  void Fields(host::FieldList& f) override;

 private:
  void PlaceCells();

  Corner startCorner_ = Corner::UpperToDown;
  host::Vec2 cellSize_{100}, spacing_{0};
  int row_ = 1;
};

// A grid with a gap for a tip: the cells from TipsIndex on lie lower. The height that it asks for leaves the gap out.
class BagTipsGridLayoutGroup : public host::GridLayoutGroup {
  DESCRIBE(BagTipsGridLayoutGroup, host::GridLayoutGroup)

 public:
  Ref<host::RectTransform> TipsTransform;  // its owner places it

  int TipsIndex() const { return tipsIndex_; }
  void TipsIndex(int index) { Set(tipsIndex_, index); }
  float CustomHeight() const { return customHeight_; }
  void CustomHeight(float height) { Set(customHeight_, height); }

  void SetLayoutVertical() override;
  void Fields(host::FieldList& f) override;

 private:
  int tipsIndex_ = 0;
  float customHeight_ = 0;
};
