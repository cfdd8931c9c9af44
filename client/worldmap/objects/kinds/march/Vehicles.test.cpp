/*
 * Tests the two vehicle marches, MapAssemble and MapReward, through the registry as the map would
 * drive them. Place builds a march, Levels views it at three distances, and the tests check what
 * shows, when the colour is posted, and how progress and tax are worked out.
 */
#include "game/TimeMod.h"
#include "worldmap/objects/components/owner/MapObjAllianceInfoComponent.h"
#include "worldmap/objects/kinds/march/MapAssemble.h"
#include "worldmap/objects/kinds/march/MapReward.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"
#include "worldmap/objects/testing/MarchesTest.h"

namespace SlgGame {
namespace {

using namespace Message;

struct VehicleTest : MarchesTest {
  template <class T>
  T* Place(int64_t owner, int64_t state) {
    auto base = MarchBaseInfoMsg::New();
    base->PlayerInfo(MarchPlayerInfo::New());
    base->PlayerInfo()->PlayerId(owner);
    base->PlayerInfo()->CurPos(East(0));
    base->MarchStateBit(state);
    base->MarchType(MapObjConst::MOT_BOUNTY_RESCUE);
    // The bar spans ten seconds with now in its middle, so a freshly placed march that counts it
    // stands at 0.5.
    const int64_t now = TimeMod::Inst().GetServerTimeMS();
    base->BarMsg(ProgressBarMsg::New());
    base->BarMsg()->StartMill(now - 5000);
    base->BarMsg()->EndMill(now + 5000);
    T* obj = registry.CreateMapObj<T>(kMarch);
    obj->LoadData(*base);
    registry.SerializeMapObject(obj, MapObjMgrMod::RefreshListType::None, MapObjMgrMod::kForever, true);
    obj->RefreshData(true);
    Settle();
    return obj;
  }
  template <class T>
  std::string Levels(int64_t owner) {
    T* obj = Place<T>(owner, MapObjConst::MSB_Stay);
    std::string seen;
    for (float distance : {1.0f, 30.0f, 200.0f}) {
      Zoom(distance);
      // One letter per distance, nearest first: i for the icon, a for a shown object without it, -
      // for neither. The icon is tested first because it outranks the object's own state.
      seen += HasWidget(obj, EHeadUIType::LODArmy) ? 'i' : obj->ecsState == eObjECSState::Show ? 'a' : '-';
    }
    registry.RemoveMapObj(kMarch);
    // Removal is followed by another zoom so that the object's destruction and the clearing of its
    // widgets can be checked.
    Zoom(30);
    EXPECT_THAT(Posted(), testing::EndsWith("Destroy"));
    EXPECT_THAT(widgets, testing::IsEmpty());
    return seen;
  }
};

TEST_F(VehicleTest, FromAfarOnlyThePlayersOwnShow) {
  EXPECT_EQ(Levels<MapAssemble>(kStranger), "aa-");
  EXPECT_EQ(Levels<MapAssemble>(kPlayer), "aai");
  EXPECT_EQ(Levels<MapReward>(kStranger), "-a-");
  EXPECT_EQ(Levels<MapReward>(kPlayer), "aai");
}

TEST_F(VehicleTest, WearsItsAlliancesColourEachTimeItShows) {
  auto* convoy = Place<MapAssemble>(kStranger, MapObjConst::MSB_Stay);
  convoy->GetAllianceInfo()->Color({1, 0, 0, 1});
  for (float distance : {200.0f, 30.0f, 200.0f, 30.0f}) {
    // Discards what was posted earlier, so the check below sees only this zoom's messages.
    Posted();
    Zoom(distance);
    EXPECT_EQ(Posted().find("Color") != std::string::npos, distance == 30);
  }
}

TEST_F(VehicleTest, ARescueCountsItsWaitAndAConvoyItsTax) {
  auto* rescue = Place<MapReward>(kPlayer, MapObjConst::MSB_Waiting);
  EXPECT_NEAR(rescue->Progress(), 0.5f, 0.03f);
  rescue->EventHandler().Notify_Select(true, true);
  EXPECT_TRUE(HasWidget(rescue, EHeadUIType::Ctrl));
  // Six more seconds pass the bar's end, at five, and progress must stop at 1.
  Wait(6);
  EXPECT_EQ(rescue->Progress(), 1);

  auto info = MarchAssembleInfoMsg::New();
  info->CurrencyList({CurrencyMsg::New(), CurrencyMsg::New()});
  info->TaxRate(0.1f);
  info->CurrencyList()[0]->Count(100);
  info->CurrencyList()[1]->Count(5);
  MapAssemble convoy;
  // The sum is 105 and a tenth of it 10.5, which leaves about 94.5; cutting that down would give
  // 94, not the 95 expected.
  convoy.LoadData(*info);
  EXPECT_EQ(convoy.CurCurrencyCntTaxRate(), 95);
}

}  // namespace
}  // namespace SlgGame
