/*
 * Plays the camera modes in a running map scene: fly-overs, timelines, stories, rigs and the map's
 * own view near the ground. The tests switch modes through control, let frames pass and compare
 * the camera's place with home, where it stood at the beginning, or with a point worked out by
 * hand. Checks with no frame in between are deliberate: there the change has to count at once.
 */
#include "worldmap/view/camera/CameraControlComponent.h"

#include "game/GameState.h"
#include "host/draw/Camera.h"
#include "host/draw/light/Environment.h"
#include "host/objects/GameObject.h"
#include "host/objects/Loop.h"
#include "host/rig/VirtualCamera.h"
#include "worldmap/scene/BigSceneFx.h"
#include "worldmap/scene/Scene.h"
#include "worldmap/view/camera/CameraLodComponent.h"
#include "worldmap/view/camera/CameraPostEffectComponent.h"
#include "worldmap/view/camera/CameraProfileComponent.h"
#include "worldmap/view/camera/TouchBridgeComponent.h"
#include "worldmap/view/camera/controllers/CameraPathController.h"
#include "worldmap/view/camera/controllers/CameraStoryController.h"
#include "worldmap/view/camera/controllers/StandardSlgCameraController.h"
#include "worldmap/view/testing/ViewTest.h"

namespace Velkin::BigSceneFx {
namespace {

using host::GameObject;
using enum CameraControlMode;
using Params = CameraControlComponent;

class CameraModes : public ViewTest {
 protected:
  CameraModes()
      : ViewTest({{"rigs/Orbit.prefab", R"({"components": {"VirtualCamera": {"followOffset": [0, 3, -4], "orbitSpeed": 90}}})"}}) {}

  // The points differ in x alone and keep the camera's present rotation, so x tells how far along
  // the path the camera is.
  std::shared_ptr<CameraPath> PathThrough(std::initializer_list<float> xs, float seconds) {
    auto path = CameraPath::Get();
    for (float x : xs) path->AddPos({x, 150, 450}, Eye().transform()->Rotation());
    path->TotalTime(seconds);
    return path;
  }
  Vec3 Place() { return Eye().transform()->Position(); }

  // Taken after the base class has set up the scene and before a test moves anything.
  Vec3 home = Place();
  CameraControlComponent& control = Control();
};

TEST_F(CameraModes, AFlyOverEndsBackInThePlayersHands) {
  // Runs when the path ends, so Place is the camera's last point on it. The view point lies 40
  // straight ahead, which gives the distance of 40 checked below.
  Func<void> back = [&] { control.SetMode(StandardSlg, Params::SlgModeParams{Place() + Eye().transform()->Forward() * 40.0f}); };
  control.SetMode(Path, Params::PathModeParams{PathThrough({0, 100, 400}, 4), back});
  Seconds(0.5f);
  // Progress goes by length, not by point: 400 in 4 seconds is 100 a second, so 50 after half a
  // second. Equal time for both stretches would give 25.
  EXPECT_NEAR(Place().x, 50, 0.1);
  Seconds(2);
  EXPECT_NEAR(Place().x, 250, 0.1);
  EXPECT_NEAR(map->Active->currentKnow.ScreenCenterGroundPos.x, 250, 0.1) << "the map knows where one looks";
  // About 1.5 seconds of the path are left, so these frames run across its end and into the map's
  // mode.
  for (int i = 0; i < 40; ++i) {
    float before = Place().x;
    Frames();
    ASSERT_NEAR(Place().x, before, 6) << "it must not jump at the hand-over";
  }
  EXPECT_EQ(control.GetMode(), StandardSlg);
  EXPECT_NEAR(control.ViewDist(), 40, 0.01);
}

TEST_F(CameraModes, APathMayStartTheNext) {
  auto* player = control.GetController<CameraPathController>();
  auto eased = PathThrough({0, 100}, 1);
  eased->lerpCurve = {{{0, 0}, {1, 1}}};
  // The callback starts the second path from within the update of the first. The mode stays Path,
  // so SetPath is enough.
  control.SetMode(Path, Params::PathModeParams{PathThrough({7, 7}, 1), [&] { player->SetPath(eased, Note("second")); }});
  Frames();
  EXPECT_EQ(Place().x, 7) << "a path without length ends at once";
  Seconds(0.25f);
  // The curve is flat at both ends: a quarter of the time gives 3/16 - 2/64 = 0.15625 of the 100.
  EXPECT_NEAR(Place().x, 15.625, 0.1);
  Seconds(1);
  EXPECT_EQ(Place().x, 100);
  EXPECT_EQ(Heard(), "second ");
  eased->Recycle();
  // Twice on purpose: a pool that took it in twice would also hand it out twice, and two fly-overs
  // would share one path.
  eased->Recycle();
  EXPECT_TRUE(CameraPath::Get()->lerpCurve.keys.empty()) << "the next path isn't eased";
  EXPECT_NE(CameraPath::Get(), eased) << "nor does it serve two";

  player->SetPath(std::make_shared<CameraPath>(), nullptr);
  EXPECT_TRUE(Logged("SetPath Invalid Param!"));
  control.SetMode(StandardSlg);
  Frames();
  EXPECT_TRUE(Near(Place(), home));
  control.SetMode(Path);
  EXPECT_TRUE(Logged("invalid PathModeParams!"));
  auto& hands = *control.GetController<StandardSlgCameraController>();
  // Taken away here so that the next map can show that it gives them back.
  hands.CanClick(false);
  hands.CanDrag(false);
  hands.CanZoom(false);
  map->UnloadBigScene();
  Enter();
  EXPECT_TRUE(control.GetMode() == StandardSlg && hands.CanClick() && hands.CanDrag() && hands.CanZoom())
      << "the next map is in the player's hands";
}

TEST_F(CameraModes, ATimelineLendsItsCamera) {
  auto* other = GameObject::Create("other")->AddComponent<host::Camera>();
  other->FieldOfView(70);
  other->FarClip(33);
  float far = Eye().FarClip();
  control.SetMode(Timeline, Params::TimelineModeParams{other});
  EXPECT_FALSE(other->Enabled());
  EXPECT_EQ(Eye().FarClip(), 33);
  other->transform()->Position({1, 2, 3});
  Frames();
  EXPECT_EQ(Place(), Vec3(1, 2, 3));
  // Moves the lens after the frame's update has placed the camera, so only LateUpdate can still
  // catch it.
  host::Loop::Animate() += {other, [&] { other->transform()->Position({4, 2, 3}); }};
  // A rig is present, but the brain on the lens is off, so the lens's own transform has to count.
  GameObject::Create("rig")->AddComponent<host::VirtualCamera>();
  other->gameObject()->AddComponent<host::RigBrain>()->Enabled(false);
  Frames();
  EXPECT_EQ(Place(), Vec3(4, 2, 3)) << "in the same frame";
  control.SetMode(StandardSlg);
  // No frame has passed since the switch. The far clip is already the map's again, while the field
  // of view is still the lens's 70.
  EXPECT_NEAR(control.RotationEuler().x, 50, 0.01) << "at once: the view may be saved now";
  EXPECT_EQ(Eye().FarClip(), far);
  EXPECT_EQ(Eye().FieldOfView(), 70);
}

TEST_F(CameraModes, ATimelineIsSeenThroughItsLensAndTheMapThroughItsOwn) {
  // A curve with a single key gives 25 at any distance.
  profile->lodProfile->CameraFOVCurve = {{{0, 25}}};
  auto* other = GameObject::Create("other")->AddComponent<host::Camera>();
  other->FieldOfView(70);
  other->transform()->Position({1, 2, 3});
  control.SetMode(Timeline, Params::TimelineModeParams{other});
  Frames(2);
  EXPECT_EQ(Eye().FieldOfView(), 70);
  profile->lodProfile->LinearFogStartCurve = profile->lodProfile->LinearFogEndCurve = {{{0, 77}}};
  Part<CameraPostEffectComponent>().ForceUpdateOnce = true;
  Frames();
  EXPECT_EQ(host::Environment::Current().fogEndDistance, 77) << "the fog is the map's";
  // It ends after this frame's camera was placed.
  host::Loop::Animate() += {other, [&] { control.SetMode(StandardSlg); }};
  Frames();
  EXPECT_TRUE(Near(Place(), home));
  EXPECT_EQ(Eye().FieldOfView(), 25);
}

TEST_F(CameraModes, AStoryAsksForTheGroundAndHearsNoTouches) {
  auto* story = control.GetController<CameraStoryController>();
  Vec3 ground;
  EXPECT_FALSE(story->GetScreenCenterGroundPos(ground));
  control.SetMode(Story);
  EXPECT_FALSE(Part<TouchBridgeComponent>().ActOnSingleTouchBegin);
  Frames();
  ASSERT_TRUE(story->GetScreenCenterGroundPos(ground));
  EXPECT_TRUE(Near(ground, kStart, 0.5f));

  // Moves the camera behind the component's back; the way home must not depend on the component
  // having noticed.
  Eye().transform()->Position({1, 2, 3});
  control.SetMode(StandardSlg);
  Frames();
  EXPECT_TRUE(Near(Place(), home)) << "the story had moved the camera itself";
}

TEST_F(CameraModes, AStoryKeepsTheCameraWhereItJumped) {
  // Seen at 60 degrees from 20 away, the camera stands 20 * sin 60 = 17.32 above the point and 20
  // * cos 60 = 10 behind it, so z is 490.
  control.ResetPos({600, 105, 500}, 20, host::FromEuler({60, 0, 0}));
  for (float x : {600.0f, 700.0f}) {
    control.SetMode(Story);
    Frames();
    EXPECT_TRUE(Near(Place(), {x, 105 + 20 * std::sin(glm::radians(60.0f)), 490}));
    control.SetMode(StandardSlg);
    // The second round begins its story right after this jump, with no frame between. Only the
    // position is named, so distance and rotation have to stay.
    control.ResetPos({700, 105, 500});
  }
}

TEST_F(CameraModes, ARigOrbitsItsTargetAndLeavesNothingBehind) {
  GameObject* castle = GameObject::Create("castle");
  castle->transform()->Position(kStart);
  Params::CameraRigModeParams rig{
      .resName = "Orbit.prefab", .followTarget = castle, .lookAtTarget = castle, .maxDistanceOffset = 2};
  control.SetMode(CameraRig, rig);
  EXPECT_TRUE(Near(Place(), kStart + Vec3(0, 3, -4))) << "at once";
  Seconds(1);
  // At 90 degrees a second the offset (0, 3, -4) has turned to (-4, 3, 0). The way back to the
  // target is (4, -3, 0) over its length of 5, which is the forward direction below.
  EXPECT_TRUE(Near(Place(), kStart + Vec3(-4, 3, 0)));
  EXPECT_TRUE(Near(Eye().transform()->Forward(), {0.8f, -0.6f, 0}));
  host::VirtualCamera::Active()->orbitSpeed = 0;
  Part<TouchBridgeComponent>().OnScrollWheelZoomed(0, 0, 0, -5000);
  Seconds(1);
  // The offset is 5 long and maxDistanceOffset adds 2; the huge scroll must stop there.
  EXPECT_NEAR(control.ViewDist(), 7, 0.01);

  control.SetMode(StandardSlg);
  Frames();
  EXPECT_TRUE(Near(Place(), home));
  EXPECT_FALSE(host::VirtualCamera::Active() || GameObject::Find("CameraRigLookAtClone") || Eye().GetComponent<host::RigBrain>());

  // The capsule's middle is 100 away from the target, so the camera can't stay with the castle.
  rig.centerPos = kStart + Vec3(100, 0, 0);
  rig.radius = 8;
  control.SetMode(CameraRig, rig);
  Frames();
  EXPECT_NEAR(Place().x, 590, 0.5) << "kept inside its capsule";
  // Leaving for no mode must clean up as well. It is also needed before the next rig, since
  // SetMode ignores the mode it already has.
  control.SetMode(None);
  EXPECT_FALSE(GameObject::Find("CameraRigConfinerObj"));
  rig.resName = "Missing.prefab";
  control.SetMode(CameraRig, rig);
  Frames();
  EXPECT_TRUE(Logged("Missing.prefab"));
}

TEST_F(CameraModes, ALowCameraKeepsAboveTheGroundAndFindsItsFlat) {
  SlgGame::GameState::HomeState(SlgGame::EHomeState::OutHome);
  // Looking almost straight down from a view point at 100, the camera's height is about 100 plus
  // the distance. Below 105.1 it is lifted: 3 would give 103, while 5.5 stays at 105.5. The 60
  // after the 3 shows that a lift doesn't linger.
  const float cases[][2] = {{5.05f, 105.1f}, {3, 105.1f}, {60, 160}, {5.5f, 105.5f}, {10, 110}};
  for (auto [dist, height] : cases) {
    control.ResetPos({500, 100, 500}, dist, host::FromEuler({89, 0, 0}));
    Frames();
    EXPECT_NEAR(Place().y, height, 0.02) << dist;
  }
  control.ResetPos({500, 100, 500}, 3);
  Frames();
  control.SetMode(Story);
  Frames();
  EXPECT_NEAR(Place().y, 105.1f, 0.005) << "a story begins where the camera is";
  control.SetMode(Path, Params::PathModeParams{PathThrough({0, 100}, 4), nullptr});
  Frames();
  EXPECT_EQ(Place().y, 150) << "a fly-over keeps to its path";
  control.SetMode(StandardSlg);

  // Each jump puts the view point back to 100, below the ground, so the second round shows that
  // the flat is found anew and not just once.
  for (const char* turn : {"at first", "after a jump"}) {
    control.ResetPos({500, 100, 500}, 10);
    Part<TouchBridgeComponent>().OnScrollWheelZoomed(640, 360, 0, 1);
    Seconds(2);
    EXPECT_NEAR(control.ViewPos().y, 105, 0.1) << turn;
    EXPECT_EQ(control.GetController<StandardSlgCameraController>()->CurFlat(), control.ViewPos().y);
  }

  auto town = std::make_shared<CameraProfile>(*profile);
  town->isBigSceneProfile = false;
  for (const auto& [scene, height] : {std::pair(town, 103.0f), std::pair(profile, 105.1f)}) {
    // The profile comes while the timeline has the height controller off, and must still count
    // once the map's mode is back. The town leaves the camera at 100 + 3, the big scene lifts it
    // to 105.1.
    control.SetMode(Timeline);
    Part<CameraProfileComponent>().ApplyProfile(scene);
    control.SetMode(StandardSlg);
    control.ResetPos({500, 100, 500}, 3, host::FromEuler({89, 0, 0}));
    Frames();
    EXPECT_NEAR(Place().y, height, 0.005);
  }
}

}  // namespace
}  // namespace Velkin::BigSceneFx
