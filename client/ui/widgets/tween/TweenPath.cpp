#include "ui/widgets/tween/TweenPath.h"

#include "host/canvas/RectTransform.h"

using host::Vec3;

namespace VkGUI {

REGISTER(TweenPath);

TweenPath* TweenPath::Begin(host::GameObject* go, float duration, std::vector<Vec3> points) {
  auto* tween = UITweener::Begin<TweenPath>(go, duration);
  tween->movePath = std::move(points);
  tween->ForceRestPath();
  tween->EndWithoutDuration();
  return tween;
}

void TweenPath::OnUpdate(float factor, bool) {
  if (movePath.size() < 2) return;
  if (!spline_) spline_.emplace(movePath);
  Vec3 point = spline_->Interp(factor);
  if (transform()->rectTransform()) return place.Set(*this, point);
  if (Orientation) Face(point - transform()->Position());
  if (place.worldSpace) transform()->Position(point);
  else transform()->LocalPosition(point);
}

// One of four sides.
void TweenPath::Face(Vec3 way) {
  if (std::abs(way.x) <= 0.001f && std::abs(way.y) <= 0.001f) return;
  bool steep = std::abs(way.y) > 1.7f * std::abs(way.x);
  int side = steep ? (way.y >= 0 ? 1 : 3) : (way.x >= 0 ? 2 : 0);
  constexpr float kTilts[] = {-45, 0, 45, 0};
  transform()->EulerAngles({kTilts[side], float(side) * 90, 0});
}

void TweenPath::Fields(host::FieldList& f) {
  UITweener::Fields(f);
  f("movePath", movePath);
  f("orientation", Orientation);
  f("worldSpace", place.worldSpace);
}

}  // namespace VkGUI
