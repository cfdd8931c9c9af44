/*
 * Plays touches and frames against the ring, the row and the paged area, and checks where items
 * come to rest and what gets reported. Bind builds a carousel node with its widget and template,
 * sizes it and keeps the item nodes in index order. Each test then sets up the widget and calls
 * StartScroll, after which selections gather in one string. Reading that string empties it, so the
 * order of the expectations matters.
 */
#include "host/canvas/ScrollRect.h"
#include "host/canvas/Selectable.h"
#include "ui/framework/UITest.h"
#include "ui/framework/lists/GameCarousel.h"
#include "ui/framework/lists/GameScrollPage.h"

using namespace VlkGame;
using host::GameObject;
using host::Vec2;

namespace {

class Carousels : public UITest {
 protected:
  void SetUp() override {
    UITest::SetUp();
    screen = GameObject::Instantiate(Template("Screen", 1));
  }
  template <class Control, class Widget>
  std::shared_ptr<Control> Bind(int items) {
    // The widget has to be on the node before Make, since OnInit looks it up there and gives up
    // without it.
    GameObject* node = Node(screen, "Ring", {600, 200});
    widget = node->AddComponent<Widget>();
    Panel(node, "Template", {50, 50})->AddComponent<host::Button>();
    auto control = GameUIComponent::Make<Control>(node, nullptr, nullptr);
    // Set before StartScroll, which already reports the first item in the middle.
    control->SelectItem = {screen, [this](int index) { selected += std::to_string(index) + " "; }};
    control->template EnsureSize<GameUIComponent>(items);
    // Kept by index because a carousel reorders the siblings as it turns.
    for (int i = 0; i < items; ++i) nodes.push_back(control->GetChildByIndex(i));
    return control;
  }
  Vec2 At(int item) { return Vec2(nodes[size_t(item)]->LocalPosition()); }
  std::string Selected() { return std::exchange(selected, ""); }

  GameObject* screen = nullptr;
  host::Component* widget = nullptr;
  std::vector<Ref<host::RectTransform>> nodes;
  std::string selected;
};

TEST_F(Carousels, ARingTurnsItsItemsToTheFront) {
  auto ring = Bind<GameScrollEllipse, VkGUI::ScrollEllipse>(4);
  auto* ellipse = static_cast<VkGUI::ScrollEllipse*>(widget);
  // With four items and item 1 in front, item 3 lies opposite: y is -50 and 50, the short radius,
  // and the far one has half the size.
  ellipse->longR = 200;
  ellipse->r = 50;
  ring->SetStartIndex(1);
  ring->StartScroll();
  EXPECT_EQ(Selected(), "1 ");
  EXPECT_NEAR(At(1).y, -50, 0.01f);
  EXPECT_NEAR(At(3).y, 50, 0.01f);
  EXPECT_TRUE(nodes[1]->LocalScale().x == 1 && nodes[3]->LocalScale().x == 0.5f);
  EXPECT_GT(nodes[1]->SiblingIndex(), nodes[3]->SiblingIndex());

  Run(0);
  Tap(nodes[2]->gameObject());
  Tap(nodes[0]->gameObject());  // while it moves
  Run(0.3f);
  EXPECT_EQ(Selected(), "2 ");
  EXPECT_NEAR(At(2).y, -50, 0.01f);
  // Item 2 is in the middle already, so this tap reports nothing; the one after SetReClick does. A
  // single "2 " proves both.
  Tap(nodes[2]->gameObject());
  ring->SetReClick(true);
  Tap(nodes[2]->gameObject());
  EXPECT_EQ(Selected(), "2 ");
  // From 2 the steps go to 3, round the end to 0, and back to 3.
  ring->ScrollToNext();
  Run(0.3f);
  ring->ScrollToNext();
  Run(0.3f);
  ring->ScrollToLast();
  Run(0.3f);
  EXPECT_EQ(Selected(), "3 0 3 ");

  Vec2 at = Middle(nodes[3]->gameObject());
  Touch(host::TouchPhase::Began, at);
  for (int x = 10; x <= 100; x += 10) Touch(host::TouchPhase::Moved, at + Vec2(x, 0));
  Touch(host::TouchPhase::Ended, at + Vec2(100, 0));
  Run(0.3f);
  EXPECT_EQ(Selected(), "2 ");
  EXPECT_NEAR(At(2).y, -50, 0.01f);

  // The ring isn't started again, so it still turns the list it was given before item 0 went. Item
  // 1 must keep its index, and the drag that follows has only to get through.
  ring->UseChildPool(false);
  ring->RemoveChildByIndex(0);
  Tap(nodes[1]->gameObject());
  Run(0.3f);
  EXPECT_EQ(Selected(), "1 ");
  Touch(host::TouchPhase::Began, at);
  for (int x = 10; x <= 100; x += 10) Touch(host::TouchPhase::Moved, at + Vec2(x, 0));
  Touch(host::TouchPhase::Ended, at + Vec2(100, 0));

  auto five = ring->GetChildByIndex(0);
  ring->EnsureSize<GameUIComponent>(5);
  // A node that is sized again must keep its one CarouselItem instead of gaining a second.
  EXPECT_EQ(five->gameObject()->GetComponents<VkGUI::CarouselItem>().size(), 1u);
}

// The second control must count the 2 items it asked for, whatever the first left of its 4.
TEST_F(Carousels, ItsNodeMayServeAnotherControl) {
  auto ring = Bind<GameScrollEllipse, VkGUI::ScrollEllipse>(4);
  ring->StartScroll();
  ring->Dispose(false);
  auto next = GameUIComponent::Make<GameScrollEllipse>(ring->gameObject, nullptr, nullptr);
  next->EnsureSize<GameUIComponent>(2);
  EXPECT_EQ(next->ChildCount(), 2);
}

TEST_F(Carousels, ARowRunsOnAfterAFlick) {
  auto row = Bind<GameScrollView3D, VkGUI::ScrollView3D>(5);
  auto* view = static_cast<VkGUI::ScrollView3D*>(widget);
  view->positionCurve = view->scaleCurve = view->ypositionCurve = {host::AnimationCurve::Line()};
  view->cellWidth = 100;
  view->yFixedPositionValue = 0;
  view->loop = false;
  row->StartScroll();
  EXPECT_EQ(Selected(), "2 ");
  EXPECT_NEAR(At(2).x, 0, 0.01f);
  // The row starts at the middle of its five items, so item 4 lies two cells of 100 to the right.
  EXPECT_NEAR(At(4).x, 200, 0.01f);
  row->ScrollTo(4);
  Run(0.3f);
  EXPECT_TRUE(Selected() == "4 " && std::abs(At(4).x) < 0.01f);
  // The node is 600 wide: 600 / 100 = 6 cells.
  EXPECT_EQ(row->GetVisualItemCount(), 6);

  Run(0);
  Touch(host::TouchPhase::Began, {400, 300});
  for (int x = 0; x <= 200; x += 40) Touch(host::TouchPhase::Moved, {400 + x, 300});
  Touch(host::TouchPhase::Ended, {600, 300});
  Run(2);
  std::string last = Selected();
  // One digit and one blank: the whole flick reports a single item. Which one depends on how far
  // it runs on, so only a lower index than 4 and its rest in the middle are checked.
  ASSERT_EQ(last.size(), 2u);
  EXPECT_LT(last[0], '4');
  EXPECT_NEAR(At(last[0] - '0').x, 0, 0.01f);
}

TEST_F(Carousels, PagesComeToRest) {
  GameObject* node = Panel(screen, "Pages", {200, 200});
  auto* scroll = node->AddComponent<host::ScrollRect>();
  scroll->Vertical(false);
  scroll->Inertia(false);
  auto* content = Node(node, "Content", {1000, 200})->transform()->rectTransform();
  scroll->Content(content);
  GameObject* dots = Node(screen, "Dots");
  dots->AddComponent<host::ToggleGroup>();
  auto pages = GameUIComponent::Make<GameScrollPage>(node, nullptr, nullptr);
  int page = -1;
  pages->OnPageChange = {screen, [&](int to) { page = to; }};
  pages->SetPageToggle(Node(dots, "Dot"));
  pages->SetPageCount(5);
  Run(0);
  EXPECT_EQ(scroll->HorizontalNormalizedPosition(), 0);
  Touch(host::TouchPhase::Began, {400, 300});
  // A drag of 130 on a page 200 wide turns to page 1. The content hides 1000 - 200 = 800, so one
  // page is 200 / 800 = 0.25 of the way.
  for (int x = 0; x <= 130; x += 26) Touch(host::TouchPhase::Moved, {400 - x, 300});
  Touch(host::TouchPhase::Ended, {270, 300});
  Run(0.5f);
  EXPECT_EQ(page, 1);
  EXPECT_NEAR(scroll->HorizontalNormalizedPosition(), 0.25f, 0.001f);
  auto toggles = dots->GetComponentsInChildren<host::Toggle>();
  EXPECT_TRUE(toggles.size() == 5 && toggles[1]->IsOn() && !toggles[0]->IsOn());
  pages->ScrollToPage(7);
  EXPECT_THAT(log.Take(), testing::HasSubstr("Pages has no page 7"));
}

}  // namespace
