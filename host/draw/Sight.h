#pragma once
#include <array>
#include <cmath>

#include "host/base/Math.h"

namespace host {

// What a camera sees: six sides that point inwards, laid out so that four are tested at once (the last two twice).
class Sight {
 public:
  Sight() = default;
  Sight(const Mat4& view, const Mat4& projection) : depth_(view[0].z, view[1].z, view[2].z, view[3].z) {
    Mat4 rows = glm::transpose(projection * view);
    for (int i = 0; i < 8; ++i) {
      int row = i < 6 ? i / 2 : 2, at = i % 4;
      Vec4 side = i % 2 ? rows[3] - rows[row] : rows[3] + rows[row];
      Sides& to = sides_[i / 4];
      to.x[at] = side.x;
      to.y[at] = side.y;
      to.z[at] = side.z;
      to.distance[at] = side.w;
      to.sizeX[at] = std::fabs(side.x);
      to.sizeY[at] = std::fabs(side.y);
      to.sizeZ[at] = std::fabs(side.z);
    }
  }

  [[gnu::always_inline]] bool Sees(const Bounds& box) const {
    const Vec3 &c = box.center, &e = box.extents;
    for (const Sides& side : sides_) {
      float inside[4];
      for (int i = 0; i < 4; ++i)
        inside[i] = side.x[i] * c.x + side.y[i] * c.y + side.z[i] * c.z + side.distance[i] + side.sizeX[i] * e.x +
                    side.sizeY[i] * e.y + side.sizeZ[i] * e.z;
      if (inside[0] < 0 || inside[1] < 0 || inside[2] < 0 || inside[3] < 0) return false;
    }
    return true;
  }
  // Along the view direction.
  float DistanceTo(const Vec3& point) const { return glm::dot(depth_, Vec4(point, 1)); }
  // Left, right, bottom, top, near, far; of unit length.
  std::array<Plane, 6> Planes() const {
    std::array<Plane, 6> planes;
    for (size_t i = 0; i < planes.size(); ++i) {
      const Sides& from = sides_[i / 4];
      Vec3 normal(from.x[i % 4], from.y[i % 4], from.z[i % 4]);
      float length = glm::length(normal);
      planes[i] = length > 0 ? Plane{normal / length, from.distance[i % 4] / length} : Plane{Vec3(0), 1};
    }
    return planes;
  }

 private:
  struct Sides {
    float x[4], y[4], z[4], distance[4];
    float sizeX[4], sizeY[4], sizeZ[4];  // without signs
  } sides_[2] = {};
  Vec4 depth_{0};
};

}  // namespace host
