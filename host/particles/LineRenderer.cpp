/*
 * Registers the line and hands the strip its points in world space: the stored ones as they are,
 * or copies placed by the object's transform.
 */
#include "host/particles/LineRenderer.h"

#include "host/objects/Transform.h"

namespace host {

REGISTER(LineRenderer);

std::span<const Vec3> LineRenderer::WorldPoints() const {
  if (worldSpace_) return points_;
  std::vector<Vec3>& placed = EmptyScratch();
  for (const Vec3& point : points_) placed.push_back(transform()->TransformPoint(point));
  return placed;
}

void LineRenderer::Fields(FieldList& f) {
  StripRenderer::Fields(f);
  f("positions", points_);
  f("useWorldSpace", worldSpace_);
}

}  // namespace host
