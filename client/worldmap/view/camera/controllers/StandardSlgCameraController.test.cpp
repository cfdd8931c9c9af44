/*
 * Drives the camera controller through touch events, its own Start calls and the command queue,
 * runs frames in between, then checks the centre, distance and angle of the view. Touch events
 * only record what the finger did, so a test sees their effect after the next Frames(). The
 * expected numbers rest on a default frame of 0.05 seconds and a starting distance of 50. The
 * entries of most case tables share one camera, so an entry starts where the one before it ended,
 * and their order matters.
 */
#include "worldmap/view/camera/controllers/StandardSlgCameraController.h"

#include "facade/Audio.h"
#include "host/draw/Camera.h"
#include "host/objects/GameObject.h"
#include "render/camera/CameraMgr.h"
#include "worldmap/view/camera/CameraControlCommandQueueComponent.h"
#include "worldmap/view/camera/CameraControlComponent.h"
#include "worldmap/view/camera/CameraProfileComponent.h"
#include "worldmap/view/camera/Facade.h"
#include "worldmap/view/camera/TouchBridgeComponent.h"
#include "worldmap/view/testing/ViewTest.h"

namespace Velkin::BigSceneFx {
namespace {

constexpr auto kLinear = Interpolation::Method::Linear;

class StandardCamera : public ViewTest {
 protected:
  // From the middle of the screen, 40 pixels to the right and 10 up in each frame. The finger stays down.
  void Drag(int steps) {
    // The move with i = 0 lies on the starting point and only takes hold of the ground. Drag(5)
    // therefore runs six frames and ends at (840, 410), while Drag(0) is a grip without any
    // movement.
    touch.OnSingleTouchBegin(640, 360);
    for (int i = 0; i <= steps; ++i) {
      touch.OnSingleTouchMoved(640 + 40 * i, 360 + 10 * i);
      Frames();
    }
  }
  void Lift() { touch.OnSingleTouchEnd(0, 0, true); }
  void Wheel(float distance) {
    // The factor -100 cancels the scaling in the handler, so on the world map Wheel(-5) takes 5
    // off the distance. In the inner city the same step counts 50 times as much.
    touch.OnScrollWheelZoomed(640, 360, 0, distance * -100);
    Frames();
  }
  Vec3 View() { return Control().ViewPos(); }

  TouchBridgeComponent& touch = Part<TouchBridgeComponent>();
  StandardSlgCameraController& camera = *Control().GetController<StandardSlgCameraController>();
};

TEST_F(StandardCamera, TheGroundStaysUnderTheFingerAndGlidesOn) {
  Drag(5);
  EXPECT_TRUE(Near(camera.GetTouchPlanePos(840, 410), kStart));
  // This stray move has to be replaced by the next one, not added to it: both offsets are measured
  // from the same ground point, and no frame runs between them.
  touch.OnSingleTouchMoved(0, 0);
  touch.OnSingleTouchMoved(840, 410);
  Frames();
  EXPECT_TRUE(Near(camera.GetTouchPlanePos(840, 410), kStart)) << "the later of two moves in a frame counts";

  Drag(5);
  Lift();
  Vec3 released = View();
  Frames();
  Vec3 speed = Control().Context().ReleaseSpeed;
  // The finger went right, so the view went left, and the glide goes on that way.
  EXPECT_LT(speed.x, -10);
  // One frame after the lift the speed has decayed by exp(-2 * 0.05), and the glide covers that
  // speed times the 0.05 seconds of the frame.
  EXPECT_TRUE(Near(View() - released, speed * std::exp(-0.1f) * 0.05f, 0.001f));
  // With the frame above, more than two seconds have passed since the lift, which is where inertia
  // is cut off whatever speed is left.
  Seconds(2);
  EXPECT_FALSE(Control().Context().IsTouchInerital);
}

TEST_F(StandardCamera, AFlingIsAsFastAsTheFingerHoweverLongTheFramesAre) {
  // Each list holds frame lengths, and the finger moves in proportion to them. In the second list
  // the frame of 0.5 seconds yields one sample of 500 pixels. It is the oldest one still inside
  // the 0.1 second window at the lift, so its length is left out, and the two later samples give
  // 40 pixels in 0.04 seconds, again 1000 a second.
  const std::vector<float> cases[] = {
      {0.02f, 0.02f, 0.02f, 0.02f, 0.02f, 0.02f},       {0.02f, 0.02f, 0.5f, 0.02f, 0.02f, 0.02f},  // the game stood still
      {0.02f, 0.02f, 0.08f, 0.005f, 0.005f, 0.08f},                                                 // and at the end
      {0.016f, 0.033f, 0.016f, 0.033f, 0.016f, 0.033f}, {0.05f, 0.07f, 0.02f},
  };
  for (const auto& frames : cases) {
    Control().ResetPos(kStart);
    Frames();
    touch.OnSingleTouchBegin(300, 360);
    float at = 300;  // 1000 pixels a second
    for (float seconds : frames) {
      touch.OnSingleTouchMoved(int(std::lround(at)), 360);
      Frames(1, seconds);
      at += 1000 * seconds;
    }
    Lift();
    Frames();
    // At this distance and pitch, 1000 pixels a second come to about 24.5 units of ground a
    // second, or roughly 0.0245 units per pixel.
    EXPECT_NEAR(glm::length(Control().Context().ReleaseSpeed), 24.5f, 0.5f) << frames.size() << " frames, the third " << frames[2];
  }
}

TEST_F(StandardCamera, SomeTouchesLeaveTheViewAtRest) {
  // Each entry meets another guard. A tap leaves no samples, and a hold of 0.2 seconds outlasts
  // the 0.1 second window. A new touch clears the old glide, and a pinch counts as touching.
  // Without a frame between touch and lift there is no time to divide by, and with dragging off no
  // move is recorded.
  const std::pair<const char*, std::function<void()>> cases[] = {
      {"a tap",
       [&] {
         touch.OnSingleTouchBegin(640, 360);
         Frames();
         Lift();
       }},
      {"held before lifting",
       [&] {
         Drag(3);
         Seconds(0.2f);
         Lift();
       }},
      {"caught again",
       [&] {
         Drag(3);
         Lift();
         touch.OnSingleTouchBegin(1, 1);
         Lift();
       }},
      {"a pinch begins",
       [&] {
         Drag(3);
         Lift();
         touch.OnTouchZoomBegin(1, 1);
       }},
      {"all in one instant",
       [&] {
         touch.OnSingleTouchBegin(640, 360);
         touch.OnSingleTouchMoved(600, 360);
         touch.OnSingleTouchMoved(500, 360);
         Lift();
       }},
      {"dragging is off",
       [&] {
         camera.CanDrag(false);
         Drag(3);
         Lift();
       }},
  };
  for (auto& [name, play] : cases) {
    play();
    // This frame applies offsets that are still pending, such as those of the instant drag, so the
    // view is only taken as resting after it.
    Frames();
    Vec3 rest = View();
    Frames(3);
    EXPECT_EQ(View(), rest) << name;
  }
}

TEST_F(StandardCamera, AJumpLandsWhereItShouldInTheMidstOfAGesture) {
  Drag(2);
  // This move, the wheel and the moving ground are all still pending when ResetPos is called. None
  // of them may add to the new position or distance, hence the exact comparisons.
  touch.OnSingleTouchMoved(900, 500);
  touch.OnScrollWheelZoomed(640, 360, 0, 500);
  camera.StartFlatMoving(110);
  Control().ResetPos({600, 105, 500}, 50);
  Frames();
  EXPECT_EQ(View(), Vec3(600, 105, 500));
  EXPECT_EQ(Control().ViewDist(), 50);
}

TEST_F(StandardCamera, TheViewSpringsBackFromBeyondTheEdge) {
  Facade::Camera::OnCameraRebounding += Note("rebound");
  Control().ResetPos({1, 105, 500});
  Frames();
  Drag(5);
  // Without rebound the edge is hard: the drag would carry the view past 0, and it stops there.
  EXPECT_EQ(View().x, 0);

  profile->enableRebound = true;
  profile->maxReboundRange = Vec2(2);
  profile->reboundTime = 0.2f;
  Drag(5);
  // With rebound the finger may pull the view beyond the edge, but no further than
  // maxReboundRange.
  EXPECT_EQ(View().x, -2);
  Lift();
  Frames(3);  // inertia has the first
  // Two frames of 0.05 seconds are half of the reboundTime of 0.2, so half of the 2 units has been
  // won back.
  EXPECT_NEAR(View().x, -1, 0.01);
  Frames(4);
  EXPECT_EQ(View().x, 0);
  EXPECT_EQ(Heard(), "rebound ");

  Drag(5);
  // The lift happens while another mode is in control, so the spring back has to start once this
  // controller takes over again.
  Control().SetMode(CameraControlMode::Story);
  Lift();
  Control().SetMode(CameraControlMode::StandardSlg);
  Seconds(0.3f);
  EXPECT_EQ(View().x, 0) << "though the finger was lifted during a story";
}

TEST_F(StandardCamera, TheMapDoesntHopUnderAFingerWhileTheGroundRises) {
  camera.StartFlatMoving(108);
  Drag(0);
  // The finger only trembles by one pixel while the ground eases up to 108. If the grip were not
  // renewed as the plane rises, the point under the finger would slide and the view would be
  // pushed along z.
  for (int i = 0; i < 40; ++i) {
    Vec3 before = View();
    touch.OnSingleTouchMoved(640 + i % 2, 360);
    Frames();
    ASSERT_LT(View().z, before.z + 0.01f) << i;
  }
  EXPECT_EQ(camera.CurFlat(), 108);
}

TEST_F(StandardCamera, AFingerThatDragsOnDoesntShakeWhatAScriptShows) {
  host::GameObject* march = host::GameObject::Create("march");
  march->transform()->Position({600, 105, 500});
  const std::pair<const char*, std::function<void()>> cases[] = {
      {"a flight", [&] { camera.StartMoveView({600, 105, 500}, 1, nullptr, true, kLinear, nullptr); }},
      {"a zoom", [&] { camera.StartZooming(90, 1, nullptr, -1, kLinear, nullptr); }},
      {"a march", [&] { camera.StartFollowing(march, nullptr, kLinear, 0, false); }},
  };
  // Drag(3) leaves the finger at (760, 390). It then creeps left by 2 pixels a frame while the
  // scripted motion has the view.
  for (auto& [name, start] : cases) {
    Drag(3);
    start();
    Frames();
    for (int i = 0; i < 30; ++i) {
      float before = View().x;
      touch.OnSingleTouchMoved(760 - 2 * i, 390);
      Frames();
      // The view may neither fall back nor leap. A drag that worked against the script would show
      // as a step backwards in x.
      ASSERT_TRUE(View().x > before - 0.01f && View().x < before + 6) << name << i;
    }
  }
}

TEST_F(StandardCamera, AFingerTakesHoldAnewWhereTheCameraHasMovedMeanwhile) {
  const std::pair<const char*, std::function<void()>> cases[] = {
      {"a turn",
       [&] {
         camera.StartRotateAround(270, 0.2f, nullptr, kLinear, false);
         Seconds(0.3f);
       }},
      {"the wheel", [&] { Wheel(30); }},
      {"a jump",
       [&] {
         camera.SetViewPosImmediately({600, 105, 500}, true);
         Frames();
       }},
      {"another distance",
       [&] {
         camera.ResetDist(30);
         Frames();
       }},
      {"another lens", [&] { Eye().FieldOfView(60); }},
      {"a story",
       [&] {
         // This offset is still pending when the mode changes. It must not be applied after the
         // return, where the view is measured.
         touch.OnSingleTouchMoved(700, 460);
         Control().SetMode(CameraControlMode::Story);
         Control().SetMode(CameraControlMode::StandardSlg);
       }},
      {"narrower limits",
       [&] {
         profile->maxDist = 20;
         Frames();
       }},
      {"a guide who forbade it for a while",
       [&] {
         // The finger is at 600 when dragging is forbidden and at 1040 when it is allowed again.
         // Were the old grip kept, the next move would drag the map by those 440 pixels at once.
         touch.OnSingleTouchMoved(600, 460);
         Frames();
         camera.CanDrag(false);
         touch.OnSingleTouchMoved(1040, 460);
         camera.CanDrag(true);
       }},
  };
  for (auto& [name, move] : cases) {
    Drag(10);
    move();
    Vec3 before = View();
    // The first of these moves may only take a new grip, and the second drags by a single pixel,
    // which is why a tolerance of 0.1 is enough. A stale grip would carry over the whole change
    // made by the entry.
    for (int x : {1041, 1042}) {
      touch.OnSingleTouchMoved(x, 460);
      Frames();
    }
    EXPECT_TRUE(Near(View(), before, 0.1f)) << name;
  }
}

TEST_F(StandardCamera, FingersTouchTheGroundWhereverTheViewWasLed) {
  // Reports a height of 103 while the flight is sent to 100, so the checks below can tell whether
  // the ground followed the moving target or the fixed one.
  struct Walker : IPosition {
    bool GetUpdatePosition(Vec3& position) override {
      position = {600, 103, 500};
      return true;
    }
  };
  host::GameObject* march = host::GameObject::Create("march");
  march->transform()->Position(kStart);
  auto fly = [&](std::shared_ptr<IPosition> to) { camera.StartMoveView({600, 100, 500}, 1, nullptr, true, kLinear, to); };
  const std::pair<const char*, std::function<void()>> cases[] = {
      {"a flight cut short",
       [&] {
         fly(nullptr);
         Seconds(0.5f);
         camera.ClearAllState();
       }},
      {"a march",
       [&] {
         fly(nullptr);
         Frames();
         camera.StartFollowing(march, nullptr, kLinear, 0, false);
         Frames();
       }},
      {"a flight after what moves",
       [&] {
         camera.ClearAllState();
         fly(std::make_shared<Walker>());
         Seconds(1.1f);
       }},
      {"a zoom after it",
       [&] {
         camera.StartZooming(20, 1, nullptr, -1, kLinear, std::make_shared<Walker>());
         Seconds(0.5f);
       }},
  };
  for (auto& [name, lead] : cases) {
    // Puts the ground plane well below the view, so that an entry passes only if its motion brings
    // the plane along.
    camera.SetCurFlat(100);
    lead();
    // Finger positions are found on the plane at CurFlat. If it stayed at 100 while the view was
    // higher, a drag would measure its offsets on the wrong ground.
    EXPECT_TRUE(View().y > 102 && camera.CurFlat() == View().y) << name;
  }
}

TEST_F(StandardCamera, TheInnerCityIsDraggedInXAndY) {
  // This switch is static and outlives the fixture, so it has to be set back at the end, or later
  // tests would run with the axes of the inner city.
  SlgGame::CameraMgr::IsInnerCityCamera(true);
  Control().ResetPos({50, 50, 0}, 20, host::FromEuler({1, 0, 0}));
  Frames();
  Drag(3);
  EXPECT_LT(View().x, 49);
  EXPECT_LT(View().y, 49.8f);
  EXPECT_EQ(View().z, 0);
  // The step of 0.1 counts 50 times here, so the distance grows by 5, from 20 to 25.
  Wheel(0.1f);
  EXPECT_NEAR(Control().ViewDist(), 25, 0.01);
  SlgGame::CameraMgr::IsInnerCityCamera(false);
}

TEST_F(StandardCamera, ZoomStaysWithinItsLimits) {
  SlgGame::Facade::Audio::SetListenerPosition += Note<const Vec3&, float>("listener");
  profile->minDist = 10;
  profile->reboundDistMin = 2;
  profile->maxDist = 100;
  profile->reboundDistMax = 20;
  // The steps add up: 50 - 5 is 45, then the floor is 10 - 2 = 8, then NaN leaves the 8 as it was,
  // and at last the ceiling is 100 + 20 = 120.
  const float cases[][2] = {{-5, 45}, {-100, 8}, {NAN, 8}, {500, 120}};
  for (auto [step, distance] : cases) {
    Wheel(step);
    EXPECT_NEAR(Control().ViewDist(), distance, 1e-3) << step;
  }
  Frames(3);
  // Seven frames have run but the distance changed in only three of them, to 45, 8 and 120, and
  // the listener is moved only then.
  EXPECT_EQ(Heard(), "listener listener listener ");
  EXPECT_TRUE(camera.DoUpdateZoomRebound());
  // One step covers 3 * 0.05 = 15 percent of the way from 120 back to maxDist, 100, which is 3
  // units.
  EXPECT_NEAR(camera.CurViewDistance(), 117, 1e-3);

  camera.StartZooming(50, 1, nullptr, 95, kLinear, nullptr);
  // The wheel is turned in the midst of a timed zoom and must not shift where it ends.
  Wheel(-30);
  Seconds(1);
  // A distance of 50 was asked for a plane at 95, and the ground is at 105. At a pitch of 50
  // degrees the 10 units of height shorten the line of sight by about 13.05, to about 36.95.
  EXPECT_NEAR(Control().ViewDist(), 50 - 10 / std::sin(glm::radians(50.0f)), 1e-3) << "meant for lower ground";

  Heard();
  Control().SetMode(CameraControlMode::Story);
  Frames(2);
  Control().SetMode(CameraControlMode::StandardSlg);
  Frames(2);
  EXPECT_EQ(Heard(), "listener ") << "a story took it along";
}

TEST_F(StandardCamera, ItNeverRestsInTheProhibitedBand) {
  profile->EnableProhibitAreaZooming = true;
  Part<CameraProfileComponent>().ApplyProfile(profile);
  camera.SetZoomingProhibitArea(60, 90, 55, 95, 0.5f);
  // The wheel reaches 65, inside the band from 60 to 90 and on the way out, so the camera is
  // carried on to 95. From there a step of -10 gives 85 on the way in, and it ends at 55.
  Wheel(15);
  Seconds(1);
  EXPECT_EQ(Control().ViewDist(), 95);
  Wheel(-10);
  Seconds(1);
  EXPECT_EQ(Control().ViewDist(), 55);

  auto& queue = Part<CameraControlCommandQueueComponent>();
  for (float x : {600.0f, 700.0f}) {
    queue.Push_MoveView({x, 105, 500}, 1, -1, kLinear);
    queue.Execute(CameraActionPlayMode::Queued, Note("done"), Note("cancelled"), true);
  }
  // Both queued moves are still to be played. The zoom out of the band has to run beside them,
  // neither waiting for them nor cancelling one.
  Wheel(10);
  Seconds(3);
  EXPECT_EQ(Heard(), "done done ");
  EXPECT_EQ(Control().ViewDist(), 95);

  queue.Push_Following(host::GameObject::Create("march"), nullptr, kLinear);
  queue.Execute(CameraActionPlayMode::StopOthers, nullptr, nullptr, true);
  Wheel(-10);
  Seconds(1);
  EXPECT_EQ(Control().ViewDist(), 55) << "also while it follows";
  queue.StopCurrent();
  queue.Push_MoveView(kStart, 1, -1, kLinear);
  EXPECT_TRUE(queue.Execute(CameraActionPlayMode::StopOthers, nullptr, nullptr, true)) << "who is called home at once goes";
}

TEST_F(StandardCamera, TurnsTakeTheShortWayRound) {
  touch.OnTwoTouchRotate(120);
  Frames();
  EXPECT_NEAR(camera.GetCurrentRotateAroundDegreeIn360(), 300, 0.01);
  // From 300 to 30 the way leads up through 360, so half of it is 345. Then -60 means 300, reached
  // downwards from 30, again by way of 345. 1000 comes down to 280, and half way from 300 is 290.
  const float cases[][2] = {{30, 345}, {-60, 345}, {1000, 290}};
  for (auto [target, halfWay] : cases) {
    camera.StartRotateAround(target, 1, Note("turned"), kLinear, false);
    Seconds(0.5f);
    EXPECT_NEAR(camera.GetCurrentRotateAroundDegreeIn360(), halfWay, 0.1) << target;
    Seconds(0.6f);
    EXPECT_EQ(Heard(), "turned ");
  }
  // Whatever the angle, the point 50 units ahead of the eye is still the centre: the camera
  // circles the view and does not turn on the spot.
  EXPECT_TRUE(Near(Eye().transform()->Position() + Eye().transform()->Forward() * 50.0f, kStart));

  camera.StartRotateAround(100, 0, nullptr, kLinear, false);
  Frames();
  camera.StartRotateAround(360, 20, nullptr, kLinear, true);
  Seconds(1);
  // A target of 360 in 20 seconds makes 18 degrees a second, so one second takes the camera from
  // 100 to 118.
  EXPECT_NEAR(camera.GetCurrentRotateAroundDegreeIn360(), 118, 1) << "a loop has its pace wherever it starts";
}

TEST_F(StandardCamera, ATwistEndsACircleButNoTurn) {
  auto& queue = Part<CameraControlCommandQueueComponent>();
  queue.Push_RotateAround(90, 5, kLinear, false);
  queue.Execute(CameraActionPlayMode::Queued, Note("circled"), nullptr, false);
  Frames();
  // The queue learns that its circle is over from the callback, so a twist has to complete the
  // circle and not merely overwrite it.
  touch.OnTwoTouchRotate(10);
  Frames(2);
  EXPECT_EQ(Heard(), "circled ");
  camera.StartNormalRotate({50, 90, 0}, 1, nullptr, kLinear);
  Frames();
  // While a normal turn runs the twist is dropped, so the turn still ends at exactly 90.
  touch.OnTwoTouchRotate(10);
  Seconds(1.2f);
  EXPECT_NEAR(camera.CurRotationEuler().y, 90, 0.01);
}

TEST_F(StandardCamera, MovesAndZoomsKeepUpWithWhatMoves) {
  struct Walker : IPosition {
    Vec3 at{600, 105, 500};
    bool GetUpdatePosition(Vec3& position) override {
      position = at;
      return true;
    }
  };
  auto walker = std::make_shared<Walker>();
  camera.StartMoveView(walker->at, 1, nullptr, true, kLinear, walker);
  Seconds(0.5f);
  // The goal moves at half time. The flight still lands on it when its second is over, and does
  // not end at the position given at the start.
  walker->at = {700, 105, 600};
  Seconds(0.6f);
  EXPECT_EQ(View(), walker->at);
  camera.StartZooming(20, 1, nullptr, -1, kLinear, walker);
  walker->at.x = 710;
  Frames();
  EXPECT_EQ(View(), walker->at);
  camera.ClearAllState();

  host::GameObject* march = host::GameObject::Create("march");
  march->transform()->Position({720, 105, 600});
  camera.StartFollowing(march, Note("lost"), kLinear, 0.5f, true);
  Frames(2);
  // The gap of 10 is halved in each of the two frames: from 710 to 715, then to 717.5.
  EXPECT_EQ(View().x, 717.5f);
  march->SetActive(false);
  Frames(2);
  EXPECT_EQ(Heard(), "lost ");
  EXPECT_FALSE(camera.StartFollowing(nullptr, nullptr, kLinear, 0, false));
}

TEST_F(StandardCamera, AMotionStartedByItsPredecessorCallsBackTooUnlessCleared) {
  // Raised for each motion so that none starts at its own goal. StartRotateAround, for one, would
  // then call back at once without moving.
  float n = 0;
  const std::function<void(Func<void>)> motions[] = {
      [&](Func<void> then) { camera.StartMoveView(kStart + ++n, 0.1f, then, true, kLinear, nullptr); },
      [&](Func<void> then) { camera.StartZooming(++n, 0.1f, then, -1, kLinear, nullptr); },
      [&](Func<void> then) { camera.StartNormalRotate({50, ++n, 0}, 0.1f, then, kLinear); },
      [&](Func<void> then) { camera.StartRotateAround(++n, 0.1f, then, kLinear, false); },
      [&](Func<void> then) {
        host::GameObject* target = host::GameObject::Create("target");
        camera.StartFollowing(target, then, kLinear, 0, false);
        host::Destroy(target, 0.1f);
      }};
  for (auto& start : motions) {
    // The second motion starts inside the callback of the first. It is heard only if the first has
    // let go of its state before calling, since otherwise its cleanup would wipe the new callback.
    start([&] { start(Note("second")); });
    Seconds(0.6f);
    start(Note("cleared"));
    // Clearing drops the callback along with the motion, so "cleared" must not be heard in the
    // frames that follow.
    camera.ClearAllState();
    Seconds(0.3f);
    EXPECT_EQ(Heard(), "second ") << n;
  }
}

}  // namespace
}  // namespace Velkin::BigSceneFx
