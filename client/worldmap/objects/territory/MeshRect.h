#pragma once
#include "host/base/Ref.h"

namespace host {
class Mesh;
}

namespace GeoLib {

// A flat square of side 1 around the origin. It owns its mesh.
class MeshRect {
 public:
  MeshRect() = default;
  MeshRect(const MeshRect&) = delete;
  ~MeshRect() { Dispose(); }

  bool StaticMesh = true;

  host::Mesh* GenerateMesh();
  void Dispose();
  static host::Mesh* CreateRectMesh();  // the caller destroys it

 private:
  Ref<host::Mesh> _mesh;
};

}  // namespace GeoLib
