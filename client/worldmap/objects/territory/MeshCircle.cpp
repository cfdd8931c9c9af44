/*
 * Builds flat rings and discs from pieces of a fixed angle, with the rim points placed by GetPos.
 * GenerateMesh returns the same ring until a parameter differs from the shape last built; then it
 * destroys the old mesh, so earlier pointers must not be used after that.
 */
#include "worldmap/objects/territory/MeshCircle.h"

#include <bit>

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
  // A dotted ring skips every second piece. The gap is filled with points at the origin and zero
  // indices, which are triangles without area, so the counts depend on `step` alone: at 90
  // degrees, 8 of 16 positions are real.
  positions.resize(size_t(pieces) * 4, host::Vec3(0));
  triangles.resize(size_t(pieces) * 6);
  auto* mesh = new host::Mesh;
  mesh->Vertices(positions);
  mesh->Triangles(triangles);
  return mesh;
}

host::Mesh* MeshCircle::CreateCircleMeshWithNormal(int step, float radius) {
  std::vector<host::Vec3> positions{host::Vec3(0)};
  std::vector<host::Vec2> uvs;
  std::vector<int> triangles;
  for (int piece = 0, pieces = step > 0 ? 360 / step : 0; piece < pieces; ++piece) {
    triangles.insert(triangles.end(), {0, 2 * piece + 1, 2 * piece + 2});
    for (int angle : {step * piece, step * (piece + 1)}) positions.push_back(GetPos(radius, float(angle)));
  }
  for (const host::Vec3& position : positions) {
    float length = std::hypot(position.x, position.z);
    // Puts the direction on a circle of radius 0.5 around (0.5, 0.5), so +x gives (1, 0.5). The
    // centre has no direction, and its length would divide by zero.
    uvs.push_back((length < 0.00001f ? host::Vec2(0) : host::Vec2(position.x, position.z) / length) * 0.5f + 0.5f);
  }
  auto* mesh = new host::Mesh;
  mesh->Vertices(positions);
  mesh->Triangles(triangles);
  mesh->Normals(positions);
  mesh->Uvs(uvs);
  return mesh;
}

host::Mesh* MeshCircle::GenerateMesh() {
  if (_mesh && shape_ == built_) return _mesh;
  Dispose();
  built_ = shape_;
  return _mesh = CreateCircleMesh(Step(), Radius(), LineWidth(), Dotted());
}

int32_t MeshCircle::CalcHash() const {
  auto bits = [](float value) { return value == 0 ? 0 : std::isnan(value) ? 0x7F800000 : std::bit_cast<uint32_t>(value); };
  // Only the low 16 bits of the radius survive the shift, and those are 0 for both 1 and 2, so
  // equal hashes do not prove equal shapes.
  return int32_t(uint32_t(Step()) << 24 | bits(Radius()) << 16 | bits(LineWidth()) << 8 | Dotted());
}

void MeshCircle::Dispose() { host::DestroyNow(std::exchange(_mesh, nullptr)); }

}  // namespace GeoLib
