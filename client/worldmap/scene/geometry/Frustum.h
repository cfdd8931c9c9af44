#pragma once
#include <array>

#include "host/base/Math.h"

namespace host {
class Camera;
}

namespace Velkin::BigSceneFx {

// What a camera sees, between six planes: each a unit normal that points inwards, and a distance in w.
struct Frustum {
  static constexpr int kOutside = 0, kInside = 1, kIntersecting = 2;

  bool isValid = false;
  host::Vec4 Left{0}, Right{0}, Down{0}, Up{0}, Near{0}, Far{0};

  // In the order of the fields.
  static void CalculateFrustumPlanes(const host::Camera& camera, std::array<host::Plane, 6>& planes);
  static void GetCameraFrustum(const host::Camera& camera, Frustum& frustum);

  int Inside(const host::Vec3& center, float radius) const;
  // Of the sphere whose radius is the box's largest extent.
  int Inside(const host::Bounds& box) const { return Inside(box.center, std::max({box.extents.x, box.extents.y, box.extents.z})); }
};

}  // namespace Velkin::BigSceneFx
