#pragma once
#include <span>
#include <vector>

#include "host/objects/Component.h"

namespace host {

// For any outline, also one with dents or that crosses itself: inside is where an odd number of edges lie to the right.
bool InsidePolygon(std::span<const Vec2> outline, const Vec2& point);

// An outline in the x-y plane of its object. Rays don't hit it.
class PolygonCollider2D : public Component {
  DESCRIBE(PolygonCollider2D, Component)

 public:
  std::vector<Vec2> points;

  // By x and y in the world. One that is switched off holds nothing.
  bool OverlapPoint(const Vec2& world) const;
  void Fields(FieldList& f) override { f("points", points); }
};

}  // namespace host
