/*
 * Packs a camera's six planes into a Frustum and tests spheres against them by signed distance,
 * positive on the inner side.
 */
#include "worldmap/scene/geometry/Frustum.h"

#include "host/draw/Camera.h"

namespace Velkin::BigSceneFx {

void Frustum::CalculateFrustumPlanes(const host::Camera& camera, std::array<host::Plane, 6>& planes) {
  planes = camera.FrustumPlanes();
}

void Frustum::GetCameraFrustum(const host::Camera& camera, Frustum& frustum) {
  std::array<host::Plane, 6> planes;
  CalculateFrustumPlanes(camera, planes);
  auto packed = [&](size_t i) { return host::Vec4(planes[i].normal, planes[i].distance); };
  // Filled by position, so the planes must come in the order of the fields.
  frustum = {true, packed(0), packed(1), packed(2), packed(3), packed(4), packed(5)};
}

int Frustum::Inside(const host::Vec3& center, float radius) const {
  int result = kInside;
  for (const host::Vec4* plane : {&Left, &Right, &Down, &Up, &Near, &Far}) {
    float distance = plane->x * center.x + plane->y * center.y + plane->z * center.z + plane->w;
    if (distance < -radius) return kOutside;
    // No early return, as a later plane may still rule the sphere out. The negation makes a NaN
    // distance count as intersecting.
    if (!(distance > radius)) result = kIntersecting;
  }
  return result;
}

}  // namespace Velkin::BigSceneFx
