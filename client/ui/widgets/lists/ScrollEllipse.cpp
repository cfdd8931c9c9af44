/*
 * Places the carousel's items on an ellipse by angle, sizes and stacks them by height, and turns
 * the ring with horizontal drags.
 */
#include "ui/widgets/lists/ScrollEllipse.h"

namespace VkGUI {

REGISTER(ScrollEllipseItem);
REGISTER(ScrollEllipseDrag);
REGISTER(ScrollEllipse);

// The shorter way round.
float ScrollEllipse::WayTo(int index) const { return std::remainder(startAngle - AngleOf(index), 360.0f); }

void ScrollEllipse::Display() {
  sorted_ = listItems;
  std::erase(sorted_, nullptr);
  for (const auto& item : sorted_) {
    float angle = glm::radians(AngleOf(item->CurveOffSetIndex())), y = center.y + r * std::sin(angle);
    item->transform()->LocalPosition({center.x + longR * std::cos(angle), y, 0});
    // With r 3 and center.y 0, the lowest item (y -3) gets scale 1 and the highest (y 3) minScale.
    item->transform()->LocalScale(host::Vec3(minScale + (1 - minScale) * std::min(std::abs(y / (2 * r) - 0.5f), 1.0f)));
  }
  std::ranges::stable_sort(sorted_, std::greater(), [](const auto& item) { return item->transform()->LocalPosition().y; });
  // Going from highest to lowest leaves the front item as last sibling.
  for (const auto& item : sorted_) item->transform()->SetAsLastSibling();
}

void ScrollEllipse::OnDragEnhanceViewMove(const host::Vec2& delta) {
  // Asks the base class, because the override is false once dragging_ is set and would stop a drag
  // after its first move.
  if (delta.x == 0 || !Carousel::CanMove()) return;
  dragging_ = true;
  value_ += delta.x;
  Display();
}
void ScrollEllipse::OnDragEnhanceViewEnd(const host::Vec2&) {
  if (std::exchange(dragging_, false)) Glide(Nearest());
}

void ScrollEllipse::Fields(host::FieldList& f) {
  Carousel::Fields(f);
  f("r", r);
  f("longR", longR);
  f("startAngle", startAngle);
  f("minScale", minScale);
  f("center", center);
}

}  // namespace VkGUI
