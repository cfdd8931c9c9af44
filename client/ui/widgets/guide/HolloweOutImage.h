#pragma once
#include <array>

#include "host/canvas/Image.h"
#include "host/canvas/RaycastFilter.h"
#include "host/canvas/RectTransform.h"
#include "host/physics/PolygonCollider2D.h"
#include "ui/widgets/guide/LineSegment.h"

// An image with a hole of any convex outline, well inside it. Whoever changes the hole marks the vertices dirty.
class HolloweOutImage : public host::Image {
  DESCRIBE(HolloweOutImage, host::Image)

 public:
  // The hole is its points, or the source rectangle. With the last kind, only the source polygon takes pointers.
  enum class HolloweOutType { Custom, Rect, PolygonCollider2DPath };

  HolloweOutType m_HolloweOutType = HolloweOutType::Custom;
  Ref<host::RectTransform> m_UseSource_Rect;
  Ref<host::PolygonCollider2D> m_UseSource_Polygon;

  bool m_Valid() const { return m_HollowOutPoints.size() > 2; }
  host::Vec2 SizeDelta() const;
  int DynamicBorderCount() const { return int(m_HollowOutPoints.size()) + 4; }
  void ReBuildVertices();  // takes the hole from the source rectangle, as it stands now

  bool IsRaycastLocationValid(const host::Vec2& screenPoint, const host::Camera* camera) const override;
  void Fields(host::FieldList& f) override;

 protected:
  void OnPopulateMesh(host::UIMesh& mesh) override;

  std::vector<host::Vec2> m_HollowOutPoints;
  bool m_HollowAreaEnableRaycast = true;  // the hole stops pointers too

 private:
  void Connect(const host::UIMesh& mesh);
  void Triangulate(host::UIMesh& mesh);

  std::vector<LineSegment> DynamicLines;  // from the hole to the corners
  std::vector<LineSegment> FinalLines;    // these and all edges
  std::vector<std::array<int, 3>> Triangles;
};

// Lets pointers hit its object only inside a polygon: that of its object, unless another is set.
class PolygonImageRaycastFilter : public host::Component, public host::IRaycastFilter {
  DESCRIBE(PolygonImageRaycastFilter, host::Component)

 public:
  Ref<host::PolygonCollider2D> polygon;

  bool IsRaycastLocationValid(const host::Vec2& screenPoint, const host::Camera* camera) const override;
  void Fields(host::FieldList& f) override { f("polygon", polygon); }

 protected:
  void Awake() override;
};
