/*
 * Runs the motion systems frame by frame on small worlds and compares positions, facings, scales
 * and colours with values worked out by hand. The expected numbers rest on a Run without a time
 * taking an eighth of a second per frame, so four frames are half of a one-second move, and on a
 * ground height of 105. Tests mostly give orders between runs, since much of what they check is
 * how a new order meets what the last frame left behind.
 */
#include "ecs/EcsTest.h"
#include "ecs/motion/PathPoint.h"
#include "ecs/motion/SMoveCallback.h"

namespace ECS {
namespace {

using testing::HasSubstr;
constexpr auto kLinear = ELerpFunction::Linear;

Blob<BlobCurve> Curve(std::vector<float> frames) { return std::make_shared<BlobCurve>(std::move(frames)); }

class Motion : public EcsTest {
 protected:
  // At (8, 0, 0), with a hand two higher.
  Entity Target() {
    Entity target =
        entities.CreateWith(Translation{{8, 0, 0}}, Rotation{}, Scale{}, LocalToWorld{glm::translate(Mat4(1), {8, 0, 0})});
    // The hand has its own world position, so it doesn't turn or move when a test changes the
    // target's Rotation or Translation.
    entities.AddBuffer<BoneTransformElement>(target).Add({"hand", {{8, 2, 0}}});
    return target;
  }
};

TEST_F(Motion, EachMoveTakesItsWayAndEnds) {
  Entity target = Target(), gone = Target();
  // Destroyed before any move names it, so a move bound to it has to fall back on its given end.
  entities.DestroyEntity(gone);
  Vec3 end(4, 0, 0);
  // SBezierMove doesn't apply the LerpFunction, so Exp3 must make no difference. Halfway along the
  // cubic through (0, 0, 4) and (4, 0, 4) lies (2, 0, 3), then pulled up to the ground at 105.
  Entity manyPoints = Body({}, CMoveTo::Create({}, end, 1, ELerpFunction::Exp3));
  entities.AddBuffer<BezierControlPoint>(manyPoints).AddRange(std::array<BezierControlPoint, 2>{Vec3(0, 0, 4), Vec3(4, 0, 4)});
  // Halfway values follow from the formulas: Exp2 gives 4 * 0.25 = 1, the speed curve's 1.5
  // overshoots to 6, and the control point (2, 4, 0) gives (2, 2, 0). The unknown bone "tail"
  // means the target itself. The parabola takes x and z from the hand but its height from SpeedY0
  // and Gravity, so it lands at y 0, not 2. In the curve move the offsets (1, 0) and (3, 4) blend
  // at 0.5 to (2, 2), whose x part InitRotation turns to -z.
  const struct {
    Entity entity;
    Vec3 halfway, end;
  } cases[] = {
      {Body({}, CMoveTo::Create({}, end, 1, ELerpFunction::Exp2)), {1, 0, 0}, end},
      {Body({}, CMoveTo::Create({}, end, 1, kLinear, Curve({0, 1.5f, 1}))), {6, 0, 0}, end},
      {Body({}, CMoveTo::Create({}, end, 1, kLinear, Vec3(2, 4, 0))), {2, 2, 0}, end},
      {Body({}, CMoveTo::Create({}, end, 0, kLinear)), end, end},
      {Body({}, CMoveTo::Create({}, end, target, "hand", 1, kLinear, false)), {4, 1, 0}, {8, 2, 0}},
      {Body({}, CMoveTo::Create({}, end, target, "tail", 1, kLinear, false)), {4, 0, 0}, {8, 0, 0}},
      {Body({}, CMoveTo::Create({}, end, target, "hand", 1, kLinear, true)), {2, 0, 0}, end},
      {Body({}, CMoveTo::Create({}, end, gone, "", 1, kLinear, false)), {2, 0, 0}, end},
      {Body({}, CParabolaMoveTo::Create({}, end, target, "hand", 16, 1)), {4, 2, 0}, {8, 0, 0}},
      {Body({}, CParabolaMoveTo::Create({}, {4, 1, 0}, {}, "", 16, 0)), {4, 1, 0}, {4, 1, 0}},
      {Body({}, CAnimationCurveMoveTo::Create({}, end, {}, "", 1, kLinear, true, Curve({0, 1, 0}), Curve({}), Curve({0, 3, 0}),
                                              Curve({0, 4, 0}), 0.5f)),
       {2, 2, -2},
       end},
      {manyPoints, {2, 105, 3}, {4, 105, 0}},
  };
  Run(4);
  for (const auto& one : cases) EXPECT_THAT(Position(one.entity), Near(one.halfway)) << &one - cases;
  EXPECT_THAT(Facing(cases[0].entity), At(1, 0, 0));
  Run(5);
  // The full second is over after eight frames, yet the move is still there after nine. Were the
  // points to go before it, SMoveTo would take the entity over and set it at y 0 instead of 105.
  EXPECT_TRUE(entities.HasComponent<CMoveTo>(manyPoints));
  Run();
  for (const auto& one : cases) EXPECT_THAT(Position(one.entity), Near(one.end)) << &one - cases;
  // Nothing of a finished move may stay behind, the control points included.
  EXPECT_TRUE(
      entities.CreateEntityQuery(QueryDesc().Any<CMoveTo, CParabolaMoveTo, CAnimationCurveMoveTo, BezierControlPoint>()).IsEmpty());
}

// He starts out facing along z and has to go along x. After 0.1 seconds he is halfway round at 45
// degrees, and after 0.3 he faces his way, though SMoveTo itself would turn him at once if no
// CRotateTo were at work.
TEST_F(Motion, AWalkerTurnsIntoHisWay) {
  Entity walker = Body({});
  EntityHelper::MoveEntity(walker, {100, 0, 0}, 10);
  Run(1, 0.1f);
  EXPECT_THAT(Facing(walker), At(0.7071f, 0, 0.7071f));
  Run(2, 0.1f);
  EXPECT_THAT(Facing(walker), At(1, 0, 0));
}

TEST_F(Motion, StandsStillAtTimeScaleZeroAndGoesLittleInAStall) {
  Entity walker = Body({});
  EntityHelper::MoveEntity(walker, {100, 0, 0}, 10);
  SWorldTime::Inst()->TimeScale = 0;
  Run(3);
  EXPECT_THAT(Position(walker), At(0, 0, 0));
  SWorldTime::Inst()->TimeScale = 1;
  // A frame of 5 seconds would carry him 50 at speed 10. He goes 3, so only 0.3 seconds of it
  // count.
  Run(1, 5);
  EXPECT_THAT(Position(walker), At(3, 0, 0));
}

// The way of 1 at speed 8 takes a single frame, so all first arrivals fall together. One callback
// throws, one has been replaced, one belongs to a destroyed entity and one gives a new order from
// within, and none of them may disturb the others.
TEST_F(Motion, ArrivalCallsBackOnceWhateverOthersDo) {
  std::string heard;
  auto say = [&](char word) { return [&heard, word](Entity) { heard += word; }; };
  Entity thrower = Body({}), twice = Body({}), doomed = Body({}), again = Body({});
  Vec3 end(1, 0, 0);
  auto held = std::make_shared<int>();
  EntityHelper::MoveEntity(thrower, end, 8, [](Entity) { throw std::runtime_error("oops"); });
  EntityHelper::MoveEntity(twice, end, 8, say('1'));
  // The second order replaces the first along with its callback, so '1' must not be heard.
  EntityHelper::MoveEntity(twice, end, 8, say('2'));
  EntityHelper::MoveEntity(doomed, end, 8, [&heard, held](Entity) { heard += 'd'; });
  // Moves the entity from within its own arrival. The new move has to survive the end of the old
  // one, or 'a' would be missing below.
  EntityHelper::MoveEntity(again, end, 8, [&](Entity entity) { EntityHelper::MoveEntity(entity, {}, 8, say('a')); });
  entities.DestroyEntity(doomed);
  Run(3);
  EXPECT_EQ(heard, "2");
  Run(6);
  EXPECT_EQ(heard, "2a");
  // Only the test's own pointer is left, so the callback of the destroyed entity has been let go
  // and not just left uncalled.
  EXPECT_EQ(held.use_count(), 1);
  // The pattern allows exactly one line: the exception is logged once and not again in later
  // frames.
  EXPECT_THAT(log.Take(), testing::MatchesRegex("[^\n]*oops[^\n]*\n"));
}

TEST_F(Motion, AShotAtSomebodyNewFliesTowardsHim) {
  // The matrix is still as constructed while the Translation is set. An aim taken from that matrix
  // would miss the place where the target stands.
  Entity target = entities.CreateWith(Translation{{80, 0, 8}}, LocalToWorld{});
  Entity shot = Body({80, 0, 0}, CMoveTo::Create({80, 0, 0}, {80, 0, 8}, target, "", 1, kLinear, false));
  Run();
  // One frame is an eighth of the 8 units along z.
  EXPECT_THAT(Position(shot), At(80, 0, 1));
}

// At speed 100 the way of 1 is over within the first frame, and the next order follows right after
// it. Clearing away the finished move must not take the new one along, neither for a straight move
// nor for a path.
TEST_F(Motion, AMoveGivenJustAsTheLastOneEndsIsKept) {
  Entity walker = Body({}), pather = Body({});
  EntityHelper::MoveEntity(walker, {1, 0, 0}, 100);
  EntityHelper::MoveEntity(pather, std::array{Vec3(0), Vec3(1, 0, 0)}, 100, {}, false, false);
  Run();
  EntityHelper::MoveEntity(walker, {1, 0, 8}, 8);
  EntityHelper::MoveEntity(pather, std::array{Vec3(1, 0, 0), Vec3(1, 0, 8)}, 8, {}, false, false);
  Run(4);
  // Half a second at speed 8 makes 4 units from the corner at (1, 0, 0).
  EXPECT_THAT((std::array{Position(walker), Position(pather)}), testing::Each(At(1, 0, 4)));
}

// A straight move and a path are different components, so each kind of order has to take off the
// other kind, or two systems would write the same Translation.
TEST_F(Motion, ANewMoveEndsTheOldOne) {
  Entity patrol = Body({}), walker = Body({});
  EntityHelper::MoveEntity(patrol, std::array{Vec3(0), Vec3(8, 0, 0)}, 8, {}, false, true);
  EntityHelper::MoveEntity(walker, {0, 0, 80}, 8);
  Run(2);
  // A patrol has no end of its own, so it would pull the entity away again if it were still there.
  EntityHelper::MoveEntity(patrol, {0, 0, 4}, 100);
  EntityHelper::MoveEntity(walker, std::array{Vec3(0), Vec3(4, 0, 0)}, 100, {}, false, false);
  Run(4);
  EXPECT_THAT(Position(patrol), At(0, 0, 4));
  EXPECT_THAT(Position(walker), At(4, 0, 0));

  bool told = false;
  EntityHelper::MoveEntity(walker, {4, 0, 80}, 8, [&](Entity) { told = true; });
  Run(2);
  // Two frames at speed 8 have brought him to z 2, so this order has no way to go. It must still
  // stop the move to z 80, and without calling that move's callback.
  EntityHelper::MoveEntity(walker, {4, 0, 2}, 8);  // where it is
  Run(2);
  EXPECT_THAT(Position(walker), At(4, 0, 2));
  EXPECT_FALSE(told);

  // The way of 4 needs four frames. Repeating the order in each of eight frames must neither start
  // the walk afresh for good nor lose the arrival.
  for (int frame = 0; frame < 8; ++frame, Run()) EntityHelper::MoveEntity(walker, {4, 0, 6}, 8, [&](Entity) { told = true; });
  EXPECT_TRUE(told) << "the same order in each frame";
}

// Control points live in buffers beside the move, so they would bend the next move too if a new
// order left them there.
TEST_F(Motion, ANewMoveIsStraightThoughTheOldOneWasCurved) {
  const Vec3 ahead[] = {{}, {0, 0, 80}};
  Entity dasher = Body({}, CMoveTo::Create({}, {8, 0, 0}, 1, kLinear)), pather = Body({});
  entities.AddBuffer<BezierControlPoint>(dasher).Add(Vec3(4, 0, 40));
  EntityHelper::MoveEntity(pather, ahead, 8, {}, false, false);
  // One element for each of the two path points; the first bends the segment that starts at its
  // point.
  entities.AddBuffer<Bezier3ControlPoint>(pather).Resize(2);
  entities.GetBuffer<Bezier3ControlPoint>(pather)[0] = {true, false, {40, 0, 0}};
  EntityHelper::MoveEntity(dasher, ahead[1], 8);
  EntityHelper::MoveEntity(pather, ahead, 8, {}, false, false);
  Run(4);
  EXPECT_THAT((std::array{Position(dasher), Position(pather)}), testing::Each(At(0, 0, 4)));
}

TEST_F(Motion, RefusesMovesThatCannotBe) {
  Entity walker = Body({});
  const Vec3 two[] = {{}, {1, 0, 0}};
  // An order to where he already stands succeeds, but adds no move, as the check for components
  // below shows.
  EXPECT_TRUE(EntityHelper::MoveEntity(walker, Vec3(0), 1));
  EXPECT_FALSE(EntityHelper::MoveEntity(walker, two[1], 0));
  EXPECT_FALSE(EntityHelper::MoveEntity(walker, two, 0, {}, false, false));
  // A span of one point is a path without a segment.
  EXPECT_FALSE(EntityHelper::MoveEntity(walker, std::span(two, 1), 1, {}, false, false));
  EXPECT_FALSE(entities.HasComponent<CMoveTo>(walker) || entities.HasComponent<CPathMove>(walker));
  EXPECT_THAT(log.Take(),
              testing::AllOf(HasSubstr("MoveEntity: speed 0 is invalid"), HasSubstr("MoveEntity: path point count 1 is invalid")));

  entities.DestroyEntity(walker);
  // Makes sure of the case meant here: the world still lists the entity although it has been
  // destroyed. The helpers have to return false for it.
  ASSERT_TRUE(WorldSystem::Inst()->Exists(walker));
  EXPECT_FALSE(EntityHelper::MoveEntity(walker, two[1], 1) || EntityHelper::SetEntityColor(walker, {}) ||
               EntityHelper::StopEffect(walker));
}

TEST_F(Motion, PathsTurnAtCornersAndEndOrTurnRound) {
  // The doubled corner makes a segment of no length, which must neither stop the walk nor spoil
  // the facing. The whole way is 8 long, and a frame at speed 4 covers half a unit.
  const Vec3 path[] = {{0, 1, 0}, {4, 1, 0}, {4, 1, 0}, {4, 1, 4}};
  Entity once = Body({}), patrol = Body({});
  int arrivals = 0;
  EntityHelper::MoveEntity(once, path, 4, [&](Entity) { ++arrivals; }, true, false);
  EntityHelper::MoveEntity(patrol, path, 4, [&](Entity) { ++arrivals; }, false, true);
  // Changed after the order was given, so the action has to be read on arrival.
  entities.Write<CPathMove>(once).CompleteAction = EAction::SetInvisible;
  Run(4);
  EXPECT_THAT(Position(once), At(2, 105, 0));
  EXPECT_THAT(Facing(once), At(1, 0, 0));
  Run(8);
  // Twelve frames make 6 units: 4 to the corner and 2 beyond it.
  EXPECT_THAT(Position(patrol), At(4, 1, 2));
  EXPECT_THAT(Facing(patrol), At(0, 0, 1));
  Run(10);
  EXPECT_THAT(Position(once), At(4, 105, 4));
  EXPECT_FALSE(entities.Read<CVisible>(once).Value || entities.HasComponent<PathPoint>(once));
  // Of 22 frames, 16 go on the way there and 4 on the 2 units back, so turning round takes up the
  // other two.
  EXPECT_THAT(Position(patrol), At(4, 1, 2));
  EXPECT_THAT(Facing(patrol), At(0, 0, -1));
  // Only the path that ends calls back; a patrol that reaches its last point doesn't.
  EXPECT_EQ(arrivals, 1);
}

// After seven frames he is at 3.5. The stalled frame still counts for 0.3 seconds, or 1.2 units,
// which would carry him past the corner at 4. He must stop on it, and the frame of no time after
// it must not move him. The second round checks the same at the other end.
TEST_F(Motion, APatrolKeepsToItsWayAfterAStall) {
  Entity patrol = Body({});
  EntityHelper::MoveEntity(patrol, std::array{Vec3(0), Vec3(4, 0, 0)}, 4, {}, false, true);
  for (float end : {4, 0}) {
    Run(7);
    Run(1, 5);
    Run(1, 0);
    EXPECT_NEAR(Position(patrol).x, end, 0.01f);
  }
}

// The middle of the curve from 0 to (4, 0, 0) by (2, 0, 4) is (2, 0, 2). On the way back the
// control point has to be found with the same segment, though the ends have changed places.
TEST_F(Motion, ACurvedSegmentIsTheSameBothWays) {
  Entity patrol = Body({});
  EntityHelper::MoveEntity(patrol, std::array{Vec3(0), Vec3(4, 0, 0)}, 4, {}, false, true);
  entities.AddBuffer<Bezier3ControlPoint>(patrol).AddRange(
      std::array{Bezier3ControlPoint{true, false, {2, 0, 4}}, Bezier3ControlPoint{}});
  Run(4);
  EXPECT_THAT(Position(patrol), At(2, 0, 2));
  Run(10);
  EXPECT_THAT(Position(patrol), At(2, 0, 2));
}

TEST_F(Motion, TurnsScalesAndFades) {
  Quat east = host::FromEuler({0, 90, 0});
  // The quick one has a duration of 0 and must turn at once, not divide by it.
  Entity slow = Body({}, CRotateTo::Create(east, 1)), quick = Body({}, CRotateTo::Create(east, 0));
  Entity swells = Body({}, CScaleByCurve::Create(Curve({1, 2}), 1, 2));
  CColor tint{{1, 1, 0, 0.8f}};
  Entity clear = Body({}, tint, CFadeInOut::Create(false, 0.25f, 0.25f, 0.25f)),
         black = Body({}, tint, CFadeInOut::Create(true, 0.25f, 0, 9));
  auto color = [&](Entity entity) { return entities.Read<CColor>(entity).Value.Vector(); };
  Run(2);
  // One kind of fade scales only the alpha, the other only the colour. Both multiply the tint the
  // entity came with, so its alpha of 0.8 stays in as a factor.
  EXPECT_THAT(color(clear), Near(Vec4(1, 1, 0, 0.8f * 0.7071f)));
  EXPECT_THAT(color(black), Near(Vec4(0.7071f, 0.7071f, 0, 0.8f)));
  Run(2);
  EXPECT_THAT(Facing(slow), At(0.7071f, 0, 0.7071f));
  EXPECT_THAT(Facing(quick), At(1, 0, 0));
  // Halfway the curve gives 1.5, times the scale of 2.
  EXPECT_EQ(entities.Read<Scale>(swells).Value, 3);
  Run(4);
  EXPECT_NEAR(color(clear).a, 0.8f * 0.7071f, 1e-3);
  Run(3);
  EXPECT_FALSE(entities.IsAlive(clear));
  // Once it is over the scale is back at 2, not left at the curve's last value, which would make
  // 4.
  EXPECT_EQ(entities.Read<Scale>(swells).Value, 2);
}

// The target is turned by 90 degrees about y, so its forward is the world's x and a local (0, 0,
// 1) lands at (9, 0, 0). Rotation and scale count only where the attachment applies them: 3 stays
// 3, or becomes 6 with the target's 2. The connection runs from (8, 0, 0) to (6, 0, 0), so its
// middle is at 7 and it faces -x.
TEST_F(Motion, AttachedAndFollowingEntitiesKeepTheirPlaceAndGoWithTheirTarget) {
  Entity target = Target();
  entities.Write<Rotation>(target).Value = host::FromEuler({0, 90, 0});
  entities.Write<Scale>(target).Value = 2;
  Vec3 ahead(0, 0, 1);
  const struct {
    Entity entity;
    Vec3 position, facing;
    float scale;
  } cases[] = {
      {Body({}, CAttachment{.Target = target, .LocalPosition = ahead, .LocalScale = 3}), {9, 0, 0}, ahead, 3},
      {Body({}, CAttachment{.Target = target, .LocalScale = 3, .ApplyRotation = true, .ApplyScale = true}),
       {8, 0, 0},
       {1, 0, 0},
       6},
      {Body({}, CAttachment{.Target = target, .BoneName = "hand", .LocalPosition = ahead}), {8, 2, 1}, ahead, 1},
      {Body({}, CAttachment{.Target = target, .LinkEffect = true, .LinkEndPosition = {0, 0, 4}}, CAttachmentLink{}),
       {10, 0, 0},
       {1, 0, 0},
       4},
      {Body({}, CAttachment{.Target = target}, CAttachmentLink{}), {}, ahead, 1},
      {Body({}, CFollow::Create(target, ahead)), {9, 0, 0}, ahead, 1},
      {Body({}, CFollowOnGround::Create(target, ahead)), {9, 105, 0}, ahead, 1},
      {Body({}, CConnect{ConnectPoint::Create(target, "", {}), ConnectPoint::Create(target, "", {0, 0, -2})}),
       {7, 0, 0},
       {-1, 0, 0},
       1},
  };
  // Loses its CAttachment after the first placing, so it alone outlives the target and stays at
  // (8, 0, 0).
  Entity once = Body({}, CAttachment{.Target = target, .AttachOnce = true});
  Run();
  for (const auto& one : cases) {
    EXPECT_THAT(Position(one.entity), Near(one.position)) << &one - cases;
    EXPECT_THAT(Facing(one.entity), Near(one.facing)) << &one - cases;
    EXPECT_NEAR(entities.Read<Scale>(one.entity).Value, one.scale, 1e-3) << &one - cases;
  }
  entities.DestroyEntity(target);
  Run(2);
  for (const auto& one : cases) EXPECT_FALSE(entities.IsAlive(one.entity)) << &one - cases;
  EXPECT_THAT(Position(once), At(8, 0, 0));
}

TEST_F(Motion, AnAttachmentSeesItsTargetAsItStoodBeforeThePass) {
  Entity mount = Body({}, CAttachment{.Target = Target(), .SynLocalWorld = true});
  Entity rider = Body({}, CAttachment{.Target = mount, .SynLocalWorld = true});
  Entity flag = Body({}, CAttachment{.Target = mount}, CAttachmentSynLocalWorld{});
  Run();
  EXPECT_THAT(entities.Read<LocalToWorld>(mount).Position(), At(8, 0, 0));
  // The rider and its mount are placed in the same pass, so the rider still saw the mount at the
  // origin. The flag belongs to SAttachmentLocalWorld, which runs later and sees the mount's new
  // matrix.
  EXPECT_THAT(entities.Read<LocalToWorld>(rider).Position(), At(0, 0, 0));
  EXPECT_THAT(entities.Read<LocalToWorld>(flag).Position(), At(8, 0, 0));
}

TEST_F(Motion, WhatIsInTheHandOfAWalkerIsDrawnWhereHeIsDrawn) {
  Entity walker = Body({}, CFollow::Create(Body({4, 0, 0}), {}));  // it moves after the matrices are made
  entities.AddBuffer<BoneTransformElement>(walker).Add({"hand", {Vec3(4, 2, 0)}});
  Entity sword = Body({}, CAttachment{.Target = walker, .BoneName = "hand", .SynLocalWorld = true});
  Run();
  EXPECT_THAT(Position(walker), At(4, 0, 0));
  EXPECT_THAT(entities.Read<LocalToWorld>(walker).Position(), At(0, 0, 0));
  // The hand at (4, 2, 0) is moved back by the 4 units that the walker's matrix lags behind.
  EXPECT_THAT(entities.Read<LocalToWorld>(sword).Position(), At(0, 2, 0));

  Entity rider = Body({}, CAttachment{.Target = Body({8, 0, 0})});
  entities.AddBuffer<BoneTransformElement>(rider).Add({"hand", {Vec3(1, 2, 0)}});
  Entity torch = Body({}, CAttachment{.Target = rider, .BoneName = "hand", .SynLocalWorld = true}, CVisible{true});
  Run();
  // The rider is attached himself, so no lag may be taken from him. Otherwise the torch would be
  // at (1, 2, 0) or at (-7, 2, 0), depending on whether his Translation had been written yet.
  EXPECT_THAT(entities.Read<LocalToWorld>(torch).Position(), At(1, 2, 0)) << "whoever of the two is placed first";
}

TEST_F(Motion, ABeamWaitsThenGrowsFacingTheCamera) {
  CConnectTo connect{ConnectPoint::Create(Body({}), "", {}), ConnectPoint::Create(Target(), "", {}), 0.5f};
  connect.SetMoveDuration(0.5f);
  Entity beam = Body({}, connect, NonUniformScale{});
  auto length = [&] { return entities.Read<NonUniformScale>(beam).Value.z; };
  Run(3);
  EXPECT_EQ(length(), 0);
  // With nothing to render SConnectTo returns early, so the nine frames that follow don't count
  // for the beam.
  camera->CullingMask(0);
  Run(9);
  camera->CullingMask(1);
  Run(3);
  // Three frames before the pause and three after make 0.75 seconds: 0.5 of delay and half of the
  // growth, so 4 of 8.
  EXPECT_EQ(length(), 4);
  EXPECT_THAT(Position(beam), At(2, 0, 0));
  // The strip's up side has to point against the camera's view, which goes along z.
  EXPECT_THAT(entities.Read<Rotation>(beam).Value * Math::Up(), At(0, 0, -1));
  Run(9);
  EXPECT_EQ(length(), 8);
}

}  // namespace
}  // namespace ECS
