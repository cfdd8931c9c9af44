/*
 * Drives the quality settings from outside: preferences, device figures, screen sizes, touches and
 * low memory go in, and the tests read the results from the pipeline, the frame loop, the log and
 * the scene. The Quality fixture supplies what QualityMod looks up globally: a pipeline with a
 * renderer, an APProvider and resources that hold a small config. Platform and preferences are set
 * before Start, because Start already picks and applies a level. The later groups check scene
 * marks, numbered names, ValueRecorder and shared lightmaps without that config.
 */
#include "facade/Quality.h"

#include "facade/Assets.h"
#include "facade/Game.h"
#include "facade/Touch.h"
#include "facade/UI.h"
#include "game/APProvider.h"
#include "game/OpStateMain.h"
#include "host/base/Folders.h"
#include "host/device/Preferences.h"
#include "render/quality/APMod.h"
#include "render/quality/CSVirtualReflectionProbe.h"
#include "render/quality/LightMapDataLoader.h"
#include "render/quality/LodUtils.h"
#include "render/quality/QualityMod.h"
#include "render/quality/ScenePrefabNamesData.h"
#include "render/quality/ShaderMod.h"
#include "render/quality/VkQualitySetting.h"
#include "render/quality/VkSwitchHomeSetting.h"
#include "render/testing/RenderTest.h"
#include "resources/manager/StandardResourceManager.h"
#include "resources/testing/ResourcesTest.h"

using namespace host;
using namespace SlgGame;
using enum QualityLevel;
using testing::HasSubstr;

namespace {

// Four tiers, Low to VeryHigh. A Mali-G52 fits both the first rule (0 to 52) and the second, which
// takes any Mali with a number, so it shows that the lower tier wins. The third tier is empty and
// runs on the defaults of QualityInfo, such as the limit of 1080.
const char kConfig[] = R"({"QualityConfig": {"FPSLevel": [30, 45, 60],
  "deviceQualitys": [{"Name": "Fold", "Level": 3}, {"Name": "Broken", "Level": 0}],
  "qualityInfos": [
    {"renderScale": 0.6, "shaderLodLevel": 100, "ScreenResolutionScale": 0.5,
     "defaultGPUModelNumber": {"Items": [{"ModelBaseName": "Mali-G", "NumberConditions": [{"MinNumber": 0, "MaxNumber": 52}]}]}},
    {"defaultGPUModelNumber": {"Items": [{"ModelBaseName": "Mali"}]}, "ScreenResolutionScale": -1},
    {},
    {"msaaSampleCount": 4, "defaultFPSLevel": "Medium",
     "defaultGPUModelNumber": {"Items": [{"ModelBaseName": "Adreno", "NumberConditions": [{"MinNumber": 600, "MaxNumber": 700, "IncludeKeyword": "L"}]}]}}]}})";

struct Quality : RenderTest {
  Quality() {
    Folders::PersistentData(resources / "data");
    // A level left in the preferences would be used in place of the automatic one.
    Preferences::DeleteAll();
    auto* renderer = Make<RendererData>();
    // ApplyQuality finds the feature by this name and switches it off on Low.
    outline->Name("MapOutline");
    renderer->rendererFeatures = {outline};
    pipeline.rendererDataList = {renderer};
    PipelineAsset::Use(&pipeline);
    // Without a provider ApplyRenderScale and ApplyFPS return early, and neither scale nor rate
    // would arrive.
    provider = New()->AddComponent<APProvider>();
    // On a platform that is not mobile GetAutoLevel answers VeryHigh before it looks at model,
    // graphics or figures.
    Device::Current().platform = Platform::Android;
  }
  // The static events and hooks point at `quality`, so they have to let go of it before it is
  // destroyed.
  ~Quality() override { quality.Dispose(); }

  // The list names gone.asset, which has no file, so that warming up meets a gap between two
  // collections that load.
  Velkin::Resources::ResourcesTest resources{
      {{"profiles/QualityConfig.asset", kConfig},
       {"shader/ShaderVariantLoadControl.asset",
        R"({"ShaderVariantLoadControl": {"loadList": [{"list": ["a.asset", "gone.asset", "b.asset"]}]}})"},
       {"shader/a.asset", R"({"ShaderVariantCollection": {}})"},
       {"shader/b.asset", R"({"ShaderVariantCollection": {}})"}}};
  PipelineAsset& pipeline = *Make<PipelineAsset>();
  RenderFeature* outline = Make<RenderFeature>();
  APProvider* provider;
  QualityMod quality;
};

// The rows go through the rules in order. "Fold" beats the Mali-G52 rule and gives High, but 2500
// of memory pulls it down to Low. A Mali-G76 stays Medium at 1000 MHz because figures count just
// where no name matched. Adreno642 lacks the "L" and has no known figures, hence Medium. The
// number of Mali-G99999999999 does not fit an int, so its 1800 MHz decide: Low. The last three
// rows sit on the edges of 1000 for graphics memory and 300 for dpi.
TEST_F(Quality, DevicesAreRatedByModelThenGraphicsThenFigures) {
  struct {
    const char *model, *gpu;
    int mhz, memory, graphicsMemory;
    float dpi;
    QualityLevel level;
  } devices[] = {
      {"A Fold 2", "Mali-G52", 0, 8000, 0, 0, High},
      {"A Fold 2", "", 0, 2500, 0, 0, Low},
      {"Broken", "", 0, 8000, 0, 0, Low},
      {"", "Mali-G52 2EEMC2", 0, 8000, 0, 0, Low},
      {"", "Mali-G76", 1000, 8000, 0, 0, Medium},
      {"", "Adreno642L", 0, 3000, 0, 0, VeryHigh},
      {"", "Adreno642", 0, 0, 0, 0, Medium},
      {"", "Mali-G99999999999", 1800, 0, 0, 0, Low},
      {"", "", 2600, 8000, 1001, 400, High},
      {"", "", 2600, 8000, 1000, 420, Medium},
      {"", "", 2600, 8000, 2000, 299, Low},
  };
  quality.Start();
  for (auto& one : devices) {
    Device& device = Device::Current();
    device.model = one.model;
    device.graphicsName = one.gpu;
    device.processorMhz = one.mhz;
    device.systemMemory = one.memory;
    device.graphicsMemory = one.graphicsMemory;
    Screen::Dpi(one.dpi);
    // GetAutoLevel rates afresh on each call; AutoLevel would keep the answer for the first row.
    EXPECT_EQ(quality.GetAutoLevel(), one.level) << &one - devices;
  }
  Device::Current().platform = Platform::Desktop;
  EXPECT_EQ(quality.GetAutoLevel(), VeryHigh);
}

TEST_F(Quality, ChoicesApplyAtOnceAndSurviveARestart) {
  Device::Current().platform = Platform::Desktop;
  quality.Start();
  quality.InitFPSLevel();
  // VeryHigh on a desktop brings 4 samples, and its default rate "Medium" is the second entry of
  // [30, 45, 60].
  EXPECT_EQ(std::tuple(pipeline.msaaSampleCount, outline->active, Loop::TargetFrameRate()), std::tuple(4, true, 45));

  int told = 0;
  Facade::Quality::OnQualitySettingChanged += {provider, [&] { ++told; }};
  quality.Level(Low);
  // Setting the same level again returns before anything is applied, so the listener is told once.
  // The change of rate does not raise this event either.
  quality.Level(Low);
  quality.FPS(FPSLevel::High);
  EXPECT_EQ(std::tuple(pipeline.msaaSampleCount, outline->active, Loop::TargetFrameRate(), told), std::tuple(1, false, 60, 1));
  EXPECT_EQ(RenderQuality::Current().maximumShaderLod, 100);
  EXPECT_EQ(RenderQuality::Current().resolutionScale, 0.5f);
  // The tier says 0.6, but ApplyToPipeline leaves renderScale alone; the scale goes through
  // APProvider, which arrives at 0.9.
  EXPECT_FLOAT_EQ(pipeline.renderScale, 0.9f);

  Preferences::Save();
  Preferences::Reload();
  // A second object has no levels in memory, so what it reports must come from the reloaded
  // preferences.
  QualityMod next;
  next.Start();
  next.InitFPSLevel();
  EXPECT_EQ(std::pair(next.Level(), next.FPS()), std::pair(Low, FPSLevel::High));
  // `next` is local and has registered itself with the static events, so it must be disposed
  // before the scope ends.
  next.Dispose();
}

// Both stored values are refused: 9 is above the four tiers, and -1 turns into a huge number when
// cast to size_t. The level then falls back to the automatic one and the rate to the default of
// that tier.
TEST_F(Quality, LevelsOutsideTheListsApplyNothing) {
  Device::Current().platform = Platform::Desktop;
  Preferences::SetInt(QualityMod::QualityLevelPrefsKey, 9);
  Preferences::SetInt(QualityMod::FPSLevelPrefsKey, -1);
  quality.Start();
  quality.InitFPSLevel();
  EXPECT_EQ(std::pair(quality.Level(), quality.FPS()), std::pair(VeryHigh, FPSLevel::Medium));
  EXPECT_THAT(log.Take(), HasSubstr("invalid CurrentGameQualityLevel: 9"));
  // Num is 5, so its index 4 is one past the last tier. The error leaves the 4 samples and 45
  // frames applied before.
  quality.Level(Num);
  quality.FPS(FPSLevel::None);
  EXPECT_EQ(std::pair(pipeline.msaaSampleCount, Loop::TargetFrameRate()), std::pair(4, 45));
  EXPECT_THAT(log.Take(), HasSubstr("[QualityMod.ApplyQuality] invalid levelIndex: 4"));
}

// A screen counts as a tablet when its short side is above 0.6 of the long one. 2048 pixels are
// then cut to 1600 on VeryHigh (0.78125) and to 1400 on High, while the 1440 of a phone are cut to
// 1080 (0.75). Medium keeps 1080 on a tablet too; 1080 / 4000 would be 0.27, but the provider
// gives back 0.5.
TEST_F(Quality, ThePicturesShortSideIsCappedAndTabletsGetMore) {
  quality.Start();
  for (auto [width, height, level, scale] : {std::tuple(2048, 1536, VeryHigh, 1.0f),
                                             {2732, 2048, VeryHigh, 0.78125f},
                                             {2732, 2048, High, 1400 / 2048.0f},
                                             {1440, 3200, VeryHigh, 0.75f},
                                             {4000, 4000, Medium, 0.5f}}) {
    quality.Level(level);
    Screen::Resize(width, height);
    // The handler ignores these arguments and reads Screen, so the resize has to come first.
    Facade::UI::OnScrrenInfoChange(width, height, Screen::Orientation());
    EXPECT_FLOAT_EQ(QualityMod::RealRenderScale, scale) << width;
  }
}

// QualityMod is not started here; the rate and the scales are handed to the provider directly.
TEST_F(Quality, RateAndScaleFollowModeScreensAndTheHand) {
  using Mode = APProvider::E_FPS_MODE;
  APMod watcher;
  auto after = [&](float seconds) {
    Pass(seconds);
    watcher.LateUpdate();
    return std::pair(Loop::TargetFrameRate(), pipeline.renderScale);
  };
  auto drag = [] { Facade::Touch::OnSingleTouchMoved(0, 0); };
  provider->TargetFrameRate(60);
  watcher.Start();
  EXPECT_EQ(after(0), std::pair(30, 1.0f));

  OpStateMain::CurrentState = eOpState::MoveCity;
  // Dragging while a city is being moved does not raise the rate; the same drag in the normal
  // state does.
  drag();
  EXPECT_EQ(after(0), std::pair(30, 1.0f));
  OpStateMain::CurrentState = eOpState::Normal;
  drag();
  EXPECT_EQ(after(0), std::pair(60, 0.8f));
  provider->CurrentScale(0.55f);
  // The raised rate and lowered scale still hold 0.15 seconds after the drag and are over at 0.25,
  // when the provider's 0.55 applies in full.
  EXPECT_EQ(after(0.15f), std::pair(60, 0.5f));
  EXPECT_EQ(after(0.1f), std::pair(30, 0.55f));

  provider->CurrentScale(1.2f);
  provider->StandbyRtScale = 0.5f;
  // Standby uses its own scale of 0.5 and disregards the 1.2 set above.
  provider->FpsMode(Mode::STANDBY);
  EXPECT_EQ(after(0), std::pair(20, 0.5f));
  provider->FpsMode(Mode::HIGH);
  provider->UIMode(true);
  provider->CustomModeScale(0.5f);
  drag();
  // With the UI mode on, neither the HIGH mode nor the drag lifts the rate above 30.
  EXPECT_EQ(after(0), std::pair(30, 0.75f));
  watcher.Dispose();
  EXPECT_EQ(after(0), std::pair(30, 1.0f)) << "no screen outlives a restart, nor its scale";
}

TEST_F(Quality, LowMemoryFreesAssetsOnceInFifteenSeconds) {
  quality.Start();
  auto freedAfter = [&](float seconds) {
    // The reference is given back at once, so nothing here keeps the asset, and `asset` reads as
    // null after it has been freed.
    Ref<Object> asset = resources->GetAssetSync<Object>("a.asset");
    resources->ReleaseAsset("a.asset");
    Pass(seconds, 200);
    Facade::Game::OnLowMem();
    Pass(0);
    resources->Update();
    return !asset;
  };
  EXPECT_TRUE(freedAfter(16));
  EXPECT_FALSE(freedAfter(10));
  // The refused call at 10 seconds does not restart the pause: 10 + 6 = 16 seconds have passed
  // since the last one that was handled.
  EXPECT_TRUE(freedAfter(6));
}

TEST_F(Quality, WarmingUpGoesOnWhereItStoppedAndEnds) {
  Facade::Assets::Bind(*resources);
  ShaderMod shaders;
  EXPECT_EQ(shaders.GetTotalWarmUpCount(0), 3);
  // The missing asset counts as done as well, otherwise the count would stop short of the total of
  // 3. A further call stays at 3.
  for (int done : {1, 2, 3, 3}) EXPECT_EQ(shaders.WarmUp(0, 0), done);
  EXPECT_THAT(log.Take(), HasSubstr("can't load gone.asset"));
  EXPECT_EQ(shaders.WarmUp(1, 0), 0);
  EXPECT_THAT(log.Take(), HasSubstr("there is no list 1"));
}

using Marks = RenderTest;

TEST_F(Marks, ObjectsFollowTheTierAsFarAsTheDeviceIsRated) {
  QualityMod& quality = QualityMod::Inst();
  auto marked = [](QualityLevel level) {
    return Add<VkQualitySetting>([&](auto& mark) { mark.ShowInQualityLevel = level; })->gameObject();
  };
  quality.Level(Medium);
  VkQualitySettingMgr::RegiestEvent();
  // The device's own rating is a ceiling: the VeryHigh mark stays hidden even when the player
  // chooses VeryHigh.
  VkQualitySettingMgr::AutoQualityLevel = High;
  GameObject *medium = marked(Medium), *high = marked(High), *highest = marked(VeryHigh);
  // A destroyed mark must leave nothing behind that the events below would still reach.
  DestroyNow(marked(Low));
  quality.Level(Low);
  // This QualityMod is not started and has no config, so ApplyQuality returns before it raises the
  // event.
  Facade::Quality::OnQualitySettingChanged();
  medium = GameObject::Instantiate(medium);  // while it is hidden
  for (auto [level, shown] : {std::pair(Low, 0), {Medium, 1}, {VeryHigh, 2}}) {
    quality.Level(level);
    Facade::Quality::OnQualitySettingChanged();
    EXPECT_EQ(std::tuple(medium->ActiveSelf(), high->ActiveSelf(), highest->ActiveSelf()), std::tuple(shown > 0, shown > 1, false));
  }
}

TEST_F(Marks, ObjectsFollowTheHomeState) {
  GameState::HomeState(EHomeState::InHome);
  GameObject* outside = Add<VkSwitchHomeSetting>([](auto& mark) { mark.VisableHomeState = EHomeState::OutHome; })->gameObject();
  EXPECT_FALSE(outside->ActiveSelf());
  // The copy is made from a hidden object and must still follow the next change of state.
  GameObject* copy = GameObject::Instantiate(outside);
  EXPECT_FALSE(copy->ActiveSelf());
  GameState::HomeState(EHomeState::OutHome);
  VkSwitchHomeSettingMgr::OnHomeStateChange();
  EXPECT_TRUE(outside->ActiveSelf() && copy->ActiveSelf());
}

TEST_F(Marks, TemplateNamesGetNumbersAndEditedValuesReachTheGame) {
  auto* names = Make<World::ScenePrefabNamesData>();
  names->PrefabNameList = {"a", "b"};
  names->Init();
  // Numbers begin at 1 and 0 stands for the empty name. "a" is already known and keeps its 1,
  // while "c" comes after "b" as 3.
  EXPECT_EQ(std::tuple(names->AddString("c"), names->AddString("a"), names->GetString(0)), std::tuple(3, 1, ""));

  New()->AddComponent<World::CSLodEditor>();
  EXPECT_EQ(std::pair(World::LodUtils::GetNPCCfgCameraFov(), World::LodUtils::GetFishingUpParam()), std::pair(80.0f, 5.0f));
}

TEST(Wishes, TheLatestOrTheStrongestHoldsUntilItIsTakenBack) {
  int a, b, c;
  ValueRecorder<int> latest, largest{std::greater<int>()};
  // Without an origin a wish is refused and its id becomes -1.
  EXPECT_FALSE(latest.Apply(1, a));
  EXPECT_EQ(a, -1);
  for (auto* recorder : {&latest, &largest}) {
    recorder->SetOrigin(0);
    // The first origin stays: Clear goes back to 0 at the end, not to 9.
    recorder->SetOrigin(9);
    recorder->Apply(3, a);
    recorder->Apply(2, b);
    // The result tells whether the current value changed. 1 is the latest wish, but it does not
    // beat the 3 in `largest`.
    EXPECT_EQ(recorder->Apply(1, c), recorder == &latest);
  }
  EXPECT_EQ(std::pair(latest.Current, largest.Current), std::pair(1, 3));
  // Taking back the 3 changes `largest`, which falls to 2, but not `latest`, where the 1 is in
  // force.
  EXPECT_EQ(std::pair(latest.Reset(a), largest.Reset(a)), std::pair(false, true));
  EXPECT_EQ(std::pair(latest.Current, largest.Current), std::pair(1, 2));
  EXPECT_FALSE(largest.Reset(a));
  EXPECT_TRUE(latest.Reset(c));
  EXPECT_EQ(latest.Current, 2);
  EXPECT_TRUE(latest.Clear());
  EXPECT_EQ(latest.Current, 0);
}

using Baked = RenderTest;

TEST_F(Baked, LightmapsAreSharedAndTheOthersKeepTheirsWhenOneGoes) {
  auto house = [&](Texture* lightmap) {
    auto* data = Make<CustomLightMapDataMap>();
    data->LightMapDatas.emplace_back().LightmapData.LightmapColor = lightmap;
    return Add<LightMapDataLoader>([&](auto& loader) {
      loader.Asset(data);
      loader.renders = {New()->AddComponent<MeshRenderer>()};
    });
  };
  auto& all = Environment::Current().lightmaps;
  // Looks the index up again on each call, so entries may move as long as renderer and list agree.
  auto lightOf = [&](LightMapDataLoader* loader) {
    return all.at(size_t(loader->renders[0]->LightmapIndex())).lightmapColor.get();
  };
  Texture *red = Make<Texture>(), *blue = Make<Texture>();
  auto *first = house(red), *twin = house(red), *other = house(blue);
  // A null lightmap takes no entry, and the two houses with `red` share one, which leaves two in
  // the list.
  EXPECT_EQ(house(nullptr)->renders[0]->LightmapIndex(), -1);
  EXPECT_EQ(all.size(), 2);

  // Refreshing must not upset the count of users: one disable afterwards gives up the share of
  // `first`, and `twin` keeps its light.
  first->RefreshLM();
  first->Enabled(false);
  EXPECT_EQ(lightOf(twin), red);
  twin->Enabled(false);
  EXPECT_EQ(lightOf(other), blue);
  first->Enabled(true);
  EXPECT_EQ(std::pair(lightOf(first), all.size()), std::pair(red, size_t(2)));
  first->Enabled(false);
  other->Enabled(false);
  EXPECT_TRUE(all.empty());

  first->renders.clear();
  first->Enabled(true);
  EXPECT_THAT(log.Take(), HasSubstr("renders length(0) != datas length(1)"));
}

}  // namespace
