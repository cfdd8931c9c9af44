#include "worldmap/objects/territory/MeshCircle.h"

#include "host/draw/Mesh.h"

namespace GeoLib {

host::Vec3 MeshCircle::GetPos(float radius, float angle) {
  return host::Vec3(std::sin(glm::radians(angle)), 0, std::cos(glm::radians(angle))) * radius;
}

host::Mesh* MeshCircle::CreateCircleMesh(int step, float radius, float width, bool dotted) {
  int pieces = step > 0 ? 360 / step : 0;
  std::vector<host::Vec3> positions;
  std::vector<int> triangles;
  for (int piece = 0; piece < pieces; piece += dotted ? 2 : 1) {
    for (int corner : {0, 3, 1, 0, 2, 3}) triangles.push_back(int(positions.size()) + corner);
    for (int angle : {step * piece, step * (piece + 1)})
      positions.insert(positions.end(), {GetPos(radius, float(angle)), GetPos(radius - width, float(angle))});
  }
  positions.resize(size_t(pieces) * 4, host::Vec3(0)), triangles.resize(size_t(pieces) * 6);
  auto* mesh = new host::Mesh;
  mesh->Vertices(positions), mesh->Triangles(triangles);
  return mesh;
}

}  // namespace GeoLib
