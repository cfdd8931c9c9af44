/*
 * Checks what a canvas writes, how it groups, cuts and orders its draws, and which pixels come
 * out. The tests on the shared fixture change a transform, graphic or group, run a frame by hand,
 * and then read the write counter, vertices, batches and nodes of the tree. A change reaches those
 * only through Loop::Run, so each look at them has to come after a frame. The last test opens an
 * off-screen window of its own and compares captured pixels instead.
 */
#include "host/canvas/CanvasTest.h"
#include "host/canvas/CanvasTree.h"
#include "host/canvas/Image.h"
#include "host/canvas/Mask.h"
#include "host/draw/Camera.h"
#include "host/draw/Graphics.h"
#include "host/draw/Material.h"
#include "host/draw/Sprite.h"
#include "host/window/Window.h"

using namespace host;

namespace {

class Drawn : public CanvasTest {};

TEST_F(Drawn, OnlyWhatChangedIsWrittenAnew) {
  Canvas* inner = Add<Canvas>(root, {300, 300});
  Graphic *a = Add<Graphic>(inner->transform()), *b = Add<Graphic>(inner->transform(), {10, 10}, {100, 0});
  Add<Graphic>(root);
  Loop::Run(2);
  CanvasTree &tree = inner->Tree(), &outer = canvas->Tree();
  // Gives the number of graphics that the inner tree wrote in one frame, and checks that the tree
  // around it wrote none.
  auto writes = [&](auto change) {
    int before = tree.Writes(), around = outer.Writes();
    change();
    Loop::Run(1);
    EXPECT_EQ(outer.Writes(), around);
    return tree.Writes() - before;
  };
  EXPECT_EQ(writes([] {}), 0);
  // Vertices are kept in the space of their own canvas, whose root has the identity as its place,
  // so moving the whole canvas rewrites nothing.
  EXPECT_EQ(writes([&] { inner->rectTransform()->AnchoredPosition({50, 50}); }), 0);
  EXPECT_EQ(writes([&] { a->rectTransform()->AnchoredPosition({1, 1}); }), 1);
  EXPECT_EQ(writes([&] { b->Color({1, 0, 0, 1}); }), 1);
  // Vertex 4 is the first of b, behind the four of a. b is 10 wide around x = 100, so its corner
  // lies at 100 - 5 = 95.
  EXPECT_EQ(tree.Vertices()[4].position, Vec3(95, -5, 0));
  EXPECT_EQ(tree.Vertices()[4].color, Color32(255, 0, 0, 255));
  EXPECT_EQ(tree.Batches().size(), 1u);
}

TEST_F(Drawn, WhatCameFromAnotherCanvasMovesOn) {
  Canvas* canvases[] = {Add<Canvas>(root), Add<Canvas>(root)};
  auto* guest = Add<Graphic>(canvases[0]->transform(), {10, 10});
  for (int to : {1, 0, 1}) {
    Loop::Run(1);
    guest->transform()->Parent(canvases[to]->transform(), false);
    Loop::Run(1);
    // The move comes a frame after the change of parent, so it arrives only if the guest now notes
    // its moves in the new tree. For canvas 1 the left edge is 30 - 5 = 25.
    guest->rectTransform()->AnchoredPosition({float(10 * to + 20), 0});
    Loop::Run(1);
    EXPECT_EQ(canvases[to]->Tree().Vertices()[0].position, Vec3(10 * to + 15, -5, 0));
  }
}

class Reader : public Component {
  DESCRIBE(Reader, Component)

 public:
  float width = 0;
  unsigned Passes() const override { return kUpdate; }
  // Reads the size inside the update pass, so the canvas must have taken on the new screen size
  // earlier in the same frame.
  void Update() override { width = transform()->rectTransform()->Size().x; }
};

TEST_F(Drawn, UpdatesFindATurnedScreenAsItIs) {
  auto* reader = root->gameObject()->AddComponent<Reader>();
  Loop::Run(1);
  Screen::Resize(600, 800);
  Loop::Run(1);
  EXPECT_EQ(reader->width, 600);
}

TEST_F(Drawn, WhatIsResizedOutOfSightFitsWhenItShows) {
  RectTransform* bar = Node(root);
  auto* fill = Add<Graphic>(bar, {0, 0});
  fill->rectTransform()->Anchors({0, 0}, {1, 1});
  // Hides the parent first and then the graphic itself. The bar grows from 100 to 200 and then to
  // 400, so the corner is expected at 100 and then at 200.
  for (GameObject* hidden : {bar->gameObject(), fill->gameObject()}) {
    Loop::Run(1);
    hidden->SetActive(false);
    bar->SizeDelta(bar->SizeDelta() * 2.0f);
    hidden->SetActive(true);
    Loop::Run(1);
    EXPECT_EQ(fill->Mesh().vertices[2].position, Vec3(bar->SizeDelta() * 0.5f, 0));
  }
}

TEST_F(Drawn, EqualLooksAreOneDrawUnlessSomethingLiesBetween) {
  Material paper("ui"), ink("ui");
  auto page = [&](Vec2 at) {
    Graphic* back = Add<Graphic>(root, {50, 50}, at);
    back->Material(&paper);
    Add<Graphic>(back->transform(), {40, 10})->Material(&ink);
    return back->rectTransform();
  };
  page({0, 0});
  RectTransform* second = page({60, 0});
  auto draws = [&] {
    Loop::Run(1);
    return canvas->Tree().Batches().size();
  };
  EXPECT_EQ(draws(), 2u);
  second->AnchoredPosition({55, 0});
  EXPECT_EQ(draws(), 2u);
  // The second page now spans 5 to 55 and the first writing -20 to 20, so paper, ink, paper, ink
  // must stay four draws.
  second->AnchoredPosition({30, 0});  // over the first one's writing
  EXPECT_EQ(draws(), 4u);
  second->AnchoredPosition({30, 40});
  // The frame of the move only patches the four old batches. Packing into fewer waits for a frame
  // in which nothing moves, hence the extra run.
  draws();
  EXPECT_EQ(draws(), 2u);
  second->AnchoredPosition({30, 0});
  second->SizeDelta({1e12f, 50});  // also where it ends far outside
  EXPECT_EQ(draws(), 4u);
}

TEST_F(Drawn, GroupsFadeAndMasksCutWhatIsBelow) {
  auto* mask = Add<RectMask2D>(root, {100, 100});
  auto* group = Add<CanvasGroup>(mask->transform());
  Graphic* inside = Add<Graphic>(group->transform(), {20, 20});
  Graphic* outside = Add<Graphic>(group->transform(), {20, 20}, {200, 0});
  Graphic* free = Add<Graphic>(group->transform(), {20, 20}, {200, 0});
  free->Maskable(false);
  group->Alpha(0.5f);
  Loop::Run(1);
  const auto& nodes = canvas->Tree().Nodes();
  auto shown = [&](Graphic* graphic) {
    return std::any_of(nodes.begin(), nodes.end(), [&](auto& node) { return node.graphic == graphic && node.shown; });
  };
  EXPECT_TRUE(shown(inside) && !shown(outside) && shown(free));
  EXPECT_EQ(canvas->Tree().Batches().size(), 2u);
  // Half alpha becomes the factor 128, and 255 * 128 >> 8 is 127.
  EXPECT_EQ(canvas->Tree().Vertices()[0].color.a, 127);
  outside->rectTransform()->AnchoredPosition({0, 0});
  group->Alpha(0);
  Loop::Run(1);
  EXPECT_TRUE(!shown(inside) && !shown(outside) && !shown(free));
  group->Alpha(1);
  Loop::Run(1);
  EXPECT_TRUE(shown(inside) && shown(outside) && shown(free));
}

TEST_F(Drawn, ACanvasIsCutWhereItLies) {
  auto* bag = Add<RectMask2D>(root, {40, 40});
  auto* card = Add<Canvas>(bag->transform());
  Add<Graphic>(card->transform());
  // The clip number of the card's first batch: 0 is the clip handed in from the surrounding
  // canvas, -1 is none.
  auto clip = [card] {
    Loop::Run(1);
    return card->Tree().Batches().at(0).clip;
  };
  EXPECT_EQ(clip(), 0);
  card->transform()->Parent(root, false);
  EXPECT_EQ(clip(), -1);
  card->transform()->Parent(bag->transform(), false);
  EXPECT_EQ(clip(), 0);
}

TEST_F(Drawn, CanvasesOfOneOrderLieAsInTheTree) {
  std::vector<Canvas*> cards(3);
  for (Canvas*& card : cards) {
    card = Add<Canvas>(root);
    card->OverrideSorting(true);
  }
  // Switching a canvas off and on must not put it behind its equals; only its place among the
  // siblings counts.
  cards[0]->gameObject()->SetActive(false);
  cards[0]->gameObject()->SetActive(true);
  cards[1]->transform()->SetAsLastSibling();
  Loop::Run(1);
  EXPECT_EQ(Canvas::Sorted(), (std::vector{canvas, cards[0], cards[2], cards[1]}));
}

TEST(Screens, CanvasesLieOverTheSceneInTheirOrder) {
  Window::Open({.width = 200, .height = 100, .offScreen = true});
  auto* camera = GameObject::Create("camera")->AddComponent<Camera>();
  // An odd place and turn of the camera show that its canvases follow it.
  camera->transform()->Position({3000, 7, 500});
  camera->transform()->LocalEulerAngles({20, 140, 0});
  camera->BackgroundColor({0, 0, 0, 1});
  auto make = [&](Camera* seen, int order, Color color, Vec2 at) {
    auto* canvas = GameObject::CreateWith<RectTransform>("canvas")->AddComponent<Canvas>();
    canvas->RenderMode(seen ? RenderMode::ScreenSpaceCamera : RenderMode::ScreenSpaceOverlay);
    canvas->WorldCamera(seen);
    canvas->SortingOrder(order);
    auto* square = GameObject::CreateWith<RectTransform>("square", canvas->transform());
    square->transform()->rectTransform()->SizeDelta({40, 40});
    square->transform()->rectTransform()->AnchoredPosition(at);
    square->AddComponent<Graphic>()->Color(color);
    return canvas;
  };
  // The middle of the screen is x = 100, so red covers 50 to 90, green 70 to 110 and blue 110 to
  // 150. Red and green share 70 to 90, where the sorting order decides.
  Canvas* red = make(camera, 2, {1, 0, 0, 1}, {-30, 0});
  make(camera, 1, {0, 1, 0, 1}, {-10, 0});
  make(nullptr, 0, {0, 0, 1, 1}, {30, 0});
  auto pixel = [](int x) {
    Window::Frame();
    return Graphics::Capture().At(x, 50);
  };
  const Color32 kRed{255, 0, 0, 255}, kGreen{0, 255, 0, 255}, kBlue{0, 0, 255, 255}, kBlack{0, 0, 0, 255};
  EXPECT_EQ(pixel(51), kRed);
  EXPECT_EQ(pixel(80), kRed);
  EXPECT_EQ(pixel(100), kGreen);
  EXPECT_EQ(pixel(112), kBlue);
  red->SortingOrder(0);
  EXPECT_EQ(pixel(80), kGreen);
  // Screens hide by being put behind what the camera sees.
  red->PlaneDistance(red->PlaneDistance() + 10000);
  EXPECT_EQ(pixel(60), kBlack);
  red->PlaneDistance(red->PlaneDistance() - 10000);
  EXPECT_EQ(pixel(60), kRed);
  // A mask shows what is below it only where it has pixels itself.
  Transform* square = red->transform()->Child(0);
  auto* inside = GameObject::CreateWith<RectTransform>("inside", square);
  inside->AddComponent<Graphic>()->Color({0, 0, 1, 1});
  // The child reaches past the square's left edge at 50, so it shows at 30 until the mask cuts it
  // there.
  EXPECT_EQ(pixel(30), kBlue);
  auto* mask = square->gameObject()->AddComponent<Mask>();
  EXPECT_EQ(pixel(30), kBlack);
  EXPECT_EQ(pixel(60), kBlue);
  // Moves the child off the left part of the square, so that 53 shows the mask's own graphic, and
  // nothing once that is hidden.
  inside->transform()->rectTransform()->AnchoredPosition({60, 0});
  EXPECT_EQ(pixel(53), kRed);
  mask->ShowMaskGraphic(false);
  EXPECT_EQ(pixel(53), kBlack);
  Scene::UnloadAll();
  Window::Close();
}

}  // namespace
