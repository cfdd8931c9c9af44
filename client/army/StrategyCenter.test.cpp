/*
 * Checks which commands StrategyCenter posts and what they do once the center runs. Some tests
 * call an operation, run `center.Update()` and look at the entities; others call a builder
 * directly and compare the fields of its command. The fixture holds one troop and one fort, whose
 * state, kind and target each test sets as it needs. Rows come from JSON text given to `tables`,
 * and must be loaded before the call that reads them.
 */
#include "army/StrategyCenter.h"

#include "army/BattleMod.h"
#include "army/builders/CmdArmyCreateCenter.h"
#include "army/builders/CmdArmyMoveCenter.h"
#include "army/builders/CmdFightCenters.h"
#include "army/testing/CommandTest.h"
#include "battle/FightConst.h"
#include "config/ConfigTest.h"
#include "ecs/animation/Requests.h"
#include "host/base/Random.h"
#include "worldmap/objects/cities/MapCity.h"
#include "worldmap/objects/cities/MapCityMapObj.h"
#include "worldmap/objects/kinds/building/MapBuildBattle.h"
#include "worldmap/objects/kinds/moving/MapTeam.h"

namespace SlgGame {
namespace {

using namespace ECS;
using namespace ECS::Zarn;
using enum eObjECSState;

// A troop whose kind, owner and foe are plain fields, so a test can change them between calls.
struct Troop : MapTeam {
  eMapObjType ObjType() const override { return type; }
  bool IsInClientCulFightState() const override { return false; }
  bool IsMy() const override { return mine; }
  int64_t BattleTargetObjectId() const override { return foe; }
  // Sets the march type and goal that the fight builder reads. The foe is kept apart in `foe`, so
  // a test can tell which of the two was taken.
  void Aim(int32_t marchType, int64_t goal) {
    _targetData->MarchType(marchType);
    _targetData->ObjId(goal);
  }

  eMapObjType type = eMapObjType::Hero;
  bool mine = false;
  int64_t foe = 0;
};

// A building that can be attacked, and so one that may cast in any state.
struct Fort : MapBuildBattle {
  static constexpr KindInfo Kind{.type = eMapObjType::Castle};
  Fort() : MapBuildBattle(Kind) {}
};

struct StrategyCenterTest : CommandTest {
  // Makes the table loader usable as a member beside the command fixture. GoogleTest leaves
  // TestBody pure virtual, so it needs an empty body before an object can be made.
  struct Tables : ConfigTest {
    void TestBody() override {}
  };

  StrategyCenterTest() {
    troop.id = 1;
    fort.id = 50;
  }
  // Runs what is waiting and gives the number of commands executed. Calling it also empties the
  // queue for the next case.
  int Posted() {
    center.Update();
    return center.ExecutedCommandCount();
  }
  // A copy of what a builder gave, which goes back to its pool.
  template <class Cmd>
  static std::optional<Cmd> Taken(Cmd* cmd) {
    // The copy must be made before the release, since the pool may use the command again. Null
    // becomes an empty optional.
    std::optional<Cmd> copy = cmd ? std::optional(*cmd) : std::nullopt;
    CommandCenter::ReleaseCommand(cmd);
    return copy;
  }

  Tables tables;
  Troop troop;
  Fort fort;
};

// Runs each operation from all three states and compares both the number of commands and the state
// afterwards.
TEST_F(StrategyCenterTest, TheStateSaysWhatIsPosted) {
  using S = StrategyCenter;
  constexpr auto kNone = eObjECSState::None;
  struct {
    const char* name;
    std::function<void()> ask;
    // One digit for each starting state, indexed by the enum's value. "010" for Hide means that it
    // posts from Show only.
    const char* posts;  // from None, Show and Hide
    // Left empty where the operation must not change the state.
    std::optional<eObjECSState> then;
  } cases[] = {{"Show", [&] { S::Show(&troop, nullptr); }, "101", Show},
               {"Hide", [&] { S::Hide(&troop, nullptr); }, "010", Hide},
               {"Destroy", [&] { S::Destroy(&troop, true); }, "111", Hide},
               {"Visible", [&] { S::Visible(&troop, nullptr, true); }, "011", Show},
               {"invisible", [&] { S::Visible(&troop, nullptr, false); }, "010", Hide},
               {"Normal", [&] { S::Normal(&troop, "", false, false); }, "010"},
               {"cannon", [&] { S::MarchCannonShow(&troop); }, "010"},
               {"ClearBuff", [&] { S::ClearBuff(&troop); }, "111"},
               {"no route", [&] { S::Move(&troop, false, "", false); }, "000"},
               {"no name", [&] { S::SubSkill(&troop, "", false); }, "000"},
               {"no building",
                [&] {
                  // Both calls are counted together, so the expected 0 means that neither posted.
                  // A troop isn't a building, and the builders refuse it.
                  S::BuildCreate(&troop);
                  S::BuildDestroy(&troop);
                },
                "000"},
               {"no model", [&] { S::BuildCreate(&fort); }, "000"},
               {"building's skill", [&] { S::PlaySkillAsset(&fort, "a.asset", 0, false); }, "111"},
               {"BuildUpdate", [&] { S::BuildUpdate(&fort); }, "011"}};
  for (const auto& one : cases)
    for (eObjECSState from : {kNone, Show, Hide}) {
      // Both objects start alike, so a case may use either one.
      troop.ecsState = fort.ecsState = from;
      one.ask();
      bool posts = one.posts[int(from)] == '1';
      EXPECT_EQ(Posted(), posts) << one.name << " from " << int(from);
      // Where nothing was posted the state must still be `from`, which shows that a refused
      // command doesn't move it.
      EXPECT_EQ(troop.ecsState, posts ? one.then.value_or(from) : from) << one.name;
    }
}

TEST_F(StrategyCenterTest, OnlyHeroesStayDeadAndOnlySomeKindsHaveAnIcon) {
  FightConst::MyArmyFarViewResName = "mine";
  FightConst::OtherArmyFarViewResName = "other";
  struct {
    eMapObjType type;
    bool mine;
    const char* icon;
  } cases[] = {{eMapObjType::Hero, true, "mine"}, {eMapObjType::Reward, false, "other"}, {eMapObjType::Rally, true, ""}};
  // The rally is the player's own and yet gets no icon, so the kind is decided before the owner.
  // Only the hero's units aren't dropped and destroyed.
  for (auto one : cases) {
    troop.type = one.type;
    troop.mine = one.mine;
    auto cmd = Taken(CmdArmyCreateCenter::CreateArmyCmd(static_cast<MapObjBase*>(&troop), nullptr, 0)).value();
    EXPECT_EQ(std::tuple(cmd.mArmyType, cmd.IconResName, cmd.isLocalArmy), std::tuple(EArmy::SingleUnit, one.icon, one.mine));
    EXPECT_EQ(cmd.DropAndDestroy, one.type != eMapObjType::Hero);
  }
  // A fort is no army, so the army builder gives nothing for it.
  EXPECT_FALSE(CmdArmyCreateCenter::CreateArmyCmd(&fort, nullptr, 0));
}

TEST_F(StrategyCenterTest, AMoveKeepsItsRouteAndStartsAtThePointLastPassed) {
  auto& path = troop.RoutePath()->MarchPath;
  path.RoutePosList().resize(5);
  // Heading for point 3 means that point 2 was the last one passed, so the move starts there. At 0
  // there is no earlier point and the start stays 0.
  for (auto [heading, start] : {std::pair(0, 0), {3, 2}}) {
    path.CurRouteIndex = heading;
    EXPECT_EQ(Taken(CmdArmyMoveCenter::MoveArmyCmd(&troop, false, ""))->routeIndex, start);
  }

  Entity mecha = Unit(Army(1), Mecha_First);
  troop.ecsState = Show;
  StrategyCenter::Move(&troop, false, "", true);
  // The route is emptied after posting but before the command runs. The mecha still gets its clip,
  // so the command must hold its own copy of the points.
  path.RoutePosList().clear();
  center.Update();
  EXPECT_EQ(entities.Read<CPlayAnimation>(mecha).ClipName.View(), "nfly");
}

// March types 2 and 32 fight the goal, 7, as a building; the others fight the foe, 8. Gluing uses
// the foe every time, with the same target type.
TEST_F(StrategyCenterTest, TheMarchTypeSaysWhoIsFought) {
  struct {
    int32_t marchType;
    int64_t goal, foe;
    EArmy type;
    int64_t target;
  } cases[] = {{2, 7, 8, EArmy::Build, 7},
               {32, 7, 8, EArmy::Build, 7},
               {4, 7, 8, EArmy::Monster, 8},
               {26, 7, 8, EArmy::SingleUnit, 8},
               {3, 0, 8, EArmy::Army, 8}};
  for (auto one : cases) {
    troop.Aim(one.marchType, one.goal);
    troop.foe = one.foe;
    auto fight = Taken(CmdArmyFightCenter::FightArmyCmd(static_cast<MapObjBase*>(&troop), 0)).value();
    auto glue = Taken(CmdArmyGluingCenter::GluingArmyCmd(&troop)).value();
    EXPECT_EQ(std::pair(fight.targetType, fight.targetId), std::pair(one.type, one.target)) << one.marchType;
    EXPECT_EQ(std::pair(glue.targetType, glue.targetId), std::pair(one.type, one.foe));
  }
  troop.type = eMapObjType::Castle;
  // Neither builder accepts a castle: a troop of that kind gets no fight command, and the fort no
  // gluing command.
  EXPECT_FALSE(CmdArmyFightCenter::FightArmyCmd(static_cast<MapObjBase*>(&troop), 0) || CmdArmyGluingCenter::GluingArmyCmd(&fort));
}

TEST_F(StrategyCenterTest, ACityIsABuildingThatFightsAndTakesAColour) {
  MapCity city;
  city.id = 900;
  MapCityMapObj obj(&city);
  // The city hasn't been created yet, so the colour posts nothing.
  StrategyCenter::CityBuildingColor(&obj, kRed);
  EXPECT_EQ(Posted(), 0);

  StrategyCenter::BuildCreate(&obj);
  center.Update();
  Entity guard = Unit(Registered(900));
  StrategyCenter::CityBuildingColor(&obj, kRed);
  StrategyCenter::Fight(&obj, 0);
  center.Update();
  EXPECT_EQ(entities.Read<CColor>(guard).Value, kRed);
  // The fight shows on an army registered under an id derived from the city's, not on the building
  // at 900, which carries the colour.
  EXPECT_TRUE(ArmyOf(Registered(ArmyHelper::GetCityArmyId(900))).InFighting);
  StrategyCenter::BuildDestroy(&obj);
  center.Update();
  EXPECT_FALSE(Registered(900));
}

TEST_F(StrategyCenterTest, ABuffTakesWhatTheServersListHas) {
  tables.Rows(
      R"({"Buff_Battle": [{"id": 1, "BuffStartVision": "a"}, {"id": 2, "BuffStartVision": "b", "BuffEffectIsSelf": 1}, {"id": 3}]})");
  using Numbers = std::vector<int64_t>;  // value, caster's army and unit, casts
  // The numbers are read by position: buff id second, then value, caster's army, caster's unit and
  // casts. A list without an id, an id without a row and a row without a start vision give no
  // command. Numbers that are absent count as 0. Buff 1 takes the troop's own army, 1, and unit 0
  // as caster, whatever the list says; buff 2 takes the 6 and 7 from the list.
  std::pair<std::vector<int32_t>, Numbers> cases[] = {{{0}, {}},
                                                      {{0, 3}, {}},
                                                      {{0, 9}, {}},
                                                      {{0, 1}, {0, 1, 0, 0}},
                                                      {{0, 1, 5, 6, 7, 8}, {5, 1, 0, 8}},
                                                      {{0, 2, 5}, {5, 0, 0, 0}},
                                                      {{0, 2, 5, 6}, {5, 6, 0, 0}},
                                                      {{0, 2, 5, 6, 7, 8}, {5, 6, 7, 8}}};
  for (const auto& [param, expected] : cases) {
    auto cmd = Taken(CmdArmyBuffCenter::BuffArmyCmd(&troop, ECmdBuffStatus::Add, param));
    EXPECT_EQ(cmd ? Numbers({cmd->Value, cmd->CasterArmyId, cmd->CasterUnitId, cmd->CastTimes}) : Numbers(), expected);
  }
}

TEST_F(StrategyCenterTest, SkillsComeFromTheirRows) {
  tables.Rows(
      R"({"Battle_Skill": [{"id": 1, "SkillAction": "a.asset", "SkillAction2": "b.asset", "MultipleTrajectory": 1}, {"id": 2}]})");
  Entity unit = Unit(Army(1)), victim = Unit(Army(2));
  troop.ecsState = Show;
  std::set<std::string> played;
  // A fixed seed makes the draws repeatable; 64 of them are enough for both actions to turn up.
  host::Random::Seed(1);
  for (int i = 0; i < 64; ++i) {
    std::vector<int64_t> targets{2};
    StrategyCenter::Skill(&troop, 0, 1, 2, kRed, true, 0, false, targets, false);
    // Changes the caller's list while the command is still waiting. The target must remain the
    // unit of army 2, so the command can't depend on the span after the call.
    targets[0] = 99;
    center.Update();
    played.insert(Asked(unit));
  }
  EXPECT_THAT(played, ElementsAre("a.asset", "b.asset"));
  EXPECT_THAT(Column(unit, &CBattleUnitTarget::TargetUnit), ElementsAre(victim));

  // Row 2 has no names and row 3 doesn't exist, so only the first call posts. The array is gone
  // once each call ends, before the command runs.
  for (int32_t id : {1, 2, 3}) StrategyCenter::PassiveSkill(&troop, 0, id, std::array<int64_t, 1>{2}, false, false);
  EXPECT_EQ(Posted(), 1);
  EXPECT_EQ(AllWith<CSkillCaster>().size(), 1u);
}

TEST_F(StrategyCenterTest, ALinkWithoutAnOffsetEndsAtZero) {
  Unit(Army(1));
  troop.ecsState = Show;
  std::string binds[] = {"left", "right", "beam.prefab"};
  // Two bones share one offset, so the second link has none to take.
  StrategyCenter::ArmyUnitAddLinkEffect(&troop, binds, std::array{Vec3(1, 2, 3)});
  center.Update();
  std::vector<Entity> links = AllWith<CAttachment>();
  ASSERT_EQ(links.size(), 2u);
  EXPECT_THAT(entities.Read<CAttachment>(links[0]).LinkEndPosition, At(1, 2, 3));
  EXPECT_THAT(entities.Read<CAttachment>(links[1]).LinkEndPosition, At(0, 0, 0));
  EXPECT_EQ(Asked(links[1]), "beam.prefab");
}

TEST_F(StrategyCenterTest, AUnitWithoutItsModelsRowStillHasAnInfo) {
  tables.Rows(R"({"Model_Base": [{"id": 1, "ECSUnitModel": "man.asset", "ModelScale": 2}]})");
  auto info = [](int64_t id, int32_t model) { return BattleMod::AddOrGetUnitInfo(id, model, "Ann", 3, 0, 0, 0); };
  EXPECT_FALSE(info(0, 9));
  // The row's scale multiplies the one passed in: 3 times 2 gives 6.
  EXPECT_TRUE(info(5, 1)->scale == 6 && info(5, 1)->prefabName == "man.asset");
  auto bare = info(5, 9);
  // No row means no factor, so the scale stays at 3 and the prefab name is empty.
  EXPECT_TRUE(bare->unitId == 5 && bare->scale == 3 && bare->prefabName.empty());
  EXPECT_THAT(log.Take(), HasSubstr("TableModel_Base id=9"));
}

}  // namespace
}  // namespace SlgGame
