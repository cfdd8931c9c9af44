#pragma once
#include <vector>

#include "host/base/Math.h"
#include "host/base/Ref.h"

namespace host {
class Mesh;
}

namespace GeoLib {

// Straight lines as one mesh, which it owns.
class MeshLines {
 public:
  MeshLines() = default;
  MeshLines(const MeshLines&) = delete;
  ~MeshLines() { Dispose(); }

  std::vector<host::Vec3> _points;  // two a line

  void AddLines(const host::Vec3& start, const host::Vec3& end) {
    _points.insert(_points.end(), {start, end});
    _dirty = true;
  }
  void ClearLines() {
    _points.clear();
    _dirty = true;
  }
  host::Mesh* GenerateMesh();
  void Dispose();

 private:
  Ref<host::Mesh> _mesh;
  bool _dirty = false;
};

}  // namespace GeoLib
