/*
 * Runs the streaming of tiles on a small made-up land, from culling to the drawn objects. Land
 * writes that land as asset files and the fixture loads it as the map; the tests then move the
 * view or change a setting, let the loader come to rest and compare the names of what is drawn at
 * a place. Callbacks leave their notes in `heard`, which Heard hands over and empties. Several
 * tests also drive contents, pools and groups directly, without the land.
 */
#include "facade/BigScene.h"
#include "facade/Game.h"
#include "host/draw/MeshRenderer.h"
#include "host/objects/Scene.h"
#include "render/quality/QualityMod.h"
#include "resources/manager/StandardResourceManager.h"
#include "resources/update/AdditionalResourceLogic.h"
#include "worldmap/scene/MapObjectHooks.h"
#include "worldmap/scene/contents/LodContent.h"
#include "worldmap/scene/contents/SceneAssetContent.h"
#include "worldmap/scene/contents/SceneSubContent.h"
#include "worldmap/scene/contents/VkContent.h"
#include "worldmap/scene/pools/ObjectPool.h"
#include "worldmap/scene/systems/ResSystem.h"
#include "worldmap/scene/testing/SceneTest.h"
#include "worldmap/scene/tiles/LazyLoadBigSceneResSystem.h"
#include "worldmap/scene/tiles/TileGridLoadOrder.h"
#include "worldmap/scene/tiles/TileLayerHandler.h"
#include "worldmap/view/camera/CameraControlCommandQueueComponent.h"
#include "worldmap/view/camera/Facade.h"

using namespace Velkin::BigSceneFx;

namespace {

// Ten by ten tiles with fine and coarse land. That under the camera, 55, also has a lake, a block and a road; two corners have sea.
ViewRig::Files Land() {
  // Doubled braces are literal ones to Format, single ones hold the number of an argument.
  auto instance = [](int guid, const char* type, int config, int x, int z) {
    return Format(R"({{"AssetGuid": {0}, "ResType": "{1}", "ViewLodConfigIndex": {2}, "Pos": [{3}, 105, {4}]}})", guid, type,
                  config, x, z);
  };
  ViewRig::Files files;
  std::string tiles, assets;
  for (int id = 0; id < 100; ++id) {
    int x = id % 10 * 100, z = id / 10 * 100;
    // Guid 3 is the water of both river and ocean. `id % 99` is 0 for tiles 0 and 99 alone, so
    // these two opposite corners get the ocean.
    std::string singles =
        id == 55  ? instance(3, "River", 2, x, z) + "," + instance(4, "Default", 2, x, z) + "," + instance(5, "Road", 2, x, z)
        : id % 99 ? ""
                  : instance(3, "Ocean", 2, x, z);
    // The circle stands in the tile's middle, and 71 just reaches the corners: 50 times the square
    // root of 2 is about 70.7. The first item is the fine land, the second the coarse.
    files.emplace_back(
        Format("land/Tile{0}.asset", id),
        Format(
            R"({{"SceneTileDataV3": {{"singleAssetInstances": [{0}], "viewlodAssetInstances": [{{"Pos": [{1}, 105, {2}], "Radius": 71,
                         "ViewLodMask": 255, "Items": [{{"Instances": [{3}]}}, {{"Instances": [{4}]}}]}}]}}}})",
            singles, x + 50, z + 50, instance(1, "Terrain", 0, x, z), instance(2, "Terrain", 1, x, z)));
    tiles +=
        Format(R"({3}{{"tileId": {0}, "tileX": {1}, "tileZ": {2}, "anchorPosition": [{4}, 105, {5}], "data": "Tile{0}.asset"}})",
               id, id % 10, id / 10, id ? "," : "", x, z);
  }
  // Guids count from 1 in the order of the names, Fine 1 to Rock 7, and the instances refer to
  // them by number. A new name belongs at the end.
  int guid = 0;
  for (const char* name : {"Fine", "Coarse", "Water", "Block", "Road", "Wood", "Rock"}) {
    ++guid;
    assets += Format(R"({0}{{"Guid": {1}, "ResName": "{2}.prefab", "Radius": 30}})", guid > 1 ? "," : "", guid, name);
    // Guid 4, the block, carries two rocks. As it stands at 500, 500, they come to 503, 504 and
    // 590, 590, where the tests look for them.
    files.emplace_back(Format("land/{0}.prefab", name), guid != 4 ? "{}" : R"({"components": {"ResInfoCarrier": {"resDatas": [
      {"IndexInBlock": 0, "Name": "Rock.prefab", "LocalPos": [3, 0, 4]}, {"IndexInBlock": 3, "Name": "Rock.prefab", "LocalPos": [90, 0, 90]}]}}})");
  }
  // ViewLodConfigIndex counts the entries of this list: 0 is for fine land, 1 for coarse, 2 for
  // all else.
  files.emplace_back("land/Land.asset", R"({"TiledSceneDataV3": {"WorldSize": 1000, "TileCountInAxis": 10, "ViewLodConfigList": [
    {"minViewLod": 0, "maxViewLod": 3}, {"minViewLod": 4, "maxViewLod": 7}, {"viewLodMask": 510}], "ResList": [)" +
                                            assets + R"(], "TileList": [)" + tiles + R"(], "MergedBatchingObjectList": [)" +
                                            instance(6, "Tree", 2, 500, 500) + "]}}");
  files.emplace_back("land/Fern.mat", R"({"shader": "lit"})");
  files.emplace_back("land/Fern.prefab", R"({"components": {"MeshRenderer": {"materials": ["Fern.mat"]}}})");
  // Low is the only level with a profile, so that a test can ask for one that has none.
  files.emplace_back("land/BigSceneQualityProfiles_Low.asset",
                     R"({"BigSceneQualityProfiles": {"TreeDensity": 40, "DisableTerrainLOD0": true}})");
  return files;
}

struct Tiles : SceneTest {
  Tiles() : SceneTest(Land()) {
    NamedObjectPool<SubContentRes>::Inst().Clear();  // as a restart does
    // Until the download is complete the block's rock does not appear, as the first test checks.
    download.SetIsCompleted(true);
    map->UnloadBigScene();
    map->LoadBigScene({{"bigscenedata", "Land.asset"}}, nullptr);
  }
  // The hooks outlive a test, but a lambda in them may refer to its fixture.
  ~Tiles() override { MapObjectHooks::Clear(); }

  // One round is not enough: a tile that is shown makes new nodes, which only the next Cull can
  // find, and a block brings its rocks later still.
  void Settle() {
    for (int round = 0; round < 4; ++round) {
      Cull();
      Until([&] { return resources->LoaderBusyInfo() == std::array{0, 0, 0}; });
    }
  }
  // The templates that are drawn at that place.
  static std::string At(float x, float z) {
    // The set sorts the names and drops repeats, so expected strings are alphabetical and two
    // equal objects at one place read as one. "Fern(Clone)" is cut to "Fern".
    std::set<std::string> names;
    for (auto* scene : host::Scene::All())
      for (host::Transform* root : scene->Roots())
        for (auto* object : root->gameObject()->GetComponentsInChildren<host::Transform>())
          if (object->Position() == Vec3(x, 105, z))
            names.insert(object->Name().substr(0, object->Name().find_first_of("(.")) + " ");
    return std::accumulate(names.begin(), names.end(), std::string());
  }
  template <class T = TileContent>
  T& Of(const char* layer, int64_t id) {
    // The content must exist; one of another type throws std::bad_cast.
    return dynamic_cast<T&>(*layers.GetLayer(layer)->GetContentByKey(id));
  }

  SlgGame::AdditionalResourceLogic download;
};

TEST_F(Tiles, StreamInAroundTheViewAndComeBack) {
  MapObjectHooks::OnSceneContentResLoad = [&] {
    return MapObjectHooks::ContentLoaded([&](SceneAssetContent*, int32_t key) { heard += ToText(key); });
  };
  download.SetIsCompleted(false);
  Settle();
  EXPECT_EQ(At(503, 504), "");
  download.OnDownloadCompleted();
  Settle();
  // The far rock of the block is not drawn from here though the near one is. 505 is the key of
  // tile 55, 5 * 100 + 5, heard once.
  EXPECT_EQ(At(500, 500) + "|" + At(503, 504) + "|" + At(590, 590) + "|" + At(0, 0) + Heard(),
            "Block Fine Road Water Wood |Rock ||505");
  EXPECT_TRUE(Of("LayerTile", 55).IsLoaded() && !scene.IsAllTileLoaded());

  // From the far corner tile 55 keeps only coarse land, while the block, road, water and wood are
  // gone.
  LookAt({30, 105, 30});
  Settle();
  EXPECT_EQ(At(500, 500) + "|" + At(503, 504) + "|" + At(0, 0), "Coarse ||Fine Water ");
  // Now the two rocks have changed places: parts of one block come and go separately.
  LookAt({580, 105, 580});
  Settle();
  EXPECT_EQ(At(503, 504) + "|" + At(590, 590), "|Rock ");
  LookAt(kStart);
  Settle();
  EXPECT_EQ(At(500, 500) + "|" + At(503, 504), "Block Fine Road Water Wood |Rock ");

  // Unloading must leave neither objects nor nodes, and a second load must draw the same again.
  map->UnloadBigScene();
  EXPECT_EQ(At(500, 500) + At(503, 504) + ToText(NodeHelper::NodeCount()), "0");
  map->LoadBigScene({{"bigscenedata", "Land.asset"}}, nullptr);
  Settle();
  EXPECT_EQ(At(500, 500) + "|" + At(503, 504), "Block Fine Road Water Wood |Rock ");
}

TEST_F(Tiles, FollowTheQuality) {
  Facade::Common::OnSceneQualityRefreshd += Note("refreshed");
  auto& quality = SlgGame::QualityMod::Inst().CurrentQuality;
  // With this setting the block is left out, and the rest of the tile stays.
  quality.emplace().bigSceneDecorationLod = 256;
  Settle();
  EXPECT_EQ(At(500, 500), "Fine Road Water Wood ");
  quality = {};
  scene.SetQuality(SlgGame::QualityLevel::Low);
  EXPECT_EQ(At(400, 400), "Fine ");  // until the other has loaded
  Settle();
  // The profile turns the land coarse and sets the density to 40; the block is back because the
  // setting was cleared.
  EXPECT_EQ(At(500, 500) + Heard() + ToText(scene.TreeDensityPercent), "Block Coarse Road Water Wood refreshed 40");
  quality.emplace().bigSceneDecorationLod = 256;
  scene.SetQuality(SlgGame::QualityLevel::Low);
  Frames();
  EXPECT_EQ(At(500, 500), "Coarse Road Water Wood ");
  quality = {};
  scene.SetQuality(SlgGame::QualityLevel::None);
  scene.SetQuality(SlgGame::QualityLevel::High);
  // The three calls since the last Heard give two notes. A level that is invalid or lacks a
  // profile is logged.
  EXPECT_EQ(
      Heard() + log.Take(),
      "refreshed refreshed [Scene.SetQuality] invalid level=None\n[Scene.SetQuality] there is no profile BigSceneQualityProfiles_High.asset\n");
}

TEST_F(Tiles, AreAllLoadedOnRequestAndThenTheirWater) {
  auto& lazy = LazyLoadBigSceneResSystem::Inst();
  SlgGame::LoadProgressGroup progress("map");
  // Forces even the tiles that the view does not reach, so the group can only finish when the
  // whole land has loaded.
  scene.SetAllTileForceVisible(true, true, &progress);
  Frames(3);
  progress.Update();
  EXPECT_LT(progress.CurrentProgress(), 1);
  Settle();
  progress.Update();
  EXPECT_TRUE(progress.IsLoaded() && scene.IsAllTileLoaded());

  lazy.StartLazyLoad();
  // Without a castle position the lazy load does not start.
  EXPECT_FALSE(lazy.IsWork());
  // This lies far beyond the land, which ends at 1000, and so counts as its nearest tile, 99. The
  // water there comes before that of tile 0.
  MapObjectHooks::MyCastlePosition = [] { return std::optional(Vec3(5000, 0, 950)); };
  lazy.StartLazyLoad();
  Settle();
  EXPECT_EQ(At(900, 900) + "|" + At(0, 0), "Coarse Water |Coarse ");
  Until([&] {
    Frames();
    return !lazy.Enable();
  });
  Settle();
  EXPECT_TRUE(lazy.IsLoadOver() && At(0, 0) == "Coarse Water ");
  SlgGame::Facade::Game::QuiteGameClearData();
  EXPECT_FALSE(lazy.IsWork() || lazy.IsLoadOver());
  // Ring 1 adds 3, 4, 1 and ring 2 adds 6, 7, 8, 5, 2; cells outside the grid are passed over.
  EXPECT_EQ(TileGridLoadOrder(3, 3).GetNearOrderListByPoint(0, 0), (std::vector{0, 3, 4, 1, 6, 7, 8, 5, 2}));
}

TEST_F(Tiles, StayUntilNothingHoldsThem) {
  Settle();
  // There is no tile 4711, and it must not disturb the marking of 55.
  TileLayerHandler::Find()->MarkNearMyCastleTiles(std::array{55, 4711}, true);
  Of("LayerTile", 55).SetAllContentForceVisible(true, nullptr);
  LookAt({50, 105, 50});
  Settle();
  EXPECT_EQ(At(590, 590), "Rock ");
  // Ending the mark also ends what SetAllContentForceVisible forced: the rock goes and the coarse
  // land stays.
  TileLayerHandler::Find()->MarkNearMyCastleTiles(std::array{55}, false);
  Settle();
  EXPECT_EQ(At(590, 590) + At(500, 500), "Coarse ");
  // With the tile's own node released too, the tile hides and takes its terrain and water along,
  // although `withTerrain` is false.
  scene.SetAllTileForceVisible(false, false, nullptr);
  Settle();
  EXPECT_TRUE(At(500, 500).empty() && !NodeHelper::Exist(555'000, layers.LayerNameToID("LayerTerrain")) &&
              !Of("LayerTile", 55).WaterBaseContents());
}

TEST_F(Tiles, AFlightWaitsForThoseOnItsWay) {
  Settle();
  scene.EnableMovingPreloading = true;
  Facade::Camera::OnCameraStartMoving(kStart, kStart + Vec3(50, 0, 0), Note("step"));
  Facade::Camera::OnCameraStartMoving(kStart, {150, 105, 150}, Note("fly"));
  Frames(2);
  // The short step is answered within two frames, while the longer flight still waits for land.
  EXPECT_EQ(Heard(), "step ");
  Until([&] {
    Frames(1, 0.001f);
    return !heard.empty();
  });
  // By then two of the three places have coarse land.
  EXPECT_EQ(Heard() + At(100, 100) + At(0, 100) + At(0, 0), "fly Coarse Coarse ");
}

TEST_F(Tiles, AFlightCrossesNoHoles) {
  auto& orders = Part<CameraControlCommandQueueComponent>();
  orders.Push_MoveView({50, 105, 50}, 4, -1, Interpolation::Method::Linear);
  orders.Execute(CameraActionPlayMode::StopOthers, nullptr, nullptr, true);
  for (int frame = 0; frame < 40; ++frame) {
    Frames();
    // Emptying the loader after each frame takes loading time out of the test, so a hole would
    // mean that the land was not requested in time.
    Until([&] { return resources->LoaderBusyInfo() == std::array{0, 0, 0}; });
  }
  EXPECT_TRUE(scene.currentKnow.IsMoving && At(200, 200) == "Fine ");
}

TEST_F(Tiles, ALevelGoesWhenTheNextIsThereOrItIsHidden) {
  LodContent levels;
  int level = 0;
  for (const char* name : {"Fine.prefab", "Coarse.prefab", "Rock.prefab"})
    levels.AddLodInfo(level++, {.resName = name, .pos = {7, 105, 7}});
  // Level 2 now has two entries, the rock and one of a type that cannot be loaded.
  levels.AddLodInfo(2, {.assetType = ESceneAssetType::ECSEntityAsset});
  auto drawn = [&] {
    Until([&] { return resources->LoaderBusyInfo() == std::array{0, 0, 0}; });
    return At(7, 7);
  };
  levels.OnShow();
  levels.UpdateLodLevel(0);
  EXPECT_EQ(drawn(), "Fine ");
  levels.UpdateLodLevel(1);
  // Hidden while Coarse is still on its way: it must not turn up afterwards, nor may Fine remain.
  levels.OnHide();
  EXPECT_EQ(drawn(), "");
  levels.UpdateLodLevel(0);
  levels.OnShow();
  levels.UpdateLodLevel(2);
  EXPECT_TRUE(!levels.IsLoaded() && Logged("not suppport this type yet: ECSEntityAsset"));
  levels.UpdateLodLevel(1);
  EXPECT_EQ(drawn(), "Coarse ");
  levels.UpdateLodLevel(2);
  // The unsupported entry is only logged and does not keep the level from counting as loaded.
  EXPECT_TRUE(drawn() == "Rock " && levels.IsLoaded());
  // -1 selects no level, so nothing stays drawn.
  levels.UpdateLodLevel(-1);
  EXPECT_EQ(drawn(), "");
  levels.OnRemove();
}

TEST_F(Tiles, HiddenLandFollowsTheQualityToo) {
  TerrainViewLodSceneAssetContent land;
  for (int level : {0, 1}) land.AddLodInfo(level, {.resName = level ? "Coarse.prefab" : "Fine.prefab", .pos = {7, 105, 7}});
  // The fine level is chosen while hidden, before the setting forbids it, so OnShow has to look at
  // the setting again.
  land.UpdateLodLevel(0);
  scene.DisableTerrainLOD0 = true;
  land.OnShow();
  Until([&] { return land.IsLoaded(); });
  EXPECT_EQ(At(7, 7), "Coarse ");
  land.OnRemove();

  // The same object is filled anew after OnRemove, this time with the fine level alone, which must
  // load despite the setting.
  land.AddLodInfo(0, {.resName = "Fine.prefab", .pos = {7, 105, 7}});
  land.UpdateLodLevel(0);
  land.OnShow();
  EXPECT_TRUE(Until([&] { return land.IsLoaded(); })) << "it has no coarser level";
  land.OnRemove();
}

TEST_F(Tiles, APartHasTheSizeOfEachBlockThatItServesAndLoadsAgainWhereItIsLost) {
  for (float scale : {1, 2, 3}) {
    host::Transform* block = host::GameObject::Create("block")->transform();
    block->LocalScale(Vec3(scale));
    // The pool may hand out the part that served the previous block, whose scale must not stick.
    auto* part = NamedObjectPool<SubContentRes>::Inst().CreateObject("Rock.prefab");
    part->IsFree(false);
    part->Init({.Scale = Vec3(scale)}, {.Name = "Rock.prefab"}, block);
    ASSERT_TRUE(Until([&] { return part->IsResLoaded && block->ChildCount(); }));
    // The block carries the scale, so the part inside it stays at 1: in a block of scale 3 it is
    // drawn at 3 * 1.
    EXPECT_EQ(block->Child(0)->LocalScale(), Vec3(1));
    host::GameObject* rock = block->Child(0)->gameObject();
    part->Free(true);
    if (scale == 2) {
      // The part goes back to the pool with its object destroyed, and the round with scale 3 must
      // still get a rock.
      host::Destroy(rock);
      Frames();  // as with the scene that another one replaces
    }
  }
  EXPECT_TRUE(Logged("instance destroyed before release"));
}

TEST_F(Tiles, PiecesFadeInAsTheyCome) {
  AssetInstGroup ferns(0);
  // The missing piece is logged and does not keep the fern from loading.
  for (const char* name : {"Fern.prefab", "Missing.prefab"}) ferns.AddRes({.resName = name, .fade = true});
  ferns.Load();
  // Gives -1 until the fern exists; then 1 is wholly hidden and 0 fully drawn.
  auto percentHidden = [] {
    auto* fern = host::GameObject::Find("Fern(Clone)");
    return fern ? fern->GetComponent<host::MeshRenderer>()->SharedMaterials()[0]->GetFloat("_HidePercent") : -1;
  };
  Until([&] { return percentHidden() >= 0; });
  EXPECT_EQ(percentHidden(), 1);
  Seconds(2);
  EXPECT_EQ(percentHidden(), 0);
  ferns.Destroy();
  EXPECT_TRUE(Logged("Missing.prefab"));
}

TEST_F(Tiles, ContentsShowOneAssetEach) {
  Layer* layer = AddLayer("LayerA", {.releaseMode = EContentReleaseMode::Immediate});
  auto* late = ObjectPool<SceneAssetContent>::Inst().CreateObject();
  layer->AddContent(late);
  late->InitData({.Pos = {7, 105, 7}}, ResSystem::Inst().TryGetResInfo(7), 0);
  late->OnVisible();
  // Hidden right after it was shown, the content is released within 0.3 seconds; showing it again
  // must load it afresh.
  late->OnInvisible();
  Seconds(0.3f);
  ASSERT_EQ(late->ViewState(), eViewContentState::Released);
  late->OnVisible();
  Settle();
  EXPECT_EQ(At(7, 7), "Rock ");

  // DoNothing leaves the object drawn after hiding, InActive takes it from sight, and
  // RemoveContent ends both.
  for (auto [method, hidden] : {std::pair{VkContent::HideMethod::DoNothing, "Wood "}, {VkContent::HideMethod::InActive, ""}}) {
    auto* content = ObjectPool<VkContent>::Inst().CreateObject();
    content->Initialize("Wood.prefab", 0, {}, method, {8, 105, 8}, {1, 0, 0, 0}, Vec3(1));
    layer->AddContent(content);
    content->OnVisible();
    Settle();
    EXPECT_EQ(content->GetDebugString(), "VkContent: ResName=Wood.prefab, ContentState=Showing, obj.isLoaded=True");
    content->OnInvisible();
    EXPECT_EQ(At(8, 8), hidden);
    layer->RemoveContent(content);
    EXPECT_EQ(At(8, 8), "");
  }

  ResSystem::Inst().Instantiate<host::GameObject>(7, Note<const std::string&, host::GameObject*>("made"));
  // No asset has guid 99: the call is logged and its callback never runs, so only "made" is heard.
  ResSystem::Inst().LoadAsset<host::GameObject>(99, Note<const std::string&, host::GameObject*>("loaded"));
  Settle();
  EXPECT_EQ(Heard() + log.Take(), "made [ResSystem.LoadAsset] resguid=99 not found!!\n");
}

}  // namespace
