/*
 * Cuts a polygon out of an image by joining its points to the rectangle's corners and filling the
 * triangles between. OnPopulateMesh lays down the vertices, Connect makes DynamicLines and
 * FinalLines from them, and Triangulate reads both, so that order is fixed. Drawing doesn't call
 * ReBuildVertices: after the source rectangle has moved, call it before marking the vertices
 * dirty. Raycasts are answered from the points, the source rectangle or the source polygon,
 * depending on the type.
 */
#include "ui/widgets/guide/HolloweOutImage.h"

#include "engine/core/D.h"
#include "host/objects/GameObject.h"

using host::Vec2;

REGISTER(HolloweOutImage);
REGISTER(PolygonImageRaycastFilter);

namespace {

constexpr int kCorners = 4;  // the first vertices; the hole's follow

LineSegment Edge(const host::UIMesh& mesh, int from, int to) {
  return {Vec2(mesh.vertices[size_t(from)].position), Vec2(mesh.vertices[size_t(to)].position), from, to};
}

// Projects the screen point onto the plane of the rectangle and tests the world x and y against
// the collider. No plane, or a point that doesn't project onto it, counts as a miss.
bool Hits(const host::PolygonCollider2D& polygon, const host::RectTransform* plane, const Vec2& screen,
          const host::Camera* camera) {
  host::Vec3 world;
  return plane && plane->ScreenToWorld(screen, camera, world) && polygon.OverlapPoint(Vec2(world));
}

}  // namespace

Vec2 HolloweOutImage::SizeDelta() const { return rectTransform()->Size(); }

void HolloweOutImage::ReBuildVertices() {
  if (m_HolloweOutType != HolloweOutType::Rect || !m_UseSource_Rect) return;
  m_HollowOutPoints.clear();
  // The points are kept in local space, like the corners that OnPopulateMesh puts before them.
  for (const host::Vec3& corner : m_UseSource_Rect->WorldCorners())
    m_HollowOutPoints.emplace_back(transform()->InverseTransformPoint(corner));
}

void HolloweOutImage::OnPopulateMesh(host::UIMesh& mesh) {
  // Fewer than three points enclose no area, so the image is drawn whole.
  if (!m_Valid()) return Image::OnPopulateMesh(mesh);
  auto add = [&](const Vec2& point) { mesh.vertices.push_back({{point, 0}, host::ToColor32(Color()), point}); };
  for (const host::Vec3& corner : rectTransform()->LocalCorners()) add(Vec2(corner));
  for (const Vec2& point : m_HollowOutPoints) add(point);
  Connect(mesh);
  Triangulate(mesh);
}

// Each point of the hole with each corner that it can see.
void HolloweOutImage::Connect(const host::UIMesh& mesh) {
  int count = DynamicBorderCount();
  DynamicLines.clear();
  FinalLines.clear();
  // The last point links back to the first: four points have the indices 4 to 7 and give 4-5, 5-6,
  // 6-7 and 7-4. These edges go in first, so that no line to a corner can run through the hole.
  for (int i = kCorners; i < count; ++i) FinalLines.push_back(Edge(mesh, i, i + 1 < count ? i + 1 : kCorners));
  for (int i = kCorners; i < count; ++i)
    for (int corner = 0; corner < kCorners && int(DynamicLines.size()) < count; ++corner)
      if (LineSegment line = Edge(mesh, i, corner); !line.IsIntersect(FinalLines)) {
        DynamicLines.push_back(line);
        // Later candidates are tested against this line too, which keeps the accepted lines from
        // crossing one another.
        FinalLines.push_back(line);
      }
  for (int i = 0; i < kCorners; ++i) FinalLines.push_back(Edge(mesh, i, (i + 1) % kCorners));
}

// Three lines between three vertices are a triangle.
void HolloweOutImage::Triangulate(host::UIMesh& mesh) {
  Triangles.clear();
  auto at = [&](int vertex) { return Vec2(mesh.vertices[size_t(vertex)].position); };
  for (const LineSegment& first : DynamicLines)
    for (const LineSegment& second : FinalLines) {
      // Goes on only if the two lines share exactly one vertex: 4-0 and 4-5 do, and give the
      // corners 4, 0 and 5.
      if (first.ContainIndex(second.StartIndex) == first.ContainIndex(second.EndIndex) || first == second) continue;
      std::array corners{first.StartIndex, first.EndIndex,
                         first.ContainIndex(second.StartIndex) ? second.EndIndex : second.StartIndex};
      auto closes = [&](const LineSegment& third) {
        return std::ranges::count_if(corners, [&](int i) { return third.ContainIndex(i); }) == 2 && third != first &&
               third != second;
      };
      // Skipping the first hole edge loses no triangle: one that lies on it is found with that
      // edge as `second` and a line to a corner closing it.
      if (std::none_of(FinalLines.begin() + 1, FinalLines.end(), closes)) continue;
      // Sorting gives the same three vertices one order, whichever lines they were found by;
      // without it the duplicate test below would miss repeats.
      std::ranges::sort(corners, std::greater());
      // Swaps a left turn, so that all triangles wind the same way.
      if (LineSegment::Cross(at(corners[0]), at(corners[1]), at(corners[2])) >= 0) std::swap(corners[1], corners[2]);
      if (std::ranges::count(Triangles, corners)) continue;
      // A point that sees all corners makes one with the far edge too, around the rest of the hole.
      const Vec2 outline[] = {at(corners[0]), at(corners[1]), at(corners[2])};
      auto within = [&](int i) { return !std::ranges::count(corners, i) && host::InsidePolygon(outline, at(i)); };
      bool around = false;
      for (int i = kCorners; i < DynamicBorderCount(); ++i) around |= within(i);
      if (around) continue;
      Triangles.push_back(corners);
      mesh.triangles.insert(mesh.triangles.end(), corners.begin(), corners.end());
      // A ring between n points and four corners takes n + 4 triangles, so four points are done at
      // eight.
      if (int(Triangles.size()) == DynamicBorderCount()) return;
    }
}

bool HolloweOutImage::IsRaycastLocationValid(const Vec2& screenPoint, const host::Camera* camera) const {
  // The outline must have three points for the other two types as well; until then the plain image
  // test decides.
  if (m_HollowAreaEnableRaycast || !m_Valid()) return Image::IsRaycastLocationValid(screenPoint, camera);
  if (m_HolloweOutType == HolloweOutType::Rect) return m_UseSource_Rect && !m_UseSource_Rect->Contains(screenPoint, camera);
  if (m_HolloweOutType == HolloweOutType::PolygonCollider2DPath)
    return m_UseSource_Polygon && Hits(*m_UseSource_Polygon, rectTransform(), screenPoint, camera);
  Vec2 point;
  return rectTransform()->ScreenToLocal(screenPoint, camera, point) && !host::InsidePolygon(m_HollowOutPoints, point);
}

void HolloweOutImage::Fields(host::FieldList& f) {
  Image::Fields(f);
  f("holloweOutType", m_HolloweOutType);
  f("sourceRect", m_UseSource_Rect);
  f("sourcePolygon", m_UseSource_Polygon);
  f("hollowOutPoints", m_HollowOutPoints);
  f("hollowAreaEnableRaycast", m_HollowAreaEnableRaycast);
}

void PolygonImageRaycastFilter::Awake() {
  if (!polygon) polygon = GetComponent<host::PolygonCollider2D>();
}
// With no polygon set and none found in Awake, each test logs an error and the object can't be
// hit.
bool PolygonImageRaycastFilter::IsRaycastLocationValid(const Vec2& screenPoint, const host::Camera* camera) const {
  if (polygon) return Hits(*polygon, transform()->rectTransform(), screenPoint, camera);
  VlkGame::D::Error(Name() + "未添加PolygonCollider2D组件！");
  return false;
}
