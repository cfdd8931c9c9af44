/*
 * Checks the shape builders on plain lists, with counts and indices worked out by hand, and then
 * what needs a window: drawing, statistics, the lifetime of meshes and the mask texture. The
 * second group runs on a fixture that opens a small off-screen window for each test and empties
 * the scenes afterwards. The builders append, so a list that goes through two calls is compared as
 * a whole, with the first result in front.
 */
#include "util/screen/MeshUtil.h"

#include "host/animation/SkinnedMeshRenderer.h"
#include "host/draw/Camera.h"
#include "host/draw/Graphics.h"
#include "host/draw/MeshRenderer.h"
#include "host/objects/GameObject.h"
#include "host/objects/Scene.h"
#include "host/window/Window.h"
#include "util/SysUtil.h"
#include "util/math/MathUtil.h"
#include "util/screen/RenderStatsAgent.h"
#include "util/screen/ScreenCaptureUtil.h"

using namespace host;
using Utils::MeshUtil;

namespace {

struct Shape {
  std::vector<Vec3> vertices, normals;
  std::vector<int> triangles;
  std::vector<Vec2> uvs;
};

TEST(MeshUtil, BuildsFlatShapes) {
  std::vector<Vec3> arc;
  // 95 degrees in steps of 10 are nine whole steps and one of 5, so 11 points. The last must lie
  // exactly on the edge, at 95 / 2 = 47.5 degrees from the z axis.
  MeshUtil::GetVertices(2, 95, arc);
  EXPECT_EQ(arc.size(), 11u);
  EXPECT_LT(glm::distance(arc.back(), 2.0f * Vec3(std::sin(glm::radians(47.5f)), 0, std::cos(glm::radians(47.5f)))), 1e-5f);

  Shape s;
  MeshUtil::CalcSphere(1, 90, s.vertices, s.triangles, s.normals, s.uvs);
  // The centre and 10 points of the arc. The 9 gaps between them make 9 triangles, or 27 indices,
  // each with the centre, vertex 0, in it.
  EXPECT_EQ(s.vertices.size(), 11u);
  EXPECT_EQ(s.triangles.size(), 27u);
  EXPECT_EQ(std::vector(s.triangles.end() - 3, s.triangles.end()), (std::vector<int>{9, 0, 10}));
  MeshUtil::CalcCircular(1, 2, 90, s.vertices, s.triangles, s.normals, s.uvs);  // behind the first one
  // The band adds two arcs of 10 points to the 11 vertices already there, and two triangles for
  // each of 9 gaps. Its indices must start at 11: one arc is 11 to 20, the other 21 to 30, and the
  // last gap lies between 19, 20, 29 and 30.
  EXPECT_EQ(s.vertices.size(), 31u);
  EXPECT_EQ(s.triangles.size(), 27u + 54u);
  EXPECT_EQ(std::vector(s.triangles.end() - 6, s.triangles.end()), (std::vector<int>{19, 29, 20, 29, 30, 20}));
  EXPECT_TRUE(s.normals.size() == 31 && s.uvs.size() == 31);

  Shape square;
  MeshUtil::CalcCube(std::vector<Vec3>{{0, 0, 0}, {0, 5, 2}, {2, 0, 2}, {2, 0, 0}}, square.vertices, square.triangles,
                     square.normals, square.uvs);
  // The middle of the points comes first, then the points with y set to 0, then the first one
  // again to close the ring: four triangles around vertex 0.
  EXPECT_EQ(square.vertices, (std::vector<Vec3>{{1, 0, 1}, {0, 0, 0}, {0, 0, 2}, {2, 0, 2}, {2, 0, 0}, {0, 0, 0}}));
  EXPECT_EQ(square.triangles.size(), 12u);
}

TEST(MeshUtil, BandsFollowTheirLine) {
  std::vector<Vec2> vertices, uvs;
  std::vector<int> triangles;
  EXPECT_FALSE(MeshUtil::CalcVerticesScaleCurve(std::vector<Vec2>{{0, 0}}, 2, vertices, triangles, uvs));
  EXPECT_TRUE(MeshUtil::CalcVerticesScaleCurve(std::vector<Vec2>{{0, 0}, {10, 0}, {10, 10}}, 2, vertices, triangles, uvs));
  // At the corner (10, 0) both vertices lie on the diagonal, at (9, 1) and (11, -1), which keeps
  // the band 2 wide on both sides of the bend. The exact match also shows that the refused call
  // before left nothing in the lists.
  EXPECT_EQ(vertices, (std::vector<Vec2>{{0, 1}, {0, -1}, {9, 1}, {11, -1}, {9, 10}, {11, 10}}));
  EXPECT_EQ(triangles, (std::vector<int>{0, 1, 2, 1, 2, 3, 2, 3, 4, 3, 4, 5}));
  vertices.clear();
  triangles.clear();
  EXPECT_TRUE(MeshUtil::CalcVerticesScaleRectangle(std::vector<Vec2>{{0, 0}, {10, 0}, {0, 0}}, 2, vertices, triangles));
  // Three edges, the closing one included, with two triangles each.
  EXPECT_EQ(triangles.size(), 18u);
  for (const Vec2& v : vertices) EXPECT_LT(glm::length(v - Vec2(5, 0)), 6);  // a hairpin has no spike

  Vec3 at;
  // The diagonals of a square at height 1 meet in its middle, (1, 1, 1).
  EXPECT_TRUE(MeshUtil::TryGetIntersectPoint({0, 1, 0}, {2, 1, 2}, {2, 1, 0}, {0, 1, 2}, at));
  EXPECT_EQ(at, Vec3(1));
  // In turn: the lines would meet only behind c, they pass at different heights (1 and 1.5 above
  // the same spot), and they are parallel.
  for (const Vec3& end : {Vec3(4, 1, -2), Vec3(0, 2, 2), Vec3(4, 1, 2)})
    EXPECT_FALSE(MeshUtil::TryGetIntersectPoint({0, 1, 0}, {2, 1, 2}, {2, 1, 0}, end, at)) << end.x;
}

struct OffScreen : testing::Test {
  OffScreen() { Window::Open({.width = 64, .height = 64, .offScreen = true}); }
  ~OffScreen() override {
    // The statistics count whatever the scenes hold, so objects left over from one test would show
    // up in the next.
    Scene::UnloadAll();
    Window::Close();
  }
};

TEST_F(OffScreen, ShapesBoxesAndStatistics) {
  auto* camera = GameObject::Create("camera")->AddComponent<Camera>();
  camera->Orthographic(true);
  // 4 units up and 4 down on 64 pixels, so a unit is 8 pixels and the origin lies in the middle of
  // the picture.
  camera->OrthographicSize(4);
  camera->transform()->Position({0, 10, 0});
  camera->transform()->LocalEulerAngles({90, 0, 0});  // from above: up is z
  auto* ground = GameObject::Create("ground");
  MeshUtil::CreateMesh(ground, 9, 90, Color{0, 1, 0, 1});
  MeshUtil::CreateMesh(ground, 3, 90, Color{1, 0, 0, 1});  // in its place
  Window::Frame();
  Utils::SysUtil::DrawDebugBounds({Vec3(0), Vec3(3.5f)}, Mat4(1), {0, 0, 1, 1});
  Picture seen;
  // The picture lives only as long as the callback runs, so it is copied.
  Utils::ScreenCaptureUtil::CaptureScreenshot(camera, {0, 0, 64, 64}, [&](const Picture& picture) { seen = picture; });
  // Pixel 44 is about 1.5 units in front of the origin, within the red sector of radius 3; pixel
  // 20 is as far behind it, where the sector doesn't reach.
  EXPECT_EQ(seen.At(32, 44), Color32(255, 0, 0, 255));
  EXPECT_NE(seen.At(32, 20), Color32(255, 0, 0, 255));
  int blue = 0;
  for (Color32 pixel : seen.pixels) blue += pixel == Color32(0, 0, 255, 255);
  // Seen from above the box is a square of 7 units, 56 pixels a side, so its outline has about 220
  // pixels.
  EXPECT_GT(blue, 200);

  int64_t triangles, vertices;
  int skinned, animations;
  Utils::RenderStatsAgent::GetMeshStats(triangles, vertices, skinned, animations);
  // A sector of 90 degrees has these counts at any radius, so twice as many would mean that the
  // first shape was still there.
  EXPECT_TRUE(triangles == 9 && vertices == 11);
  EXPECT_THAT(Utils::RenderStatsAgent::GetStats(), testing::StartsWith("<color=#00FF00>面数: 9</color>(建议值<0.5M) 顶点数:11\n"));
  GameObject::Create("figure")->AddComponent<SkinnedMeshRenderer>()->SharedMesh(ground->GetComponent<MeshFilter>()->SharedMesh());
  Utils::RenderStatsAgent::GetMeshStats(triangles, vertices, skinned, animations);
  // The same mesh on a second object counts again: 9 + 9.
  EXPECT_TRUE(triangles == 18 && skinned == 1 && animations == 1);
  EXPECT_EQ(Utils::RenderStatsAgent::FormatNumber(1500) + Utils::RenderStatsAgent::FormatNumber(2'500'000), "1.5K2.5M");
}

TEST_F(OffScreen, ACopyKeepsTheShapeOfWhatItWasMadeFrom) {
  auto* ground = GameObject::Create("ground");
  MeshUtil::CreateMesh(ground, 9, 90);
  auto* copy = GameObject::Instantiate(ground);
  // The reference doesn't keep the mesh alive; it turns false when the mesh is destroyed. Neither
  // a new shape on the first object nor the end of that object may take the mesh from the copy,
  // but with the copy it has to go.
  const Ref<Mesh> mesh = copy->GetComponent<MeshFilter>()->SharedMesh();
  MeshUtil::CreateMesh(ground, 3, 90);
  DestroyNow(ground);
  RunDestroys();
  EXPECT_TRUE(mesh);
  DestroyNow(copy);
  RunDestroys();
  EXPECT_FALSE(mesh);
}

TEST_F(OffScreen, TheMaskGrowsClockwise) {
  auto* texture = new Texture(4, 4);
  // Each string is three rows of four pixels, the top one first. At 90 degrees the right half of
  // the upper two rows is filled, the quarter clockwise from the top. Angles below 0 fill nothing,
  // those above 360 everything.
  for (auto [angle, rows] : {std::pair{-10.0f, "............"},
                             {90.0f, "..##..##...."},
                             {180.0f, "..##..##..##"},
                             {270.0f, "..##..######"},
                             {400.0f, "############"}}) {
    Utils::MathUtil::CalMaskTex(texture, {1, 1, 1, 1}, {0, 0, 0, 1}, angle);
    Picture picture = texture->Read();
    std::string top;  // the upper three rows
    for (int y = 3; y > 0; --y)
      for (int x = 0; x < 4; ++x) top += picture.At(x, y).r ? '#' : '.';
    EXPECT_EQ(top, rows) << angle;
  }
  DestroyNow(texture);
}

}  // namespace
