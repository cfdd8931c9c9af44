#pragma once
// Shapes on the ground. The x and y of their pairs are x and z in the world. Edges that touch overlap.
#include <string>

#include "worldmap/scene/Const.h"

namespace Velkin::BigSceneFx {

struct BoundingBox {
  Vec3 min{0}, max{0};
};

struct BoundingSphere {
  Vec3 center{0};
  float radius = 0;

  std::string ToString() const;
};

struct RectRange {
  Vec2 min{0}, max{0};

  bool Overlaps(const RectRange& other) const {
    return other.min.x <= max.x && other.max.x >= min.x && other.min.y <= max.y && other.max.y >= min.y;
  }
  // Any part of the box.
  bool Contains(const BoundingBox& box) const { return Overlaps({{box.min.x, box.min.z}, {box.max.x, box.max.z}}); }
};

struct CircleRange {
  Vec2 center{0};
  float radius = 0;

  static CircleRange Create(const Vec3& position, float radius) { return {{position.x, position.z}, radius}; }
  // A circle around it.
  static CircleRange FromRect(const host::Rect& rect) { return {rect.Center(), std::max(rect.width / 2, rect.height / 2) * 1.42f}; }
  void Set(const Vec3& position, float newRadius) { *this = Create(position, newRadius); }

  bool operator==(const CircleRange&) const = default;
  bool Equals(const CircleRange& other) const { return *this == other; }
  bool Equals(const Vec2& otherCenter, float otherRadius) const { return Equals({otherCenter, otherRadius}); }

  bool Overlaps(const Vec2& otherCenter, float otherRadius) const { return Within(otherCenter, radius + otherRadius); }
  bool Overlaps(const CircleRange& other) const { return Overlaps(other.center, other.radius); }
  bool Overlaps(const BoundingSphere& sphere) const { return Overlaps(Create(sphere.center, sphere.radius)); }
  bool Contains(const CircleRange& other) const { return ContainsWithError(other, 0); }
  // The other may stick out by `error`, but not be larger.
  bool ContainsWithError(const CircleRange& other, float error) const {
    return radius >= other.radius && Within(other.center, radius - other.radius + error);
  }

  std::string ToString() const;

 private:
  bool Within(const Vec2& point, float distance) const {
    float dx = center.x - point.x, dy = center.y - point.y;
    return dx * dx + dy * dy <= distance * distance;
  }
};

}  // namespace Velkin::BigSceneFx
