#pragma once
#include "host/canvas/Layout.h"
#include "host/canvas/UIBehaviour.h"

namespace host {

struct RectOffset {
  int left = 0, right = 0, top = 0, bottom = 0;
  int Horizontal() const { return left + right; }
  int Vertical() const { return top + bottom; }
  bool operator==(const RectOffset&) const = default;
  void Fields(FieldList& f) {
    f("left", left);
    f("right", right);
    f("top", top);
    f("bottom", bottom);
  }
};

// Row by row, from the upper left.
enum class TextAnchor {
  UpperLeft,
  UpperCenter,
  UpperRight,
  MiddleLeft,
  MiddleCenter,
  MiddleRight,
  LowerLeft,
  LowerCenter,
  LowerRight
};

// Places the active children that don't ignore the layout.
class LayoutGroup : public UIBehaviour, public ILayoutElement, public ILayoutGroup {
  DESCRIBE(LayoutGroup, UIBehaviour)

 public:
  const RectOffset& Padding() const { return padding_; }
  // Also with the same padding everything is placed anew.
  void Padding(const RectOffset& padding);
  // Inside the padding, for what a long list has no items for just now. A copy of the group has none.
  void Room(const RectOffset& room) { Set(room_, room); }
  TextAnchor ChildAlignment() const { return childAlignment_; }
  void ChildAlignment(TextAnchor alignment) { Set(childAlignment_, alignment); }

  // Collects the children; whoever overrides it calls this first.
  void CalculateLayoutInputHorizontal() override;
  float MinWidth() const override { return min_.x; }
  float PreferredWidth() const override { return preferred_.x; }
  float FlexibleWidth() const override { return flexible_.x; }
  float MinHeight() const override { return min_.y; }
  float PreferredHeight() const override { return preferred_.y; }
  float FlexibleHeight() const override { return flexible_.y; }

  void Fields(FieldList& f) override;

 protected:
  void OnEnable() override;
  void OnDisable() override;
  void OnChildrenChanged() override;

  void SetDirty();
  template <class T>
  void Set(T& field, const T& value) {
    if (field == value) return;
    field = value;
    SetDirty();
  }

  // Axis 0 is x, 1 is y. What the group itself asks for.
  void SetLayoutInput(float min, float preferred, float flexible, int axis);
  // Where a block of that size begins: from the left edge, or downward from the top one.
  float StartOffset(int axis, float sizeWithoutPadding) const;
  // 0 left or top, 0.5 middle, 1 right or bottom.
  float AlignmentOnAxis(int axis) const;
  // Around the children, and before the first of them: from the left edge, or downward from the top one.
  float PaddingOn(int axis) const {
    return float(axis == 0 ? padding_.Horizontal() + room_.Horizontal() : padding_.Vertical() + room_.Vertical());
  }
  float PaddingBefore(int axis) const { return float(axis == 0 ? padding_.left + room_.left : padding_.top + room_.top); }
  // Puts a child so far from the left or top edge, without or with a new size.
  static void SetChild(RectTransform* child, int axis, float position);
  static void SetChild(RectTransform* child, int axis, float position, float size, float scale = 1);

  std::vector<RectTransform*> children_;

 private:
  RectOffset padding_, room_;
  TextAnchor childAlignment_ = TextAnchor::UpperLeft;
  Vec2 min_{0}, preferred_{0}, flexible_{0};
};

// One after the other, along x or y.
class HorizontalOrVerticalLayoutGroup : public LayoutGroup {
  DESCRIBE(HorizontalOrVerticalLayoutGroup, LayoutGroup)

 public:
  float Spacing() const { return spacing_; }
  void Spacing(float spacing) { Set(spacing_, spacing); }
  // Whether the group sets the children's sizes.
  bool ChildControlWidth() const { return control_[0]; }
  void ChildControlWidth(bool control) { Set(control_[0], control); }
  bool ChildControlHeight() const { return control_[1]; }
  void ChildControlHeight(bool control) { Set(control_[1], control); }
  // Whether children take up all the room there is.
  bool ChildForceExpandWidth() const { return expand_[0]; }
  void ChildForceExpandWidth(bool expand) { Set(expand_[0], expand); }
  bool ChildForceExpandHeight() const { return expand_[1]; }
  void ChildForceExpandHeight(bool expand) { Set(expand_[1], expand); }
  // Whether a child's scale counts as part of its size.
  bool ChildScaleWidth() const { return scale_[0]; }
  void ChildScaleWidth(bool scale) { Set(scale_[0], scale); }
  bool ChildScaleHeight() const { return scale_[1]; }
  void ChildScaleHeight(bool scale) { Set(scale_[1], scale); }

  void CalculateLayoutInputHorizontal() override;
  void CalculateLayoutInputVertical() override { Ask(1); }
  void SetLayoutHorizontal() override { Give(0); }
  void SetLayoutVertical() override { Give(1); }

  void Fields(FieldList& f) override;

 protected:
  explicit HorizontalOrVerticalLayoutGroup(int along) : along_(along) {}

 private:
  struct Sizes {
    float min, preferred, flexible, scale;
  };
  Sizes SizesOf(RectTransform* child, int axis) const;
  void Ask(int axis);
  void Give(int axis);

  int along_;
  float spacing_ = 0;
  bool control_[2] = {false, false}, expand_[2] = {true, true}, scale_[2] = {false, false};
};

class HorizontalLayoutGroup : public HorizontalOrVerticalLayoutGroup {
  DESCRIBE(HorizontalLayoutGroup, HorizontalOrVerticalLayoutGroup)
 public:
  HorizontalLayoutGroup() : HorizontalOrVerticalLayoutGroup(0) {}
};
class VerticalLayoutGroup : public HorizontalOrVerticalLayoutGroup {
  DESCRIBE(VerticalLayoutGroup, HorizontalOrVerticalLayoutGroup)
 public:
  VerticalLayoutGroup() : HorizontalOrVerticalLayoutGroup(1) {}
};

enum class GridConstraint { Flexible, FixedColumnCount, FixedRowCount };

// Cells of one size, row by row or column by column.
class GridLayoutGroup : public LayoutGroup {
  DESCRIBE(GridLayoutGroup, LayoutGroup)

 public:
  enum class Corner { UpperLeft, UpperRight, LowerLeft, LowerRight };
  enum class Axis { Horizontal, Vertical };

  Corner StartCorner() const { return startCorner_; }
  void StartCorner(Corner corner) { Set(startCorner_, corner); }
  Axis StartAxis() const { return startAxis_; }
  void StartAxis(Axis axis) { Set(startAxis_, axis); }
  const Vec2& CellSize() const { return cellSize_; }
  void CellSize(const Vec2& size) { Set(cellSize_, size); }
  const Vec2& Spacing() const { return spacing_; }
  void Spacing(const Vec2& spacing) { Set(spacing_, spacing); }
  GridConstraint Constraint() const { return constraint_; }
  void Constraint(GridConstraint constraint) { Set(constraint_, constraint); }
  int ConstraintCount() const { return constraintCount_; }
  void ConstraintCount(int count) { Set(constraintCount_, std::max(count, 1)); }

  void CalculateLayoutInputHorizontal() override;
  void CalculateLayoutInputVertical() override;
  void SetLayoutHorizontal() override;
  void SetLayoutVertical() override;

  void Fields(FieldList& f) override;

 private:
  int CellsThatFit(int axis) const;

  Corner startCorner_ = Corner::UpperLeft;
  Axis startAxis_ = Axis::Horizontal;
  Vec2 cellSize_{100}, spacing_{0};
  GridConstraint constraint_ = GridConstraint::Flexible;
  int constraintCount_ = 2;
};

}  // namespace host
