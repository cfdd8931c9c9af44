/*
 * Tests the map from loading to unloading: answers and events, what the camera sees, obstacle
 * overlays, and the helpers for lines and conversions. The fixture supplies small assets by name,
 * some of them broken on purpose so that loads fail in different ways. Callbacks add words to one
 * shared text that Heard() hands over and empties, so the order of events is compared as a string.
 * Most expected numbers rest on flat ground at a height of 105.
 */
#include "config/TableManager.h"
#include "config/TableWriter.h"
#include "data/SQLiteHelper.h"
#include "ecs/world/BattleSettings.h"
#include "facade/BigScene.h"
#include "facade/World.h"
#include "host/draw/Camera.h"
#include "host/draw/MeshRenderer.h"
#include "host/objects/GameObject.h"
#include "host/particles/LineRenderer.h"
#include "resources/manager/StandardResourceManager.h"
#include "util/math/CVector3.h"
#include "worldmap/scene/BigSceneUtils.h"
#include "worldmap/scene/DebugUtils.h"
#include "worldmap/scene/MapObjectHooks.h"
#include "worldmap/scene/navmesh/RecastDetour.h"
#include "worldmap/scene/testing/NavBytes.h"
#include "worldmap/scene/testing/SceneTest.h"
#include "worldmap/view/camera/CameraControlComponent.h"

using namespace Velkin::BigSceneFx;

namespace {

// Adds the type name around the fields, so that an entry lists only those it cares about.
std::string Map(const std::string& fields) { return R"({"TiledSceneDataV3": {)" + fields + "}}"; }

struct TheMap : SceneTest {
  // Wide is the map that loads. Each of the four after it breaks one rule: a tile size of 0, a
  // Guid given twice, a tile beyond the axis, and a view lod index without an entry. In the
  // navigation strings # is a blocked square, so One.bytes has one and Two.bytes has two.
  TheMap()
      : SceneTest({{"a/Wide.asset", Map(R"("WorldSize": 3200, "TileCountInAxis": 32)")},
                   {"a/NoTiles.asset", Map(R"("TileSize": 0)")},
                   {"a/Twins.asset", Map(R"("ResList": [{"Guid": 1}, {"Guid": 1}])")},
                   {"a/Outside.asset", Map(R"("TileList": [{"tileX": 14}])")},
                   {"a/NoConfig.asset", Map(R"("MergedBatchingObjectList": [{"ViewLodConfigIndex": 3}])")},
                   {"a/One.bytes", NavBytes({".#"})},
                   {"a/Two.bytes", NavBytes({"#.#"})},
                   {"a/Broken.bytes", "MSET"},
                   {"a/Red.mat", R"({"shader": "unlit"})"},
                   {"a/Sea.prefab", R"({"children": [{"components": {"MeshRenderer": {"materials": ["Red.mat"]}}}]})"}}) {}
  // The hooks are static, so a lambda left in them would reach into the next test.
  ~TheMap() override { MapObjectHooks::Clear(); }

  // What the callback was told.
  std::string Load(const std::string& data, const std::string& navigation = {}, const std::string& outer = {}) {
    // Unloads first, because a load keeps a map that is already there. The fixture starts with
    // one, so a listener hears "unloaded" even at the first call.
    map->UnloadBigScene();
    // Stays "nothing" if the callback doesn't run, which tells that case from the empty text of a
    // success. The tests count on the callback running before Load returns.
    std::string told = "nothing";
    map->LoadBigScene({{"bigscenedata", data}, {"movecitydetourdata", navigation}, {"bigmap_out_tile_res_name", outer}},
                      [&](const std::string& error) {
                        told = error;
                        heard += "answered ";
                      });
    return told;
  }
  // Of the overlay; -1 without one.
  int ObstacleSquares() {
    // The overlay's assets load over several frames, so this waits for an idle loader before it
    // looks.
    Until([&] { return resources->LoaderBusyInfo() == std::array{0, 0, 0}; });
    Frames();
    auto* overlay = host::GameObject::Find("EditMoveCityObstalceObj");
    // Two triangles make a square, which takes 6 indices: 12 indices are 2 squares.
    return overlay ? overlay->GetComponent<host::MeshFilter>()->SharedMesh()->IndexCount() / 6 : -1;
  }
};

TEST_F(TheMap, LoadsOnceAndUnloads) {
  Facade::Common::OnBigSceneLoaded += Note("loaded");
  Facade::Common::OnBigSceneUnload += Note("unloaded");
  EXPECT_EQ(Load("Wide.asset", "One.bytes", "Sea.prefab"), "");
  map->LoadBigScene({}, Note<const std::string&>("again"));
  // The answer comes before the loaded event. The second load is answered too, but no second
  // "loaded" is heard, since the map stays as it is.
  EXPECT_EQ(Heard(), "unloaded answered loaded again ");
  EXPECT_TRUE(Logged("the scene is initialized!!!!!") && scene.MovecityDetour()->IsInBlock({15, 105, 5}, 1));
  EXPECT_TRUE(Until([] { return SlgGame::Facade::BigScene::GetBigSceneWaterMaterial(); }));
  // A tile is 3200 / 32 = 100 wide, so x 650 and z 250 lie in tile (6, 2), with the id 2 * 32 + 6
  // = 70. An x of -1 gives tile -1, where cutting off the fraction would give 0.
  EXPECT_TRUE(scene.GetTilePosById(70) == Int2(6, 2) && scene.GetTileIdByWorldPos({650, 0, 250}) == 70 &&
              scene.GetTilePos({-1, 0, 100}) == Int2(-1, 1));

  // Its cells cover it, though the last map was smaller.
  Layer* layer = AddLayer("LayerA");
  AddProbe("a", layer, 1);
  NodeHelper::CreateNode(1, layer->ID, 3000, 105, 3000, 1, true);
  // Lets the camera go as far as the node at 3000.
  profile->WorldMax = Vec2(3200);
  LookAt({3000, 105, 3000});
  Zoruv::CPos place;
  place.SetServerPos(1, 2);
  // `place` was given two coordinates only; the 105 at the end is the ground height that it finds
  // for itself.
  EXPECT_EQ(Heard() + ToText(Vec3(place).y), "a.init a.show 105");

  map->UnloadBigScene();
  // A failed query must leave y as it was, and 7 can't be mistaken for the ground's 105.
  float y = 7;
  EXPECT_EQ(Heard(), "unloaded a.hide a.release a.free ");
  EXPECT_FALSE(Facade::Common::GetHeight(1, 2, y) || y != 7 || SlgGame::Facade::BigScene::BigSceneOuterResObj() || layers.Root());
  // The empty list has no entry for the scene data, which throws. The same list passed above
  // because a loaded map is noticed before the entries are read.
  EXPECT_THROW(map->LoadBigScene({}, nullptr), std::out_of_range);
  Frames(2);
}

TEST_F(TheMap, WhoHearsOfItMayUnloadIt) {
  // The listener that throws comes first, to show that the next one is still called.
  Facade::Common::OnBigSceneUnload += {this, [] { throw std::runtime_error("boom"); }};
  // An unload from within an unload must return at once instead of telling the listeners again
  // without end.
  Facade::Common::OnBigSceneUnload += {this, [this] { map->UnloadBigScene(); }};
  Facade::Common::OnBigSceneLoaded += Note("loaded");
  map->UnloadBigScene();
  map->LoadBigScene({{"bigscenedata", "Wide.asset"}, {"bigmap_out_tile_res_name", "Sea.prefab"}},
                    {this, [this](const std::string&) { map->UnloadBigScene(); }});
  EXPECT_FALSE(scene.IsInitialized() || map->GetBigSceneOuterResObj());
  EXPECT_TRUE(Logged("boom"));
  // The answer comes before the loaded event and has already unloaded the map, so "loaded" must
  // not be heard.
  EXPECT_EQ(Heard(), "");
}

TEST_F(TheMap, AFailedLoadKeepsNothing) {
  // One.bytes exists but is no scene data, so it fails like a missing name does.
  for (const char* name : {"Nowhere.asset", "One.bytes", "NoTiles.asset", "Twins.asset", "Outside.asset", "NoConfig.asset"})
    EXPECT_EQ(Load(name), std::string("LoadTileScene Failed: ") + name);
  EXPECT_EQ(Load("Wide.asset", "Red.mat"), "load detour data failed: Red.mat");
  // Throws while the layers are built, after the systems have started, so this load has to be
  // undone by TearDown.
  MapObjectHooks::InitLayers = [] { throw std::runtime_error("boom"); };
  EXPECT_EQ(Load("Wide.asset", "One.bytes"), "LoadTileScene Failed: Wide.asset");
  EXPECT_FALSE(scene.IsInitialized() || layers.Root());
  // An asset that is still referenced would outlast the collection, so a sum of 0 shows that the
  // failed loads gave back both.
  resources->ForceGC();
  EXPECT_EQ(resources->GetAssetLoadingProgress("Wide.asset") + resources->GetAssetLoadingProgress("One.bytes"), 0);

  MapObjectHooks::Clear();
  log.Take();
  // Unlike Red.mat, this is an asset of the right kind with bad content: the map loads without
  // navigation, and only the log tells of it.
  EXPECT_EQ(Load("Wide.asset", "Broken.bytes"), "");
  EXPECT_TRUE(Logged("Load RecastDetour Data Failed") && layers.LayerCount() == 9);
  map->UnloadBigScene();
  resources->ForceGC();
  EXPECT_EQ(resources->GetAssetLoadingProgress("Wide.asset") + resources->GetAssetLoadingProgress("Broken.bytes"), 0);
}

TEST_F(TheMap, KnowsWhatTheCameraSees) {
  const Knowledge& know = scene.currentKnow;
  // Pitched 50 degrees, the top of the screen looks down by 40.
  EXPECT_NEAR(know.CameraToFarPlaneDistance, 50 * 0.76604f / 0.64279f + 10, 0.01f);
  EXPECT_TRUE(Near(Facade::Common::GetScreenCenterGroundPos(), kStart));
  // The first and last distance reach the limits of 25 and 400. At the rate of the middle pair
  // they would give about 16.9 and 473.8.
  for (auto [distance, radius] : {std::pair{50.f, 25.f}, {200.f, 67.69f}, {1400.f, 400.f}}) {
    // Raised so that the distance of 1400 isn't cut short.
    profile->maxDist = 2000;
    LookAt(kStart, distance);
    EXPECT_NEAR(know.ViewRadius, radius, 0.01f);
    EXPECT_TRUE(Near(know.ScreenCenterGroundPos, kStart, 0.05f));
  }
  EXPECT_EQ(std::pair(Facade::Common::CurrentMapLod(), ECS::Zarn::BattleSettings::ViewLod()), std::pair(4, 7));

  const Vec3 aside = kStart + Vec3(60, 0, 0);
  LookAt(aside, 30);
  EXPECT_TRUE(Near(know.ScreenCenterGroundPos, aside, 0.05f)) << "after a jump from far above";
  EXPECT_NEAR(know.CameraToFarPlaneDistance, 30 * 0.76604f / 0.64279f + 10, 0.01f);

  LookAt(kStart);
  float lens = Eye().FieldOfView();
  // Only the lens changes here, from 20 to 40 degrees, so the view must be worked out anew though
  // the camera stays put. The top of the screen then looks down by 50 - 20 = 30 degrees, whose
  // sine is the 0.5 below.
  Eye().FieldOfView(40);
  Frames();
  EXPECT_NEAR(know.ViewRadius, 37.35f, 0.01f) << "the camera rests";
  EXPECT_NEAR(know.CameraToFarPlaneDistance, 50 * 0.76604f / 0.5f + 10, 0.01f);
  Eye().FieldOfView(lens);

  std::string changes;
  // Each step of 0.06 is below the tolerance of 0.1, so a change is due at every second step. The
  // repeated 50.24 shows that a change once told isn't told again.
  for (float distance : {50.06f, 50.12f, 50.18f, 50.24f, 50.24f}) {
    Control().ResetDist(distance);
    Frames();
    changes += know.IsViewDistChanged ? "x" : ".";
  }
  EXPECT_EQ(changes, ".x.x.");

  Vec3 hit;
  // Corner 2 is the upper right, the same point as the full width and height of the screen.
  EXPECT_TRUE(scene.GetScreenGroundPos({kWidth, kHeight, 0}, hit) && Near(hit, scene.GetScreenCornerWorldGroundPos()[2], 0.05f));
  // Version counts frames with an enabled view, so it stands still when Update returns early.
  int version = know.Version;
  scene.EnableUpdate = false;
  Frames();
  EXPECT_EQ(know.Version, version);
}

TEST_F(TheMap, ShowsTheObstaclesOfTheMapAtHand) {
  // The second round must show the obstacles of the new map and not those kept from the one
  // before.
  for (auto [navigation, squares] : {std::pair{"One.bytes", 1}, {"Two.bytes", 2}}) {
    Load("Wide.asset", navigation);
    // Showing them again must not add up the squares.
    for (int twice = 0; twice < 2; ++twice) {
      scene.ShowMoveCityObstacle("Sea.prefab", "Red.mat");
      EXPECT_EQ(ObstacleSquares(), squares);
    }
    scene.HideMoveCityObstacle();
    EXPECT_EQ(ObstacleSquares(), -1);
  }

  ZSqlite::SQLiteHelper::Initialize(":memory:", nullptr, nullptr, false);
  // A map's id leads through MoveCityDataid to a row of Map_NavMesh and so to a file: arena has 2,
  // which is Two.bytes.
  SlgGame::TableMain::TableUtil::TableWriter::Write(*ZSqlite::SQLiteHelper::sqlConnection, R"({
    "Map_Main": [{"id": "cave", "MoveCityDataid": 1}, {"id": "arena", "MoveCityDataid": 2}, {"id": "ruin", "MoveCityDataid": 3}],
    "Map_NavMesh": [{"id": 1, "NavigateMesh": "One.bytes"}, {"id": 2, "NavigateMesh": "Two.bytes"}, {"id": 3, "NavigateMesh": "Broken.bytes"}]})");
  for (auto [row, squares] : {std::pair{"cave", 1}, {"arena", 2}}) {
    MapObjectHooks::MapConfID = [row] { return std::string(row); };
    scene.ShowInstanceMoveCityObstacle("Sea.prefab", "Red.mat");
    EXPECT_EQ(ObstacleSquares(), squares);
    // x 5 lies in the first square, which is open in One.bytes and blocked in Two.bytes.
    EXPECT_EQ(scene.BloodMovecityDetour()->IsInBlock({5, 105, 5}, 1), squares == 2);
  }
  MapObjectHooks::MapConfID = [] { return std::string("ruin"); };
  // TearDown forgets the name of the instance's mesh, so after each load the same row is read and
  // logged again.
  for (int map : {1, 2}) {
    Load("Wide.asset");
    scene.ShowInstanceMoveCityObstacle("Sea.prefab", "Red.mat");
    EXPECT_TRUE(Logged("Load RecastDetour Data Failed")) << "map " << map << " reads it anew";
  }
  MapObjectHooks::Clear();
  // With the hooks cleared there is no map id to look up, and the call after this one lacks a
  // material. Each logs a line of its own.
  scene.ShowInstanceMoveCityObstacle("Sea.prefab", "Red.mat");
  scene.ShowMoveCityObstacle("Sea.prefab", "");
  EXPECT_EQ(log.Take(), "Find  Noraml TableScene_Type Config Error!\nShowMoveCityObstacle Invalid Param 2\n");
  // The database and the tables are shared, so they are cleared away for the tests that follow.
  ZSqlite::SQLiteHelper::Instance()->CloseSql();
  SlgGame::TableMain::TableUtil::TableManager::Clear();
}

TEST_F(TheMap, LaysLinesOnItsGround) {
  auto* line = host::GameObject::Create("line")->AddComponent<host::LineRenderer>();
  auto drawn = [&] {
    std::string text;
    for (const Vec3& point : line->Positions()) text += Format("{0}:{1} ", point.x, point.y);
    return text;
  };
  const std::array<Vec3, 5> points{{{0, 1, 0}, {10, 1, 0}, {15, 1, 0}, {20, 1, 0}, {30, 1, 0}}};
  // Both ends are laid on the ground and raised by 0.5, which gives 105.5 in place of their own
  // height of 1.
  BigSceneUtils::SetLineRenderData(line, points[0], points[4], true, true, 0.5f);
  EXPECT_EQ(drawn(), "0:105.5 30:105.5 ");
  // Takes the first two points only and keeps their own height: 1 and 1 more make 2.
  BigSceneUtils::SetLineRenderData(line, points, 2, false, true, 1);
  EXPECT_EQ(drawn(), "0:2 10:2 ");
  // The flag marks the third point, at x 15, which keeps its height of 1. The two ends lie on the
  // ground at 105, the others 2 above it, and points are added at 12 and 14.
  BigSceneUtils::SetLineRenderData(line, points, {false, false, true}, 9, 0, 2);
  EXPECT_EQ(drawn(), "0:105 10:107 12:107 14:107 15:1 20:107 30:105 ");
}

TEST_F(TheMap, ConvertsAndTunes) {
  EXPECT_TRUE(Near(BigSceneUtils::MsgMapPosToClientPosV3(12345, 67890, false), {123.45f, 100, 678.9f}, 0.001f));
  int x, y;
  // Map units are hundredths, and the fraction is cut off towards zero: -0.019 gives -1.9 and then
  // -1, where rounding down would give -2.
  BigSceneUtils::ClientPosToMsgMapPos(Vec3(123.459f, 0, -0.019f), x, y);
  EXPECT_EQ(Int2(x, y), Int2(12345, -1));

  Scene::Lod3Distance = 20;
  Scene::Lod4Distance = 0.5f;
  BigSceneUtils::OnSceneQualityChanged();
  std::string ends;
  // Level 7 is past the last one. It answers 1 and logs an error, which is joined to the text so
  // that one comparison covers both.
  for (int level = 1; level <= 7; ++level) ends += ToText(BigSceneUtils::GetViewLodDist(level)) + " ";
  EXPECT_EQ(ends + log.Take(), "2 40 80 100 400 400.5 1 [BigSceneUtils.GetViewLodDist] invalid arguments: 7\n");

  BigSceneUtils::SetMaxViewDist(300);
  profile->isBigSceneProfile = false;
  BigSceneUtils::SetMinViewDist(30);
  profile->isInstanceProfile = true;
  BigSceneUtils::SetMinMaxViewDist(5, 6);
  BigSceneUtils::SetCameraRebound(0.5f, 9);
  // The upper limit is the 300 set first plus the 9 of the rebound, so the 6 from
  // SetMinMaxViewDist was not taken.
  EXPECT_EQ(Vec2(profile->MinmumDist(), profile->MaxmumDist()), Vec2(0.5f, 309));

  DebugUtils& debug = DebugUtils::Inst();
  // Id 2 is added twice but counts once, and removing 1 moves it to index 0. Its centre (3, 4)
  // becomes x and z, with the ground's 105 between them.
  for (int id : {1, 2, 2}) debug.AddCircleRange(id, {{3, 4}, 5}, {});
  debug.RemoveCircleRange(1);
  EXPECT_TRUE(debug.CircleRanges().size() == 1 && debug.CircleRanges()[0].pos == Vec3(3, 105, 4));
}

}  // namespace
