/*
 * Turns a place along a row of way points into a position or rotation in the world. Places go
 * through Standardize and InPathUnits, Local finds the point on a Catmull-Rom curve, and the
 * transform carries it over. Distances come from a table that Length fills when first asked, so
 * whatever changes the points or the loop flag has to clear it.
 */
#include "host/animation/SmoothPath.h"

#include <algorithm>

#include "host/base/Splines.h"
#include "host/objects/Transform.h"

namespace host {

REGISTER(SmoothPath);

constexpr int kSteps = 20;  // in which a stretch is measured

Vec3 SmoothPath::Local(float place) const {
  if (!Stretches()) return points_.empty() ? Vec3(0) : points_[0];
  int count = int(points_.size()), stretch = std::clamp(int(place), 0, Stretches() - 1);
  // Indexes run from one before the stretch to two after its start. Adding `count` keeps the
  // remainder from going negative: with 4 looped points, -1 gives 3 and 5 gives 1.
  auto point = [&](int i) { return points_[size_t(looped_ ? (i + count) % count : std::clamp(i, 0, count - 1))]; };
  Vec3 a = point(stretch), b = point(stretch + 1), before = point(stretch - 1), after = point(stretch + 2);
  // An open end goes straight on.
  if (!looped_ && stretch == 0) before = 2.0f * a - b;
  if (!looped_ && stretch == count - 2) after = 2.0f * b - a;
  return CatmullRom(place - float(stretch), before, a, b, after);
}

float SmoothPath::Length() const {
  if (distances_.empty()) {
    distances_.push_back(0);
    for (int i = 0; i < Stretches() * kSteps; ++i)
      distances_.push_back(distances_.back() + glm::distance(Local(float(i) / kSteps), Local(float(i + 1) / kSteps)));
  }
  return distances_.back();
}

float SmoothPath::Standardize(float place, PositionUnits units) const {
  float end = units == PositionUnits::PathUnits ? float(Stretches()) : units == PositionUnits::Distance ? Length() : 1;
  if (end <= 0 || !std::isfinite(place)) return 0;
  return std::clamp(looped_ ? glm::mod(place, end) : place, 0.0f, end);
}

float SmoothPath::InPathUnits(float place, PositionUnits units) const {
  place = Standardize(place, units);
  if (units == PositionUnits::PathUnits) return place;
  float length = Length(), distance = units == PositionUnits::Normalized ? place * length : place;
  // An entry's index divided by kSteps is its place, so entry 30 stands for 1.5. The entry found
  // is strictly greater than the one before it, which keeps the divisor above zero even where
  // points coincide.
  auto next = std::ranges::upper_bound(distances_, distance);
  if (next == distances_.end()) return float(Stretches());
  return (float(next - distances_.begin() - 1) + (distance - next[-1]) / (*next - next[-1])) / kSteps;
}

Vec3 SmoothPath::PositionAt(float place, PositionUnits units) const {
  return transform()->TransformPoint(Local(InPathUnits(place, units)));
}

Quat SmoothPath::OrientationAt(float place, PositionUnits units) const {
  constexpr float kNear = 0.01f;
  float at = InPathUnits(place, units);
  // Either sample may lie 0.01 outside the path. Local clamps the stretch but not the fraction, so
  // the curve runs on there and the ends have a direction too.
  return transform()->Rotation() * LookRotation(Local(at + kNear) - Local(at - kNear));
}

void SmoothPath::Fields(FieldList& f) {
  f("waypoints", points_);
  f("looped", looped_);
  distances_.clear();
}

}  // namespace host
