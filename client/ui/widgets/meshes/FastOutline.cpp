/*
 * Draws an outline by laying four shifted, coloured copies beneath a mesh. The result is kept in
 * verts and reused while the vertex count and first position stay the same.
 */
#include "ui/widgets/meshes/FastOutline.h"

#include "host/base/Vectors.h"
#include "host/draw/Mesh.h"

using host::Vec2;
using host::VertexPart;

REGISTER(FastOutline);

void FastOutline::ModifyMesh(host::Mesh& mesh) {
  if (!ActiveAndEnabled()) return;
  host::Vec3 first = mesh.VertexCount() ? mesh.Vertices()[0] : host::Vec3(0);
  if (!mesh.VertexCount() || mesh.VertexCount() != lastCount || !host::Same(first, lastVector)) {
    Outline(mesh);
    lastCount = mesh.VertexCount();
    lastVector = first;
  }
  static constexpr host::VertexField kLayout[] = {{VertexPart::Position, 3}, {VertexPart::Color, 0}, {VertexPart::Uv0, 2}};
  mesh.Fill<host::UIVertex>(kLayout, verts.vertices, std::span<const uint32_t>(verts.triangles));
}

void FastOutline::Outline(const host::Mesh& mesh) {
  verts.Clear();
  auto positions = mesh.Vertices();
  auto colors = mesh.Colors();
  auto uvs = mesh.Uvs();
  for (int index : mesh.Triangles()) {
    auto i = size_t(index);
    // Each index gets its own vertex: a quad of 4 vertices and 6 indices becomes 6 vertices,
    // numbered 0 to 5.
    verts.triangles.push_back(uint32_t(verts.vertices.size()));
    verts.vertices.push_back({positions[i], colors.empty() ? host::Color32() : colors[i], uvs.empty() ? Vec2(0) : Vec2(uvs[i])});
  }
  Vec2 d = EffectDistance();
  // One copy per diagonal: (1, -1) gives (1, -1), (1, 1), (-1, -1) and (-1, 1).
  verts.AddBeneath(std::array{d, Vec2(d.x, -d.y), Vec2(-d.x, d.y), -d}, host::ToColor32(EffectColor()), UseGraphicAlpha());
}
