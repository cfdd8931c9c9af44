/*
 * Draws a box as twelve lines by stretching one cube that reaches from -1 to 1. Mesh and material
 * are made on the first draw with isDebug on, then shared by later ones.
 */
#include "host/draw/Graphics.h"
#include "host/draw/Material.h"
#include "host/draw/Mesh.h"
#include "util/SysUtil.h"

using namespace host;

namespace Utils {

void SysUtil::DrawDebugBounds(const Bounds& box, const Mat4& matrix, const Color& color) {
  if (!isDebug) return;
  static Ref<Mesh> edges;
  static Ref<Material> material;
  if (!edges) {
    edges = new Mesh;
    std::vector<Vec3> corners;
    std::vector<int> lines;
    for (int i = 0; i < 8; ++i) {
      // Bits 0, 1 and 2 of i pick the side on x, y and z: 5 is (1, -1, 1).
      corners.emplace_back(i & 1 ? 1 : -1, i & 2 ? 1 : -1, i & 4 ? 1 : -1);
      for (int side : {1, 2, 4})
        if (!(i & side)) {
          // Links corners that differ in one bit, starting from the one without it, so no edge
          // comes twice.
          lines.push_back(i);
          lines.push_back(i | side);
        }
    }
    edges->Vertices(corners);
    edges->Indices(lines, Topology::Lines);
  }
  if (!material) material = new Material("unlit");
  PropertyBlock paint;
  paint.SetColor("_Color", color);
  // Applied to a corner from right to left: scaled by the extents, moved to the center, then put
  // through the matrix.
  Graphics::DrawMesh(edges, 0, material, glm::scale(glm::translate(matrix, box.center), box.extents), &paint);
}

void SysUtil::DrawDebugDimension(MathUtil::BoundOriginType origin, const Vec3& dimension, const Vec3& position,
                                 const Color& color) {
  DrawDebugBounds(MathUtil::DimensionToBound(dimension, origin), glm::translate(Mat4(1), position), color);
}

}  // namespace Utils
