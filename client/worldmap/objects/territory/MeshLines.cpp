/*
 * Keeps a line mesh in step with a list of points, refilling the same mesh object once AddLines or
 * ClearLines has marked it dirty.
 */
#include "worldmap/objects/territory/MeshLines.h"

#include <numeric>

#include "host/draw/Mesh.h"

namespace GeoLib {

host::Mesh* MeshLines::GenerateMesh() {
  if (_mesh && !_dirty) return _mesh;
  _dirty = false;
  if (_mesh) _mesh->Clear();
  else _mesh = new host::Mesh;
  if (_points.empty()) return _mesh;
  // Rounds down to whole pairs: of 5 points, 4 are drawn.
  std::vector<int> indices(_points.size() / 2 * 2);
  std::iota(indices.begin(), indices.end(), 0);
  _mesh->Vertices(_points);
  _mesh->Indices(indices, host::Topology::Lines);
  return _mesh;
}

void MeshLines::Dispose() {
  host::DestroyNow(std::exchange(_mesh, nullptr));
  _points.clear();
}

}  // namespace GeoLib
