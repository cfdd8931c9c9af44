/*
 * Drives carousels, scroll areas, pages and strips by touches or by direct calls to their drag
 * handlers, lets time pass with Run and checks where things stand. Callbacks append what they are
 * told to the string heard; Heard() hands that over and empties it, so a check sees only what came
 * since the last one. The order of touches, runs and checks is therefore part of a test. Expected
 * places follow from the sizes and curves that the fixture's helpers set up.
 */
#include "host/canvas/LayoutElement.h"
#include "host/canvas/LayoutGroup.h"
#include "host/canvas/Slider.h"
#include "host/objects/Message.h"
#include "host/physics/Collider.h"
#include "ui/framework/lists/GameTileLoop.h"
#include "ui/widgets/WidgetTest.h"
#include "ui/widgets/input/DragEventTriggerListener.h"
#include "ui/widgets/scrollers/GameLoopScrollView.h"
#include "ui/widgets/scrollers/ScrollEllipse.h"
#include "ui/widgets/scrollers/ScrollPage.h"
#include "ui/widgets/scrollers/ScrollRectCenter.h"
#include "ui/widgets/scrollers/ScrollRectCustom.h"
#include "ui/widgets/scrollers/ScrollRectDragAdapter.h"
#include "ui/widgets/scrollers/ScrollView3D.h"
#include "ui/widgets/scrollers/ScrollView3DDragController.h"
#include "ui/widgets/tween/TweenPlace.h"

using namespace VkGUI;
using namespace host;

namespace {

class Scrollers : public VkGUI::WidgetTest {
 protected:
  // Init isn't called here, so that a test can first set sizes, curves and the start index. The
  // items are children of the carousel, and a selection adds its index and a space to heard.
  template <class Kind, class Item>
  Kind* Filled(int count) {
    auto* carousel = Add<Kind>(screen, "Carousel");
    for (int i = 0; i < count; ++i) carousel->listItems.push_back(Add<Item>(carousel->gameObject(), "Item"));
    carousel->SelectItem = [this](int index) { heard += Format("{0} ", index); };
    return carousel;
  }
  // The straight curve makes places easy to work out: x is (value + offset) * 100 * count - 50 *
  // count. To go round, a row needs both loop and a curve that wraps, since GoesRound() asks for
  // the two.
  ScrollView3D* Row(int count, bool loop = false) {
    auto* row = Filled<ScrollView3D, ScrollView3DItem>(count);
    row->positionCurve = {AnimationCurve::Line(), loop ? WrapMode::Loop : WrapMode::ClampForever};
    row->loop = loop;
    row->cellWidth = 100;
    return row;
  }
  static Vec3 At(Carousel* carousel, size_t item) { return carousel->listItems[item]->transform()->LocalPosition(); }

  // Its content hangs from the top.
  template <class Kind>
  Kind* Area(GameObject* parent, Vec2 size, Vec2 content, bool vertical) {
    auto* area = Panel(parent, "Area", size)->AddComponent<Kind>();
    area->Content(RectOf(Node(area->gameObject(), "Content", content)));
    // Anchor and pivot at the top middle make the anchored y the distance scrolled: 0 shows the
    // top, and more lifts the content. Just one direction is switched on below, so that two areas
    // can be the opposites ScrollRectDragAdapter needs.
    area->Content()->Anchors({0.5f, 1}, {0.5f, 1});
    area->Content()->Pivot({0.5f, 1});
    area->Content()->AnchoredPosition({0, 0});
    area->Vertical(vertical);
    area->Horizontal(!vertical);
    return area;
  }
  ScrollRectCenter* Picker() {
    auto* picker = Area<ScrollRectCenter>(screen, {100, 400}, {100, 2000}, true);
    // Row i has its middle 50 + 100 * i below the content's top, and the area's middle is 200
    // down, so row i is centred when the content has moved by 100 * i - 150: 250 for row 4.
    for (int i = 0; i < 20; ++i) Node(picker->Content()->gameObject(), Format("{0}", i), {100, 100}, {0, 950 - 100 * i});
    picker->OnAdaptationPosEnd = [this](GameObject* row) { heard += row->Name() + " "; };
    return picker;
  }
};

TEST_F(Scrollers, ARingTurnsOnFromWhereItStands) {
  auto* ring = Filled<ScrollEllipse, ScrollEllipseItem>(4);
  ring->longR = 200;
  ring->r = 0.4f;
  // Beyond the four items: this is logged, and item 1 is chosen instead.
  ring->startCenterIndex = 9;
  ring->Init();
  EXPECT_THAT(log.Take(), testing::HasSubstr("out of index"));
  EXPECT_EQ(Heard(), "1 ");
  EXPECT_EQ(ring->listItems[1]->transform()->SiblingIndex(), 3) << "in front, however flat the ring is";
  EXPECT_EQ(ring->listItems[3]->transform()->SiblingIndex(), 0);

  ring->OnDragEnhanceViewBegin({});
  ring->OnDragEnhanceViewMove({30, 0});
  // A pixel turns the ring by a degree: 200 * sin(30) = 100.
  EXPECT_NEAR(At(ring, 1).x, 100, 0.01f);
  ring->OnBtnRightClick();  // during the drag
  // 30 - 115 = -85 degrees, nearest to a turn by one item, which is 90 with four of them. The
  // click in between adds nothing, so the ring comes to rest on 2.
  ring->OnDragEnhanceViewMove({-115, 0});
  ring->OnDragEnhanceViewEnd();
  ring->SelectItem = [&](int index) {
    heard += Format("{0} ", index);
    // A move asked for from within the callback has to work too: 2 leads on to 3.
    if (index == 2) ring->OnBtnRightClick();
  };
  Run(0.6f);
  EXPECT_EQ(Heard(), "2 3 ");
  EXPECT_NEAR(At(ring, 3).x, 0, 0.01f);
  EXPECT_LT(At(ring, 3).y, 0);
  EXPECT_TRUE(ring->listItems[3]->IsCenter() && !ring->listItems[2]->IsCenter());

  ring->OnDragEnhanceViewBegin({});
  ring->OnDragEnhanceViewMove({0, 10});
  ring->OnBtnRightClick();
  ring->OnDragEnhanceViewEnd();
  Run(0.1f);
  // Item 0 comes from the side, 90 degrees off; about halfway it is at 200 * sin(45), some 141.
  EXPECT_NEAR(At(ring, 0).x, 140, 40) << "a tap that slips up turns it all the same";
  // Stopped before item 0 arrives, so only item 1, the next one on, is heard.
  ring->DisableLerpTween();
  ring->OnBtnRightClick();
  Run(0.3f);
  EXPECT_EQ(Heard(), "1 ") << "one that was stopped turns on";
}

TEST_F(Scrollers, ARowStartsInTheMiddleAndKeepsToItsEnds) {
  struct {
    int count;
    bool clickScroll;
    // Four items have the offsets -0.5, -0.25, 0 and 0.25, with item 1 as the middle one: the
    // start is 0.5 + 0.25, the right end 0.5 + 0.5 + 0.2, the left end 0.5 - 0.25 - 0.2. Six
    // without clickScroll start one item earlier, at offset -0.3334.
    float start, right, left;
  } cases[] = {{5, true, 0.5f, 1.1f, -0.1f}, {4, true, 0.75f, 1.2f, 0.05f}, {6, false, 0.8334f, 0.8333f, -0.5f}};
  for (auto one : cases) {
    ScrollView3D* row = Row(one.count);
    row->clickScroll = one.clickScroll;
    row->Init();
    EXPECT_NEAR(row->curHorizontalValue, one.start, 0.001f) << one.count;
    // At 0.001 a pixel this asks for 5 more, far past the end.
    row->ScrollTo(5000);
    EXPECT_NEAR(row->curHorizontalValue, one.right, 0.001f) << one.count;
    row->ScrollTo(-5000);
    EXPECT_NEAR(row->curHorizontalValue, one.left, 0.001f) << one.count;
  }
}

TEST_F(Scrollers, ARowComesToRestOnAnItemAfterAnyFlick) {
  struct {
    int count;
    bool vertical;
    // The last step of the finger, from which the row coasts on. A vertical one counts with its
    // sign turned: a y of -22 runs to the right and brings item 1.
    Vec2 flick;
    std::string rests;
  } cases[] = {{5, false, {-22, 0}, "3 "}, {5, true, {0, -22}, "1 "}, {5, false, {300, 0}, "0 "}, {4, false, {-300, 0}, "3 "}};
  for (auto one : cases) {
    ScrollView3D* row = Row(one.count);
    row->isVertical = one.vertical;
    row->Init();
    Heard();
    row->OnDragEnhanceViewEnd(one.flick);
    Run(2);
    ASSERT_EQ(Heard(), one.rests);
    EXPECT_NEAR(At(row, size_t(one.rests[0] - '0')).x, 0, 0.01f);
    EXPECT_TRUE(row->CheckCanSetTarget());
    // With cancelDrag set before the drag both handlers return at once, so neither m_Draging nor
    // m_Scrolling is left on.
    row->cancelDrag = true;
    row->OnDragEnhanceViewMove(one.flick);
    row->OnDragEnhanceViewEnd(one.flick);
    EXPECT_TRUE(row->CheckCanSetTarget()) << "an ignored drag leaves it free";
  }
}

TEST_F(Scrollers, ARowWithLoopingCurvesGoesRound) {
  ScrollView3D* row = Row(5, true);
  row->Init();
  for (int i = 0; i < 4; ++i) {
    row->OnBtnRightClick();
    Run(0.3f);
  }
  EXPECT_EQ(Heard(), "2 3 4 0 1 ");
  EXPECT_NEAR(At(row, 1).x, 0, 0.1f);
  // Four steps of 0.2 bring the value from 0.5 to -0.3. Item 4 with offset 0.4 then reads the
  // curve at 0.1: 0.1 * 500 - 250 = -200.
  EXPECT_NEAR(At(row, 4).x, -200, 0.1f);
  // 0.01 in value and 5 in x: too little to leave item 1, so coming to rest selects nothing new.
  row->OnDragEnhanceViewMove({10, 0});
  row->OnDragEnhanceViewEnd({0, 0});
  Run(1);
  EXPECT_EQ(Heard(), "") << "a drag goes on from there";
  EXPECT_NEAR(At(row, 1).x, 0, 0.1f);
  row->OnDragEnhanceViewEnd({150, 0});
  Run(5);
  EXPECT_TRUE(row->CheckCanSetTarget()) << "the hardest flick ends";
}

TEST_F(Scrollers, WhatStillMovesIsDraggedOnFromWhereItIs) {
  auto* ring = Filled<ScrollEllipse, ScrollEllipseItem>(4);
  ring->longR = 200;
  ring->Init();
  ring->OnBtnRightClick();
  Run(0.1f);
  float x = At(ring, 0).x;
  EXPECT_GT(std::abs(x), 50);
  ring->OnDragEnhanceViewBegin({});
  // Hardly a movement, so a jump to the end of the running turn would show.
  ring->OnDragEnhanceViewMove({0.1f, 0});
  EXPECT_NEAR(At(ring, 0).x, x, 1);

  ScrollView3D* row = Row(5);
  row->Init();
  row->OnDragEnhanceViewEnd({-60, 0});
  Run(0.1f);
  // A movement of nothing still takes hold: it ends the run, and ScrollTo leaves the value alone.
  row->OnDragEnhanceViewMove({0, 0});
  x = At(row, 2).x;
  Run(1);
  EXPECT_EQ(At(row, 2).x, x) << "a finger stops its run";
  row->OnDragEnhanceViewEnd({0, 0});
  Run(0.1f);
  x = At(row, 2).x;
  row->OnDragEnhanceViewMove({1, 0});
  EXPECT_NEAR(At(row, 2).x, x, 1);

  row->Init();
  row->OnBtnRightClick();  // filled anew under a finger that now lets go
  row->OnDragEnhanceViewEnd({0, 0});
  Run(1);
  EXPECT_EQ(std::ranges::count_if(row->listItems, [](const auto& item) { return item->IsCenter(); }), 1);
}

TEST_F(Scrollers, AMoveThatWasStoppedGoesOnFromWhereItStands) {
  auto* ring = Filled<ScrollEllipse, ScrollEllipseItem>(5);
  ring->longR = 200;
  for (Carousel* carousel : std::initializer_list<Carousel*>{ring, Row(5), Row(5, true)}) {
    carousel->Init();
    carousel->OnBtnRightClick();
    Run(0.1f);
    carousel->DisableLerpTween();
    float x = At(carousel, 2).x;
    // So slow that 0.1 s hardly moves it: this checks that the new move begins where the old one
    // stopped.
    carousel->lerpDuration = 100;
    carousel->OnBtnRightClick();
    Run(0.1f);
    EXPECT_NEAR(At(carousel, 2).x, x, 1);
    carousel->lerpDuration = 0.2f;
    Run(0.5f);
    EXPECT_NEAR(At(carousel, size_t(carousel->CurCenterItem()->CurveOffSetIndex())).x, 0, 0.1f);
  }
}

TEST_F(Scrollers, OfSeveralFingersTheLastOneLeads) {
  PointerEventData first, second;
  first.delta = {30, 0};
  second.pointerId = 1;
  second.delta = {15, 0};
  // Both fingers drag in turn; then the first moves again and lifts, which must count for nothing,
  // as the second has taken over.
  auto drag = [&](Carousel* carousel, CarouselDrag* one, CarouselDrag* other) {
    carousel->Init();
    one->OnBeginDrag(first);
    one->OnDrag(first);
    other->OnBeginDrag(second);
    other->OnDrag(second);
    one->OnDrag(first);
    one->OnEndDrag(first);
  };
  auto* ring = Filled<ScrollEllipse, ScrollEllipseItem>(4);
  ring->longR = 200;
  auto dragOf = [&](size_t item) { return ring->listItems[item]->gameObject()->AddComponent<ScrollEllipseDrag>(); };
  drag(ring, dragOf(0), dragOf(1));
  EXPECT_TRUE(ring->IsDrag);
  // 30 + 15 degrees; the first finger's second 30 is left out.
  EXPECT_NEAR(At(ring, 0).x, 200 * std::sin(glm::radians(45.0f)), 0.1f);
  ring->listItems[1]->gameObject()->SetActive(false);
  EXPECT_FALSE(ring->IsDrag) << "it was dragged by that item";
  ScrollView3D* row = Row(5);
  auto* own = row->gameObject()->AddComponent<ScrollView3DDrag>();
  drag(row, own, own);
  // 0.5 + (30 + 15) * 0.001.
  EXPECT_NEAR(row->curHorizontalValue, 0.545f, 0.001f);

  auto fingers = [&](Vec2 one, Vec2 other) {
    const Vec2 middle(400, 300);
    Touch(TouchPhase::Began, middle);
    Touch(TouchPhase::Moved, middle + one);
    Touch(TouchPhase::Began, middle, 1);
    Touch(TouchPhase::Moved, middle + other, 1);
    Touch(TouchPhase::Ended, middle + one);
    Run(0.5f);
  };
  auto* outer = Area<ScrollRect>(screen, {300, 300}, {300, 900}, true);
  auto* inner = Area<ScrollRect>(outer->Content()->gameObject(), {300, 900}, {900, 900}, false);
  inner->gameObject()->AddComponent<ScrollRectDragAdapter>()->parentScrollRect = outer;
  auto* pages = inner->gameObject()->AddComponent<ScrollPage>();
  pages->SetPageCount(3);
  pages->onPageChange = [this](int page) { heard += Format("{0} ", page); };
  Run(0);
  Heard();
  // The first finger goes along the outer area, the second along the inner: the adapter ends the
  // outer drag and switches the inner area on again.
  fingers({0, 50}, {-50, 0});
  EXPECT_TRUE(inner->IsDragging() && !outer->IsDragging());
  EXPECT_EQ(Heard(), "") << "no page turns under the second finger";
  Touch(TouchPhase::Ended, {350, 300}, 1);
  EXPECT_FALSE(inner->IsDragging());
  Heard();
  inner->gameObject()->SetActive(false);

  auto* strip = Panel(screen, "Strip", {400, 100})->AddComponent<SlgGame::GameLoopScrollView>();
  strip->Template = Node(screen, "Cell", {400, 100});
  strip->content = RectOf(Add<TweenPosition>(strip->gameObject(), "Content")->gameObject());
  strip->Init([&](int index) { heard += Format("{0} ", index); }, 5);
  fingers({60, 0}, {-30, 0});
  EXPECT_EQ(Heard(), "");
  // The leading finger lifts 40 to the left of where it came down, so the strip goes on to cell 1.
  Touch(TouchPhase::Ended, {360, 300}, 1);
  Run(1);
  EXPECT_EQ(Heard(), "1 ");
}

TEST_F(Scrollers, ThingsInASceneHearOfDrags) {
  struct Listener : Component, IMessageReceiver {
    std::string* heard;
    void OnMessage(std::string_view name, const std::any& value) override {
      *heard += Format("{0} {1};", name, value.has_value() ? std::any_cast<Vec2>(value).x : 0);
    }
  };
  GameObject* box = GameObject::Create("box");
  box->transform()->Position(camera->transform()->Position() + Vec3(0, 0, 10));
  box->AddComponent<BoxCollider>();
  box->AddComponent<Listener>()->heard = &heard;
  box->AddComponent<ScrollView3DDragController>()->SetTargetCameraAndMask(camera, 1);
  // The tap hits the box but doesn't move; the drag after it begins beside the box and only ends
  // on it. Neither sends a message.
  Tap({400, 300});
  Drag({100, 300}, {400, 300});
  EXPECT_EQ(Heard(), "");
  Drag({400, 300}, {500, 300}, 2);
  EXPECT_EQ(Heard(), "OnEnhanceViewDrag 50;OnEnhanceViewDrag 50;OnEnhaneViewDragEnd 0;");
}

TEST_F(Scrollers, AGridIsCountedInPages) {
  auto* area = Area<ScrollRect>(screen, {200, 100}, {1050, 100}, false);
  auto* grid = area->Content()->gameObject()->AddComponent<GridLayoutGroup>();
  grid->CellSize({200, 100});
  grid->Spacing({10, 0});
  auto* pages = area->gameObject()->AddComponent<ScrollPage>();
  Run(0);
  // Five cells and the gaps between them take 5 * 200 + 4 * 10 = 1040 of the 1050.
  EXPECT_EQ(pages->PageCount(), 5);
  // Five pages lie 0.25 apart, so 0.6 settles at 0.5, which is page 2.
  area->HorizontalNormalizedPosition(0.6f);
  PointerEventData end;
  pages->OnEndDrag(end);
  Run(0.4f);
  EXPECT_NEAR(area->HorizontalNormalizedPosition(), 0.5f, 0.001f);
  DragEventTriggerListener::Get(Panel(area->Content()->gameObject(), "Card", {1050, 100}), 20);
  // Otherwise the layout would shrink the card to the size of a cell.
  grid->Enabled(false);
  Drag({400, 300}, {200, 300});
  Run(0.4f);
  EXPECT_NEAR(area->HorizontalNormalizedPosition(), 0.75f, 0.001f) << "also by a drag on an item that takes drags";

  pages->pageToggle = Add<Toggle>(screen, "Dot")->gameObject();
  auto dots = [&] {
    std::string lit;
    for (Toggle* dot : screen->GetComponentsInChildren<Toggle>()) lit += dot->IsOn() ? '*' : '.';
    return lit;
  };
  screen->AddComponent<ToggleGroup>();
  pages->Init();
  EXPECT_EQ(dots(), "...*.") << "counted anew";
  screen->SetActive(false);
  pages->ResetToStart();
  screen->SetActive(true);
  EXPECT_EQ(dots(), "*....") << "reset before it shows again";
  GameObject* copy = GameObject::Instantiate(screen);
  copy->GetComponentInChildren<ScrollPage>()->SetPageCount(2);
  EXPECT_EQ(copy->GetComponentsInChildren<Toggle>().size(), 2u);
  screen->SetActive(false);
  // This copy is made and destroyed under a hidden parent, and setting its page count must not
  // touch the dots of the original.
  GameObject* unseen = GameObject::Instantiate(area->gameObject(), screen->transform());
  unseen->GetComponent<ScrollPage>()->SetPageCount(2);
  DestroyNow(unseen);
  screen->SetActive(true);
  EXPECT_EQ(dots(), "*....") << "a copy of the pages alone has taken its own dots along, and no others";
}

TEST_F(Scrollers, WhatWasHiddenDuringADragObeysAgain) {
  auto blink = [&](Component* shown) {
    shown->gameObject()->SetActive(false);
    shown->gameObject()->SetActive(true);
    Run(0.5f);
  };
  for (Carousel* carousel : std::initializer_list<Carousel*>{Filled<ScrollEllipse, ScrollEllipseItem>(5), Row(5)}) {
    carousel->startCenterIndex = 2;
    carousel->Init();
    Run(0.5f);
    // The end of this drag never comes by itself. Were it still in force, the row would refuse the
    // click below.
    carousel->OnDragEnhanceViewMove({5, 0});
    blink(carousel);
    carousel->OnBtnRightClick();
    Run(0.5f);
    EXPECT_EQ(Heard(), "2 3 ") << carousel->GetType().Name();
  }

  auto* area = Area<ScrollRect>(screen, {200, 100}, {600, 100}, false);
  auto* pages = area->gameObject()->AddComponent<ScrollPage>();
  pages->SetPageCount(3);
  PointerEventData drag;
  pages->OnBeginDrag(drag);
  // Three pages are 0.5 apart, so from 0.2 it settles on page 0 once it shows again.
  area->HorizontalNormalizedPosition(0.2f);
  blink(pages);
  EXPECT_NEAR(area->HorizontalNormalizedPosition(), 0, 0.001f);
  pages->ScrollToPage(2);
  Run(0.5f);
  EXPECT_NEAR(area->HorizontalNormalizedPosition(), 1, 0.001f);
}

TEST_F(Scrollers, AGlideEndsAtTheEdgeOrUnderAFinger) {
  auto* area = Area<ScrollRectCustom>(screen, {600, 100}, {800, 100}, false);
  // The area itself then holds no edge, so the stop at -200, the 800 of the content less the 600
  // of the area, is the glide's own doing.
  area->MovementType(ScrollRect::MovementKind::Unrestricted);
  area->Inertia(false);
  area->Scroll(-5000, 10);
  Run(2);
  EXPECT_EQ(area->Content()->LocalPosition().x, -200);
  area->Scroll(200, 1);
  Drag({400, 300}, {380, 300}, 1);
  float stopped = area->Content()->LocalPosition().x;
  Run(1);
  EXPECT_EQ(area->Content()->LocalPosition().x, stopped);

  area->MovementType(ScrollRect::MovementKind::Elastic);
  area->Content()->SetSize(0, 300);
  Run(1);
  float rest = area->Content()->LocalPosition().x;
  area->Scroll(-100, 10);
  Run(2);
  EXPECT_NEAR(area->Content()->LocalPosition().x, rest, 0.1f) << "what fits stays";
}

TEST_F(Scrollers, ADragBelongsToTheAreaAlongWhichItBegins) {
  auto* outer = Area<ScrollRect>(screen, {300, 300}, {300, 900}, true);
  auto* inner = Area<ScrollRect>(outer->Content()->gameObject(), {300, 900}, {900, 900}, false);
  outer->Inertia(false);
  inner->Inertia(false);
  inner->gameObject()->AddComponent<ScrollRectDragAdapter>()->parentScrollRect = outer;
  Run(0);
  auto moved = [&] { return Vec2(inner->Content()->AnchoredPosition().x, outer->Content()->AnchoredPosition().y); };
  Drag({400, 250}, {440, 330});
  // 80 up against 40 across goes to the outer area. 60 arrive, as the first 20 pass before the
  // drag begins.
  EXPECT_EQ(moved(), Vec2(0, 60));
  Drag({400, 250}, {480, 290});
  EXPECT_EQ(moved(), Vec2(60, 60));
  Touch(TouchPhase::Began, {400, 250});
  Touch(TouchPhase::Moved, {400, 280});
  EXPECT_TRUE(GameObject::Instantiate(inner->gameObject())->GetComponent<ScrollRect>()->Enabled()) << "a copy isn't dragged";
  inner->gameObject()->SetActive(false);  // a list that scrolls on takes its rows out of sight
  Touch(TouchPhase::Moved, {400, 300});
  Touch(TouchPhase::Ended, {400, 300});
  // 60 from before and the 20 moved since the inner area was hidden: the outer one still hears the
  // finger.
  EXPECT_EQ(moved(), Vec2(60, 80));
  inner->gameObject()->SetActive(true);

  auto* pages = inner->gameObject()->AddComponent<ScrollPage>();
  pages->SetPageCount(3);
  pages->onPageChange = [this](int page) { heard += Format("{0} ", page); };
  Drag({400, 250}, {400, 330});
  Run(0.5f);
  EXPECT_EQ(Heard(), "0 ");
}

TEST_F(Scrollers, AStripSlidesOneCellASwipe) {
  auto* strip = Panel(screen, "Strip", {400, 100})->AddComponent<SlgGame::GameLoopScrollView>();
  strip->Template = Node(screen, "Cell", {400, 100});
  strip->content = RectOf(Add<TweenPosition>(strip->gameObject(), "Content")->gameObject());
  strip->Init(
      [&](int index) {
        heard += Format("{0} at {1};", index, strip->content->LocalPosition().x);
        strip->ResetPos();
      },
      5);
  // Three cells of 400: the one in view and a neighbour on either side.
  EXPECT_EQ(strip->content->Size().x, 1200);
  Drag({300, 300}, {460, 300});  // 120 from where it counts as a drag
  Drag({400, 300}, {300, 300});  // while it slides
  Run(0.4f);
  EXPECT_EQ(Heard(), "");
  Run(0.2f);
  // A slide to the right from cell 0 goes round to the last of five. ResetPos in the callback puts
  // the content back, so the next slide is measured from 0 again.
  EXPECT_EQ(Heard(), "4 at 400;");
  Drag({400, 300}, {300, 300});
  Run(1);
  EXPECT_EQ(Heard(), "0 at -400;");
  Drag({400, 300}, {300, 300});
  Touch(TouchPhase::Began, {300, 300});
  Touch(TouchPhase::Moved, {340, 300});
  Run(1);
  EXPECT_EQ(Heard(), "1 at -400;");
  Touch(TouchPhase::Ended, {340, 300});  // it began during the slide
  Run(1);
  EXPECT_EQ(Heard(), "");
  Drag({400, 300}, {400, 340});
  Run(1);
  EXPECT_EQ(Heard(), "1 at 0;") << "no swipe to either side";
}

TEST_F(Scrollers, APickerSnapsToTheNearestRow) {
  ScrollRectCenter* picker = Picker();
  struct {
    // Rests are 100 * row - 150, but kept between 0 and 2000 - 400 = 1600. At those two ends a
    // pair of rows is equally near, and the later one is reported.
    float released, speed, rests;
    std::string row;
  } cases[] = {{230, 0, 250, "4 "},   {270, 0, 250, "4 "}, {190, 0, 150, "3 "},
               {250, 900, 650, "8 "}, {-80, 0, 0, "2 "},   {1700, 0, 1600, "18 "}};
  for (auto one : cases) {
    picker->Content()->AnchoredPosition({0, one.released});
    picker->Velocity({0, one.speed});
    PointerEventData end;
    picker->OnEndDrag(end);
    Run(3);
    EXPECT_NEAR(picker->Content()->AnchoredPosition().y, one.rests, 0.4f) << one.released;
    EXPECT_EQ(Heard(), one.row) << one.released;
  }
  picker->Content()->AnchoredPosition({0, 250});
  picker->Velocity({0, 900});
  PointerEventData end;
  picker->OnEndDrag(end);
  // At 900 a second it gets at most 90 further in this time, to 340, where row 5 at 350 is
  // nearest. Undisturbed it would run on to row 8.
  Run(0.1f);
  picker->gameObject()->SetActive(false);
  picker->gameObject()->SetActive(true);
  Run(3);
  EXPECT_EQ(Heard(), "5 ") << "also when it was hidden on its way";
  picker->Content()->AnchoredPosition({0, 250});
  picker->Velocity({0, 900});
  picker->OnEndDrag(end);
  Run(0.1f);
  Touch(TouchPhase::Began, {400, 300});
  Touch(TouchPhase::Ended, {400, 300});
  Run(3);
  EXPECT_EQ(Heard(), "5 ") << "and when a tap halted it";
}

TEST_F(Scrollers, APickerCarriesARecycledList) {
  auto* picker = Area<ScrollRectCenter>(screen, {100, 300}, {100, 300}, true);
  GameObject* content = picker->Content()->gameObject();
  content->AddComponent<VerticalLayoutGroup>();
  content->AddComponent<ContentSizeFitter>()->VerticalFit(ContentSizeFitter::FitMode::PreferredSize);
  Node(content, "Template");
  auto list = VlkGame::GameUIComponent::Make<VlkGame::GameTileLoop>(content, nullptr, nullptr);
  int last = 0;
  list->onUpdateItem = [&](GameObject*, int index) { last = std::max(last, index); };
  list->EnsureSize<VlkGame::GameUIComponent>(100);
  Run(0.2f);
  picker->Content()->AnchoredPosition({0, 2000});
  Run(0.2f);
  // Index 22 lies far below what the area shows at first, so the list must have gone on filling
  // rows while the picker's content moved.
  EXPECT_GE(last, 22);
}

TEST_F(Scrollers, AViewportTakesTheRoomOfAHiddenBar) {
  auto* area = Area<ScrollRectCenter>(screen, {200, 200}, {100, 500}, true);
  area->Viewport(RectOf(Node(area->gameObject(), "Viewport")));
  area->Content()->Parent(area->Viewport(), false);
  area->VerticalScrollbar(Add<Scrollbar>(area->gameObject(), "Bar", {20, 200}));
  area->VerticalScrollbarVisibility(ScrollRect::ScrollbarVisibility::AutoHideAndExpandViewport);
  area->VerticalScrollbarSpacing(5);
  // A height of 500 overflows the 200: the bar shows and takes 20 + 5 of the width. 150 fits, so
  // the bar goes and the viewport gets all 200 back.
  for (auto [height, width] : {std::pair(500, 175), {150, 200}}) {
    area->Content()->SizeDelta({100, height});
    Run(0);
    EXPECT_EQ(area->Viewport()->Size(), Vec2(width, 200));
    EXPECT_EQ(area->VerticalScrollbar()->gameObject()->ActiveSelf(), width < 200);
  }
}

}  // namespace
