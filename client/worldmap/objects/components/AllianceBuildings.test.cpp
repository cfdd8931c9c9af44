/*
 * Checks which changes two alliance map components report when one and the same server record is
 * loaded repeatedly. Each test fills a config table, builds a component with no owning object,
 * feeds it through LoadData and then collects the change bits, so that a value reported once can
 * be told from one reported with each record.
 */
#include "config/ConfigTest.h"
#include "config/tables/TableAlliance_Boss_Main.h"
#include "messages/game/map_objects.h"
#include "worldmap/objects/components/buildings/MapObjAllianceBuildingInfoComponent.h"
#include "worldmap/objects/components/buildings/MapObjAllianceTrapComponent.h"

namespace SlgGame {
namespace {

using Bit = DataRefreshedBitFlag;

struct AllianceBuildings : ConfigTest {
  // The mask starts at 0 because OnRefreshEvent adds its bits to it. Asking also uses the changes
  // up, so a second load of an equal record can come out as 0.
  static uint64_t Reported(IMapObjDataComponent& component) {
    uint64_t mask = 0;
    component.OnRefreshEvent(mask);
    return mask;
  }
};

TEST_F(AllianceBuildings, AnAmountReportsOnceAndFireWithEachRecord) {
  Rows(R"({"Alliance_Build": [{"id": 4, "BuildingType": 1}]})");
  MapObjAllianceBuildingInfoComponent building(nullptr);
  auto record = Message::MapObjectAllianceBuilding::New();
  record->BuildId(4);
  record->Hp(10);
  record->State(Message::BUILD_STATE_BUILD);
  for (uint64_t bits : {Bit::ResourceNum | Bit::StateChanged, uint64_t(0)}) {
    building.LoadData(*record);
    EXPECT_EQ(Reported(building), bits);
  }
  EXPECT_TRUE(building.AllianceBuildingType == eAllianceBuildingType::Fortress && !building.ModelMapConfig);

  // Fire brings its bit again although nothing in the record differs between the two loads.
  record->Fire(true);
  for (int again = 0; again < 2; ++again) {
    building.LoadData(*record);
    EXPECT_EQ(Reported(building), Bit::ResourceNum);
  }
  building.Clear();
  EXPECT_FALSE(building.IsFire() || building.AllianceBuildingConfig);
}

TEST_F(AllianceBuildings, ATrapsStateReportsOnceAndItsAttackWithEachRecord) {
  Rows(R"({"Alliance_Boss_Main": [{"id": 1, "State": 1}, {"id": 9, "State": 2}]})");
  MapObjAllianceTrapComponent trap(nullptr);
  auto record = Message::MapObjectAllianceTrap::New();
  record->State(2);
  record->AttackAction(true);
  // State 2 is new for the first load alone; the attack comes back with the second.
  for (uint64_t bits : {Bit::MapAllianceTrapChanged | Bit::MapAllianceTrapPlaySkill, Bit::MapAllianceTrapPlaySkill}) {
    trap.LoadData(record.get());
    EXPECT_EQ(Reported(trap), bits);
  }
  EXPECT_EQ(trap.BossMainConfig()->id, 9);
}

}  // namespace
}  // namespace SlgGame
