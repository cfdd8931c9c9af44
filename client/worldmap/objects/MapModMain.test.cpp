/*
 * Drives a map through the ObjectsTest fixture and checks what it tells, shows and computes. The
 * view tests move or zoom the camera, let frames pass and compare the events noted meanwhile; the
 * others feed in records, table rows or plain values and read the results back. Some write to
 * state that outlasts a call, such as the default level profile, the table of kinds and the
 * indicator outline.
 */
#include "worldmap/objects/MapModMain.h"

#include "engine/core/ClearMode.h"
#include "facade/BigScene.h"
#include "facade/Localize.h"
#include "game/TimeMod.h"
#include "localization/Lang.h"
#include "messages/game/marches.h"
#include "platform/GameUtils.h"
#include "worldmap/objects/MapKinds.h"
#include "worldmap/objects/MapUtils.h"
#include "worldmap/objects/components/buildings/MapObjAllianceBuildingInfoComponent.h"
#include "worldmap/objects/components/owner/MapObjPlayerInfoComponent.h"
#include "worldmap/objects/hooks/HotfixMods.h"
#include "worldmap/objects/model/ItemInfoMain.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"
#include "worldmap/objects/testing/ObjectsTest.h"
#include "worldmap/scene/BigSceneFx.h"
#include "worldmap/scene/BigSceneUtils.h"
#include "worldmap/scene/layers/LayerSystem.h"
#include "worldmap/view/camera/CameraControlComponent.h"
#include "worldmap/view/camera/MapLodProfiles.h"

using namespace SlgGame;
using host::Vec3;

namespace {

using TheMap = ObjectsTest;

TEST_F(TheMap, TellsOfTheViewOnceAndOfTheMiniMapOnlyFromFar) {
  Zoom(30);
  // Heard() hands out only what came since it was last asked: the "end " read first is missing
  // from the later expectations.
  Hear(module.Event_OnLodChanged, "lod");
  Hear(module.Event_OnMiniViewportChanged, "mini");
  Hear(Velkin::BigSceneFx::Facade::Common::OnViewPosChangedEnd, "end");
  Control().ResetPos(kStart + Vec3(5, 0, 0), 30);
  Frames(5);
  EXPECT_EQ(Heard(), "end ");
  Control().ResetPos(kStart + Vec3(5, 0, 0), 200);
  Frames(5);
  EXPECT_THAT(Heard(), testing::StartsWith("lod(3) "));
  Control().ResetPos(kStart + Vec3(5, 0, 0), 210);
  Frames(5);
  // From 200 to 210 neither the level nor the place changes, so "lod" and "end" must stay silent.
  EXPECT_EQ(Heard(), "mini ");
}

TEST_F(TheMap, TheNextOneTellsOfItsViewThoughItOpensAtTheSamePlace) {
  Hear(module.Event_OnViewPosChanged, "place");
  Hear(module.Event_OnLodChanged, "lod");
  map->UnloadBigScene();
  Enter();
  EXPECT_TRUE(Logged("FamousCity")) << "which this map lacks";
  // The level has to be told before the place, and the place even though the last map stood there
  // too.
  EXPECT_EQ(Heard(), Format("lod(2) place({0},{1}) ", kStart.x, kStart.z));
}

TEST_F(TheMap, FollowsTheViewAgainAfterItStoodStill) {
  std::erase(modules_, &module);  // as while the game reconnects
  Zoom(200);
  modules_.push_back(&module);
  // One frame has to be enough: the module must take level and distance from the view as it is
  // now, not from a change that it missed.
  Frames();
  EXPECT_TRUE(module.MapLod == 3 && module.ViewLod > 3 && module.ViewDist == 200);
}

TEST_F(TheMap, ItsLevelsAreThoseOfTheProfileAtHand) {
  using namespace Velkin::BigSceneFx;
  auto& levels = *MapLodProfiles::Default;
  // Both ratios are powers of two, so the products are exact and can be compared with ==. The
  // second pass fails if anything was cached in the first: level 3 moves from 500 to 250.
  for (float split : {0.5f, 0.25f}) {
    levels.Lod2SplitRatio = split;
    levels.Lod3_RelativeDist = 1000 * split;
    EXPECT_EQ(BigSceneUtils::GetViewLodDist(2), levels.Lod2_RelativeDist * split);
    EXPECT_EQ(MapUtils::GetLodDist(3), 1000 * split) << "a restart may bring another";
  }
}

TEST_F(TheMap, AKindHasALayerAsSoonAsItIsEntered) {
  using namespace Velkin::BigSceneFx;
  // Has to come before Enter(), as layers are made when a map opens. InitLayers does not name
  // Drop, so its last loop has to find the kind in the table.
  MapKinds::Enter<CommonLayerHandler>(eMapObjType::Drop);
  map->UnloadBigScene();
  Enter();
  EXPECT_TRUE(Logged("FamousCity")) << "which this map lacks";
  EXPECT_TRUE(LayerSystem::Inst().GetLayer(eMapObjType::Drop));
  // The table is shared, so an entry left behind would give later maps this layer too.
  MapKinds::All().erase(eMapObjType::Drop);
}

TEST_F(TheMap, RobotsAreNamedInTheLanguageThatThePlayerChangesTo) {
  GameUtils::MirrorReplaceInfo = "Shade of {0}";  // in the one before
  auto record = Record(200'002);
  record->HMarch(Message::MapObjectHMarch::New());
  // The "&" at the end must not show in the full name.
  record->HMarch()->PlayerName("Ada&");
  View({record});
  auto* robot = registry.GetMapObj(200'002)->GetPlayerInfo();
  EXPECT_EQ(robot->FullName(), "Shade of Ada");
  Facade::Localize::OnLangChanged();
  EXPECT_EQ(robot->FullName(), Lang::Get("Mercenary_Dig2_pvp_robotname"));
}

TEST_F(TheMap, ShowsTheWatchedServerOrWhereThePlayerIs) {
  // A watched server wins, as in {0, 3, 3}; -1 stands for none. Without one, 0 and 1 both show
  // server 1, but 2 shows -1.
  for (auto [crossed, watched, shown] : {std::tuple{0, -1, 1}, {1, -1, 1}, {2, -1, -1}, {2, 2, 2}, {0, 3, 3}}) {
    player.CrossServerID = crossed;
    player.WatchServerID(watched);
    EXPECT_EQ(player.CurrentServerID(), shown) << crossed << " " << watched;
  }
  // The last row left server 3 watched, so the 1 below proves that clearing drops it.
  player.Clear(ClearMode::ForLogin);
  EXPECT_EQ(player.CurrentServerID(), 1) << "at home in the next world";
}

TEST_F(TheMap, PointersToWhatIsOutOfViewStandOnTheFrame) {
  MapUtils::IndicatorFrame = {{-600, -300}, {600, -300}, {600, 300}, {-600, 300}};
  std::string text;
  host::Vec2 pivot;
  host::Quat turn;
  Vec3 place;
  // At 2 units the target is past the minimum distance of 1, so it is being in view that denies it
  // a pointer.
  EXPECT_FALSE(MapUtils::CalculateMainUI2DDistAreaData(kStart + Vec3(2, 0, 0), kStart, text, pivot, turn, place));
  // The camera's yaw, where the target lies, and where its pointer stands.
  for (auto [yaw, aside, expected] : {std::tuple{0.f, Vec3(201, 0, 0), Vec3(550, 0, 100)},
                                      {0.f, Vec3(0, 0, -201), Vec3(0, -250, 100)},
                                      {90.f, Vec3(201, 0, 0), Vec3(0, 250, 100)}}) {
    Control().ResetPos(kStart, 30, host::FromEuler({50, yaw, 0}));
    Frames(2);
    ASSERT_TRUE(MapUtils::CalculateMainUI2DDistAreaData(kStart + aside, kStart, text, pivot, turn, place));
    EXPECT_LT(glm::distance(place, expected), 0.1f);
    EXPECT_LT(glm::distance(turn * Vec3(0, 1, 0), glm::normalize(Vec3(expected.x, expected.y, 0))), 0.001f);
    // 201 units at half a kilometre each are 100.5, cut to 100.
    EXPECT_EQ(text, "100KM");
  }
}

TEST_F(TheMap, AttacksGetCheaperUpToALimit) {
  Rows(R"({"Monster_Deploy": [{"id": 1, "Actionforce": 10}, {"id": 2, "Actionforce": 4}],
           "Common_Params": [{"id": 1, "ParameterName": "Actionforce_Decrease", "ParameterValue": "2"},
                             {"id": 2, "ParameterName": "Actionforce_DecreaseMax", "ParameterValue": "5"}]})");
  // Each earlier attack takes off 2, up to 5: 10 - 4 = 6, then 10 - 5 = 5. The last row would come
  // to 4 - 5 = -1 and is held at 0, which the NPC sum below is not.
  for (auto [attacks, row, cost] : {std::tuple{0, 1, 10}, {2, 1, 6}, {10, 1, 5}, {3, 2, 0}})
    EXPECT_EQ(MapUtils::GetCurCostTili(attacks, row), cost);
  EXPECT_EQ(MapUtils::GetCurNpcCostTili(3, 4), -1);
}

TEST_F(TheMap, ItemsAndCurrenciesFindTheirRows) {
  Rows(R"({"Resource_Icon": [{"id": "ResFood", "ClientSearch": 3}], "Item_Main": [{"id": "1000", "Use": 1}]})");
  ItemInfoMain item;
  // "3" finds the food row by its ClientSearch. The one item takes all three ids in turn, so
  // "1000" also shows that an earlier currency mark is taken back.
  for (auto [id, currency] : {std::pair{"ResFood", true}, {"3", true}, {"1000", false}})
    EXPECT_TRUE(item.Recv(id, 1) && item.isCurrency == currency && item.IsUsable() == !currency) << id;
  // Recv has to run first, since it writes the message that Logged looks for.
  EXPECT_TRUE(!item.Recv("999", 1) && Logged("currency defination not found"));
}

TEST_F(TheMap, AnAlliancesBuildingIsCountedOnToNow) {
  using enum eAllianceBuildingType;
  // This is in milliseconds but LastCalcTime in seconds, which puts the last count 10 seconds
  // back.
  TimeMod::Inst().OnSyncServerTime(1'700'000'000'000, 0, 0, false);
  MapObjAllianceBuildingInfoComponent building(nullptr);
  building.Durability(15);
  building.RemainRes(99);
  building.Speed(-2);
  building.LastCalcTime = 1'700'000'000 - 10;
  // Where durability runs on, it is 15 + 2 * 10 = 35; elsewhere the stored 15 stands. The 99 left
  // are reported only for the Flag in state 1.
  for (auto [type, state, remains, durability] :
       {std::tuple{Flag, 0, 0, 15}, {Fortress, 0, 0, 35}, {Flag, 1, 99, 35}, {Fortress, 2, 0, 15}}) {
    building.AllianceBuildingType = type;
    building.AlncBuildState(Message::AllianceBuildingState(state));
    EXPECT_EQ(AllianceTerritoryMod::Inst().CalcRemainRes(&building), remains);
    EXPECT_EQ(AllianceTerritoryMod::Inst().CalcAlncBuildingDurability(&building), durability);
  }
}

}  // namespace
