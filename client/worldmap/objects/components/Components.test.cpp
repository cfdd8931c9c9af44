// The components of what moves and fights, each on a bare object.
#include <gmock/gmock.h>

#include "battle/FightConst.h"
#include "config/ConfigTest.h"
#include "config/tables/TableMarch_StatusNew.h"
#include "config/tables/TableUnit_General.h"
#include "engine/core/D.h"
#include "facade/Localize.h"
#include "game/TimeMod.h"
#include "host/base/Clock.h"
#include "host/base/Format.h"
#include "host/base/LogLines.h"
#include "host/objects/GameObject.h"
#include "messages/game/basics.h"
#include "messages/game/hero_battle.h"
#include "messages/game/map_objects.h"
#include "messages/game/map_sync.h"
#include "worldmap/objects/components/SmallComponents.h"
#include "worldmap/objects/components/buildings/LeagueDuelComponents.h"
#include "worldmap/objects/components/buildings/MapObjAllianceBuildingInfoComponent.h"
#include "worldmap/objects/components/buildings/MapObjMineInfoComponent.h"
#include "worldmap/objects/components/moving/MapAssembleBasicesComponent.h"
#include "worldmap/objects/components/moving/MapRewardBasicesComponent.h"
#include "worldmap/objects/components/owner/MapObjPlayerInfoComponent.h"
#include "worldmap/objects/components/troops/MapObjBattleMarchInfoComponent.h"
#include "worldmap/objects/components/troops/MapObjBattleUnitInfoComponent.h"
#include "worldmap/objects/kinds/castle/MapCastle.h"
#include "worldmap/objects/kinds/moving/MapTeam.h"
#include "worldmap/objects/kinds/moving/MarchStateMod.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"

namespace SlgGame {
namespace {

using namespace Message;
using Bit = DataRefreshedBitFlag;
using C = MapObjConst;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::UnorderedElementsAre;
using testing::UnorderedElementsAreArray;

// Server time in milliseconds at the start of a test; the times of routes below are written as
// distances from it.
constexpr int64_t kNow = 1'700'000'000'000;

// A team whose kind a test can switch through type, since the march state judges a March and a
// Monster by different rules. It is never in the client's own fight state, whatever the test sets.
struct Troop : MapTeam {
  eMapObjType ObjType() const override { return type; }
  bool IsInClientCulFightState() const override { return false; }
  eMapObjType type = eMapObjType::March;
};

// Takes whole map units and writes the hundredths that the server sends, so At(20, 10) holds 2000
// and 1000.
Held<Vector2Msg> At(int32_t x, int32_t z) {
  auto pos = Vector2Msg::New();
  pos->X(x * 100);
  pos->Y(z * 100);
  return pos;
}

struct Components : ConfigTest {
  // The clock is driven by hand and stands still unless a test advances it, so times counted from
  // kNow come out the same on any machine. FightShared and MarchStateMod are shared between tests
  // and are emptied before the rows go in.
  Components() {
    host::Clock::DriveByHand();
    VlkGame::D::EnableError = true;
    TimeMod::Inst().OnSyncServerTime(kNow, 0, 0, false);
    FightShared::Clear();
    MarchStateMod::Inst().ClearStateCache();
    Rows(R"({"Model_Base": [{"id": 1, "ModelScale": 1}],
      "Unit_General": [{"id": 1, "PosType": 1, "BattleModel": 1, "BattleModelNum": 10, "Unit": 1}, {"id": 2, "PosType": 1, "BattleModel": 1},
        {"id": 3, "PosType": 3, "BattleModel": 1}, {"id": 6, "PosType": 6, "BattleModel": 1, "UnitType": 6, "Unit": 1},
        {"id": 11, "PosType": 1, "BattleModel": 1, "Unit": 10}, {"id": 13, "PosType": 3, "BattleModel": 1, "Unit": 10},
        {"id": 9, "PosType": 2, "BattleModel": 1, "NewMarch": 1, "NewMarchCount": 4, "Unit": 1}],
      "Giants_Main": [{"id": "gun", "unit": 6}], "Monster_Deploy": [{"id": 4001, "BigMapAttackAnim": "bite"}],
      "KPMecha_Main": [{"id": "steel", "unitId": 1, "modelId": 1}],
      "KPMecha_Equip": [{"id": "axe", "type": 1, "bigmap_id": 12, "BigMapFakeBattleAnim": "chop"}, {"id": "body", "type": 2, "bigmap_id": 3},
                        {"id": "club", "type": 1, "bigmap_id": 45}],
      "Map_Resource": [{"id": 101, "LangResourceName": "farm", "ResourceLevel": 3}],
      "Monster_Template": [{"id": 101, "LangMonsterName": "wolf", "Type": 1}], "DressUp": [{"id": "crown", "icon": "crown.png"}]})");
  }
  // The player's id, alliance and castle sit in a singleton and would reach the next test.
  // MyCastle may even point at a castle that was a local of the test just finished.
  ~Components() override {
    PlayerBaseDataMain::Inst().Init();
    MarchStateMod::Inst().ClearStateCache();
  }

  // Gives back the component that the troop already has and adds one if it is missing, so repeated
  // calls in a test reach the same component, including one that the troop made for itself.
  template <class T>
  T& Part() {
    T* held = troop.GetComponent<T>();
    return held ? *held : *troop.AddComponent<T>();
  }
  // Hands over the pending change bits and uses them up. Some tests call it just for that, to drop
  // what their setup changed before they measure a single step.
  static uint64_t Changes(IMapObjDataComponent& part) {
    uint64_t mask = 0;
    part.OnRefreshEvent(mask);
    return mask;
  }
  // In seconds from now; a time of 0 stays 0.
  std::vector<float> ReachTimes() {
    std::vector<float> times;
    // The subtraction is done in whole milliseconds and only the small difference becomes a float,
    // which could not hold a time as large as kNow to the millisecond.
    for (const auto& point : troop.RoutePosList()) times.push_back(point.reachTime ? float(point.reachTime - kNow) / 1000 : 0);
    return times;
  }

  Troop troop;
  // Collects what is logged during the test. Take() is also used to throw away earlier lines, so
  // that a later check sees just the step before it.
  host::LogLines log;
};

TEST_F(Components, APlaceReportsOnlyRealChanges) {
  auto& place = Part<MapObjPositionComponent>();
  place.SetPos(100, 200);
  place.Direction(90);
  EXPECT_EQ(Changes(place), Bit::PositionChanged);
  place.SetPos(100, 200);
  place.Direction(90);
  // SetPos(100, 200) put the object at x 1 and z 2, with 105 as the height of the ground. From
  // there a shift of 0.003 is too small to count as a move, while 0.004 is reported.
  place.SetPos({1.003f, 105, 2});
  EXPECT_EQ(Changes(place), 0u);
  place.SetPos({1.004f, 105, 2});
  EXPECT_EQ(Changes(place), Bit::PositionChanged);
  place.SetBirthPos(ServerPos(5, 5));
  EXPECT_EQ(Changes(place), Bit::InOutBuildingStateChanged);
}

TEST_F(Components, APathIsTimedFromWhereTheObjectIs) {
  // A speed of 20'000 covers 2 units a second, so a leg of 10 units takes 5 seconds. At x 14 there
  // are 6 units left to the corner, which gives 3 seconds, and 3 + 5 = 8 to the end; the object's
  // own place joins the route, so three points give four times. A negative index counts as the
  // start.
  struct {
    const char* name;
    int32_t x, index, speed;
    std::vector<int32_t> segmentSpeeds;
    std::vector<float> times;
    int32_t heading;
  } cases[] = {
      {"at its start", 10, 0, 20'000, {}, {-1, 5, 10}, 0},
      {"between two points", 14, 0, 20'000, {}, {0, 0, 3, 8}, 1},
      {"past the corner", 20, 1, 20'000, {}, {-1, -1, 5}, 1},
      {"a negative index", 10, -4, 20'000, {}, {-1, 5, 10}, 0},
      {"segments with speeds", 10, 0, 20'000, {0, 100'000, 0}, {-1, 1, 6}, 0},
      {"no speed", 10, 0, 0, {}, {}, 0},
  };
  for (auto& one : cases) {
    SCOPED_TRACE(one.name);
    // One troop runs through all the cases, so the route of the case before has to go first.
    troop.Clear();
    auto path = HMarchPathInfo::New();
    const std::vector points{At(10, 10), At(20, 10), At(20, 20)};
    std::vector<Held<DRoute>> segments;
    // The segment with the same index as a point holds the speed of the leg that ends there.
    // 100'000 does the first 10 units in 1 second; the 0 after it falls back on the path's own
    // 20'000, so the end is reached at 1 + 5 = 6.
    for (int32_t speed : one.segmentSpeeds) {
      segments.push_back(DRoute::New());
      segments.back()->Speed(speed);
      segments.back()->Pos(points[segments.size() - 1]);
    }
    path->RoutePosList(points);
    path->RouteList(segments);
    path->Pos(At(one.x, 10));
    path->RouteIndex(one.index);
    path->Speed(one.speed);
    troop.LoadData(*path);
    EXPECT_THAT(ReachTimes(), testing::Pointwise(testing::FloatNear(0.002f), one.times));
    EXPECT_EQ(troop.CurRouteIndex(), one.heading);
    // Without a speed no point is timed, and the arrival is then expected to be now.
    EXPECT_NEAR(double(troop.ReachTimeMS() - kNow), one.times.empty() ? 0 : one.times.back() * 1000, 2);
    EXPECT_NEAR(troop.RoutePath()->Position().x, float(one.x), 0.03f);
  }
}

TEST_F(Components, ATimedRouteKeepsTheServersTimesOrWorksThemOut) {
  auto route = MarchRouteInfo::New();
  std::vector<Held<MarchPathPointMsg>> points;
  // The -1 makes a point that has neither place nor time. It must be dropped with a line in the
  // log, while the three others keep their order and the times sent: x 10 gives 10 - 25 = -15
  // seconds, 20 gives -5 and 30 gives 5.
  for (int32_t x : {10, 20, -1, 30}) {
    points.push_back(MarchPathPointMsg::New());
    if (x > 0) {
      points.back()->RoutePos(At(x, 10));
      points.back()->ReachTime(kNow + (x - 25) * 1000);
    }
  }
  route->RoutePosList(points);
  route->Speed(200);
  route->CurPathIndex(1);
  route->SyncTime(kNow);
  route->Version(1);
  Part<MapObjPositionComponent>().SetPos(1400, 1000);
  troop.LoadData(*route, false);
  EXPECT_THAT(ReachTimes(), ElementsAre(-15, -5, 5));
  EXPECT_THAT(log.Take(), HasSubstr("下发路点数据非法"));
  EXPECT_EQ(Changes(*troop.RoutePath()), Bit::RoutePathChanged);

  const int32_t moves = troop.MoveVersion();
  // This arrival equals the time that the last point already has, so loading the route once more
  // must not start a new move.
  route->ReachTime(kNow + 5000);
  troop.LoadData(*route, true);
  EXPECT_EQ(troop.MoveVersion(), moves) << "the same version and arrival";
  // A later arrival under the same version is a new move, and the times are now worked out from
  // the place and the speed. The object is at x 14 and 200 is 2 units a second: point 10 lies 4
  // units back, at -2 seconds, point 20 lies 6 ahead, at 3, and point 30 follows at 8, which
  // matches the arrival sent.
  route->ReachTime(kNow + 8000);
  troop.LoadData(*route, true);
  EXPECT_EQ(troop.MoveVersion(), moves + 1);
  EXPECT_THAT(ReachTimes(), ElementsAre(-2, 3, 8));
}

TEST_F(Components, SettingOffOrHaltingIsANewRoute) {
  // newRoute tells whether the step must also raise RoutePathChanged. For a March, gathering while
  // the going bit stays set leaves the route alone, but a transport stop ends it although that bit
  // is still there. A Monster that turns from standing to finding keeps its route, and one that
  // moves to fight gets a new one.
  struct {
    eMapObjType type;
    int64_t from, to;
    bool newRoute;
  } cases[] = {{eMapObjType::March, C::MSB_Going, C::MSB_Stay, true},
               {eMapObjType::March, C::MSB_Going, C::MSB_Going | C::MSB_Collecting, false},
               {eMapObjType::March, C::MSB_Going, C::MSB_Going | C::MSB_TransportStay, true},
               {eMapObjType::March, C::MSB_Going, C::MSB_Gluing, false},
               {eMapObjType::Monster, C::MonsterStat_Stay, C::MonsterStat_Finding, false},
               {eMapObjType::Monster, C::MonsterStat_Stay, C::MonsterStat_MoveFighting, true}};
  auto& state = Part<MapObjMarchStateComponent>();
  for (auto one : cases) {
    troop.type = one.type;
    state.MarchBitState(one.from);
    // Setting the starting state raises bits of its own; they are used up here so that the check
    // sees the step to one.to alone.
    Changes(state);
    state.MarchBitState(one.to);
    // The state is set twice on purpose. An equal state must not be pushed on, or LastMarchState
    // would become one.to and the state before it would be lost.
    state.MarchBitState(one.to);
    EXPECT_EQ(Changes(state), Bit::StateChanged | (one.newRoute ? Bit::RoutePathChanged : 0)) << one.to;
    EXPECT_EQ(std::pair(state.LastMarchState(), state.LastSyncMarchState()), std::pair(one.from, one.to));
  }
}

TEST_F(Components, APlayersNameFollowsHisAllianceAndHisLooksEndWithHim) {
  auto& player = Part<MapObjPlayerInfoComponent>();
  player.PlayerName("Tom");
  // An alliance id without a nick adds nothing to the name, so it stays Tom* until AllianceNick is
  // set below. The star from SetFullName survives that and the name becomes [ABC]Tom*.
  player.AllianceInfo->AllianceId(7);
  player.SetFullName("*", false);
  EXPECT_EQ(Changes(player), Bit::PlayerNameChanged | Bit::AllianceChanged);
  EXPECT_EQ(player.FullName(), "Tom*");
  player.PlayerName("Tom");
  player.AllianceInfo->AllianceNick("ABC");
  EXPECT_EQ(Changes(player), Bit::PlayerNameChanged | Bit::AllianceNameChanged);
  EXPECT_EQ(player.FullName(), "[ABC]Tom*");

  // The icon id comes back as it was given, while the frame id is looked up in DressUp, where the
  // row crown holds crown.png.
  player.PlayerIconId("avatars/1");
  player.PlayerIconFrameId("crown");
  player.CastleSkinId("palace");
  EXPECT_EQ(player.PlayerIcon() + " " + player.PlayerIconFrameIcon(), "avatars/1 crown.png");
  troop.Clear();
  EXPECT_EQ(player.FullName() + player.PlayerIcon() + player.PlayerIconFrameIcon() + player.CastleSkinId() + player.AllianceNick(),
            "");
  EXPECT_EQ(Changes(player), 0u);
}

// After a reconnect every object comes in the memory of another.
TEST_F(Components, NothingOfAnObjectIsLeftForTheNext) {
  // The components built on nullptr belong to no object and have to be cleared by hand further
  // down. Those taken through Part are cleared by troop.Clear().
  MapObjAllianceBuildingInfoComponent fort(nullptr);
  fort.RemainRes(1);
  fort.ObtainBuildingTime(1);
  fort.NextOutFireTime(1);
  fort.FireOrRecoverSpeed(1);
  fort.MaxBuildTime = 1;
  LeagueDuelBuildBasicesComponent arsenal(nullptr);
  arsenal.FirstOccupyAllianceId(1);
  // The row must exist before BuildingTableID is set. Otherwise Config would have been null all
  // along and the check after Clear would prove nothing.
  Rows(R"({"Arsenal_Building": [{"id": 1}]})");
  LeagueDuelDropBasicesComponent drop(nullptr);
  drop.BuildingTableID(1);
  MapObjDurabilityNpcComponent guards(nullptr);
  guards.AliveNum = guards.TotalNum = 1;
  MapRewardBasicesComponent rescue(nullptr);
  rescue.StopStayTime(1);
  MapAssembleBasicesComponent convoy(nullptr);
  convoy.TaxRate = 1;
  MapObjMineInfoComponent mine(nullptr);
  mine.GatherSpeed = 1;
  mine.MarchSurplusLoad = 1;
  auto& battle = Part<MapObjBattleStateComponent>();
  battle.TabId(1);
  battle.Race(2);
  battle.IsLastInBattle = true;
  auto& march = Part<MapObjMarchStateComponent>();
  // Two different states in a row, so that the previous state has something to lose as well as the
  // current one.
  march.MarchBitState(C::MSB_Going);
  march.MarchBitState(C::MSB_Stay);
  march.SyncStateTime(1);
  auto& order = Part<MapObjSCDoActionComponent>();
  order.TalkingData = {"hello", 1};
  order.SkillId = "wave";
  troop.ExpressionId = "smile";

  fort.Clear();
  arsenal.Clear();
  drop.Clear();
  guards.Clear();
  rescue.Clear();
  convoy.Clear();
  mine.Clear();
  troop.Clear();
  // The fields summed here were set to 1, so a single one left over makes its sum differ from 0.
  EXPECT_EQ(fort.RemainRes() + fort.ObtainBuildingTime() + fort.NextOutFireTime() + fort.FireOrRecoverSpeed(), 0);
  EXPECT_EQ(fort.MaxBuildTime + arsenal.FirstOccupyAllianceId() + rescue.StopStayTime(), 0);
  EXPECT_EQ(float(guards.AliveNum + guards.TotalNum) + convoy.TaxRate + mine.GatherSpeed + float(mine.MarchSurplusLoad), 0);
  EXPECT_FALSE(drop.Config) << "after an update its row may say something else";
  // The race of a cleared component is 1 and not 0, which is why 2 was set above.
  EXPECT_EQ(std::tuple(battle.TabId(), battle.Race(), battle.IsLastInBattle), std::tuple(0, 1, false));
  EXPECT_EQ(march.LastMarchState() + march.LastSyncMarchState() + march.SyncStateTime(), 0);
  EXPECT_EQ(order.TalkingData.LangKey + order.SkillId + troop.ExpressionId, "");
}

TEST_F(Components, ATargetIsNamedByWhatTheMarchIsFor) {
  // For gathering, tabId is the id of the Map_Resource row itself. For a monster it carries the
  // level in its last two digits: 10103 is template 101, the wolf, at level 3. The nick is set in
  // each case but shows only where the alliance id is not 0, so the battle gives [ABC]Tom and the
  // garrison plain Tom.
  struct {
    int32_t type, tabId;
    int64_t alliance;
    const char *key, *player;
  } cases[] = {{C::MOT_COLLECT, 101, 0, "farm", ""},       {C::MOT_MONSTER, 10103, 0, "wolf", ""},
               {C::MOT_DEAD, 0, 0, "field_your_city", ""}, {C::MOT_BATTLE, 0, 7, "", "[ABC]Tom"},
               {C::MOT_GARRISON, 0, 0, "", "Tom"},         {C::MOT_NPC, 5, 0, "", ""}};
  auto& target = Part<MapObjTargetComponent>();
  for (auto one : cases) {
    target.Clear();
    target.MarchType(one.type);
    target.TabId(one.tabId);
    target.ObjId(100'002);
    target.PlayerName("Tom");
    target.AllianceNick("ABC");
    target.AllianceId(one.alliance);
    EXPECT_EQ(Changes(target), Bit::TargetChanged);
    EXPECT_EQ(target.LangName(), one.key);
    if (!*one.key) EXPECT_EQ(target.FullName(), one.player);
    EXPECT_EQ(Changes(target), 0u);
  }
  // Going home has no monster to name. When the march turns back to MOT_MONSTER the id is still
  // 10103, and the row has to be found again although the id did not change.
  target.TabId(10103);
  for (int32_t type : {C::MOT_MONSTER, C::MOT_GOHOME, C::MOT_MONSTER}) {
    target.MarchType(type);
    Changes(target);
  }
  EXPECT_EQ(target.LangName(), "wolf") << "the same one again";
}

TEST_F(Components, WhatLooksLikeATagInAPlayersNameIsNoneInTheWordsForAMarch) {
  auto& target = Part<MapObjTargetComponent>();
  target.MarchType(C::MOT_BATTLE);
  target.PlayerName("<b>");
  target.AllianceId(7);
  target.AllianceNick("<i>");
  Changes(target);
  Part<MapObjPlayerInfoComponent>().PlayerName("<b>");
  auto& texts = MarchStateMod::Inst();
  // A zero-width space behind the < keeps the text from being read as a tag and is not seen by the
  // player. Parameter 3 gives the target's nick and name and 6 the nick alone, while GetMarchName
  // takes the troop's own player.
  EXPECT_EQ(texts.GetMarchDescParam(&troop, 3), "[<\u200Bi>]<\u200Bb>");
  EXPECT_EQ(texts.GetMarchDescParam(&troop, 6), "[<\u200Bi>]");
  EXPECT_EQ(texts.GetMarchName(&troop), "<\u200Bb>");
}

TEST_F(Components, ABattleThatIsOverForgetsItsEnemy) {
  auto& battle = Part<MapObjBattleStateComponent>();
  auto state = BattleState::New();
  state->IsInBattle(1);
  state->Garrison(Garrison::New());
  // No AliveNum is given yet, and HP then shows the total of 500. Once 120 are known to be alive
  // HP is 120, even though the total rises to 600 in the same message.
  state->Garrison()->TotalNum(500);
  battle.ObjId(100'002);
  battle.PlayerName("Tom");
  battle.AllianceNick("ABC");
  battle.RcvBattleData(*state);
  EXPECT_EQ(Changes(battle), Bit::BattleStateChanged | Bit::HPChanged);
  EXPECT_EQ(std::pair(battle.HP(), battle.FullName()), std::pair(500, std::string("[ABC]Tom")));
  auto next = MarchPlayerInfo::New();
  next->PlayerName("Bob");
  // An enemy without an alliance has to wipe the nick of the one before, or Bob would be shown as
  // [ABC]Bob.
  next->AllianceSimple(nullptr);
  battle.RcvPlayerInfo(*next);
  Changes(battle);
  EXPECT_EQ(battle.FullName(), "Bob") << "who is in no alliance";
  state->IsInBattle(2);
  state->Garrison()->AliveNum(120);
  state->Garrison()->TotalNum(600);
  battle.RcvBattleData(*state);
  EXPECT_EQ(std::tuple(battle.ObjId(), battle.IsLastInBattle, battle.HP()), std::tuple(0, true, 120));

  battle.ObjId(400'001);
  battle.TabId(10103);
  Changes(battle);
  Rows(R"({"Lang_Patch": [{"id": "wolf"}]})");
  // This is a reference to a function shared by the whole program, so it is set back to nullptr at
  // the end. Swapping it changes the word without any event to the component, so FullName may not
  // keep an old translation.
  auto& text = Facade::Localize::GetHotfixStringPatch;
  for (const char* word : {"Wolf", "loup"}) {
    text = [word](std::string_view) { return std::string(word); };
    EXPECT_EQ(battle.FullName(), word) << "in the language that the player has now";
  }
  text = nullptr;
}

TEST_F(Components, AttackersAreCountedOnlyWhereThePlayerIsConcerned) {
  PlayerBaseDataMain::Inst().PlayerId = 5;
  auto& marches = Part<MapObjBattleMarchInfoComponent>();
  auto head = MapObjectHead::New();
  head->GoingAttackMarhcNum(2);
  head->GoingDefendMarchNum(1);
  // The head says 2 attackers and 1 defender throughout. They count once the player's own id 5 is
  // in the list; for marcher 6 both counts are 0, which is no change at first but is one after
  // they were 2 and 1.
  for (auto [marcher, count, mask] :
       {std::tuple{6, 0, uint64_t(0)}, {5, 2, Bit::MapBattleObjMarchInfoChanged}, {6, 0, Bit::MapBattleObjMarchInfoChanged}}) {
    head->GoingPlayerIdList({int64_t(marcher)});
    marches.LoadData(*head);
    EXPECT_EQ(std::tuple(marches.AtkCount(), marches.DefCount(), Changes(marches)), std::tuple(count, count / 2, mask));
  }
  head->GoingAllianceIdList({7});
  marches.LoadData(*head);
  // No record is loaded inside this loop. Joining alliance 7 and leaving it again must by itself
  // turn the counts on and off at the next refresh.
  for (int64_t joined : {7, 0}) {
    PlayerBaseDataMain::Inst().AllianceId = joined;
    EXPECT_EQ(std::pair(Changes(marches), marches.AtkCount()), std::pair(Bit::MapBattleObjMarchInfoChanged, joined ? 2 : 0));
  }
  marches.InBattle(true);
  EXPECT_EQ(Changes(marches), Bit::MapBattleObjMarchInfoChanged | Bit::MapBattleObjBattleStateChanged);
}

TEST_F(Components, ModelsFallAndReturnWithTheirSoldiers) {
  auto& block = Part<MapObjBattleUnitInfoComponent>();
  block.SetUnitId(1, FightShared::EUnitType::Soldier);
  // A reinforcement never costs a soldier, even one that leaves fewer than the block had at first.
  for (auto [total, alive, fallen] : {std::tuple{1000, 1000, 0},
                                      {1000, 450, 5},
                                      {1000, 451, 0},
                                      {1500, 951, -2},
                                      {1550, 1001, 0},
                                      {2000, 1500, -1},
                                      {2000, 0, 8}}) {
    // ModelChangeCount is positive for models that fall and negative for those that return. Unit 1
    // has 10 models, each standing for a tenth of the current total, and a part of a model still
    // stands. With 450 of 1000 that makes 5, so 5 fall; 951 of 1500 is 6.34, so 7 stand and 2
    // return; 1500 of 2000 makes 8, and with 0 alive those 8 fall.
    block.ModelChangeCount = 0;
    block.TotalCount(total);
    block.AliveCount(alive);
    EXPECT_EQ(block.ModelChangeCount, fallen) << alive;
    EXPECT_EQ(bool(Changes(block) & Bit::BattleArmyUnitCountChanged), fallen != 0);
  }
  std::vector<int32_t> dead, back;
  // More places are asked for than the 10 there are. Each place comes out once, and asking for 11
  // back returns the same ten; running out is logged and does no more.
  block.DeadArmyRandomUnitPos(12, dead);
  EXPECT_THAT(dead, UnorderedElementsAre(0, 1, 2, 3, 4, 5, 6, 7, 8, 9));
  block.ADDArmyRandomUnitPos(11, back);
  EXPECT_THAT(back, UnorderedElementsAreArray(dead));
  EXPECT_THAT(log.Take(), HasSubstr("dataList.Count == 0"));
}

TEST_F(Components, ACannonKeepsItsSkillsWhileTheyStayTheSame) {
  auto& block = Part<MapObjBattleUnitInfoComponent>();
  // Plays one round with two skills, of which the second changes from call to call. It gives back
  // the cannon's state, whether the list of skills changed, whether the second skill's cooldown is
  // marked dirty and whether the block reports anything.
  auto round = [&](int32_t second, int32_t cooldown, ECannonState action) {
    auto unit = HBattleUnit::New();
    unit->CannonShowSkillList({HCannonSkill::New(), HCannonSkill::New()});
    auto skills = unit->CannonShowSkillList();
    skills[0]->SkillId(11);
    skills[1]->SkillId(second);
    skills[1]->CurCd(cooldown);
    skills[1]->ActionType(int32_t(action));
    block.UpdateCannonSkillInfo(skills);
    return std::tuple(block.CannonState(), block.CannonSkillInfoChg, block.CannonSkillList()[1]->CDDataDirty, Changes(block) != 0);
  };
  using enum ECannonState;
  EXPECT_EQ(round(12, 5, None), std::tuple(Hide, false, false, false));
  EXPECT_EQ(round(12, 6, Charge), std::tuple(Charge, false, false, true));
  EXPECT_EQ(round(12, 9, Charge), std::tuple(Charge, false, true, false));
  EXPECT_TRUE(std::get<1>(round(13, 1, Cast)));
  EXPECT_EQ(block.CannonCurrentSkillItem()->SkillId(), 13);
  // The state was Cast before and is Cast again, so comparing states would miss this shot; the new
  // skill id has to be enough to report it.
  EXPECT_TRUE(std::get<3>(round(14, 1, Cast))) << "it fires again, with another skill";
  block.SetHBatGiant(HBatGiant::New().get());
  block.Clear();
  EXPECT_FALSE(block.HBatGiant()) << "the next battle's cannon may have none";
}

TEST_F(Components, AMarchShowsOneRowForEachPlace) {
  FightConst::TopTableUnit_General = TableMain::TableUnit_General::Get(11);
  FightConst::SoldierMarchModelTopInfo = {11, 3};
  FightConst::BottomTableUnit_General = TableMain::TableUnit_General::Get(13);
  FightConst::SoldierMarchModelBottomInfo = {13, 2};
  FightConst::SoldierMarchModelTopSkillId = "thrust";
  FightConst::SoldierMarchModelBottomSkillId = "hurl";
  FightConst::SoldierMarchModelCannonSkillId = "fire";
  auto& soldiers = Part<MapObjArmySoldierComponent>();
  // Writes the rows as id:skill, followed by the number of models. Units 1 and 2 share a place and
  // merge into the top row 11, unit 3 gives the bottom row 13, and 77, which has no row, is passed
  // over without a log line. The count is 3 * 10 + 2 * 10 = 50.
  auto rows = [&](std::vector<SoldierCount> sent) {
    soldiers.SetUnitInfos(sent);
    std::string text;
    for (auto& unit : soldiers.UnitInfos()) text += host::Format("{0}:{1} ", unit.unitInfo->unitId, unit.unitInfo->HMarchSkill);
    return text + std::to_string(soldiers.CurArmyCnt);
  };
  EXPECT_EQ(rows({{3, 9}, {1, 9}, {77, 9}, {2, 9}}), "11:thrust 13:hurl 50");
  // A unit with NewMarch set is shown as itself with its NewMarchCount of 4, and 4001 here names
  // the Monster_Deploy row that holds its attack. The cannon further down adds one model to the
  // top row: 3 * 10 + 1 = 31.
  EXPECT_EQ(rows({{9, 4001}}), "9:bite 4");
  soldiers.HMarchGiantList = {{"gun"}};
  EXPECT_EQ(rows({{1, 9}}), "11:thrust 6:fire 31");
  EXPECT_EQ(log.Take(), "");
  rows({{9, 4001}, {1, 9}});
  EXPECT_THAT(log.Take(), HasSubstr("行军类型混乱"));
  // These are shared and point at rows of this test's tables, so they must not outlive it.
  FightConst::TopTableUnit_General = FightConst::BottomTableUnit_General = nullptr;
}

TEST_F(Components, AMechaIsShownWithWhatItWearsNow) {
  auto& units = Part<MapObjUnitInfoComponent>();
  for (auto [weapon, id] : {std::pair{"axe", 12'003}, {"club", 45'003}, {"axe", 12'003}}) {
    // The id is put together from the bigmap_id of the weapon and of the body: 12 * 1000 + 3 =
    // 12'003 for the axe, and 45'003 for the club. The item "lost" has no row and is left out. The
    // axe comes a second time to show that the club's id does not stick.
    units.SetMechaId({"steel", {weapon, "lost", "body"}}, 0);
    EXPECT_EQ(units.MechaUnitList().at(0)->unitId, id);
  }
  // Index 1 adds a second mecha and leaves the first as it was, still with the axe's chop.
  units.SetMechaId({"steel", {"club", "body"}}, 1);
  EXPECT_EQ(units.MechaUnitList()[0]->HMarchSkill, "chop");
  EXPECT_EQ(units.MechaUnitList().at(1)->formationPosition, ::ECS::Zarn::EFormationPosition::Mecha_Second);
  units.KeepMechas(1);
  EXPECT_EQ(units.MechaUnitList().size(), 1u);
}

TEST_F(Components, AnActionCountsOnlyWhenItIsWhole) {
  // A talk needs a text and a number of seconds, and a skill needs an id that is not empty. Where
  // something lacks, or the type is unknown like 9, the action raises no bit and is logged.
  struct {
    ActionLogicType type;
    std::vector<std::string> params;
    uint64_t mask;
    const char* complaint;
  } cases[] = {{ALT_TALK, {"hello", "2.5"}, SCDoActionBitFlag::Talk, ""},
               {ALT_TALK, {"hello", "abc"}, 0, "abc 无法转为float"},
               {ALT_TALK, {"hello"}, 0, "Count error"},
               {ALT_SKILL, {""}, 0, "SkillId IsNullOrEmpty"},
               {ALT_TIMELINE, {"intro"}, SCDoActionBitFlag::Story, ""},
               {ActionLogicType(9), {}, 0, "未处理的行为类型：9"}};
  auto& actions = Part<MapObjSCDoActionComponent>();
  for (auto& one : cases) {
    auto action = SCDoAction::New();
    action->Type(one.type);
    action->ParamsList(one.params);
    actions.LoadData(*action);
    EXPECT_EQ(Changes(actions), one.mask) << one.complaint;
    EXPECT_THAT(log.Take(), HasSubstr(one.complaint));
  }
  // The first case set this, and the two broken talks after it must not have touched it. The clock
  // has stood still since, so the end is still 2.5 seconds away.
  EXPECT_FLOAT_EQ(actions.TalkingData.EndTime, host::Clock::RealTime() + 2.5f);
}

TEST_F(Components, AMarchThatStandsIsInNoQuickMove) {
  host::Clock::Advance(0.1);
  host::Clock::NextFrame();
  auto& marches = MarchStateMod::Inst();
  auto* march = host::GameObject::Create("march");
  marches.SetFollowSceneObject(march);
  for (int i = 0; i < 2; ++i) EXPECT_FALSE(marches.InZoruvMove());
  // MarchStateMod outlives the test, so it has to let go of the object before that is destroyed.
  marches.ClearFollowSceneObject();
  DestroyNow(march);
}

TEST_F(Components, TheStatusRowIsTheNearestThatFits) {
  // Type 5 is looked up as 6, so destination 405 finds row 3. For 401 there is no row of type 6,
  // and the search falls back on the whole hundred, 400, which is row 2. Row 4 names no
  // destination and serves type 11 with 401. Row 5 fits exactly, and where nothing fits, row 0 is
  // the answer.
  Rows(R"({"March_StatusNew": [{"id": 0}, {"id": 1, "MarchTroop": 1, "MarchType": 6, "MarchStatus": 1, "MarchDestination": 100},
    {"id": 2, "MarchTroop": 1, "MarchType": 6, "MarchStatus": 1, "MarchDestination": 400},
    {"id": 3, "MarchTroop": 1, "MarchType": 6, "MarchStatus": 1, "MarchDestination": 405}, {"id": 4, "MarchTroop": 1, "MarchType": 11, "MarchStatus": 1},
    {"id": 5, "MarchTroop": 2, "MarchType": 1, "MarchStatus": 1, "MarchDestination": 401}]})");
  auto& texts = MarchStateMod::Inst();
  for (auto [troopType, type, destination, row] :
       {std::array{1, 5, 405, 3}, {1, 6, 401, 2}, {1, 11, 401, 4}, {2, 1, 401, 5}, {2, 9, 0, 0}})
    EXPECT_EQ(texts.GetTable(troopType, type, 1, destination)->id, row);

  auto& target = Part<MapObjTargetComponent>();
  target.ObjId(400'001);
  target.TabId(10103);
  target.AllianceId(7);
  target.AllianceNick("ABC");
  EXPECT_EQ(texts.GetHMarchDestination(&troop), 401);
  // Parameter 4 is the level, the 03 at the end of 10103; 6 is the nick in brackets, and 2 comes
  // out empty for this target.
  EXPECT_EQ(texts.GetMarchDescParam(&troop, 4) + texts.GetMarchDescParam(&troop, 6) + texts.GetMarchDescParam(&troop, 2), "3[ABC]");
  Part<MapObjPlayerInfoComponent>().PlayerName("Tom");
  EXPECT_EQ(texts.GetMarchName(&troop), "Tom");
  MapCastle home;
  PlayerBaseDataMain::Inst().MyCastle = &home;
  home.id = target.ObjId();
  // Earlier lines are dropped so that the one found below comes from parameter 17, asked while the
  // target has the id of the player's own castle.
  log.Take();
  texts.GetMarchDescParam(&troop, 17);
  EXPECT_THAT(log.Take(), HasSubstr("MarchTarget_MyCastle")) << "a text that this test lacks";
}

}  // namespace
}  // namespace SlgGame
