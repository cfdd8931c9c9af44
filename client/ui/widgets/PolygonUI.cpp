/*
 * Keeps vertices and triangles between redraws. SetPositions builds a fan and SetVertices takes
 * ready triangles; each replaces what the other left and marks the vertices dirty, and
 * OnPopulateMesh copies the result and colours it.
 */
#include "ui/widgets/PolygonUI.h"

#include "host/draw/Sprite.h"

namespace VkGUI {

REGISTER(PolygonUI);

void PolygonUI::SetPositions(const std::vector<host::Vec3>& positions) {
  outline_ = true;
  // Vertex 0 is the object's origin, the hub of the fan, so position i becomes vertex i + 1.
  vertices_ = {{}};
  triangles_.clear();
  auto count = uint32_t(positions.size());
  for (const host::Vec3& position : positions) vertices_.push_back({position});
  // The remainder closes the ring: with 4 positions the last triangle is {0, 4, 1}.
  for (uint32_t i = 0; i < count; ++i) triangles_.insert(triangles_.end(), {0, i + 1, (i + 1) % count + 1});
  SetVerticesDirty();
}

void PolygonUI::SetVertices(const std::vector<host::Vec2>& vertList, const std::vector<uint32_t>& triangleList,
                            const std::vector<host::Vec2>& uvList) {
  outline_ = false;
  vertices_.clear();
  triangles_.clear();
  for (size_t i = 0; i < vertList.size(); ++i)
    vertices_.push_back({{vertList[i], 0}, {}, uvList.size() == vertList.size() ? uvList[i] : host::Vec2(0)});
  // Leftover indices that make no full triangle are ignored.
  for (size_t i = 0; i + 3 <= triangleList.size(); i += 3) {
    auto triangle = {triangleList[i], triangleList[i + 1], triangleList[i + 2]};
    // One index out of range drops its whole triangle: with 3 vertices, {0, 1, 3} is left out.
    if (std::max(triangle) < vertices_.size()) triangles_.insert(triangles_.end(), triangle);
  }
  SetVerticesDirty();
}

void PolygonUI::OnPopulateMesh(host::UIMesh& mesh) {
  mesh.Clear();
  if (outline_ && !Sprite()) return;
  mesh.vertices = vertices_;
  mesh.triangles = triangles_;
  host::Color32 color = host::ToColor32(Color());
  for (size_t i = 0; i < mesh.vertices.size(); ++i) {
    mesh.vertices[i].color = color;
    if (!outline_) continue;
    const host::Vec4& uv = Sprite()->OuterUv();  // its left edge in the middle, its right one outside
    mesh.vertices[i].uv = i == 0 ? host::Vec2(uv.x, uv.w) : host::Vec2(uv.z, uv.y);
  }
}

}  // namespace VkGUI
