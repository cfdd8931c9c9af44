/*
 * Pins down the grid walk, the overlap rules of ground shapes, the frustum's distances and the
 * colours of territory ids, mostly at values on either side of a limit.
 */
#include "host/draw/Camera.h"
#include "host/objects/GameObject.h"
#include "worldmap/scene/geometry/BreshenhamUtils.h"
#include "worldmap/scene/geometry/Frustum.h"
#include "worldmap/scene/geometry/Ranges.h"

using namespace Velkin::BigSceneFx;

namespace {

TEST(Geometry, ALineWalksTheGrid) {
  using Cells = std::vector<Int2>;
  EXPECT_EQ(BreshenhamUtils::DrawLine(0, 0, 4, 2), (Cells{{0, 0}, {0, 1}, {1, 1}, {2, 2}, {3, 2}, {4, 2}}));
  // The y axis leads and x never steps, so the first pass adds the start again.
  EXPECT_EQ(BreshenhamUtils::DrawLine(0, 0, 0, -2), (Cells{{0, 0}, {0, 0}, {0, -1}, {0, -2}}));
  EXPECT_EQ(BreshenhamUtils::DrawLine(3, 3, 3, 3), (Cells{{3, 3}}));
}

TEST(Geometry, ShapesOnTheGround) {
  RectRange rect{{0, 0}, {10, 10}};
  // The boxes' heights, 50 to 60 and 0, play no part; only x and z count.
  EXPECT_TRUE(rect.Contains({{4, 50, 4}, {6, 60, 6}}) && !rect.Contains({{4, 0, 11}, {6, 0, 12}}));
  EXPECT_TRUE(rect.Overlaps({{10, 10}, {12, 12}}) && !rect.Overlaps({{10.1f, 0}, {12, 12}}));
  auto circle = CircleRange::Create({0, 99, 0}, 5);
  // Heights 99 and -7 are dropped: the centres lie 8 apart, just the sum of the radii, 5 + 3.
  EXPECT_TRUE(circle.Overlaps(BoundingSphere{{0, -7, 8}, 3}) && !circle.Overlaps({0, 8.1f}, 3));
  // A circle of radius 3 fits while its centre is at most 5 - 3 = 2 away; an error of 1 stretches
  // that to 3.
  EXPECT_TRUE(circle.Contains({{2, 0}, 3}) && !circle.Contains({{3, 0}, 3}) && circle.ContainsWithError({{3, 0}, 3}, 1));
  // Larger than the circle itself, so it is refused before the error counts.
  EXPECT_FALSE(circle.ContainsWithError({{0, 0}, 5.5f}, 2));
}

TEST(Geometry, AFrustumMeasuresInWorldUnits) {
  auto* camera = host::GameObject::Create("camera")->AddComponent<host::Camera>();
  camera->FieldOfView(90);
  camera->NearClip(1);
  camera->FarClip(100);
  camera->transform()->Position({0, 0, -10});
  Frustum frustum;
  Frustum::GetCameraFrustum(*camera, frustum);
  // The upper plane is 2.83 from (0, 14, 0).
  for (auto [center, radius, result] :
       {std::tuple{Vec3(0), 1.f, 1}, {{0, 14, 0}, 2.8f, 0}, {{0, 14, 0}, 2.9f, 2}, {{0, 0, -12}, 2.f, 0}, {{0, 0, 89.5f}, 1.f, 2}})
    EXPECT_EQ(frustum.Inside(center, radius), result) << center.y << " " << center.z << " " << radius;
  // The largest extent, 3, serves as radius and exceeds the distance of 2.83, though the box's own
  // height of 1 would not.
  EXPECT_EQ(frustum.Inside(host::Bounds{{0, 14, 0}, {3, 1, 1}}), 2);
  host::DestroyNow(camera->gameObject());
  host::RunDestroys();
}

TEST(Geometry, EachRegionHasItsColour) {
  EXPECT_EQ(Const::GetTerritoryColorById(1), (host::Color32{141, 6, 0, 255}));
  for (int id : {0, 1, 77, 10000}) EXPECT_EQ(Const::GetTerritoryIdByColor(Const::GetTerritoryColorById(id)), id);
  // One step beyond either end of the ids gives opaque black.
  for (int id : {-1, 10001}) EXPECT_EQ(Const::GetTerritoryColorById(id), (host::Color32{0, 0, 0, 255}));
}

}  // namespace
