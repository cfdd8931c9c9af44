/*
 * Writes spheres and circles as text; a circle's y is the world's z, while a sphere's y is its
 * height.
 */
#include "worldmap/scene/geometry/Ranges.h"

#include "host/base/Format.h"

namespace Velkin::BigSceneFx {

std::string BoundingSphere::ToString() const {
  return Format("BoundingSphere(center: x:{0},y:{1},z:{2} radius:{3})", center.x, center.y, center.z, radius);
}

std::string CircleRange::ToString() const {
  return Format("CircleRange(center: x:{0},y:{1} radius:{2})", center.x, center.y, radius);
}

}  // namespace Velkin::BigSceneFx
