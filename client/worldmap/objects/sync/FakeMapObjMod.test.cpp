/*
 * Sends pushed marches to FakeMapObjMod and asks the registry which of them are left. The single
 * test goes through changes on a loaded map, messages that wait for one, a listener that removes
 * its march during a refresh, and Dispose.
 */
#include "worldmap/objects/sync/FakeMapObjMod.h"

#include "game/TimeMod.h"
#include "messages/game/marches.h"
#include "worldmap/objects/kinds/march/MapCommonMarch.h"
#include "worldmap/objects/model/ObjEvents.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"
#include "worldmap/objects/testing/KindsRig.h"
#include "worldmap/scene/BigSceneFx.h"

namespace SlgGame {
namespace {

using namespace Message;

struct PushedMarches : testing::Test, KindsRig {
  PushedMarches() : KindsRig({}, R"({"Model_Base": [{"id": 1, "ModelScale": 1}], "March_StatusNew": [{"id": 0}]})") {
    KindsRig::Run(FakeMapObjMod::Inst());
  }
  // The module is a singleton, so its marches would otherwise stay for the next test.
  ~PushedMarches() override { FakeMapObjMod::Inst().Clear(0); }
  void TearDown() override { EXPECT_EQ(log.Take(), ""); }

  static Held<Vector2Msg> At(int32_t x, int32_t y) {
    auto pos = Vector2Msg::New();
    pos->X(x);
    pos->Y(y);
    return pos;
  }
};

TEST_F(PushedMarches, GoOnTheServersWordOrAtTheirRoutesEnd) {
  auto pushed = [](int64_t id) {
    auto record = Record(id);
    record->ObjHeader()->SimpleMapObj()->Version(INT32_MAX);  // the client counts on from it
    record->HMarch(MapObjectHMarch::New());
    auto& march = *record->HMarch();
    march.PlayerId(kCastle);
    march.MarchType(HM_MINE);
    march.MarchState(HS_MOVING);
    march.Path(HMarchPathInfo::New());
    march.Path()->RoutePosList({At(50000, 50000), At(50200, 50000)});
    march.Path()->Pos(At(50000, 50000));
    march.Path()->Speed(10'000);
    march.Path()->ReachTime(TimeMod::Inst().GetServerTimeMS() + 2000);
    auto one = FakeMapObj::New();
    one->FakeObj(record);
    return one;
  };
  auto change = [&](int32_t operation, int64_t id) {
    auto message = SCFakeMapObjChg::New();
    message->OpType(operation);
    message->OpFakeObj(pushed(id));
    Recv(message);
  };
  change(1, 200'001);
  // Operation 3 is an update, yet it has to create a march whose id is new.
  change(3, 200'002);
  Seconds(1.5f);
  ASSERT_TRUE(registry.GetMapObj(200'001) && registry.GetMapObj(200'002)->IsLoadedAndVisible());
  change(2, 200'001);
  EXPECT_FALSE(registry.GetMapObj(200'001));
  // Now 2.5 seconds have passed against a route of 2, which leaves room for one of the half-second
  // updates after the arrival.
  Seconds(1);
  EXPECT_FALSE(registry.GetMapObj(200'002));

  map->UnloadBigScene();
  auto list = SCFakeMapObj::New();
  list->FakeMarchList({pushed(200'004), pushed(200'005)});
  Recv(list);
  // Has to wait behind the list. Handled at once it would find nothing, and the list would then
  // bring 200'004 back.
  change(2, 200'004);
  Enter();
  // Drops what loading has logged, or TearDown would fail on it.
  log.Take();
  EXPECT_TRUE(!registry.GetMapObj(200'004) && registry.GetMapObj(200'005)) << "one left while the map was loading";

  MapObjBase* march = registry.GetMapObj(200'005);
  march->EventHandler().AddEventListener(DataRefreshedEvent::SEventId(), [&](IObjEventData&) { registry.RemoveMapObj(200'005); });
  change(3, 200'005);
  march->EventHandler().Clear();
  // The new object may be the removed one, reused from the pool, so visibility forced after the
  // removal would show here.
  EXPECT_FALSE(registry.CreateMapObj<MapCommonMarch>(200'006)->ForceVisible()) << "of one that its listener removed";

  change(1, 200'003);
  FakeMapObjMod::Inst().Dispose();
  EXPECT_FALSE(FakeMapObjMod::Inst().Get(200'003)) << "after a restart the id is another's";
}

}  // namespace
}  // namespace SlgGame
