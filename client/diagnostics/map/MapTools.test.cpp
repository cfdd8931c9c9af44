/*
 * Checks the map tools inside SceneTest, mostly by creating a component, running frames and
 * reading its results; pure calculations are called directly with fixed numbers. Tests that
 * provoke errors empty the captured log with log.Take or look for the message with Logged. The
 * frame rate and the saved reports outlive a scene, so the tests that touch them put them back or
 * remove them.
 */
#include <gmock/gmock.h>

#include "diagnostics/map/AStarView.h"
#include "diagnostics/map/BigSceneQualityTest.h"
#include "diagnostics/map/BigSceneTest.h"
#include "diagnostics/map/ConvexVolumesDraw.h"
#include "diagnostics/map/MapTest.h"
#include "diagnostics/map/TestInnerCity.h"
#include "host/base/Files.h"
#include "host/base/Strings.h"
#include "host/base/Text.h"
#include "host/draw/MeshRenderer.h"
#include "host/objects/GameObject.h"
#include "host/objects/Loop.h"
#include "host/physics/Collider.h"
#include "render/camera/InnerCityFogController.h"
#include "worldmap/scene/testing/SceneTest.h"
#include "worldmap/view/camera/CameraControlComponent.h"

using namespace Velkin::BigSceneFx;
using namespace Velkin::BigSceneFx::Test;
using host::GameObject;

namespace {

using MapTools = SceneTest;

TEST_F(MapTools, TheTestBorderIsTiledAlongItsShape) {
  // MapTest sets the loop's rate to 25 in Start, and that setting is shared, so it is restored for
  // whatever runs next.
  const int rate = host::Loop::TargetFrameRate();
  auto* test = GameObject::Create("border")->AddComponent<MapTest>();
  Frames(2);
  host::Loop::TargetFrameRate(rate);
  test->map->AddDrawPart(0, 0, 4, 5);
  EXPECT_GT(test->map->DrawPartCount, 0);
  const int lowerLeft = test->map->DrawPartCount;
  // Columns 0 to 3 of rows 8 to 10 are all 1 in the bitmap, so no part may be added.
  test->map->AddDrawPart(0, 8, 4, 3);
  EXPECT_EQ(test->map->DrawPartCount, lowerLeft) << "the upper left lies outside";
}

TEST_F(MapTools, TheSweepVisitsEveryTileAndReports) {
  auto* sweep = GameObject::Create("sweep")->AddComponent<BigSceneQualityTest>();
  map->Active->EnableUpdate = false;  // the camera is placed all the same
  sweep->StartCheck();
  // A tile takes 241 frames: after 120 the camera is still at the distance of level 2, one later
  // at that of level 3, and frame 242 belongs to the second tile.
  Frames(120);
  EXPECT_NEAR(Control().ViewDist(), 79, 0.01);
  Frames(1);
  EXPECT_NEAR(Control().ViewDist(), 399, 0.01);
  Frames(121);
  EXPECT_NEAR(Control().ViewPos().x, 150, 0.01);

  // The rest of the 78,084 frames, of the sweep alone.
  struct Stepper : BigSceneQualityTest {
    using BigSceneQualityTest::Update;
  };
  // 242 frames have run and the loop adds 77,841, which leaves one of 324 * 241 for Frames to
  // finish. Stepper merely republishes the protected method, so the pointer has the base's type
  // and can be called on sweep.
  for (int frame = 2; frame < 323 * 241; ++frame) (sweep->*&Stepper::Update)();
  EXPECT_TRUE(sweep->IsChecking());
  Frames();
  ASSERT_FALSE(sweep->IsChecking());

  std::string near = host::ReadFile(sweep->SaveFolder() + "/bigscenequalitycheck_lod2.csv");
  std::string far = host::ReadFile(sweep->SaveFolder() + "/bigscenequalitycheck_lod3.csv");
  auto lines = host::Split(near, "\n");
  // A header, 324 rows and the empty piece after the last line break.
  ASSERT_EQ(lines.size(), 326u);
  EXPECT_THAT(lines[0], testing::EndsWith("shadowCasters,FPS,MaxOverdraw,OverdrawRate"));
  // Row 19 is tile (1, 1), as 1 * 18 + 1 = 19, and its centre is at 1 * 100 + 50. The eight
  // numbers are six counts, the frame rate and the most draws; the far table has no overdraw
  // columns.
  EXPECT_THAT(std::string(lines[20]), testing::MatchesRegex("19,X=1_Z=1,X=150_Y=105_Z=150(,[0-9]+){8},0.0%"));
  EXPECT_THAT(std::string(host::Split(far, "\n")[324]), testing::MatchesRegex("323,X=17_Z=17,X=1750_Y=105_Z=1750(,[0-9]+){7}"));
  for (const char* name : {"/trangles_lod2.png", "/trangles_lod3.png"}) {
    std::string png = host::ReadFile(sweep->SaveFolder() + name);
    auto heat = host::Picture::Decode(host::BytesOf(png));
    ASSERT_TRUE(heat && heat->width == 1400);
    EXPECT_EQ(heat->At(1399, 1399), (host::Color32{255, 255, 255, 255}));
  }
  std::filesystem::remove_all(sweep->SaveFolder());

  // 150,000 is still green and one more turns it red, so the warning count itself passes. Reading
  // index 9,999 also needs a block of at least 10,000 colours.
  const std::pair<int, Vec3> heats[] = {{-1, Vec3(1)},
                                        {150'000, {0.59375f, 0.98046875f, 0.59375f}},
                                        {150'001, {0.9375f, 0.5f, 0.5f}},
                                        {250'000, {0.25f, 0, 0}},
                                        {400'000, Vec3(0)}};
  for (auto [triangles, color] : heats) EXPECT_TRUE(Near(sweep->GetColorBlockByTrangles(triangles).at(9'999).Vector(), color));
}

TEST(Overdraw, IsCountedAndJudged) {
  host::Picture picture(5, 1);
  // Four of five pixels are drawn (80), three of those again (75), two reach the maximum of three
  // (50), and 9 draws on 4 pixels make 225.
  for (int x = 0; uint8_t red : {0, 49, 70, 86, 86}) picture.At(x++, 0).r = red;  // none, one, two and three draws
  OverdrawUtils::Stats stats = OverdrawUtils::Count(picture);
  EXPECT_EQ(
      std::tuple(stats.PixelMaxDrawTimes, stats.MaxDrawAreaRatio, stats.RealDrawRate, stats.OverdrawRate, stats.OverdrawScore),
      std::tuple(3, 50, 80, 75, 225));

  // Exactly 10 percent at three draws, 5 at four and an overdraw rate of 20 still pass; five draws
  // fail even with no area.
  const std::tuple<int, float, float, bool> cases[] = {{3, 10, 0, false}, {3, 10.5f, 0, true}, {4, 5, 20, false},
                                                       {4, 6, 0, true},   {5, 0, 0, true},     {2, 90, 20.1f, true}};
  for (auto [most, area, rate, bad] : cases)
    EXPECT_EQ(BigSceneQualityTest::IsOvdrdrawBad({most, area, 0, rate}), bad) << most << area;
}

TEST_F(MapTools, TheDriverKeepsTheLastErrorsAndListsQueues) {
  auto* driver = GameObject::Create("driver")->AddComponent<BigSceneTest>();
  // 60 errors less the 51 that are kept leave e9 as the oldest.
  for (int i = 0; i < 60; ++i) host::Console::Write(host::LogType::Error, Format("e{0}", i));
  host::Console::Write(host::LogType::Warning, "no error");
  log.Take();
  EXPECT_THAT(driver->GetErrorLog(), testing::AllOf(testing::StartsWith("e9\ne10\n"), testing::EndsWith("e59\n")));
  EXPECT_THAT(driver->GetContentLogString(), testing::HasSubstr("LayerTile N:-999,FV=0,FH=0 C:Show="));
  driver->Unload();
  log.Take();  // before it has a map
  EXPECT_FALSE(BigSceneTest::Inst);
}

TEST_F(MapTools, GridCellsStandOnTheGroundAndStayInTheirArrays) {
  EXPECT_EQ(AStarView::GridHash(3, 5), 773);
  EXPECT_EQ(AStarView::World2Grid({3.7f, 0, 1.2f}), Vec2(15, 5));
  auto* view = GameObject::Create("grid")->AddComponent<AStarView>();
  view->SetObstructions(4, 6, {773, -1, 1 << 20, 5}, {{773, 2.5f}, {-1, 1}, {1 << 20, 1}});
  // -1 and 1 << 20 lie outside the array and 5 has no entry in the second list, so 773 alone is
  // set, its 2.5 cut to 2.
  EXPECT_EQ(std::ranges::count(view->obstructions, 0), AStarView::kCells - 1);
  EXPECT_EQ(view->obstructions[773], 2);

  auto* ground = GameObject::Create("ground");
  ground->AddComponent<host::BoxCollider>();
  EXPECT_TRUE(Near(view->Grid2World(1, 0), {0.3f, 50, 0.1f}));
  // The box's top at 0.5 counts once it is on this layer; before that the cell got a height of 50.
  ground->Layer(AStarView::kNonBarrierLayer);
  EXPECT_TRUE(Near(view->Grid2World(-1, 0), {-0.1f, 0.5f, 0.1f}));
}

TEST_F(MapTools, VolumesTakeThreeNumbersAPoint) {
  ConvexVolumesItem volume(3, 7);
  // Extra spaces are skipped, and point 1 fills places 3 to 5.
  volume.AddPointData(" 1  2.5 3", 1);
  for (int index : {-1, 3}) volume.AddPointData("7 7 7", index);
  volume.AddPointData("", 0);
  EXPECT_EQ(log.Take(), "");
  for (const char* wrong : {"1 2", "1 2 3 4", "1 2 x"}) {
    volume.AddPointData(wrong, 0);
    EXPECT_TRUE(Logged("AddPointData error"));
  }
  EXPECT_EQ(volume.pointArray, (std::vector<float>{0, 0, 0, 1, 2.5f, 3, 0, 0, 0}));
  ConvexVolumesItem(2, 0);
  EXPECT_TRUE(Logged("数据错误！"));
}

TEST_F(MapTools, TheFogTrialRevealsAroundItsFirstRectangleAndBindsThePlayer) {
  GameObject* object = GameObject::Create("fog");
  auto* fog = object->AddComponent<InnerCityFogController>();
  auto* material = new host::Material;
  fog->mesh = new host::Mesh;
  fog->mat = material;
  object->AddComponent<host::MeshRenderer>()->SharedMaterial(material);
  object->AddComponent<InnerCityFogPlayer>();
  log.Take();  // there is no picture yet
  auto* trial = object->AddComponent<TestInnerCity>();
  trial->Width = 20;
  trial->Height = 10;
  trial->pos = {13, 1};
  trial->size = {3, 2};
  trial->TestAdd();
  Frames();
  ASSERT_TRUE(fog->GetControlTex());
  EXPECT_EQ(fog->GetControlTex()->Width(), 20);
  EXPECT_EQ(material->GetTexture("_FogControlTex"), fog->GetControlTex());
  EXPECT_LT(glm::distance(host::Vec2(host::Shader::Globals().GetVector("_InnerCityDissolveParams")), {0.5f, -0.5f}), 1e-4f);
  host::DestroyNow(fog->mesh);
  host::DestroyNow(material);
}

}  // namespace
