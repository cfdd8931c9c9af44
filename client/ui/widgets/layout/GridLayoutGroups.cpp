/*
 * Works out cell positions for two grids: one fills its columns in turn down and up, the other
 * lets the base grid place the cells and then lowers those from an index on.
 */
#include "ui/widgets/layout/GridLayoutGroups.h"

using host::Vec2;

REGISTER(CustomGridLayoutGroup);
REGISTER(BagTipsGridLayoutGroup);

void CustomGridLayoutGroup::PlaceCells() {
  bool fromBelow = startCorner_ == Corner::DownToUpper;
  Vec2 step = cellSize_ + spacing_;
  for (int i = 0, count = int(children_.size()); i < count && row_ > 0; ++i) {
    // Odd columns run backward: with row_ 3, child 3 gets column 1, row 2, right beside child 2,
    // and child 5 ends at row 0.
    int column = i / row_, row = column % 2 ? row_ - 1 - i % row_ : i % row_;
    float y = step.y * float(row);
    host::RectTransform* child = children_[size_t(fromBelow ? count - 1 - i : i)];
    SetChild(child, 0, -step.x * float(column), cellSize_.x);
    SetChild(child, 1, fromBelow ? rectTransform()->Size().y - step.y - y : y, cellSize_.y);
  }
}

void CustomGridLayoutGroup::Fields(host::FieldList& f) {
  LayoutGroup::Fields(f);
  f("startCorner", startCorner_);
  f("cellSize", cellSize_);
  f("spacing", spacing_);
  f("row", row_);
}

void BagTipsGridLayoutGroup::SetLayoutVertical() {
  GridLayoutGroup::SetLayoutVertical();
  // A negative index becomes a huge size_t, so the loop ends at once and no gap opens.
  for (size_t i = size_t(tipsIndex_); i < children_.size(); ++i)
    children_[i]->AnchoredPosition(children_[i]->AnchoredPosition() - Vec2(0, customHeight_));
}

void BagTipsGridLayoutGroup::Fields(host::FieldList& f) {
  GridLayoutGroup::Fields(f);
  f("tipsTransform", TipsTransform);
  f("tipsIndex", tipsIndex_);
  f("customHeight", customHeight_);
}
