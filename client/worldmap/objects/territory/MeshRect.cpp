/*
 * Makes a square in the xz plane on the first GenerateMesh and returns that same mesh until
 * Dispose.
 */
#include "worldmap/objects/territory/MeshRect.h"

#include "host/draw/Mesh.h"

namespace GeoLib {

host::Mesh* MeshRect::CreateRectMesh() {
  constexpr host::Vec3 kCorners[] = {{-0.5f, 0, 0.5f}, {0.5f, 0, 0.5f}, {0.5f, 0, -0.5f}, {-0.5f, 0, -0.5f}};
  // Each is its corner's x and z plus 0.5, so the two arrays must keep the same order.
  constexpr host::Vec2 kUvs[] = {{0, 1}, {1, 1}, {1, 0}, {0, 0}};
  constexpr int kTriangles[] = {0, 1, 2, 2, 3, 0};
  auto* mesh = new host::Mesh;
  mesh->Vertices(kCorners);
  mesh->Uvs(kUvs);
  mesh->Triangles(kTriangles);
  return mesh;
}

host::Mesh* MeshRect::GenerateMesh() {
  if (!_mesh) _mesh = CreateRectMesh();
  return _mesh;
}

void MeshRect::Dispose() { host::DestroyNow(std::exchange(_mesh, nullptr)); }

}  // namespace GeoLib
