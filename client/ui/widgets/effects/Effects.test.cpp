/*
 * Checks the widgets' effects in two ways. The Effects tests build nodes on a screen, let time
 * pass with Run and read back orders, materials, sizes and scales; the EffectPictures tests draw
 * frames and look at single points of the picture. Many tests hide, show or clone a node halfway,
 * because these components change state on enabling and a clone carries over what its source had
 * at that moment. Global state such as the time scale and the main camera's getter is put back at
 * the end of the test that sets it.
 */
#include "facade/Cam.h"
#include "facade/UI.h"
#include "host/canvas/Mask.h"
#include "host/draw/SpriteRenderer.h"
#include "host/draw/post/PostEffects.h"
#include "host/draw/post/Volume.h"
#include "host/particles/ParticleSystem.h"
#include "host/particles/ParticleSystemRenderer.h"
#include "host/particles/SpriteMask.h"
#include "host/testing/Stage.h"
#include "scene/screens/Intros.h"
#include "ui/widgets/WidgetTest.h"
#include "ui/widgets/effects/Backdrops.h"
#include "ui/widgets/effects/UIAwardTipsMgr.h"
#include "ui/widgets/effects/UIEffectMask.h"
#include "ui/widgets/effects/UIEffectScale.h"
#include "ui/widgets/effects/UIEffectSuperHexagon.h"
#include "ui/widgets/meshes/Mask3D.h"

using namespace host;
using namespace SlgGame;

namespace {

using Effects = VkGUI::WidgetTest;

// Follows three renderers, one at the outer mark, one at the inner and a sprite below the inner,
// through the ways of setting their order. Each step starts from what the last one left.
TEST_F(Effects, MarksInOneAnotherAddUp) {
  auto* outer = Add<EffectOrder>(screen, "Outer");
  auto* inner = Add<EffectOrder>(outer->gameObject(), "Inner");
  outer->CustomOrder = 2;
  inner->CustomOrder = 5;
  outer->UICanvas = screen->GetComponent<Canvas>();
  Renderer* renderers[] = {outer->gameObject()->AddComponent<ParticleSystemRenderer>(),
                           inner->gameObject()->AddComponent<ParticleSystemRenderer>(),
                           Add<SpriteRenderer>(inner->gameObject(), "Sprite")};
  auto orders = [&] {
    return Format("{0} {1} {2}", renderers[0]->SortingOrder(), renderers[1]->SortingOrder(), renderers[2]->SortingOrder());
  };
  outer->RefreshUICanvas();
  outer->RefreshSortingOrder();
  // The canvas is at 1, so the first gets 1 + 2 and the second 1 + 2 + 5. The sprite is passed
  // over and stays at 0.
  EXPECT_EQ(orders(), "3 8 0");
  screen->SetActive(false);  // before it opens
  outer->StandardOrder = 30;
  // Called while the screen is off, to see that hidden sprites are reached too: 0 + 30 - 10 = 20.
  outer->RefreshSpriteRenderer(10);
  screen->SetActive(true);
  EXPECT_EQ(orders(), "3 8 20");

  auto* group = outer->gameObject()->AddComponent<UIEffectScale>();
  group->RefreshEffectOrder();
  group->SetSortingOrder(100);
  // The group, unlike RefreshSortingOrder, counts the sprite in: 100 + 2 and twice 100 + 7.
  EXPECT_EQ(orders(), "102 107 107");
  group->SetSortingOrderForce(50);
  Run(0);
  // Forcing leaves the marks out, so the three share one order.
  EXPECT_EQ(orders(), "49 49 49");
  screen->SetActive(false);
  // Given while the screen is off, so the order has to reach inactive renderers.
  outer->gameObject()->AddComponent<VkGUI::RendererDepth>()->Order(3);
  screen->SetActive(true);
  EXPECT_EQ(orders(), "3 3 3");
  inner->gameObject()->AddComponent<UIEffectRenderqueue>()->RenderSortQueue = 8;
  Run(0);
  // The queue sits on the inner node and holds only the renderers from there down; the outer one
  // keeps its 3.
  EXPECT_EQ(orders(), "3 8 8");
}

// Follows one stencil material from its first user to its last. Two masks lie around the effects,
// and the stencil value 3 has one bit set for each of them.
TEST_F(Effects, EffectsInMasksShareAStencilMaterial) {
  GameObject* node = screen;
  for (int depth = 0; depth < 2; ++depth) (node = Panel(node, "Mask"))->AddComponent<Mask3D>();
  Material* original = Asset<Material>("effect");
  Renderer* renderers[2];
  for (Renderer*& renderer : renderers) {
    renderer = Add<ParticleSystemRenderer>(node, "Effect");
    renderer->SharedMaterial(original);
    renderer->gameObject()->AddComponent<UIEffectScale>()->Maskable(true);
  }
  Run(0);
  Ref<Material> stencil = renderers[0]->SharedMaterial();
  EXPECT_TRUE(stencil->GetInt("_Stencil") == 3 && renderers[1]->SharedMaterial() == stencil);
  GameObject* free = GameObject::Instantiate(renderers[0]->gameObject(), screen->transform());
  Run(0);
  EXPECT_EQ(free->GetComponent<Renderer>()->SharedMaterial(), original) << "a copy that comes out of the masks";
  renderers[0]->gameObject()->SetActive(false);
  // The hidden effect gets its own material back, while the shared one lives on through the second
  // effect.
  EXPECT_TRUE(renderers[0]->SharedMaterial() == original && stencil);
  renderers[0]->gameObject()->SetActive(true);
  EXPECT_EQ(renderers[0]->SharedMaterial(), stencil) << "it is drawn in this frame";
  renderers[0]->gameObject()->SetActive(false);
  // Cloned while hidden, so the copy starts with the original material and must fetch the stencil
  // one on activation, without a Run between.
  GameObject* copy = GameObject::Instantiate(renderers[0]->gameObject(), node->transform());
  copy->SetActive(true);
  EXPECT_EQ(copy->GetComponent<Renderer>()->SharedMaterial(), stencil) << "so is a new one";
  DestroyNow(copy);
  renderers[1]->GetComponent<UIEffectScale>()->Maskable(false);
  Run(0);
  // The first effect is hidden, the copy destroyed and the second no longer maskable: with its
  // last user gone the material is destroyed and the reference reads as null.
  EXPECT_TRUE(renderers[1]->SharedMaterial() == original && !stencil);

  GameObject* hidden = Node(node, "Hidden");
  hidden->SetActive(false);
  auto* spare = Add<ParticleSystemRenderer>(hidden, "Effect");
  spare->SharedMaterial(original);
  auto* scale = spare->gameObject()->AddComponent<UIEffectScale>();
  scale->Maskable(true);
  // Called by hand below a hidden parent, where enabling has not done it. Destroying the component
  // must still put the original back.
  scale->SetModifiedMaterial();
  EXPECT_NE(spare->SharedMaterial(), original);
  DestroyNow(scale);
  EXPECT_EQ(spare->SharedMaterial(), original) << "it serves another screen next, though this one never showed it";

  // Seven more masks on top of the two make nine, and only the ninth, beyond the limit of 8, is
  // reported.
  for (int depth = 2; depth < 9; ++depth) (node = Panel(node, "Deep"))->AddComponent<Mask3D>();
  EXPECT_EQ(log.Take(), "Attempting to use a stencil mask with depth > 8: Deep\n");
}

// The sprite mask is scaled to the node's size times 100. The node is resized while hidden, so it
// must measure again when shown, and the copy must have one mask, not a cloned one beside its own.
TEST_F(Effects, AMaskIsAsLargeAsItsNode) {
  GameObject* node = Node(screen, "Masked");
  node->AddComponent<VlkGame::UIEffectMask>();
  Run(0);
  GameObject* copy = GameObject::Instantiate(node, screen->transform());
  node->SetActive(false);
  RectOf(node)->SizeDelta({10, 10});
  node->SetActive(true);
  Run(0);
  for (GameObject* masked : {node, copy}) {
    auto masks = masked->GetComponentsInChildren<SpriteMask>();
    ASSERT_EQ(masks.size(), 1u);
    EXPECT_EQ(masks[0]->transform()->LocalScale(), Vec3(RectOf(masked)->Size() * 100.0f, 0));
  }
}

// Checks the image's size and place, the counting of frames and the clone.
TEST_F(Effects, ABackdropCoversTheScreenAndCountsItsFrames) {
  Screen::Resize(2400, 1080);
  screen->AddComponent<CanvasScaler>()->ReferenceResolution({1334, 750});
  Run(0);
  GameObject* node = Node(screen, "Shop", {100, 100}, {50, 0});
  Node(node, "Child");
  node->AddComponent<UIEffectBlack>();
  // The image was added after "Child" but is moved to the front of the children, so it is child 0.
  auto* black = node->transform()->Child(0)->GetComponent<Image>();
  EXPECT_TRUE(black->rectTransform()->Size() == Vec2(1666, 750) && black->Color().a == 0.82f);
  // The node stands 50 to the right of the middle, which the image makes up for.
  EXPECT_NEAR(black->transform()->LocalPosition().x, -50, 0.01f);
  // The sign says open or close and the rest is the frame's name. "Town" does not begin with
  // "Shop" and is ignored. The second "-Shop1" in a row changes nothing, and the last one undoes
  // two openings at once.
  for (const char* step : {"+Town", "+Shop1", "+Shop2", "-Shop2", "-Shop1", "-Shop1", "+Shop1", "+Shop1", "-Shop1"}) {
    (*step == '+' ? UI::OnOpenFrame : UI::OnCloseFrame)(step + 1);
    heard += UIEffectBlack::IsActiveState() ? "1" : "0";
  }
  EXPECT_EQ(Heard(), "011100110");
  Screen::Resize(750, 1334);
  SlgGame::Facade::UI::OnScrrenInfoChange(750, 1334, Screen::Orientation());
  EXPECT_EQ(black->rectTransform()->Size(), Vec2(1334, 2372)) << "also when the player turns the device or unfolds it";
  // The two are "Child" and the cloned image, which the copy takes over instead of making another.
  EXPECT_EQ(GameObject::Instantiate(node, screen->transform())->transform()->ChildCount(), 2) << "a copy is no darker";
}

// The time scale is 0 throughout, so an intro that moves at all runs on real time. The node is at
// scale 2 to tell its own scale from a plain 1.
TEST_F(Effects, IntrosRunInRealTimeAndEndWhereTheNodeWas) {
  Clock::TimeScale(0);
  screen->AddComponent<CanvasScaler>()->ReferenceResolution({800, 600});
  GameObject* node = Node(screen, "Node");
  node->transform()->LocalScale(Vec3(2));
  node->AddComponent<UIEffectCrossFadeAlpha>();
  node->AddComponent<UIEffectCrossFadeScale>()->type = EaseType::linear;
  screen->AddComponent<UIEffectCrossFadeScale>()->type = EaseType::linear;
  // The second round begins with an intro that was cut off after 0.1 seconds and a screen resized
  // to 1600 x 1200, so the canvas must come back to 1600 / 800 = 2.
  for (float canvas : {1, 2}) {
    Run(0.15f, 0.075f);
    EXPECT_NEAR(node->transform()->LocalScale().x, 1, 0.01f);
    EXPECT_NEAR(screen->GetComponent<Canvas>()->ScaleFactor(), 0.25f * canvas, 0.01f);
    EXPECT_LT(node->GetComponent<CanvasGroup>()->Alpha(), 0.9f);
    // Cloned in mid-intro, when the source is near scale 1. The copy must still end at 2, not at
    // the scale it was copied with.
    GameObject* copy = GameObject::Instantiate(node, screen->transform());
    Run(1);
    for (GameObject* one : {node, copy})
      EXPECT_TRUE(one->transform()->LocalScale() == Vec3(2) && one->GetComponent<CanvasGroup>()->Alpha() == 1);
    DestroyNow(copy);
    EXPECT_EQ(screen->GetComponent<Canvas>()->ScaleFactor(), canvas);
    screen->SetActive(false);
    screen->SetActive(true);
    Run(0.1f);
    screen->SetActive(false);
    Screen::Resize(1600, 1200);
    screen->SetActive(true);
  }
  // The scale is global and would stop the clock for later tests.
  Clock::TimeScale(1);
}

// The template is hidden before a frame has run, so its intro has begun but not ended. A row
// cloned from it has to reach the full scale of 1, not stay at the size where the intro starts.
TEST_F(Effects, RowsGrowToTheSizeOfATemplateThatWasHiddenAtOnce) {
  GameObject* source = Node(screen, "Template");
  source->AddComponent<UIEffectCrossFadeScale>();
  source->SetActive(false);
  GameObject* row = GameObject::Instantiate(source, screen->transform());
  row->SetActive(true);
  Run(1);
  EXPECT_EQ(row->transform()->LocalScale(), Vec3(1));
}

// The image is what blocks touches, so the test watches whether it is enabled.
TEST_F(Effects, AWipeBlocksTouchesUntilItHasRun) {
  auto* wipe = Add<UIEffectSuperHexagon>(screen, "Wipe", {300, 200});
  wipe->SCShader = Shader::Find("ui");
  Run(0.25f);
  EXPECT_TRUE(wipe->image->Enabled() && wipe->image->rectTransform()->Size() == Vec2(300, 200));
  EXPECT_EQ(wipe->image->Material()->GetFloat("_Progress"), -1);
  Run(0.3f);
  EXPECT_FALSE(wipe->image->Enabled());
  wipe->effectType = UIEffectSuperHexagon::EffectType::Radius;
  RectOf(wipe->gameObject())->SizeDelta({400, 300});
  wipe->Enabled(false);
  wipe->Enabled(true);
  // Cut off after 0.1 seconds and started again: the radius of 0.9 further down is reached in the
  // 0.25 seconds since the restart, and the image has the size set while the wipe was off.
  Run(0.1f);
  wipe->Enabled(false);
  wipe->Enabled(true);
  Run(0.25f);
  EXPECT_EQ(wipe->image->rectTransform()->Size(), Vec2(400, 300));
  EXPECT_NEAR(wipe->image->Material()->GetFloat("_Radius"), 0.9f, 0.001f);
  Run(0);
  EXPECT_FALSE(wipe->image->Enabled());
  wipe->Enabled(false);
  wipe->Enabled(true);
  Run(0.1f);
  wipe->Enabled(false);
  wipe->Enabled(true);
  Run(0);
  EXPECT_LT(wipe->image->Material()->GetFloat("_Radius"), 0.1f) << "one that was cut short begins anew";
  // Cloned during a wipe, so the image is copied along. The copy must go on with that child and
  // not add a second.
  GameObject* copy = GameObject::Instantiate(wipe->gameObject(), screen->transform());
  Run(0);
  EXPECT_EQ(copy->transform()->ChildCount(), 1) << "of two wipes one would never end";
}

// Tips appear below one another, move up and are reused.
TEST_F(Effects, TipsStackUpAndMoveOn) {
  GameObject* box = Node(screen, "Tips");
  Node(Node(box, "Template", {100, 40}, {0, 100}), "Content");
  auto* tips = box->AddComponent<UIAwardTipsMgr>();
  int wanted = 7;
  // Each tip that is filled asks for another until the counter runs out, so AddTip is also called
  // from inside the manager's own callback.
  tips->SetData(nullptr, [&](GameObject* content) {
    if (content->Name() == "Content" && --wanted > 0) tips->AddTip();
  });
  auto shown = [&] {
    // Sorted from the top down; tips at the same height count once.
    std::set<float, std::greater<>> heights;
    for (Transform* tip : box->transform()->Children())
      if (tip->gameObject()->ActiveSelf()) heights.insert(tip->rectTransform()->AnchoredPosition().y);
    return heights;
  };
  tips->AddTip();
  tips->AddTip();
  Run(0.2f);
  EXPECT_THAT(shown(), testing::ElementsAre(100));
  Run(1);
  // Five tips, each 40 lower than the one above, which is the template's height; the top one is
  // where the template stands.
  EXPECT_THAT(shown(), testing::ElementsAre(100, 60, 20, -20, -60));
  Run(0.14f);
  // Caught on the way: the highest tip is between two places of the stack.
  EXPECT_THAT(*shown().begin(), testing::AllOf(testing::Gt(60), testing::Lt(100)));
  EXPECT_EQ(GameObject::Instantiate(box, screen->transform())->transform()->ChildCount(), 1) << "a copy has only its template";
  Run(3);
  // Six children are the template and five tips, fewer than the seven contents filled, so tips
  // were used again.
  EXPECT_TRUE(wanted == 0 && shown().empty() && box->transform()->ChildCount() == 6);
  tips->AddTip();
  Run(0);
  box->SetActive(false);
  EXPECT_TRUE(shown().empty());
  tips->CacheTip(tips->GetTip().get());
  // The text is Chinese for a repeated release.
  EXPECT_EQ(log.Take(), "重复释放\n");
}

class EffectPictures : public Stage {
 protected:
  // A white square of that many units, drawn at that order.
  SpriteRenderer* Square(Transform* parent, float size, int order) {
    auto* square = GameObject::Create("square", parent)->AddComponent<SpriteRenderer>();
    auto* white = Make<Texture>(1, 1);
    white->SetPixels(std::array{Color32()});
    // One pixel at 1 / size pixels to the unit: for size 4 that is 0.25, so the pixel is 4 units
    // wide.
    square->Sprite(Make<Sprite>(white, Rect{0, 0, 1, 1}, Vec2(0.5f), 1 / size));
    square->SharedMaterial(Make<Material>("sprite"));
    square->SortingOrder(order);
    return square;
  }
};

// The same effect is drawn inside two nested masks, first of Mask3D and then of plain Mask, and is
// seen only in the first round.
TEST_F(EffectPictures, OnlyAMaskThatStaysCutsWhatFollowsTheCanvas) {
  for (bool stays : {true, false}) {
    auto* canvas = GameObject::CreateWith<RectTransform>("canvas")->AddComponent<Canvas>();
    canvas->RenderMode(RenderMode::ScreenSpaceCamera);
    canvas->WorldCamera(camera);
    canvas->PlaneDistance(10);
    Transform* parent = canvas->transform();
    // A wide mask and a tall one inside it leave only the 20 x 20 square in the middle.
    for (Vec2 size : {Vec2(100, 20), Vec2(20, 60)}) {
      GameObject* node = GameObject::CreateWith<RectTransform>("mask", parent);
      (parent = node->transform())->rectTransform()->SizeDelta(size);
      node->AddComponent<Image>();
      (stays ? node->AddComponent<Mask3D>() : node->AddComponent<Mask>())->ShowMaskGraphic(false);
    }
    Square(parent, 200, 5)->gameObject()->AddComponent<UIEffectScale>()->Maskable(true);
    Frame(2);
    EXPECT_EQ(Shows(0, 0), stays);
    // One point lies along the wide mask and one along the tall mask, so each would show if the
    // other mask were not applied.
    EXPECT_FALSE(Shows(3, 0) || Shows(0, 2));
    DestroyNow(canvas->gameObject());
  }
}

// The square's edge is at x = 2, so red at 2.4 can come only from the blur. Each step is judged by
// that one point.
TEST_F(EffectPictures, ABlurComesAndGoesWithItsPanel) {
  Square(nullptr, 4, 0);
  camera->RenderPostProcessing(true);
  camera->gameObject()->AddComponent<Volume>();
  Facade::Cam::GetMainCamera = [&] { return camera; };
  auto* blur = GameObject::Create("panel")->AddComponent<UIBlur>();
  auto spill = [&] {
    Frame();
    return At(2.4f, 0).r;
  };
  blur->AnimationTime = 1;
  blur->MakeBlur();
  // Taken early in a fade of one second, as the weak value that the full blur must more than
  // double.
  int early = spill();
  Frame(2);
  // Drops the profile and the blur with it; the camera's event must make the panel's blur show
  // again.
  camera->GetComponent<Volume>()->Profile(nullptr);
  Facade::Cam::ChangeCameraState(camera);
  EXPECT_TRUE(early > 0 && spill() > 2 * early) << "it goes on as dusk falls";
  UIBlur::ForceRemoveBlur();
  EXPECT_EQ(spill(), 0);
  // Without a fade the full strength is there in the first frame.
  blur->AnimationTime = 0;
  blur->MakeBlur();
  EXPECT_GT(spill(), 2 * early);
  blur->TextureMask = Make<Texture>(1, 1);
  blur->MakeBlur();
  EXPECT_EQ(spill(), 0) << "a mask that covers nothing";
  blur->TextureMask = nullptr;
  blur->MakeBlur();
  // The hidden window's MakeBlur returns early and leaves the lower blur alone. The shown one goes
  // on top, and its destruction must bring the lower one back.
  for (bool shows : {false, true}) {
    GameObject* window = GameObject::Create("window above");
    window->SetActive(shows);
    window->AddComponent<UIBlur>()->MakeBlur();
    DestroyNow(window);
  }
  EXPECT_GT(spill(), 2 * early);
  blur->gameObject()->TellScreenShown(false);
  EXPECT_EQ(spill(), 0);
  // A request made while the screen is hidden is dropped, not kept for later, so it is made again
  // once the screen is shown.
  blur->MakeBlur();
  EXPECT_EQ(spill(), 0);
  blur->gameObject()->TellScreenShown(true);
  blur->MakeBlur();
  EXPECT_GT(spill(), 0);
  blur->Enabled(false);
  EXPECT_EQ(spill(), 0);
  // The getter captures this test by reference and must not outlive it.
  Facade::Cam::GetMainCamera = nullptr;
}

}  // namespace
