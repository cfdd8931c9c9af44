/*
 * Plays marches, their lines and their staged fights through server messages, camera moves and
 * waiting, and checks what is posted, drawn and kept. Most cases build a record, show it, change
 * it and send it again, so that one record carries its earlier changes along. Posted() is also
 * called just to drop earlier commands before the step that counts. Expected strings list the
 * commands in order, and an empty one means that nothing was posted. Several cases set static
 * values or register fights by hand, which reach beyond the march they are meant for.
 */
#include "army/commands/LifeCommands.h"
#include "army/commands/LookCommands.h"
#include "army/commands/MarchCommands.h"
#include "army/commands/MoveCommands.h"
#include "battle/frames/HBattleMod.h"
#include "facade/Battle.h"
#include "host/particles/LineRenderer.h"
#include "messages/game/march_commands.h"
#include "render/quality/QualityMod.h"
#include "resources/manager/StandardResourceManager.h"
#include "worldmap/objects/MapUtils.h"
#include "worldmap/objects/hooks/MapMainFix.h"
#include "worldmap/objects/kinds/march/MapCommonMarchContent.h"
#include "worldmap/objects/kinds/march/MapMarchline.h"
#include "worldmap/objects/kinds/monster/MapMonsterContent.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"
#include "worldmap/objects/testing/MarchesTest.h"
#include "worldmap/scene/nodes/NodeHelper.h"

namespace SlgGame {
namespace {

using namespace Message;
using namespace ECS::Zarn;
using Velkin::BigSceneFx::NodeHelper;
using Velkin::BigSceneFx::View::VF;

// Keeps the staged fights that are on as pairs of march and target, following the events that
// begin and end them. An empty set therefore means that each fight seen to begin has also ended.
struct MarchTest : MarchesTest {
  MarchTest() {
    Facade::HBigSceneBattle::AddFakeBattleInfo += {this, [this](int64_t march, int64_t target) { fights.insert({march, target}); }};
    Facade::HBigSceneBattle::RemoveFakeBattleInfo +=
        {this, [this](int64_t march, int64_t target) { fights.erase({march, target}); }};
  }
  // Changes the record that the caller holds, so the new state also goes along with later changes.
  void Turn(const Held<MapObject>& record, HMarchState state) {
    record->HMarch()->MarchState(state);
    Change(record);
  }
  // The monster's and its attacker's, who has just begun to fight.
  MapCommonMarch* Attack(const Held<MapObject>& record) {
    record->HMarch()->TargetObjId(kMonster);
    Show({Monster(), record});
    // Drops what showing the two has posted, so that the caller reads only what the fight posts.
    Posted();
    Turn(record, HS_BATTLE_WORKING);
    return registry.GetMapObj<MapCommonMarch>(kMarch);
  }
  // Looks through handles 1 to 99 for active objects with a line's resource name. Without
  // finishLoads it sees what is drawn while a load is still pending.
  std::vector<int> DrawnLines(bool finishLoads = true) {
    if (finishLoads) FinishLoads();
    std::vector<int> lines;
    for (int handle = 1; handle < 100; ++handle)
      if (host::GameObject* line = VF::TryGetGameObject(handle);
          line && line->ActiveInHierarchy() && VF::GetResName(handle).starts_with("marchline_"))
        lines.push_back(handle);
    return lines;
  }
  // Of the one line that is drawn.
  std::string LineColor() {
    std::string colors;
    // The name's first 10 characters are "marchline_". In "marchline_red." the dot is at 13, so 3
    // characters are taken, "red". Two lines would give both colours in a row, so a single colour
    // also proves that there is one line.
    for (int line : DrawnLines()) colors += VF::GetResName(line).substr(10, VF::GetResName(line).find('.') - 10);
    return colors;
  }
  // Throws when no line is drawn, as at(0) finds nothing.
  float LineEnd() { return VF::TryGetGameObject(DrawnLines().at(0))->GetComponent<host::LineRenderer>()->Positions().back().x; }

  std::set<std::pair<int64_t, int64_t>> fights;
};

TEST_F(MarchTest, IsSeenOnlyWhileItIsOutside) {
  // Moving, backing, working, waiting, fighting, going to a rally; 'f' only while no battle ground has unfolded.
  const std::pair<HMarchType, std::string> cases[] = {{HM_BATTLE, "yyyffy"}, {HM_GARRISON, "yy-y-y"},   {HM_MINE, "yy---y"},
                                                      {HM_RALLY, "y--ff-"},  {HM_JOIN_RALLY, "-y---y"}, {HM_BOSS_INVADE, "yy-y--"},
                                                      {HM_SCOUT, "yyyyyy"}};
  // Each string has one letter for each of the six states. A battle march that waits is the
  // fourth, 'f': it is seen while folded and hidden once its battle unfolds.
  for (auto& [type, expected] : cases) {
    auto record = March(type);
    MapCommonMarch march;
    std::string seen;
    for (int state = HS_MOVING; state <= HS_RALLY_GOING; ++state) {
      record->HMarch()->MarchState(HMarchState(state));
      record->HMarch()->UnfoldBattle(0);
      march.LoadData(*record);
      // Read before UnfoldBattle(true) alters the answer. Loading the next state's message, with
      // UnfoldBattle(0), folds it again.
      const bool folded = march.LogicVisible();
      march.UnfoldBattle(true);
      seen += march.LogicVisible() ? 'y' : folded ? 'f' : '-';
    }
    EXPECT_EQ(seen, expected) << type;
  }
}

// The gate state belongs to the first move only, and the way back must not repeat it.
TEST_F(MarchTest, LeavesByTheGateOnceAndItsNodeFollowsEachNewRoute) {
  auto record = March(HM_BATTLE);
  record->HMarch()->Path()->TotalTime(20);
  auto* march = ShowAs<MapCommonMarch>(record);
  // The server's 20 seconds are kept as milliseconds. The new record below has no total time,
  // which resets it to 0.
  EXPECT_EQ(march->TotalTimeMS, 20'000);
  EXPECT_EQ(std::pair(Last<CmdArmyCreate>().mArmyType, Last<CmdArmyCreate>().unitInfos.size()), std::pair(EArmy::March, size_t(1)));
  EXPECT_EQ(Last<CmdArmyMove>().armyMoveState, EArmyInOutBuildingState::OutBuilding);
  EXPECT_EQ(LineColor(), "white");

  Posted();
  record = March(HM_BATTLE);
  record->HMarch()->Path()->RoutePosList({East(4), East(-20)});
  record->HMarch()->Path()->Pos(East(4));
  Turn(record, HS_BACKING);
  EXPECT_EQ(march->TotalTimeMS, 0) << "not told of the way back";
  EXPECT_EQ(Last<CmdArmyMove>().armyMoveState, EArmyInOutBuildingState::Normal);
  EXPECT_EQ(Posted(), "MarchMechaPlaneVisible Move");
  // It turns back 4 east of the start and covers 1 unit a second, so after 6 seconds it is 2 west
  // of it.
  Wait(6);
  EXPECT_NEAR(march->Position().x, kStart.x - 2, 0.1f);
  EXPECT_NEAR(NodeHelper::GetPosition(march->node).x, kStart.x - 2, 1);

  Zoom(200);
  EXPECT_EQ(march->ecsState, eObjECSState::Hide);
  EXPECT_EQ(LineColor(), "");
}

TEST_F(MarchTest, TheLinesOfOthersHoldUpNothingElse) {
  // With so little instantiated at once, the thirty lines must still be queued when the mine,
  // which is asked for last, has loaded.
  resources->MaxInstantiateCount(1);
  Records records;
  for (int i = 0; i < 30; ++i) records.push_back(March(HM_BATTLE, kMarch + i));
  Show(records);
  records.push_back(Mine());
  Show(records);
  Until([&] { return VF::IsLoaded(ContentOf(registry.GetMapObj(kMine)).BaseResProxy->ModelHandle()); });
  EXPECT_GT(resources->LoaderBusyInfo()[2], 0) << "they still wait";
}

TEST_F(MarchTest, ThatIsFirstSeenInItsFightFacesTheFoe) {
  auto record = March(HM_BATTLE);
  record->HMarch()->MarchState(HS_BATTLE_WORKING);
  record->HMarch()->Path()->RouteIndex(1);
  record->HMarch()->Path()->Pos(East(20));
  Show(record);
  // More than 0.99 along x means that it looks east, to within about 8 degrees.
  EXPECT_GT(host::ForwardOf(Last<CmdArmyCreate>().rotate).x, 0.99f);
}

// The first change of purpose needs another kind of army, so it is created anew. The second keeps
// the soldiers, and nothing may be created.
TEST_F(MarchTest, AGatherersCartBecomesItsSoldiersWhenItIsSentToFight) {
  auto record = March(HM_MINE);
  Show(record);
  auto sentTo = [&](HMarchType type) {
    Posted();
    record->HMarch()->MarchType(type);
    Change(record);
    Settle();
    const bool fights = Last<CmdArmyCreate>().mArmyType == EArmy::March;
    return std::pair(Posted().find("Create") != std::string::npos, fights);
  };
  EXPECT_EQ(sentTo(HM_BATTLE), std::pair(true, true));
  EXPECT_FALSE(sentTo(HM_BOSS_INVADE).first) << "they march on";
}

// A death in view keeps the march for a while without its line, until the camera goes far away. A
// death that happens while the camera is far removes the march at once.
TEST_F(MarchTest, ThatDiesOnItsWayLeavesNoLine) {
  auto record = March(HM_BATTLE);
  Show(record);
  EXPECT_EQ(LineColor(), "white");
  Change(record, eSMOCT_Del, eSMORT_Die);
  EXPECT_EQ(LineColor(), "");
  EXPECT_TRUE(registry.GetMapObj(kMarch)) << "its dead lie there for a while";
  Zoom(200);
  Zoom(30);
  EXPECT_FALSE(registry.GetMapObj(kMarch)) << "they would stand there again for who looks back";
  Zoom(200);
  Show(record);
  Change(record, eSMOCT_Del, eSMORT_Die);
  EXPECT_FALSE(registry.GetMapObj(kMarch)) << "nor do they fall unseen, to stand there for who comes now";
}

// Far away a stranger's line is gone, but the player's own army is still created and moved, with
// its green line, until the march works at its target.
TEST_F(MarchTest, FromAfarThePlayersOwnFollowsItsRoute) {
  auto record = March(HM_BATTLE, kMarch, kPlayer);
  Zoom(200);
  Posted();
  Show(record);
  EXPECT_EQ(Posted(), "Create Move");
  EXPECT_EQ(LineColor(), "green");
  record->HMarch()->Path()->RoutePosList({East(4), East(-20)});
  record->HMarch()->Path()->Pos(East(4));
  Turn(record, HS_BACKING);
  EXPECT_THAT(Posted(), testing::StartsWith("Move"));
  Turn(record, HS_WORKING);
  EXPECT_EQ(LineColor(), "");
}

// Seen on its way and hidden in the garrison. Zooming out and in again must not bring the hidden
// one back, so the state is checked after both.
TEST_F(MarchTest, ThePlayersOwnInAGarrisonStaysHiddenWhereverTheCameraGoes) {
  auto record = March(HM_GARRISON, kMarch, kPlayer);
  for (HMarchState state : {HS_MOVING, HS_WORKING}) {
    auto all = SCGetAllMarchInfo::New();
    record->HMarch()->MarchState(state);
    all->MapObjList({record});
    Recv(all);
    Settle();
    Zoom(200);
    Zoom(30);
    EXPECT_EQ(registry.GetMapObj(kMarch)->ecsState == eObjECSState::Show, state == HS_MOVING);
  }
}

// The player is in alliance 7. An ally stays blue even when he goes against the player; a stranger
// turns red by his target, by the target's alliance, by being a known enemy, or by his alliance
// being one.
TEST_F(MarchTest, IsAnEnemyByWhomItGoesAgainstOrWhoseItIs) {
  player.AllianceId = 7;
  player.AddEnemyPlayer(100'066);
  player.AddEnemyAlliance(66);
  struct {
    int64_t owner, alliance, target, targetAlliance;
    const char* color;
  } cases[] = {{kStranger, 8, kCastle, 9, "white"}, {kStranger, 7, kPlayer, 7, "blue"}, {kStranger, 8, kPlayer, 0, "red"},
               {kStranger, 8, kCastle, 7, "red"},   {100'066, 8, kCastle, 9, "red"},    {kStranger, 66, kCastle, 9, "red"}};
  auto record = March(HM_BATTLE);
  Show({Castle(kPlayer, 5), record});
  FinishLoads();
  for (auto one : cases) {
    auto& march = *record->HMarch();
    march.PlayerId(one.owner);
    march.AllianceId(one.alliance);
    march.TargetObjId(one.target);
    march.TarAlncId(one.targetAlliance);
    Change(record);
    // Looked at before loads are finished: the old line has to stay until the new one can replace
    // it, with neither a gap nor two at once.
    EXPECT_EQ(DrawnLines(false).size(), 1) << "also while the new colour loads";
    EXPECT_EQ(LineColor(), one.color) << one.owner << " " << one.alliance << " " << one.target;
  }
}

// The foe's record is sent once only. Its colour has to follow the player's own march as that
// comes and goes, white, red and white again.
TEST_F(MarchTest, IsAnEnemyOnlyWhileThePlayersMarchThatItGoesAgainstIsOut) {
  auto own = March(HM_MINE, kMarch + 1, kPlayer), foe = March(HM_BATTLE);
  own->HMarch()->MarchState(HS_WORKING);
  foe->HMarch()->TargetObjId(kMarch + 1);
  Show(foe);
  EXPECT_EQ(LineColor(), "white");
  auto created = SCHMarchCreateOrUpdate::New();
  created->March(own);
  Recv(created);
  Frames();
  EXPECT_EQ(LineColor(), "red");
  auto removed = SCHMarchRemove::New();
  removed->ObjId(kMarch + 1);
  Recv(removed);
  Frames();
  EXPECT_EQ(LineColor(), "white");
}

// With a delay of 0.3 the second mecha drops at 0.3 s and casts at 2.3 s, and the fight ends at
// 5.3 s. The waits add up to 1.7, 2.15, 2.75, 3.45, 5.05 and 5.95 s, so each step falls between
// two looks.
TEST_F(MarchTest, AStagedFightPlaysByItsClockAndHoldsTheWayHomeBack) {
  FightConst::SecondTitanDownDelay = 0.3f;
  auto record = March(HM_BATTLE);
  record->HMarch()->MechaList({HMarchMecha::New(), HMarchMecha::New()});
  record->HMarch()->GiantsList({DWorldBossGiant::New()});
  record->HMarch()->GiantsList()[0]->GiantId("cannon");
  Attack(record);
  EXPECT_THAT(fights, testing::ElementsAre(std::pair(kMarch, kMonster)));
  EXPECT_EQ(Posted(), "MarchMechaDrop");
  // Both the way home and the monster's death arrive at the very start, and must be held back
  // until the fight ends.
  Turn(record, HS_BACKING);
  Change(Monster(), eSMOCT_Del, eSMORT_PVEDie);

  const std::pair<float, const char*> timeline[] = {{1.7f, "MarchMechaDrop"},
                                                    {0.45f, "MarchMechaPlaneVisible MarchSkill"},
                                                    {0.6f, "MarchMechaPlaneVisible MarchSkill"},
                                                    {0.7f, "MarchCannonVisible MarchSkill"},
                                                    {1.6f, ""}};
  for (auto [seconds, commands] : timeline) {
    Wait(seconds);
    EXPECT_EQ(Posted(), commands);
  }
  Wait(0.9f);
  EXPECT_THAT(Posted(), testing::HasSubstr("MarchCannonVisible MarchMechaPlaneVisible Move"));
  EXPECT_THAT(fights, testing::IsEmpty());
}

TEST_F(MarchTest, EveryStagedFightEndsAndItsDeadMonsterFallsThen) {
  for (auto [mechas, soldiers] : {std::pair{0, true}, {3, true}, {0, false}}) {
    auto record = March(HM_BATTLE);
    record->HMarch()->MechaList(std::vector(size_t(mechas), HMarchMecha::New()));
    if (!soldiers) record->HMarch()->SoliderList(nullptr);
    auto* march = Attack(record);
    // 60 is far more than the time waited here, so only the end of the fight can bring the death.
    registry.GetMapObj<MapMonster>(kMonster)->SetFakeBattleDeadInfo(60, eSMORT_PVEDie);
    Wait(2.8f);
    EXPECT_THAT(Posted(kMonster), testing::AllOf(testing::HasSubstr("Alert"), testing::Not(testing::HasSubstr("Death"))));
    Wait(0.5f);
    EXPECT_EQ(Posted(kMonster), "Death");
    EXPECT_FALSE(march->InFakeBattle);
    registry.RemoveAllMapObj();
  }
}

// The monster dies when the last who fights it is gone, whichever of the two is told first. Out of
// sight it is removed without dying, and while another fight against it is on, it stays.
TEST_F(MarchTest, AKilledMonsterWaitsForNobodyWhoHasLeftTheFight) {
  enum { KilledThenLeft, LeftThenKilled, KilledOutOfSight, KilledByAnother };
  for (auto end : {KilledThenLeft, LeftThenKilled, KilledOutOfSight, KilledByAnother}) {
    SCOPED_TRACE(end);
    Attack(March(HM_BATTLE));
    Wait(1);
    if (end == KilledByAnother) HBattleMod::Inst().AddFakeBattleInfo(kMarch + 1, kMonster);
    auto kill = [&] { Change(Monster(), eSMOCT_Del, eSMORT_PVEDie); };
    if (end == KilledThenLeft) kill();
    if (end == KilledOutOfSight) Zoom(200);
    // Drops what the kill or the zoom has posted, so that only the consequence of the march's
    // leaving is left to read.
    Posted();
    registry.RemoveMapObj(kMarch);
    if (end != KilledThenLeft) kill();
    Frames(2);
    if (end == KilledOutOfSight) EXPECT_FALSE(registry.GetMapObj(kMonster)) << "who comes now would see it alive";
    else EXPECT_EQ(Posted(kMonster), end == KilledByAnother ? "" : "Death");
    // The fights are kept by a single shared object, so this one has to be taken out before the
    // next round.
    HBattleMod::Inst().RemoveFakeBattleInfo(kMarch + 1, kMonster);
    registry.RemoveAllMapObj();
    Zoom(30);
  }
}

// Seen from too far, the cast is owed and made up for on coming near. Once made up for, another
// trip out and back posts nothing.
TEST_F(MarchTest, ASkillThatWasCastFromAfarIsCastAgainInSight) {
  Zoom(50);
  Attack(March(HM_BATTLE));
  Posted();
  Zoom(30);
  EXPECT_EQ(Posted(), "MarchSkill");
  Zoom(50);
  Zoom(30);
  EXPECT_EQ(Posted(), "") << "it has been seen";
}

TEST_F(MarchTest, ASkillThatWasCastBeforeItsTargetShowsIsCastAgain) {
  auto record = March(HM_BATTLE);
  record->HMarch()->TargetObjId(kMonster);
  Show({Monster(), record});
  auto& monster = *registry.GetMapObj<MapMonster>(kMonster)->Content()->ResProxy;
  // The target's model is hidden before the fight begins, so the skill is first cast at something
  // that doesn't show. Showing the model must cast it again.
  monster.HideMonsterModel();
  Turn(record, HS_BATTLE_WORKING);
  Posted();
  HBattleMod::Inst().AddFakeBattleInfo(kMarch, kMonster);
  monster.ShowMonsterModel();
  EXPECT_EQ(Posted(), "MarchSkill");
  HBattleMod::Inst().RemoveFakeBattleInfo(kMarch, kMonster);
}

// No march is on the map here, only the registered fight; that alone has to put the monster on
// alert as soon as its model is made again.
TEST_F(MarchTest, AMonsterThatComesBackIntoViewFacesWhoFightsIt) {
  auto& monster = *ShowAs<MapMonster>(Monster())->Content()->ResProxy;
  HBattleMod::Inst().AddFakeBattleInfo(kMarch, kMonster);
  monster.HideMonsterModel();
  Posted();
  monster.ShowMonsterModel();
  EXPECT_EQ(Posted(kMonster), "Create Alert");
  HBattleMod::Inst().RemoveFakeBattleInfo(kMarch, kMonster);
}

TEST_F(MarchTest, NobodyCastsOnHisWayHomeFromAFightThatABattleGroundHasEnded) {
  auto record = March(HM_BATTLE);
  record->HMarch()->MechaList({HMarchMecha::New()});
  auto* march = Attack(record);
  Turn(record, HS_BACKING);
  // Does by hand what the end of a battle ground does, while the staged fight's steps are still
  // due. The cast that was to come at 2 s must not follow within the wait.
  march->InFakeBattle = false;
  march->Content()->ResProxy->fightLogic.PlayMarchSkillEnd();
  Posted();
  Wait(6);
  EXPECT_EQ(Posted(), "");
}

// A new target and a moving state end the fight at once. It leaves the set, the mecha is put away,
// the army moves, and none of the remaining steps runs later.
TEST_F(MarchTest, WhoIsSentElsewhereInTheMiddleOfHisFightLeavesIt) {
  auto record = March(HM_BATTLE);
  record->HMarch()->MechaList({HMarchMecha::New()});
  Attack(record);
  record->HMarch()->TargetObjId(kCastle);
  Posted();
  Turn(record, HS_MOVING);
  EXPECT_THAT(fights, testing::IsEmpty());
  EXPECT_THAT(Posted(), testing::HasSubstr("MarchMechaPlaneVisible Move"));
  Wait(6);
  EXPECT_EQ(Posted(), "");
}

// The fight begins with the change to the fighting state; another change within that state, here
// the retreat, must post nothing.
TEST_F(MarchTest, NewsOfAMarchThatFightsDoNotBeginItsFightAgain) {
  auto record = March(HM_BATTLE);
  Attack(record);
  EXPECT_NE(Posted(), "");
  record->HMarch()->RetreatState(1);
  Change(record);
  EXPECT_EQ(Posted(), "");
}

// Changing sides recolours the soldiers that stand there already: allies get the ally colour and
// strangers the default Color, as in a newly created army.
TEST_F(MarchTest, ItsSoldiersWearTheColoursOfItsPresentAlliance) {
  FightConst::MapAllyColor = {0, 1, 0, 1};
  player.AllianceId = 7;
  auto record = March(HM_BATTLE);
  Show(record);
  for (auto [alliance, color] : {std::pair{7, FightConst::MapAllyColor}, {8, host::Color{}}}) {
    Posted();
    record->HMarch()->AllianceId(alliance);
    Change(record);
    EXPECT_EQ(Last<CmdArmyColor>().color, color);
    EXPECT_THAT(Posted(), testing::HasSubstr("Color CampColor"));
  }
}

// The state stays the same throughout, so only the unfolding can hide the march, and folding must
// show it again.
TEST_F(MarchTest, HidesWhenItsBattleUnfoldsWhileItWaits) {
  auto record = March(HM_BATTLE);
  MapObjBase* march = Show(record);
  Turn(record, HS_WAITING);
  for (bool unfolds : {true, false}) {
    record->HMarch()->UnfoldBattle(unfolds);
    Change(record);
    EXPECT_EQ(march->ForceInVisible(), unfolds);
  }
}

// A battle march that works is seen and a garrison's is not. Only the purpose changes, so
// visibility has to be worked out again without a change of state.
TEST_F(MarchTest, HidesByANewPurposeInTheSameState) {
  auto record = March(HM_BATTLE);
  MapObjBase* march = Show(record);
  Turn(record, HS_WORKING);
  for (HMarchType purpose : {HM_GARRISON, HM_BATTLE}) {
    record->HMarch()->MarchType(purpose);
    Change(record);
    EXPECT_EQ(march->ForceInVisible(), purpose == HM_GARRISON);
  }
}

TEST_F(MarchTest, MayBeRemovedByWhoeverTakesItsPlateAwayAsItTurnsToFight) {
  auto record = March(HM_MINE);
  // Selected, so that it has a plate to give back when its purpose changes.
  Show(record)->EventHandler().Notify_Select(true, true);
  // Removes the march from within its own change, then does what the former function did. The code
  // that handles the change has to bear that its march is gone.
  MapMainFix::FreeHeadUI = [this, free = MapMainFix::FreeHeadUI](const MapMainFix::HeadUI& held) {
    registry.RemoveMapObj(kMarch);
    free(held);
  };
  record->HMarch()->MarchType(HM_BATTLE);
  Change(record);
  EXPECT_FALSE(registry.GetMapObj(kMarch));
}

// The new march has the same id as the one removed in its fight. Steps left over from the old
// fight would show up here as commands.
TEST_F(MarchTest, AFightEndsWithItsMarchAndLeavesNothingForTheNext) {
  auto record = March(HM_BATTLE);
  record->HMarch()->MechaList({HMarchMecha::New(), HMarchMecha::New()});
  Attack(record);
  registry.RemoveMapObj(kMarch);
  EXPECT_THAT(fights, testing::IsEmpty());
  Show(March(HM_BATTLE));
  Posted();
  Wait(6);
  EXPECT_EQ(Posted(), "");
}

// A member that has set off for home stays hidden while the rally's fight plays. It comes out when
// the fight has run its course, or at once when the rally is removed, whether or not its end was
// announced before.
TEST_F(MarchTest, ARallysMembersComeOutWhenItsFightIsOver) {
  auto rally = March(HM_RALLY), joined = March(HM_JOIN_RALLY, kMarch + 1, kPlayer);
  rally->HMarch()->RallyInfo(DHMarchRallyInfo::New());
  rally->HMarch()->RallyInfo()->MemsList({kMarch + 1});
  joined->HMarch()->TargetObjId(kMarch);
  joined->HMarch()->MarchState(HS_RALLY_GOING);
  enum { Told, ToldAndRemoved, Removed };
  for (auto end : {Told, ToldAndRemoved, Removed}) {
    rally->HMarch()->MarchState(HS_MOVING);
    Show({rally, joined});
    Turn(rally, HS_BATTLE_WORKING);
    Turn(joined, HS_BACKING);
    auto* member = registry.GetMapObj(kMarch + 1);
    if (end != Removed) registry.GetMapObj<MapCommonMarch>(kMarch)->SetFakeBattleDeadInfo(4.5f, eSMORT_RallyBatEnd);
    Wait(1);
    EXPECT_TRUE(member->ForceInVisible());
    if (end != Told) registry.RemoveMapObj(kMarch);
    else Wait(2.3f);
    EXPECT_FALSE(member->ForceInVisible());
    // Ending the rally must not cost the member the forced visibility that the player's own
    // marches have.
    EXPECT_TRUE(NodeHelper::IsForceVisible(member->node)) << "the player's own, as before";
    EXPECT_EQ(registry.GetMapObj(kMarch), nullptr);
    registry.RemoveAllMapObj();
  }
}

// The rally is fighting already when this member is still on his way, so being its member isn't
// enough to hide him; only his waiting there is.
TEST_F(MarchTest, WhoComesLateToARallysFightIsSeenUntilHeIsThere) {
  auto rally = March(HM_RALLY), late = March(HM_JOIN_RALLY, kMarch + 1);
  late->HMarch()->TargetObjId(kMarch);
  late->HMarch()->MarchState(HS_RALLY_GOING);
  Show(rally);
  Turn(rally, HS_BATTLE_WORKING);
  Show({rally, late});
  EXPECT_FALSE(registry.GetMapObj(kMarch + 1)->ForceInVisible());
  Turn(late, HS_WAITING);
  EXPECT_TRUE(registry.GetMapObj(kMarch + 1)->ForceInVisible());
}

TEST_F(MarchTest, AMinersWayHomeIsSeenThoughItSetOffOutOfView) {
  auto record = March(HM_MINE);
  MapObjBase* march = Show(record);
  Turn(record, HS_WORKING);
  // Several empty views in a row, until the node has been dropped. The change to the way back then
  // reaches a march without a node, and showing it again must make a visible one.
  for (int i = 0; i < 6; ++i) {
    View({});
    Settle();
  }
  ASSERT_EQ(march->node, 0);
  Turn(record, HS_BACKING);
  Show(record);
  EXPECT_TRUE(march->node && NodeHelper::IsVisible(march->node));
}

TEST_F(MarchTest, AnEscortSmokesByItsPlundersAndIsUnloaded) {
  using Proxy = MapCommonMarchContentResProxy;
  auto record = March(HM_ESCORT);
  auto* march = ShowAs<MapCommonMarch>(record);
  // One letter for each part, in the order of the names: "x-x-" is the box with the first full
  // smoke, "x--x" the box with the second.
  auto shown = [&] {
    std::string parts;
    for (const char* name : {"Box", "eff_sence_shipsmoke01_low", "eff_sence_shipsmoke01", "eff_sence_shipsmoke02"})
      parts += Shown(march, name) ? 'x' : '-';
    return parts;
  };
  for (auto [plunders, others, parts] :
       {std::tuple{1, 0, "x-x-"}, {2, 0, "x--x"}, {0, 0, "x---"}, {1, 6, "xxx-"}, {0, 0, "x---"}}) {
    // Stands for effects that other escorts show. Six more bring out the low smoke; they are taken
    // off again, so that the count checked below is this march's own, 1 or 0.
    Proxy::HightEffectShowCount += others;
    record->HMarch()->Escort()->PlunderedCnt(plunders);
    Change(record);
    Proxy::HightEffectShowCount -= others;
    // This value is shared by all escorts. Overwriting it shows that the march puts away the smoke
    // it chose itself, and not what the shared value names by then.
    Proxy::EscortPlunderedCnt1_Use = "what another escort chose";
    EXPECT_EQ(shown(), parts) << plunders;
    EXPECT_EQ(Proxy::HightEffectShowCount, plunders > 0);
  }
  // Box, smoke and name plate show at 30 only, not at 50 or 200.
  for (float distance : {50.0f, 30.0f, 200.0f}) {
    Zoom(distance);
    EXPECT_EQ(shown(), distance == 30 ? "x---" : "----") << distance;
    EXPECT_EQ(HasWidget(march, EHeadUIType::MarchEscortName), distance == 30);
  }
  Zoom(30);
  march->PlayScortArriveAnimation();
  FinishLoads();
  Wait(5.2f);
  ASSERT_TRUE(Shown(march, "Box"));
  EXPECT_EQ(Shown(march, "Box")->transform()->Parent()->Name(), "P_guazai");
}

// The line doesn't know its target's alliance and is white; the march knows it is the player's and
// is red. The colour thus tells which of the two is being drawn.
TEST_F(MarchTest, ALineShowsUntilItsMarchDoes) {
  auto march = March(HM_BATTLE);
  march->HMarch()->MarchLineObjId(kLine);
  march->HMarch()->TarAlncId(7);
  player.AllianceId = 7;
  Show(Line());
  Wait(2);  // lines are culled seldom
  EXPECT_EQ(LineColor(), "white");
  // Not settled on purpose: while the march's own line loads, each single frame must show exactly
  // one line.
  View({Line(), march});
  for (int frame = 0; frame < 12; ++frame) {
    Frames(1);
    EXPECT_EQ(DrawnLines(false).size(), 1) << "at frame " << frame;
  }
  EXPECT_EQ(LineColor(), "red") << "the march's own, and no second";
  registry.RemoveMapObj(kLine);
  Show({Line(), march});
  Wait(2);
  EXPECT_EQ(LineColor(), "red") << "even where its line comes later";
  // With the march gone, the line itself is drawn again, red by the alliances it took over when it
  // hid.
  registry.RemoveMapObj(kMarch);
  Wait(2);
  EXPECT_EQ(LineColor(), "red") << "its march has told it whom it goes against";
  Zoom(405);
  EXPECT_EQ(LineColor(), "");
}

TEST_F(MarchTest, ALineFollowsTheNewWayOfItsMarch) {
  auto record = Line();
  Show(record);
  Wait(2);
  for (float end : {20.0f, 5.0f}) {
    record->MarchLine()->PathPointList({East(0), East(end)});
    Change(record);
    // Read without a wait, so the line has to be drawn anew with the change itself.
    EXPECT_EQ(LineEnd(), kStart.x + end);
  }
  const int32_t home = record->MarchLine()->ViewIdList()[0];
  // The line's node is placed by its view cells. A cell elsewhere takes it out of the view, and
  // its first cell brings it back.
  for (int32_t cell : {1, home}) {
    record->MarchLine()->ViewIdList({cell});
    Change(record);
    Wait(2);
    EXPECT_EQ(LineColor().empty(), cell != home) << "it shows where it leads now";
  }
}

// Neither a new path nor a new owner may draw the line while the camera is far away. Both changes
// are kept, and on coming near it shows in the enemy's red.
TEST_F(MarchTest, ALineThatChangesIsNotSeenFromAfar) {
  auto record = Line();
  Show(record);
  Wait(2);
  Zoom(200);
  ASSERT_EQ(LineColor(), "");
  record->MarchLine()->PathPointList({East(0), East(5)});
  Change(record);
  EXPECT_EQ(LineColor(), "");
  player.AddEnemyPlayer(100'066);
  record->MarchLine()->PlayerId(100'066);
  Change(record);
  EXPECT_EQ(LineColor(), "");
  Zoom(30);
  EXPECT_EQ(LineColor(), "red");
}

TEST_F(MarchTest, BeyondTheLimitOnlyLinesThatConcernThePlayerAreKept) {
  player.AllianceId = 7;
  // With a limit of 0 only the rule about whom a line concerns decides, in each row.
  const auto limits = std::exchange(MapUtils::ShowMarhLineCount, {0, 0, 0});
  struct {
    int64_t owner, target, alliance;
    HMarchType type;
    // Against a stranger: refused. Against the player, or his alliance 7: kept. An invader of that
    // alliance: refused. The last would pass the limit, as its target is the player, but is
    // refused as his own, which logs the error looked for below.
    bool kept;
  } cases[] = {{kStranger, kCastle, 0, HM_BATTLE, false},
               {kStranger, kPlayer, 0, HM_BATTLE, true},
               {kStranger, kCastle, 7, HM_BATTLE, true},
               {kStranger, kCastle, 7, HM_ALNCINVADER, false},
               {kPlayer, kPlayer, 0, HM_BATTLE, false}};
  for (int64_t id = kLine; auto one : cases) {
    auto record = Line(++id);
    auto& line = *record->MarchLine();
    line.PlayerId(one.owner);
    line.TargetObjId(one.target);
    line.TarAlncId(one.alliance);
    line.MarchType(one.type);
    EXPECT_EQ(Show(record) != nullptr, one.kept) << id;
  }
  EXPECT_TRUE(Logged("Owner MarchLine"));
  // The limits are static, so they are put back for whatever runs next.
  MapUtils::ShowMarhLineCount = limits;
}

}  // namespace
}  // namespace SlgGame
