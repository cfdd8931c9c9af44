/*
 * Sizes all children alike, then places each by its angle. SetLayoutHorizontal only sets anchors
 * and size, while SetLayoutVertical sets the position on both axes, with StepsOf turning a child's
 * index into a count of angle steps.
 */
#include "ui/widgets/layout/CurveLayoutGroup.h"

#include "host/canvas/RectTransform.h"

using host::Vec2;

REGISTER(CurveLayoutGroup);

void CurveLayoutGroup::CalculateLayoutInputHorizontal() {
  LayoutGroup::CalculateLayoutInputHorizontal();
  SetLayoutInput(0, 0, -1, 0);
}

void CurveLayoutGroup::SetLayoutHorizontal() {
  for (host::RectTransform* child : children_) {
    child->Anchors({0, 1}, {0, 1});
    child->SizeDelta(cellSize_);
  }
}

// CenterToBorder alternates sides: three children get 0, 1, -1, and four get -0.5, 0.5, -1.5, 1.5,
// so the arc stays centred on the start angle.
float CurveLayoutGroup::StepsOf(int child) const {
  if (startCorner_ != Corner::CenterToBorder) return float(startCorner_ == Corner::UpperToDown ? child : -child);
  float away = children_.size() % 2 ? float((child + 1) / 2) : float(child / 2) + 0.5f;
  return child % 2 ? away : -away;
}

void CurveLayoutGroup::SetLayoutVertical() {
  for (int i = 0; host::RectTransform * child : children_) {
    float radians = (startAngle_ + angleStep_ * StepsOf(i++)) / 57.29578f;
    // The offset is floored to whole units: 45 degrees at radius 200 gives 141.42, so 141 on both
    // axes.
    Vec2 corner = (rectTransform()->Size() - cellSize_) / 2.0f + glm::floor(radius_ * Vec2(std::sin(radians), std::cos(radians)));
    for (int axis : {0, 1}) SetChild(child, axis, corner[axis], cellSize_[axis]);
  }
}

void CurveLayoutGroup::Fields(host::FieldList& f) {
  LayoutGroup::Fields(f);
  f("startCorner", startCorner_);
  f("cellSize", cellSize_);
  f("radiusValue", radius_);
  f("startAngle", startAngle_);
  f("angleStep", angleStep_);
}
