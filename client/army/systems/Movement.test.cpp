/*
 * Drives armies and their units through simulated frames and compares where they stand, where they
 * face and what they show with places worked out by hand. A test raises armies through the
 * fixture, gives them a route of timed points or a movement component, lets frames run and reads
 * the outcome from the components. March writes the path at once, while posted commands take
 * effect as frames run, so the order of March, Run and the checks matters. The expected counts
 * rest on frames of an eighth of a second.
 */
#include "army/commands/CommandCenter.h"
#include "army/commands/FightCommands.h"
#include "army/commands/MoveCommands.h"
#include "army/data/CityConfig.h"
#include "army/systems/SArmyBounds.h"
#include "army/testing/UnitsTest.h"
#include "battle/skills/CTimingPlaySkill.h"
#include "ecs/motion/PathPoint.h"
#include "game/TimeMod.h"
#include "worldmap/scene/paths/BPVector3.h"
#include "worldmap/scene/paths/BezierPathCache.h"

using namespace ECS;
using namespace ECS::Zarn;
using enum EFormationPosition;
using testing::HasSubstr;

namespace {

struct Movement : UnitsTest {
  // The cache of curves outlasts the world of a single test, so it is emptied here to let the next
  // one start without them.
  ~Movement() override { BezierPathCache::Clear(); }

  // The time counts from now on the server's clock; a negative one is a point that the server has
  // already passed.
  static BPVector3 Point(float x, float z, float inSeconds) {
    return {.pos = Ground(x, z), .reachTime = SlgGame::TimeMod::Inst().GetServerTimeMS() + int64_t(inSeconds * 1000)};
  }
  // The state is set first because the path alone doesn't make the army a moving one. The offset
  // is the height at which it is carried on the middle legs.
  void March(Entity army, std::vector<BPVector3> route, float vehicleOffset = 0, bool dontFixPos = true) {
    entities.Write<CArmy>(army).State = EArmyState::Move;
    BattleHelper::SetupArmyPath(army, route, 0, false, vehicleOffset, dontFixPos);
  }
  // Part of a frame is cut off, so the wait is never longer than asked.
  static void Wait(float seconds) { Run(int(seconds / kFrame)); }
  // Counts one frame less than it runs: a walk that is gone after two frames gives 1. One that
  // doesn't end gives 100, which fails the comparison instead of hanging the test.
  template <class Walk>
  int FramesOf(Entity unit, const Walk& walk) {
    entities.AddComponentData(unit, walk);
    int frames = -1;
    for (; entities.HasComponent<Walk>(unit) && frames < 100; ++frames) Run();
    return frames;
  }
  Entity Alone(const std::function<void(CmdArmyCreate&)>& more = {}) {
    return Units(Raise(EArmy::March, {Kind(1, 1)}, more)).at(0);
  }
  Entity ArmyOf(Entity unit) const { return entities.Read<CArmyUnit>(unit).Army; }
};

}  // namespace

TEST_F(Movement, AnArmyKeepsTheServersTimes) {
  Entity army = Raise(EArmy::March, {Kind(1, 1)});
  // The first point is already past. The army is expected at (0, 1) after 1 s, halfway from (0, 0)
  // to the point due at 2 s, and not on the line from (-9, 0).
  March(army, {Point(-9, 0, -1), Point(0, 2, 2), Point(3, 2, 5), Point(3, 4, 6)}, 7);
  Wait(1);
  EXPECT_THAT(Position(army), On(0, 1));
  Wait(2);
  EXPECT_THAT(Position(army), At(1, 112, 2)) << "carried between its first and its last leg";
  EXPECT_THAT(Facing(army), At(1, 0, 0));

  // A pause leaves x at 1. Half speed counts as full, so 0.5 s adds 0.5, and double speed adds 1,
  // which gives 1.5 and 2.5.
  for (auto [pause, speed, x] : {std::tuple(true, 1.0f, 1.0f), {false, 0.5f, 1.5f}, {false, 2, 2.5f}}) {
    entities.Write<CArmyMove>(army).Pause = pause;
    entities.Write<CPlaySpeed>(army).Value = speed;
    Wait(0.5f);
    EXPECT_FLOAT_EQ(Position(army).x, x);
  }
  // The speed is still 2, so 1.25 s adds 2.5 to the 4.5 s gone by and passes the end at 6 s.
  Wait(1.25f);
  EXPECT_THAT(Position(army), On(3, 4));
  EXPECT_EQ(std::pair(entities.Read<CArmy>(army).State, entities.Read<CArmy>(army).IgnoreHeightFlags),
            std::pair(EArmyState::Normal, 0));
  // The components go a step later than the state, through the queued OnComplete, so this also
  // proves that the call has come.
  EXPECT_EQ(CountOf<CArmyMove>() + CountOf<PathPoint>(), 0);
}

TEST_F(Movement, AnArmyThatSetsOutAsThePhoneWakesIsWhereTheServerHasIt) {
  Entity army = Raise(EArmy::March, {Kind(1, 1)});
  auto* cmd = CommandCenter::GetCommand<CmdArmyMove>(lastId);
  cmd->routePosList = {Point(0, 0, 0), Point(0, 120, 120)};
  cmd->DontFixPos = true;
  CommandCenter::Inst().Post(cmd);
  // One frame of 20 s. The path is set up within it, already at the server's place; if the first
  // step added the whole 20 s again, z would be near 40.
  Run(1, 20);
  EXPECT_NEAR(Position(army).z, 20, 0.5f);
}

TEST_F(Movement, SoldiersFollowAnArmyThatTurnsToItsEnemyAsTheyArrive) {
  Entity army = Raise(EArmy::March, {Kind(1, 2)}), foe = Raise(EArmy::March, {Kind(1, 1)});
  EntityHelper::SetEntityPosition(foe, Ground(0, -5));
  auto* cmd = CommandCenter::GetCommand<CmdArmyFight>(entities.Read<CArmy>(army).Id);
  // The two armies are raised in the order of their declaration, so the last id is that of the
  // foe.
  cmd->targetId = lastId;
  CommandCenter::Inst().Post(cmd);
  Wait(3);
  EXPECT_THAT(Facing(army), At(0, 0, -1));
  EXPECT_THAT(Position(Units(army)[0]), On(-0.5f, 0));
}

TEST_F(Movement, APathGivenJustAsTheLastEndsIsKept) {
  Entity army = Raise(EArmy::March, {Kind(1, 1)});
  March(army, {Point(0, 0, 0), Point(0, 1, 0.1f)});
  // This frame outlasts the path of 0.1 s and queues its clean-up, which runs only after the next
  // path is in. It must then find a path that isn't at its end, and leave it.
  Run();
  March(army, {Point(0, 1, 0), Point(0, 3, 2)});
  Wait(1);
  EXPECT_THAT(Position(army), On(0, 2));
}

// Routes that are wholly past, have a single point or start at their last point hold no leg to
// walk. The first path must survive all three, so that after 1 s of 4 the army is at z 1.
TEST_F(Movement, ARouteWithoutAWayLeavesThePathAsItIs) {
  Entity army = Raise(EArmy::March, {Kind(1, 1)});
  March(army, {Point(0, 0, 0), Point(0, 4, 4)});
  March(army, {Point(5, 5, -2), Point(9, 9, -1)});
  March(army, {Point(5, 5, 1)});
  EXPECT_THAT(log.Take(), HasSubstr("RoutePosListCount is 1"));
  BattleHelper::SetupArmyPath(army, std::vector{Point(5, 5, 1), Point(9, 9, 2)}, 1, false, 0, true);
  EXPECT_THAT(log.Take(), HasSubstr("RoutePosList invalid. routeIndex: 1, pointCount: 2"));
  Wait(1);
  EXPECT_THAT(Position(army), On(0, 1));
}

TEST_F(Movement, ACurveIsTakenUpWhereTheServerHasIt) {
  Entity army = Raise(EArmy::March, {Kind(1, 1)});
  auto road = std::make_shared<Utils::BezierPath>();
  road->InitPath(std::array{Ground(10, 0), Ground(14, 3), Ground(18, 0)});
  // Both points are due in 3 s and the curve takes 4, so it began 1 s ago. After another second it
  // is half done, at its middle control point.
  BPVector3 end = Point(18, 0, 3), curve = end;
  curve.bezier = road;
  curve.duration = 4;
  March(army, {curve, end});
  Wait(1);
  EXPECT_THAT(Position(army), On(14, 3));
  EXPECT_GT(Facing(army).x, 0.9f);
}

TEST_F(Movement, AnArmyOfSeveralCatchesUpAndEndsWithItsCentre) {
  for (auto [count, points] : {std::pair(1, 2), {2, 3}}) {
    Entity army = Raise(EArmy::March, {Kind(1, count)}, [](auto& cmd) { cmd.MoveSpeed = 1; });
    entities.Write<CArmy>(army).MoveBounding.Center = {0, 0, -2};
    March(army, {Point(0, 0, -1), Point(0, 20, 19)}, 0, false);
    auto path = entities.FindBuffer<PathPoint>(army);
    // Stops the test here if the count differs, since the lines below index the path up to this
    // length.
    ASSERT_EQ(path.Length(), points);
    // The centre lies 2 behind the army, so an army of two must go on to 22 for its centre to
    // stand at 20. A single unit takes no account of it.
    EXPECT_THAT(path[points - 1].Pos, On(0, count == 1 ? 20 : 22));
    // Due at 1, as far again to meet the route, and one more since it hardly turns.
    if (count > 1) EXPECT_EQ(std::pair(path[1].Pos.z, path[1].Time), std::pair(3.0f, 2.0f));
  }
}

TEST_F(Movement, FollowersCloseInFastestFromBehind) {
  // What is left is the share of the offset after one frame: from behind 0.6 is closed, from ahead
  // 0.1, and from the side 0.35, midway between. Half speed doesn't slow this. Double speed from
  // behind would close 1.2, which stops at the slot. The main hero is at its slot at once.
  struct Case {
    EFormationPosition position;
    Vec3 from;
    float playSpeed, left;
  } cases[] = {{Near1, {0, 0, -1}, 1, 0.4f},    {Near1, {0, 0, 1}, 1, 0.9f}, {Near1, {1, 0, 0}, 1, 0.65f},
               {Near1, {1, 0, 0}, 0.5f, 0.65f}, {Near1, {0, 0, -1}, 2, 0},   {MainHero, {1, 0, 0}, 1, 0}};
  for (const Case& one : cases) {
    Entity unit = Units(Raise(EArmy::March, {Kind(1, 1, one.position)}, [](auto& cmd) { cmd.State = EArmyState::Move; }))[0];
    entities.Write<Translation>(unit).Value += one.from;
    entities.Write<CPlaySpeed>(unit).Value = one.playSpeed;
    Run();
    EXPECT_THAT(Position(unit), Near(Ground(0, 0) + one.from * one.left)) << &one - cases;
  }
}

TEST_F(Movement, SoldiersComeThroughTheGateRowByRowAndStandAtTheEnd) {
  Entity army = Raise(EArmy::March, {Kind(1, 1), Kind(2, 1)}, [](auto& cmd) {
    cmd.State = EArmyState::Move;
    cmd.armyMoveState = EArmyInOutBuildingState::OutBuilding;
  });
  const std::vector<Entity> units = Units(army);
  March(army, {Point(0, 0, 0), Point(0, 2, 2)});
  // Each pair is checked before its wait, so they hold at 0, 0.75 and 1.5 s. The second row stands
  // 1 behind the first and comes out later.
  for (auto shown : {std::pair(false, false), {true, false}, {true, true}}) {
    EXPECT_EQ(std::pair(IsVisible(units[0]), IsVisible(units[1])), shown);
    Wait(0.75f);
  }
  Wait(1);
  EXPECT_THAT(Position(units[1]), On(0, 1));
  EXPECT_EQ(Clip(units[1]), "idle");
  EXPECT_EQ(CountOf<CFollowArmy>(), 0);

  army = Raise(EArmy::March, {Kind(1, 1), Kind(2, 1)}, [](auto& cmd) {
    cmd.State = EArmyState::Move;
    cmd.armyMoveState = EArmyInOutBuildingState::OutBuilding;
  });
  March(army, {Point(0, 0, 0), Point(0, 20, 20)});
  // Puts the birth position 10 ahead of an army that has hardly set out, so its soldiers must show
  // although they haven't passed that place.
  entities.Write<CArmy>(army).BirthPosition = Ground(0, 10);
  Run(2);
  EXPECT_TRUE(std::ranges::all_of(Units(army), IsVisible)) << "first seen after its way has turned back past the gate";
}

TEST_F(Movement, SoldiersWhoseWayEndsAtTheGateComeOutOfItToo) {
  // The second row is 1 behind, so with a way of 0.5 it halts at -0.5 and never passes the gate by
  // itself. The way of 0.05 s is over within a single frame.
  for (float way : {0.5f, 0.05f}) {
    Entity army = Raise(EArmy::March, {Kind(1, 1), Kind(2, 1)}, [](auto& cmd) {
      cmd.State = EArmyState::Move;
      cmd.armyMoveState = EArmyInOutBuildingState::OutBuilding;
    });
    March(army, {Point(0, 0, 0), Point(0, way, way)});
    Wait(1);
    EXPECT_TRUE(std::ranges::all_of(Units(army), IsVisible)) << way;
    // Units made after the way has ended have no march that could reveal them, and must be visible
    // from the start.
    entities.DestroyEntity(Units(army));
    RequestUnits(army, {});
    Run(2);
    EXPECT_TRUE(std::ranges::all_of(Units(army), IsVisible)) << way << ", made anew";
  }
}

TEST_F(Movement, AWalkToTheSlotIsShortOrNone) {
  // The frames are one more than the walk takes: 2 at the army's speed of 4 is 0.5 s, or four
  // frames, so 5. A 1 means that the unit is put on its slot at once, for 0.05 as for 4, which is
  // too far for a plain walk.
  struct Case {
    float away;
    CMoveToFormationPoint walk;
    int frames;
  } cases[] = {
      {0.05f, {}, 1},
      {0.5f, {}, 5},
      {2, {}, 9},
      {2, {.IsJoinOther = true}, 17},
      {4, {}, 1},
      {4, {.CareCenter = true, .AddSpeed = 8}, 5},
      {2, {.UseArmyMoveSpeed = true}, 5},
  };
  Entity unit = Alone([](auto& cmd) { cmd.MoveSpeed = 4; });
  for (const Case& one : cases) {
    // Setting x is enough, as the check below has found the unit back at the origin after the
    // previous case.
    entities.Write<Translation>(unit).Value.x = one.away;
    EXPECT_EQ(FramesOf(unit, one.walk), one.frames) << &one - cases;
    EXPECT_THAT(Position(unit), On(0, 0));
  }
}

TEST_F(Movement, BesiegersStandOnTheOutlineWhereverTheCityIs) {
  Entity unit = Alone([](auto& cmd) { cmd.position = Ground(50, 20); }), enemy = Alone();
  CArmy& army = entities.Write<CArmy>(ArmyOf(unit));
  army.InFighting = true;
  army.TargetArmy = ArmyOf(enemy);
  army.TargetPosition = Ground(50, 25);
  // The outline is relative to the target position, so around (50, 25) it spans 48 to 52 in x and
  // 23 to 27 in z. The unit comes from z 20 and stops on the near edge at 23.
  army.TargetCityConfig = BlobCityConfig::Create(1, std::array<Vec3, 4>{{{-2, 0, -2}, {-2, 0, 2}, {2, 0, 2}, {2, 0, -2}}});
  EXPECT_TRUE(army.TargetCityConfig->InCity(Ground(51, 24), army.TargetPosition));
  EXPECT_FALSE(army.TargetCityConfig->InCity(Ground(52.5f, 25), army.TargetPosition));
  FramesOf(unit, CMoveToFormationPoint{});
  EXPECT_THAT(Position(unit), On(50, 23));
  EXPECT_EQ(entities.Read<CBattleUnit>(unit).TargetUnit, enemy);
}

TEST_F(Movement, ASubUnitStepsOutClosesInAndShrinksBack) {
  Entity unit = Alone([](auto& cmd) { cmd.radius = 1; }), enemy = Alone([](auto& cmd) {
                                                            cmd.position = Ground(1, 9);
                                                            cmd.radius = 2;
                                                          });
  entities.AddComponentData(unit, CSubUnit{});
  entities.AddComponentData(unit, CSubUnitMovePoint::Create({1, 0, 0}, 5.0f));
  Wait(0.5f);
  EXPECT_THAT(Position(unit), On(0.5f, 0));
  entities.Write<CBattleUnit>(unit).TargetUnit = enemy;
  FramesOf(unit, CSubUnitMoveTarget{});
  // It halts where the two radii touch: 9 less 1 and 2 is 6.
  EXPECT_THAT(Position(unit), On(1, 6));
  EXPECT_EQ(FramesOf(unit, CSubUnitMovePoint::Create(Vec3(0), true)), 9);
  EXPECT_FALSE(IsVisible(unit));
}

TEST_F(Movement, WhoEntersACityIsGoneWithinASecond) {
  Entity unit = Alone(), lost = Alone();
  entities.AddComponentData(unit, CEnterCity::Create(Body(Ground(0, 10)), 5));
  // It has no entity to go to, and must be destroyed rather than left standing.
  entities.AddComponentData(lost, CEnterCity::Create({}, 5));
  Wait(0.5f);
  EXPECT_THAT(Position(unit), On(0, 5));
  EXPECT_FALSE(entities.IsAlive(lost));
  Wait(0.75f);
  EXPECT_FALSE(entities.IsAlive(unit));
}

TEST_F(Movement, AGuardLetsGoOnlyOfWhoMarchesOutOfReach) {
  // Switched off so that the skill component goes only if the guard lets go of its target.
  world->GetOrCreateSystem("STimingPlaySkill").Enabled(false);
  // A marching target at 1.5 is already out of reach, at 1.4 not yet; one that doesn't march is
  // kept even at 9. A guard that lets go turns back to its default rotation, which faces along x.
  for (auto [away, marches, keeps] : {std::tuple(1.4f, true, true), {1.5f, true, false}, {9, false, true}}) {
    Entity target = marches ? Body({away, 0, 0}, CFollowArmy{}) : Body({away, 0, 0});
    Entity guard =
        Body({}, CGarrison{.DefaultRot = host::FromEuler({0, 90, 0})}, CBattleUnit{.TargetUnit = target}, CTimingPlaySkill{});
    Run(2);
    EXPECT_EQ(entities.HasComponent<CTimingPlaySkill>(guard), keeps);
    EXPECT_THAT(Facing(guard), keeps ? At(0, 0, 1) : At(1, 0, 0));
  }
}

TEST_F(Movement, AGluedArmyAndAMarkerKeepToTheCentreOfAnother) {
  world->GetOrCreateSystem("SArmyBounds");
  // Different numbers of units give the armies different centres, so aligning the entities instead
  // of the centres would fail. The offset of 3 stays along the world's x although the host is
  // turned.
  Entity host = Raise(EArmy::Other, {Kind(1, 9)}), glued = Raise(EArmy::Other, {Kind(1, 16)});
  entities.Write<CArmy>(glued).TargetArmy = host;
  entities.AddComponentData(glued, CGluing::Create({3, 0, 0}));
  Entity marker = Body({}, CArmyBounds{}, CFollowOnGround{host});
  Place(host, Ground(7, 7), host::FromEuler({0, 90, 0}));
  Run();
  EXPECT_THAT(ArmyHelper::GetArmyCenter(glued), Near(ArmyHelper::GetArmyCenter(host) + Vec3(3, 0, 0)));
  EXPECT_THAT(Facing(glued), At(1, 0, 0));
  EXPECT_THAT(Position(marker), Near(ArmyHelper::GetArmyCenter(host)));
  EXPECT_EQ(entities.Read<Scale>(marker).Value, entities.Read<CArmy>(host).StandBounding.Radius);
}

TEST_F(Movement, AMonsterTurnsAndStrikesOnceACycleOrRoamsItsArea) {
  Entity unit = Alone([](auto& cmd) { cmd.AutoPatrol = true; });
  const uint32_t interval = entities.Read<CTimingPlayPatrol>(unit).Interval;
  ASSERT_TRUE(interval >= 2000 && interval < 4000);
  int strikes = 0;
  for (uint32_t time = 0; time < 2 * interval; time += 125) {
    Run();
    strikes += Clip(unit) == "attack";
    // Taken away after each frame, so that one strike isn't counted again while its request
    // lingers.
    Remove<CPlayAnimation>(unit);
  }
  EXPECT_EQ(strikes, 1);

  // Equal limits leave a single place to roam to, which makes the random move predictable.
  entities.SetComponentData(unit, CTimingPlayPatrol{.limitPostionMin = {5, 8}, .limitPostionMax = {5, 8}, .CanRandomMove = true});
  Wait(5.5f);
  EXPECT_EQ(Vec2(Position(unit).x, Position(unit).z), Vec2(5, 8));
}
