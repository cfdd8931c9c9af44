/*
 * Checks the movers by running frames on a loaded hero and comparing where it stands: walking,
 * steering by a stick, turning, timed moves and blocking areas. The fixture's speed makes a frame
 * worth one unit, so most expected positions can be counted off in frames. Callbacks count the
 * moves that reached their end.
 */
#include "scene/SceneTest.h"
#include "scene/entities/VlkEntityDummyRenderer.h"
#include "scene/moving/CardBattleEntityMoveTo.h"
#include "scene/moving/VlkEntityCollision.h"
#include "scene/moving/VlkEntityMoveTo.h"
#include "scene/moving/VlkEntityMoveToDirect.h"
#include "scene/moving/VlkEntitySmoothRotate.h"
#include "scene/scenes/Detour.h"

using namespace Velkin::Entities;
using Turns = VlkEntitySmoothRotateExtensions;

namespace {

// Takes the place of the animation: the movers look up the controller interface in Start, and this
// one keeps the last speed it was told.
struct Legs : VlkEntityComponent, Animation::IAnimationController {
  DESCRIBE_AS("Moving.Legs", Legs, VlkEntityComponent, IAnimationController)

 public:
  float speed = 0;
  void MoveSpeed(float value) override { speed = value; }
};

class Moving : public Velkin::Scenes::SceneTest {
 protected:
  Moving() {
    Velkin::Scenes::DetourExtensions::WalkSurfaceLayer = 0;
    hero->Orientation({0, 0, 1});
    mover->MoveSpeed(8);  // one a frame
  }
  Vec3 Run(int frames) {
    Frames(frames);
    return hero->Position();
  }

  // Has to be declared before mover, whose initializer looks it up in here.
  EntityPtr hero = Loaded(
      "Hero", Of<Legs, VlkEntityCollision, CardBattleEntityMoveTo, CardBattleEntityMoveToByTime>(Archetypes::DummyActorEntity()));
  VlkEntityMoveTo* mover = hero->GetComponent<VlkEntityMoveTo>();
  int reached = 0;
  Action<> count = [this] { ++reached; };
};

TEST_F(Moving, APathIsWalkedInRealTimeAndItsEndIsToldOnce) {
  std::string told;
  mover->OnUserMoveStartEx = [&](const Vec3&, float, int node) { told += std::to_string(node); };
  mover->OnUserMoveStop = [&](const Vec3& at) { told += Format(" stops at {0}", at.z); };
  mover->MoveTo({{1.25f, 7, 0}, {1.25f, 0, 0.1f}, {1.25f, 0, 2.5f}}, count);
  // The game's clock stands still, yet the hero walks, since this mover goes by real time.
  host::Clock::TimeScale(0);
  EXPECT_TRUE(Near(Run(1), {1, 0, 0}));
  EXPECT_TRUE(Near(hero->Orientation(), {1, 0, 0}));
  EXPECT_EQ(hero->GetComponent<Legs>()->speed, 8);
  // From x 1 the corner is 0.25 away, which leaves 0.75 of the step. The next node is only 0.1
  // further, so it is announced and passed over at once for the third.
  EXPECT_TRUE(Near(Run(1), {1.25f, 0, 0})) << "the near node is left out";
  hero->Pause();
  Run(5);
  hero->Resume();
  // One unit, not six: the frames spent in the pause are not walked afterwards.
  EXPECT_TRUE(Near(Run(1), {1.25f, 0, 1}));
  Run(5);
  EXPECT_EQ(told, "012 stops at 2.5");
  EXPECT_EQ(reached, 1);
  EXPECT_EQ(hero->GetComponent<Legs>()->speed, 0);

  mover->MoveTo({9, 0, 9}, count);
  mover->MoveTo(std::vector<Vec3>());
  // The empty list has changed nothing, so the move to 9, 0, 9 still runs. StopMove then drops its
  // callback, and neither the frames nor the removal may call it.
  EXPECT_TRUE(mover->IsMoving());
  mover->StopMove();
  Run(20);
  Remove(hero);
  EXPECT_EQ(reached, 1);
}

TEST_F(Moving, WhoHearsOfANodeMayStopTheMoveThere) {
  for (int last : {0, 1}) {
    mover->OnUserMoveStartEx = [&](const Vec3&, float, int node) {
      if (node == last) mover->StopMove();
    };
    mover->MoveTo({{1.5f, 0, 0}, {1.5f, 0, 9}});
    // Stopped at node 0, the move never begins and the hero stays at 0. Stopped at node 1, it
    // stays at the corner, 1.5, without the rest of that step.
    EXPECT_TRUE(Near(Run(4), {last ? 1.5f : 0, 0, 0})) << last;
  }
}

TEST_F(Moving, AStickReportsAndGoesOnBeyondItsTarget) {
  int reports = 0;
  mover->OnUserSynPosition = [&](const Vec3&, float) { ++reports; };
  mover->StickMoveSynPositionFreq = 0.2f;
  mover->StickMove({0, 0, 3.5f});
  EXPECT_TRUE(Near(Run(8), {0, 0, 3.5f}));
  // A frame is 0.125 seconds. The sum passes 0.2 in the second frame, which leaves 0.05, and again
  // in the fourth, at 0.3. From the fifth on the hero stands on its target, and nothing is
  // reported.
  EXPECT_EQ(reports, 2);
  EXPECT_TRUE(mover->IsMoving());
  for (int i = 0; i < 4; ++i) {
    host::Clock::Advance(kFrame);
    host::Clock::NextFrame();
    // Starts the path over in each frame. As the move is still running, BeginMove doesn't reset
    // the time, so each Update walks a full unit: four frames, x 4.
    mover->StickMove({9, 0, 3.5f});
    mover->Update();
  }
  EXPECT_TRUE(Near(hero->Position(), {4, 0, 3.5f})) << "steered in every frame";
  mover->EndStickMove();
  Run(1);
  EXPECT_FALSE(mover->IsMoving());
}

TEST_F(Moving, TurnsTakeTheirTime) {
  Turns::SetIsRotationSpeedUniform(hero.get(), true);
  Turns::StartSmoothRotation(hero.get(), host::FromEuler({0, 90, 0}), 1);
  Run(2);
  // Half of the 90 degrees after two frames, 0.25 seconds. The real rotation below is that of the
  // finished turn already.
  EXPECT_TRUE(Near(hero->Orientation(), {0.707f, 0, 0.707f}));
  EXPECT_TRUE(Near(Turns::GetRealRotation(hero.get()) * Vec3(0, 0, 1), {1, 0, 0}));
  Turns::AbortSmoothRotation(hero.get());
  Turns::SetIsRotationSmoothEnabled(hero.get(), true);
  Turns::SetDefaultSmoothRotationTime(hero.get(), 1);
  mover->MoveTo({0, 0, 50});
  Run(1);
  // Halfway it had 0.707, and the new turn leads away from x, so more than 0.9 shows that the
  // abort left the hero at the end of the first turn.
  EXPECT_GT(hero->Orientation().x, 0.9f);
  Run(8);
  EXPECT_TRUE(Near(hero->Orientation(), {0, 0, 1}));
}

TEST_F(Moving, TimedMovesFollowTheGamesClock) {
  auto* direct = hero->GetComponent<VlkEntityMoveToDirect>();
  direct->MoveTo({4, 4, 0}, 0.5f, count);
  // A quarter of the 0.5 seconds gives a quarter of the way, height included. The move that
  // follows replaces this one, whose callback is therefore not counted.
  EXPECT_TRUE(Near(Run(1), {1, 1, 0}));
  direct->MoveTo(Vec3(0), 0, count);
  EXPECT_TRUE(Near(Run(1), Vec3(0)));

  auto* timed = hero->GetComponent<CardBattleEntityMoveToByTime>();
  timed->ReachTime(0.1f);
  timed->ReachTime(0);
  timed->MoveTo({{1, 0, 0}, {1, 0, 50}, {3, 0, 50}, {3, 0, 0}}, count);
  host::Clock::TimeScale(2);
  // At time scale 2 the frame is worth 0.25 seconds, or two and a half stretches of 0.1: past both
  // nodes at x 1 and halfway from there to x 3.
  EXPECT_TRUE(Near(Run(1), {2, 0, 50}));
  EXPECT_EQ(timed->MoveTargetPath()->size(), 2u);
  host::Clock::TimeScale(1);
  timed->ReachTime(2 * kFrame);
  EXPECT_TRUE(Near(Run(1), {3, 0, 50})) << "the second half takes half of the new time";
  EXPECT_TRUE(Near(Run(3), {3, 0, 0}));
  EXPECT_FALSE(timed->MoveTargetPath());
  EXPECT_EQ(reached, 2);
}

TEST_F(Moving, AreasStopThoseWhoComeIn) {
  EntityPtr rock = Loaded("Rock", Of<VlkEntityDummyRenderer, VlkEntityCollision>());
  auto* area = rock->GetComponent<VlkEntityCollision>();
  rock->Orientation({1, 0, 0});
  rock->CollisionRadius(1.5f);
  hero->CollisionRadius(0.5f);
  area->CollisionWidth = 6;
  area->CollisionDepth = 2;
  using enum ECollisionType;
  struct Case {
    ECollisionType type;
    Vec3 at, heading;
    bool blocked;
  };
  // The radii add up to 2 for the circle. The rock faces x, so the rectangle with the hero's 0.5
  // around it reaches to 3.5 along z and to 1.5 along x. The last rectangle case is beside the
  // area's middle and heads along it, which isn't a way out.
  const Case cases[] = {
      {Circle, {0, 0, -1.9f}, {1, 0, 1}, true},   {Circle, {0, 0, -2.1f}, {1, 0, 1}, false},
      {Circle, {0, 0, -1.9f}, {0, 0, 1}, false},  {Circle, {0, 0, -1.9f}, {1, 0, 0}, false},
      {Rect, {0, 0, -3.4f}, {0, 0, 1}, true},     {Rect, {0, 0, -3.6f}, {0, 0, 1}, false},
      {Rect, {0, 0, -3.4f}, {0, 0, -1}, false},   {Rect, {1.4f, 0, 2}, {0, 0, 0}, true},
      {Rect, {1.6f, 0, 2}, {-1, 0, 0}, false},    {Rect, {1, 0, 1}, {0, 0, 1}, true},
      {Polygon, {0, 0, -0.1f}, {1, 0, 1}, false},
  };
  for (const Case& one : cases) {
    area->CollisionType = one.type;
    hero->Position(one.at);
    mover->MoveTo(one.at + one.heading);
    EXPECT_EQ(mover->CheckCollision(), one.blocked) << &one - cases;
  }
  mover->StopMove();

  auto* unit = hero->GetComponent<CardBattleEntityMoveTo>();
  area->CollisionType = Rect;
  unit->IsCheckEntityCollision = true;
  hero->Position({0, 0, -6});
  unit->MoveSpeed(8);
  unit->MoveTo({0, 0, 6}, count);
  // The check comes before the step: at -4 the hero is still outside the 3.5, so it walks on to -3
  // and is stopped there in the next frame.
  EXPECT_TRUE(Near(Run(12), {0, 0, -3}));
  area->IgnoreCollision = true;
  unit->BeginMove();
  EXPECT_TRUE(Near(Run(1), {0, 0, -2})) << "it doesn't make up for the wait";
  Run(12);
  // Being blocked dropped the callback, so the resumed move gets to its end without calling it.
  EXPECT_EQ(reached, 0);
}

}  // namespace
