#pragma once
#include "host/base/Math.h"

namespace host {
class Mesh;
}

namespace GeoLib {

class MeshCircle {
 public:
  // Degrees from +z towards +x.
  static host::Vec3 GetPos(float radius, float angle);
  // A flat ring, in pieces of `step` degrees. The caller destroys it.
  static host::Mesh* CreateCircleMesh(int step, float radius, float width, bool dotted);
};

}  // namespace GeoLib
