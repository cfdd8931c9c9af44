/*
 * Tells whether a world point lies within an outline, by taking it into the object's own plane and
 * counting the edges to its right.
 */
#include "host/physics/PolygonCollider2D.h"

#include "host/objects/Transform.h"

namespace host {

REGISTER(PolygonCollider2D);

bool InsidePolygon(std::span<const Vec2> outline, const Vec2& point) {
  bool inside = false;
  for (size_t i = 0, before = outline.size() - 1; i < outline.size(); before = i++) {
    const Vec2 &a = outline[i], &b = outline[before];
    // Only edges whose ends lie on different sides of the point's height count, so the divisor is
    // never 0.
    if ((a.y > point.y) != (b.y > point.y) && point.x < a.x + (point.y - a.y) * (b.x - a.x) / (b.y - a.y)) inside = !inside;
  }
  return inside;
}

bool PolygonCollider2D::OverlapPoint(const Vec2& world) const {
  if (!ActiveAndEnabled()) return false;
  const Mat4& place = transform()->World();
  glm::mat2 axes{Vec2(place[0]), Vec2(place[1])};
  // An object scaled flat has no inverse and holds nothing.
  return glm::determinant(axes) != 0 && InsidePolygon(points, glm::inverse(axes) * (world - Vec2(place[3])));
}

}  // namespace host
