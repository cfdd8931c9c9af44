// Every pass, keyword and global value of the client's drawing, off and on, with the sample's shaders.
#include "facade/Cam.h"
#include "game/APProvider.h"
#include "host/assets/AssetBundle.h"
#include "host/assets/BuiltIn.h"
#include "host/base/Folders.h"
#include "host/canvas/Canvas.h"
#include "host/draw/Graphics.h"
#include "host/draw/post/PostEffects.h"
#include "host/draw/post/Volume.h"
#include "host/window/Window.h"
#include "render/camera/CameraMgr.h"
#include "render/camera/InnerCityFogController.h"
#include "render/camera/ReflectCamera.h"
#include "render/camera/RoleLight.h"
#include "render/effects/BurnEffectController.h"
#include "render/effects/CSMatColorIndensity.h"
#include "render/effects/FxUIControllers.h"
#include "render/effects/MaterialAnimators.h"
#include "render/effects/MaterialProps.h"
#include "render/effects/VkFogSetting.h"
#include "render/passes/CardBattleBlackRenderFeature.h"
#include "render/passes/CurstomPostFeature.h"
#include "render/passes/HeightFogRenderFeature.h"
#include "render/passes/HomeWaterPassFeature.h"
#include "render/passes/MaskBlurAndDesaturate.h"
#include "render/passes/UnderWaterMaskFeature.h"
#include "render/quality/CSVirtualReflectionProbe.h"
#include "render/quality/LightMapDataLoader.h"
#include "render/quality/QualityMod.h"
#include "render/quality/VkQualitySetting.h"
#include "render/quality/ZarnLightmapHelper.h"
#include "render/testing/RenderTest.h"
#include "resources/manager/ResourceManagerExtensions.h"
#include "resources/manager/StandardResourceManager.h"
#include "resources/testing/ResourcesTest.h"
#include "worldmap/scene/data/Profiles.h"

using namespace host;
using namespace SlgGame;
using RadialBurPost::CurstomPostFeature;

namespace {

// Places in the village.
constexpr Vec3 kHall(0, 3.5f, 3), kPond(0, 0, -3), kStatue(9, 1.5f, -4.5f), kMine(9.5f, 1.2f, 1), kWarm(-8.6f, 1.5f, 1),
    kCool(-11.5f, 1.5f, -3.5f), kGuards(5.9f, 1, -10.4f), kGrass(-8.6f, 0.4f, -8.6f), kHeat(5.2f, 2, -0.2f),
    kCrystal(-5.4f, 2, -0.2f), kMeadow(0, 0.15f, -12), kCorner(-11, 0.15f, -9);

struct Looks : RenderTest {
  Looks() {
    // The window comes first, as the assets loaded below need something to be drawn with. Its size
    // matters: DiffersAt counts in these pixels.
    Window::Open({.width = 480, .height = 270, .offScreen = true});
    // A temporary folder, so that no settings saved on this machine change the pictures, and the
    // test leaves none behind.
    Folders::PersistentData(data / "");
    resources.OnInitialize();
    Velkin::Resources::Standard::ResourceManagerExtensions::AddLocalAssetProvider(&resources, Folders::PackagedAssets(),
                                                                                  "bundlemap.map.txt", 0)
        .Result();
    PipelineAsset::Use(BuiltIn::Load<PipelineAsset>("Pipeline/Pipeline"));
    Velkin::BigSceneFx::UnderWaterProfiles::Default = Asset<Velkin::BigSceneFx::UnderWaterProfiles>("UnderWaterProfiles.asset");
    UnderWaterUtil::Init();
    PipelineAsset::Current().RendererAt().SetDirty();
    quality.Start();
    CameraMgr::Inst().Start();
    VkQualitySettingMgr::RegiestEvent();
  }
  // Takes things down in the order of need: the scenes use the cameras, the quality and the
  // assets, so they go first, and the window goes last, after all that was drawn with it. The data
  // folder is a member and outlives this body.
  ~Looks() override {
    Scene::UnloadAll();
    CameraMgr::Inst().Dispose();
    quality.Dispose();
    resources.ClearAll();
    AssetBundle::UnloadAll();
    Window::Close();
  }

  template <class T>
  T* Asset(const std::string& name) {
    return resources.GetAssetSync<T>(name);
  }
  // The path starts at the village's root. Find's result isn't checked, so the path has to be in
  // the prefab, and Build has to have run.
  GameObject* Part(const char* path) const { return village->transform()->Find(path)->gameObject(); }
  // Adds the component if the part has none, so a case may use one that the prefab lacks. If `on`
  // is the first to name it, adding it is part of what the pictures compare.
  template <class T>
  T& Of(const char* path) const {
    return *Part(path)->GetOrAddComponent<T>();
  }
  CurstomPostFeature& Post() { return static_cast<CurstomPostFeature&>(*quality.FindRendererFeature("Post")); }

  // Brings each case back to a common start. Globals, keywords and the static switches outlive a
  // scene and have to be reset by hand. What a new case switches must be reset here too, or set by
  // its own `before`, as the MapOutline case does.
  void Build() {
    Scene::UnloadAll();
    Shader::Globals().Clear();
    Shader::GlobalKeywords() = {};
    CameraMgr::IsInnerCityCamera(false);
    CameraMgr::IsCardBattleCamera = CardBattleBlackRenderFeature::isEnabled = false;
    Post().heibai.IsActive = Post().radiaBur.IsActive = Post().Heipingguodu.IsActive = false;
    for (const char* feature : {"EffectMask", "AirDistortion", "UIBlur"}) quality.EnableRendererFeature(feature, false);
    // A floor of 0.3 leaves room for the 0.5 that the resolution case asks for.
    New()->AddComponent<APProvider>()->MinRenderScale = 0.3f;
    quality.Level(QualityLevel::High);
    quality.ApplyQuality();
    village = GameObject::Instantiate(Asset<GameObject>("Village.prefab"));
    Facade::Cam::AddBaseCamera(&Of<Camera>("Camera"));
    Of<Volume>("Camera").Profile().Get<Bloom>()->active = false;  // it would carry each change further
    UnderWaterData::Inst().SetData(Of<MeshFilter>("Pond").SharedMesh(), {&Part("Pond")->transform()->World(), 1});
  }

  // The clock stands, and with it waves and clouds.
  static Picture Look() {
    Pass(0);
    return Graphics::Capture();
  }

  // Looks at a square around the place, cut off at the picture's edges: for a point at (5, 100) x
  // runs from 0 to 18 and y from 86 to 113. A place off the screen gives no pixels and so no
  // difference, which would let a `stays` check pass for nothing. Both pictures must have the same
  // size, as the bounds come from the first.
  bool DiffersAt(const Picture& a, const Picture& b, const Vec3& place) const {
    constexpr int kReach = 14;
    Vec3 point = Of<Camera>("Camera").WorldToScreenPoint(place);
    int pixels = 0;
    for (int y = std::max(int(point.y) - kReach, 0); y < std::min(int(point.y) + kReach, a.height); ++y)
      for (int x = std::max(int(point.x) - kReach, 0); x < std::min(int(point.x) + kReach, a.width); ++x)
        pixels += glm::distance(ToColor(a.At(x, y)).Vector(), ToColor(b.At(x, y)).Vector()) > 0.02f;
    // A few stray pixels are forgiven: it takes 6 of at most 784. With channels from 0 to 1, a
    // pixel counts if one channel moves by 6/255 = 0.0235, but not if it moves by 5/255 = 0.0196.
    return pixels > 5;
  }

  TempFolder data;
  Velkin::Resources::Standard::StandardResourceManager& resources = Velkin::Resources::ResourcesTest::Manager();
  QualityMod& quality = QualityMod::Inst();
  Ref<GameObject> village;
};

// Takes one picture before and one after each switch, and compares them where the switch should
// show and, if the case names such a place, where it should not. The steps are only put together
// here; they run in the loop at the end.
TEST_F(Looks, EverySwitchChangesThePictureWhereItShould) {
  using Step = std::function<void()>;
  // Captures by value, since `part` is gone when the step runs. The part itself is looked up only
  // then, because Build replaces the village for each case.
  auto show = [this](const char* part) -> Step { return [=, this] { Part(part)->SetActive(true); }; };
  auto tier = [this](QualityLevel level) -> Step { return [=, this] { quality.Level(level); }; };
  auto feature = [this](const char* name, bool on = true) -> Step {
    return [=, this] { quality.EnableRendererFeature(name, on); };
  };
  auto keyword = [](const char* name) -> Step { return [=] { Shader::GlobalKeywords().EnableKeyword(name); }; };
  auto post = [this](const Type& type) -> Step { return [&] { Of<Volume>("Camera").Profile().Get(type)->active = true; }; };
  // Sets the height with each type, so that between Sphere and Height only the type differs.
  auto stageFog = [this](FogType type) -> Step {
    return [=, this] {
      Of<VkFogSetting>("Mine")._fogType = type;
      Of<VkFogSetting>("Mine").fogHeight = 2;
    };
  };
  auto role = [this](RoleLight::COLOR_TYPE type) -> Step {
    return [=, this] {
      Of<RoleLight>("RoleLight").colorType = type;
      Part("RoleLight")->SetActive(true);
    };
  };
  // Goes through Material(), not SharedMaterial(), because Build makes a new village but restores
  // no material asset.
  auto value = [this](const char* part, const char* name, float to) -> Step {
    return [=, this] { Of<MeshRenderer>(part).Material()->SetFloat(name, to); };
  };
  // Has to run before value() on the same part, which writes to the material worn at that time.
  auto wears = [this](const char* part, const char* material) -> Step {
    return [=, this] { Of<MeshRenderer>(part).SharedMaterial(Asset<Material>(material)); };
  };
  Step inTown = [] { CameraMgr::IsInnerCityCamera(true); };
  // The controller is a single instance that Build doesn't reset, so each city fog case sets it up
  // again before the fog shows.
  Step fogged = [&] {
    InnerCityFogController::GetInst()->InitAndClear(32, 32, {}, 8);
    show("Fog")();
  };
  // The screen stands outside the village, so Part() can't find the glass. The next Build unloads
  // it with the scenes.
  Step glass = [&] {
    GameObject* screen = GameObject::Instantiate(Asset<GameObject>("LooksScreen.prefab"));
    screen->transform()->Find("Glass")->gameObject()->SetActive(true);
  };

  // `before` brings in what the effect needs, so that both pictures have it and only `on` makes
  // the difference; left empty, the case starts from Build's state, with High quality. `on` is
  // called without a check and must be there. Without `stays` the second place isn't tested, which
  // suits effects that reach the whole picture.
  struct {
    const char* name;
    Step before, on;
    Vec3 changes;
    std::optional<Vec3> stays;
  } cases[] = {
      {"Medium", tier(QualityLevel::Low), tier(QualityLevel::Medium), kHall},
      {"High", tier(QualityLevel::Medium), tier(QualityLevel::High), kPond},
      {"VeryHigh", {}, tier(QualityLevel::VeryHigh), kHall},
      {"resolution",
       {},
       [&] {
         quality.CurrentQuality->ScreenResolutionScale = 0.5f;
         quality.ApplyResolutionLevel();
       },
       kHall},
      {"moving camera", [] { APProvider::Instance()->EnableSmartFps(true); }, [] { APProvider::Instance()->StartMoveCamera(); },
       kHall},
      {"bloom", {}, post(TypeOf<Bloom>()), kCrystal, kMeadow},
      {"depth of field", {}, post(TypeOf<DepthOfField>()), {14, 3, 28}, kGuards},
      {"mask blur", {}, post(TypeOf<MaskBlurAndDesaturate>()), kCorner, kPond},
      {"outline", feature("MapOutline", false), feature("MapOutline"), kStatue, kHall},
      {"lightmap", {}, [&] { Of<LightMapDataLoader>("Warm").Enabled(false); }, kWarm, kCool},
      {"probe", {}, [&] { Of<CSVirtualReflectionProbe>("Statue").ApplyTo(Part("Statue")); }, kStatue, kHall},
      {"baker's lamps", {}, &ZarnLightmapHelper::EnablePointLightingKeyword, kMine, kHall},
      {"baker's ambient", keyword("EVALUATE_SH_VERTEX"),
       [&] {
         Of<ZarnLightmapHelper>("Mine").sceneRoot = village;
         Of<ZarnLightmapHelper>("Mine").Refresh();
       },
       kMine, kHall},
      {"height fog", {}, show("Dusk"), kMeadow, kHall + Vec3(0, 1, 0)},
      {"its style", show("Dusk"), [&] { Of<pingmuPost::HeightFogRenderBehaviour>("Dusk").SetStyle({}); }, kMeadow,
       kHall + Vec3(0, 1, 0)},
      {"fog's height", [] { Environment::Current().fogStartDistance = 0; }, [&] { Of<CSHeightFog>("Sun").heightFogStart = -20; },
       kHall},
      {"black-white", {}, [&] { Post().heibai.IsActive = true; }, kMeadow},
      {"radial blur", {}, [&] { Post().radiaBur.IsActive = true; }, kStatue},
      {"iris", {}, [] { CurstomPostFeature::ChangeEffectValue(true, 0.4f); }, kCorner, kPond},
      {"shimmer",
       [&] {
         // Heat and mask are in both pictures, so the distortion alone has to make the difference.
         show("Heat")();
         feature("EffectMask")();
       },
       feature("AirDistortion"), kHeat, kHall},
      {"darkening", {}, [] { CardBattleBlackRenderFeature::isEnabled = true; }, kHall},
      {"water", {}, inTown, kPond, kMeadow},
      {"no water in battles", inTown, [] { CameraMgr::IsCardBattleCamera = true; }, kPond, kMeadow},
      {"water in many places", inTown,
       [&] { UnderWaterData::Inst().SetData(Of<MeshFilter>("Pond").SharedMesh(), std::vector(1500, Mat4(0))); }, kPond, kMeadow},
      {"blur behind glass", glass, feature("UIBlur"), kPond, kCorner},
      {"overdraw", {}, [&] { Of<Camera>("Camera").RendererIndex(2); }, kHall},
      {"reflection", {}, [&] { Of<ReflectCamera>("Pond").ReflectCamCullingMask = 0; }, kPond, kHall},
      {"city fog", {}, fogged, kPond},
      {"unlocked land",
       fogged,
       [] { InnerCityFogController::GetInst()->DetectArea({15, 9}, std::array{Vec2(15, 9), Vec2(16, 9)}, false); },
       {0, 2.2f, -11},
       kMine},
      {"all land", fogged, [] { InnerCityFogController::GetInst()->ClearAllFog({0, 0}, false); }, kMine},
      {"role colour", {}, role(RoleLight::COLOR_TYPE::SINGLE), kGuards, kHall},
      {"role gradient", keyword("_ROLE_GI_TRILIGHT"), role(RoleLight::COLOR_TYPE::ACTOR_TRIANGLE), kGuards, kHall},
      {"role gradient on screens",
       [&] {
         Part("Guards")->GetComponentInChildren<Renderer>()->Material()->EnableKeyword("_ROLE_IN_UI");
         keyword("_ROLE_GI_TRILIGHT")();
       },
       role(RoleLight::COLOR_TYPE::UI_TRIANGLE), kGuards, kHall},
      {"stage fog", {}, stageFog(FogType::Distance), kMine, kHall},
      {"its height", stageFog(FogType::Sphere), stageFog(FogType::Height), kMine, kHall},
      {"its noise", stageFog(FogType::Height),
       [&] {
         Of<VkFogSetting>("Mine").noiseTex = Asset<Texture>("looks_noise.png");
         Of<VkFogSetting>("Mine").fogNoised = true;
       },
       kMine, kHall},
      {"flat decal",
       [&] {
         // The check looks at z -2.3, which is 2.2 from the ring's middle at -4.5, so the ring has
         // to reach that far out.
         show("Ring")();
         Part("Ring")->transform()->Position({0, 0.2f, -4.5f});
       },
       keyword("_SSDECAL_NO_SS"),
       {0, 0, -2.3f},
       kHall},
      {"pulse", {}, [&] { Of<CSMatColorIndensity>("Mine").StartColorWave(2, 2, 1); }, kMine, kHall},
      {"shrunk grass", {}, [] { Shader::Globals().SetFloat("_GrassShrink", 1); }, kGrass, kHall},
      {"tended grass",
       {},
       [&] {
         Of<CSGrassPropsCtrl>("Grass").CastleTerrainWidth = 0;
         Of<CSGrassPropsCtrl>("Grass").RefreshGrassMaterial();
       },
       kGrass,
       kHall},
      {"burnt ground", wears("Pond", "Scorch.mat"), value("Pond", "Vector1_203A856F", 0.4f), {0, 0, -4.5f}, kHall},
      {"faded ground",
       [&] {
         // The same 0.4 as in the burnt ground above, so this case starts from the state in which
         // that one ends, and opacity alone is tested.
         wears("Pond", "Scorch.mat")();
         value("Pond", "Vector1_203A856F", 0.4f)();
       },
       value("Pond", "Opacity", 0),
       {0, 0, -4.5f},
       kHall},
      {"faded waves",
       [&] {
         // The texture is taken off the material that Ground wears at that moment, so the waves
         // have to be put on first.
         wears("Ground", "Waves.mat")();
         Of<MeshRenderer>("Ground").Material()->SetTexture("_Noise", nullptr);
       },
       value("Ground", "_Fade", 0), kMeadow, kHall},
      {"dissolve", show("Heat"), value("Heat", "_DissolveAmount", 1), kHeat, kHall},
      {"pattern's scale", show("Heat"), value("Heat", "_Scale", 0.2f), kHeat, kHall},
      {"tint", show("Heat"), [&] { Add<FxUIColorController>([](auto& fx) { fx.PropertyName = "_TintColor"; }, Part("Heat")); },
       kHeat, kHall},
      {"alpha", show("Heat"),
       [&] {
         Add<FxUIAlphaController>(
             [](auto& fx) {
               fx.PropertyName = "_Alpha";
               fx.Alpha(0);
             },
             Part("Heat"));
       },
       kHeat, kHall},
  };
  // Drops what the setup has logged, or the first case would have to answer for it.
  log.Take();
  for (auto& one : cases) {
    Build();
    if (one.before) one.before();
    Picture off = Look();
    one.on();
    Picture on = Look();
    EXPECT_TRUE(DiffersAt(off, on, one.changes)) << one.name;
    EXPECT_FALSE(one.stays && DiffersAt(off, on, *one.stays)) << one.name;
    // Take also empties the log, so a message counts against the case in which it came up, its
    // Build included, and not against the next.
    EXPECT_EQ(log.Take(), "") << one.name;
  }
}

}  // namespace
