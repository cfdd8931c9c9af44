// City flags, and the worm's buildings that are shown like them.
#include "worldmap/objects/kinds/cityflag/MapFamousCityFlag.h"

#include "facade/Territory.h"
#include "render/quality/QualityConfig.h"
#include "render/quality/QualityMod.h"
#include "worldmap/objects/kinds/worm/WormBuildings.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"
#include "worldmap/objects/territory/TerritoryMod.h"
#include "worldmap/objects/testing/EventKinds.h"
#include "worldmap/objects/testing/KindsTest.h"

namespace SlgGame {
namespace {

struct FlagTest : KindsTest {
  // The alliance is cleared at both ends, so a test that joins one leaves nothing behind for the
  // next.
  FlagTest() : KindsTest(EventKinds::Files(), EventKinds::kRows) { player.AllianceId = 0; }
  ~FlagTest() override { player.AllianceId = 0; }

  // "1" for each effect of the player's alliance, "2" for each of the others'.
  std::string Effects(const ObjectDataBase* obj) {
    // The digit right after this prefix tells the two effects apart: a part named
    // "eff_cj_xzdzq11_qizi02" adds "2". Two parts add two digits, so the result also shows
    // duplicates.
    constexpr std::string_view kName = "eff_cj_xzdzq11_qizi0";
    // The effects are parts of the loaded model, so the search must wait for the loads.
    FinishLoads();
    std::string effects;
    for (host::Transform* part : ContentOf(obj).MainGO()->GetComponentsInChildren<host::Transform>())
      if (part->Name().starts_with(kName)) effects += part->Name()[kName.size()];
    return effects;
  }
};

TEST_F(FlagTest, StrangersSeeItOnlyOnceItIsPlanted) {
  auto record = EventKinds::Flag();
  auto* flag = ShowAs<MapFamousCityFlag>(record);
  // The order matters. State 3 is expected hidden straight after 1 but visible after 2, so what a
  // stranger sees depends on the states before it, and 0 hides the flag again.
  for (auto [state, seen] : {std::pair{1, false}, {3, false}, {2, true}, {3, true}, {0, false}}) {
    record->FamousCityFlag()->State(state);
    Change(record);
    Settle();
    EXPECT_EQ(flag->IsLoadedAndVisible(), seen) << state;
  }
}

TEST_F(FlagTest, JoiningItsAllianceRevealsItAndChangesItsEffect) {
  KindsRig::Run(TerritoryMod::Inst());
  // It takes the next id so that both flags can be on the map at once.
  auto rising = EventKinds::Flag(EventKinds::kFlag + 1);
  rising->FamousCityFlag()->State(0);
  auto standing = EventKinds::Flag();
  Show({standing, rising});
  MapObjBase *planted = registry.GetMapObj(EventKinds::kFlag), *hidden = registry.GetMapObj(EventKinds::kFlag + 1);
  // The player is still in no alliance, so the standing flag counts as another's.
  EXPECT_EQ(Effects(planted), "2");
  EXPECT_FALSE(hidden->IsLoadedAndVisible());

  player.AllianceId = 5;
  // The assignment only changes the field; this call announces the change to the flags.
  Facade::Territory::AlncInfoChgRefreshCityFlag();
  Settle();
  ASSERT_TRUE(hidden->IsLoadedAndVisible());
  EXPECT_EQ(Effects(planted) + Effects(hidden), "11");
  // A second announcement with nothing changed must leave "1" and not add another effect to make
  // "11".
  Facade::Territory::AlncInfoChgRefreshCityFlag();
  EXPECT_EQ(Effects(planted), "1");
  // The effect goes when the camera is far and comes back exactly once when it is near again.
  Zoom(50);
  EXPECT_EQ(Effects(planted), "");
  Zoom(30);
  EXPECT_EQ(Effects(planted), "1");
  // Now the flag changes sides instead of the player, who stays in 5, so the same flag turns from
  // "1" to "2".
  standing->FamousCityFlag()->AllianceId(6);
  Change(standing);
  EXPECT_EQ(Effects(planted), "2");
}

TEST_F(FlagTest, TheNextFlagOnItsModelHasAllMovingParts) {
  auto millOf = [&](MapObjBase* flag) {
    FinishLoads();
    return Shown(flag, "Mill");
  };
  for (int round = 0; round < 3; ++round) {
    auto record = EventKinds::Flag(EventKinds::kFlag + round);
    MapObjBase* flag = Show(record);
    EXPECT_TRUE(millOf(flag)) << round;
    Zoom(50);
    EXPECT_FALSE(millOf(flag)) << round;
    // The flag goes while its Mill is hidden by distance. The next round, under a new id and with
    // the camera near again, must find the Mill shown, so hiding it may not stick to a model that
    // is used again.
    registry.RemoveMapObj(flag->id);
    Zoom(30);
  }
}

TEST_F(FlagTest, OneThatLoadsWhileTheCameraIsFarShowsAsFarAsItsRowAllows) {
  // With 3 in the row the Sawmill still shows at zoom 50, even though it first appears there.
  Rows(R"({"LodUIControl": [{"id": 101, "showViewlod": 3}]})");
  Zoom(50);
  EXPECT_TRUE(Shown(Show(EventKinds::Flag()), "Sawmill"));
}

TEST_F(FlagTest, StandsOnItsPlainPedestalThoughItLoadedWhileTheCameraWasFar) {
  Rows(R"({"LodUIControl": [{"id": 101, "showViewlod": 2}]})");
  QualityMod& quality = QualityMod::Inst();
  (quality.qualityConfig = Make<QualityConfig>())->qualityInfos.resize(4);
  quality.Level(QualityLevel::Low);
  log.Take();  // it has no profiles
  MapObjBase* flag = Show(EventKinds::Flag());
  Zoom(50);
  // The loads finish while the camera is far, and only then does it come back. The height checked
  // below must be right in spite of that order.
  FinishLoads();
  Zoom(30);
  EXPECT_NEAR(Shown(flag, "Sawmill")->transform()->Position().y, 105.733f, 0.001f);
  // The reference is to the shared instance, so a fresh value is put back for the tests that
  // follow.
  quality = QualityMod();
}

TEST_F(FlagTest, AWormTowerWearsTheModelOfItsActivity) {
  auto record = EventKinds::Tower();
  auto* tower = ShowAs<MapWormTower>(record);
  EXPECT_TRUE(Shown(tower, "Farm") && HasWidget(tower, EHeadUIType::MapSimpleObjName));
  // Only the activity changes, on a tower that is already shown: the Farm must go as the Quarry
  // comes.
  record->WormTower()->ActId(2);
  Change(record);
  EXPECT_TRUE(Shown(tower, "Quarry") && !Shown(tower, "Farm"));
  EXPECT_EQ(Effects(tower), "2");
  player.AllianceId = 5;
  // Here the news of the alliance reaches the tower through the registry, not through the
  // territory facade as for the flags.
  registry.OnJoinAlliance();
  Frames();
  EXPECT_EQ(Effects(tower), "1");

  EXPECT_TRUE(Shown(ShowAs<MapWormVortex>(EventKinds::Vortex()), "Sawmill"));
  // This id has a record but can't be shown as a vortex, so no object comes back and the log says
  // why.
  EXPECT_EQ(Show(Record(EventKinds::kVortex + 1)), nullptr);
  EXPECT_TRUE(Logged("MapWormVortex WormTower Data Error!"));
}

}  // namespace
}  // namespace SlgGame
