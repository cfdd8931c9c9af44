/*
 * Checks the camera components and the managers behind them by running frames in a small scene and
 * comparing positions, flags and shader globals with worked-out values. The fixture supplies a
 * camera for the screens, one for the map and a started CameraMgr; the tests then reach the
 * cameras through the static calls of Cam. Pass lets time go by, so the expected numbers depend on
 * the steps it is given. Several tests also change shared state such as QualityMod, RenderQuality
 * or the gyroscope.
 */
#include "facade/BigScene.h"
#include "facade/Cam.h"
#include "facade/Game.h"
#include "host/device/Gyroscope.h"
#include "host/draw/post/PostEffects.h"
#include "host/draw/post/Volume.h"
#include "host/window/Input.h"
#include "render/camera/CSOnDemandRendering.h"
#include "render/camera/CameraGyroRotation.h"
#include "render/camera/CameraMgr.h"
#include "render/camera/CameraMove.h"
#include "render/camera/CameraShake.h"
#include "render/camera/GameObjectRotator.h"
#include "render/camera/InnerCityFogController.h"
#include "render/camera/OceanVisiableController.h"
#include "render/camera/ReflectCamera.h"
#include "render/camera/RoleLight.h"
#include "render/camera/SubSceneConfig.h"
#include "render/quality/QualityMod.h"
#include "render/testing/RenderTest.h"
#include "ui/framework/FrameMgr.h"
#include "ui/framework/Window.h"

using namespace host;
using namespace SlgGame;
using SlgGame::Facade::Cam;

namespace {

// Both cameras are members and so exist before the constructor's body runs; FrameMgr knows the
// camera of the screens before the manager starts.
struct Cameras : RenderTest {
  Cameras() {
    VlkGame::FrameMgr::Inst().uiCamera = ui;
    cameras.Start();
  }
  ~Cameras() override { cameras.Dispose(); }
  static Camera* NewCamera() { return New()->AddComponent<Camera>(); }
  static std::vector<Camera*> StackOf(Camera* camera) { return {camera->Overlays().begin(), camera->Overlays().end()}; }

  Camera *ui = NewCamera(), *map = NewCamera();
  CameraMgr cameras;
};

// Three changes are expected for map, story and battle. Adding battle a second time and taking
// away map, which is not the main one then, must not count.
TEST_F(Cameras, TheLatestIsTheMainOneAndTheOneBeforeComesBack) {
  Camera *story = NewCamera(), *battle = NewCamera();
  int changes = 0;
  Cam::OnMainCameraChanged += {map, [&](Camera*) { ++changes; }};
  cameras.OnGotDefaultCamera(map);
  Cam::AddBaseCamera(story);
  Cam::AddBaseCamera(battle);
  Cam::AddBaseCamera(battle);
  Cam::RemoveBaseCamera(map);
  EXPECT_EQ(std::tuple(Cam::GetMainCamera(), Camera::Main(), changes), std::tuple(battle, battle, 3));
  // With story destroyed, removing battle has to pass over it and fall back to map, the default,
  // although map was itself removed before.
  DestroyNow(story->gameObject());
  Cam::RemoveBaseCamera(battle);
  EXPECT_EQ(std::tuple(Camera::Main(), battle->Enabled()), std::tuple(map, false));
  Cam::AddBaseCamera(battle);
  Cam::RevertoToDefaultCamera();
  EXPECT_EQ(Camera::Main(), map);
}

// The camera of the screens must stay last in the stack, even when y is added after it. A new base
// camera takes over ui alone, while x and y stay behind with map.
TEST_F(Cameras, TheScreensStayOnTop) {
  Camera *x = NewCamera(), *y = NewCamera(), *next = NewCamera();
  Cam::AddBaseCamera(map);
  Cam::AddOverlayCamera(x);
  cameras.UseUICameraIgnoreScale(false);
  Cam::AddOverlayCamera(y);
  EXPECT_EQ(StackOf(map), std::vector({x, y, ui}));
  Cam::AddBaseCamera(next);
  EXPECT_EQ(StackOf(next), std::vector({ui}));
  cameras.UseUICameraIgnoreScale(true);
  EXPECT_TRUE(next->Overlays().empty() && ui->IgnoreRenderScale() && !ui->IsOverlay());

  cameras.UseUICameraIgnoreScale(false);
  cameras.Dispose();
  DestroyNow(next->gameObject());
  DestroyNow(map->gameObject());
  cameras.Start();
  EXPECT_TRUE(ui->IgnoreRenderScale() && !ui->IsOverlay()) << "the launch screen shows where there is no scene";
}

// Without a current quality both effects are off. A tier with bloom switches on bloom alone, and
// turning off post processing for the camera leaves the flags of the effects as they are.
TEST_F(Cameras, PostEffectsFollowTheTier) {
  VolumeProfile& profile = map->gameObject()->AddComponent<Volume>()->Profile();
  auto& bloom = profile.Add<Bloom>();
  auto& blur = profile.Add<DepthOfField>();
  Cam::AddBaseCamera(map);
  EXPECT_EQ(std::tuple(bloom.active, blur.active, map->RenderPostProcessing()), std::tuple(false, false, true));
  QualityMod::Inst().CurrentQuality = {.enableBloom = true};
  cameras.OnQualityChanged();
  cameras.EnablePostProcessing(false);
  EXPECT_EQ(std::tuple(bloom.active, blur.active, map->RenderPostProcessing()), std::tuple(true, false, false));
  cameras.Dispose();
  EXPECT_TRUE(cameras.EnablePostProcessing()) << "whoever switched them off is gone after a restart";
  // QualityMod is shared, so the tier would otherwise reach the tests that follow.
  QualityMod::Inst().CurrentQuality.reset();
}

TEST_F(Cameras, ShakesSwingBothWaysAndEndWhereTheFirstBeganOrWhereTheCameraWent) {
  Cam::AddBaseCamera(map);
  Velkin::BigSceneFx::Facade::Common::GetViewDist = {map, [] { return 1000.0f; }};
  map->gameObject()->AddComponent<CameraShake>();
  // Destroying arena must not disturb next, which answers at that time. Destroying next then has
  // to hand the calls back to the shake on map.
  GameObject *arena = New(), *next = New();
  arena->AddComponent<CameraShake>();
  next->AddComponent<CameraShake>();
  host::DestroyNow(arena);
  host::DestroyNow(next);  // it had answered the calls
  auto after = [&](float seconds) {
    Pass(seconds);
    return map->transform()->Position();
  };
  SlgGame::Facade::Game::ShakeCamera(0.3f, 2, 1, 0, 0.05f, 20);
  // Half of a swing of 0.05 seconds has passed: 2 * 0.02 * -1 * 0.5 * 1000 = -20, and half of that
  // for y.
  EXPECT_THAT(after(0.025f), Near(Vec3(-20, -10, 0)));
  // The swing's time is now 0.055, more than 0.05, so the side changes and the time starts at 0:
  // the camera jumps back to rest.
  EXPECT_THAT(after(0.03f), Near(Vec3(0)));
  EXPECT_THAT(after(0.025f), Near(Vec3(20, 10, 0)));
  // This call comes while the camera stands at (20, 10, 0). A swing time of 0 gives no offset, so
  // the camera shows its place of rest, which must still be the first one.
  SlgGame::Facade::Game::ShakeCamera(0.3f, 2, 2, 0, 0, 20);
  EXPECT_THAT(after(0.1f), Near(Vec3(0)));
  // The new place differs from the one the shake last set, so it becomes the place of rest and
  // survives the end.
  map->transform()->Position({0, 0, 7});  // dragged
  EXPECT_THAT(after(0.3f), Near(Vec3(0, 0, 7)));

  auto* shake = New()->AddComponent<TransformShake>();
  Pass(0.03f);
  EXPECT_LT(shake->transform()->Position().x, 0);
  // The copy is taken in mid-swing and must still come to rest at the origin, not at the shifted
  // place.
  Transform* copy = GameObject::Instantiate(shake->gameObject())->transform();
  shake->ShowShake();
  Pass(0.5f, 10);
  EXPECT_EQ(copy->Position(), Vec3(0));
  EXPECT_EQ(std::pair(shake->transform()->Position(), shake->Enabled()), std::pair(Vec3(0), false));

  shake->gameObject()->SetActive(false);
  // While the object is hidden this only enables the component. The shake begins when the object
  // shows, after the move to (5, 0, 0), which is therefore its rest.
  shake->ShowShake();
  shake->transform()->Position({5, 0, 0});
  shake->gameObject()->SetActive(true);
  Pass(0.5f, 10);
  EXPECT_EQ(shake->transform()->Position(), Vec3(5, 0, 0));

  Transform* rig = New()->transform();
  shake->transform()->Parent(rig);
  shake->ShowShake();
  Pass(0.1f);
  // The place of rest is kept relative to the parent, so a rig that moves on by 9 during the shake
  // carries it along.
  rig->Position({0, 0, 9});
  Pass(0.5f, 10);
  EXPECT_EQ(shake->transform()->Position(), Vec3(5, 0, 9));
}

// The turn about x must stop at its limit of 40, and the rate about z must leave no trace.
TEST_F(Cameras, TheGyroscopeTurnsWithinLimitsAndIsOnWhileAnybodyWantsIt) {
  Gyroscope& gyro = Gyroscope::Current();
  gyro.present = true;
  gyro.rate = {-1, 0, 1};
  Transform* turned = New()->transform();
  auto *first = Add<CameraGyroRotation>([&](auto& rotation) {
    rotation.RotateTransform = turned;
    rotation.MaxRotateAngle.x = 40;
  }),
       *second = New()->AddComponent<CameraGyroRotation>();
  Pass(2, 20);
  EXPECT_THAT(turned->EulerAngles(), Near(Vec3(40, 0, 0)));
  gyro.rate = {1, 1, 0};
  Pass(1, 10);
  // As a child of the turned object the component is copied with it, and the copy must start out
  // unturned. Disabling the first one turns the original back, but the gyroscope stays on for the
  // second.
  first->transform()->Parent(turned);
  GameObject* copy = GameObject::Instantiate(turned->gameObject());
  EXPECT_THAT(copy->transform()->Forward(), Near(Vec3(0, 0, 1)));
  host::DestroyNow(copy);
  first->Enabled(false);
  EXPECT_THAT(turned->Forward(), Near(Vec3(0, 0, 1)));
  EXPECT_TRUE(gyro.enabled);
  second->Enabled(false);
  EXPECT_FALSE(gyro.enabled);
}

TEST_F(Cameras, AMirrorLooksFromBelowAndLeavesItsCameraAsItWas) {
  Camera* below = NewCamera();
  auto* mirror = Add<ReflectCamera>([&](auto& mirror) {
    mirror.ReflectCam = below;
    mirror.ReflectCamCullingMask = 2;
  });
  auto reflection = [&] {
    mirror->OnBeginCameraRendering(*map);
    return Shader::Globals().GetTexture("_ReflectCamTex");
  };
  map->transform()->Position({10, 50, -20});
  PipelineAsset::Current().renderScale = 0.75f;
  ASSERT_TRUE(reflection());
  EXPECT_EQ(std::pair(reflection()->Width(), reflection()->Height()), std::pair(480, 270));
  // The last column of the inverse view matrix is the eye's place: a height of 50 becomes -50. The
  // camera's own transform, mask and target must be untouched afterwards.
  EXPECT_THAT(Vec3(glm::inverse(below->View())[3]), Near(Vec3(10, -50, -20)));
  EXPECT_TRUE(below->CullingMask() == ~0u && !below->TargetTexture() && below->transform()->Position() == Vec3(0));
  RenderQuality::Current().maximumShaderLod = 299;
  mirror->OnQualitySettingChanged();
  EXPECT_FALSE(reflection());
}

TEST_F(Cameras, AMoveCallsBackOnceWhenItsLongerHalfEnds) {
  map->transform()->LocalPose({0, 4, 0}, FromEuler({0, 270, 0}), Vec3(1));
  Add<CameraMove>(
      [](auto& move) { move.MoveParams = {{.TargetPos = {8, 4, 0}, .TargetRot = {0, 90, 0}, .PosDuration = 1, .RotDuration = 2}}; },
      map->gameObject());
  int done = 0;
  // There is only one place, so index 2 moves nothing. Its callback would add 10, which the later
  // checks of done would show.
  CameraMoveControl::Play(map->gameObject(), 2, [&] { done += 10; });
  Pass(1, 4);
  EXPECT_EQ(map->transform()->Position(), Vec3(0, 4, 0));
  Pass(0);
  CameraMoveControl::Play(map->gameObject(), 1, [&] { ++done; });
  Pass(0);
  Pass(1, 4);
  EXPECT_THAT(map->transform()->Position(), Near(Vec3(8, 4, 0)));
  // The turn takes 2 seconds from 270 to 90 degrees. After one second it is halfway, at 0, while
  // the position has already arrived; done must therefore still be 0.
  EXPECT_THAT(map->transform()->Forward(), Near(Vec3(0, 0, 1)));
  EXPECT_EQ(done, 0);
  Pass(2, 8);
  EXPECT_EQ(done, 1);

  map->GetComponent<CameraMove>()->MoveParams = {{.TargetPos = {1, 2, 3}, .TargetRot = {0, 180, 0}}};
  // Without durations the camera jumps. The callback counts only if the camera already faces 180
  // degrees, so it must come after the pose is set.
  CameraMoveControl::Play(map->gameObject(), 1, [&] { done += map->transform()->Forward().z < -0.99f; });
  Pass(1, 4);
  EXPECT_EQ(done, 2) << "a cut";
}

TEST_F(Cameras, ADragSpinsAModelAndOnlyAStillFingerTaps) {
  int taps = 0;
  auto* rotator = Add<GameObjectRotator>([&](auto& model) {
    model.IsCanRotate = model.IsCanClick = true;
    model.CanRotateRight = 500;
    model.ClickAction = [&] { ++taps; };
  });
  auto finger = [](TouchPhase phase, float x) {
    Input::SendTouch(0, phase, {x, 100});
    Pass(0.016f);
  };
  finger(TouchPhase::Began, 200);
  finger(TouchPhase::Moved, 100);
  // The drag of -100 pixels in 0.016 seconds gives -100 * 0.016 * 15 = -24, and the first damping
  // by 0.8 leaves a turn of 19.2 degrees.
  EXPECT_NEAR(rotator->transform()->EulerAngles().y, 19.2f, 0.01f);
  finger(TouchPhase::Ended, 100);
  EXPECT_EQ(taps, 0);
  // The tap at 200 lies within the range up to 500 and counts; the one at 600 does not.
  for (float x : {200.0f, 600.0f}) {
    finger(TouchPhase::Began, x);
    finger(TouchPhase::Ended, x);
  }
  EXPECT_EQ(taps, 1);

  // The end of a drag may be somebody else's.
  finger(TouchPhase::Began, 200);
  finger(TouchPhase::Moved, 100);
  // The rotator does not see this drag end. The next touch must clear what the drag left behind,
  // or the tap after it would be lost.
  rotator->IsCanRotate = false;
  finger(TouchPhase::Ended, 100);
  rotator->IsCanRotate = true;
  finger(TouchPhase::Began, 200);
  finger(TouchPhase::Ended, 200);
  EXPECT_EQ(taps, 2);
}

TEST_F(Cameras, TheFogOfTheInnerCityFollowsItsBlocks) {
  auto* fog = New()->AddComponent<InnerCityFogController>();
  for (int blocks : {2, 4}) {
    // 2 blocks of 8 pixels and 4 of 4 both make 16, so the picture fits both times. The middle of
    // the first block lies at 1/2 - 1 = -0.5, then at 1/4 - 1 = -0.75.
    fog->InitAndClear(blocks, blocks, {}, 16 / blocks);
    EXPECT_EQ(fog->ConvertPointToProjectUV(Vec2(0)), Vec2(1.0f / float(blocks) - 1));
  }
}

TEST_F(Cameras, PicturesAreDrawnAtTheRateAskedFor) {
  Loop::TargetFrameRate(60);
  Screen::RefreshRate(120);
  auto* demand = New()->AddComponent<CSOnDemandRendering>();
  Pass(0);
  EXPECT_EQ(RenderQuality::Current().renderFrameInterval, 1) << "the game's own rate leaves out no picture";
  demand->TargetRenderFrameRate = 30;
  // Without vSync the loop's 60 pictures are divided by 30, which gives 2; with it the screen's
  // 120 are, which gives 4.
  for (auto [vSync, interval] : {std::pair(0, 2), {1, 4}}) {
    RenderQuality::Current() = {.vSyncCount = vSync};
    Pass(0);
    EXPECT_EQ(RenderQuality::Current().renderFrameInterval, interval);
  }
  DestroyNow(demand);
  EXPECT_EQ(RenderQuality::Current().renderFrameInterval, 1) << "the next scene draws every picture again";
}

TEST_F(Cameras, AClosedScreenLightsNoFiguresAndLeavesOutNoPictures) {
  Loop::TargetFrameRate(60);
  GameObject* view = New();
  auto* screen = view->AddComponent<VlkGame::Window::Params>();
  view->AddComponent<RoleLight>();
  auto* demand = view->AddComponent<CSOnDemandRendering>();
  Pass(0);
  demand->TargetRenderFrameRate = 30;
  for (bool shown : {true, false, true}) {
    // The colour is wiped in each round, so red can be 1 only if the light has set it again since.
    Shader::Globals().SetColor("_RoleAmbientColor", {0, 0, 0, 0});
    view->TellScreenShown(screen->Visible = shown);
    Pass(0);
    EXPECT_EQ(Shader::Globals().GetColor("_RoleAmbientColor").r, float(shown));
    EXPECT_EQ(RenderQuality::Current().renderFrameInterval, 1 + shown);
  }
}

TEST_F(Cameras, TheSeaShowsOnlyWhileItsWaterIsInSight) {
  Cam::AddBaseCamera(map);
  auto* sea = New()->AddComponent<OceanRenderer>();
  sea->gameObject()->AddComponent<OceanVisiableController>();
  // The cases change the camera's distance and height; at distance 10 the sea must show from a
  // height of 730 but no longer from 830.
  for (auto [eye, shows] :
       {std::pair(Vec3(0, 0, -0.05f), true), {{0, 0, -10}, false}, {{0, 730, -10}, true}, {{0, 830, -10}, false}}) {
    map->transform()->Position(eye);
    Pass(0);
    EXPECT_EQ(sea->Enabled(), shows) << eye.y;
  }
}

TEST_F(Cameras, ScreensAreSortedByShapeAlsoWhereManyAreAlike) {
  auto* config = New()->AddComponent<SubSceneConfig>();
  // A comparison that puts equal elements before each other breaks the rules of a sort, and a
  // short list may hide it. Hence 40 entries alike.
  config->theParameters.resize(40, {{1, 1}});
  config->SortTheCameraParameters();
  EXPECT_EQ(std::pair(config->theParameters[0].StandardScreenRelation.y, config->theParameters[3].StandardScreenRelation.x),
            std::pair(2880, 2200));
}

}  // namespace
