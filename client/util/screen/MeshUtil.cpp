/*
 * Builds flat shapes on the ground plane, such as sectors, rings and polygons, and shows them on
 * game objects; it also widens 2D lines into strips and intersects segments. The CreateMesh
 * functions fill a Shape through a Calc function, pass it to Show and, when given a colour, on to
 * Paint. Calc functions append to the caller's vectors, so indices are counted from the size found
 * on entry. OwnMesh ties each mesh made here to its objects, so that it is destroyed with the last
 * of them.
 */
#include "util/screen/MeshUtil.h"

#include <algorithm>
#include <cmath>

#include "host/base/Vectors.h"
#include "host/draw/MeshRenderer.h"
#include "host/objects/GameObject.h"
#include "util/math/MathUtil.h"

using namespace host;

namespace Utils {
namespace {

// Ends the mesh that was made for an object together with the last of its copies.
class OwnMesh : public Component {
  DESCRIBE_AS("Utils.OwnMesh", OwnMesh, Component)

 public:
  OwnMesh() { All().push_back(this); }
  ~OwnMesh() override { std::erase(All(), this); }
  void Fields(FieldList& f) override { f("mesh", mesh_); }

  void Set(Mesh* mesh) {
    // The new mesh is stored before the search, so this component no longer counts as a holder of
    // the old one. Setting the same mesh again finds itself and destroys nothing.
    const Ref<Mesh> old = std::exchange(mesh_, mesh);
    if (std::ranges::none_of(All(), [&](const OwnMesh* other) { return other->mesh_.Same(old); })) Destroy(old);
  }

 protected:
  void OnDestroyed() override {
    Set(nullptr);
    Component::OnDestroyed();
  }

 private:
  static std::vector<OwnMesh*>& All() {
    // Never deleted, as components that die late still remove themselves from it.
    static auto* all = new std::vector<OwnMesh*>;
    return *all;
  }
  Ref<Mesh> mesh_;
};

// Normals and uvs run parallel to the vertices; triangles holds three vertex indices for each
// triangle.
struct Shape {
  std::vector<Vec3> vertices, normals;
  std::vector<int> triangles;
  std::vector<Vec2> uvs;
};

MeshRenderer* Show(GameObject* obj, const Shape& shape, Material* material) {
  auto* renderer = obj->GetOrAddComponent<MeshRenderer>();
  // Without a material the renderer keeps the one it has.
  if (material) renderer->SharedMaterial(material);
  auto* mesh = new Mesh;
  mesh->Vertices(shape.vertices);
  mesh->Triangles(shape.triangles);
  mesh->Normals(shape.normals);
  mesh->Uvs(shape.uvs);
  obj->GetOrAddComponent<MeshFilter>()->SharedMesh(mesh);
  // Comes after the filter has turned to the new mesh, because this may destroy the one shown
  // before.
  obj->GetOrAddComponent<OwnMesh>()->Set(mesh);
  return renderer;
}

MeshRenderer* Paint(MeshRenderer* renderer, const Color& color) {
  if (!renderer->SharedMaterial()) {
    // Shared by all shapes without a material; each gets its own copy of it.
    static Ref<Material> plain;
    if (!plain) {
      plain = new Material("unlit");
      plain->SetInt("_Cull", 0);  // fans are wound to be seen from below
    }
    renderer->SharedMaterial(plain);
  }
  // Colours the renderer's own copy, so other shapes with the same shared material keep their
  // colour.
  renderer->Material()->SetColor("_Color", color);
  return renderer;
}

void Dress(std::span<const Vec3> vertices, std::vector<Vec3>& normals, std::vector<Vec2>& uvs) {
  for (const Vec3& v : vertices) {
    normals.emplace_back(0, 1, 0);
    // The texture is laid on by position, so it keeps its scale whatever the size of the shape.
    uvs.emplace_back(v.x, v.z);
  }
}

// Triangles from vertex `first`, the middle, to each two neighbours behind it.
void Fan(int first, int end, std::vector<int>& triangles) {
  // With first 0 and end 4 this gives (1, 0, 2) and (2, 0, 3). The order decides which side is
  // seen.
  for (int i = first + 1; i + 1 < end; ++i) triangles.insert(triangles.end(), {i, first, i + 1});
}

bool Strip(std::span<const Vec2> line, float width, std::vector<Vec2>& vertices, std::vector<int>& triangles,
           std::vector<Vec2>& uvs, const Vec2 (&corners)[4]) {
  if (!MeshUtil::CalcPointToLineVertices(line, width, vertices)) return false;
  // The start is worked out after the new vertices were added, so earlier ones in the vector stay
  // untouched.
  int count = int(line.size()) * 2, first = int(vertices.size()) - count;
  for (int i = 0; i < count; ++i) {
    // Neighbouring triangles share an edge: two line points give four vertices and the triangles
    // (0, 1, 2) and (1, 2, 3).
    if (i > 0 && i + 1 < count) triangles.insert(triangles.end(), {first + i - 1, first + i, first + i + 1});
    uvs.push_back(corners[i % 4]);
  }
  return true;
}

}  // namespace

MeshRenderer* MeshUtil::CreateMesh(GameObject* obj, float radius, float angle, Material* material) {
  Shape s;
  CalcSphere(radius, angle, s.vertices, s.triangles, s.normals, s.uvs);
  return Show(obj, s, material);
}
MeshRenderer* MeshUtil::CreateMesh(GameObject* obj, float minRadius, float maxRadius, float angle, Material* material) {
  Shape s;
  CalcCircular(minRadius, maxRadius, angle, s.vertices, s.triangles, s.normals, s.uvs);
  return Show(obj, s, material);
}
MeshRenderer* MeshUtil::CreateMesh(GameObject* obj, std::span<const Vec3> points, Material* material) {
  Shape s;
  CalcCube(points, s.vertices, s.triangles, s.normals, s.uvs);
  return Show(obj, s, material);
}
MeshRenderer* MeshUtil::CreateMesh(GameObject* obj, const Rect& rect, Material* material) {
  // Goes round the border, as the fan joins neighbouring corners. The rectangle's y becomes z.
  const Vec3 corners[] = {{rect.x, 0, rect.y}, {rect.x, 0, rect.yMax()}, {rect.xMax(), 0, rect.yMax()}, {rect.xMax(), 0, rect.y}};
  return CreateMesh(obj, corners, material);
}
MeshRenderer* MeshUtil::CreateMesh(GameObject* obj, float radius, float angle, const Color& clr) {
  return Paint(CreateMesh(obj, radius, angle), clr);
}
MeshRenderer* MeshUtil::CreateMesh(GameObject* obj, float minRadius, float maxRadius, float angle, const Color& clr) {
  return Paint(CreateMesh(obj, minRadius, maxRadius, angle), clr);
}
MeshRenderer* MeshUtil::CreateMesh(GameObject* obj, std::span<const Vec3> points, const Color& clr) {
  return Paint(CreateMesh(obj, points), clr);
}

void MeshUtil::GetVertices(float radius, float angle, std::vector<Vec3>& vertices, int avg) {
  float half = angle / 2;
  // Rounds up, so the last step may be shorter. An angle of 45 with avg 10 gives 5 steps and 6
  // vertices, from -22.5 through 17.5 and then 22.5 instead of 27.5. avg must not be 0.
  int steps = (int(angle) + avg - 1) / avg;
  for (int m = 0; m <= steps; ++m) {
    float yaw = glm::radians(std::min(half, float(m * avg) - half));
    // Yaw 0 points along z, so the arc lies evenly to both sides of it.
    vertices.emplace_back(radius * std::sin(yaw), 0, radius * std::cos(yaw));
  }
}

void MeshUtil::CalcSphere(float radius, float angle, std::vector<Vec3>& vertices, std::vector<int>& triangles,
                          std::vector<Vec3>& normals, std::vector<Vec2>& uvs, int avg) {
  size_t first = vertices.size();
  // The middle goes in first, because Fan takes the first vertex as the centre.
  vertices.emplace_back(0);
  GetVertices(radius, angle, vertices, avg);
  Fan(int(first), int(vertices.size()), triangles);
  Dress(std::span(vertices).subspan(first), normals, uvs);
}

void MeshUtil::CalcCircular(float minRadius, float maxRadius, float angle, std::vector<Vec3>& vertices, std::vector<int>& triangles,
                            std::vector<Vec3>& normals, std::vector<Vec2>& uvs, int avg) {
  size_t first = vertices.size();
  GetVertices(minRadius, angle, vertices, avg);
  int inner = int(first), outer = int(vertices.size());
  GetVertices(maxRadius, angle, vertices, avg);
  // Both arcs have the same number of vertices, the inner one first. With 6 on each and first at
  // 0, inner runs from 0 to 4 beside outer from 6 to 10, which makes 5 quads of two triangles.
  for (; inner + 1 < int(first) + (int(vertices.size()) - int(first)) / 2; ++inner, ++outer)
    triangles.insert(triangles.end(), {inner, outer, inner + 1, outer, outer + 1, inner + 1});
  Dress(std::span(vertices).subspan(first), normals, uvs);
}

void MeshUtil::CalcCube(std::span<const Vec3> points, std::vector<Vec3>& vertices, std::vector<int>& triangles,
                        std::vector<Vec3>& normals, std::vector<Vec2>& uvs) {
  size_t first = vertices.size();
  if (points.empty()) return;
  // Three points are used as they stand, with their heights and in their order. Other counts are
  // flattened to height 0 and fanned around their average, so the outline must be visible from
  // there in full or triangles overlap.
  if (points.size() == 3) {
    vertices.insert(vertices.end(), points.begin(), points.end());
    for (int i = 0; i < 3; ++i) triangles.push_back(int(first) + i);
  } else {
    Vec3 middle(0);
    for (const Vec3& point : points) middle += Vec3(point.x, 0, point.z) / float(points.size());
    vertices.push_back(middle);
    // Goes one past the end to repeat the first point and close the outline. Four points give 6
    // vertices with the middle, and 4 triangles.
    for (size_t i = 0; i <= points.size(); ++i) {
      const Vec3& point = points[i % points.size()];
      vertices.emplace_back(point.x, 0, point.z);
    }
    Fan(int(first), int(vertices.size()), triangles);
  }
  Dress(std::span(vertices).subspan(first), normals, uvs);
}

bool MeshUtil::CalcPointToLineVertices(std::span<const Vec2> line, float width, std::vector<Vec2>& vertices) {
  if (line.size() < 2) return false;
  auto direction = [&](size_t from) { return Vec2(host::Normalized(Vec3(line[from + 1] - line[from], 0))); };
  size_t last = line.size() - 1;
  for (size_t i = 0; i <= last; ++i) {
    // The first and last points have one stretch only and use it for both directions, which makes
    // the side plain `left`.
    Vec2 before = direction(i ? i - 1 : 0), behind = direction(i < last ? i : last - 1);
    // At the corner of (0,0), (1,0), (1,1) the two lefts are (0,1) and (-1,0), meet is 1 and side
    // is (-1,1). A width of 2 puts the borders at (0,1) and (2,-1). The limit of 0.1 keeps sharp
    // corners below about 4.5 half widths.
    Vec2 left(-behind.y, behind.x), side = left, leftBefore(-before.y, before.x);
    // Where the borders of both stretches meet; a hairpin has no such corner.
    if (float meet = 1 + glm::dot(left, leftBefore); meet > 0.1f) side = (left + leftBefore) / meet;
    vertices.push_back(line[i] + side * (width / 2));
    vertices.push_back(line[i] - side * (width / 2));
  }
  return true;
}

bool MeshUtil::CalcVerticesScaleRectangle(std::span<const Vec2> line, float width, std::vector<Vec2>& vertices,
                                          std::vector<int>& triangles) {
  if (!CalcPointToLineVertices(line, width, vertices)) return false;
  // The indices wrap round the new vertices: with four of them the first triangle is (3, 0, 1) and
  // the last (2, 3, 0).
  int count = int(line.size()) * 2, first = int(vertices.size()) - count;
  for (int i = 0; i < count; ++i)
    triangles.insert(triangles.end(), {first + (i + count - 1) % count, first + i, first + (i + 1) % count});
  return true;
}

bool MeshUtil::CalcVerticesScaleCurve(std::span<const Vec2> line, float width, std::vector<Vec2>& vertices,
                                      std::vector<int>& triangles, std::vector<Vec2>& uvs) {
  // The four corners serve two line points, left border before right, and then repeat. So u swings
  // between 0 and -1 from point to point.
  return Strip(line, width, vertices, triangles, uvs, {{0, -1}, {0, 0}, {-1, -1}, {-1, 0}});
}
bool MeshUtil::CalcVerticesScaleCurveByUI(std::span<const Vec2> line, float width, std::vector<Vec2>& vertices,
                                          std::vector<int>& triangles, std::vector<Vec2>& uvs) {
  return Strip(line, width, vertices, triangles, uvs, {{0, 1}, {0, 0}, {1, 1}, {1, 0}});
}

bool MeshUtil::TryGetIntersectPoint(const Vec3& a, const Vec3& b, const Vec3& c, const Vec3& d, Vec3& intersectPos) {
  // Set first, so the result is zero whenever false is returned.
  intersectPos = Vec3(0);
  Vec3 ab = b - a, cd = d - c, across = glm::cross(ab, cd);
  if (std::abs(glm::dot(ab, glm::cross(a - c, cd))) > 0.000001f) return false;  // not in one plane
  if (glm::dot(across, across) <= 0.000001f) return false;                      // side by side
  // Negative when p and q lie on opposite sides of the line.
  auto sides = [](const Vec3& line, const Vec3& p, const Vec3& q) { return glm::dot(glm::cross(line, p), glm::cross(line, q)); };
  // Each segment must have the other's ends strictly on both sides, so merely touching at an end
  // doesn't count.
  if (sides(ab, c - a, d - a) >= 0 || sides(cd, a - c, b - c) >= 0) return false;
  // For a (0,0,0), b (2,0,0), c (1,0,-1) and d (1,0,1) the factor is 8 / 16 = 0.5, which gives
  // (1,0,0). The check for parallel lines above keeps the divisor from being zero.
  intersectPos = a + ab * (glm::dot(glm::cross(c - a, cd), across) / glm::dot(across, across));
  return true;
}

}  // namespace Utils
