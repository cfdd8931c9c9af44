/*
 * Builds one flat unit square on first use and hands the same mesh to each caller, so a change
 * made to it shows wherever it is drawn.
 */
#include "render/camera/MeshUtils.h"

#include "host/draw/BuiltIn.h"
#include "host/draw/Mesh.h"

using host::Vec2;
using host::Vec3;

host::Mesh* MeshUtils::QuadMesh() {
  static Ref<host::Mesh> instMesh;
  if (!instMesh) {
    instMesh = new host::Mesh;
    host::EndWithWindow(instMesh);
    instMesh->Vertices(std::array{Vec3(0, 0, 0), Vec3(1, 0, 0), Vec3(0, 0, 1), Vec3(1, 0, 1)});
    instMesh->Uvs(std::array{Vec2(0, 0), Vec2(1, 0), Vec2(0, 1), Vec2(1, 1)});
    // This winding makes both normals come out upwards: for the first triangle, (0, 0, 1) x (1, 0,
    // 0) = (0, 1, 0).
    instMesh->Triangles(std::array{0, 2, 1, 2, 3, 1});
    instMesh->RecalculateNormals();
  }
  return instMesh;
}
