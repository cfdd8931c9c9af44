/*
 * Runs a camera with its follower and effects frame by frame and measures how far they move it
 * from its place of rest. The fixture lets the follower settle behind the hero first, so whatever
 * Run returns comes from the step under test. The default frame lasts an eighth of a second, from
 * which the expected values follow. The last tests exchange the engine's camera and the
 * components.
 */
#include "host/draw/Camera.h"
#include "scene/SceneTest.h"
#include "scene/cameras/BasicCameraFollowTarget.h"
#include "scene/cameras/CameraZoomComponent.h"

using namespace Velkin::Camera;
using BasicFollow::BasicCameraFollowTarget;
using Shake = CameraShakeComponent::CameraShakeType;
using Zooms = CameraZoomComponentExtensions;

namespace {

// The camera stands 10 behind its target at the origin, and looks along z.
class Cameras : public Velkin::Scenes::SceneTest {
 protected:
  Cameras() {
    follow->RotationParam({-10, 0, 0});
    follow->Follow(hero.get());
    Run(1);
  }
  // How far the effects have moved it.
  Vec3 Run(int frames, float seconds = kFrame) {
    for (int i = 0; i < frames; ++i) {
      Frames(1, seconds);
      camera.Update();
    }
    return camera.Position() - Vec3(0, 0, -10);
  }

  // Has to stand before the pointers below, which are initialised from it in the order of
  // declaration.
  VelkinImpl::Camera::VlkCamera camera{Of<CameraShakeComponent, CameraZoomComponent, BasicCameraFollowTarget,
                                          CameraSlowShakeComponent, CameraLookAtOffsetComponent>()};
  BasicCameraFollowTarget* follow = camera.GetComponent<BasicCameraFollowTarget>();
  CameraShakeComponent* shaker = camera.GetComponent<CameraShakeComponent>();
  Velkin::Scenes::EntityPtr hero = Loaded("Hero", Archetypes::DummyActorEntity());
  const host::AnimationCurve line = host::AnimationCurve::Line();
};

TEST_F(Cameras, ItFollowsRigidlyOrGlides) {
  hero->Position({4, 0, 0});
  EXPECT_TRUE(Near(Run(1), {4, 0, 0}));
  follow->ZoomOffset(2, 0.5f);
  float midway = Run(2).z;
  EXPECT_TRUE(midway < -1 && midway > -9) << midway;
  EXPECT_TRUE(Near(Run(20), {4, 0, -10}, 0.5f));
  follow->tarOffset = {20, 0, 0};
  Run(1);
  // With the zoom at 2 the camera is at (4, 0, -20) and looks at (24, 0, 0), so its direction is
  // (20, 0, 20), normalised.
  EXPECT_TRUE(Near(camera.Forward(), {0.707f, 0, 0.707f}, 0.02f));
  follow->tarOffset = {};
  follow->ZoomOffset(5, 0.5f);
  Run(2);
  follow->Follow(hero.get());
  // Following without seconds also ends the zoom's glide at once: 5 times 10 behind is 40 further
  // back than at rest.
  EXPECT_TRUE(Near(Run(1), {4, 0, -40}));
  follow->ZoomOffset(2, 2);
  EXPECT_GT(Run(1).z, -40) << "it has forgotten the way out";
  EXPECT_TRUE(Near(Run(30), {4, 0, -10}, 0.6f)) << "inwards it glides too";
}

TEST_F(Cameras, EachKindOfShakeHasItsDirection) {
  // The pull after one step from rest: the force times the step, squared.
  const float first = 1024.0f / 60 / 60;
  struct Case {
    Shake type;
    bool targetOnly;
    Vec3 moved;
  };
  for (Case one : {Case{Shake::VerticalShake, false, {0, first, 0}}, Case{Shake::HorizontalShake, false, {first, 0, 0}},
                   Case{Shake::ZoomShake, true, {0, 0, first}}, Case{Shake::VerticalShake, true, {0, 0, 0}},
                   Case{Shake::SpinShake, false, {0, 0, 0}}}) {
    shaker->StartShake(one.type, 1024, 256, 8, 1, one.targetOnly, 0);  // which ends the one before
    // A hundredth of a second is less than a step, so nothing moves yet; the second one makes 0.02
    // and lets one step through.
    EXPECT_TRUE(Near(Run(1, 0.01f), Vec3(0))) << int(one.type);
    EXPECT_TRUE(Near(Run(1, 0.01f), one.moved)) << int(one.type);
  }
  Run(10);
  EXPECT_FALSE(shaker->Enable());
}

TEST_F(Cameras, AShakeSwingsBackAndCanBeFrozen) {
  auto shake = shaker->StartShake(Shake::VerticalShake, 1024, 256, 8, 1, false, 0);
  Vec3 up = Run(1, 0.1f);
  shake.Value().Pause = true;
  // Twenty frames are 2.5 seconds, longer than the shake's life of one, which the pause holds as
  // well.
  EXPECT_TRUE(up.y > 0.5f && Near(Run(20), up));
  shake.Value().Pause = false;
  EXPECT_LT(Run(1, 0.2f).y, -0.1f);
  // Eight shakes of other groups take all the places, so the reference to the first has to notice
  // that its element is gone.
  for (int group = 1; group <= 8; ++group) shaker->StartShake(Shake::SpinShake, 1, 1, 1, 1, false, group);
  EXPECT_FALSE(shake.IsValid());
}

TEST_F(Cameras, AZoomIsUndoneOnlyByItsOwnRestore) {
  Zooms::StartZoom(&camera, line, 9, 0);
  EXPECT_TRUE(Near(Run(1), {0, 0, 9})) << "without a time it jumps";
  int older = Zooms::StartZoom(&camera, line, 1, 0.5f);
  // Half of the time is over: 9 + (1 - 9) * 0.5 = 5.
  EXPECT_TRUE(Near(Run(2), {0, 0, 5}));
  int newer = Zooms::StartZoom(&camera, line, 4, 0.25f);
  Zooms::RestoreZoom(&camera, line, 0, older, 0);
  EXPECT_TRUE(Near(Run(4), {0, 0, 4}));
  Zooms::RestoreZoom(&camera, line, 0.25f, newer, 0.25f);
  EXPECT_TRUE(Near(Run(2), {0, 0, 4}));
  // The delay took the two frames before; this one is half of the 0.25 seconds from 4 to 0.
  EXPECT_TRUE(Near(Run(1), {0, 0, 2}));
  Zooms::StartZoom(&camera, line, 102, 0.502f);
  EXPECT_TRUE(Near(Run(4), {0, 0, 102})) << "also where a frame falls just short of its end";
}

TEST_F(Cameras, SwayAndSideStepEndByThemselves) {
  auto* sway = camera.GetComponent<CameraSlowShakeComponent>();
  sway->Type = CameraSlowShakeComponent::CameraShakeType::SlowShake_Horizontal;
  sway->Enable(true);
  // Ten frames are 1.25 seconds, so the loop of one second is a quarter into its second run.
  EXPECT_TRUE(Near(Run(10), {0.25f, 0, 0}, 0.03f));
  sway->IsLoop = false;
  EXPECT_TRUE(Near(Run(8), Vec3(0)));
  auto* aside = camera.GetComponent<CameraLookAtOffsetComponent>();
  aside->MoveTo({0, 3, 0}, 0.3f);
  EXPECT_TRUE(Near(Run(10), {0, 3, 0}, 0.06f));
  aside->MoveTo({0, 1, 0}, 0.3f, true);
  EXPECT_TRUE(Near(Run(10), Vec3(0)));
}

// Ends its own shot, and the next one at once.
struct Cut : VlkCameraComponent {
  DESCRIBE_AS("Cameras.Cut", Cut, VlkCameraComponent)

 public:
  int frames = 0;
  void OnEnter() override { Enable(true); }
  // The first call retires this very component while it runs, the second one those that have just
  // replaced it. Counting afterwards touches a member, which needs the retired component to be
  // still alive.
  void Update() override {
    Camera()->RestoreCamera();
    Camera()->RestoreCamera();
    ++frames;
  }
};

TEST_F(Cameras, AComponentMayReplaceTheComponentsAgainAndAgain) {
  camera.SwitchCamera(camera.Camera(), Of<Cut>());
  Run(2);
  EXPECT_TRUE(camera.CameraController());
}

TEST_F(Cameras, BetweenScenesItHasNothingToMove) {
  host::DestroyNow(camera.Camera()->gameObject());
  EXPECT_NO_THROW(camera.Update());
}

TEST_F(Cameras, SwitchingKeepsOrReplacesTheComponents) {
  host::Camera *own = camera.Camera(), *other = host::GameObject::Create("Other")->AddComponent<host::Camera>();
  camera.SwitchCamera(other);
  Run(1);
  EXPECT_TRUE(Near(other->transform()->Position(), {0, 0, -10}));
  camera.SwitchCamera(other, Of<CameraShakeComponent>());
  EXPECT_FALSE(camera.CameraController());
  // The new archetype has no zoom component, so there is nothing to start and the number is 0.
  EXPECT_EQ(Zooms::StartZoom(&camera, line, 1, 1), 0);
  camera.RestoreCamera();
  EXPECT_EQ(camera.Camera(), own);
  EXPECT_FALSE(camera.CameraController()->Enable()) << "not started";
}

}  // namespace
