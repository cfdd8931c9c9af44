/*
 * Plays touches on a screen with two buttons and compares what the buttons and masks report. Ear
 * and the callbacks append words to one shared string, `heard`; Tap, Drag or Touch makes the
 * gesture, and Heard hands the string over and leaves it empty, so an expectation covers what came
 * since the last one. The tests of shapes read a mask's mesh instead and measure it with Covered.
 */
#include "ui/widgets/WidgetTest.h"
#include "ui/widgets/guide/GuideHightLightMask.h"
#include "ui/widgets/guide/HolloweOutImage.h"
#include "ui/widgets/guide/NoviceGuideFilter.h"
#include "ui/widgets/guide/UIBackGround.h"
#include "ui/widgets/input/DragEventTriggerListener.h"
#include "ui/widgets/loading/LazyLoadImage.h"

using namespace host;
using SlgGame::NoviceGuideFilter;

namespace {

// Notes pointer and drag events under its node's name, so a full tap on `a` reads "a:down a:up
// a:click ". `heard` must be set before the first event. `ended` runs after the end of a drag is
// noted and lets a test change the scene from inside the handler.
struct Ear : Component,
             IPointerDownHandler,
             IPointerUpHandler,
             IPointerClickHandler,
             IBeginDragHandler,
             IDragHandler,
             IEndDragHandler {
  std::string* heard = nullptr;
  Func<void> ended;
  void Note(const char* event) { *heard += Name() + event; }
  void OnPointerDown(PointerEventData&) override { Note(":down "); }
  void OnPointerUp(PointerEventData&) override { Note(":up "); }
  void OnPointerClick(PointerEventData&) override { Note(":click "); }
  void OnBeginDrag(PointerEventData&) override { Note(":begin "); }
  void OnDrag(PointerEventData&) override { Note(":drag "); }
  void OnEndDrag(PointerEventData&) override {
    Note(":end ");
    if (ended) ended();
  }
};

// Opens these members to the tests, which set a hole by its points.
struct Holed : HolloweOutImage {
  using HolloweOutImage::m_HollowAreaEnableRaycast, HolloweOutImage::m_HollowOutPoints;
};

// `a` is in the middle of the screen, `b` beside it.
class Guide : public VkGUI::WidgetTest {
 protected:
  void SetUp() override {
    WidgetTest::SetUp();
    frames.uiCamera = nullptr;
    a = Button("a", {0, 0});
    Button("b", {200, 0});
  }
  GameObject* Button(const std::string& name, Vec2 position) {
    GameObject* node = Panel(screen, name, {100, 100}, position);
    node->AddComponent<Ear>()->heard = &heard;
    return node;
  }
  std::string Tapped(Vec2 at) {
    Tap(at);
    return Heard();
  }

  // Of the triangles from `first` on.
  static float Covered(const UIMesh& mesh, size_t first = 0, size_t count = 1000) {
    // Half the cross product is a triangle's area, and the absolute value makes its winding
    // irrelevant. Overlapping triangles count twice, so a mesh that overlaps itself gives too
    // large a sum.
    float area = 0;
    auto at = [&](size_t i) { return Vec2(mesh.vertices[mesh.triangles[i]].position); };
    for (size_t i = 3 * first; i < std::min(mesh.triangles.size(), 3 * (first + count)); i += 3)
      area += std::abs(LineSegment::Cross(at(i), at(i + 1), at(i + 2))) / 2;
    return area;
  }

  GameObject* a = nullptr;
  // Screen points: the middle of 800 by 600, and 200 to the right of it, where SetUp puts the
  // buttons.
  const Vec2 onA{400, 300}, onB{600, 300};
};

TEST_F(Guide, TheLightFollowsItsArrow) {
  auto* mask = Add<VkGUI::GuideHightLightMask>(screen, "Mask", {800, 600});
  mask->Color({0, 0, 0, 0.5f});
  mask->arrow = RectOf(Node(screen, "Arrow", {60, 40}, {100, 50}));
  Run(0);
  const UIMesh& mesh = mask->Mesh();
  // Four quads of shade around the arrow and one for the light itself. The shade's 8 triangles
  // cover 480000 - 2400 = 477600.
  ASSERT_EQ(mesh.vertices.size(), 20u);
  EXPECT_EQ(Covered(mesh, 0, 8), 800 * 600 - 60 * 40);
  EXPECT_TRUE(mesh.vertices[0].uv == Vec2(0.05f) && mesh.vertices[0].color == (Color32{0, 0, 0, 128}));
  // The second corner of the light is the arrow's lower right: 100 + 60 / 2 = 130 and 50 - 40 / 2
  // = 30.
  EXPECT_TRUE(mesh.vertices[17].position == Vec3(130, 30, 0) && mesh.vertices[17].uv == Vec2(1, 0));
  EXPECT_EQ(mesh.vertices[17].color, Color32());
}

TEST_F(Guide, TheLightPassesOnWhatBeganInsideIt) {
  auto* mask = Add<VkGUI::GuideHightPassEventLightMask>(screen, "Mask", {800, 600});
  mask->arrow = RectOf(a);
  mask->AnimUI(a);
  mask->ClickHandOut([&] { heard += "out "; });
  mask->ClickPointUp([&] { heard += "lifted "; });
  EXPECT_EQ(Tapped(onA), "a:down a:up lifted a:click ");
  // A tap outside the light reaches no button; ClickHandOut runs twice, with ClickPointUp between.
  EXPECT_EQ(Tapped(onB), "out lifted out ");
  // Without drag mode the moves are swallowed, and a release outside still counts as a click on
  // the target.
  EXPECT_EQ((Drag(onA, onB, 1), Heard()), "a:down a:up lifted a:click ");
  mask->IsDragMode(true);
  EXPECT_EQ((Drag(onA, onB, 1), Heard()), "a:down a:begin a:drag a:up lifted a:click a:end ");
  EXPECT_EQ((Drag(onB, onA, 1), Heard()), "out lifted out ");

  GameObject* b = screen->transform()->Find("b")->gameObject();
  // The arrow moves to `b` and drag mode ends while the finger is down. The release must still go
  // to `a`, which had the press, and close its drag.
  Touch(TouchPhase::Began, onA);
  Touch(TouchPhase::Moved, onB);
  mask->arrow = RectOf(b);
  mask->AnimUI(b);
  mask->IsDragMode(false);
  Touch(TouchPhase::Ended, onB);
  EXPECT_EQ(Heard(), "a:down a:begin a:drag a:up lifted a:click a:end ") << "the next step has begun under the finger";
  // The light is on `b` now, so a tap on `a` falls outside, and this callback moves the light
  // under the finger.
  mask->ClickHandOut([&] {
    mask->arrow = RectOf(a);
    mask->AnimUI(a);
  });
  EXPECT_EQ(Tapped(onA), "lifted ") << "a tap that only leads to the next step is no click there";
  mask->IsDragMode(true);

  Touch(TouchPhase::Began, onA);
  Touch(TouchPhase::Moved, onB);
  // Hiding the mask in mid-drag gives the button its up and end, but no click and no ClickPointUp;
  // the later release is silent.
  mask->gameObject()->SetActive(false);
  EXPECT_EQ(Heard(), "a:down a:begin a:drag a:up a:end ");
  Touch(TouchPhase::Ended, onB);
  EXPECT_EQ(Heard(), "");

  mask->gameObject()->SetActive(true);
  // The callback hides the mask from inside the release: the click is left out, yet the drag is
  // still ended.
  mask->ClickPointUp([&] { mask->gameObject()->SetActive(false); });
  EXPECT_EQ((Drag(onA, onB, 1), Heard()), "a:down a:begin a:drag a:up a:end ") << "the release ends the step";
}

TEST_F(Guide, WhatIsPickedUpThroughAMaskIsPutDownAgain) {
  auto* light = Add<VkGUI::GuideHightPassEventLightMask>(screen, "Light", {800, 600});
  light->arrow = RectOf(a);
  light->AnimUI(a);
  GameObject* item = Node(screen, "item");
  auto* drag = VkGUI::DragEventTriggerListener::GetDragToDrop(a, item, false, false);
  drag->parameter = 1;
  drag->onDragToDropEnd += [&](const std::any&, GameObject*, bool) { heard += "down "; };
  // Without its Ear the button adds nothing, and just the drop is heard.
  DestroyNow(a->GetComponent<Ear>());
  // Both masks exist before the first round. The light is switched off at its end, so the second
  // round tests the frame alone.
  for (GameObject* mask : {light->gameObject(), Add<NoviceGuideFilter>(screen, "Frame", {800, 600})->gameObject()}) {
    Touch(TouchPhase::Began, onA);
    Run(1.7f);
    Touch(TouchPhase::Moved, onB);
    Touch(TouchPhase::Ended, onB);
    EXPECT_EQ(Heard(), "down ") << mask->Name();
    // The drop point seen from the middle of the screen: 600 - 400 = 200.
    EXPECT_EQ(RectOf(item)->AnchoredPosition(), Vec2(200, 0)) << mask->Name();
    light->gameObject()->SetActive(false);
  }
}

TEST_F(Guide, EachFingerHasItsOwnWayThroughAMask) {
  auto finger = [](int id, TouchPhase phase, Vec2 at) { Input::SendTouch(id, phase, at); };
  auto* light = Add<VkGUI::GuideHightPassEventLightMask>(screen, "Mask", {800, 600});
  light->arrow = RectOf(a);
  light->AnimUI(a);
  light->IsDragMode(true);
  // Hides the mask while it is still passing the end of the drag on.
  a->GetComponent<Ear>()->ended = [&] { light->gameObject()->SetActive(false); };
  finger(0, TouchPhase::Began, onA);
  Run(0);
  finger(0, TouchPhase::Moved, onB);
  // The second finger starts outside the light and is lifted over `a`. It must neither reach the
  // button nor disturb the first finger's drag.
  finger(1, TouchPhase::Began, onB);
  Run(0);
  finger(1, TouchPhase::Moved, onA);
  Run(0);
  finger(1, TouchPhase::Ended, onA);
  Run(0);
  finger(0, TouchPhase::Ended, onB);
  Run(0);
  EXPECT_EQ(Heard(), "a:down a:begin a:drag a:up a:click a:end ");

  Add<NoviceGuideFilter>(screen, "Frame", {800, 600});
  // The light is hidden by now. Two presses overlap, and each button must get its up and click
  // from the finger that pressed it.
  finger(0, TouchPhase::Began, onA);
  finger(1, TouchPhase::Began, onB);
  Run(0);
  finger(0, TouchPhase::Ended, onA);
  Run(0);
  finger(1, TouchPhase::Ended, onB);
  Run(0);
  EXPECT_EQ(Heard(), "a:down b:down a:up a:click b:up b:click ");
}

TEST_F(Guide, TheFrameLiesAroundItsTarget) {
  auto* mask = Add<NoviceGuideFilter>(screen, "Mask", {800, 600});
  mask->Sprite(Asset<Sprite>(Asset<Texture>(100, 100), Rect{0, 0, 100, 100}, Vec2(0.5f), 100.0f, Vec4(40)));
  // The target is 40 wide around x = 10, from -10 to 30, and 100 high, from -50 to 50.
  mask->ValidRect = RectOf(Node(a, "Narrow", {40, 100}, {10, 0}));
  Run(0);
  EXPECT_TRUE(mask->Mesh().vertices.empty());
  mask->ShowMask(true);
  Run(0);
  const UIMesh& mesh = mask->Mesh();
  // Nine quads for the sliced frame and four for the shade around it.
  ASSERT_EQ(mesh.vertices.size(), 4u * 13);
  // Two side borders of 40 don't fit a width of 40, so they shrink to 20, and the frame starts at
  // -10 - 20 = -30. The height of 100 has room for both, hence -50 - 40 = -90.
  EXPECT_EQ(mesh.vertices[0].position, Vec3(-30, -90, 0)) << "the side borders shrink to 20";
  // The fifth quad is the middle of the nine and starts at the target's own corner.
  EXPECT_EQ(mesh.vertices[4 * 4].position, Vec3(-10, -50, 0));
  EXPECT_EQ(Covered(mesh), 800 * 600);
  EXPECT_NEAR(mesh.vertices.back().uv.x, 0.04f, 1e-6f);
}

TEST_F(Guide, TheFramePassesOnWhatTheStepAllows) {
  GameObject* between = Button("between", {0, 0});
  between->SetActive(false);
  auto* mask = Add<NoviceGuideFilter>(screen, "Mask", {800, 600});
  mask->ValidRect = RectOf(a);
  EXPECT_EQ(Tapped(onA), "a:down a:up a:click ");
  // With no prefab name locked, a tap beside the target passes too.
  EXPECT_EQ(Tapped(onB), "b:down b:up b:click ");
  // The frame passes no drag events, and a release away from the pressed button is no click.
  EXPECT_EQ((Drag(onA, onB, 1), Heard()), "a:down a:up ");
  mask->LockUIPrefabName = "UI-Town";
  mask->OnTouch = [&](float x, float) { heard += Format("at {0}", x); };
  // Once locked, a touch outside the target stops at the mask, and OnTouch gets its screen
  // position.
  EXPECT_EQ(Tapped(onB), "at 600");
  mask->OnTouch = nullptr;
  // `b` had no press while the lock was on, so it must get no release once the lock is off.
  Touch(TouchPhase::Began, onB);
  mask->LockUIPrefabName = "";
  Touch(TouchPhase::Ended, onB);
  EXPECT_EQ(Heard(), "") << "the step that allows it has begun under the finger";
  mask->LockUIPrefabName = "UI-Town";
  // Made after `a`, this button lies over it. Both hear the tap until OnlyRaycastTarget leaves
  // just the target.
  between->SetActive(true);
  EXPECT_EQ(Tapped(onA), "between:down a:down between:up a:up between:click a:click ");
  mask->OnlyRaycastTarget = true;
  EXPECT_EQ(Tapped(onA), "a:down a:up a:click ");
  Touch(TouchPhase::Began, onA);
  mask->ShowMask(true);
  Touch(TouchPhase::Ended, onA);
  EXPECT_EQ(Heard(), "a:down a:up a:click ");
  Touch(TouchPhase::Began, onA);
  // Hiding the mask under the finger gives the button its up, but no click.
  mask->gameObject()->SetActive(false);
  Touch(TouchPhase::Ended, onA);
  EXPECT_EQ(Heard(), "a:down a:up ") << "the step may end under the finger";
  mask->gameObject()->SetActive(true);
  // While locked and without a target, nothing passes.
  mask->ValidRect = nullptr;
  EXPECT_EQ(Tapped(onA), "");
}

TEST_F(Guide, AHoleIsCutOutOfTheImage) {
  auto* image = Add<Holed>(screen, "Mask", {800, 600});
  // A hole of n points gives n + 4 triangles: 8 for the square of 120 * 120 = 14400, 7 for the
  // triangle of 160 * 130 / 2 = 10400. Two points enclose nothing, and the plain rectangle of 2
  // triangles remains.
  struct {
    std::vector<Vec2> hole;
    size_t triangles;
    float area;
  } cases[] = {{{{-60, -60}, {-60, 60}, {60, 60}, {60, -60}}, 8, 14400},
               {{{0, 90}, {80, -40}, {-80, -40}}, 7, 10400},
               {{{0, 0}, {9, 9}}, 2, 0}};
  for (const auto& one : cases) {
    image->m_HollowOutPoints = one.hole;
    image->m_HollowAreaEnableRaycast = true;
    image->SetVerticesDirty();
    EXPECT_EQ(Tapped(onA), "");
    EXPECT_EQ(image->Mesh().triangles.size(), 3 * one.triangles);
    EXPECT_EQ(Covered(image->Mesh()), 800 * 600 - one.area);
    image->m_HollowAreaEnableRaycast = false;
    // With the hole open to touches, the tap reaches `a` behind it, unless the case has no hole.
    EXPECT_EQ(Tapped(onA).empty(), one.area == 0);
    EXPECT_EQ(Tapped(onB), "");
  }
  image->m_HolloweOutType = Holed::HolloweOutType::Rect;
  image->m_UseSource_Rect = screen->transform()->Find("b")->rectTransform();
  image->ReBuildVertices();
  // The hole now follows `b`: 200 - 50 = 150 on the left and -50 at the bottom.
  EXPECT_EQ(image->m_HollowOutPoints.at(0), Vec2(150, -50));
  EXPECT_TRUE(Tapped(onA).empty() && !Tapped(onB).empty());
}

TEST_F(Guide, APolygonNarrowsWhereAButtonIsHit) {
  auto* polygon = a->AddComponent<PolygonCollider2D>();
  // The notch reaches up to the middle, so 20 above it is inside the polygon and 20 below it is
  // outside, though both points lie in the button's rectangle.
  polygon->points = {{-50, -50}, {0, 0}, {50, -50}, {0, 50}};  // an arrowhead
  a->AddComponent<PolygonImageRaycastFilter>();
  Panel(a, "Icon");
  EXPECT_NE(Tapped(onA + Vec2(0, 20)), "");
  EXPECT_EQ(Tapped(onA + Vec2(0, -20)), "");
  // Without its collider the filter lets no touch hit and logs the lack.
  DestroyNow(polygon);
  EXPECT_EQ(Tapped(onA + Vec2(0, 20)), "");
  EXPECT_THAT(log.Take(), testing::HasSubstr("a未添加PolygonCollider2D组件！"));
  a->SetActive(false);
}

TEST_F(Guide, AScreenWaitsForItsBackground) {
  assets->Add("hall.png", new Sprite);
  auto* image = Add<VkGUI::LazyLoadImage>();
  image->SpriteName("hall.png");
  auto* background = image->gameObject()->AddComponent<UIBackGround>();
  // There is room for one waiting callback: the second takes the place of the first, and just
  // "waited" is heard.
  for (const char* word : {"replaced", "waited"}) background->AddLoadCallBack([this, word] { heard += word; });
  EXPECT_EQ(Heard(), "");
  assets->Answer();
  EXPECT_EQ(Heard(), "waited");
  background->AddLoadCallBack([this] { heard += "at once"; });
  EXPECT_EQ(Heard(), "at once");

  // A picture that fails to load must still release the callback, or the screen would wait
  // forever; the log names the picture.
  image->SpriteName("lost.png");
  background->AddLoadCallBack([this] { heard += "in vain"; });
  assets->Answer();
  Run(0);
  Run(0);
  EXPECT_EQ(Heard(), "in vain");
  EXPECT_THAT(log.Take(), testing::HasSubstr("lost.png"));
}

}  // namespace
