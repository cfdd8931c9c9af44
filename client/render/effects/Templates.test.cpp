// Small components as the templates of scenes, figures and effects carry them.
#include "facade/Game.h"
#include "facade/Quality.h"
#include "host/animation/Animator.h"
#include "host/assets/ObjectReader.h"
#include "host/canvas/Graphic.h"
#include "host/draw/Camera.h"
#include "host/draw/MeshRenderer.h"
#include "host/particles/ParticleSystem.h"
#include "render/effects/MaterialAnimators.h"
#include "render/quality/QualityMod.h"
#include "render/testing/RenderTest.h"

using namespace host;
using SlgGame::QualityMod;

namespace {

// Place builds a template from text and returns an instance of it, so the tests check what
// survives copying as well as reading.
struct Templates : RenderTest {
  // `asset` is whatever the template names that isn't in it.
  static GameObject* Place(const std::string& text, Object* asset = nullptr) {
    const Json json = Json::parse(text);
    // The name that is asked for is ignored: any outside reference whose type fits gets the one
    // `asset`, and others get null. "Glow.mat" and the like therefore need no file.
    ObjectReader reader("thing", [&](auto&, const Type& type) { return asset && asset->GetType().Is(type) ? asset : nullptr; });
    GameObject* read = reader.Read(json, "thing");
    // Fields are read after the objects exist, so that one may name an object from the same text,
    // as targetTransform names "figure".
    reader.ReadFields(read);
    GameObject* placed = GameObject::Instantiate(read);
    // The object that was read would otherwise take part in the passes beside its copy.
    DestroyNow(read);
    return placed;
  }
};

// Parent and camera turn by different angles, so a mark that merely inherited its parent's
// rotation would fail.
TEST_F(Templates, AMarkFollowsItsFigureAndFacesTheCamera) {
  Transform* place = Place(R"({"children": [{"name": "figure"}, {"name": "mark", "components":
                               {"BillBoard": {}, "CopyPosition": {"targetTransform": "figure"}}}]})")
                         ->transform();
  auto* camera = New()->AddComponent<Camera>();
  camera->gameObject()->Tag("MainCamera");
  // The second round moves everything again, which shows that the mark follows all along and not
  // just from its first pass.
  for (float step : {1.f, 2.f}) {
    place->Rotation(FromEuler({0, 50 * step, 0}));
    camera->transform()->Rotation(FromEuler({40, 30 * step, 0}));
    place->Find("figure")->Position({step, 0, 5});
    Pass(0.1f);
    EXPECT_THAT(place->Find("mark")->Position(), Near(Vec3(step, 0, 5)));
    EXPECT_THAT(place->Find("mark")->Forward(), Near(camera->transform()->Forward()));
  }
}

// With "resMat" the animator works on the shared material, so all its users glow; without it the
// picture gets a material of its own.
TEST_F(Templates, APictureGlowsAloneOrWithAllThatShareItsMaterial) {
  auto* shared = Make<Material>();
  const std::string begin = R"({"components": {"RectTransform": {}, "Image": {"material": "Glow.mat"}, "MaterialPropAnimator": {)";
  for (auto [own, together] : {std::pair(R"("resMat": "Glow.mat", )", true), {"", false}}) {
    // Keys hold time, value and the slopes on both sides. From 3 at 0 to 7 at 4 with slope 1 the
    // curve is a straight line, 3 + t.
    GameObject* picture = Place(begin + own + R"("animProp": "_Glow", "curve": [[0, 3, 0, 1], [4, 7, 1, 0]]}}})", shared);
    const Ref<Material> shown = picture->GetComponent<Graphic>()->Material();
    EXPECT_EQ(shown == shared, together);
    // One second in four steps, so the curve stands at 3 + 1 = 4.
    Pass(1, 4);
    EXPECT_FLOAT_EQ(shown->GetFloat("_Glow"), 4);
    // From time 2 another second leads to 3, where the curve gives 6.
    picture->GetComponent<MaterialPropAnimator>()->SetTime(2);
    Pass(1, 4);
    EXPECT_FLOAT_EQ(shown->GetFloat("_Glow"), 6);
    picture->SetActive(false);
    // Hiding the picture puts the value back to the start of the curve.
    EXPECT_FLOAT_EQ(shown->GetFloat("_Glow"), 3);
    EXPECT_EQ(GameObject::Instantiate(picture)->GetComponent<Graphic>()->Material(), shared) << "a copy outlives the picture";
    DestroyNow(picture);
    // A material of the picture's own goes with it, while the shared one lives on.
    EXPECT_EQ(bool(shown), together);
  }
}

// Scale 4 must give 1 / 4 = 0.25, so that the pattern cancels the object's growth. "bare" has no
// renderer and must be passed over without harm.
TEST_F(Templates, APatternKeepsItsSizeOnAScaledObject) {
  auto* shared = Make<Material>();
  GameObject* field = Place(R"({"components": {"InteractEffect": {"needSetScaleObj": ["bare", "grass"]}}, "children":
    [{"name": "bare"}, {"name": "grass", "components": {"MeshRenderer": {"materials": ["Grass.mat"]}}}]})",
                            shared);
  field->GetComponent<InteractEffect>()->SetScale(4);
  EXPECT_EQ(field->GetComponentInChildren<Renderer>()->Material()->GetFloat("_Scale"), 0.25f);
  // The shared material stays untouched, so the value went to one that belongs to the renderer.
  EXPECT_EQ(shared->GetFloat("_Scale"), 0);
}

TEST_F(Templates, WishesHoldWhileTheirObjectIsShown) {
  using SlgGame::Facade::Quality;
  // The callbacks all write into one string, so a comparison checks which calls came, in what
  // order and how often. std::exchange empties it between steps.
  std::string wishes;
  GameObject* owner = New();
  Quality::SetOpaqueMipMap = {owner, [&](int mips) {
                                wishes += Format("opaque {0}, ", mips);
                                // Differs from the 3 that is asked for, to prove that the reset
                                // later gets the returned number back and not the mip count.
                                return 7;
                              }};
  Quality::SetTransMipMap = {owner, [&](int mips) {
                               wishes += Format("clear {0}, ", mips);
                               return 8;
                             }};
  Quality::ResetOpaqueMipMap = {owner, [&](int wish) { wishes += Format("not {0}, ", wish); }};
  Quality::ResetTransMipMap = {owner, [&](int wish) { wishes += Format("nor {0}, ", wish); }};
  SlgGame::Facade::Game::SubSceneSetChildActive += {owner, [&](auto& path, bool on) { wishes += Format("{0} {1}, ", path, on); }};
  GameObject* effect = Place(R"({"components": {"CSCameraTexMipMap": {"_MipMap": 3},
                                                "CSSubSceneHideChild": {"_ChildPath": "Hall/Roof"}}})");
  EXPECT_EQ(std::exchange(wishes, ""), "opaque 3, clear 3, Hall/Roof False, ");
  GameObject* another = Place(R"({"components": {"CSSubSceneHideChild": {"_ChildPath": "Hall/Roof"}}})");
  another->SetActive(false);
  EXPECT_EQ(std::exchange(wishes, ""), "Hall/Roof False, ") << "the first still hides it";
  // Hiding the screen gives back the child but leaves the mip wishes alone; these end when the
  // object itself is switched off.
  for (bool shown : {false, true}) effect->TellScreenShown(shown);
  EXPECT_EQ(std::exchange(wishes, ""), "Hall/Roof True, Hall/Roof False, ");
  effect->SetActive(false);
  EXPECT_EQ(wishes, "not 7, nor 8, Hall/Roof True, ");
}

// Level 1 takes "Low" and levels 3 and 4 both take "Height". "Middle" is 0, which leaves the
// system's own 500 in place at level 2.
TEST_F(Templates, WeakDevicesGetFewerParticles) {
  const std::string smoke = R"({"components": {"ParticleSystem": {"main": {"maxParticles": 500}}, "SetParticleMaxSize":
                                {"Low": 20, "Middle": 0, "Height": 900}}})";
  Device::Current().platform = Platform::Android;
  Device::Current().model = "Fold";
  Device::Current().systemMemory = 8000;
  for (auto [level, most] : {std::pair(1, 20), {2, 500}, {3, 900}, {4, 900}}) {
    // A new instance in each round, so that no level worked out earlier carries over.
    QualityMod::Inst() = QualityMod();
    QualityMod::Inst().qualityConfig = Make<SlgGame::QualityConfig>();
    // The key must equal the device model set above, or the level wouldn't apply.
    QualityMod::Inst().qualityConfig->deviceQualitys = {{"Fold", level}};
    EXPECT_EQ(Place(smoke)->GetComponent<ParticleSystem>()->Main().maxParticles, most);
  }
  // Drops the test's config, so that later tests don't inherit it.
  QualityMod::Inst() = QualityMod();
}

// Two stretches of 0.8 seconds add up to more than the delay of 1, yet nothing plays: hiding
// starts the wait anew. After 1.2 seconds it plays, and the last round shows that hiding also
// takes "play" back.
TEST_F(Templates, AFigurePlaysAfterItsDelayEachTimeItIsShown) {
  auto* controller = Make<AnimatorController>();
  controller->parameters = {{"play", AnimatorController::Parameter::Kind::Bool}};
  controller->states = {{"Rest"}};
  // Comes after parameters and states are filled in, since this controller is made by hand and not
  // read from a file.
  controller->Loaded();
  GameObject* figure =
      Place(R"({"components": {"Animator": {"controller": "Figure.asset"}, "ArtPlayAnimator": {"DelayTime": 1}}})", controller);
  // Hidden once before its time has come, and once after.
  for (auto [seconds, plays] : {std::pair(0.8f, 0), {0.8f, 0}, {1.2f, 1}, {0.8f, 0}}) {
    Pass(seconds, 4);
    EXPECT_EQ(figure->GetComponent<Animator>()->GetFloat("play"), plays);
    figure->SetActive(false);
    figure->SetActive(true);
  }
}

}  // namespace
