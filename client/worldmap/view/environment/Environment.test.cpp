/*
 * Runs the map's ambient light, time of day, height fog and small scene components against a
 * handful of in-memory assets. Most cases apply a profile or set the server's hour, let frames
 * pass, and compare the sun, the global environment and the camera's volume stack with numbers
 * worked out from those assets. The managers are shared instances, so a case that changes the
 * clock, the newbie state or the quality tier acts on state outside its own fixture. Expected log
 * lines are taken as part of the checks.
 */
#include "host/draw/light/Environment.h"

#include "facade/BigScene.h"
#include "facade/Cam.h"
#include "game/TimeMod.h"
#include "host/draw/MeshRenderer.h"
#include "host/draw/post/PostEffects.h"
#include "host/draw/post/Volume.h"
#include "render/quality/GraphicsSettingMod.h"
#include "render/quality/QualityMod.h"
#include "resources/manager/StandardResourceManager.h"
#include "worldmap/scene/BigSceneFx.h"
#include "worldmap/view/camera/CameraPostEffectComponent.h"
#include "worldmap/view/environment/AmbientMgr.h"
#include "worldmap/view/environment/AmbientProfiles.h"
#include "worldmap/view/environment/AmbientSH.h"
#include "worldmap/view/environment/CSExpHeightFog.h"
#include "worldmap/view/environment/CSTimeOfDayPrefab.h"
#include "worldmap/view/environment/SceneFogs.h"
#include "worldmap/view/environment/TimeOfDayMgr.h"
#include "worldmap/view/environment/TimeOfDayProfile.h"
#include "worldmap/view/testing/ViewTest.h"

namespace Velkin::BigSceneFx {
namespace {

using host::GameObject;
using host::Shader;
using enum ETimeOfDay;

// The numbers are chosen so that a halfway blend is easy to tell from either end. Day's exposure
// of 3 is inactive and must read as 0. In Days, entry 3 is null and entry 4 repeats World, which
// gives the two messages StartDay expects. Castle has an empty day frame and keeps its window and
// lamp for the night.
const ViewRig::Files kLights = {
    {"light/DayPost.asset", R"({"VolumeProfile": {"Bloom": {"intensity": 1}, "ColorGrading": {"exposure": 3, "active": false}}})"},
    {"light/NightPost.asset", R"({"VolumeProfile": {"ColorGrading": {"exposure": -2}, "TemporalBlur": {"active": false}}})"},
    {"light/Day.asset",
     R"({"AmbientProfiles": {"DirLightIntensity": 1, "DirLightRotation": [60, 0, 0], "AmbientLight": [0.8, 0, 0, 1],
                            "SetFog": true, "FogColor": [1, 0, 0, 1], "postFile": "DayPost.asset"}})"},
    {"light/Night.asset",
     R"({"AmbientProfiles": {"DirLightIntensity": 0.2, "DirLightRotation": [20, 0, 0], "AmbientLight": [0.2, 0, 0, 1],
                              "SetFog": true, "FogColor": [0.1, 0, 0, 1], "postFile": "NightPost.asset",
                              "SetShadow": true, "ShadowDistance": 33, "RoleAmbientUseTrilight": true}})"},
    {"light/Cave.asset",
     R"({"AmbientProfiles": {"SceneType": "SubScene", "CloseBigSceneLight": true, "AmbientLight": [0.05, 0, 0, 1],
                             "ReflectMode": "Custom", "ReflectIntensity": 0.5}})"},
    {"light/TimeOfDayProfile.asset", R"({"TimeOfDayProfile": {"Days": [
       {"Name": "World", "TimeFrames": [{"Profile": "Day.asset"}, {"Profile": "Night.asset", "TransitionTime": 2}], "Newbie": {"Profile": "Day.asset"}},
       {"Name": "Quick", "TimeScale": 0.5, "TimeFrames": [{"Profile": "Day.asset"}, {"Profile": "Night.asset"}]},
       {"Name": "Polar", "TimeFrames": [{"Profile": "Night.asset"}]}, null, {"Name": "World"},
       {"Name": "Home", "TimeFrames": [{"Profile": "Night.asset"}, {"Profile": "Cave.asset"}]}]}})"},
    {"light/Rain.prefab", "{}"},
    {"light/Castle.prefab",
     R"({"components": {"CSTimeOfDayPrefab": {"TimeFrames": [{}, {"Objects": ["Windows"], "Lights": ["Lamp"]}]}},
                                "children": [{"name": "Windows"}, {"name": "Lamp", "components": {"Light": {}}}]})"}};

class Ambient : public ViewTest {
 protected:
  Ambient() : ViewTest(kLights) {}
  // The time module outlives the fixture, so the synced state must not leak into the next case.
  ~Ambient() override { SlgGame::TimeMod::Inst().HasSyncServerTime = false; }

  // The sun's intensity, the ambient's red, the fog's red.
  Vec3 Look() { return {Sun().Intensity(), environment.ambientLight.r, environment.fogColor.r}; }
  host::Light& Sun() { return *ambient.AmbinetUser()->DefaultLight; }
  // Bloom and exposure as the camera gets them.
  Vec3 Post() { return Post(Eye()); }
  // Builds a fresh stack from the camera's volumes, so it shows the blended outcome and not one
  // profile's settings. The third component is unused.
  Vec3 Post(const host::Camera& camera) {
    host::VolumeStack stack;
    stack.Update(camera);
    return {stack.Get<host::Bloom>().intensity.Value(), stack.Get<host::ColorGrading>().exposure.Value(), 0};
  }
  // Server time in milliseconds: 20000 whole days plus the hour, so 13 becomes 480013 hours, or
  // 1,728,046,800,000 ms.
  void ServerClock(double hours) {
    SlgGame::TimeMod::Inst().OnSyncServerTime(int64_t((24 * 20000 + hours) * 3'600'000), 0, 8, false);
  }
  // Brings up World at the given hour. The log is taken right after Init, so that later log checks
  // see just their own messages.
  void StartDay(double hours) {
    time.Init();
    EXPECT_EQ(log.Take(), "TimeOfDayProfile.asset: null DayProfile 3\nTimeOfDayProfile.asset: duplicate DayProfile World\n");
    ServerClock(hours);
    time.CurrentTime(Day);
    time.InitAmbient("World", false);
  }

  // What Look gives once Day.asset or Night.asset is fully applied: sun intensity, ambient red,
  // fog red.
  static constexpr Vec3 kDay{1, 0.8f, 1}, kNight{0.2f, 0.2f, 0.1f};
  AmbientMgr& ambient = AmbientMgr::Inst();
  TimeOfDayMgr& time = TimeOfDayMgr::Inst();
  const host::Environment& environment = host::Environment::Current();
  AmbientProfiles *day = resources->GetAssetSync<AmbientProfiles>("Day.asset"),
                  *night = resources->GetAssetSync<AmbientProfiles>("Night.asset");
};

TEST_F(Ambient, ATransitionBlendsLightAndPostAndSwitchesTheRest) {
  // Five seconds are asked for, yet there is nothing to blend from, so the day must stand without
  // a frame passing.
  ambient.SetAmbient(day, 5, false);
  EXPECT_TRUE(Near(Look(), kDay)) << "the first comes at once";
  ambient.SetAmbient(night, 2, false);
  // Shadow distance and keywords cannot be mixed, so they hold as soon as the transition starts.
  EXPECT_EQ(SlgGame::GraphicsSettingMod::Inst().ShadowDistance(), 33);
  EXPECT_TRUE(Shader::GlobalKeywords().IsKeywordEnabled("_ROLE_GI_TRILIGHT"));
  Seconds(1);
  // Halfway through 2 seconds: the sun is (1 + 0.2) / 2 = 0.6 and the ambient (0.8 + 0.2) / 2 =
  // 0.5, while the fog colour has already switched to 0.1.
  EXPECT_TRUE(Near(Look(), {0.6f, 0.5f, 0.1f}));
  EXPECT_TRUE(Near(Sun().transform()->EulerAngles(), {40, 0, 0}));
  // Bloom goes from 1 to 0 and exposure from 0 to -2, so both are at their middle.
  EXPECT_TRUE(Near(Post(), {0.5f, -1, 0}));
  Seconds(1.1f);
  EXPECT_TRUE(Near(Look(), kNight));
  EXPECT_TRUE(Near(Post(), {0, -2, 0}));

  ambient.SetAmbient(day, 2, false);
  Seconds(1);
  // Two changes without a frame between them, the first to a blank profile. The mix reached so
  // far, half bloom and exposure -1, must survive both; the wide tolerance allows for the time
  // Frames lets pass.
  ambient.SetAmbient(Make<AmbientProfiles>(), 2, false);
  ambient.SetAmbient(night, 2, false);
  Frames();
  EXPECT_TRUE(Near(Post(), {0.5f, -1, 0}, 0.1f)) << "a change that cuts another short goes on from there";
  Seconds(2.1f);
  EXPECT_TRUE(Near(Post(), {0, -2, 0}));

  // A value set by hand shows whether the profile is applied again: the same profile is skipped
  // unless the last argument is true.
  Sun().Intensity(7);
  ambient.SetAmbient(night, 0, false);
  EXPECT_EQ(Sun().Intensity(), 7);
  ambient.SetAmbient(night, 0, true);
  EXPECT_TRUE(Near(Look(), kNight));
  // Null is reported in the log, even when forced.
  ambient.SetAmbient(nullptr, 0, true);
  EXPECT_EQ(log.Take(), "[AmbientMgr.SetAmbient] profile is null\n");
}

TEST_F(Ambient, DuskAsksForTheTiersEffectsAndADialogsBlur) {
  // Stands in for the game's side, which edits the camera's own volume profile: it turns bloom off
  // and adds a blur. Its choices must win over the light's post files, though NightPost has the
  // blur inactive.
  SlgGame::Facade::Cam::ChangeCameraState += {this, [](host::Camera* camera) {
                                                host::VolumeProfile& own = camera->GetComponent<host::Volume>()->Profile();
                                                if (auto* bloom = own.Get<host::Bloom>()) bloom->active = false;
                                                own.Add<host::TemporalBlur>().active = true;
                                              }};
  ambient.SetAmbient(day, 0, true);
  // In order: bloom, blur, colour grading.
  auto seen = [&] {
    host::VolumeStack stack;
    stack.Update(Eye());
    return std::tuple(stack.Get<host::Bloom>().active, stack.Get<host::TemporalBlur>().active,
                      stack.Get<host::ColorGrading>().active);
  };
  ASSERT_EQ(seen(), std::tuple(false, true, false));
  for (AmbientProfiles* next : {night, day}) {
    ambient.SetAmbient(next, 2, false);
    Seconds(1);
    // Colour grading is active halfway in both directions, since exposure is still moving between
    // 0 and -2. Once the blend is over it stays on for night alone, because DayPost has it
    // inactive.
    EXPECT_EQ(seen(), std::tuple(false, true, true));
    Seconds(1.1f);
    EXPECT_EQ(seen(), std::tuple(false, true, next == night));
  }
}

TEST_F(Ambient, ACamerasOwnEffectsStayWhereTheLightHasNone) {
  StartDay(13);
  // The hour is 13 but StartDay set the time to Day, so a frame must pass for dusk to be noticed.
  // Home then gives its second frame, the cave, which has no post file.
  Frames();
  time.SetAmbient("Home");
  ASSERT_FALSE(ambient.CurrentProfile()->postFile);
  auto* camera = GameObject::Create("arena")->AddComponent<host::Camera>();
  auto* volume = camera->gameObject()->AddComponent<host::Volume>();
  volume->IsGlobal(false);
  volume->SharedProfile(day->postFile);
  time.ApplyCameraSettings(camera);
  // With nothing from the light to replace it, the volume's own DayPost still gives bloom 1.
  EXPECT_TRUE(Near(Post(*camera), {1, 0, 0}));
}

TEST_F(Ambient, TheNextMapsCameraGetsTheSameDayToo) {
  StartDay(6);
  // Entering again brings another camera while the day stays the same. Applying an unchanged
  // profile must still reach that camera.
  map->UnloadBigScene();
  Enter();
  time.InitAmbient("World", false);
  EXPECT_TRUE(Near(Post(), {1, 0, 0}));
}

// A temporary ambient covers a transition that keeps running underneath. One stay ends within the
// 2 second dusk, the other after it.
TEST_F(Ambient, ATemporaryOneHidesWhatGoesOnBeneathIt) {
  Facade::Common::OnBigMapAmbientProfilesRevert += Note("reverted");
  for (float stay : {0.5f, 3.0f}) {
    ambient.SetAmbient(day, 0, true);
    ambient.SetTempAmbient("Cave.asset", nullptr, nullptr, 9);
    ambient.SetAmbient(night, 2, false);
    Seconds(stay);
    // The cave closes the big scene's light and sets no fog, so neither may show, although the
    // night beneath has both.
    EXPECT_FALSE(Sun().Enabled() || environment.fog);
    EXPECT_FLOAT_EQ(environment.ambientLight.r, 0.05f);
    EXPECT_EQ(environment.reflectionIntensity, 0.5f);
    ambient.RevertToLastBigSceneAmbientProfiles();
    // Share of the day still left: after 0.5 seconds it is 0.75, so the sun is 0.8, the ambient
    // 0.65 and the exposure -0.5. After 3 seconds it is held at 0, which is plain night.
    const float left = std::max(1 - stay / 2, 0.0f);
    EXPECT_TRUE(Near(Look(), {std::lerp(0.2f, 1.0f, left), std::lerp(0.2f, 0.8f, left), 0.1f})) << "no trace of the cave";
    EXPECT_TRUE(Near(Post(), {left, -2 * (1 - left), 0}));
    EXPECT_EQ(environment.reflectionIntensity, 1);
    Seconds(2);
    EXPECT_TRUE(Sun().Enabled() && environment.fog);
    EXPECT_TRUE(Near(Look(), kNight)) << stay;
    EXPECT_TRUE(Near(Post(), {0, -2, 0}));
    // One notice for each return, not one for each change beneath.
    EXPECT_EQ(Heard(), "reverted ");
  }
  // The second camera comes while the first one's temporary ambient still holds, and must get a
  // volume as well.
  for (const char* scene : {"one scene", "the next"}) {
    auto* camera = GameObject::Create(scene)->AddComponent<host::Camera>();
    ambient.SetTempAmbient(night, nullptr, camera);
    EXPECT_TRUE(camera->GetComponent<host::Volume>()) << scene;
  }
  // A missing asset and an asset of another type are both reported by name.
  ambient.SetTempAmbient("Nothing.asset", nullptr, nullptr, 0);
  ambient.SetTempAmbient("DayPost.asset", nullptr, nullptr, 0);
  EXPECT_EQ(log.Take(), "GetAssetSync Nothing.asset failed!\nCast DayPost.asset to AmbientProfiles failed!\n");
}

TEST_F(Ambient, ADrivenBlendEndsOnEitherSide) {
  StartDay(6);
  // Going back comes first, since arriving leaves the night in place and the next blend would have
  // nowhere to go.
  for (bool arrive : {false, true}) {
    time.BeginLerpAmbient("Polar");
    time.LerpAmbient(0.25f);
    // A driven blend moves by LerpAmbient alone; a second passing must not change it. At 0.25 the
    // sun is 0.8 and the ambient 0.65, with the fog still the day's.
    Seconds(1);
    EXPECT_TRUE(Near(Look(), {0.8f, 0.65f, 1}));
    // The fog colour belongs to the part that cannot be mixed, and switches to the night's 0.1 on
    // request.
    time.ApplyUnLerpableProfiles(true);
    EXPECT_FLOAT_EQ(Look().z, 0.1f);
    time.EndLerpAmbient(arrive);
    // After the end a further step must do nothing, or it would pull the settled look back to the
    // middle.
    time.LerpAmbient(0.5f);
    EXPECT_TRUE(Near(Look(), arrive ? kNight : kDay));
    EXPECT_EQ(ambient.CurrentProfile(), arrive ? night : day);
    time.ApplyCameraSettings(&Eye());
    EXPECT_TRUE(Near(Post(), arrive ? Vec3(0, -2, 0) : Vec3(1, 0, 0)));
  }

  time.SetAmbient("World");
  time.BeginLerpAmbient("World");
  // World is already in force, so there is no blend to undo and the current day has to stay.
  time.EndLerpAmbient(false);
  EXPECT_EQ(ambient.CurrentProfile(), day) << "a blend that never began goes back to no other day";
  time.BeginLerpAmbient("Polar");
  time.SetAmbient("World");
  time.EndLerpAmbient(false);
  EXPECT_EQ(ambient.CurrentProfile(), day) << "nor does one that was cut short by a day for good";
  time.BeginLerpAmbient("Home");
  // The hour changes while the blend to Home is open. Going back must lead to World as it is now,
  // the night, reached after its 2 second transition.
  ServerClock(13);
  Frames();
  time.EndLerpAmbient(false);
  Seconds(2.1f);
  EXPECT_EQ(ambient.CurrentProfile(), night) << "dusk came during the blend";

  time.SetAmbient("Polar");
  // Polar has a single frame, so its time counts as Day even at 13, while World's is Night.
  // Arriving must take over World's time, or the dawn at 6 would not be seen as a change.
  time.BeginLerpAmbient("World");
  time.EndLerpAmbient(true);
  ServerClock(6);
  Frames(2);
  EXPECT_EQ(ambient.CurrentProfile(), day) << "the world has its dawn, though the day before had none";

  ambient.SetAmbient(day, 0, true);
  ambient.SetAmbient(night, 2, false);
  // Dusk is half done when the driven blend starts and is called off. The timed transition must be
  // found at its middle again and then run to its end.
  Seconds(1);
  ambient.BeginLerpAmbient(day);
  ambient.LerpAmbient(0.5f);
  ambient.EndLerpAmbient(false);
  EXPECT_TRUE(Near(Look(), {0.6f, 0.5f, 0.1f})) << "dusk had begun before the blend";
  Seconds(1.1f);
  EXPECT_TRUE(Near(Look(), kNight));

  // Differs in what is switched and not mixed: ambient mode and the sun being on. Giving up the
  // blend must restore both.
  auto* den = Make<AmbientProfiles>();
  den->AmbientMode = host::AmbientMode::Trilight;
  den->SceneType = AmbientProfiles::ESceneType::SubScene;
  den->CloseBigSceneLight = true;
  ambient.BeginLerpAmbient(den);
  ambient.LerpAmbient(0.5f);
  ambient.EndLerpAmbient(false);
  EXPECT_EQ(environment.ambientMode, host::AmbientMode::Flat);
  EXPECT_TRUE(Sun().Enabled());
}

// World splits 24 hours between two frames, and 12 sharp is still Day. Quick runs at half scale,
// so its day lasts 12 hours: 7 is past its middle at 6, and 13 is hour 1 of the next round. Polar
// has one frame and stays Day.
TEST_F(Ambient, TheHourIsTheServersWhateverTheDeviceSays) {
  StartDay(0);
  const struct {
    const char* day;
    double hours;
    ETimeOfDay expected;
  } cases[] = {{"World", 0, Day}, {"World", 12, Day},  {"World", 12.001, Night}, {"World", 23.9, Night},
               {"Quick", 5, Day}, {"Quick", 7, Night}, {"Quick", 13, Day},       {"Polar", 20, Day}};
  for (auto [name, hours, expected] : cases) {
    time.SetDayProfile(name);
    // The device's clock is moved before each sync, and the expected time must not move with it.
    for (int64_t deviceClock : {int64_t(0), int64_t(50'000'000)}) {
      host::Clock::DriveByHand(deviceClock, 120);
      ServerClock(hours);
      EXPECT_EQ(time.GetTimeOfDay(), expected) << name << hours;
    }
  }
  time.SetDayProfile("World");
  // The last case left the server at 20, which is Night in World, so one step on gives Day.
  time.NextTimeOfDay();
  EXPECT_EQ(time.GetTimeOfDay(), Day);
  time.NextTimeOfDay();
  time.SetAmbient("Mars");
  EXPECT_EQ(log.Take(), "DayProfile Mars not exist\n");
}

TEST_F(Ambient, DuskLightsTheLamps) {
  StartDay(6);
  time.SetAmbient("Polar");
  time.InitAmbient("World", false);
  GameObject* castle = GameObject::Instantiate(resources->GetAssetSync<GameObject>("Castle.prefab"));
  GameObject* windows = castle->transform()->Find("Windows")->gameObject();
  auto* lamp = castle->GetComponentInChildren<host::Light>();
  EXPECT_FALSE(windows->ActiveSelf());
  EXPECT_EQ(lamp->Range(), 0);
  // Copied while the original's lamp is darkened to range 0; its full range is checked after dusk.
  GameObject* ghost = GameObject::Instantiate(castle);

  // Switched on beforehand so that the change of time can be seen to switch it off.
  Part<CameraPostEffectComponent>().AutoUpdateCameraPara(true);
  ServerClock(13);
  Seconds(1);
  EXPECT_FALSE(Part<CameraPostEffectComponent>().AutoUpdateCameraPara());
  EXPECT_TRUE(windows->ActiveSelf());
  // One second into a FadeInTime of 2 gives half the range of 10. The tolerance covers the frame
  // in which dusk is noticed.
  EXPECT_NEAR(lamp->Range(), 5, 0.3);
  EXPECT_NEAR(Sun().Intensity(), 0.6, 0.05);
  Seconds(1.2f);
  EXPECT_EQ(lamp->Range(), 10);
  EXPECT_EQ(ghost->GetComponentInChildren<host::Light>()->Range(), 10) << "copied by day";

  // At 13 Polar still counts as Day and World as Night, so changing the day alone must switch the
  // windows.
  for (auto [day, lit] : {std::pair("Polar", false), {"World", true}}) {
    time.SetAmbient(day);
    EXPECT_EQ(windows->ActiveSelf(), lit) << day;
  }
  castle->GetComponent<CSTimeOfDayPrefab>()->ForceHide(true);
  // Hiding closes the lamp with a fade of 0, which takes effect in the next Update.
  Frames();
  EXPECT_FALSE(lamp->Enabled() || windows->ActiveSelf());
  castle->GetComponent<CSTimeOfDayPrefab>()->ForceHide(false);
  time.SetNewbie(true);
  // Newbies get the day whatever the hour; the lamp needs its FadeOutTime of 1 second before it is
  // disabled.
  Seconds(1.1f);
  EXPECT_TRUE(Near(Look(), kDay));
  EXPECT_FALSE(lamp->Enabled());
  // Put back because the manager is shared with the cases that follow.
  time.IsNewbie(false);
}

TEST_F(Ambient, EffectsHangOnTheCamera) {
  ambient.BindCameraEffect("Rain.prefab");
  // The prefab arrives some frames later, so the case waits for the child to appear.
  ASSERT_TRUE(Until([&] { return Eye().transform()->ChildCount() == 1; }));
  GameObject* rain = Eye().transform()->Child(0)->gameObject();
  ambient.SetCameraEffect("Rain.prefab", false);
  EXPECT_FALSE(rain->ActiveSelf());
  ambient.BindCameraEffect("Rain.prefab");
  // Binding again wakes the hidden instance and does not add another.
  EXPECT_TRUE(rain->ActiveSelf());

  // Letting go of the camera destroys the effect hanging on it. The next bind must notice that and
  // create a new one on the present camera.
  map->Camera->BindCamera(nullptr);
  Frames();
  ambient.BindCameraEffect("Rain.prefab");
  EXPECT_TRUE(Until([&] { return Eye().transform()->ChildCount() == 1; })) << "it went with the old camera";
  EXPECT_TRUE(Logged("Rain.prefab: instance destroyed before release"));
  ambient.UnbindCameraEffect("Rain.prefab");
  EXPECT_EQ(Eye().transform()->ChildCount(), 0);
}

TEST_F(Ambient, HeightFogGoesByAmbientMaskAndTier) {
  using SlgGame::QualityLevel;
  auto cheap = [] { return Shader::GlobalKeywords().IsKeywordEnabled("_EXP_HEIGHT_FOG_VERTEX_LOW"); };
  // Fog is drawn when there is both a mask and a mist colour that is not fully transparent.
  auto shown = [&globals = host::Shader::Globals()] {
    return globals.GetTexture("_ExponentialFogMask1") && globals.GetColor("_MistColor").a > 0;
  };
  auto* fog = GameObject::Create("fog")->AddComponent<CSExpHeightFog>();
  // Off while it is set up, because OnEnable registers the fog only if it already has Profiles.
  fog->Enabled(false);
  fog->Profiles = Make<ExpHeightFogProfiles>();
  // The owner ties the fog to the day, so the night finds none.
  fog->Profiles->Owner = day;
  fog->Profiles->fogMaskTexture = Make<host::Texture>();
  fog->Enabled(true);
  (SlgGame::QualityMod::Inst().qualityConfig = Make<SlgGame::QualityConfig>())->qualityInfos.resize(4);
  auto tier = [&](QualityLevel level) {
    SlgGame::QualityMod::Inst().Level(level);
    log.Take();
  };
  tier(QualityLevel::Low);

  ambient.SetAmbient(day, 0, false);
  // Low tier and a matching ambient are not enough: the world map must also be allowed to have the
  // fog.
  EXPECT_FALSE(cheap());
  CSExpHeightFog::SetExpHeightFogEnableInGrass(true);
  EXPECT_TRUE(cheap());
  tier(QualityLevel::High);
  EXPECT_FALSE(cheap());
  tier(QualityLevel::Low);
  ambient.SetAmbient(night, 0, false);
  EXPECT_FALSE(cheap() || shown());
  ambient.SetAmbient(day, 0, false);
  EXPECT_TRUE(cheap() && shown());
  // Taking the mask away turns the keyword off, and giving it back turns it on again without a new
  // ambient.
  for (host::Texture* mask : {(host::Texture*)nullptr, fog->Profiles->fogMaskTexture.get()}) {
    ambient.AmbinetUser()->ExpHeightFogCtrl->RefreshMaskTexture(mask);
    EXPECT_EQ(cheap(), mask != nullptr);
  }
}

TEST_F(Ambient, SceneComponentsAskTheGame) {
  auto surface = [&] {
    auto* renderer = GameObject::Create("fog")->AddComponent<host::MeshRenderer>();
    renderer->SharedMaterial(Make<host::Material>());
    return renderer;
  };
  Facade::Common::GetHomeFogStep = {this, [] { return 2; }};
  host::MeshRenderer *home = surface(), *story = surface();
  home->gameObject()->AddComponent<CSHomeFog>();
  story->gameObject()->AddComponent<CSStoryFog>()->Value = 0.7f;
  // Has no renderer, so its Start destroys the object and the reference must read as empty.
  Ref<CSHomeFog> bare = GameObject::Create("bare")->AddComponent<CSHomeFog>();
  // Start has to run before the step changes, since that is where the fog subscribes.
  Frames();
  Facade::Common::OnHomeFogStepChanged(4);
  Seconds(0.5f);
  // Halfway through the one second blend from step 2 to 4.
  EXPECT_NEAR(home->SharedMaterial()->GetFloat("_ClickStep"), 3, 1e-3);
  EXPECT_EQ(story->SharedMaterial()->GetFloat("_ClickStep"), 0.7f);
  EXPECT_FALSE(bare);

  Facade::Common::GetPlayerRace = {this, [] { return 2; }};
  GameObject* races = GameObject::Create("races");
  for (const char* race : {"elf", "orc", "man"}) GameObject::Create(race, races->transform());
  // Added after the children, because they are gathered once in Awake. Race 2 is the second child,
  // as races count from 1.
  races->AddComponent<CSRaceAdapter>();
  for (host::Transform* child : races->transform()->Children())
    EXPECT_EQ(child->gameObject()->ActiveSelf(), child->Name() == "orc");
}

// The rows with a single white band add up to the all-white row: 0.166667 + 0.166667 + 0.666667 =
// 1, and the other terms cancel. Swapping sky and ground flips the sign of coefficient 1 alone.
TEST(AmbientSH, ProjectsTheGradient) {
  const host::Color white, black{0, 0, 0, 1};
  const struct {
    host::Color sky, equator, ground;
    float coefficients[9];
  } cases[] = {{white, white, white, {1}},
               {white, black, black, {0.166667f, 0.272166f, 0, 0, 0, 0, -0.026042f, 0, -0.078125f}},
               {black, black, white, {0.166667f, -0.272166f, 0, 0, 0, 0, -0.026042f, 0, -0.078125f}},
               {black, white, black, {0.666667f, 0, 0, 0, 0, 0, 0.052083f, 0, 0.15625f}}};
  for (auto& [sky, equator, ground, coefficients] : cases) {
    host::SphericalHarmonicsL2 probe = AmbientSH::Calculate(sky, equator, ground);
    // Three colour channels of nine coefficients; the inputs are grey, so each channel must match
    // the same nine.
    for (int k = 0; k < 27; ++k) EXPECT_NEAR(probe(k / 9, k % 9), coefficients[k % 9], 1e-5) << k;
  }
}

}  // namespace
}  // namespace Velkin::BigSceneFx
