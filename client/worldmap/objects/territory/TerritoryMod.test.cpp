/*
 * Drives the territory overlays through the facades and the camera's distance, then asks which
 * lands can be found and what colour they carry. The fixture serves three small prefabs with one
 * land each, runs the module, raises the two game events it waits for, and finishes the loads
 * after each. The tests cover the choice by distance, a material that comes after its overlay, and
 * the return to white at the next login. Module and watcher are reached through Inst(), so a test
 * that needs a fresh start clears or disposes of them itself.
 */
#include "worldmap/objects/territory/TerritoryMod.h"

#include "engine/core/ClearMode.h"
#include "facade/Assets.h"
#include "facade/BigScene.h"
#include "facade/Game.h"
#include "facade/Territory.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/testing/KindsTest.h"
#include "worldmap/scene/BigSceneFx.h"
#include "worldmap/scene/BigSceneUtils.h"
#include "worldmap/scene/systems/ViewDistWatcher.h"

namespace SlgGame {
namespace {

using host::Color;

struct Overlays : KindsTest {
  // This id leads to the land bound as "5" in kOverlay, just as 61'400'001 leads to mesh 6 in the
  // login test.
  static constexpr int64_t kCity = 51'400'001;
  static constexpr const char* kOverlay = R"({"components": {"MiniMapBinding": {"Bindings": [{"key": "5", "renderer": "Land"}]}},
                                              "children": [{"name": "Land", "components": {"MeshRenderer": {}}}]})";
  Overlays()
      : KindsTest({{"t/HMapMiniMap.prefab", kOverlay},
                   {"t/HMapRegionMesh.prefab", kOverlay},
                   {"t/HLodMapRegionMesh.prefab", kOverlay},
                   {"t/SpriteDefaultMat.mat", R"({"shader": "unlit"})"}},
                  R"({"Map_Color": [{"id": 1, "ColorCode": "#ff0000", "BoundaryColorCode": "#0000ff"}]})") {
    // The module must run first, or it would miss the two events below.
    ObjectsRig::Run(TerritoryMod::Inst());
    Facade::Game::GameConfigInitComplete();
    FinishLoads();
    Facade::Game::EnterOrOutHome(true);
    FinishLoads();
    log.Take();  // there are no masks
  }
  // Joins the names of all the overlays found, so expecting one name also proves that the other
  // two are hidden. This relies on Find passing over inactive objects.
  static std::string Showing() {
    std::string names;
    for (const char* name : {"HMapRegionMesh", "HLodMapRegionMesh", "HMapMiniMap"})
      if (Land(name)) names += name;
    return names;
  }
  static host::Renderer* Land(const std::string& overlay) {
    host::GameObject* land = host::GameObject::Find("/" + overlay + "(Clone)/Land");
    if (!land) land = host::GameObject::Find("/" + overlay + "/Land");
    return land ? land->GetComponent<host::Renderer>() : nullptr;
  }
};

TEST_F(Overlays, OneShowsAtEachDistanceAndHasTheCitysColour) {
  // So it is on the player's second map, where a city's panel may watch the meshes' distance before the overlays do.
  auto& watcher = Velkin::BigSceneFx::ViewDistWatcher::Inst();
  // With the watcher emptied, the foreign handler is the first at its distance. OnBigSceneLoaded
  // then lets the overlays watch behind it.
  watcher.Clear();
  watcher.RegisterEventHandler(Velkin::BigSceneFx::BigSceneUtils::GetViewLodDist(2), [](int, float, bool) {}, false);
  Velkin::BigSceneFx::Facade::Common::OnBigSceneLoaded();
  Facade::Territory::SetCityColorAndState(kCity, 1, 2);
  Zoom(30);
  ASSERT_EQ(Showing(), "HMapRegionMesh");
  EXPECT_EQ(Land("HMapRegionMesh")->GetPropertyBlock()->GetColor("_Color"), (Color{1, 0, 0, 1}));
  Zoom(100);
  EXPECT_EQ(Showing(), "HLodMapRegionMesh");
  EXPECT_EQ(host::Shader::Globals().GetFloat("Global_ColorOP"), TerritoryMod::FarlineEdge);

  // Back and forth while it loads, then over both thresholds at once.
  for (int state : {1, 0, 1, 0}) {
    // Calls the handler directly: the camera stays at 100 and no load is finished in between, so
    // only the wish for the mini-map flips.
    TerritoryMod::Inst().OnCheckMinimapShowState(state, 0, false);
    EXPECT_EQ(Showing(), "HLodMapRegionMesh") << "the lands stay until the mini-map has come";
  }
  Zoom(30);
  FinishLoads();
  Zoom(400);
  ASSERT_EQ(Showing(), "HMapMiniMap");
  // Held across the next colour change, to show that the same material is repainted and loses its
  // mask.
  host::Material* material = Land("HMapMiniMap")->SharedMaterial();
  EXPECT_EQ(material->GetColor("_OutColor"), (Color{0, 0, 1, 1}));
  EXPECT_TRUE(material->IsKeywordEnabled("_MASKENABLE_ON"));
  Facade::Territory::SetCityColorAndState(kCity, -1, -1);
  EXPECT_EQ(material->GetColor("_InColor"), Color());
  EXPECT_FALSE(material->IsKeywordEnabled("_MASKENABLE_ON"));

  Zoom(30);
  EXPECT_EQ(Showing(), "HMapRegionMesh");
  Zoom(400);
  EXPECT_EQ(Showing(), "HMapMiniMap");
  // Hidden at 400, the lands must stay hidden when the camera comes down to 30. Showing them again
  // needs no camera move.
  Facade::Territory::SetMapCityRegionVisible(false);
  Zoom(30);
  EXPECT_EQ(Showing(), "");
  Facade::Territory::SetMapCityRegionVisible(true);
  EXPECT_EQ(Showing(), "HMapRegionMesh");
}

TEST_F(Overlays, TheMiniMapIsPaintedThoughItsMaterialComesLater) {
  TerritoryMod& lands = TerritoryMod::Inst();
  Facade::Territory::SetCityColorAndState(kCity, 1, 0);
  // The fixture has already loaded everything. Starting afresh makes the module ask again, this
  // time through the replaced GetAsset.
  lands.Dispose();
  lands.Start();
  Facade::Assets::Got gotMaterial;
  auto get = Facade::Assets::GetAsset;
  // Holds back the callback for the material and passes other requests on, so the mini-map arrives
  // while its material is still awaited.
  Facade::Assets::GetAsset = [&](const std::string& name, Facade::Assets::Got got, auto priority) {
    if (name == "SpriteDefaultMat.mat") gotMaterial = got;
    else get(name, got, priority);
  };
  Facade::Game::GameConfigInitComplete();
  Facade::Game::EnterOrOutHome(true);
  // Put back at once, because the replacement refers to locals of this test.
  Facade::Assets::GetAsset = get;
  Facade::Territory::SetCityColorAndState(kCity, 1, 0);
  Zoom(400);
  FinishLoads();
  log.Take();  // there are no masks
  gotMaterial("SpriteDefaultMat.mat", Make<host::Material>("unlit"));
  EXPECT_EQ(Land("HMapMiniMap")->SharedMaterial()->GetColor("_InColor"), (Color{1, 0, 0, 1}));
}

TEST_F(Overlays, TheNextLoginBeginsWhiteAndWatchesOnce) {
  // Taken while the fixture's overlays are watching. The same count after the login shows that
  // they don't watch twice.
  const int handlers = Velkin::BigSceneFx::ViewDistWatcher::Inst().TotalHandlerCount();
  Zoom(30);
  Facade::Territory::SetCityColorAndState(kCity, 1, 0);
  // Hidden before Clear, so the mesh found below also proves that a login makes the lands visible
  // again.
  Facade::Territory::SetMapCityRegionVisible(false);
  TerritoryMod::Inst().Clear(ClearMode::ForLogin);
  Facade::Game::EnterOrOutHome(true);
  Zoom(30);
  EXPECT_EQ(Showing(), "HMapRegionMesh") << "though the camera hasn't moved";
  EXPECT_EQ(Land("HMapRegionMesh")->GetPropertyBlock()->GetColor("_Color"), Color());
  EXPECT_EQ(Velkin::BigSceneFx::ViewDistWatcher::Inst().TotalHandlerCount(), handlers);

  Facade::Territory::SetCityColorAndState(61'400'001, 1, 0);
  EXPECT_TRUE(Logged("Get Mesh 6 Info Error"));

  // He leaves the next map from afar. The one after that begins near the ground, where a page watches the same distance.
  Zoom(400);
  FinishLoads();
  ASSERT_EQ(Showing(), "HMapMiniMap");
  TerritoryMod::Inst().SetMapCitySpriteColor("5", {1, 0, 0, 1}, {1, 0, 0, 1}, 0);  // by the studio itself
  // Compared by address after Clear: the land must have let go of the painted material.
  host::Material* red = Land("HMapMiniMap")->SharedMaterial();
  TerritoryMod::Inst().Clear(ClearMode::ForLogin);
  EXPECT_NE(Land("HMapMiniMap")->SharedMaterial(), red);
  map->UnloadBigScene();
  Frames(2);
  Enter();
  Zoom(30);
  module.AddViewDistThresholdEventHandler(TerritoryMod::ShowMinimapDistance, [](int, float, bool) {});
  Frames(2);
  Facade::Game::EnterOrOutHome(true);
  EXPECT_EQ(Showing(), "HMapRegionMesh");
  log.Take();  // the maps have no cities
}

}  // namespace
}  // namespace SlgGame
