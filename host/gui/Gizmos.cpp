/*
 * Collects the shapes that handlers ask for and draws them once per frame. Asking for the Drawing
 * action hooks Run into the loop; Run calls the handlers, which fill the batches, and then flushes
 * these as meshes. Lines share one batch, solid faces another, and icons have one per picture
 * because each needs its own texture. A flush empties its batch, so a shape lasts one frame unless
 * it is stated again.
 */
#include "host/gui/Gizmos.h"

#include <numbers>

#include "host/assets/BuiltIn.h"
#include "host/base/InvokeEach.h"
#include "host/draw/BuiltIn.h"
#include "host/draw/Camera.h"
#include "host/draw/Graphics.h"
#include "host/draw/Material.h"
#include "host/draw/Mesh.h"
#include "host/objects/GameObject.h"
#include "host/objects/Loop.h"

namespace host {
namespace {

struct Batch {
  struct Vertex {
    Vec3 position;
    Color32 color;
    Vec2 uv;
  };

  void Add(const Vec3& position, const Color& color, Vec2 uv = Vec2(0)) {
    indices.push_back(uint32_t(vertices.size()));
    vertices.push_back({position, ToColor32(color), uv});
  }

  void Flush() {
    static constexpr VertexField kLayout[] = {{VertexPart::Position, 3}, {VertexPart::Color, 0}, {VertexPart::Uv0, 2}};
    // An unused batch stops here, before a mesh is made for it.
    if (vertices.empty()) return;
    if (!mesh) EndWithWindow(mesh = new Mesh);
    mesh->Fill<Vertex>(kLayout, vertices, std::span<const uint32_t>(indices), topology);
    // Positions are in world space already, hence the identity matrix.
    Graphics::DrawMesh(mesh, 0, material ? material.get() : BuiltInMaterial("sprite"), Mat4(1));
    vertices.clear();
    indices.clear();
  }

  Topology topology;
  std::vector<Vertex> vertices;
  std::vector<uint32_t> indices;
  Ref<Mesh> mesh;
  Ref<Material> material;
};

Batch lines{Topology::Lines}, faces{Topology::Triangles};
std::map<std::string, Batch> icons;

void Run() {
  InvokeEach(Gizmos::Drawing());
  faces.Flush();
  lines.Flush();
  for (auto& [name, batch] : icons) batch.Flush();
}

// Bits 0, 1 and 2 of its number choose the side along x, y and z.
Vec3 Corner(const Vec3& center, const Vec3& size, int corner) {
  // Corner 5 is binary 101: high in x, low in y, high in z, so centre + size * (0.5, -0.5, 0.5).
  return center + size * (Vec3(corner & 1, corner >> 1 & 1, corner >> 2) - 0.5f);
}

}  // namespace

Action<>& Gizmos::Drawing() {
  // The static hooks Run in once, on the first call, so a program that never asks for Drawing pays
  // nothing.
  static auto* handlers = (Loop::BeforeDraw() += &Run, new Action<>);
  return *handlers;
}

Ref<GameObject>& Gizmos::Selected() {
  static Ref<GameObject> selected;
  return selected;
}

void Gizmos::Line(const Vec3& from, const Vec3& to, const Color& color) {
  lines.Add(from, color);
  lines.Add(to, color);
}

void Gizmos::WireSphere(const Vec3& center, float radius, const Color& color) {
  constexpr int kSteps = 24;
  auto point = [&](int axis, int step) {
    // Step 24 is a full turn and meets step 0, which closes the circle. The axes give circles in
    // the xy, yz and zx planes.
    float angle = float(step) * 2 * std::numbers::pi_v<float> / kSteps;
    Vec3 at = center;
    at[axis] += radius * std::cos(angle);
    at[(axis + 1) % 3] += radius * std::sin(angle);
    return at;
  };
  for (int axis = 0; axis < 3; ++axis)
    for (int step = 0; step < kSteps; ++step) Line(point(axis, step), point(axis, step + 1), color);
}

void Gizmos::WireCube(const Vec3& center, const Vec3& size, const Color& color) {
  // An edge is drawn only from its end where the axis bit is clear, so the 8 * 3 candidates leave
  // 12 edges, none twice.
  for (int corner = 0; corner < 8; ++corner)
    for (int axis : {1, 2, 4})
      if (!(corner & axis)) Line(Corner(center, size, corner), Corner(center, size, corner | axis), color);
}

void Gizmos::Cube(const Vec3& center, const Vec3& size, const Color& color) {
  constexpr int kSides[6][4] = {{0, 2, 3, 1}, {4, 5, 7, 6}, {0, 4, 6, 2}, {1, 3, 7, 5}, {0, 1, 5, 4}, {2, 6, 7, 3}};
  // Two triangles that share the diagonal from the side's first corner to its third make 6
  // vertices a side, 36 a cube.
  for (const auto& side : kSides)
    for (int i : {0, 1, 2, 0, 2, 3}) faces.Add(Corner(center, size, side[i]), color);
}

void Gizmos::Icon(const Vec3& center, const std::string& name) {
  Batch& batch = icons.try_emplace(name, Topology::Triangles).first->second;
  if (!batch.material) {
    EndWithWindow(batch.material = new Material("sprite"));
    // The ending is cut off: "Lamp.png" loads "Gizmos/Lamp". Without a dot rfind gives npos, and
    // the whole name stays.
    batch.material->SetTexture("_MainTex", BuiltIn::Load<Texture>("Gizmos/" + name.substr(0, name.rfind('.'))));
  }
  Quat facing = Camera::Main() ? Camera::Main()->transform()->Rotation() : Quat(1, 0, 0, 0);
  // Subtracting 0.5 centres the unit square, so its turn is about the given point.
  for (Vec2 uv : {Vec2(0, 0), {0, 1}, {1, 1}, {0, 0}, {1, 1}, {1, 0}}) batch.Add(center + facing * Vec3(uv - 0.5f, 0), {}, uv);
}

}  // namespace host
