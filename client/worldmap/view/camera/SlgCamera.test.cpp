/*
 * Runs the map camera inside a whole map: a case sets a distance, a mode, a profile or a camera,
 * steps frames, and reads back the engine camera, the levels, the fog or the shadows. Events are
 * gathered as text, which Heard() hands out and empties, so a bare Heard() drops what the setup
 * raised. The last case needs no map and checks pure calculations.
 */
#include "facade/BigScene.h"
#include "facade/Cam.h"
#include "game/GameState.h"
#include "host/draw/light/Environment.h"
#include "host/objects/GameObject.h"
#include "host/objects/Transform.h"
#include "render/camera/CameraMgr.h"
#include "render/quality/GraphicsSettingMod.h"
#include "worldmap/scene/BigSceneFx.h"
#include "worldmap/scene/Scene.h"
#include "worldmap/view/camera/CameraControlCommandQueueComponent.h"
#include "worldmap/view/camera/CameraControlComponent.h"
#include "worldmap/view/camera/CameraInfoBroadcast.h"
#include "worldmap/view/camera/CameraLodComponent.h"
#include "worldmap/view/camera/CameraPostEffectComponent.h"
#include "worldmap/view/camera/CameraProfileComponent.h"
#include "worldmap/view/camera/Facade.h"
#include "worldmap/view/camera/Interpolation.h"
#include "worldmap/view/testing/ViewTest.h"

namespace Velkin::BigSceneFx {
namespace {

using host::GameObject;
using SlgGame::Facade::Cam;

class StrategyCamera : public ViewTest {
 protected:
  void ZoomTo(float dist) {
    Control().ResetDist(dist);
    Frames(2);
  }
  // Taken once per test and still used after the map is unloaded and entered again, so the map has
  // to keep its component objects.
  CameraLodComponent& lod = Part<CameraLodComponent>();
  CameraPostEffectComponent& post = Part<CameraPostEffectComponent>();
  CameraProfileComponent& profiles = Part<CameraProfileComponent>();
};

TEST_F(StrategyCamera, BindingEndsTheOldCameraAndPlacesTheNew) {
  Facade::Camera::OnCameraUnBind += Note("unbind");
  Facade::Camera::OnCameraBind += Note<host::Camera*>("bind");
  Ref<host::Camera> old = &Eye();
  Vec3 place = old->transform()->Position();
  // The view starts 50 units away at a pitch of 50 degrees: 50 * sin 50 = 38.302 up, 50 * cos 50 =
  // 32.139 back.
  EXPECT_TRUE(Near(place, kStart + Vec3(0, 38.302f, -32.139f)));
  map->Camera->BindCamera(old);
  EXPECT_EQ(Heard(), "");
  EXPECT_TRUE(map->Camera->IsSceneMgrCulling());

  map->Camera->BindCamera(nullptr);
  Frames();
  EXPECT_EQ(Heard(), "unbind bind ");
  EXPECT_FALSE(old);
  EXPECT_EQ(&Eye(), host::Camera::Main());
  EXPECT_TRUE(Near(Eye().transform()->Position(), place));
  EXPECT_FALSE(map->Camera->IsSceneMgrCulling()) << "it has no culling mask until a profile is applied";
}

TEST_F(StrategyCamera, ChangingKeepsTheOldCameraAndComesBackToTheDefault) {
  Ref<host::Camera> own = &Eye(), other = GameObject::Create("other")->AddComponent<host::Camera>();
  // Gives ChangeCamera(nullptr) a default to come back to; without one it would make a new camera.
  SlgGame::CameraMgr::Inst().OnGotDefaultCamera(own);
  Cam::AddBaseCamera += {this, [this](host::Camera* camera) { heard += "+" + camera->Name(); }};
  Cam::RemoveBaseCamera += {this, [this](host::Camera* camera) { heard += "-" + camera->Name(); }};
  map->Camera->ChangeCamera(other);
  EXPECT_EQ(map->Active->Camera(), other.get());
  map->Camera->ChangeCamera(nullptr);
  Frames();
  EXPECT_EQ(Heard(), "+other-other");
  EXPECT_EQ(map->Active->Camera(), own.get());
  EXPECT_TRUE(other);
}

TEST_F(StrategyCamera, ShowsTheSameAfterARestart) {
  Vec3 place = Eye().transform()->Position();
  map->Dispose();
  map->Dispose();
  // A move between Dispose and Enter must leave no trace in the view after the restart.
  Control().ResetPos(Vec3(1), 1);
  Frames();
  Enter();
  log.Take();
  EXPECT_TRUE(Near(Eye().transform()->Position(), place));
  EXPECT_TRUE(map->Active->currentKnow.IsViewportEnable);
}

TEST_F(StrategyCamera, AProfileBringsItsSavedViewBack) {
  Control().ResetPos({200, 105, 300}, 20, host::FromEuler({40, 30, 0}));
  Frames();
  Vec3 place = Eye().transform()->Position();
  post.Enable(false);
  profiles.SaveCameraStateToProfile("BigMap");

  auto home = std::make_shared<CameraProfile>("Home");
  home->fov = 45;
  home->initViewPos = {1, 2, 3};
  home->initViewDistance = 5;
  profiles.AddProfile(home, true);
  EXPECT_EQ(Control().ViewPos(), home->initViewPos);
  Frames();
  EXPECT_EQ(Eye().FieldOfView(), 45);
  // Home has no snapshot, so applying it turns on the post effects that were off in the profile
  // before.
  EXPECT_TRUE(post.Enable());
  EXPECT_FALSE(lod.Enable()) << "it has no levels of detail";
  EXPECT_EQ(profiles.GetDefaultProfile(), profile);

  profiles.ApplyProfile("Nowhere");
  EXPECT_TRUE(Logged("Nowhere"));
  profiles.ApplyProfile("BigMap");
  Frames();
  EXPECT_TRUE(Near(Eye().transform()->Position(), place));
  EXPECT_FALSE(post.Enable());

  Eye().transform()->Position(Vec3(1));  // as a quake leaves it
  // The snapshot's camera position is now the displaced one, so the check below holds just if the
  // restored view isn't taken from it.
  profiles.SaveCameraStateToProfile("BigMap");
  profiles.ApplyProfile("BigMap");
  Frames();
  EXPECT_TRUE(Near(Eye().transform()->Position(), place));

  // Saves the flags of Story mode. Applying a profile ends with a pass for the mode of that
  // moment, which has to win over the saved flags.
  Control().SetMode(CameraControlMode::Story);
  profiles.SaveCameraStateToProfile("BigMap");
  Control().SetMode(CameraControlMode::StandardSlg);
  profiles.ApplyProfile("BigMap");
  EXPECT_TRUE(Part<CameraControlCommandQueueComponent>().Enable()) << "the story that it was saved in is over";

  profiles.RemoveProfile("BigMap");
  EXPECT_EQ(profiles.GetCurrentProfileName(), "");
  map->Camera->UnBindCamera(true);
  profiles.ApplyProfile("Home");
  EXPECT_EQ(log.Take(), "[CameraProfileComponent.ApplyProfile] Camera is null!\n");
  map->Camera->BindCamera(nullptr);
  EXPECT_EQ(profiles.GetCurrentProfileName(), "Home");
}

TEST_F(StrategyCamera, LevelsOfDetailFollowTheDistance) {
  Scene::Lod3Distance = Scene::Lod4Distance = 1;
  Facade::Common::OnSceneQualityRefreshd();
  profile->OnLodChanged += {this, [this](int level) { heard += ToText(level); }};
  profile->limitDist = false;
  // Distance, view level, map level. The pairs 80 and 81, and 400 and 401, sit on both sides of a
  // border: 80 and 400 still belong to the lower view level. Distance 0 has view level 0 and
  // leaves the map level at the 4 of the case before.
  const int cases[][3] = {{1, 1, 1},  {2, 1, 1},   {30, 2, 2},  {40, 2, 2},  {60, 3, 2},   {80, 3, 2},
                          {81, 4, 3}, {300, 5, 3}, {400, 5, 3}, {401, 6, 4}, {1000, 7, 4}, {0, 0, 4}};
  for (auto [dist, viewLod, mapLod] : cases) {
    ZoomTo(float(dist));
    EXPECT_EQ(std::pair(lod.CurrentViewLod(), lod.CurrentLod()), std::pair(viewLod, mapLod)) << dist;
  }
  EXPECT_EQ(Heard(), "1234");
  Control().ResetPos({}, 2);
  // No frame runs between the jump and the film, so the level can't wait for the next update; it
  // was 4 until then.
  Control().SetMode(CameraControlMode::Timeline);
  EXPECT_EQ(lod.CurrentLod(), 1) << "a film begins right after a jump";
  Control().SetMode(CameraControlMode::StandardSlg);
  Control().ResetDist(0);
  Frames(2);
  Heard();

  lod.SetLodLocked(2, 3);
  Frames();
  EXPECT_EQ(Eye().NearClip(), 1) << "the least of that level";
  ZoomTo(300);
  EXPECT_EQ(lod.CurrentLod(), 2);
  lod.CancelLodLocked();
  Frames();
  EXPECT_EQ(lod.CurrentLod(), 3);
  EXPECT_EQ(Eye().NearClip(), 20) << "the most of that level";
  EXPECT_EQ(Heard(), "");
  EXPECT_EQ(lod.GetViewLodDistValue(8), 0);
  EXPECT_TRUE(Logged("invalid arguments: 8"));

  // The next map opens at the same distance, and has levels of its own.
  lod.SetLodLocked(2, 3);
  map->UnloadBigScene();
  profile->initViewDistance = 300;
  profile->lodProfile->Lod3_RelativeDist = 200;
  Enter();
  // At 300 the levels used above give 3 and the lock gave 2, so 4 shows both that the lock went
  // with the old map and that the bound of 200 counts.
  EXPECT_EQ(lod.CurrentLod(), 4);
  profile->initViewDistance = 1;
  profiles.ApplyProfile("BigMap");
  // Updates the camera alone, not a whole frame: the level must be right before the scene reads
  // it.
  map->Camera->Update();
  EXPECT_EQ(lod.CurrentLod(), 1) << "the scene looks next";
}

TEST_F(StrategyCamera, FogLensAndClipPlanesFollowTheDistance) {
  // A straight line through 0 with the factor as its slope, so distance 30 gives fog from 2 * 30 =
  // 60 to 3 * 30 = 90, a field of view of 15 and a scroll speed of 3.
  auto times = [](float factor) { return host::AnimationCurve{{{0, 0, factor, factor}, {1000, 1000 * factor, factor, factor}}}; };
  MapLodProfiles& curves = *profile->lodProfile;
  curves.LinearFogStartCurve = times(2);
  curves.LinearFogEndCurve = times(3);
  curves.CameraFOVCurve = times(0.5f);
  curves.ZoomingSpeedCurve = times(0.1f);
  profile->OnViewPosChanged += Note<float, float, float, float>("moved");
  profile->OnCameraDistChanged += Note<float>("zoomed");
  post.UpdateTouchZoomingSpeed(true);
  ZoomTo(30);
  const host::Environment& environment = host::Environment::Current();
  EXPECT_NEAR(environment.fogStartDistance, 60, 0.01);
  EXPECT_NEAR(environment.fogEndDistance, 90, 0.01);
  EXPECT_NEAR(Eye().FieldOfView(), 15, 0.01);
  // Reads the static scroll speed and sets it back to 1, or it would carry over into other tests.
  EXPECT_NEAR(std::exchange(CameraProfile::ScrollSpeedControlParam, 1), 3, 0.01);
  EXPECT_FLOAT_EQ(Eye().NearClip(), 3);
  EXPECT_EQ(Eye().FarClip(), 100) << "the least of map level 2";
  EXPECT_EQ(Heard(), "zoomed zoomed ") << "the second time since the new lens sees less far";
  post.UpdateTouchZoomingSpeed(false);

  auto* other = GameObject::Create("other")->AddComponent<host::Camera>();
  // With the same lens and distance as before, the far plane must still reach the new camera.
  other->FieldOfView(Eye().FieldOfView());
  map->Camera->ChangeCamera(other);
  Frames();
  EXPECT_EQ(other->FarClip(), 100);

  post.AutoUpdateCameraPara(false);
  ZoomTo(40);
  EXPECT_NEAR(environment.fogStartDistance, 60, 0.01);
  Heard();
  post.AutoUpdateCameraPara(true);
  Frames(3);
  EXPECT_NEAR(environment.fogStartDistance, 80, 0.01);
  EXPECT_EQ(Heard(), "moved zoomed zoomed ") << "and nothing at rest";

  curves.CameraFarClipClampValuePerLod.pop_back();
  ZoomTo(20);
  ZoomTo(25);
  EXPECT_EQ(std::ranges::count(log.Take(), '\n'), 1);
  // 4 belongs to distance 40, as 3 did to 30: with the clamp table one entry short, later zooms
  // leave the near plane alone, and both together log one line.
  EXPECT_FLOAT_EQ(Eye().NearClip(), 4);
}

TEST_F(StrategyCamera, ShadowsReachAsFarAsTheView) {
  auto& graphics = SlgGame::GraphicsSettingMod::Inst();
  SlgGame::GameState::HomeState(SlgGame::EHomeState::OutHome);
  // In proportion to the first case, 1.5 would reach about 1.8 and 300 about 358; the table
  // expects 5 and 150 instead, the ends of the range.
  const float cases[][2] = {{50, 59.59f}, {1.5f, 5}, {300, 150}};
  for (auto [dist, reach] : cases) {
    ZoomTo(dist);
    graphics.OnViewDistChanged(dist);
    graphics.Update();
    EXPECT_NEAR(graphics.ShadowDistance(), reach, 0.05) << dist;
  }
  Control().SetMode(CameraControlMode::Story);
  Eye().transform()->Position({500, 120, 500});
  graphics.RefreshShadowDistance();
  Frames();
  Control().SetMode(CameraControlMode::StandardSlg);
  Frames();
  graphics.Update();
  EXPECT_EQ(graphics.ShadowDistance(), 150) << "a story's camera was nearer";
  SlgGame::GameState::HomeState(SlgGame::EHomeState::InHome);
  ZoomTo(50);
  graphics.Update();
  // At home the zoom to 50 doesn't count, or this would be 59.59.
  EXPECT_EQ(graphics.ShadowDistance(), 150);

  graphics.DynamicShadowDistance(false);
  graphics.Dispose();
  graphics.Start();
  EXPECT_TRUE(graphics.DynamicShadowDistance()) << "an ambient's wish ends with a restart";
}

TEST_F(StrategyCamera, ShadersFadeWithItsHeight) {
  Eye().gameObject()->AddComponent<CameraInfoBroadcast>();
  const float cases[][2] = {{110, 1}, {165, 0.25f}, {300, 0}};
  for (auto [height, factor] : cases) {
    // Looks straight down from 10 units above the view point, which puts the camera exactly at the
    // height asked for.
    Control().ResetPos({500, height - 10, 500}, 10, host::FromEuler({90, 0, 0}));
    Frames(2);
    EXPECT_NEAR(host::Shader::Globals().GetFloat("_FadeFactor"), factor, 1e-4) << height;
  }
}

TEST(CameraCurves, EaseBoundsAndLensTable) {
  auto eased = [](float t) {
    return Interpolation::GetProgress(t, 0, 1, Interpolation::Method::SimulatedAccelerationAndDeceleration);
  };
  // The points fit t * t / 0.7 up to 0.7, where 0.35 gives 0.175, and then 0.7 + 0.3 * sqrt((t -
  // 0.7) / 0.3), where 0.775 gives 0.7 + 0.3 * 0.5 = 0.85.
  const float cases[][2] = {{0.35f, 0.175f}, {0.7f, 0.7f}, {0.775f, 0.85f}, {1, 1}};
  for (auto [time, progress] : cases) EXPECT_NEAR(eased(time), progress, 1e-4) << time;

  CameraProfile profile("");
  profile.useDynamicWorldBounds = true;
  profile.minDist = 10;
  profile.maxDist = 20;
  profile.worldMinUp = {4, 8};
  profile.worldMaxDown = {100, 100};
  profile.worldMaxUp = {90, 80};
  Vec2 min, max;
  ASSERT_TRUE(CameraProfileTool::GetWorldRange(25, &profile, min, max));
  // Distance 25 lies past the maximum, and the bounds go on in a straight line: (25 - 10) / (20 -
  // 10) = 1.5, so the minimum is 1.5 * (4, 8) = (6, 12) and the maximum (100, 100) - 1.5 * (10,
  // 20) = (85, 70).
  EXPECT_EQ(Vec4(min, max), Vec4(6, 12, 85, 70));
  EXPECT_FALSE(CameraProfileTool::GetWorldRange(0, &profile, min, max));

  CameraLodProfiles table;
  table.CameraParaByDistCfg = {{10, 30, 20, 1, 100}, {20, 50, 40, 3, 300}};
  Vec4 lens(-1);
  EXPECT_TRUE(table.CalcCameraPara(20, lens.x, lens.y, lens.z, lens.w));
  // At the last row's distance the call reports true yet writes nothing, which the -1 shows.
  EXPECT_EQ(lens, Vec4(-1));
  table.CalcCameraPara(15, lens.x, lens.y, lens.z, lens.w);
  // 15 is halfway between the rows, so each value is the mean of the two.
  EXPECT_EQ(lens, Vec4(40, 30, 2, 200));
}

}  // namespace
}  // namespace Velkin::BigSceneFx
