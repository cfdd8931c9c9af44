/*
 * Renders small off-screen pictures to check the passes and the components that switch them. The
 * fixture supplies a window and a red camera; the tests add features or components, let frames
 * pass, and read back pixels, flags, logs or meshes.
 */
#include "facade/UI.h"
#include "host/canvas/Canvas.h"
#include "host/canvas/RectTransform.h"
#include "host/device/Screen.h"
#include "host/draw/Graphics.h"
#include "host/draw/Mesh.h"
#include "host/window/Window.h"
#include "render/passes/AirDistortionFeature.h"
#include "render/passes/BlendToRTAndBlur.h"
#include "render/passes/CurstomPostFeature.h"
#include "render/passes/FieldEditorModifyierScriptableObject.h"
#include "render/passes/HeightFogRenderFeature.h"
#include "render/passes/ScriptableRendererDataExternal.h"
#include "render/testing/RenderTest.h"

using namespace host;
using testing::HasSubstr;

namespace {

// The picture is 32 by 32 and plain red, so a pixel of 255, 0, 0 means that nothing has drawn over
// it.
struct Passes : RenderTest {
  Passes() {
    Window::Open({.width = 32, .height = 32, .offScreen = true});
    camera->gameObject()->Tag("MainCamera");
    camera->BackgroundColor({1, 0, 0, 1});
  }
  ~Passes() override {
    // The scene goes first, so its objects are destroyed while the window still exists.
    host::Scene::UnloadAll();
    Window::Close();
  }
  static RendererData& Renderer() { return *ScriptableRendererDataExternal::ScriptableRendererData(); }

  // Member initializers run before the constructor's body, so the camera exists before the window
  // opens and can be set up there.
  Camera* camera = New()->AddComponent<Camera>();
};

TEST_F(Passes, AFeatureWithoutItsMaterialSaysSoOnceAndLeavesThePicture) {
  // The plain RenderFeature is there for the lookup below, which must pick by type and find only
  // the other one.
  Renderer().rendererFeatures = {Make<RenderFeature>(), Make<AirDistortionFeature>()};
  Pass(1, 3);
  EXPECT_EQ(log.Take(), "[AirDistortionPass] a material is missing\n");
  EXPECT_EQ(Graphics::Capture().At(5, 5), (Color32{255, 0, 0, 255}));

  auto found = [] {
    return std::ranges::distance(ScriptableRendererDataExternal::GetScriptableRendererFeatures<AirDistortionFeature>(Renderer()));
  };
  EXPECT_EQ(found(), 1);
  // The list keeps its entry for the destroyed feature, so the lookup has to skip it.
  DestroyNow(Renderer().rendererFeatures[1]);
  EXPECT_EQ(found(), 0);
}

TEST_F(Passes, FogRaysLeadThroughThePicturesCorners) {
  // Half of 90 degrees has a tangent of 1 and the picture is square, so each ray is 1 ahead and 1
  // to each side.
  camera->FieldOfView(90);
  // Transposed back, because glm's index picks columns and the rays are rows.
  Mat4 rays = glm::transpose(pingmuPost::HeightFogPass::CornerVector(*camera));
  const Vec4 corners[] = {{-1, 1, 1, 0}, {-1, -1, 1, 0}, {1, 1, 1, 0}, {1, -1, 1, 0}};
  for (int i = 0; i < 4; ++i) EXPECT_THAT(rays[i], Near(corners[i]));
}

TEST_F(Passes, TheBlackScreenPlaysForOneSecondAndNoLookOutlastsItsScene) {
  auto* post = Make<RadialBurPost::CurstomPostFeature>();
  // Makes this the feature that the static functions reach; the controller below has no reference
  // to it.
  post->Create();
  auto* black = Add<CurstomPostFeatureControlleguodu>([](auto& black) {
    black.isActive = true;
    black.animationCurve = AnimationCurve::Line();
  });
  Pass(1, 4);
  // At exactly one second the screen is still on, at the end of the curve. Only the next frame
  // switches it off.
  EXPECT_EQ(std::pair(post->Heipingguodu.IsActive, post->Heipingguodu.RadiusRange), std::pair(true, 1.0f));
  Pass(0.1f);
  EXPECT_FALSE(post->Heipingguodu.IsActive);

  // The effect has ended by itself, so setting the flag again must start it from the beginning.
  black->isActive = true;
  Pass(0.1f);
  EXPECT_TRUE(post->Heipingguodu.IsActive);
  // Stopped in the middle: no Update follows, so OnDisable has to switch the effect off.
  black->gameObject()->SetActive(false);
  EXPECT_FALSE(post->Heipingguodu.IsActive) << "nobody is left to end it";

  // Enabling it makes it the current controller, the only one whose OnDestroy resets the two
  // effects.
  auto* scene = Add<CurstomPostFeatureController>([&](auto& scene) { scene.curstomPostFeature = post; });
  scene->ActiveHeiBai(true);
  scene->ActiveRadiaBur(true);
  DestroyNow(scene->gameObject());
  EXPECT_FALSE(post->heibai.IsActive || post->radiaBur.IsActive);
}

TEST_F(Passes, TheFrozenPictureGivesTheCameraBackHoweverItEnds) {
  using State = BlendToRTAndBlur::State;
  GameObject* owner = New();
  auto* background = GameObject::CreateWith<RectTransform>("background", owner->transform())->AddComponent<RawImage>();
  auto* blur = owner->AddComponent<BlendToRTAndBlur>();
  // The camera counts as given back only when it is enabled and draws to the screen, not into a
  // texture.
  auto draws = [&] { return camera->Enabled() && !camera->TargetTexture(); };
  blur->state = State::DisableAndBlur;
  Pass(0);
  // Taken back after a single frame; the camera must not stay caught halfway.
  blur->state = State::NormalRender;
  Pass(0);
  EXPECT_TRUE(draws());

  blur->state = State::DisableAndBlur;
  // Takes effect within the call, so the checks follow without a frame.
  blur->ImmediatelyStateChange(false);
  EXPECT_TRUE(!camera->Enabled() && background->ActiveAndEnabled());
  // The scene turns green, but the frozen picture must still show the red from before.
  camera->BackgroundColor({0, 1, 0, 1});
  Pass(0);
  EXPECT_EQ(background->Texture()->Read().At(5, 5).r, 255);
  // With true the picture is taken again, so green replaces red and the red channel reads 0.
  blur->ImmediatelyStateChange(true);
  EXPECT_EQ(background->Texture()->Read().At(5, 5).r, 0);
  // Grows and shrinks back: the texture must follow both times while the camera stays off.
  for (int width : {64, 32}) {
    Screen::Resize(width, 32);
    SlgGame::Facade::UI::OnScrrenInfoChange(width, 32, Screen::Orientation());
    EXPECT_TRUE(background->Texture()->Width() == width && !camera->Enabled()) << "a phone is unfolded";
  }
  // Two ways to hide the owner, called through member pointers. Each must free the camera, and
  // showing the owner again must freeze the picture again.
  for (auto show : {&GameObject::TellScreenShown, &GameObject::SetActive}) {
    (owner->*show)(false);
    Pass(0);
    EXPECT_TRUE(draws());
    (owner->*show)(true);
    Pass(0);
    Pass(0);
    EXPECT_TRUE(!camera->Enabled() && background->ActiveAndEnabled());
  }
  // Only the component goes. The background's object lives on, so the component has to switch it
  // off itself.
  DestroyNow(blur);
  EXPECT_TRUE(draws() && !background->ActiveAndEnabled());
}

TEST_F(Passes, AFieldsLayersAreColouredFromTheTopAndStacked) {
  Mesh *source = Make<Mesh>(), *baked = Make<Mesh>();
  // All at height 0, so the baked y is the lift alone.
  source->Vertices(std::vector(4, Vec3(0)));
  // Blue 204, 102 and 0 make the keys 80, 40 and 0. Red 0 in the first vertex puts it right at the
  // edge, 255 far from it.
  source->Colors(std::vector<Color32>{{0, 0, 204}, {255, 0, 204}, {255, 0, 102}, {255, 0, 0}});
  source->Triangles(std::array{0, 1, 2});
  auto* field = Make<FieldEditorModifyierScriptableObject>();
  // Two colours for three layers: the bottom one falls back to transparent white, and the mismatch
  // is logged without stopping the bake.
  field->config = {{{1, 0, 0, 0.4f}}, {{0, 1, 0, 1}}};
  field->layerOffset = 11;
  field->Bake(*source, *baked);
  EXPECT_THAT(log.Take(), HasSubstr("应该的层数3 实际的层数:2"));
  // The edge vertex doubles its alpha, 0.4 * 2 = 0.8 or 204; its neighbour in the same layer keeps
  // 0.4, or 102.
  EXPECT_EQ(baked->Colors(), (std::vector<Color32>{{255, 0, 0, 204}, {255, 0, 0, 102}, {0, 255, 0, 255}, {255, 255, 255, 0}}));
  // The lift is (11 - 1) * key / 100, so 8, 4 and 0 from the top layer down.
  EXPECT_EQ(baked->Vertices(), (std::vector<Vec3>{{0, 8, 0}, {0, 8, 0}, {0, 4, 0}, {0, 0, 0}}));
  EXPECT_EQ(baked->Triangles(), source->Triangles());
}

}  // namespace
