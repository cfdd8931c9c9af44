/*
 * Drives bounties through server records, zooming and simulated time, and checks widgets, shown
 * objects and facade calls. The cases cover the timing of the opening box, its cancellation, the
 * mirrored castle, reuse of a pooled object and the birth of new ones. Records are changed in
 * place and sent again with Change, so a field set earlier stays set in later sends.
 */
#include "facade/Common.h"
#include "facade/MapObjects.h"
#include "game/TimeMod.h"
#include "worldmap/objects/kinds/bounty/MapBountyContent.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"
#include "worldmap/objects/testing/EventKinds.h"
#include "worldmap/objects/testing/KindsTest.h"

namespace SlgGame {
namespace {

using namespace Message;
using enum EHeadUIType;

struct BountyTest : KindsTest {
  BountyTest() : KindsTest(EventKinds::Files(), EventKinds::kRows) {
    // The handler is registered under this fixture, and opened counts the end of the opening
    // animation, not its start.
    Facade::Common::OnBountyPlayOpenBoxEnd += {this, [this](const host::Vec3&) { ++opened; }};
  }
  int opened = 0;
};

TEST_F(BountyTest, ItsBoxOpensOnceHalfwayThroughTheDigging) {
  auto record = EventKinds::Bounty();
  auto* bounty = ShowAs<MapBounty>(record);
  EXPECT_TRUE(Shown(bounty, "Farm") && HasWidget(bounty, BountyBubble) && !HasWidget(bounty, CaveBubble));

  EventKinds::Dig(*record);
  Change(record);
  // The two waits bracket the start of the opening: at 0.7 s the cave bubble still shows, and by
  // 1.2 s it has given way to the effect. The end callback follows 0.5 s after the start, so
  // opened is still 0 there.
  Seconds(0.7f);
  EXPECT_TRUE(HasWidget(bounty, CaveBubble) && !Shown(bounty, "Eff_dashijie"));
  Seconds(0.5f);
  EXPECT_TRUE(!HasWidget(bounty, CaveBubble) && Shown(bounty, "Eff_dashijie"));
  EXPECT_EQ(opened, 0);
  // The same record again, after the box has opened, must not start a second opening.
  Change(record);
  Seconds(2);
  EXPECT_EQ(opened, 1);
}

TEST_F(BountyTest, NoBoxOpensForADiggerWhoLeavesEarly) {
  auto record = EventKinds::Bounty();
  Show(record);
  // The first round stops digging after 0.5 s and expects opened to be 0; the second digs on and
  // expects 1. The second also proves that a cancelled opening can be armed again.
  for (bool leaves : {true, false}) {
    EventKinds::Dig(*record);
    Change(record);
    Seconds(0.5f);
    if (leaves) {
      record->Bounty()->ProBar(0);
      Change(record);
    }
    Seconds(2);
    EXPECT_EQ(opened, !leaves);
  }
}

TEST_F(BountyTest, NoBoxOpensWhereThePlayerCannotSeeIt) {
  auto record = EventKinds::Bounty();
  auto* bounty = ShowAs<MapBounty>(record);
  // Away from OutHome the digging still shows its bubble, but the opening isn't armed.
  GameState::HomeState(EHomeState::EnteringHome);
  EventKinds::Dig(*record);
  Change(record);
  Seconds(2);
  EXPECT_TRUE(HasWidget(bounty, CaveBubble));

  GameState::HomeState(EHomeState::OutHome);
  EventKinds::Dig(*record);
  Change(record);
  // Here the opening may be armed, and zooming out before it is due must cancel it.
  Zoom(200);
  Seconds(2);
  EXPECT_EQ(opened, 0);
}

TEST_F(BountyTest, AMirroredCastleIsNamedVanishesOnceAndLeavesNothingToTheNext) {
  int moves = 0;
  MapMainFix::OnOnlyPlayMapCityMove += {this, [&](const host::Vec3&) { ++moves; }};
  auto record = EventKinds::Bounty();
  // Subtype 5 is EBountyType::Castle, which makes Level() return CastleLv.
  record->Bounty()->SubType(5);
  record->Bounty()->ModelId(1002);
  record->Bounty()->CastleLv(9);
  record->Bounty()->Name("Ada");
  auto* castle = ShowAs<MapBounty>(record);
  EXPECT_TRUE(Shown(castle, "Keep") && HasWidget(castle, BuildingName) && HasWidget(castle, CastleOfficer));
  EXPECT_EQ(castle->Level(), 9);
  // Set directly on the object, since LoadBounty doesn't fill CastleState. The record is then sent
  // twice to show that the vanishing plays once.
  castle->CastleState = 1;
  Change(record);
  Change(record);
  EXPECT_EQ(moves, 1);

  registry.RemoveMapObj(EventKinds::kBounty);
  Frames(2);
  auto unknown = EventKinds::Bounty(EventKinds::kBounty + 1);
  unknown->Bounty()->ModelId(777);
  auto* next = ShowAs<MapBounty>(unknown);
  // The rest only means something if the pool handed back the same object, hence ASSERT rather
  // than EXPECT.
  ASSERT_EQ(next, castle);
  EXPECT_TRUE(Logged("LodUIControl Cannot find"));
  EXPECT_FALSE(Shown(next, "Keep") || next->DisAppearing);
  EXPECT_EQ(next->CastleName, "");
}

TEST_F(BountyTest, EachNewOneIsAnnouncedAndBornOnce) {
  int births = 0, stands = 0;
  Facade::Bounty::CreateOrDelete +=
      {this, [](ObjectDataBase* obj, bool) { static_cast<MapBounty*>(obj)->BirthTime(int32_t(TimeMod::Inst().GetServerTime())); }};
  Facade::Bounty::FromTabIdGetBountyQuality = {this, [&](int64_t id) {
                                                 births += id == 55;
                                                 return 1;
                                               }};
  Facade::Bounty::BountyEnable += {this, [&](ObjectDataBase*, host::GameObject* root) { stands += root != nullptr; }};
  for (int n : {1, 2}) {
    auto record = EventKinds::Bounty(EventKinds::kBounty + n);
    Show(record);
    Zoom(200);
    Zoom(30);
    Show(record);
    Seconds(0.6f);
    EXPECT_EQ(births, n);
    // Reading and zeroing stands together lets the later check count only calls made after this
    // point.
    EXPECT_GE(std::exchange(stands, 0), 1);
    Zoom(200);
    Zoom(30);
    // Zooming out again within the 0.5 s delay must cancel the pending announcement that the model
    // stands.
    Zoom(200);
    Seconds(0.6f);
    EXPECT_EQ(stands, 0) << "it is gone again";
    registry.RemoveMapObj(EventKinds::kBounty + n);
  }
  // This handler captures births by reference, so it must be removed before the local goes out of
  // scope.
  Facade::Bounty::FromTabIdGetBountyQuality = nullptr;
}

}  // namespace
}  // namespace SlgGame
