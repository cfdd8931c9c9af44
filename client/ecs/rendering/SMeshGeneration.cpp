// Flat marks for the ground. They lie around the origin and face up; each shape is made once and then shared.
#include <map>
#include <numbers>

#include "ecs/rendering/CMeshRenderer.h"
#include "ecs/rendering/RenderComponents.h"
#include "ecs/world/Math.h"
#include "ecs/world/Systems.h"
#include "engine/core/D.h"
#include "host/base/Numbers.h"
#include "host/draw/Mesh.h"

namespace ECS {
namespace {

using enum CCreateMesh::EMeshType;
// The second is the inverse of the first, and KeyOf divides by the same 5. Change all three
// together, or sectors with different numbers of segments would share a key.
constexpr float AngleStep = 5, InvAngleStep = 0.2f;

// MeshFor describes these to the mesh with kFormat, so the fields must stay in that order: three
// floats of position, then two of texture.
struct Vertex {
  Vec3 Position;
  Vec2 TexCoord0;
};

struct Shape {
  std::vector<Vertex> vertices;
  std::vector<uint16_t> indices;

  void Add(std::initializer_list<int> more) { indices.insert(indices.end(), more.begin(), more.end()); }
  // Joins each pair of vertices to the next pair.
  Shape& AsStrip() {
    // Four vertices give the triangles 0 1 2 and 1 3 2; fewer than four give none.
    for (int k = 0; k + 3 < std::ssize(vertices); k += 2) Add({k, k + 1, k + 2, k + 1, k + 3, k + 2});
    return *this;
  }
};

// Around +z, in whole steps from its right end.
struct Sector {
  // The order of the arguments matters for NaN: min(360, NaN) is 360, so it becomes a full circle
  // of 72 segments, as in KeyOf. A part of a step is cut off: 92 degrees give 18 segments.
  explicit Sector(float degrees) : degrees(degrees), segments(int(std::max(0.0f, std::min(360.0f, degrees)) * InvAngleStep)) {}

  // Up to a half circle fills the whole texture.
  Vertex At(int step, float radius, float inTexture) const {
    // For 90 degrees it runs from 45 to 135, with +z at 90 in the middle. For 92 it runs from 44
    // to 134, as the cut part is missing at the left end.
    double angle = glm::radians(90 - double(std::isnan(degrees) ? 360 : degrees) / 2 + step * double(AngleStep));
    Vec2 way(std::cos(angle), std::sin(angle)), uv = way * inTexture;
    return {{way.x * radius, 0, way.y * radius}, {uv.x * 0.5f + 0.5f, degrees < 181 ? uv.y : uv.y * 0.5f + 0.5f}};
  }

  float degrees;
  int segments;
};

Shape MakeRect() {
  return Shape{{{{-0.5f, 0, 0.5f}, {0, 1}}, {{0.5f, 0, 0.5f}, {1, 1}}, {{-0.5f, 0, -0.5f}, {0, 0}}, {{0.5f, 0, -0.5f}, {1, 0}}}}
      .AsStrip();
}

// Vertex 0 is the centre. The rim has one vertex more than segments, so a full circle has 74
// vertices, its first and last at one place. Steps turn anticlockwise seen from above, hence i + 2
// before i + 1 to wind clockwise like the strips.
Shape MakeCircle(Sector sector) {
  Shape shape{{sector.At(0, 0, 0)}};
  for (int i = 0; i <= sector.segments; ++i) shape.vertices.push_back(sector.At(i, 1, 1));
  for (int i = 0; i < sector.segments; ++i) shape.Add({0, i + 2, i + 1});
  return shape;
}

Shape MakeRing(Sector sector, float outer, float inner) {
  Shape shape;
  for (int i = 0; i <= sector.segments; ++i) {
    shape.vertices.push_back(sector.At(i, outer, 1));
    // The inner edge takes the texture from where a full disc would have it: radii 4 and 3 give
    // 0.75. An outer radius near zero would spoil the division, so 1 stands in.
    shape.vertices.push_back(sector.At(i, inner, outer > Math::Epsilon ? inner / outer : 1));
  }
  return shape.AsStrip();
}

// Its ends keep the texture's proportions, and its middle stretches.
Shape MakeStrip(float width, float length, float lowV, float highV) {
  // With width 2, length 10 and bounds 0.25 and 0.75, the rows lie at z 5, 4.5, -4.5 and -5.
  // Across, the strip is one unit wide, because Fit scales x by the width but leaves z alone.
  float half = length / 2;
  Shape shape;
  for (Vec2 row :
       {Vec2(half, 1), Vec2(half - width * Math::Saturate(1 - highV), highV), Vec2(lowV * width - half, lowV), Vec2(-half, 0)})
    for (float u : {0.0f, 1.0f}) shape.vertices.push_back({{u - 0.5f, 0, row.x}, {u, row.y}});
  return shape.AsStrip();
}

// A ragged oval with a hole; u runs outwards and v around. It is wound the other way than the rest.
Shape MakePatch() {
  constexpr int kRings = 6, kColumns = 61;
  Shape shape;
  for (int ring = 0; ring < kRings; ++ring) {
    for (int column = 0; column < kColumns; ++column) {
      Vec2 uv(float(ring) / (kRings - 1), float(column) / (kColumns - 1));
      // The last column lies on the first but has v = 1 instead of 0, so the texture closes
      // without running backwards. The outer edge swings between 0.94 and 1 of its size ten times
      // around.
      float angle = uv.y * 2 * std::numbers::pi_v<float>, ragged = 0.97f + 0.03f * std::cos(10 * angle);
      Vec3 way(std::cos(angle), 0, std::sin(angle));
      shape.vertices.push_back({glm::mix(way * 0.3f, way * Vec3(1.9f, 0, 2.85f) * ragged, uv.x), uv});
      // Each vertex past the first ring and column closes the cell behind it. The first is k = 62,
      // with the triangles 0 61 62 and 0 62 1.
      if (int k = ring * kColumns + column; ring > 0 && column > 0)
        shape.Add({k - kColumns - 1, k - 1, k, k - kColumns - 1, k, k - kColumns});
    }
  }
  return shape;
}

using Key = std::array<int32_t, 5>;

// The first request of a key decides its shape.
std::optional<Key> KeyOf(const CCreateMesh& request) {
  using host::Truncate;
  const Vec4& p = request.Params;
  // Whole division, to agree with the segments of Sector: 91 and 94 degrees both give 18 and share
  // a mesh.
  int32_t kind = int32_t(request.MeshType), steps = Truncate(std::isnan(p.y) ? 360 : p.y) / 5;
  switch (request.MeshType) {
    case Rect:
    case CustomMesh1: return Key{kind};
    // The radius isn't part of the key, since the circle is made with radius 1 and Fit scales it.
    // A ring is made at its real size, so both its radii count.
    case Circle: return Key{kind, steps};
    case Ring: return Key{kind, steps, Truncate(p.x * 10), Truncate(p.z * 10)};
    // Sizes count in tenths and texture bounds in hundredths, so widths of 1.52 and 1.57 share a
    // mesh.
    case V3Grid: return Key{kind, Truncate(p.x * 10), Truncate(p.y * 10), Truncate(p.z * 100), Truncate(p.w * 100)};
    default: return std::nullopt;
  }
}

Shape ShapeOf(const CCreateMesh& request) {
  const Vec4& p = request.Params;
  switch (request.MeshType) {
    case Rect: return MakeRect();
    case Circle: return MakeCircle(Sector(p.y));
    case Ring: return MakeRing(Sector(p.y), p.x, p.z);
    case V3Grid: return MakeStrip(p.x, p.y, p.z, p.w);
    default: return MakePatch();
  }
}

}  // namespace

class SMeshGeneration : public System {
  void OnCreate() override { mQuery = WakeFor(QueryDesc().All<CCreateMesh>()); }

  void OnDestroy() override {
    for (auto& [key, mesh] : mMeshes) host::DestroyNow(mesh);
  }

  void OnUpdate() override {
    // The entities are listed beforehand because the loop adds and removes components, which
    // changes what the query matches. An entity without a material keeps its CCreateMesh and comes
    // up again in a later update; its mesh is then found in mMeshes.
    mQuery.ToEntityArray(asking_);
    for (Entity entity : asking_) {
      CCreateMesh request = Entities().Read<CCreateMesh>(entity);
      host::Mesh* mesh = MeshFor(request);
      Fit(entity, request);
      // It waits for its material.
      if (!Entities().HasComponent<CMeshRenderer>(entity)) continue;
      CMeshRenderer renderer = Entities().GetSharedComponentData<CMeshRenderer>(entity);
      if (!renderer.SharedMaterials) continue;
      renderer.SharedMesh = mesh;
      renderer.UpdateMesh();
      Entities().SetSharedComponentData(entity, renderer);
      Entities().AddComponentData(entity, CBounds::Create({}, request.CalcRadius(), 0));
      Entities().RemoveComponent<CCreateMesh>(entity);
    }
  }

  host::Mesh* MeshFor(const CCreateMesh& request) {
    static constexpr host::VertexField kFormat[] = {{host::VertexPart::Position, 3}, {host::VertexPart::Uv0, 2}};
    std::optional<Key> key = KeyOf(request);
    if (!key) return VlkGame::D::Error("Unsupport CreateMeshType: {0}", request.MeshType), nullptr;
    // This refers to the map's own entry, so the assignment below stores the mesh for later
    // requests with the same key.
    Ref<host::Mesh>& mesh = mMeshes[*key];
    if (mesh) return mesh;
    const Shape shape = ShapeOf(request);
    mesh = new host::Mesh;
    mesh->Fill(kFormat, std::span(shape.vertices), shape.indices);
    return mesh;
  }

  // Brings the shared shape to the size asked for. A Rect with 4 and 2 is scaled by 4, 1, 2, its
  // second number going to z; a Ring keeps 1.
  void Fit(Entity entity, const CCreateMesh& request) {
    auto kind = request.MeshType;
    if (kind == Rect || kind == V3Grid)
      Entities().AddComponentData(entity, NonUniformScale{{request.Params.x, 1, kind == Rect ? request.Params.y : 1}});
    else Entities().AddComponentData(entity, Scale{kind == Circle || kind == CustomMesh1 ? request.Params.x : 1});
  }

  Query mQuery;
  std::map<Key, Ref<host::Mesh>> mMeshes;
  std::vector<Entity> asking_;
};
REGISTER_SYSTEM(SMeshGeneration, .group = "EndInitSystemGroup", .after = {"SAssetConversion"});

}  // namespace ECS
