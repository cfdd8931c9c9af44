/*
 * Moves an object along a spline through its points, and can turn it to face its way. The spline
 * is made once and kept until ForceRestPath drops it; with fewer than two points there is none and
 * a step does nothing.
 */
#include "ui/widgets/tween/TweenPath.h"

#include "host/canvas/RectTransform.h"

using host::Vec3;

namespace VkGUI {

REGISTER(TweenPath);

TweenPath* TweenPath::Begin(host::GameObject* go, float duration, std::vector<Vec3> points) {
  auto* tween = UITweener::Begin<TweenPath>(go, duration);
  tween->movePath = std::move(points);
  tween->ForceRestPath();
  // May show the end at once, so the spline of the new points has to stand first.
  tween->EndWithoutDuration();
  return tween;
}

void TweenPath::RestPath() {
  if (!spline_ && movePath.size() > 1) spline_.emplace(movePath);
}
void TweenPath::ForceRestPath() {
  spline_.reset();
  RestPath();
}

void TweenPath::OnUpdate(float factor, bool) {
  RestPath();
  if (!spline_) return;
  Vec3 point = spline_->Interp(factor);
  if (transform()->rectTransform()) return MoveTo(*this, point);
  if (Orientation) Face(point - transform()->Position());
  if (worldSpace) transform()->Position(point);
  else transform()->LocalPosition(point);
}

int TweenPath::FromMoveDirGetOrientation(const Vec3& way) {
  // A way of (1, 1.5) still counts as right, since 1.5 is under 1.7; (1, 2) counts as up.
  bool steep = std::abs(way.y) > 1.7f * std::abs(way.x);
  return steep ? (way.y >= 0 ? 1 : 3) : (way.x >= 0 ? 2 : 0);
}

void TweenPath::Face(Vec3 way) {
  if (std::abs(way.x) <= 0.001f && std::abs(way.y) <= 0.001f) return;
  int side = FromMoveDirGetOrientation(way);
  constexpr float kTilts[] = {-45, 0, 45, 0};
  transform()->EulerAngles({kTilts[side], float(side) * 90, 0});
}

void TweenPath::Fields(host::FieldList& f) {
  UITweener::Fields(f);
  f("movePath", movePath);
  f("orientation", Orientation);
  f("worldSpace", worldSpace);
}

}  // namespace VkGUI
