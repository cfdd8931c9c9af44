/*
 * Exercises alliance flags, fortresses, resource fields and traps while their records change, the
 * camera moves and the player selects them. The usual path is to build a record, show it, edit
 * that same record in place and send it again with Change, then look at model parts, head widgets
 * or calls to hooks. Camera distance matters throughout: at 30 the model is drawn, from 50 on it
 * is not, and what belongs to it must go and return with it. Traps can also become armies, which
 * are judged by the commands waiting in CommandCenter. The player's alliance, the operation state
 * and the MapMainFix hooks lie outside the objects and influence them.
 */
#include "army/builders/CmdArmyCreateCenter.h"
#include "army/commands/CommandCenter.h"
#include "army/commands/FightCommands.h"
#include "army/commands/LifeCommands.h"
#include "army/commands/MoveCommands.h"
#include "army/managers/ArmyManager.h"
#include "game/OpStateMain.h"
#include "host/entities/World.h"
#include "host/particles/LineRenderer.h"
#include "messages/game/marches.h"
#include "worldmap/objects/kinds/alliance/MapAllianceFlagContent.h"
#include "worldmap/objects/kinds/alliance/MapAllianceFortressContent.h"
#include "worldmap/objects/kinds/alliance/MapAllianceResContent.h"
#include "worldmap/objects/kinds/alliance/MapAllianceTrapContent.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"
#include "worldmap/objects/player/PlayerMarchData.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"
#include "worldmap/objects/testing/AllianceRecords.h"
#include "worldmap/objects/testing/KindsTest.h"
#include "worldmap/scene/BigSceneFx.h"
#include "worldmap/scene/Scene.h"
#include "worldmap/view/camera/CameraControlComponent.h"

namespace SlgGame {
namespace {

using namespace Message;
using host::Vec3;
using enum EHeadUIType;

// Deriving from AllianceRecords as well lets the tests use its builders and constants without
// qualification.
struct AllianceTest : KindsTest, AllianceRecords {
  AllianceTest() : KindsTest(AllianceRecords::Files(), AllianceRecords::kRows) {}
  // The hooks may hold lambdas that refer to locals of a test that has ended. This destructor runs
  // before that of KindsTest, so nothing the base class tears down can call them any more.
  ~AllianceTest() override {
    player.AllianceId = 0;
    MapMainFix::AllianceTerritoryMod_OnSelectedFortress = nullptr;
    MapMainFix::OnShowUI3DInteraction = nullptr;
  }
};

TEST_F(AllianceTest, AFlagRisesInThreePhases) {
  auto record = Building(kFlag);
  auto& part = *record->AllianceBuilding();
  part.State(BUILD_STATE_BUILD);
  part.Hp(90);
  auto* flag = ShowAs<MapAllianceFlag>(record);
  auto& proxy = *flag->Content()->ResProxy;
  EXPECT_EQ(proxy.BuildingPhase(), 0);
  for (auto [hp, phase] : {std::pair{25, 1}, {26, 2}, {76, 2}, {75, 3}}) {
    part.Hp(hp);
    Change(record);
    EXPECT_EQ(proxy.BuildingPhase(), phase) << hp;
  }
  // Without its model the flag has neither scaffold nor phase, so the phase reads 0. Back at 30
  // both must return, with the phase of the last hp sent.
  Zoom(50);
  EXPECT_FALSE(Shown(flag, "Scaffold") || proxy.BuildingPhase());
  Show({record, Building(kFlag, kBuilding + 1)});
  EXPECT_FALSE(HasWidget(registry.GetMapObj(kBuilding + 1), AllianceName)) << "where the icons are";
  Zoom(30);
  EXPECT_TRUE(Shown(flag, "Scaffold") && proxy.BuildingPhase() == 3);
}

// Each string has one letter per state in the order of the inner loop: normal, build, fail,
// suspended. So "-S-S" says that a flag keeps its scaffold while building is suspended, and "-S--"
// that a fortress does not.
TEST_F(AllianceTest, EachKindHasItsScaffoldInItsOwnStates) {
  int64_t id = kBuilding;
  for (auto [build, expected] : {std::pair{kFlag, "-S-S"}, {kFortress, "-S--"}, {kOre, "----"}}) {
    auto record = Building(build, ++id);
    MapObjBase* obj = Show(record);
    std::string seen;
    for (auto state : {BUILD_STATE_NORMAL, BUILD_STATE_BUILD, BUILD_STATE_FAIL, BUILD_STATE_BUILD_SUSPEND}) {
      record->AllianceBuilding()->State(state);
      Change(record);
      seen += Shown(obj, "Scaffold") ? 'S' : '-';
    }
    EXPECT_EQ(seen, expected) << build;

    // The loop above ended in the suspended state, in which a fortress has no scaffold. Its
    // building now begins while no model is drawn, so the scaffold has to be made up for when the
    // camera comes back.
    Zoom(200);
    record->AllianceBuilding()->State(BUILD_STATE_BUILD);
    Change(record);
    FinishLoads();
    Zoom(30);
    EXPECT_EQ(Shown(obj, "Scaffold") != nullptr, expected[1] == 'S') << "begun while the camera was far: " << build;
  }
}

TEST_F(AllianceTest, AnotherRowGivesItAnotherModel) {
  // Both new rows point to model 101, so for the flag and for the field alike the part Farm has to
  // take the place of Post. Only the build id in the record changes; the object stays the same.
  Rows(R"({"Alliance_Build": [{"id": 41, "BuildingType": 2, "TerritoryRange": [5, 6]}, {"id": 42, "BuildingType": 3}],
           "Alliance_Build_Show": [{"id": 41, "ModelId": 101}, {"id": 42, "ModelId": 101}]})");
  int64_t id = kBuilding;
  for (auto [build, next] : {std::pair{kFlag, 41}, {kWood, 42}}) {
    auto record = Building(build, ++id);
    MapObjBase* obj = Show(record);
    ASSERT_TRUE(Shown(obj, "Post"));
    record->AllianceBuilding()->BuildId(next);
    Change(record);
    Settle();
    EXPECT_TRUE(Shown(obj, "Farm") && !Shown(obj, "Post")) << build;
    EXPECT_TRUE(Logged("flag")) << "which that model lacks";
  }
}

TEST_F(AllianceTest, AFlagBurnsOnlyWhereItsModelIsDrawn) {
  auto record = Building(kFlag);
  auto* flag = ShowAs<MapAllianceFlag>(record);
  record->AllianceBuilding()->Fire(true);
  Change(record);
  ASSERT_TRUE(Shown(flag, "Fire"));
  EXPECT_EQ(Shown(flag, "Fire")->transform()->LocalScale(), Vec3(2));
  // The record says fire all the time and is sent again at each distance. At 200 and 50 it must
  // not light anything, since there is no model to burn, and at 30 the fire has to be back.
  for (auto [distance, near] : {std::pair{200.0f, false}, {50, false}, {30, true}}) {
    Zoom(distance);
    Change(record);
    EXPECT_EQ(Shown(flag, "Fire") != nullptr, near) << distance;
  }
  record->AllianceBuilding()->Fire(false);
  Change(record);
  EXPECT_FALSE(Shown(flag, "Fire"));
}

// The header carries the same id, so it changes the same flag, but it has no building part. The 2
// attackers of the full record are ignored and leave the count at 0, while the 3 of the bare
// header are taken and bring up the battle widget.
TEST_F(AllianceTest, AttackersCountOnlyInARecordWithoutTheBuildingsPart) {
  player.AllianceId = kAlliance;
  auto record = Building(kFlag), header = Record(kBuilding, 1, 1);
  record->ObjHeader()->GoingAttackMarhcNum(2);
  header->ObjHeader()->GoingAttackMarhcNum(3);
  auto* flag = ShowAs<MapAllianceFlag>(record);
  EXPECT_FALSE(flag->AtkCount() || HasWidget(flag, MapBattleBuildInfo));
  Change(header);
  EXPECT_TRUE(flag->AtkCount() == 3 && HasWidget(flag, MapBattleBuildInfo));

  record->ObjHeader()->SimpleMapObj()->Version(10);
  // The hp widget follows the Battle flag of the building part, and has to go again once that is
  // false.
  for (bool battle : {true, false}) {
    record->AllianceBuilding()->Battle(battle);
    Change(record);
    EXPECT_EQ(HasWidget(flag, CityBuildingHp), battle);
  }
}

// The hook stands in for the map's territory marking: told counts selections reported for this
// alliance, and marked keeps the last value reported, so it shows whether a mark would still be
// standing.
TEST_F(AllianceTest, ItsLandShowsWhileItOrAnotherOfItsAllianceIsSelected) {
  int told = 0;
  bool marked = false;
  MapMainFix::AllianceTerritoryMod_OnSelectedFortress = [&](bool selected, int64_t alliance) {
    told += selected && alliance == kAlliance;
    marked = selected;
  };
  auto record = Building(kFlag);
  auto* flag = ShowAs<MapAllianceFlag>(record);
  EventHandler& bus = flag->EventHandler();
  // Per state: whether the land appears when another building of the alliance is selected, and how
  // often the hook is told. Selecting the flag itself shows the ring in all three states, even
  // after a failure, when the hook hears nothing.
  for (auto [state, withOthers, tells] :
       {std::tuple{BUILD_STATE_NORMAL, true, 1}, {BUILD_STATE_BUILD, false, 1}, {BUILD_STATE_FAIL, false, 0}}) {
    record->AllianceBuilding()->State(state);
    Change(record);
    bus.Notify_Select(true, true);
    host::GameObject* ring = Shown(flag, "FlagArea");
    ASSERT_TRUE(ring && HasWidget(flag, SelectMapBuild));
    EXPECT_EQ(ring->transform()->LocalScale(), Vec3(20));
    // The ring is centred midway between two multiples of 4: an x of 102, for example, leaves 2.
    EXPECT_EQ(std::fmod(ring->transform()->Position().x, 4.0f), 2);
    // Reads the count and sets it back to 0, so that each state is judged by its own selection.
    EXPECT_EQ(std::exchange(told, 0), tells);
    bus.Notify_Select(false, true);
    flag->Content()->OnAllianceFlagSelected(true, kAlliance + 1);
    EXPECT_FALSE(Shown(flag, "FlagArea"));
    flag->Content()->OnAllianceFlagSelected(true, kAlliance);
    EXPECT_EQ(Shown(flag, "FlagArea") != nullptr, withOthers) << state;
    bus.Notify_OpStateChanged();
    EXPECT_FALSE(Shown(flag, "FlagArea"));
  }
  // Selected while normal, the flag fails and is then deselected. A failed flag does not report
  // being selected, yet it must still withdraw the mark it made earlier.
  for (auto state : {BUILD_STATE_NORMAL, BUILD_STATE_FAIL}) {
    record->AllianceBuilding()->State(state);
    Change(record);
    bus.Notify_Select(state == BUILD_STATE_NORMAL, true);
  }
  EXPECT_FALSE(marked) << "it fell while it was selected";

  auto& proxy = *flag->Content()->ResProxy;
  proxy.IsShowBuildingLine = true;
  proxy._AlncAreaEffectName = "Border.prefab";
  proxy.LoadEffect("Border.prefab", proxy.MainGo(), 1, 1, [&](int handle) { proxy.OnEffectLoaded(handle); });
  auto corners = Shown(flag, "Border")->GetComponent<host::LineRenderer>()->Positions();
  ASSERT_EQ(corners.size(), 5u);
  // Points 0 and 2 are opposite corners, 20 apart in both x and z, so the border encloses a square
  // as wide as the ring's scale of 20.
  EXPECT_EQ(corners[2] - corners[0], Vec3(20, 0, 20));

  record->AllianceBuilding()->State(BUILD_STATE_NORMAL);
  Change(record);
  bus.Notify_Select(true, true);
  EXPECT_TRUE(marked);
  registry.RemoveMapObj(kBuilding);
  EXPECT_FALSE(marked) << "it went out of view while it was selected";

  auto& next = Show(Building(kFlag, kBuilding + 1))->EventHandler();
  next.Notify_Select(true, true);
  // A deselection during the moving of a castle leaves the mark standing. The flag then no longer
  // counts as selected, so its removal must not clear the mark either.
  OpStateMain::CurrentState = eOpState::MoveCity;
  next.Notify_Select(false, true);
  OpStateMain::CurrentState = eOpState::None;
  registry.RemoveMapObj(kBuilding + 1);
  EXPECT_TRUE(marked) << "another may be selected by now";
}

// The last field of a banner is the colour in hex, two digits each for red, green and blue: 0000FF
// becomes {0, 0, 1}. Two buildings of one alliance are given different banners to show that their
// rings do not share a colour.
TEST_F(AllianceTest, EachAlliancesLandHasItsOwnColour) {
  auto ours = Building(kFlag), theirs = Building(kFortress, kBuilding + 1);
  Show({ours, theirs});
  auto colour = [&](int64_t id) {
    return Shown(registry.GetMapObj(id), "FlagArea")->GetComponent<host::Renderer>()->SharedMaterial()->GetColor("_BaseColor");
  };
  auto wear = [&](const Held<MapObject>& record, const char* banner) {
    record->AllianceBuilding()->AlncSimple()->Banner(banner);
    Change(record);
  };
  wear(ours, "1#1#0000FF");
  wear(theirs, "1#1#00FF00");
  for (int64_t id : {kBuilding, kBuilding + 1}) registry.GetMapObj(id)->EventHandler().Notify_AllianceFlagSelect(true, kAlliance);
  EXPECT_EQ(colour(kBuilding), (host::Color{0, 0, 1}));
  EXPECT_EQ(colour(kBuilding + 1), (host::Color{0, 1, 0}));
  // The ring is already on the ground here, so a new banner must recolour it without another
  // selection.
  wear(theirs, "1#1#FF0000");
  EXPECT_EQ(colour(kBuilding + 1), (host::Color{1, 0, 0}));

  // One building leaves the alliance while its ring is shown. The deselection still names the old
  // alliance, and must reach that ring as well or it would stay for good.
  theirs->AllianceBuilding()->AlncSimple()->AllianceId(kAlliance + 1);
  Change(theirs);
  for (int64_t id : {kBuilding, kBuilding + 1}) registry.GetMapObj(id)->EventHandler().Notify_AllianceFlagSelect(false, kAlliance);
  for (int64_t id : {kBuilding, kBuilding + 1}) EXPECT_FALSE(Shown(registry.GetMapObj(id), "FlagArea")) << "one has changed hands";

  auto* flag = static_cast<MapAllianceFlag*>(registry.GetMapObj(kBuilding));
  // Shows the ring directly and not through a selection of the alliance; the alliance's
  // deselection has to hide it all the same.
  flag->Content()->RefreshFlagEffectRing(true, true, true, false);
  flag->EventHandler().Notify_AllianceFlagSelect(false, kAlliance);
  EXPECT_FALSE(Shown(flag, "FlagArea")) << "whoever has shown it";

  flag->EventHandler().Notify_AllianceFlagSelect(true, kAlliance);
  registry.RemoveMapObj(kBuilding);
  // The first flag went while its ring was shown for its alliance. The next one belongs to another
  // alliance and is selected itself, so a deselection meant for the old alliance must not take its
  // ring away.
  auto strangers = Building(kFlag, kBuilding + 2);
  strangers->AllianceBuilding()->AlncSimple()->AllianceId(kAlliance + 1);
  MapObjBase* next = Show(strangers);
  next->EventHandler().Notify_Select(true, true);
  next->EventHandler().Notify_AllianceFlagSelect(false, kAlliance);
  EXPECT_TRUE(Shown(next, "FlagArea")) << "it is selected itself";
  log.Take();  // there are no pictures
}

// Two things write to the same material: the banner sets _ChangeColor, and a battle lowers the
// alpha of _BaseColor. The steps alter one or both, and neither may undo the other. In the last
// step the colour stays red while the battle begins.
TEST_F(AllianceTest, ABuildingThatChangesHandsHasItsNewColourInBattlesToo) {
  auto record = Building(kFlag);
  MapObjBase* flag = Show(record);
  Shown(flag, "Post")->Tag("ChangeColor");
  const struct {
    const char* banner;
    host::Color colour;
    bool battle;
  } steps[] = {{"1#1#0000FF", {0, 0, 1}, true},
               {"1#1#00FF00", {0, 1, 0}, true},
               {"1#1#00FF00", {0, 1, 0}, false},
               {"1#1#FF0000", {1, 0, 0}, false},
               {"1#1#FF0000", {1, 0, 0}, true}};
  for (const auto& step : steps) {
    // A header without the building part brings the battle first, and the full record with the
    // banner follows 0.7 seconds later. The look of the battle has to survive that second record.
    auto header = Record(kBuilding, 1, 1);
    header->ObjHeader()->SimpleMapObj(record->ObjHeader()->SimpleMapObj());
    header->ObjHeader()->BatState(step.battle);
    Change(header);
    Seconds(0.7f);
    record->AllianceBuilding()->AlncSimple()->Banner(step.banner);
    Change(record);
    const auto* material = Shown(flag, "Post")->GetComponent<host::Renderer>()->SharedMaterial();
    EXPECT_EQ(material->GetColor("_ChangeColor"), step.colour);
    EXPECT_EQ(material->GetColor("_BaseColor").a < 1, step.battle) << step.banner;
  }
  log.Take();  // there are no pictures
}

TEST_F(AllianceTest, AStrangersLandIsItsFootprintForAMovingCastle) {
  auto record = Building(kFortress);
  auto* content = ShowAs<MapAllianceFortress>(record)->Content();
  struct Case {
    eOpState op;
    int64_t alliance;
    AllianceBuildingState state;
    int width, height;
  };
  // The first row meets all the conditions for the large footprint: a castle is being moved, the
  // fortress is a stranger's and it is finished. Each further row breaks just one of them and
  // falls back to 2 by 3.
  for (Case c : {Case{eOpState::MoveCity, 0, BUILD_STATE_NORMAL, 5, 6},
                 {eOpState::MoveCity, kAlliance, BUILD_STATE_NORMAL, 2, 3},
                 {eOpState::MoveCity, 0, BUILD_STATE_BUILD, 2, 3},
                 {eOpState::AllianceBuilding, 0, BUILD_STATE_NORMAL, 2, 3}}) {
    OpStateMain::CurrentState = c.op;
    player.AllianceId = c.alliance;
    record->AllianceBuilding()->State(c.state);
    Change(record);
    int width, height;
    content->GetColliderInfo(width, height);
    EXPECT_EQ(std::pair(width, height), std::pair(c.width, c.height));
    // Outside the cities only the model is in the way.
    EXPECT_TRUE(content->IsCollideWith(content->GetPosition() + Vec3(1.4f, 0, 0), 1, 1));
    // A model 2 wide reaches 1 from its centre and a neighbour 1 wide reaches 0.5, so they touch
    // up to 1.5: at 1.4 they collide, at 1.6 they do not. This holds in the first row too, whose
    // footprint is 5 wide.
    EXPECT_FALSE(content->IsCollideWith(content->GetPosition() + Vec3(1.6f, 0, 0), 1, 1));
    bool mine;
    // The land ends between 19 and 21 from the centre, and only a finished fortress has any.
    EXPECT_EQ(content->CheckInArea(content->GetPosition() + Vec3(19, 0, 0), mine), c.state == BUILD_STATE_NORMAL);
    EXPECT_FALSE(content->CheckInArea(content->GetPosition() + Vec3(21, 0, 0), mine));
  }
}

TEST_F(AllianceTest, AFortressIsAnIconFromAfar) {
  auto record = Building(kFortress);
  record->AllianceBuilding()->Fire(true);
  auto* fortress = ShowAs<MapAllianceFortress>(record);
  // Lists the parts first and then the widgets, in fixed order, so a single comparison shows both
  // what is missing and what should not be there.
  auto seen = [&] {
    std::string all;
    for (const char* name : {"Post", "Fire"}) all += Shown(fortress, name) ? name + std::string(" ") : "";
    for (EHeadUIType type : {AllianceName, AllianceSmallName, LodCommonIconStatic})
      all += HasWidget(fortress, type) ? NameOf(type) + " " : "";
    return all;
  };
  EXPECT_EQ(seen(), "Post Fire AllianceName ");
  // Goes from one far distance to the other and back, sending the record each time. The name, the
  // model and the fire must not creep back in with it.
  for (float distance : {200.0f, 50.0f, 200.0f}) {
    Zoom(distance);
    Change(record);
    EXPECT_EQ(seen(), "AllianceSmallName LodCommonIconStatic ") << distance;
  }
  // The switch is set first and then applied by the call. It takes away the static icon but not
  // the small name, and must not affect what is shown near by.
  fortress->Content()->GetSharedData().DisableLOD3UI = true;
  fortress->Content()->OnLOD3UIToggle();
  EXPECT_EQ(seen(), "AllianceSmallName ");
  Zoom(30);
  EXPECT_EQ(seen(), "Post Fire AllianceName ");
}

TEST_F(AllianceTest, AFortressKnowsItsGuardAndDoesNotHandOnItsDome) {
  auto record = Building(kFortress);
  auto first = Garrison::New(), second = Garrison::New();
  first->AliveNum(3);
  first->TotalNum(4);
  second->AliveNum(9);
  // Only the first garrison counts: the guard is 3 of 4, and the 9 of the second is left out.
  record->AllianceBuilding()->HpGarrisonList({first.get(), second.get()});
  record->AllianceBuilding()->MapCityKernel(true);
  auto* fortress = ShowAs<MapAllianceFortress>(record);
  auto* guard = fortress->GetComponent<MapObjDurabilityNpcComponent>();
  EXPECT_EQ(std::pair(guard->AliveNum, guard->TotalNum), std::pair(3, 4));
  EXPECT_TRUE(Shown(fortress, "eff_sj_baohuzhao"));
  // The next fortress has no kernel, so a dome still visible on it could only be left over from
  // the one removed here.
  registry.RemoveMapObj(kBuilding);
  EXPECT_FALSE(Shown(Show(Building(kFortress, kBuilding + 1)), "eff_sj_baohuzhao"));
}

TEST_F(AllianceTest, AFieldHasOneEffectOfItsResourceWhileItIsWorked) {
  int64_t id = kBuilding;
  for (auto [build, effect, weight] : {std::tuple{kOre, "", 3.0f},
                                       {kFood, "Eff_scene_nongchang_on", 0.5f},
                                       {kWood, "Eff_scene_famuchang_on", 1.5f},
                                       {kCrystal, "Eff_scene_shuijingkuangchang_01", 4.0f}}) {
    auto record = Building(build, ++id);
    auto* field = ShowAs<MapAllianceRes>(record);
    EXPECT_EQ(field->ResWeight(), weight);
    // A second gatherer must not start a second effect, and the last one leaving must stop it. For
    // the wood field, 1, 2 and 0 gatherers give 1, 1 and 0 playing effects.
    for (int gatherers : {1, 2, 0}) {
      record->AllianceBuilding()->PlayerNum(gatherers);
      Change(record);
      auto playing = std::ranges::count_if(Shown(field, "effect")->transform()->Children(),
                                           [](host::Transform* one) { return one->gameObject()->ActiveSelf(); });
      EXPECT_EQ(playing, gatherers && *effect) << build;
      EXPECT_TRUE(!playing || Shown(field, effect));
    }
    registry.RemoveMapObj(id);
  }
}

TEST_F(AllianceTest, TheEffectOfWorkComesAndGoesWithTheModel) {
  auto record = Building(kWood);
  record->AllianceBuilding()->PlayerNum(1);
  auto* field = ShowAs<MapAllianceRes>(record);
  // The effect has to return with the model whether or not a record came while it was away. A
  // record that arrives at 50 must not start it early either.
  for (auto [distance, recordComes] : {std::pair{50.0f, false}, {50, true}, {405, false}}) {
    Zoom(distance);
    if (recordComes) Change(record);
    EXPECT_FALSE(Shown(field, "Eff_scene_famuchang_on")) << distance;
    Zoom(30);
    EXPECT_TRUE(Shown(field, "Eff_scene_famuchang_on")) << distance;
  }
}

TEST_F(AllianceTest, AModelThatLoadsOutOfViewHasItsBanner) {
  for (int32_t build : {kFlag, kFortress, kWood}) {
    auto record = Building(build, kBuilding + build);
    record->AllianceBuilding()->AlncSimple()->Banner("1#1#0000FF");
    View({record});
    MapObjBase* obj = registry.GetMapObj(kBuilding + build);
    for (float east : {0.0f, 300.0f}) {
      Control().ResetPos(kStart + Vec3(east, 0, 0), 30);
      // Waits for a change of sight: at the start until the model is loaded and visible, 300 to
      // the east until it no longer is. The limit of 500 frames turns a wait without end into a
      // failed assertion below.
      for (int frame = 0; frame < 500 && obj->IsLoadedAndVisible() == (east > 0); ++frame) {
        map->Active->ForceCullingNextFrame(true);
        Frames(1, 0);
      }
      ASSERT_EQ(obj->IsLoadedAndVisible(), east == 0);
    }
    // Whatever is still loading finishes while the building is out of view. The banner's blue must
    // be on the cloth once the camera returns, though no further record is sent.
    FinishLoads();
    Control().ResetPos(kStart, 30);
    Settle();
    EXPECT_EQ(Shown(obj, "Cloth")->GetComponent<host::Renderer>()->Material()->GetColor("_BannerColor"), (host::Color{0, 0, 1}));
  }
  log.Take();  // there are no pictures
}

TEST_F(AllianceTest, AFieldShowsThePlayersOwnGatherer) {
  player.AllianceId = kAlliance;
  auto record = Building(kOre), march = Record(200'001);
  march->HMarch(MapObjectHMarch::New());
  march->HMarch()->PlayerId(kPlayer);
  march->HMarch()->TargetObjId(kBuilding);
  record->AllianceBuilding()->PlayerNum(1);
  auto* field = ShowAs<MapAllianceRes>(record);
  // Someone gathers here and the player is of the same alliance, but that is not enough: the
  // widget waits until the player's own march to this building is known to PlayerMarchData.
  EXPECT_FALSE(HasWidget(field, CollectionState));
  PlayerMarchData::Inst().CreateOrUpdateArmyEntity(march.get());
  Change(record);
  EXPECT_TRUE(HasWidget(field, CollectionState));
  // The march is still registered, yet with nobody at work in the record the widget has to go.
  record->AllianceBuilding()->PlayerNum(0);
  Change(record);
  EXPECT_FALSE(HasWidget(field, CollectionState));
}

TEST_F(AllianceTest, ATrapTurnsFromModelToArmyAndBack) {
  int menus = 0;
  MapMainFix::OnShowUI3DInteraction = [&](ObjectDataBase*, bool) { ++menus; };
  auto record = Trap(1);
  auto* trap = ShowAs<MapAllianceTrap>(record);
  // First whether the model is drawn, then whether the army is shown. At 50 in state 1 both are
  // false.
  auto seen = [&] { return std::pair(Shown(trap, "Post") != nullptr, trap->ecsState == eObjECSState::Show); };
  EXPECT_EQ(seen(), std::pair(true, false));
  trap->EventHandler().Notify_Clicked();
  Zoom(50);
  trap->EventHandler().Notify_Clicked();
  EXPECT_EQ(seen(), std::pair(false, false));
  // Two clicks but one menu: the click at 50, where no model is drawn, opens nothing.
  EXPECT_EQ(menus, 1);

  record->AllianceTrap()->State(2);
  Change(record);
  EXPECT_EQ(seen(), std::pair(false, true));
  // The command comes back as a raw pointer, and the test takes ownership of it.
  std::unique_ptr<CmdArmyCreateCenter::Cmd> cmd(CmdArmyCreateCenter::CreateArmyCmd(static_cast<MapObjBase*>(trap), nullptr, 1));
  EXPECT_EQ(std::tuple(cmd->unitInfos.size(), cmd->GridWidth, cmd->GridHeight, cmd->LogicFlags), std::tuple(1u, 5, 6, 2));
  // Turns the forward direction and expects it to point along x, a quarter turn from z.
  EXPECT_NEAR((cmd->rotate * Vec3(0, 0, 1)).x, 1, 0.001f);

  Zoom(30);
  Control().ResetPos(kStart, 200);
  Frames();
  // The trap turns back into a model just as the camera moves away, before things have settled.
  // The army must go although the model cannot be drawn yet.
  record->AllianceTrap()->State(1);
  Change(record);
  Settle();
  EXPECT_FALSE(seen().second) << "it turned as the camera left";
  Zoom(30);
  EXPECT_EQ(seen(), std::pair(true, false));
  // The size of the ring depends on the operation: 3 by 4 while a castle is moved, 10 by 10 while
  // a trap is placed. Selecting and deselecting in between must neither hide nor resize it.
  for (auto [op, size] : {std::pair{eOpState::MoveCity, Vec3(3, 1, 4)}, {eOpState::AllianceTrap, Vec3(10, 1, 10)}}) {
    OpStateMain::CurrentState = op;
    trap->EventHandler().Notify_OpStateChanged();
    for (bool selected : {true, false}) trap->EventHandler().Notify_Select(selected, false);
    EXPECT_EQ(Shown(trap, "CastleColliderRing")->transform()->LocalScale(), size);
    OpStateMain::CurrentState = eOpState::Normal;
    trap->EventHandler().Notify_OpStateChanged();
  }

  // A state without a row is logged and the object is dropped from the registry, so trap must not
  // be used after this.
  record->AllianceTrap()->State(9);
  Change(record);
  EXPECT_TRUE(Logged("no row of state 9"));
  EXPECT_EQ(registry.GetMapObj(kTrap), nullptr);
}

TEST_F(AllianceTest, ATrapAttacksUntilItIsToldToStopHoweverTheCameraMoves) {
  Rows(R"({"Alliance_Boss_Main": [{"id": 3, "State": 3, "MonsterId": 101, "Size": [5, 6], "NormalAnim": "idle"}]})");
  auto& center = ::ECS::Zarn::CommandCenter::Inst();
  // Reports the last skill or stand command waiting and then empties the queue, so each call
  // covers only what was posted since the one before. The id is copied into a string first,
  // because the commands do not outlast Clear.
  auto does = [&] {
    std::string skill;
    for (const auto& posted : center.WaitingCommands()) {
      if (auto* cmd = dynamic_cast<::ECS::Zarn::CmdArmySkill*>(posted.get())) skill = cmd->skillId;
      if (dynamic_cast<::ECS::Zarn::CmdArmyNormal*>(posted.get())) skill = "stands";
    }
    center.Clear();
    return skill;
  };
  for (int32_t state : {2, 3}) {
    auto record = Trap(state, kTrap + state);
    record->AllianceTrap()->AttackAction(true);
    Show(record);
    Frames();
    EXPECT_EQ(does(), "attack") << "it was at it before it came into view";
    Zoom(50);
    Frames();
    Zoom(30);
    Frames();
    // Coming back from 50, the trap may repeat its attack or post nothing new, but it must not be
    // told to stand. After 200 it has to be sent to attack again.
    EXPECT_THAT(does(), testing::AnyOf("", "attack"));
    Zoom(200);
    Frames();
    Zoom(30);
    Frames();
    EXPECT_EQ(does(), "attack");
    record->AllianceTrap()->AttackAction(false);
    Change(record);
    // The order to stand has to be posted by the change itself, as no frame runs in between.
    EXPECT_EQ(does(), "stands");
  }
}

TEST_F(AllianceTest, ATrapWhoseSoldiersComeBackIntoViewTakesUpItsAttack) {
  using namespace ::ECS::Zarn;
  ::ECS::World world(host::entities::kDefaultWorld);
  auto& center = CommandCenter::Inst();
  auto record = Trap(2);
  record->AllianceTrap()->AttackAction(true);
  Show(record);
  Zoom(50);
  // Gives the manager an army for this trap while the camera is away, as if its soldiers had
  // already been created.
  CmdArmyCreate withoutUnits;
  withoutUnits.ObjectID = kTrap;
  ArmyManager::Inst().CreateArmy(withoutUnits);
  // Drops what was posted so far, so an attack found afterwards can only come from the zoom back
  // to 30.
  center.Clear();
  Zoom(30);
  EXPECT_TRUE(std::ranges::any_of(center.WaitingCommands(), [](auto& cmd) { return dynamic_cast<CmdArmySkill*>(cmd.get()); }));
}

}  // namespace
}  // namespace SlgGame
