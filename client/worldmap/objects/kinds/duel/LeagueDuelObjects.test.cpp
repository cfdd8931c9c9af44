/*
 * Tests league duel objects from the message to what can be seen on the map. A fixture supplies
 * table files, rows and sample records; the tests show a record, change the zoom or the record,
 * and ask for named parts of the model, widgets or log lines. Loads and timers move on when a test
 * says so, which lets it look at the moments between a request and its result.
 */
#include "worldmap/objects/kinds/duel/LeagueDuelObjects.h"

#include "facade/Audio.h"
#include "host/objects/GameObject.h"
#include "host/objects/Scene.h"
#include "host/objects/Transform.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/MapUtils.h"
#include "worldmap/objects/hooks/MapMainFix.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"
#include "worldmap/objects/testing/EventKinds.h"
#include "worldmap/objects/testing/KindsTest.h"

namespace SlgGame {
namespace {

struct DuelTest : KindsTest {
  DuelTest() : KindsTest(EventKinds::Files(), EventKinds::kRows) {}
};

TEST_F(DuelTest, AnArsenalIsShieldedWhileProtectedAndSeenFromNear) {
  auto record = EventKinds::Arsenal();
  auto* arsenal = ShowAs<LeagueDuelBuild>(record);
  // Gathers model, dust and shield in one tuple, so that one comparison also catches a part that
  // stays behind when the others go.
  auto seen = [&] { return std::tuple(!!Shown(arsenal, "Quarry"), !!Shown(arsenal, "Dust"), !!Shown(arsenal, "Shield")); };
  ASSERT_EQ(seen(), std::tuple(true, true, true));
  EXPECT_EQ(Shown(arsenal, "Shield")->transform()->LocalScale(), host::Vec3(3));
  Zoom(200);
  EXPECT_EQ(seen(), std::tuple(false, false, false));
  // Removes the arsenal while it is far away and shows it again at 50, to cover one that comes
  // into view at a distance and not just one that is zoomed out of.
  registry.RemoveMapObj(arsenal->id);
  Zoom(50);
  arsenal = ShowAs<LeagueDuelBuild>(record);
  EXPECT_EQ(seen(), std::tuple(false, false, false));
  Zoom(30);
  EXPECT_EQ(seen(), std::tuple(true, true, true));
  // Open comes first, as the sample is protected already: the shield must go and then come back,
  // while model and dust stay through both changes.
  for (EBuildState state : {EBuildState::Open, EBuildState::Protect}) {
    record->ArsenalCity()->State(int32_t(state));
    Change(record);
    EXPECT_EQ(seen(), std::tuple(true, true, state == EBuildState::Protect));
  }
}

TEST_F(DuelTest, AModelThatLoadsAfarShowsAsFarAsItsRowAllows) {
  // Raises the level up to which the row lets the model show; without this row the first test sees
  // no model at the same zoom of 50.
  Rows(R"({"LodUIControl": [{"id": 101, "showViewlod": 3}]})");
  Zoom(50);
  EXPECT_TRUE(Shown(Show(EventKinds::Arsenal()), "Quarry"));
}

TEST_F(DuelTest, NoArsenalHasAnIconWhereThePlayerHasSwitchedThemOff) {
  auto record = EventKinds::Arsenal();
  auto* arsenal = ShowAs<LeagueDuelBuild>(record);
  auto hasIcon = [&] { return HasWidget(arsenal, EHeadUIType::LodCommonIconStatic); };
  // The order matters: switched on first and off second, so the second round starts from the state
  // that the first has left behind.
  for (bool off : {false, true}) {
    module.DisableLayerLOD3UI(module.LayerIDLeagueDuelBuild, off, true);
    Zoom(50);
    EXPECT_TRUE(hasIcon()) << "this near they always do";
    Zoom(200);
    // This far out the icon follows the player's switch, whereas at 50 it is there in both rounds.
    EXPECT_EQ(hasIcon(), !off);
    registry.RemoveMapObj(arsenal->id);
    arsenal = ShowAs<LeagueDuelBuild>(record);
    EXPECT_EQ(hasIcon(), !off) << "it came into view there";
    registry.RemoveMapObj(arsenal->id);
    Zoom(30);
    Show(record);
    // Zooms out before the loads are finished, so the model arrives for a view that has already
    // changed; the icon must not depend on that order.
    Zoom(200);
    FinishLoads();
    EXPECT_EQ(hasIcon(), !off) << "its model came when it was far away already";
  }
}

TEST_F(DuelTest, AnArsenalsPopUpHearsTheFirstRefresh) {
  std::vector<bool> heard;
  // Records at each refresh whether the pop-up exists by then. A widget made after the first
  // refresh would miss the data it brought.
  MapMainFix::HeadUIRefresh = [&](const MapMainFix::HeadUI&, uint64_t) {
    heard.push_back(widgets.contains({EventKinds::kArsenal, EHeadUIType::LeagueDuelPop}));
  };
  Show(EventKinds::Arsenal());
  // The hook captures local variables by reference, so it has to be cleared before they go out of
  // scope.
  MapMainFix::HeadUIRefresh = nullptr;
  // An assertion and not an expectation, because the next line reads the first element.
  ASSERT_FALSE(heard.empty());
  EXPECT_TRUE(heard[0]);
}

TEST_F(DuelTest, WithoutItsRowAnArsenalIsRefusedAndADropHasNoModel) {
  auto arsenal = EventKinds::Arsenal(), drop = EventKinds::Drop();
  // 777 is an id without a row. The arsenal's load fails, so no object comes back; the drop's does
  // not, so an object is there but has no model.
  arsenal->ArsenalCity()->TabId(777);
  drop->InstanceDrop()->TabId(777);
  EXPECT_EQ(Show(arsenal), nullptr);
  EXPECT_TRUE(Logged("invalid TabId=777"));
  EXPECT_FALSE(Shown(Show(drop), "Quarry"));
  EXPECT_TRUE(Logged("Set Config Error drop.TabId = 777"));
}

TEST_F(DuelTest, ADropFliesFromItsCityAndThenLiesThere) {
  int sounds = 0;
  Facade::Audio::AddSound = {this, [&](int32_t id, bool) {
                               // Counts the flight sound alone and ignores others.
                               sounds += id == 500112;
                               return Facade::Audio::Handle();
                             }};
  View({});
  auto score = Message::SCCityDropScore::New();
  // Puts the city 4 units from the start along x, so the flight has a distance to cover and its
  // end differs from its beginning.
  score->CityPos(MapUtils::ClientPosToMsgMapPos(kStart + host::Vec3(4, 0, 0)));
  auto record = EventKinds::Drop();
  score->DropListList({record.get()});
  Recv(score);
  FinishLoads();
  Settle();
  auto* drop = dynamic_cast<LeagueDuelDrop*>(registry.GetMapObj(EventKinds::kDrop));
  ASSERT_TRUE(drop);
  // The drop exists while its trail is in the air but must not be seen yet; the sound has been
  // played once.
  EXPECT_FALSE(drop->IsLoadedAndVisible());
  EXPECT_EQ(sounds, 1);

  // At 1.3 seconds the flight of one second is over and the bloom has begun, while the trail,
  // which lives for two, has not yet gone.
  Seconds(1.3f);
  Settle();
  FinishLoads();
  int arrived = 0;
  auto scenes = host::Scene::All();
  // Adds the kept scene if the list lacks it, and tests for it first so that no effect is counted
  // twice.
  if (std::ranges::count(scenes, host::Scene::Kept()) == 0) scenes.push_back(host::Scene::Kept());
  for (host::Scene* scene : scenes)
    for (host::Transform* root : scene->Roots())
      for (host::Transform* part : root->gameObject()->GetComponentsInChildren<host::Transform>(false))
        arrived += part->Name().starts_with("eff_lianmeng_trail") && glm::distance(part->Position(), drop->Position()) < 0.05f;
  EXPECT_EQ(arrived, 2) << "the trail and its bloom";
  EXPECT_TRUE(Shown(drop, "Quarry"));
  // Width and height come from the table row, the count from the message.
  EXPECT_EQ(std::tuple(drop->ModelWidth(), drop->ModelHeight(), drop->BasicesComponent()->DropCnt), std::tuple(5, 1, 30));
  Zoom(200);
  EXPECT_FALSE(Shown(drop, "Quarry") || Shown(drop, "Dust"));
}

TEST_F(DuelTest, ADropThatIsRemovedAsItComesHidesNobody) {
  auto record = EventKinds::Drop();
  auto* drop = Show(record);
  registry.RemoveMapObj(drop->id);
  // The handler is set on a drop that was removed already and removes it again in the middle of
  // its refresh; this relies on the next drop taking the same memory.
  drop->RegDataRefreshEvent({this, [&](IObjEventData&) { registry.RemoveMapObj(drop->id); }});
  auto score = Message::SCCityDropScore::New();
  score->CityPos(MapUtils::ClientPosToMsgMapPos(kStart));
  score->DropListList({record.get()});
  Recv(score);
  // A flag left set on the removed drop would pass to the next object and keep that one hidden.
  EXPECT_FALSE(drop->ForceInVisible()) << "another will have its memory";
}

}  // namespace
}  // namespace SlgGame
