/*
 * Sends move commands to one army in a test world and checks the components, places and clips they
 * leave behind. A fixture makes army 1 with one soldier, and its march helper gives the shared
 * route that most tests begin with. A test usually runs a command, sometimes lets the world
 * update, then reads the army and its units. Several steps build on what the step before left on
 * the same army, so their order matters.
 */
#include "army/data/CityConfig.h"
#include "army/testing/CommandTest.h"
#include "battle/combat/Reactions.h"
#include "ecs/animation/Requests.h"
#include "ecs/motion/Moves.h"
#include "ecs/motion/PathPoint.h"
#include "ecs/rendering/CMeshRenderer.h"
#include "facade/Game.h"
#include "game/TimeMod.h"

namespace ECS::Zarn {
namespace {

struct MoveTest : CommandTest {
  // The siege configs and the callback are global and would outlive the world of one test, so both
  // are reset here for the next.
  ~MoveTest() override {
    CityConfigCache::Clear();
    SlgGame::Facade::Game::PathMoveComplete = nullptr;
  }
  // The three points lie at x 10, 20 and 30 and are due 10, 20 and 30 seconds from now, one unit a
  // second. The version is also their z, so a test can tell from the goal which route was taken.
  // The extra filler runs last and can override all of this.
  static void March(int32_t version, Fill<CmdArmyMove> more = {}) {
    Do<CmdArmyMove>(1, [&](auto& cmd) {
      int64_t now = SlgGame::TimeMod::Inst().GetServerTimeMS();
      for (int i = 1; i <= 3; ++i) cmd.routePosList.push_back({.pos = {i * 10, 0, version}, .reachTime = now + i * 10'000});
      cmd.version = version;
      cmd.DontFixPos = true;
      if (more) more(cmd);
    });
  }
  std::string Clip(Entity unit) { return Has<CPlayAnimation>(unit) ? entities.Read<CPlayAnimation>(unit).ClipName.ToString() : ""; }
  Vec3 Goal() { return Column(army, &PathPoint::Pos).back(); }

  Entity army = Army(1), soldier = Unit(army);
};

TEST_F(MoveTest, AMarchStartsOnceForEachVersion) {
  Entity mecha = Unit(army, Mecha_Second), cannon = Unit(army, Cannon), sub = Unit(army, Near2, CSubUnit{});
  // With three points, index 2 is the last one and has no stretch after it, and -1 is before the
  // first. Both are refused, and the next march can still use version 1.
  for (int32_t nowhere : {-1, 2}) March(1, [=](auto& cmd) { cmd.routeIndex = nowhere; });
  EXPECT_FALSE(Has<CArmyMove>(army));

  March(1, [](auto& cmd) {
    cmd.isMoveFighting = cmd.CheckHaveMecha = true;
    cmd.MechaRunAni = "fly";
  });
  EXPECT_THAT(Goal(), At(30, 0, 1));
  EXPECT_EQ(std::tuple(Clip(soldier), Clip(mecha), Clip(sub)), std::tuple("run", "fly", ""));
  // Different offsets keep the units from stepping in time with each other.
  EXPECT_NE(entities.Read<CPlayAnimation>(soldier).TimeOffset, entities.Read<CPlayAnimation>(cannon).TimeOffset);
  EXPECT_THAT(AllWith<CFollowArmy>(), UnorderedElementsAre(soldier, mecha, cannon));
  EXPECT_TRUE(IsVisible(soldier) && !IsVisible(cannon));

  // The same version again: the shortened route would end at x 20, but the goal stays at 30, while
  // the pause and the new clip are taken over.
  March(1, [](auto& cmd) {
    cmd.routePosList.pop_back();
    cmd.isPause = true;
    cmd.runAni = "sneak";
  });
  EXPECT_THAT(Goal(), At(30, 0, 1));
  EXPECT_TRUE(entities.Read<CArmyMove>(army).Pause && Clip(soldier) == "sneak");

  March(2);
  EXPECT_THAT(Goal(), At(30, 0, 2));
  // Just one effect is left after two routes, and the army holds it: a new march must not leave
  // the old one behind.
  EXPECT_THAT(AllWith<CEffect>(), ElementsAre(ArmyOf(army).MoveEffect));
}

TEST_F(MoveTest, ARouteThatIsOverBeforeItsCommandRunsIsWalkedAtOnce) {
  March(1, [](auto& cmd) {
    // The points were due 50, 40 and 30 seconds ago, so the army has to end at the last one, x 30,
    // and stand.
    for (auto& point : cmd.routePosList) point.reachTime -= 60'000;
    cmd.PlayMoveEffect = false;
  });
  Run(2);
  EXPECT_TRUE(Position(army).x == 30 && ArmyOf(army).State == EArmyState::Normal);
}

TEST_F(MoveTest, AMarchThatCouldNotBeginForLongGoesOnFromWhereItShouldBe) {
  const struct {
    bool wasSeen;
    int speed, late;
    float east;
    // At 25 seconds late the points were due 15 and 5 seconds ago and 5 seconds from now, halfway
    // between x 20 and 30, hence 25. At 60 seconds late the whole route is over, hence 30. A
    // paused march stays at 0, and so does a unit already drawn at speed 3, though not at speed 1.
    bool waits = false;
  } cases[] = {{false, 4, 25, 25}, {false, 5, 60, 30}, {false, 6, 25, 0, true}, {true, 3, 25, 0}, {true, 1, 25, 25}};
  for (const auto& one : cases) {
    // The renderer stays on the soldier for the later rows, so the unseen rows have to come first.
    if (one.wasSeen) entities.AddSharedComponentData(soldier, CMeshRenderer{});
    Do<CmdArmySetPos>(1);
    // The speed doubles as the version. It differs in each row, so no row is taken for a march
    // already under way.
    March(one.speed, [&](auto& cmd) {
      cmd.moveSpeed = float(one.speed);
      cmd.isPause = one.waits;
      for (auto& point : cmd.routePosList) point.reachTime -= one.late * 1000;
    });
    EXPECT_NEAR(Position(army).x, one.east, 0.1f);
    EXPECT_NEAR(Position(soldier).x, one.east + 1, 0.1f);
  }
}

TEST_F(MoveTest, AMarchOutOfACityGetsItsUnitsBackAndKeepsThemHidden) {
  entities.Write<CArmy>(army).CityId = 5;
  March(1, [](auto& cmd) { cmd.armyMoveState = EArmyInOutBuildingState::OutBuilding; });
  EXPECT_TRUE(Built(army) && ArmyOf(army).CityId == 0);
  EXPECT_TRUE(!IsVisible(soldier) && entities.Read<CFollowArmy>(soldier).InSrcCity);

  // The same march with a soldier already in sight: he must not count as still behind the gate.
  SetVisible(soldier, true);
  March(2, [](auto& cmd) { cmd.armyMoveState = EArmyInOutBuildingState::OutBuilding; });
  EXPECT_FALSE(entities.Read<CFollowArmy>(soldier).InSrcCity) << "who is in sight would vanish";
}

TEST_F(MoveTest, UnitsStillBehindTheGateComeOutWhenTheirArmyStopsOrIsGlued) {
  for (bool isGlued : {false, true}) {
    SetVisible(soldier, false);
    // The flag serves as version 0, then 1, so the second round is a new march.
    March(isGlued, [](auto& cmd) { cmd.armyMoveState = EArmyInOutBuildingState::OutBuilding; });
    // The army's own state no longer tells that it came out of a city, so stopping it has to bring
    // out the hidden units all the same.
    entities.Write<CArmy>(army).MoveState = EArmyInOutBuildingState::Normal;  // it has made a step
    EXPECT_FALSE(IsVisible(soldier));
    isGlued ? Do<CmdArmyGluing>(1) : Do<CmdArmyNormal>(1);
    EXPECT_TRUE(IsVisible(soldier)) << isGlued;
  }
  SetVisible(soldier, false);  // as it is made while its army has yet to set out
  Do<CmdArmyNormal>(1);
  EXPECT_TRUE(IsVisible(soldier));
}

TEST_F(MoveTest, UnitsOfAnArmyThatStopsWalkToTheirSlotsOrArePutThere) {
  March(1);
  Do<CmdArmyNormal>(1, [&](auto& cmd) {
    cmd.position = {10, 0, 0};
    cmd.rotation = kEast;
  });
  EXPECT_FALSE(Has<CArmyMove>(army) || ArmyOf(army).MoveEffect || Has<CFollowArmy>(soldier));
  EXPECT_THAT(ArmyHelper::GetArmyCenter(army), At(10, 0, 0));
  EXPECT_TRUE(Has<CMoveToFormationPoint>(soldier));

  Do<CmdArmyNormal>(1, [&](auto& cmd) { cmd.ForceStay = true; });
  // The place is the centre of the army, and the soldier's slot lies at (1, 0, 1) from it.
  EXPECT_THAT(Position(soldier), At(1, 0, 1));
  EXPECT_TRUE(!Has<CMoveToFormationPoint>(soldier) && Has<CRotateTo>(soldier) && Clip(soldier) == "idle");

  entities.Write<CArmy>(army).IgnoreRotation = true;
  for (bool sprints : {false, true}) {
    // The control point marks a unit out on a sprint. It still has to walk home, even though the
    // command forces the units to stay.
    if (sprints) entities.AddComponent<BezierControlPoint>(soldier);
    Do<CmdArmyNormal>(1, [&](auto& cmd) { cmd.ForceStay = true; });
    EXPECT_EQ(Has<CMoveToFormationPoint>(soldier), sprints) << "such an army leaves only those where they are who are at home";
  }
  entities.Write<CArmy>(army).IgnoreRotation = false;

  Do<CmdArmySetPos>(1, [&](auto& cmd) {
    cmd.pos = {5, 0, 0};
    cmd.rot = kEast;
  });
  // Turned east, the slot (1, 0, 1) becomes (1, 0, -1), and with the centre at x 5 that gives (6,
  // 0, -1).
  EXPECT_THAT(Position(soldier), At(6, 0, -1));
  EXPECT_THAT(Facing(soldier), At(1, 0, 0));
}

TEST_F(MoveTest, ASoldierWhoIsPutInHisSlotNoLongerWalksThere) {
  CArmy& a = entities.Write<CArmy>(army);
  a.MoveSpeed = 1;
  a.Radius = 9;
  Do<CmdArmyNormal>(1, [](auto& cmd) { cmd.position = {3, 0, 0}; });
  Run(1, 0.5f);
  EXPECT_LT(Position(soldier).x, 4);
  Do<CmdArmySetPos>(1, [](auto& cmd) { cmd.pos = {50, 0, 0}; });
  // One more update, since a walk left on the soldier would pull him away from x 51 only now.
  Run();
  EXPECT_EQ(Position(soldier).x, 51);

  // Each errand moves the soldier by another component, and placing the army has to end them all.
  const std::function<void()> errands[] = {
      [&] { entities.AddComponentData(soldier, CMoveTo::Create(Position(soldier), Vec3(0), 2, ELerpFunction::Linear)); },
      [&] { entities.AddComponentData(soldier, CMotionAttack{.Duration = 2}); },
      [&] { entities.AddComponentData(soldier, CSubUnitMovePoint::Create({9, 0, 0}, 1.0f)); },
      [&] {
        entities.AddComponentData(soldier, CHittedBack::Create(1, {1, 0, 0}, 2));
        entities.AddComponent<CHittedMotion>(soldier);
      }};
  float place = 80;
  for (const auto& sendOff : errands) {
    sendOff();
    Run(2, 0.5f);
    Do<CmdArmySetPos>(1, [place](auto& cmd) { cmd.pos = {place, 0, 0}; });
    Run(9, 0.5f);
    EXPECT_EQ(Position(soldier).x, place + 1);
    // Each errand gets a new place, so a soldier left at the former one fails the check.
    place += 20;
    EXPECT_FALSE(Has<CHittedMotion>(soldier));
  }
}

TEST_F(MoveTest, OneUnitTurnsOnTheSpotAndSeveralAboutTheirCentre) {
  Do<CmdArmyRotate>(1, [&](auto& cmd) {
    cmd.Rotation = kEast;
    cmd.CareOriCenter = true;
  });
  EXPECT_THAT(Position(army), At(0, 0, 0));
  EXPECT_TRUE(Has<CRotateTo>(soldier) && !Has<CMoveToFormationPoint>(soldier));

  Unit(army);
  Do<CmdArmyRotate>(1, [&](auto& cmd) { cmd.CareOriCenter = true; });
  // Facing east with the origin at zero, the centre lies at (-1, 0, 0). Turning back about it
  // leaves it there, while a turn about the origin would take it to (0, 0, -1).
  EXPECT_THAT(ArmyHelper::GetArmyCenter(army), At(-1, 0, 0));
  EXPECT_TRUE(Has<CMoveToFormationPoint>(soldier));
}

TEST_F(MoveTest, AnAlertOrAMarchEndsThePatrol) {
  Army(2, {-4, 9, 0});
  Do<CmdArmyPlayPatrol>(1);
  entities.AddComponentData(soldier, CRotateTo::Create(kEast, 1));  // looks around
  // There is no army 3, so the alert has no one to face and the patrol goes on.
  Do<CmdArmyAlert>(1, [](auto& cmd) { cmd.targetArmyId = 3; });
  EXPECT_TRUE(Has<CTimingPlayPatrol>(soldier));
  Do<CmdArmyAlert>(1, [](auto& cmd) { cmd.targetArmyId = 2; });
  EXPECT_FALSE(Has<CTimingPlayPatrol>(soldier) || Has<CRotateTo>(soldier));
  EXPECT_EQ(Clip(soldier), "idle") << "he had been walking about";
  // The target stands 9 higher, but the soldier stays level and turns only about the vertical.
  EXPECT_THAT(Facing(soldier), At(-1, 0, 0));

  entities.Write<CArmy>(army).MoveSpeed = 1;
  entities.Write<CArmy>(army).Radius = 9;
  Do<CmdArmyNormal>(1);
  Run(2);
  Do<CmdArmyAlert>(1, [](auto& cmd) { cmd.targetArmyId = 2; });
  EXPECT_TRUE(Has<CMoveToFormationPoint>(soldier) && Clip(soldier) == "run") << "and not glide to his place";

  Do<CmdArmyPlayPatrol>(1);
  entities.AddComponentData(soldier, CMoveTo::Create(Vec3(0), Vec3(0), 2, ELerpFunction::Linear));
  entities.AddComponent<BezierControlPoint>(soldier);  // out on a sprint
  Do<CmdArmyAlert>(1, [](auto& cmd) { cmd.targetArmyId = 2; });
  EXPECT_TRUE(Has<CMoveTo>(soldier)) << "he comes home all the same";
  March(1);
  EXPECT_FALSE(Has<CMoveTo>(soldier) || Has<BezierControlPoint>(soldier)) << "he has to march";
  EXPECT_FALSE(Has<CTimingPlayPatrol>(soldier));
  Do<CmdArmyAlert>(1, [](auto& cmd) { cmd.targetArmyId = 2; });
  EXPECT_EQ(Clip(soldier), "run") << "he marches on";
}

TEST_F(MoveTest, AnArmyIsGluedToATargetThatIsThereOrWaitsForIt) {
  auto glue = [](auto& cmd) {
    cmd.targetId = 2;
    cmd.Offset = {7, 0, 7};
    cmd.position = {3, 0, 0};
  };
  Do<CmdArmyGluing>(1, glue);
  // The target doesn't exist yet, so the offset is the one given in the command. Once army 2 is
  // made, the waiting army takes it as its target.
  EXPECT_THAT(entities.Read<CGluing>(army).Offset, At(7, 0, 7));
  EXPECT_EQ(Clip(soldier), "moveattack");
  Entity target = Army(2, {1, 0, 0});
  EXPECT_EQ(ArmyOf(army).TargetArmy, target);

  March(1);
  Do<CmdArmyGluing>(1, glue);
  // Now the offset is measured. The centre goes to (3, 0, 0), which puts the origin at (3, 0, 1),
  // and the target is at (1, 0, 0).
  EXPECT_THAT(entities.Read<CGluing>(army).Offset, At(2, 0, 1));
  March(1);
  EXPECT_TRUE(Has<CArmyMove>(army) && !Has<CGluing>(army)) << "back on the same route";
}

TEST_F(MoveTest, ASiegePathEndsInAPuffOrBackwardsInACall) {
  // Static, because a lambda that becomes a plain function pointer can't capture; it is set to
  // zero in case the test runs again.
  static int calls;
  calls = 0;
  SlgGame::Facade::Game::PathMoveComplete = +[](int64_t id) { calls += id == 1; };
  CityConfigCache::CreateSiegeConfig(std::make_shared<CitySiegeData>(
      CitySiegeData{.ModelId = 3, .NPCRunSpeed = 100, .PathSiegeDataList = {{4, {{0, 0, 1}, {0, 0, 2}}}, {5, {}}}}));
  CBuild& city = entities.Write<CBuild>(Building(50));
  city.SiegeId = 3;
  city.SiegeBasePos = {10, 0, 0};
  // Path points are local to this base. Turned east and moved by 10, (0, 0, 1) becomes (11, 0, 0)
  // and (0, 0, 2) becomes (12, 0, 0).
  city.SiegeBaseRot = kEast;
  // Only the walk's own systems: there is no asset for the puff.
  world->GetOrCreateSystem("SAssetManage").Enabled(false);
  auto walk = [&](int32_t path, bool reverse) {
    Do<CmdArmyPathMove>(1, [&](auto& cmd) {
      cmd.BuildId = 50;
      cmd.PathId = path;
      cmd.IsReverse = reverse;
    });
    Run(5);
  };

  walk(9, false);
  // Path 9 is not in the config, and the callback comes even though the walk is forwards.
  EXPECT_EQ(calls, 1);
  walk(4, true);
  EXPECT_THAT(Position(army), At(11, 0, 0));
  EXPECT_TRUE(calls == 2 && IsVisible(army));
  walk(4, false);
  EXPECT_THAT(Position(army), At(12, 0, 0));
  EXPECT_TRUE(calls == 2 && !IsVisible(army) && ArmyOf(army).State == EArmyState::Normal);
  EXPECT_EQ(Asked(army), "city_character_disappear.asset");
  walk(5, true);
  // An empty path is too short to walk and is logged, yet the callback still comes and the army
  // stands.
  EXPECT_TRUE(calls == 3 && ArmyOf(army).State == EArmyState::Normal);
  EXPECT_EQ(log.Take(), "MoveEntity: path point count 1 is invalid\n");

  March(1);
  Do<CmdArmyPathMove>(1, [](auto& cmd) {
    cmd.BuildId = 50;
    cmd.PathId = 4;
  });
  EXPECT_TRUE(Has<CPathMove>(army) && !Has<CArmyMove>(army));
  March(1);
  // The callback must go with the walk, or it would report the end of a walk that was called off.
  EXPECT_TRUE(Has<CArmyMove>(army) && !Has<CPathMove>(army) && !Has<CMoveCompleteCallback>(army)) << "called off to march";
}

}  // namespace
}  // namespace ECS::Zarn
