// Components that work something out from their rows.
#include <gmock/gmock.h>

#include "config/ConfigTest.h"
#include "engine/core/D.h"
#include "host/base/LogLines.h"
#include "worldmap/objects/components/InsObjComponent.h"
#include "worldmap/objects/components/buildings/LeagueDuelComponents.h"
#include "worldmap/objects/components/buildings/MapObjMineInfoComponent.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"

namespace SlgGame {
namespace {

// Members are built before the constructor's body runs, so log already exists when the callback of
// D is set up.
struct RowComponents : ConfigTest {
  RowComponents() { VlkGame::D::InitLogCallback(false, false, true, true); }
  host::LogLines log;
};

TEST_F(RowComponents, AnInstancesObjectStandsWhereItsTwoRowsPutIt) {
  // Row 11 is complete. Each of the others breaks one thing: 12 has a LocalPosition of two
  // numbers, 13 has no Rotation, 14 names an instance without a row, and 15 names one whose
  // Position is too short.
  Rows(R"({"MapPos_Instance": [{"id": 1, "Position": [100, 0, 200]}, {"id": 2, "Position": [1]}], "MapPos_InstanceDeploy": [
    {"id": 11, "InstanceId": 1, "ObjType": 3, "LocalPosition": [1, 2, 3], "Rotation": [0, 90, 0]},
    {"id": 12, "InstanceId": 1, "LocalPosition": [1, 2], "Rotation": [0, 0, 0]}, {"id": 13, "InstanceId": 1, "LocalPosition": [1, 2, 3]},
    {"id": 14, "InstanceId": 9, "LocalPosition": [1, 2, 3], "Rotation": [0, 0, 0]},
    {"id": 15, "InstanceId": 2, "LocalPosition": [1, 2, 3], "Rotation": [0, 0, 0]}]})");
  InsObjComponent object(nullptr);
  object.DeployCfgId(11);
  EXPECT_TRUE(object.IsLoadSucceed && object.DeployType == eInstanceDeployType::OurTroop);
  // The instance's position plus the local one: 100 + 1, 0 + 2, 200 + 3.
  EXPECT_EQ(object.Position, host::Vec3(101, 2, 203));
  // A turn of 90 degrees about the y axis takes forward, (0, 0, 1), to (1, 0, 0).
  EXPECT_NEAR((object.Rotation * host::Vec3(0, 0, 1)).x, 1, 0.001f);
  // The same object is used throughout, so the first failure also shows that IsLoadSucceed falls
  // back to false after a good load. Id 10 has no row at all.
  for (auto [id, line] : {std::pair{10, "中找不到id:10"},
                          {12, "id:12的数据 LocalPosition"},
                          {13, "Rotation 字段"},
                          {14, "Instance 中找不到id:9"},
                          {15, "id:2的数据 Position"}}) {
    object.DeployCfgId(id);
    EXPECT_FALSE(object.IsLoadSucceed);
    EXPECT_THAT(log.Take(), testing::HasSubstr(line));
  }
}

TEST_F(RowComponents, AnArsenalsIconGoesByItsStateAndHolder) {
  Rows(R"({"Arsenal_Building": [{"id": 1, "map_build_icon": "a#b#c#d#e#f"}, {"id": 2, "map_build_icon": "a"}]})");
  PlayerBaseDataMain::Inst().AllianceId = 7;
  LeagueDuelBuildBasicesComponent arsenal(nullptr);
  arsenal.TableId(1);
  EXPECT_EQ(arsenal.MiniMapIcon(), "a");
  arsenal.State(EBuildState::Open);
  // We are alliance 7. The holder makes no difference in sub-states 0 and 1, but picks between two
  // icons in 2 and 3. Sub-state 4 is unknown and gives no icon.
  for (auto [subState, holder, icon] :
       {std::tuple{0, 7, "b"}, {1, 8, "b"}, {2, 7, "c"}, {2, 8, "d"}, {4, 7, ""}, {3, 7, "e"}, {3, 8, "f"}}) {
    arsenal.SubState(subState);
    arsenal.AllianceId(holder);
    EXPECT_EQ(arsenal.MiniMapIcon(), icon);
  }
  // The building is still open in sub-state 3 and held by 8, which asks for entry 5, while row 2
  // has just one entry.
  arsenal.TableId(2);
  EXPECT_EQ(arsenal.MiniMapIcon(), "");
  EXPECT_THAT(log.Take(), testing::HasSubstr("Arsenal_Building 2"));
  // The player data is a shared instance, so the alliance is put back for the tests that follow.
  PlayerBaseDataMain::Inst().AllianceId = 0;
}

TEST_F(RowComponents, AGatheringPointNeedsAllItsRows) {
  Rows(
      R"({"Model_Map": [{"id": 1}], "Resource_Icon": [{"id": "ResFood"}], "Arsenal_Gather": [{"id": 1, "model": 1}, {"id": 2, "model": 9}],
    "Map_Resource": [{"id": 1, "ResourceModelId": 1, "CurrencyType": "ResFood"}, {"id": 2, "ResourceModelId": 9, "CurrencyType": "ResFood"},
                     {"id": 3, "ResourceModelId": 1, "CurrencyType": "ResAir"}]})");
  // Resource 2 and gathering row 2 point to model 9, which has no row; resource 3 lacks its
  // currency's icon; 4 and 3 have no row themselves. With both ids 0 the call is expected to
  // succeed.
  for (auto [resId, confType, found] : {std::tuple{1, 0, true},
                                        {2, 0, false},
                                        {3, 0, false},
                                        {4, 0, false},
                                        {0, 1, true},
                                        {0, 2, false},
                                        {0, 3, false},
                                        {0, 0, true}})
    EXPECT_EQ(MapObjMineInfoComponent(nullptr).SetResId(resId, confType), found) << resId << " " << confType;
}

}  // namespace
}  // namespace SlgGame
