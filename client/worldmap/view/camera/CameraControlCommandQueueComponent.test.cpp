/*
 * Plays camera groups against simulated time and checks where the view ends up and which callbacks
 * ran, in what order. Execute and Fly attach notes named after the group, and Heard returns the
 * notes gathered since it was last asked. The cases cover order within a group, trimming and
 * displacement, calls back into the queue, loops, refusals and the time limit.
 */
#include "worldmap/view/camera/CameraControlCommandQueueComponent.h"

#include "host/objects/GameObject.h"
#include "worldmap/scene/BigSceneFx.h"
#include "worldmap/view/camera/CameraControlComponent.h"
#include "worldmap/view/camera/CameraLodComponent.h"
#include "worldmap/view/camera/CameraProfileComponent.h"
#include "worldmap/view/camera/Facade.h"
#include "worldmap/view/camera/controllers/StandardSlgCameraController.h"
#include "worldmap/view/testing/ViewTest.h"

namespace Velkin::BigSceneFx {
namespace {

using enum CameraActionPlayMode;
constexpr auto kLinear = Interpolation::Method::Linear;

class CameraQueue : public ViewTest {
 protected:
  bool Execute(const std::string& name, CameraActionPlayMode mode = Queued, bool canInterrupt = true) {
    return queue.Execute(mode, Note(name + ".done"), Note(name + ".cancelled"), canInterrupt);
  }
  // The view starts at x 500, so a flight to 600 covers 100 units in its one second.
  bool Fly(const std::string& name, float x, CameraActionPlayMode mode = Queued, bool canInterrupt = true) {
    queue.Push_MoveView({x, 105, 500}, 1, -1, kLinear);
    return Execute(name, mode, canInterrupt);
  }
  CameraControlCommandQueueComponent& queue = Part<CameraControlCommandQueueComponent>();
};

TEST_F(CameraQueue, ParallelCommandsStartWithTheOneBeforeThem) {
  Facade::Camera::OnCameraZoomingEnd += Note("zoomed");
  Facade::Camera::OnCameraEndMoving += Note("moved");
  EXPECT_FALSE(Execute("nothing"));
  queue.Push_MoveView({600, 105, 5000}, 2, -1, kLinear);
  queue.Push_Zooming_Parallel(70, 1, -1, kLinear);
  queue.Push_Rotate({50, 90, 0}, 1, kLinear);
  queue.Push_Zooming_Parallel(30, 2, -1, kLinear);
  Execute("a");
  // The move's 2 seconds and the rotation's 1 count; the parallel zooms don't.
  EXPECT_NEAR(queue.GetLastActionRemainTime(), 3, 1e-3);
  Seconds(0.5f);
  // A quarter of the flight is over: x has gone 25 of 100 units, and z 125 of the 500 that lead to
  // 1000, not to the 5000 asked for.
  EXPECT_TRUE(Near(Control().ViewPos(), {525, 105, 625})) << "towards the map's edge";
  EXPECT_NEAR(Control().ViewDist(), 60, 0.01);
  // The rotation isn't parallel, so it still waits for the move.
  EXPECT_TRUE(Near(Control().RotationEuler(), {50, 0, 0}));
  // At 3.4 seconds the rotation has ended the group, while the second zoom, started with it at
  // about 2, runs until about 4.
  Seconds(2.9f);
  EXPECT_EQ(Heard(), "zoomed moved a.done ");
  EXPECT_TRUE(Near(Control().RotationEuler(), {50, 90, 0}, 0.2f));
  Seconds(1);
  EXPECT_EQ(Heard(), "zoomed ") << "the second zoom outlasts its group";
  EXPECT_EQ(Control().ViewDist(), 30);
}

TEST_F(CameraQueue, AFlightIsAsSmoothInAGameThatHasBeenOpenForAMonth) {
  // At 2,592,000 seconds, or 30 days, neighbouring float values lie 0.25 apart, too coarse to time
  // single frames.
  Frames(1, 2'592'000);
  Fly("a", 600);
  for (int frame = 1; frame < 20; ++frame) {
    Frames(1);
    // The 100 units take 20 frames, hence 5 per frame.
    EXPECT_NEAR(Control().ViewPos().x, 500 + 5 * frame, 0.1);
  }
}

TEST_F(CameraQueue, AProfileWithoutBoundsHoldsNoFlight) {
  profile->useWorldBounds = false;
  profile->enableRebound = true;
  // Bounds that end at 0 would hold back a flight to 600 if they were applied.
  profile->WorldMax = Vec2(0);
  Fly("a", 600);
  Seconds(2);
  EXPECT_EQ(Control().ViewPos(), Vec3(600, 105, 500));
}

TEST_F(CameraQueue, AFlightToWhereTheViewIsGivesWayAtOnce) {
  // The target is the current x, so the group completes inside Execute.
  Fly("a", 500);
  EXPECT_EQ(Heard(), "a.done ");
  queue.Push_MoveView({500, 105, 500}, 1, -1, kLinear);
  // The move is done at once, so the zoom becomes the awaited command and the group lasts its full
  // second.
  queue.Push_Zooming_Parallel(70, 1, -1, kLinear);
  Execute("b");
  Seconds(0.5f);
  EXPECT_EQ(Heard(), "") << "the zoom is waited for in its place";
  Seconds(0.7f);
  EXPECT_EQ(Heard(), "b.done ");
}

TEST_F(CameraQueue, ALoopBehindAFlightOutlivesWhatWaitedMeanwhile) {
  queue.Push_MoveView({600, 105, 500}, 1, -1, kLinear);
  queue.Push_RotateAround(90, 1, kLinear, true);
  Execute("loop");
  Fly("b", 500);
  // A step runs while b waits, but the loop hasn't started and so isn't stopped. With b cleared
  // before the flight ends, nothing stops it later.
  Frames();
  queue.ClearCacheCommand(0);
  Seconds(2);
  EXPECT_EQ(Heard(), "b.cancelled ");
  EXPECT_TRUE(queue.HasAction());
}

TEST_F(CameraQueue, ACancelledFlightMayChooseTheNextModeAndProfile) {
  queue.Push_MoveView({600, 105, 500}, 1, -1, kLinear);
  queue.Execute(Queued, nullptr, [&] { Control().SetMode(CameraControlMode::Story); }, true);
  // Leaving the standard mode cancels the flight, whose callback sets Story inside this call; the
  // inner choice must win.
  Control().SetMode(CameraControlMode::Timeline);
  EXPECT_EQ(Control().GetMode(), CameraControlMode::Story);
  EXPECT_TRUE(Part<CameraLodComponent>().Enable()) << "as a story needs it";
  MapCamera().BindCamera(nullptr);
  EXPECT_FALSE(queue.Enable()) << "nor does another camera change that";
  Control().SetMode(CameraControlMode::StandardSlg);

  auto home = std::make_shared<CameraProfile>("home"), guide = std::make_shared<CameraProfile>("guide");
  home->terrainFlat = 3;
  guide->snapshot = CameraProfile::StateSnapshot{};
  // The snapshot turns the queue off, so applying guide cancels the flight, and the callback
  // applies home in the middle of it.
  guide->snapshot->ComponentEnable[queue.GetType().Name()] = false;
  queue.Push_MoveView({600, 105, 500}, 1, -1, kLinear);
  queue.Execute(Queued, nullptr, [&] { Part<CameraProfileComponent>().ApplyProfile(home); }, true);
  Part<CameraProfileComponent>().ApplyProfile(guide);
  EXPECT_EQ(MapCamera().CurProfile(), home.get());
  EXPECT_EQ(Control().GetController<StandardSlgCameraController>()->BaseFlat(), 3);
}

TEST_F(CameraQueue, WaitingGroupsAreTrimmedAndDisplaced) {
  // Group a runs while b to e wait. When f comes, the waiting ones are cut to three, which drops
  // b, and f makes four again.
  for (const char* name : {"a", "b", "c", "d", "e", "f"}) Fly(name, 600);
  EXPECT_EQ(Heard(), "b.cancelled ");
  EXPECT_EQ(queue.CacheCommandCount(), 4);
  EXPECT_TRUE(Fly("g", 400, StopOthers, false));
  EXPECT_EQ(Heard(), "a.cancelled c.cancelled d.cancelled e.cancelled f.cancelled ");
  // Group g was started with canInterrupt false, so h is refused but its command stays pushed.
  EXPECT_FALSE(Fly("h", 300, StopOthers));
  Seconds(1.2f);
  EXPECT_EQ(Heard(), "g.done ");
  EXPECT_TRUE(Execute("h")) << "its command stayed pushed";
  Control().SetMode(CameraControlMode::Story);
  EXPECT_EQ(Heard(), "h.cancelled ");
  EXPECT_FALSE(Fly("i", 300));
  // Executing while the queue is off dropped the command for i, so nothing is pushed and nothing
  // runs.
  EXPECT_TRUE(queue.IsCameraFire());
}

TEST_F(CameraQueue, ACallbackMayStartTheNextGroup) {
  queue.Push_MoveView({600, 105, 500}, 1, -1, kLinear);
  // Group a can't be interrupted, yet its own callback may use StopOthers, because a is no longer
  // current by then.
  queue.Execute(Queued, [this] { Fly("b", 700, StopOthers); }, Note("a.cancelled"), false);
  Seconds(2.4f);
  EXPECT_EQ(Heard(), "b.done ");
  EXPECT_EQ(Control().ViewPos().x, 700);
}

TEST_F(CameraQueue, AMoveThatWaitsForItsTilesIsVoidOnceDisplaced) {
  std::vector<Func<void>> starts;
  // The hook keeps the start functions instead of calling them, so a move stands still until the
  // test releases it.
  Facade::Camera::OnCameraStartMoving = {this, [&](const Vec3&, const Vec3&, const Func<void>& start) { starts.push_back(start); }};
  Fly("a", 600);
  Fly("b", 400, StopOthers);
  Seconds(1);
  EXPECT_EQ(Control().ViewPos().x, 500);
  starts.at(1)();
  // Group a was displaced, so its late start must not turn the view away from b's target.
  starts.at(0)();
  Seconds(1.2f);
  EXPECT_EQ(Control().ViewPos().x, 400);
  Fly("c", 600);
  queue.StopCurrent();
  starts.at(2)();
  Seconds(1.2f);
  EXPECT_EQ(Control().ViewPos().x, 400);
  EXPECT_EQ(Heard(), "a.cancelled b.done c.cancelled ");
}

TEST_F(CameraQueue, AJumpEndsTheFlight) {
  Fly("a", 600, Queued, false);
  Fly("b", 700);
  Frames();
  // The jump cancels a although it can't be interrupted, and leaves b waiting.
  Control().ResetPos({400, 105, 500});
  EXPECT_EQ(Heard(), "a.cancelled ");
  Seconds(0.5f);
  // Halfway from 400 to 700 is 550; the view is a little short of it because b starts with a later
  // step.
  EXPECT_NEAR(Control().ViewPos().x, 535, 20) << "the next sets out from there";
  EXPECT_TRUE(Fly("c", 300, StopOthers));
  EXPECT_EQ(Heard(), "b.cancelled ");
  map->UnloadBigScene();
  EXPECT_EQ(Heard(), "c.cancelled ") << "nor does it go on over the next map";
}

TEST_F(CameraQueue, ALoopGoesOnUntilAnotherGroupWaits) {
  queue.Push_RotateAround(360, 20, kLinear, true);
  Execute("loop");
  Frames(35 * 4, 0.25f);
  // At 18 degrees a second, 35 seconds give 630 degrees, or 270 after a full turn. That is also
  // past the 30-second limit, which a loop doesn't have.
  EXPECT_NEAR(Control().RotationEuler().y, 35 * 18 - 360, 0.2);
  Fly("a", 600);
  Seconds(1.5f);
  EXPECT_EQ(Heard(), "loop.done a.done ");
}

TEST_F(CameraQueue, RefusedAndEndlessGroupsComplete) {
  Fly("nan", NAN);
  EXPECT_TRUE(Logged("targetViewPos IsNan!!\n[CameraControlCommandQueueComponent.Run] hasError"));
  // A refused group still gets its complete callback, not the cancel one.
  EXPECT_EQ(Heard(), "nan.done ");

  queue.Push_Following(host::GameObject::Create("march"), nullptr, kLinear);
  queue.Execute(Queued, [] { throw std::runtime_error("oops"); }, nullptr, true);
  // These frames add up to 29.75 seconds, just under the limit; two more reach 30.25.
  Frames(119, 0.25f);
  EXPECT_TRUE(queue.HasAction());
  Frames(2, 0.25f);
  EXPECT_FALSE(queue.HasAction());
  EXPECT_TRUE(Logged(
      "TimeoutTime=30s\n[CameraControlCommandQueueComponent.Run] completeCallback exception: std::runtime_error: oops inTimeOut"));
  // Finish drops the group without clearing the controller, so the following outlasts the timeout.
  EXPECT_TRUE(queue.Controller().IsFollowingTarget());
}

}  // namespace
}  // namespace Velkin::BigSceneFx
