/*
 * Checks what tracks do to things in the scene: material and sky values, lights, the screen's wipe
 * and blur, a bound effect and the camera. A test usually shows chosen moments, also backwards, or
 * plays frames of 0.25 s, and then stops the director, because what a clip leaves behind matters
 * as much as what it does while active. Sky, sun and post effects can be shared between timelines
 * or outlive them, so the tests also check who gives a value back, and when.
 */
#include "audio/timeline/tracks/BattleTracks.h"
#include "audio/timeline/tracks/CameraControlTrack.h"
#include "audio/timeline/tracks/CurveTracks.h"
#include "audio/timeline/tracks/LightControlTrack.h"
#include "audio/timeline/tracks/TracksTest.h"
#include "audio/timeline/tracks/TransformBindingTrack.h"
#include "facade/MapObjects.h"
#include "host/draw/MeshRenderer.h"
#include "host/draw/light/Environment.h"
#include "host/particles/ParticleSystemRenderer.h"
#include "host/rig/RigFreeLook.h"
#include "host/rig/VirtualCamera.h"
#include "host/window/Input.h"
#include "render/effects/TimelineBindInfo.h"
#include "render/passes/CurstomPostFeature.h"
#include "render/passes/ScriptableRendererDataExternal.h"

using namespace host;
using RadialBurPost::CurstomPostFeature;

namespace TimelineExt {
namespace {

using SceneTracks = TracksTest;

TEST_F(SceneTracks, CurvesGiveMaterialSkyAndWipeTheirValuesInsideTheirClips) {
  auto* renderer = stage->AddComponent<MeshRenderer>();
  Ref<Material> sky = Environment::Current().skybox = new Material(nullptr);
  Ref<CurstomPostFeature> post = new CurstomPostFeature;
  post->Create();
  Put<MaterialControlClip>(Add<MaterialControlTrack>(renderer), 2, 2).Property = "_Glow";
  auto& skyTrack = Add<SkyBoxMateriaControlTrack>();
  // These overlap from 3 to 4, where the later one wins: at 3.5 the first would give 0.75, but the
  // sky has (3.5 - 3) / 2 = 0.25.
  for (double start : {2.0, 3.0}) {
    auto& clip = Put<SkyBoxMaterialControlClip>(skyTrack, start, 2);
    clip.Property = "_Dusk";
    clip.ignoreTimeOut = true;
  }
  auto& wipe = Add<PostEffectControlTrack>();
  Put<PostEffectControlClip>(wipe, 0, 2);
  Put<PostEffectControl_BlankScreenClip>(wipe, 3, 1);
  // It runs beside the second "_Dusk" clip on the same track. Their properties differ, so both get
  // their values.
  Put<SkyBoxMaterialControlClip>(skyTrack, 3, 2).Property = "_Exposure";
  Put<SkyBoxMaterialControlClip>(skyTrack, 8, 1).Property = "_Night";
  // The order matters. The fifth row goes back to 1, before the clips: "_Glow" falls to 0, while
  // "_Dusk" stays at the 0.75 of the row before, because its clips ignore the time-out. The plain
  // clip from 0 to 2 does not turn the wipe on.
  const std::pair<double, const char*> cases[] = {{1, "0 0 False 0"},      {2.5, "0.25 0.25 False 0"}, {3.5, "0.75 0.25 True 0.5"},
                                                  {4.5, "0 0.75 False 0"}, {1, "0 0.75 False 0"},      {3.5, "0.75 0.25 True 0.5"}};
  for (auto [time, expected] : cases) {
    Show(time);
    EXPECT_EQ(Format("{0} {1} {2} {3}", renderer->GetPropertyBlock()->GetFloat("_Glow"), sky->GetFloat("_Dusk"),
                     post->Heipingguodu.IsActive, post->Heipingguodu.RadiusRange),
              expected)
        << time;
  }
  EXPECT_EQ(sky->GetFloat("_Exposure"), 0.25f);
  director->Stop();
  EXPECT_EQ(std::pair(sky->GetFloat("_Exposure"), renderer->GetPropertyBlock()->GetFloat("_Glow")), std::pair(0.0f, 0.0f))
      << "skipped";
  // Held at 9, the "_Night" clip keeps its end value through the stop, although it doesn't ignore
  // the time-out. The stop at 3.5 above put "_Exposure" back to 0.
  director->wrap = host::DirectorWrapMode::Hold;
  Show(9);
  director->Stop();
  EXPECT_NEAR(sky->GetFloat("_Night"), 1, 1e-3f) << "it has come to its end, and was held there";
  EXPECT_FALSE(post->Heipingguodu.IsActive);
  EXPECT_EQ(sky->GetFloat("_Dusk"), 1) << "what the end would have left";
  DestroyNow(sky);
  DestroyNow(post);
}

TEST_F(SceneTracks, ACurveThatStaysGetsToItsEndBetweenTwoFrames) {
  auto* renderer = stage->AddComponent<MeshRenderer>();
  auto& clip = Put<MaterialControlClip>(Add<MaterialControlTrack>(renderer), 0.1, 0.5);
  clip.Property = "_Gone";
  clip.ignoreTimeOut = true;
  EndAt(9);
  director->Play();
  // At 0.5 the curve has got to (0.5 - 0.1) / 0.5 = 0.8. The clip ends at 0.6 and the next frame
  // is at 0.75, so no frame falls on the end, and the 1 has to be set afterwards.
  Run(2);
  EXPECT_NEAR(renderer->GetPropertyBlock()->GetFloat("_Gone"), 0.8f, 1e-5f);
  Run(3);
  EXPECT_EQ(renderer->GetPropertyBlock()->GetFloat("_Gone"), 1);
}

TEST_F(SceneTracks, ASkipLeavesWhatTheEndWouldUntilItPlaysAgain) {
  auto* door = stage->AddComponent<MeshRenderer>();
  Ref<Material> sky = Environment::Current().skybox = new Material(nullptr);
  auto& dissolve = Put<MaterialControlClip>(Add<MaterialControlTrack>(door), 3, 1);
  dissolve.Property = "_Gone";
  dissolve.ignoreTimeOut = true;
  auto& night = Put<SkyBoxMaterialControlClip>(Add<SkyBoxMateriaControlTrack>(), 3, 1);
  night.Property = "_Night";
  night.ignoreTimeOut = true;
  EndAt(9);
  auto expect = [&](float gone, float dark, const char* when) {
    EXPECT_EQ(std::pair(door->GetPropertyBlock()->GetFloat("_Gone"), sky->GetFloat("_Night")), std::pair(gone, dark)) << when;
  };
  director->Play();
  // The stop comes at 1, long before the clips begin at 3, and still leaves both at their end
  // value.
  Run(4);
  director->Stop();
  expect(1, 1, "skipped");
  director->Play();
  // Playing on from 1 takes the skipped end back, so both are 0 again until the clips come.
  Run(2);
  expect(0, 0, "before its clips");
  // Hiding the stage isn't a stop: the end values must not be set by it.
  stage->TellScreenShown(false);
  stage->TellScreenShown(true);
  Run(1);
  expect(0, 0, "after its screen was closed for a while");
  Run(20);
  expect(1, 1, "after them");
  // The clips have ended in play by now, so the stop has nothing to skip and must leave this 0
  // alone.
  sky->SetFloat("_Night", 0);
  director->Stop();
  expect(1, 0, "day has come meanwhile");
  DestroyNow(sky);
}

TEST_F(SceneTracks, TwoTimelinesShareTheSunAndTheWipe) {
  auto* sun = stage->AddComponent<Light>();
  Ref<CurstomPostFeature> post = new CurstomPostFeature;
  post->Create();
  EndAt(9);
  Put<LightControlClip>(Add<LightControlTrack>(sun), 1, 2).intensity = 5;
  Put<PostEffectControl_BlankScreenClip>(Add<PostEffectControlTrack>(), 1, 2);
  auto* other = GameObject::Create("Other")->AddComponent<PlayableDirector>();
  other->Asset(timeline);
  // Bindings belong to a director, so the other needs its own for the shared asset. The light's
  // track has index 1 because EndAt comes before it; adding tracks in another order would bind the
  // wrong one.
  other->SetGenericBinding(timeline->RootTracks()[1].get(), sun);
  // The other director is evaluated last, so a reset by the one outside its clips would show. The
  // wipe is expected just when the sun is brighter than its own 1, as both clips run from 1 to 3.
  auto expect = [&](double time, double others, float intensity, const char* when) {
    Show(time);
    other->Time(others);
    other->Evaluate();
    EXPECT_EQ(std::pair(sun->Intensity(), post->Heipingguodu.IsActive), std::pair(intensity, intensity > 1)) << when;
  };
  expect(1.5, 0.5, 5, "one before its clips");
  expect(1.5, 1.5, 5, "both");
  expect(0.5, 1.5, 5, "the other one");
  // The first lets go while the other is still at 1.5, inside its clips. The sun's 1 comes back
  // when the last of the two stops.
  director->Stop();
  EXPECT_EQ(sun->Intensity(), 5) << "still the other's";
  other->Stop();
  EXPECT_EQ(std::pair(sun->Intensity(), post->Heipingguodu.IsActive), std::pair(1.0f, false));
  DestroyNow(post);
}

TEST_F(SceneTracks, ABattlesBlurShowsOnlyToAuthors) {
  Ref<CurstomPostFeature> post = new CurstomPostFeature;
  auto& features = ScriptableRendererDataExternal::ScriptableRendererData()->rendererFeatures;
  // This list outlives the test, so the feature is taken off again before it is destroyed.
  features.emplace_back(post);
  EndAt(9);
  Put<BattleEventClip>(Add<BattleEventTrack>(), 1, 1).EventKey = EBattleEvent::ScreenEffect_Blur;
  for (bool preview : {false, true}) {
    director->preview = preview;
    Show(1.5);
    EXPECT_EQ(post->radiaBur.IsActive, preview);
    Show(3);
    EXPECT_FALSE(post->radiaBur.IsActive);
  }
  features.pop_back();
  DestroyNow(post);
}

TEST_F(SceneTracks, ALightBlendsFromItsOwnValuesAndGetsThemBack) {
  auto* light = stage->AddComponent<Light>();
  light->Intensity(2);
  light->Color({0, 0, 1, 1});
  auto& track = Add<LightControlTrack>(light);
  Put<LightControlClip>(track, 0, 4).intensity = 4;
  Put<LightControlClip>(track, 3, 4).intensity = 10;
  // The ease-in blends with the light's own 2 and blue: at 1 the weight is 0.5, which gives (2 +
  // 4) / 2 = 3 and half the red. At 3.5 the two clips are mixed half and half, (4 + 10) / 2 = 7.
  track.clips[0].easeIn = 2;
  director->Play();
  director->Stop();  // before its first frame
  const std::tuple<double, float, float> cases[] = {{0, 2, 0}, {1, 3, 0.5f}, {3.5, 7, 1}};
  for (auto [time, intensity, red] : cases) {
    Show(time);
    EXPECT_EQ(std::pair(light->Intensity(), light->Color().r), std::pair(intensity, red)) << time;
  }
  // A value that someone else has changed is left as it is, so the stop keeps this 1 instead of
  // the earlier 2. The colour is untouched and gets its red of 0 back.
  light->Intensity(1);
  director->Stop();
  EXPECT_EQ(std::pair(light->Intensity(), light->Color().r), std::pair(1.0f, 0.0f)) << "night has fallen meanwhile";
}

TEST_F(SceneTracks, ACopyIsAsItWasBeforeTheTimelineBegan) {
  auto* light = GameObject::Create("Lamp", stage->transform())->AddComponent<Light>();
  Put<LightControlClip>(Add<LightControlTrack>(light), 0, 4).intensity = 4;
  // At 1 this keeps the lamp switched off. The copy must still be on, and is looked up among
  // inactive objects too, so that a wrong one fails the comparison.
  Add<ActivationTrack>(light->gameObject()).AddClip<ActivationPlayableAsset>(3, 1);
  Show(1);
  EXPECT_EQ(std::pair(light->Intensity(), light->gameObject()->ActiveSelf()), std::pair(4.0f, false));
  auto* copy = GameObject::Instantiate(stage.get())->GetComponentInChildren<Light>(true);
  EXPECT_EQ(std::pair(copy->Intensity(), copy->gameObject()->ActiveSelf()), std::pair(1.0f, true));
}

TEST_F(SceneTracks, AnEffectShowsOnItsBindPointInEveryClipAsFarAsThatHasGot) {
  GameObject *effect = GameObject::Create("Sparks", stage->transform()), *knight = GameObject::Create("Knight");
  GameObject::Create("Hand", knight->transform())->transform()->Position({1, 2, 3});
  auto* sparks = effect->AddComponent<ParticleSystem>();
  auto* embers = GameObject::Create("Embers", effect->transform())->AddComponent<ParticleSystem>();
  sparks->SubEmitters().emplace_back(embers);
  sparks->Main().duration = 0.75f;
  effect->AddComponent<ParticleSystemRenderer>();
  auto* info = stage->AddComponent<TimelineBindInfo>();
  auto& track = Add<TransformBindingTrack>(effect->transform());
  // The 9 is replaced on first sight by the longest visible system's 0.75, so the clips run from 1
  // to 1.75 and from 3 to 3.75.
  for (double start : {1.0, 3.0}) {
    auto& clip = track.AddClip<TransformBindingClip>(start, 9).Template;
    clip.InTimeLineObjectName = "Hero";
    clip.BindTransformPath = "Hand";
  }
  Show(1.25);
  EXPECT_EQ(log.Take(), "Find Hero Error!\n");
  EXPECT_EQ(effect->transform()->Position(), Vec3(0));
  // The embers are seeded as a sub-emitter of the sparks, one higher, and keep that when their own
  // turn comes.
  EXPECT_EQ(std::pair(sparks->RandomSeed(), embers->RandomSeed()), std::pair(9999u, 10000u));

  info->BindGameobjectNames = {"Hero"};
  info->BindGameobjects = {knight};
  // The particles' time is that since the clip's start, whatever was shown before: 3.25 - 3 =
  // 0.25, then back to 1.5 - 1 = 0.5. At 2 neither clip is active.
  for (auto [time, passed] : {std::pair{0.5, -1.0f}, {3.25, 0.25f}, {2.0, -1.0f}, {1.5, 0.5f}}) {
    Show(time);
    EXPECT_FLOAT_EQ(effect->ActiveSelf() ? sparks->Time() : -1, passed) << time;
  }
  EXPECT_EQ(effect->transform()->Position(), Vec3(1, 2, 3));
  EXPECT_FALSE(GameObject::Instantiate(stage.get())->transform()->Child(0)->gameObject()->ActiveSelf()) << "nobody would end it";

  director->Stop();
  EXPECT_FALSE(effect->ActiveSelf()) << "skipped";
  static_cast<TransformBindingClip&>(*track.clips[0].asset).Template.BindType =
      TransformBehaviour::ETransformBindType::MechaCultivate;
  Show(1.5);
  EXPECT_EQ(log.Take(), "In Hero Find Hand Error!\n");
  // A cultivated model is followed itself, not its "Hand", so the effect moves to the knight's own
  // place at 0.
  SlgGame::Facade::Mecha::GetCultivateModelGo = {knight, [knight](const std::string&) { return knight; }};
  Show(1.5);
  EXPECT_EQ(effect->transform()->Position(), Vec3(0));
}

TEST_F(SceneTracks, TheCameraShakesDuringItsClipAndDiesAway) {
  stage->AddComponent<VirtualCamera>();
  Transform* camera = GameObject::Create("Camera")->AddComponent<RigBrain>()->transform();
  auto* source = stage->AddComponent<ImpulseSource>();
  source->definition.frequency = 5;
  EndAt(3);
  Put<CameraControlClip>(Add<CameraControlTrack>(), 1, 1).define = {{0.5f, 0, 0}, 1, 0.2f};
  director->Play();
  // Reads the position before each of four frames, so the three calls cover 0 to 0.75, 1 to 1.75
  // and 2 to 2.75: before, during and after the clip.
  auto widest = [&] {
    float most = 0;
    for (int i = 0; i < 4; ++i) {
      most = std::max(most, glm::length(camera->Position()));
      Run(1);
    }
    return most;
  };
  EXPECT_EQ(widest(), 0);
  EXPECT_NEAR(widest(), 0.45f, 0.1f);
  EXPECT_EQ(widest(), 0);
  EXPECT_EQ(source->definition.frequency, 5);
  director->Time(1.25);
  director->Play();
  Run(1);
  // The time stays inside the clip, but a graph that stands still must not go on shaking the
  // camera.
  director->Root()->Speed(0);
  Run(1);
  EXPECT_EQ(widest(), 0) << "it is held";
}

TEST_F(SceneTracks, AFreeLookRigTurnsOnlyWhileThePlayerDrags) {
  auto* camera = stage->AddComponent<VirtualCamera>();
  stage->AddComponent<RigFreeLook>();
  auto* dragging = stage->AddComponent<CameraRigFreeLookWithMouseDown>();
  Run(1);
  // Tells whether one frame after the input moved the camera's offset, so a movement left over
  // from an earlier input would count as well.
  auto turns = [&](auto move) {
    Vec3 before = camera->followOffset;
    move();
    Run(1);
    return camera->followOffset != before;
  };
  EXPECT_FALSE(turns([] { Input::SendMouseMove({50, 0}); }));
  EXPECT_FALSE(turns([] { Input::SendTouch(0, TouchPhase::Began, {10, 0}); }));
  EXPECT_TRUE(turns([] { Input::SendTouch(0, TouchPhase::Moved, {100, 0}); }));
  EXPECT_NEAR(camera->followOffset.x, -10, 0.01f);
  Input::SendTouch(0, TouchPhase::Ended, {100, 0});
  Run(2);
  dragging->Enabled(false);
  EXPECT_TRUE(turns([] { Input::SendMouseMove({300, 0}); }));
  dragging->Enabled(true);
  EXPECT_FALSE(turns([] { Input::SendMouseMove({50, 0}); })) << "on again";
}

}  // namespace
}  // namespace TimelineExt
