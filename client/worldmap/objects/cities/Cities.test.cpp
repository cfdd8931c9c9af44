/*
 * Runs cities, alliance points, a landmark and a gate on a small test map and checks what the
 * player would see of them. The fixture enters the map and looks at it from near; a test then
 * builds a record, sends it through the registry, lets loads and time pass, and looks for named
 * children, widgets and effects. Player, registry, managers and facade hooks are shared by all
 * tests, so a test that changes a hook or the server puts it back. After a picture is disposed of,
 * the city must enter the viewport again before a look can bring its model.
 */
#include "config/tables/TableMapPos_City_Building.h"
#include "engine/core/ClearMode.h"
#include "facade/Alliance.h"
#include "facade/Assets.h"
#include "facade/MapObjects.h"
#include "facade/Player.h"
#include "facade/Territory.h"
#include "game/OpStateMain.h"
#include "game/TimeMod.h"
#include "host/physics/Collider.h"
#include "messages/game/alliance.h"
#include "messages/game/marches.h"
#include "render/effects/CSMatColorIndensity.h"
#include "render/effects/EffectMgr.h"
#include "render/quality/CSWorldObjClickInfo.h"
#include "resources/handles/ModelSettings.h"
#include "worldmap/objects/cities/MapCityMapObj.h"
#include "worldmap/objects/cities/MapCityMgr.h"
#include "worldmap/objects/cities/StrongholdMgrMod.h"
#include "worldmap/objects/cities/buildings/CityBuildingBase.h"
#include "worldmap/objects/cities/buildings/CityBuildingContentBase.h"
#include "worldmap/objects/cities/buildings/MapCityBuilding.h"
#include "worldmap/objects/cities/buildings/MarchOpCompontent.h"
#include "worldmap/objects/cities/models/MapModelMgr.h"
#include "worldmap/objects/cities/points/MapAlncRes.h"
#include "worldmap/objects/hooks/MapMainFix.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"
#include "worldmap/objects/testing/CityTables.h"
#include "worldmap/objects/testing/KindsTest.h"
#include "worldmap/scene/BigSceneFx.h"
#include "worldmap/view/camera/CameraControlComponent.h"

namespace SlgGame {
namespace {

using host::Vec3;

struct Cities : KindsTest, CityTables {
  Cities() : KindsTest(CityTables::Files(), CityTables::kRows) {
    Facade::Download::AssetExist = [](const std::string&) { return true; };
    Facade::Assets::AssetIsExitDic.clear();  // what the cities in view have asked before
    Look();
  }
  ~Cities() override {
    Facade::Territory::GetLastActivityId = nullptr;
    Facade::Download::AssetExist = nullptr;
  }

  // Loads are finished here because a change of distance may ask for models. The tests use 30 for
  // near; at 200 the town's model is gone, and 405 is farther still.
  void Look(float distance = 30) {
    Zoom(distance);
    FinishLoads();
  }
  MapCity& City(int32_t row = kTown) { return *strongholds.FindCityBuildingByTabId(row); }
  // The id is read from the city at the time of the call, so the record still finds it after a
  // change of server has given it a new one.
  Held<Message::MapObject> About(int32_t row) {
    auto record = Record(City(row).id);
    record->ObjHeader()->ServerId(player.CurrentServerID());
    return record;
  }
  // Finishes loads after the update, so that a check right after it sees the models and effects
  // the record asked for.
  void Tell(const Held<Message::MapObject>& record) {
    registry.UpdateOrCreateMapObject(*record, 1, MapObjMgrMod::RefreshListType::None);
    FinishLoads();
  }
  // Sets state and sub-state alone; the other fields stay as New() makes them. A test that needs a
  // holder must build its own record.
  void Phase(int32_t state, int32_t subState) {
    auto record = About(kTown);
    record->FamousCity(Message::MapObjectFamousCity::New());
    record->FamousCity()->State(state);
    record->FamousCity()->SubState(subState);
    Tell(record);
  }
  // Carries only header flags and no city part, so a battle can begin or end without touching the
  // state that Phase has set.
  void Battle(bool on) {
    auto record = About(kTown);
    record->ObjHeader()->BatState(on);
    record->ObjHeader()->ExpandBatGround(on);
    Tell(record);
  }
  // Counts effects over the whole game, not for one city, so a test compares it with a number it
  // knows from before.
  static size_t Playing() { return Zarn::Effect::EffectMgr::Inst().PlayingCount(); }

  StrongholdMgrMod& strongholds = StrongholdMgrMod::Inst();
};

TEST_F(Cities, TheyAreBuiltFromTheTablesForEachMap) {
  // The second round runs after the map was unloaded and entered again, so it fails if the first
  // left something behind or the cities aren't registered anew under the same ids.
  for (int round = 0; round < 2; ++round) {
    EXPECT_EQ(registry.GetObject(51'400'001), &City());
    EXPECT_EQ(registry.GetMapObj(51'400'001), City().MapCityMapObj);
    EXPECT_EQ(strongholds.FindObjectAreaByPosition({507, 0, 500}), &City(kCentre));
    // The corner at 505, 495 still belongs to the town, while 505.1 in the next check is just
    // outside it.
    EXPECT_EQ(strongholds.FindMapCityAreaByPosition({505, 0, 495}), &City());
    EXPECT_FALSE(strongholds.FindMapCityAreaByPosition({505.1f, 0, 500}));
    EXPECT_EQ(strongholds.GetShowMapCity().size(), 4u);
    EXPECT_TRUE(Shown(&City(), "Plinth") && !Shown(&City(kCentre), "Plinth"));
    EXPECT_TRUE(HasWidget(&City(), EHeadUIType::HeadCityCenter) && HasWidget(&City(kTower), EHeadUIType::RoyalCityTowerCenter));

    map->UnloadBigScene();
    EXPECT_FALSE(registry.GetObject(51'400'001));
    Enter();
    Look();
    EXPECT_TRUE(Logged("MapPos_AllianceResource 2300002 has no valid ResourcesType"));
  }
}

TEST_F(Cities, TheirStandInsDoNotPileUp) {
  std::set<MapCityMapObj*> made;
  for (int i = 0; i < 6; ++i) made.insert(registry.CreateCity(&City()));
  EXPECT_EQ(made.size(), 2u);
  EXPECT_EQ(registry.GetMapObj(City().id), City().MapCityMapObj);
  EXPECT_EQ(City().MapCityMapObj->MapCity(), &City());
}

TEST_F(Cities, AWarShowsInBubbleAndGlowAndBurstsOnce) {
  struct Step {
    int state, phase;
    bool bubble, glow;
    size_t bursts;
  };
  // The burst comes with the first 2, 4 and the count must stay 1 when the war goes to phase 5 and
  // back to 4. The step 0, 4 shows that the phase alone doesn't make it glow: the state must be 2
  // as well.
  for (Step step : {Step{0, 0, true, false, 0},
                    {2, 3, false, false, 0},
                    {2, 4, false, true, 1},
                    {2, 5, true, true, 1},
                    {2, 4, false, true, 1},
                    {0, 4, true, false, 1},
                    {2, 8, true, false, 1}}) {
    Phase(step.state, step.phase);
    EXPECT_EQ(std::tuple(!!Shown(&City(), "eff_mc_baohuzhao"), !!Shown(&City(), "Glow"), Playing()),
              std::tuple(step.bubble, step.glow, step.bursts))
        << step.state << " " << step.phase;
  }
  Look(200);
  EXPECT_FALSE(Shown(&City(), "eff_mc_baohuzhao") || Shown(&City(), "Plinth"));
  Look();
  EXPECT_TRUE(Shown(&City(), "eff_mc_baohuzhao"));
}

TEST_F(Cities, ItsLampsBurnWhileItIsHeldOrFoughtForWhateverTheCameraDoes) {
  // A renderer without a property block has never been lit, so null counts as dark.
  auto burn = [&] {
    const auto* lamps = City().Content()->ResProxy->Model->GetComponent<host::Renderer>()->GetPropertyBlock();
    return lamps && lamps->GetFloat("_Glow") == 1;
  };
  struct Case {
    int state, phase, holder;
    bool lit;
  };
  // In state 2 the lamps burn in phases 4 and 6 without a holder, and in phase 2 with holder 7.
  // Phase 3 without a holder and state 1 leave them dark.
  for (Case at : {Case{0, 0, 0, false}, {2, 3, 0, false}, {2, 4, 0, true}, {2, 6, 0, true}, {2, 2, 7, true}, {1, 2, 0, false}}) {
    SCOPED_TRACE(Format("state {0}, phase {1}, holder {2}", at.state, at.phase, at.holder));
    // The second record differs in power alone, so it shows that news which doesn't concern the
    // lamps leaves them as they are.
    for (int power : {1, 2}) {
      auto record = About(kTown);
      record->FamousCity(Message::MapObjectFamousCity::New());
      auto& city = *record->FamousCity();
      city.State(at.state);
      city.SubState(at.phase);
      city.OccupyId(at.holder);
      city.CityPower(power);
      Tell(record);
      Seconds(1.2f);
      EXPECT_EQ(burn(), at.lit) << "after record " << power;
    }
    // No record is sent between going away and coming back, so the lamps must take their state
    // from what the city already knows.
    Look(200);
    Look();
    EXPECT_EQ(burn(), at.lit) << "seen from near again";
  }
  Phase(2, 4);
  Phase(2, 3);
  Battle(true);
  Seconds(0.7f);
  // Phase 4 would light the lamps, but the battle is still on. It is sent twice because a repeated
  // record must not light them either.
  for (int phase : {4, 4}) {
    Phase(2, phase);
    Seconds(1.2f);
    EXPECT_FALSE(burn()) << "over a battle";
  }
  Battle(false);
  EXPECT_TRUE(burn());
  // The renderer is held before OnDispose, since afterwards the city no longer leads to it. The
  // glow must be back at 0 on the model itself.
  Ref<host::Renderer> lamps = City().Content()->ResProxy->Model->GetComponent<host::Renderer>();
  City().Content()->OnDispose();
  ASSERT_TRUE(lamps);
  EXPECT_EQ(lamps->GetPropertyBlock()->GetFloat("_Glow"), 0) << "another may get this model";
}

TEST_F(Cities, EachHidesItsOwnBountyMark) {
  // Action 4 shows the mark and 8 hides it. Each city is told to show it twice and to hide it
  // once, so a repeated show must not leave a second mark behind.
  for (bool show : {true, true, false})
    for (int32_t row : {kTown, kCentre}) City(row).Content()->OnSCDoAction(show ? 4 : 8);
  EXPECT_FALSE(Shown(&City(), "Mark") || Shown(&City(kCentre), "Mark"));
  City().Content()->OnSCDoAction(4);
  EXPECT_TRUE(Shown(&City(), "Mark"));
  Look(405);
  City().Content()->OnSCDoAction(4);
  EXPECT_FALSE(Shown(&City(), "Mark")) << "the city isn't seen from there";
}

struct BountyTask {
  BountyTask() {
    Facade::Bounty::GetCurrentTaskFamousCityID = [] { return Cities::kTown; };
  }
  ~BountyTask() { Facade::Bounty::GetCurrentTaskFamousCityID = nullptr; }
};
// Bases are built in the order they are named, so the bounty hook is in place before Cities loads
// its models. Swapping them would load the models before there is a task.
struct CitiesAfterATask : BountyTask, Cities {};

TEST_F(CitiesAfterATask, TheModelThatComesLaterHasItsMark) {
  EXPECT_TRUE(Shown(&City(), "Mark") && !Shown(&City(kCentre), "Mark"));
}

TEST_F(Cities, ItsSquareStaysWhileItIsSelectedOrThePlayerPlacesSomething) {
  // Counts active children by the start of their name, as a city may have several. The tests
  // compare with the count before selection, which need not be 0.
  auto squares = [&] {
    return std::ranges::count_if(City().Content()->MainGO()->transform()->Children(), [](host::Transform* child) {
      return child->Name().starts_with("FlagArea") && child->gameObject()->ActiveSelf();
    });
  };
  const auto plain = squares();
  City().Content()->OnSelect(true, false);
  for (float distance : {405, 30}) {
    Look(distance);
    EXPECT_EQ(squares(), distance > 30 ? 0 : plain + 1) << "it is still selected";
  }
  // The city is selected, the state changes, and then the selection ends. In MoveCity one square
  // more than before must remain at 30, in Normal none; at 405 there are none in either state.
  for (eOpState state : {eOpState::MoveCity, eOpState::Normal}) {
    City().Content()->OnSelect(true, false);
    EXPECT_EQ(squares(), plain + 1);
    OpStateMain::CurrentState = state;
    City().Content()->OnSelect(false, false);
    for (float distance : {30, 405, 30}) {
      Look(distance);
      EXPECT_EQ(squares(), distance > 30 ? 0 : plain + (state == eOpState::MoveCity)) << distance;
    }
  }
  // The city leaves the viewport first, so the change of state reaches a picture that is out of
  // view and must not bring squares back.
  MapCityMgr::Inst().OnDataLeaveViewport(City().id);
  OpStateMain::CurrentState = eOpState::MoveCity;
  City().Content()->OnOperationStateChanged();
  EXPECT_EQ(squares(), 0) << "it is out of view";
}

TEST_F(Cities, ACitysSkillShowsForItsTimeAndGivesWayToTheNext) {
  Rows(R"({"Building_Skill": [{"id": 1, "SkillAction": "Burst.prefab", "delayed": 1}, {"id": 2, "SkillAction": "Sword.prefab"}]})");
  MapCityContentResProxy& proxy = *City().Content()->ResProxy;
  proxy.PlayPerformSkill(2, 0);
  // Twenty frames of 0.05 make one second of the Sword before the Burst replaces it. After 50 more
  // the Burst has run 2.5 seconds and must still show; 12 more make 3.1 and it must be gone. A
  // timer left over from the Sword would end it too early.
  Frames(20, 0.05f);
  proxy.PlayPerformSkill(1, 0);
  EXPECT_TRUE(Shown(&City(), "Burst") && !Shown(&City(), "Sword"));
  Frames(50, 0.05f);
  EXPECT_TRUE(Shown(&City(), "Burst")) << "though the first one's time is over";
  Frames(12, 0.05f);
  EXPECT_FALSE(Shown(&City(), "Burst"));
}

TEST_F(Cities, TheCentreWearsTheBeltsOfItsStageAndAHostileTowerFires) {
  Facade::Territory::GetLastActivityId = [] { return 1; };
  auto centre = About(kCentre);
  centre->RoyalCity(Message::MapObjectRoyalCity::New());
  // State 2 with sub-state 2 must show Belt2 but not Belt3. The holder set below, alliance 1, also
  // decides later which towers are hostile.
  centre->RoyalCity()->State(2);
  centre->RoyalCity()->SubState(2);
  centre->RoyalCity()->ControlAllianceId(1);
  Tell(centre);
  EXPECT_TRUE(Shown(&City(kCentre), "Belt2") && !Shown(&City(kCentre), "Belt3") && Shown(&City(kCentre), "Sword"));
  for (int32_t activity : {0, 1}) {
    Facade::Territory::GetLastActivityId = [activity] { return activity; };
    City(kCentre).Content()->ResProxy->OnActivityStatusChanged(activity);
    EXPECT_EQ(Shown(&City(kCentre), "Belt2") && Shown(&City(kCentre), "Sword"), activity == 1);
  }
  // The activity is announced while the centre is too far to be seen. Nothing may show then, but
  // the news must be kept until the camera comes back.
  Look(405);
  City(kCentre).Content()->ResProxy->OnActivityStatusChanged(true);
  EXPECT_FALSE(Shown(&City(kCentre), "Sword")) << "the city isn't seen from there";
  Look();
  EXPECT_TRUE(Shown(&City(kCentre), "Sword"));

  int32_t time = 0;
  // Reports whether one record started an effect. Each call names a new skill time, so no two
  // records look alike, and the start of control is counted back from the server's present time.
  auto fires = [&](int32_t row, int64_t holder, int32_t heldFor) {
    auto record = About(row);
    record->RoyalCityTower(Message::MapObjectRoyalCityTower::New());
    auto& tower = *record->RoyalCityTower();
    tower.State(2);
    tower.SubState(2);
    tower.ControlAllianceId(holder);
    tower.NextSkillTime(++time);
    tower.ControlStartTime(int32_t(TimeMod::Inst().GetServerTime()) - heldFor);
    size_t before = Playing();
    Tell(record);
    return Playing() > before;
  };
  EXPECT_FALSE(fires(kTower, 2, 100)) << "the first time only tells of the next";
  // Alliance 1 holds the centre too, so its tower stays quiet. Alliance 2 is hostile but must have
  // held long enough: 50 is too short, 100 will do.
  EXPECT_FALSE(fires(kTower, 1, 100));
  EXPECT_FALSE(fires(kTower, 2, 50));
  EXPECT_TRUE(fires(kTower, 2, 100));
  // Two calls are needed, as the first only notes the time. The first gives false, so the second
  // runs as well and reaches the tower's missing fire.
  EXPECT_FALSE(fires(kOddTower, 2, 100) || fires(kOddTower, 2, 100));
  EXPECT_TRUE(Logged("tower 8007 names no fire"));
}

TEST_F(Cities, AModelThatWasReleasedTransparentFadesAgain) {
  // The second round gets its model after one was released in the middle of a fade, so it fails if
  // a faded look or a stale flag was left over.
  for (int round = 0; round < 2; ++round) {
    Ref<host::Renderer> walls = City().Content()->ResProxy->Model->GetComponent<host::Renderer>();
    host::Material* stone = walls->SharedMaterial();
    Battle(true);
    Seconds(0.7f);
    EXPECT_TRUE(walls->SharedMaterial() != stone && !Shown(&City(), "Gate"));
    Battle(false);
    EXPECT_TRUE(walls->SharedMaterial() == stone && Shown(&City(), "Gate"));

    Battle(true);
    Seconds(0.7f);
    City().Content()->OnDispose();
    // The released model may be destroyed or kept for another city. If it is kept, it must have
    // its own material back and its gate visible.
    EXPECT_TRUE(!walls || (walls->SharedMaterial() == stone && walls->transform()->Find("Gate")->gameObject()->ActiveSelf()));
    // The battle ends while the city has no model, so the one that comes next must start out
    // solid.
    Battle(false);
    MapCityMgr::Inst().OnDataEnterViewport(City().id);
    Look();
  }
}

TEST_F(Cities, ABattleThatBeganBeforeThereWasAModelFadesItToo) {
  map->UnloadBigScene();
  // Entering from 405 keeps the town's model from loading, so the battle record arrives before
  // there is anything to fade.
  profile->initViewDistance = 405;
  Enter();
  Settle();
  Battle(true);
  Seconds(0.7f);
  EXPECT_TRUE(Logged("no valid ResourcesType"));
  EXPECT_FALSE(City().Content()->ResProxy->Model);
  Look();
  Seconds(0.7f);
  EXPECT_TRUE(Shown(&City(), "City") && !Shown(&City(), "Gate"));
}

TEST_F(Cities, OnAnotherServerTheyAppearAndTakeRecordsUnderNewIds) {
  for (int32_t server : {2, 3}) {
    auto held = About(kTown);
    held->FamousCity(Message::MapObjectFamousCity::New());
    held->ObjHeader()->BatState(true);
    held->FamousCity()->State(2);
    held->FamousCity()->ControlId(5);
    Tell(held);
    EXPECT_TRUE(City().AllianceId() == 5 && City().InBattle());
    player.CrossServerID = server;
    player.WatchServerID(server);
    // Server 3 comes with an emptied registry and server 2 with a full one, so the cities must
    // move to their new ids in both cases.
    if (server == 3) registry.Clear(ClearMode::CrossServer);
    MapCityMgr::Inst().CrossServerSynCityID();
    EXPECT_EQ(City().id, 51'400'000 + server);
    // All that was told under the old id must be gone: the holder, the battle, the version, and
    // the state, which goes back below 0 for not known.
    EXPECT_FALSE(City().AllianceId() || City().InBattle() || City().IsLoadData || City().State() >= 0 ||
                 City().MapCityMapObj->version)
        << "that was told of another";
    EXPECT_EQ(City().MapCityMapObj->ecsState, eObjECSState::Show) << "it is in view, and armies fight at it";
    // The ids differ by the server number, so one less is the id the city had before: 51'400'001
    // for server 2 and 51'400'002 for server 3.
    EXPECT_FALSE(registry.GetObject(City().id - 1));
    Control().ResetPos({100, 105, 100}, 30);
    Settle();
    EXPECT_FALSE(City().IsLoadedAndVisible());
    Look();
    // The sub-states are 4 and 5, and both glow in state 2. They show that records under the new
    // id reach the city and its model.
    Phase(2, server + 2);
    EXPECT_TRUE(City().SubState() == server + 2 && Shown(&City(), "Glow"));
  }
  player.CrossServerID = 0;
  player.WatchServerID(-1);
}

TEST_F(Cities, WhoHearsOfOneMayEndItsPictureOrTheMap) {
  City(kCentre).Content()->OnDispose();
  // The hook disposes of the centre's picture while that picture is still being set up, so the
  // code that called it must cope with the model being gone on return.
  MapMainFix::CenterCityComponentSwitch = [this](host::GameObject*) { City(kCentre).Content()->OnDispose(); };
  MapCityMgr::Inst().OnDataEnterViewport(City(kCentre).id);
  Look();
  MapMainFix::CenterCityComponentSwitch = nullptr;
  EXPECT_FALSE(City(kCentre).MapCityModelSetting());

  // The listener unloads the map while the cities are still being given new ids, so the walk over
  // them must survive losing them all. Nothing may be left in the list afterwards.
  Facade::Alliance::OnCityAllianceChange = [this](int64_t, int64_t) { map->UnloadBigScene(); };
  player.CrossServerID = 2;
  player.WatchServerID(2);
  MapCityMgr::Inst().CrossServerSynCityID();
  Facade::Alliance::OnCityAllianceChange = nullptr;
  player.CrossServerID = 0;
  player.WatchServerID(-1);
  EXPECT_TRUE(MapCityMgr::Inst().GetAllObjects().empty());
}

TEST_F(Cities, TheGarrisonIsJudgedAsThePlayerStandsToItNow) {
  auto& info = *City().GetFamousCityInfoComponent();
  player.AllianceId = 7;
  std::vector<Held<Message::HMarchGarrison>> held;
  std::vector<const Message::HMarchGarrison*> garrison;
  // The garrison grows by one each time and the closest relation wins: an enemy alone gives Enemy,
  // an ally beside him Ally, and the player's own troops My.
  for (auto [who, alliance, relation] :
       {std::tuple(int64_t(1), 8, eRelationType::Enemy), {2, 7, eRelationType::Ally}, {kPlayer, 7, eRelationType::My}}) {
    // The list holds bare pointers, so held must keep the messages alive as long as the garrison
    // is in use.
    garrison.push_back(held.emplace_back(Message::HMarchGarrison::New()).get());
    held.back()->PlayerId(who);
    held.back()->AllianceId(alliance);
    info.GarrisonList(&garrison);
    // Asked twice, because a remembered answer must be the same as the first.
    EXPECT_EQ(std::pair(info.GarrisonRelationType(), info.GarrisonRelationType()), std::pair(relation, relation));
  }
  garrison.pop_back();
  info.GarrisonList(&garrison);
  // The list isn't handed over again between the two alliances, so the relation must follow the
  // player and not the moment the garrison arrived.
  for (auto [alliance, relation] : {std::pair(7, eRelationType::Ally), {9, eRelationType::Enemy}}) {
    player.AllianceId = alliance;
    EXPECT_EQ(info.GarrisonRelationType(), relation) << "he has changed his alliance";
  }
  info.GarrisonList(nullptr);
  EXPECT_EQ(info.GarrisonRelationType(), eRelationType::None);
  info.GarrisonList(&garrison);
  info.Clear();
  EXPECT_EQ(info.GarrisonRelationType(), eRelationType::None) << "the next city isn't held by these";
  player.AllianceId = 0;
}

TEST_F(Cities, LinksAreWalkedOnceAndOnlySoFar) {
  MapCity *a = &City(), *b = &City(kCentre), *c = &City(kTower);
  // The link to b is added twice and b links back to a, so a walk that didn't mark its nodes would
  // repeat them or never end. One step from a reaches b, nine reach c as well, and type 2 finds
  // the start alone.
  a->AddLinkNode(b);
  a->AddLinkNode(b);
  b->AddLinkNode(a);
  b->AddLinkNode(c);
  using Nodes = MapCity::Nodes;
  for (auto [type, steps, expected] : {std::tuple(1, 9, Nodes{a, b, c}), {1, 1, {a, b}}, {2, 9, {a}}}) {
    Nodes found;
    a->GetLinkLayerNodes(found, type, steps);
    EXPECT_EQ(found, expected);
  }
  EXPECT_EQ(a->GetLockLinkPoints(false), Nodes{b});
  EXPECT_EQ(a->GetLockLinkPoints(true), Nodes{});
}

TEST_F(Cities, APointTakesItsHolderThoughAnotherIdIsUnknown) {
  auto* point = dynamic_cast<MapAlncRes*>(strongholds.GetObject(kPoint));
  ASSERT_TRUE(point);
  EXPECT_EQ(std::pair(point->Position(), point->GatherSpeed), std::pair(Vec3(495.5f, 105, 500.5f), 2.0f));
  auto holder = Message::AllianceSimpleMsg::New();
  holder->AllianceId(3);
  holder->Name("Oak");
  // The unknown id stands first on purpose: it is logged, and the known point after it must still
  // get its holder.
  const int64_t ids[] = {kPoint + 9, kPoint};
  const Message::AllianceSimpleMsg* holders[] = {holder.get(), holder.get()};
  int refreshed = 0;
  MapMainFix::HeadUIRefresh = [&](const MapMainFix::HeadUI&, uint64_t) { ++refreshed; };
  strongholds.RecvMapAlncResMsg(ids, holders);
  EXPECT_TRUE(Logged("id=2300010 find Nil!") && point->AlncID == 3 && point->AlncName == "Oak");
  strongholds.RecvRemoveMapAlncResMsg(ids);
  EXPECT_TRUE(Logged("find Nil!") && point->AlncID == 0);
  MapMainFix::HeadUIRefresh = nullptr;
  EXPECT_EQ(refreshed, 2) << "his plate is in view";
  // The language rows change after the map was built, so the point must look its name up when
  // asked and not keep the one from then.
  Rows(R"({"Lang_English": [{"id": "farm", "English": "Grain"}]})");
  EXPECT_EQ(point->ResourceName(), "Grain") << "not in the language in which the map was built";

  // Choosing the same point a second time closes the menu that the first choice opened.
  for (bool menu : {true, false}) {
    point->EventHandler().Notify_Select(true, true);
    EXPECT_EQ(HasWidget(point, EHeadUIType::SelectAllianceRes), menu);
  }
}

TEST_F(Cities, APointsModelGoesByTheLevelOfItsRow) {
  ObjectDataBase* point = strongholds.GetObject(kPoint);
  // This model is already gone at 200, while the landmark of a later test still shows there.
  for (auto [distance, shown] : {std::pair(50.0f, true), {200, false}, {50, true}}) {
    Look(distance);
    EXPECT_EQ(!!Shown(point, "City"), shown) << distance;
  }
}

TEST_F(Cities, APointPulsesOnlyUntilItGoesOutOfView) {
  ObjectDataBase* point = strongholds.GetObject(kPoint);
  // A pulse is seen as a brightness other than 1. Without the property the point is at rest. The
  // model must be loaded, as the lookup goes straight through it.
  auto pulses = [&] {
    const host::PropertyBlock* look = Shown(point, "City")->GetComponent<host::Renderer>()->GetPropertyBlock();
    return look && look->HasProperty("_BaseColorIndensity") && look->GetFloat("_BaseColorIndensity") != 1;
  };
  point->EventHandler().Notify_Select(true, true);
  Seconds(0.1f);
  EXPECT_TRUE(pulses());
  Ref<Velkin::BigSceneFx::Content> content = point->baseContent;
  // The choice ends while the point is out of view. A pulse that was merely paused would start
  // again when it becomes visible, though nothing is selected any more.
  content->OnInvisible();
  point->EventHandler().Notify_Select(false, true);
  content->OnVisible();
  Settle();
  Seconds(0.1f);
  EXPECT_FALSE(pulses()) << "the player has chosen something else since";
}

TEST_F(Cities, APointShowsItsFootprintWhileThePlayerPlacesSomethingThoughItWasSelected) {
  ObjectDataBase* point = strongholds.GetObject(kPoint);
  point->EventHandler().Notify_Select(true, true);
  // The point is selected only once, before the loop. Ending the selection during MoveCity must
  // leave the footprint, and in Normal it must go.
  for (eOpState state : {eOpState::MoveCity, eOpState::Normal}) {
    OpStateMain::CurrentState = state;
    ContentOf(point).OnOperationStateChanged();
    point->EventHandler().Notify_Select(false, false);
    EXPECT_EQ(!!Shown(point, "CastleColliderRing"), state == eOpState::MoveCity);
  }
}

TEST_F(Cities, ALandmarkVanishesAtTheLastMapLevel) {
  auto landmark = std::make_shared<MapModel>();
  const float place[] = {500, 0, 503}, turn[] = {0, 90, 0};
  // Row 99 isn't in the table, so InitData must refuse and say so. The same object is then filled
  // from row 101 and added.
  EXPECT_FALSE(landmark->InitData(1, 99, place, turn));
  EXPECT_TRUE(Logged("not found TableModel_Map, id=99"));
  ASSERT_TRUE(landmark->InitData(1, 101, place, turn) && strongholds.ModelMgr().Add(landmark));
  for (auto [distance, shown] : {std::pair(200.0f, true), {405, false}, {200, true}}) {
    Look(distance);
    EXPECT_EQ(!!Shown(landmark.get(), "Farm"), shown) << distance;
  }
}

TEST_F(Cities, AGateLivesOnItsCitysModelAndAnswersAMarch) {
  struct Gate : CityBuildingBase {
    using CityBuildingBase::CityBuildingBase;
    eMapObjType ObjType() const override { return eMapObjType::City; }
  };
  // Building the gate is enough to register it under 77, its row's id, and destroying it takes it
  // out again.
  auto gate = std::make_unique<Gate>(&City(), TableMain::TableMapPos_City_Building::Get(77));
  EXPECT_EQ(registry.GetMapObj(77)->Position(), Vec3(500, 105, 498));
  EXPECT_EQ(gate->GetMinDistanceCenterBattlePointPos({4, 0, 0}), Vec3(5, 0, 0));

  City().Content()->OnDispose();
  CityBuildingContentBase content;
  // The content gets its gate while the city has no model, so it must find its place when the
  // model comes later.
  content.OBJ(gate.get());
  MapCityMgr::Inst().OnDataEnterViewport(City().id);
  Look();
  ASSERT_TRUE(content.MainGo());
  EXPECT_EQ(content.MainGo()->GetComponent<World::CSWorldObjClickInfo>()->dataId2, 77);

  host::GameObject* model = City().Content()->ResProxy->Model;
  // The glow goes first to the whole model and then to the gate's own object. The second must get
  // a component too, although the content has already shown one elsewhere.
  content.ShowMatColorTweening(model);
  content.ShowMatColorTweening(content.MainGo());
  EXPECT_TRUE(content.MainGo()->GetComponent<CSMatColorIndensity>()) << "a model that has come anew";

  MarchOpCompontent target;
  target.MainGo(content.MainGo());
  target.OnMarchTargetEnter(0, 0);
  EXPECT_EQ(Shown(&City(), "ep_public_anniu_loop")->transform()->LocalScale(), Vec3(6));
  target.OnMarchTargetExit(0, false);
  EXPECT_TRUE(Shown(&City(), "ep_public_anniu_end") && !Shown(&City(), "ep_public_anniu_loop") &&
              !Shown(&City(), "ep_public_anniu_xuan"));
  // The march aims again and the target is released without an exit, so release itself must take
  // the effect away.
  target.OnMarchTargetEnter(0, 0);
  target.OnRelease();
  EXPECT_FALSE(Shown(&City(), "ep_public_anniu")) << "it goes in the middle of an aim";

  City().Content()->OnDispose();
  EXPECT_FALSE(content.MainGo()->GetComponent<World::CSWorldObjClickInfo>()) << "the next city of this look has no such gate";
  MapCityMgr::Inst().OnDataEnterViewport(City().id);
  // The gate is destroyed between the request for the model and its arrival. The last look must
  // then finish without reaching for the gate.
  content.OBJ(gate.get());
  gate.reset();
  EXPECT_FALSE(registry.GetMapObj(77));
  Look();  // the model comes after its gate has gone
}

}  // namespace
}  // namespace SlgGame
