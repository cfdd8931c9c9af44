/*
 * Places children in a row, a column or a grid. The horizontal calculation collects the children,
 * and the three later steps work on that same list, so it has to run first. Each axis is first
 * asked for, which stores the group's own wishes, and then given out from the size the group has
 * got by then. The vertical steps may therefore rely on final widths. Positions run from the left
 * and downward from the top.
 */
#include "host/canvas/LayoutGroup.h"

#include "host/canvas/RectTransform.h"
#include "host/objects/GameObject.h"

namespace host {

REGISTER(HorizontalLayoutGroup);
REGISTER(VerticalLayoutGroup);
REGISTER(GridLayoutGroup);

void LayoutGroup::OnEnable() {
  UIBehaviour::OnEnable();
  SetDirty();
}
void LayoutGroup::OnDisable() {
  UIBehaviour::OnDisable();
  SetDirty();
}
void LayoutGroup::OnChildrenChanged() { SetDirty(); }
void LayoutGroup::SetDirty() { Layout::Mark(rectTransform()); }

void LayoutGroup::Padding(const RectOffset& padding) {
  padding_ = padding;
  SetDirty();
}

void LayoutGroup::CalculateLayoutInputHorizontal() {
  children_.clear();
  for (Transform* one : transform()->Children()) {
    RectTransform* child = one->rectTransform();
    // Asks for the child's own switch, not whether it shows, so a group below a hidden parent
    // still gets its right size.
    if (child && child->gameObject()->ActiveSelf() && !Layout::Ignored(child)) children_.push_back(child);
  }
}

void LayoutGroup::SetLayoutInput(float min, float preferred, float flexible, int axis) {
  min_[axis] = min;
  preferred_[axis] = preferred;
  flexible_[axis] = flexible;
}

float LayoutGroup::AlignmentOnAxis(int axis) const {
  // The anchors are numbered row by row, three to a row: MiddleRight is 5, so 5 % 3 = 2 gives 1
  // across and 5 / 3 = 1 gives 0.5 down.
  int place = int(childAlignment_);
  return float(axis == 0 ? place % 3 : place / 3) * 0.5f;
}

float LayoutGroup::StartOffset(int axis, float sizeWithoutPadding) const {
  // May be below 0: a centred block of 140 in a width of 100 without padding starts at -20 and
  // sticks out alike on both sides.
  float surplus = rectTransform()->Size()[axis] - sizeWithoutPadding - PaddingOn(axis);
  return PaddingBefore(axis) + surplus * AlignmentOnAxis(axis);
}

void LayoutGroup::SetChild(RectTransform* child, int axis, float position) {
  child->SetInsetAndSize(axis, position, child->SizeDelta()[axis]);
}
void LayoutGroup::SetChild(RectTransform* child, int axis, float position, float size, float scale) {
  // The pivot stays where the scaled rectangle has it.
  float pivot = axis == 0 ? child->Pivot().x : 1 - child->Pivot().y;
  // Scaling pulls the edges towards the pivot. At size 100, pivot 0.5 and scale 0.5 the visible
  // edge would lie 25 too far in, so the inset is 25 less. For y the pivot is turned round, as it
  // counts from below.
  child->SetInsetAndSize(axis, position + size * pivot * (scale - 1), size);
}

void LayoutGroup::Fields(FieldList& f) {
  f("padding", padding_);
  f("childAlignment", childAlignment_);
}

HorizontalOrVerticalLayoutGroup::Sizes HorizontalOrVerticalLayoutGroup::SizesOf(RectTransform* child, int axis) const {
  Sizes sizes;
  if (control_[axis]) {
    sizes = {Layout::Min(child, axis), Layout::Preferred(child, axis), Layout::Flexible(child, axis), 1};
  } else {
    // Least and preferred are the same, so such a child keeps its room when the group gets tight.
    float size = child->SizeDelta()[axis];
    sizes = {size, size, 0, 1};
  }
  if (expand_[axis]) sizes.flexible = std::max(sizes.flexible, 1.0f);
  if (scale_[axis]) sizes.scale = child->LocalScale()[axis];
  return sizes;
}

void HorizontalOrVerticalLayoutGroup::CalculateLayoutInputHorizontal() {
  LayoutGroup::CalculateLayoutInputHorizontal();
  Ask(0);
}

void HorizontalOrVerticalLayoutGroup::Ask(int axis) {
  float padding = PaddingOn(axis), min = 0, preferred = 0, flexible = 0;
  for (RectTransform* child : children_) {
    Sizes sizes = SizesOf(child, axis);
    sizes.min *= sizes.scale;
    sizes.preferred *= sizes.scale;
    sizes.flexible *= sizes.scale;
    if (axis == along_) {
      min += sizes.min;
      preferred += sizes.preferred;
      flexible += sizes.flexible;
    } else {
      min = std::max(min, sizes.min);
      preferred = std::max(preferred, sizes.preferred);
      flexible = std::max(flexible, sizes.flexible);
    }
  }
  // The check for empty also keeps the unsigned size() - 1 from wrapping round.
  if (axis == along_ && !children_.empty()) padding += spacing_ * float(children_.size() - 1);
  SetLayoutInput(min + padding, std::max(min, preferred) + padding, flexible, axis);
}

void HorizontalOrVerticalLayoutGroup::Give(int axis) {
  float size = rectTransform()->Size()[axis];
  if (axis != along_) {
    float inner = size - PaddingOn(axis);
    for (RectTransform* child : children_) {
      Sizes sizes = SizesOf(child, axis);
      // The upper limit is never below the lower one, as std::clamp demands. With 100 inside the
      // padding, a child that prefers 50 gets 50, a flexible one 100. One whose least is 120 gets
      // 120 and sticks out.
      float room = std::clamp(inner, sizes.min, std::max(sizes.min, sizes.flexible > 0 ? size : sizes.preferred));
      float start = StartOffset(axis, room * sizes.scale);
      if (control_[axis]) SetChild(child, axis, start, room, sizes.scale);
      else
        SetChild(child, axis, start + (room - child->SizeDelta()[axis]) * AlignmentOnAxis(axis), child->SizeDelta()[axis],
                 sizes.scale);
    }
    return;
  }

  // These are the sums from Ask for the same axis, with padding and spacing in them.
  float preferred = axis == 0 ? PreferredWidth() : PreferredHeight(), min = axis == 0 ? MinWidth() : MinHeight();
  float flexible = axis == 0 ? FlexibleWidth() : FlexibleHeight();
  float at = PaddingBefore(axis), share = 0, surplus = size - preferred;
  if (surplus > 0) {
    // With 90 left over and flexible sizes of 1 and 2, a share is 30 and the children get 30 and
    // 60 more. If none is flexible, the block moves as a whole; its padding is taken off because
    // StartOffset adds it again.
    if (flexible > 0) share = surplus / flexible;
    else at = StartOffset(axis, preferred - PaddingOn(axis));
  }
  // Between the least and the preferred sizes all shrink alike.
  float filled = preferred > min ? std::clamp((size - min) / (preferred - min), 0.0f, 1.0f) : 0;
  for (RectTransform* child : children_) {
    Sizes sizes = SizesOf(child, axis);
    float room = glm::mix(sizes.min, sizes.preferred, filled) + sizes.flexible * share;
    if (control_[axis]) SetChild(child, axis, at, room, sizes.scale);
    else
      SetChild(child, axis, at + (room - child->SizeDelta()[axis]) * AlignmentOnAxis(axis), child->SizeDelta()[axis], sizes.scale);
    at += room * sizes.scale + spacing_;
  }
}

void HorizontalOrVerticalLayoutGroup::Fields(FieldList& f) {
  LayoutGroup::Fields(f);
  f("spacing", spacing_);
  f("childControlWidth", control_[0]);
  f("childControlHeight", control_[1]);
  f("childForceExpandWidth", expand_[0]);
  f("childForceExpandHeight", expand_[1]);
  f("childScaleWidth", scale_[0]);
  f("childScaleHeight", scale_[1]);
}

int GridLayoutGroup::CellsThatFit(int axis) const {
  float step = cellSize_[axis] + spacing_[axis];
  if (step <= 0) return std::numeric_limits<int>::max();
  // There is one gap fewer than cells, so one is added to the room: cells of 50 with gaps of 10 in
  // 230 give 240 / 60 = 4, not 3. The small extra keeps rounding from losing a cell that just
  // fits.
  float room = rectTransform()->Size()[axis] - PaddingOn(axis) + spacing_[axis] + 0.001f;
  return std::max(1, int(room / step));
}

void GridLayoutGroup::CalculateLayoutInputHorizontal() {
  LayoutGroup::CalculateLayoutInputHorizontal();
  // Without a constraint one column is enough, and a block near a square is preferred: 5 children
  // ask for 3 columns. With fixed rows the division rounds up: 5 children in 2 rows need 3.
  int count = int(children_.size()), least = 1, preferred = 1;
  if (constraint_ == GridConstraint::FixedColumnCount) least = preferred = constraintCount_;
  else if (constraint_ == GridConstraint::FixedRowCount) least = preferred = (count + constraintCount_ - 1) / constraintCount_;
  else preferred = int(std::ceil(std::sqrt(float(count))));
  auto width = [&](int columns) { return PaddingOn(0) + (cellSize_.x + spacing_.x) * float(columns) - spacing_.x; };
  SetLayoutInput(width(least), width(preferred), -1, 0);
}

void GridLayoutGroup::CalculateLayoutInputVertical() {
  // The width is already given out here, so the columns that fit are known. Comparing them with
  // the count first keeps the largest int out of the sum in the last branch.
  int count = int(children_.size()), rows;
  if (constraint_ == GridConstraint::FixedColumnCount) rows = (count + constraintCount_ - 1) / constraintCount_;
  else if (constraint_ == GridConstraint::FixedRowCount) rows = constraintCount_;
  else if (int columns = CellsThatFit(0); columns >= count) rows = count > 0;
  else rows = (count + columns - 1) / columns;
  float height = PaddingOn(1) + (cellSize_.y + spacing_.y) * float(rows) - spacing_.y;
  SetLayoutInput(height, height, -1, 1);
}

void GridLayoutGroup::SetLayoutHorizontal() {
  // Sizes only; the places wait for the vertical step, because how many rows fit depends on the
  // height.
  for (RectTransform* child : children_) {
    child->Anchors({0, 1}, {0, 1});
    child->SizeDelta(cellSize_);
  }
}

void GridLayoutGroup::SetLayoutVertical() {
  int count = int(children_.size());
  if (!count) return;
  int columns, rows;
  if (constraint_ == GridConstraint::FixedColumnCount) {
    columns = constraintCount_;
    rows = (count + columns - 1) / columns;
  } else if (constraint_ == GridConstraint::FixedRowCount) {
    rows = constraintCount_;
    columns = (count + rows - 1) / rows;
  } else {
    columns = CellsThatFit(0);
    rows = CellsThatFit(1);
  }
  // Cells along the start axis, and how many lines and places are really taken.
  bool byRow = startAxis_ == Axis::Horizontal;
  // Capped by the count, so that the block covers just the cells in use and is aligned by them; it
  // also tames the largest int from CellsThatFit.
  int line = std::min(byRow ? columns : rows, count), lines = (count + line - 1) / line;
  int across = byRow ? line : lines, down = byRow ? lines : line;
  Vec2 step = cellSize_ + spacing_, taken = step * Vec2(float(across), float(down)) - spacing_;
  Vec2 start{StartOffset(0, taken.x), StartOffset(1, taken.y)};
  // Odd corners are on the right, those from 2 on are below. Mirroring stays within the taken
  // block.
  bool fromRight = int(startCorner_) % 2, fromBelow = int(startCorner_) / 2;
  for (int i = 0; i < count; ++i) {
    int x = byRow ? i % line : i / line, y = byRow ? i / line : i % line;
    if (fromRight) x = across - 1 - x;
    if (fromBelow) y = down - 1 - y;
    SetChild(children_[size_t(i)], 0, start.x + step.x * float(x), cellSize_.x);
    SetChild(children_[size_t(i)], 1, start.y + step.y * float(y), cellSize_.y);
  }
}

void GridLayoutGroup::Fields(FieldList& f) {
  LayoutGroup::Fields(f);
  f("startCorner", startCorner_);
  f("startAxis", startAxis_);
  f("cellSize", cellSize_);
  f("spacing", spacing_);
  f("constraint", constraint_);
  f("constraintCount", constraintCount_);
  // The count is a divisor above, so 0 or less must not stay in the field.
  constraintCount_ = std::max(constraintCount_, 1);
}

}  // namespace host
