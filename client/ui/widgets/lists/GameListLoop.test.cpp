/*
 * Runs scrolling lists and a tree on small templates and compares which entries show, where they
 * lie and how many clones that took. As a rule a test calls Build for the scroll area and its
 * templates, then Make for the list, so anything a view must own is put on the template before
 * entries show, for views are cloned from it. The callbacks from Make keep the shown map up to
 * date, Shown turns it into text, and TearDown expects it to be empty again. Model changes reach
 * the views once a frame runs through Run or Settle, or sooner through RepositionNow or a jump.
 */
#include <random>

#include "host/canvas/LayoutElement.h"
#include "host/canvas/ScrollRect.h"
#include "ui/widgets/WidgetTest.h"
#include "ui/widgets/lists/GameUITree.h"
#include "ui/widgets/lists/LayoutTweenConfig.h"
#include "ui/widgets/tween/TweenPlace.h"

using namespace SlgGame;
using VlkGame::GameUIComponent;

namespace {

// A viewport of 320 by 100. Template 0 fills a row 40 high; template 1 is a cell of 100 by 30. Or all that, turned on its side.
class ListLoops : public VkGUI::WidgetTest {
 protected:
  // Builds the viewport, the empty content and the two templates. For a horizontal list sizes and
  // scroll axis are swapped, so that both directions can be held against the same expected
  // numbers.
  void Build(bool vertical = true) {
    auto turned = [&](Vec2 size) { return vertical ? size : Vec2(size.y, size.x); };
    scroll = Add<host::ScrollRect>(turned({320, 100}));
    viewport = Panel(scroll->gameObject(), "Viewport", turned({320, 100}));
    GameObject* node = Node(viewport, "Content", turned({320, 0}));
    content = node->transform()->rectTransform();
    // With anchors and pivot in the top left corner, the content's anchored y is the distance
    // scrolled down: 0 is the start, and -20 is pulled 20 beyond it.
    content->Anchors({0, 1}, {0, 1});
    content->Pivot({0, 1});
    content->AnchoredPosition({0, 0});
    scroll->Content(content);
    scroll->Horizontal(!vertical);
    scroll->Vertical(vertical);
    auto* row = Node(node, "Template0", turned({320, 40}))->AddComponent<GameListLoopLayout>();
    auto* cell = Node(node, "Template1", turned({100, 30}))->AddComponent<GameListLoopLayout>();
    row->Space = {4, 4};
    row->Padding = {.right = 8, .bottom = 8};
    cell->Space = {10, 10};
    (vertical ? cell->Padding.top : cell->Padding.left) = 6;
  }
  void Make() {
    // Needs the templates from Build to be in place already, since binding the list is what looks
    // for them.
    list = Bind<GameListLoop>(content->gameObject());
    GameListLoop::CallBack show{screen, [this](GameUIComponent* control, int index, int) {
                                  shown[control] = index;
                                  ++refreshes;
                                }};
    GameListLoop::CallBack hide{screen, [this](GameUIComponent* control, int, int) { shown.erase(control); }};
    // The braces with 2 make vectors of two equal elements, one for each template, because the
    // list picks callbacks by template type.
    list->SetUICallBack({2, GameListLoop::Control<GameUIComponent>}, {2, show});
    list->SetUIDisableCallBack({2, hide});
  }
  void TearDown() override {
    // The list goes first, so that its disable callbacks can still erase their controls from the
    // map checked next. A control left over there was shown but never told that it was hidden.
    if (list) list->Dispose(false);
    EXPECT_TRUE(shown.empty());
    WidgetTest::TearDown();
  }
  // Three frames in which no time passes: enough for work that is spread over frames, while tweens
  // and springs stand still.
  void Settle() {
    Run(0);
    Run(0);
    Run(0);
  }
  // "index@x,y" by the top left corners of the views.
  std::string Shown(bool vertical = true) {
    // Sorted by index, so the text doesn't depend on the pointer order of the shown map. Two
    // controls with the same index would appear as one here.
    std::map<int, Vec2> places;
    for (auto [control, index] : shown) {
      host::Rect rect = control->Widget()->RectIn(*content);
      // The content's origin is its top left corner with y pointing up, so the negated yMax is the
      // distance from the top. Subtracting from 0 avoids a negative zero, which could be printed
      // as -0.
      places[index] = vertical ? Vec2(rect.x, 0 - rect.yMax()) : Vec2(0 - rect.yMax(), rect.x);
    }
    std::string all;
    for (auto [index, at] : places) all += Format("{0}@{1},{2} ", index, at.x, at.y);
    return all;
  }

  host::ScrollRect* scroll = nullptr;
  GameObject* viewport = nullptr;
  host::RectTransform* content = nullptr;
  std::shared_ptr<GameListLoop> list;
  // Keyed by control, not by index: a pooled view that serves another entry overwrites its old
  // index instead of leaving it behind.
  std::map<GameUIComponent*, int> shown;
  int refreshes = 0;
};

TEST_F(ListLoops, EntriesFillRowsOrColumns) {
  for (bool vertical : {true, false}) {
    Build(vertical);
    Make();
    EXPECT_EQ(list->AddItem(0), 0);
    list->AddItem(1, 4);
    list->AddItem(0, 9);
    Run(0);  // in the next frame already
    // Entry 1 starts at 40 + 8 + 6 = 54: the row's height, its bottom padding and the cells' top
    // padding. Three cells and two gaps fill 3 * 100 + 2 * 10 = 320 exactly, so the fourth wraps
    // to 54 + 30 + 10 = 94.
    EXPECT_EQ(Shown(vertical), "0@0,0 1@0,54 2@110,54 3@220,54 4@0,94 ");
    // The bool picks the scroll axis, 1 for y and 0 for x. The cells end at 94 + 30 = 124; nine
    // rows follow, each with a gap of 4 except the last, and then the padding of 8.
    EXPECT_EQ(content->Size()[vertical], 124 + 9 * 44 - 4 + 8);
    EXPECT_FALSE(list->CanShowAllPanel());
    list->ScrollToItemMin(6);
    EXPECT_EQ(list->GetCurrentPos(6), 6);
    list->ScrollToEnd();
    Settle();
    EXPECT_TRUE(list->IsInViewPort(13) && !list->IsInViewPort(6));
    list->Clear();
    Run(0);
    EXPECT_TRUE(shown.empty() && content->Size()[vertical] == 0);
    list->Dispose(false);
  }
}

TEST_F(ListLoops, AnotherListOnTheNodeOrItsCopyFindsNoRows) {
  Build();
  Make();
  list->AddItem(0, 9);
  Run(0);
  // Two templates and three clones, for the rows at 0, 44 and 88 are those that begin within the
  // 100 of the viewport.
  EXPECT_EQ(content->ChildCount(), 2 + 3);
  EXPECT_EQ(GameObject::Instantiate(content->gameObject())->transform()->ChildCount(), 2);
  // The first list is replaced without Dispose, so its controls are dropped from the map by hand;
  // TearDown would find them otherwise.
  shown.clear();
  Make();  // as a screen that opens again
  Run(0);
  EXPECT_EQ(content->ChildCount(), 2);
}

TEST_F(ListLoops, JumpsFindExactlyWhatIsInSight) {
  Build();
  Make();
  std::minstd_rand next(3);
  list->AddItem(0, 2000);
  for (int jump = 0; jump < 50; ++jump) {
    // From 2 to 1997, far enough from both ends that centring isn't cut short by the edge of the
    // content.
    int pos = 2 + int(next() % 1996);
    GameListLoop::ItemUI* view = list->ScrollToItem(pos);
    ASSERT_TRUE(view && view->ItemData->ItemIndex == pos);
    // Centred, the viewport runs from pos * 44 - 30 to pos * 44 + 70. The row before ends at pos *
    // 44 - 4 and the one after starts at pos * 44 + 44, so exactly three are in sight.
    EXPECT_EQ(Shown(), Format("{0}@0,{1} {2}@0,{3} {4}@0,{5} ", pos - 1, pos * 44 - 44, pos, pos * 44, pos + 1, pos * 44 + 44));
  }
  EXPECT_EQ(content->ChildCount(), 2 + 3);
  EXPECT_FALSE(list->ScrollToItem(2000));
  // Row 3 starts at 132. The viewport ends at 131.9 first and at 132.6 then, so a move of 0.7 has
  // to bring in a view.
  for (float place : {31.9f, 32.6f}) {
    content->AnchoredPosition({0, place});
    Run(0);
  }
  EXPECT_EQ(Shown(), "0@0,0 1@0,44 2@0,88 3@0,132 ") << "a hair of the last one";
}

TEST_F(ListLoops, ARowThatFailsSparesTheOthers) {
  Build();
  Make();
  auto fail = [](GameUIComponent*, int index, int) { index == 1 ? throw std::runtime_error("no such item") : void(); };
  list->SetUICallBack({GameListLoop::Control<GameUIComponent>}, {{screen, fail}});
  list->SetUIDisableCallBack({{screen, fail}});
  list->AddItem(0, 9);
  Run(0);
  EXPECT_TRUE(list->IsInViewPort(2));
  list->Clear();
  Run(0);
  // The view of entry 1 throws once more when it is let go, and its node has to be switched off
  // all the same. That is why the log holds the error twice.
  for (int i = 1; i < content->ChildCount(); ++i) EXPECT_FALSE(content->Child(i)->gameObject()->ActiveSelf());
  EXPECT_EQ(log.Take(), "std::runtime_error: no such item\nstd::runtime_error: no such item\n");
}

TEST_F(ListLoops, ARowMayFillTheListAnew) {
  Build();
  Make();
  // The second call drops the entries while ShowBetween still walks them. That loop reads the size
  // and the entry afresh at each step, and UpdateActiveUI holds its entry by shared pointer, so
  // neither is left with a dangling one.
  GameListLoop::CallBack refill{screen, [&, times = 0](GameUIComponent*, int, int) mutable {
                                  if (++times == 2) {
                                    list->Clear();
                                    list->AddItem(0, 500);
                                  }
                                }};
  list->SetUICallBack({GameListLoop::Control<GameUIComponent>}, {refill});
  list->AddItem(0, 1000);
  content->AnchoredPosition({0, -20});
  Run(0);
  EXPECT_TRUE(list->IsInViewPort(1));
  EXPECT_LE(content->ChildCount(), 2 + 5) << "also while it is pulled beyond its start";
}

TEST_F(ListLoops, AViewKeepsItsSizeOutOfSight) {
  Build();
  Make();
  list->AddItem(0, 20);
  // A jump in a visible list lays it out at once, so the view can be resized here without a frame
  // in between.
  list->ScrollToItemMin(0)->RectTransform->SetSize(1, 70);
  Settle();
  EXPECT_EQ(Shown(), "0@0,0 1@0,74 ");
  // The 30 that entry 0 gained still counts after its view is gone: 10 * 44 + 30 = 470. The view
  // itself has to be back at 40 for whichever entry it serves next.
  EXPECT_EQ(list->ScrollToItemMin(10)->ItemData->Min, 30 + 440);
  for (auto [control, index] : shown) EXPECT_EQ(control->Widget()->Size().y, 40);
}

// By themselves, or by what they hold.
TEST_F(ListLoops, ViewsThatTheirCallbackResizesNeverOverlap) {
  for (bool fits : {false, true}) {
    Build();
    GameObject* row = content->Find("Template0")->gameObject();
    if (fits) row->AddComponent<host::ContentSizeFitter>()->VerticalFit(host::ContentSizeFitter::FitMode::PreferredSize);
    row->AddComponent<host::LayoutElement>();
    Make();
    GameListLoop::CallBack show{screen, [&](GameUIComponent* control, int index, int) {
                                  const float height = index ? 20 : 30;
                                  if (fits) control->GetComponent<host::LayoutElement>()->PreferredHeight(height);
                                  else control->Widget()->SetSize(1, height);
                                  shown[control] = index;
                                }};
    list->SetUICallBack({GameListLoop::Control<GameUIComponent>}, {show});
    list->AddItem(0, 9);
    list->RepositionNow();
    // At the template's height of 40 three rows would be in sight. The callbacks shrink them to
    // 30, 20 and 20, which moves the end up to 78 and lets a fourth in at 82, so one RepositionNow
    // needs more than one round of UpdateGroupList.
    EXPECT_EQ(Shown(), "0@0,0 1@0,34 2@0,58 3@0,82 ");
    list->Dispose(false);
  }
}

// Rows that are longer than their template tell so only in sight.
TEST_F(ListLoops, AJumpArrivesAndTheWayBackIsSteady) {
  Build();
  Make();
  GameListLoop::CallBack grow([](GameUIComponent* control, int, int) { control->Widget()->SetSize(1, 70); });
  list->SetUICallBack({GameListLoop::Control<GameUIComponent>}, {grow});
  list->AddItem(0, 20);
  const host::RectTransform& view = *viewport->transform()->rectTransform();
  // How far the row's top lies below the viewport's top, whatever the content's own position is.
  auto top = [&](GameListLoop::ItemUI* row) { return view.Rect().yMax() - row->RectTransform->RectIn(view).yMax(); };
  list->ScrollToEnd();
  EXPECT_NEAR(scroll->VerticalNormalizedPosition(), 0, 0.001f);
  // The last row can't reach the start of the viewport, as only its 70 and the padding of 8 are
  // left to show: 100 - 70 - 8 = 22.
  EXPECT_NEAR(top(list->ScrollToItemMin(19)), 100 - 70 - 8, 0.1f);
  auto* row = list->ScrollToItemMin(10);
  // Scrolls back in steps of 15. Row 9 comes in as 40 high and grows to 70, which would push row
  // 10 down by 30; UpdateGroupList moves the content by the same 30, so row 10 moves by the 15
  // alone. It stays in sight throughout, which keeps the pointer to its view good.
  for (float place = 0; place < 90; place += 15) {
    EXPECT_NEAR(top(row), place, 0.1f);
    content->AnchoredPosition(content->AnchoredPosition() - Vec2(0, 15));
    Settle();
  }
}

TEST_F(ListLoops, ARowMayPushItselfOutOfSight) {
  Build();
  Make();
  host::RectTransform* first = nullptr;
  auto sizeFirst = [&](float size) {
    return GameListLoop::CallBack{screen, [&, size](GameUIComponent* control, int index, int) {
                                    if (index == 0) first = control->Widget();
                                    // Entry 0 at 90 moves entry 2 to 90 + 4 + 44 = 138, out of
                                    // sight. Letting it go sets entry 0 back to 40, which brings
                                    // entry 2 in again at 88. This never settles, so the limit of
                                    // 8 rounds in UpdateGroupList has to end each pass.
                                    if (index == 2) first->SetSize(1, size);
                                  }};
  };
  list->SetUICallBack({GameListLoop::Control<GameUIComponent>}, {sizeFirst(90)});
  list->SetUIDisableCallBack({sizeFirst(40)});
  list->AddItem(0, 9);
  Settle();
  // The view that goes out and in comes from the pool each time, so the rounds make no further
  // clones.
  EXPECT_EQ(content->ChildCount(), 2 + 3);
  list->Clear();
  Settle();
}

TEST_F(ListLoops, AListMaySpringBackWhileItIsHidden) {
  Build();
  Make();
  list->AddItem(0);
  Settle();
  // Far beyond the only row, so its view is let go; the content then springs back while the list
  // is hidden and gives out no views.
  content->AnchoredPosition({0, 500});
  Run(0);
  list->SetVisible(false);
  Run(2);
  list->SetVisible(true);
  Settle();
  EXPECT_EQ(Shown(), "0@0,0 ");

  list->AddItem(0, 19);
  Settle();
  list->SetVisible(false);
  list->ScrollToItemMin(9);
  Run(0);
  list->SetVisible(true);
  list->Clear();
  list->AddItem(0, 2);
  Settle();
  // Two rows take 2 * 44 + 4 = 92 of the 100, so the list has to rest at its start, although entry
  // 9 was at 396.
  EXPECT_EQ(Shown(), "0@0,0 1@0,44 ") << "it has less now than it was scrolled by";
}

TEST_F(ListLoops, AJumpWaitsUntilTheListIsShown) {
  Build();
  Make();
  list->SetVisible(false);
  list->AddItem(0, 20);
  list->ScrollToItemMin(9);
  list->SetVisible(true);
  Run(0);
  EXPECT_EQ(Shown(), "9@0,396 10@0,440 11@0,484 ");
  list->SetVisible(false);
  list->ScrollToEnd();
  // Only one jump can wait, so the later one replaces the jump to the end.
  list->ScrollToBegin();
  list->SetVisible(true);
  Run(0);
  EXPECT_TRUE(list->IsInViewPort(0));
}

TEST_F(ListLoops, TheModelChanges) {
  Build();
  Make();
  EXPECT_EQ(list->AddItem(2), -1);
  EXPECT_EQ(log.Take(), "需要的模板类型2在当前层级下不存在。\n");
  list->SetInstantiateCountPerFrame(2);
  list->SetItemAndRefresh(1, 5);
  list->RepositionNow();
  // All five cells are in sight, but a pass makes no more than two clones. GetItemUI then resets
  // the sight it has noted, so the next frames go on with two and one.
  EXPECT_EQ(shown.size(), 2u);
  Settle();
  EXPECT_EQ(std::exchange(refreshes, 0), 5);
  list->ModifyItem(0);
  // Positions count from 1 here, so 5 is the last cell, while 0 and 6 lie outside and refresh
  // nothing.
  list->ModifyItem(5);
  list->ModifyItem(6);
  EXPECT_EQ(refreshes, 1);

  list->InsertItem(0, 1);
  list->RemoveItem(0);
  // The count is that of the whole list, not of template 1. Row and four cells are cut down to two
  // entries, the row and one cell at 40 + 8 + 6 = 54.
  list->SetItemAndRefresh(1, 2);
  Settle();
  list->RefreshNow();
  EXPECT_EQ(Shown(), "0@0,0 1@0,54 ");
}

TEST_F(ListLoops, FilledAnewEachRowKeepsItsView) {
  Build();
  Make();
  auto fillAnew = [&](int count) {
    Settle();
    // The map holds the index from the last callback, which an insertion or removal may have
    // outdated, so the entries are refreshed before the snapshot.
    list->RefreshNow();
    const auto before = shown;
    list->Clear();
    list->AddItem(0, count);
    Settle();
    EXPECT_EQ(shown, before) << "a finger may be on one of them";
  };
  list->AddItem(0, 9);
  Settle();
  list->ScrollToItemMin(4);
  list->InsertItem(0, 5);
  fillAnew(10);
  list->Clear();
  list->AddItem(0, 2);
  Settle();
  list->RemoveItem(0);
  fillAnew(1);

  list->Clear();
  list->AddItem(0, 10);
  list->ScrollToItemMin(4);
  const auto before = shown;
  list->Clear();
  list->AddItem(0, 10);
  // The viewport now starts at 176 - 10 = 166, and row 3, which ends at 172, comes into sight. It
  // is the first to ask for a view and has none of its own in the snapshot, so it may take one
  // from far away, such as that of 6, but not those of 4 and 5.
  content->AnchoredPosition(content->AnchoredPosition() - Vec2(0, 10));
  Settle();
  for (auto [control, index] : before) EXPECT_TRUE(index == 6 || shown[control] == index) << index << ", though 3 shows, too";
}

TEST_F(ListLoops, AListInARowShowsWithIt) {
  Build();
  GameObject* shelf = Node(content->Find("Template0")->gameObject(), "Shelf", {100, 40});
  auto* goods = Node(shelf, "Goods", {100, 0})->transform()->rectTransform();
  goods->Anchors({0, 1}, {0, 1});
  goods->Pivot({0, 1});
  goods->AnchoredPosition({0, 0});
  shelf->AddComponent<host::ScrollRect>()->Content(goods);
  Node(goods->gameObject(), "Template0", {20, 20});
  Make();
  struct Row : GameUIComponent {
    void OnInit() override {
      goods = Make<GameListLoop>("Shelf:Goods");
      goods->SetUICallBack({GameListLoop::Control<GameUIComponent>}, {});
    }
    std::shared_ptr<GameListLoop> goods;
  };
  std::vector<Row*> rows;
  GameListLoop::CallBack show{screen, [&](GameUIComponent* control, int, int) {
                                rows.push_back(static_cast<Row*>(control));
                                rows.back()->goods->SetItemAndRefresh(0, 2);
                              }};
  list->SetUICallBack({GameListLoop::Control<Row>}, {show});
  // The first time the rows are new clones, the second time they come from the pool. Either way
  // the inner lists must have their views within the same single frame.
  for (int times : {1, 2}) {
    list->Clear();
    Settle();
    rows.clear();
    list->AddItem(0, 2);
    Run(0);
    EXPECT_EQ(rows.size(), 2u);
    for (Row* row : rows) EXPECT_TRUE(row->goods->IsInViewPort(1)) << times;
  }
}

TEST_F(ListLoops, RowsInSightAreUpdated) {
  // Static because a local class can't use the automatic variables of the function around it.
  static int updates;
  struct Row : GameUIComponent {
    void OnUpdate() override { ++updates; }
  };
  Build();
  Make();
  list->SetUICallBack({GameListLoop::Control<Row>}, {});
  list->AddItem(0, 9);
  Settle();
  updates = 0;
  list->OnUpdate();
  EXPECT_EQ(updates, 3);
  list->Clear();
  Settle();
  list->OnUpdate();
  EXPECT_EQ(updates, 3);
}

TEST_F(ListLoops, CallbacksMayChangeTheList) {
  Build();
  Make();
  int calls = 0;
  GameListLoop::CallBack meddle{screen, [&](GameUIComponent*, int index, int) {
                                  // Entry 1 removes itself in its own callback. Calls 3 and 4 go
                                  // to the two entries that move up, the fourth fills the list
                                  // anew, and the fifth is for its only entry. Any other total
                                  // would mean an entry was skipped or told twice.
                                  if (++calls == 2) list->RemoveItem(index);
                                  if (calls == 4) {
                                    list->Clear();
                                    list->AddItem(0);
                                  }
                                }};
  list->SetUICallBack({GameListLoop::Control<GameUIComponent>}, {meddle});
  list->AddItem(0, 9);
  Settle();
  Settle();
  EXPECT_TRUE(calls == 5 && list->IsInViewPort(0));
}

TEST_F(ListLoops, ARemovedEntryShrinksAway) {
  Build();
  content->gameObject()->AddComponent<VkGUI::LayoutItemRemoveTweenConfig>();
  Make();
  list->AddItem(0, 9);
  Settle();
  std::string heard;
  auto remove = [&](int pos, const char* word) { list->RemoveItemWithTween(pos, {screen, [&heard, word] { heard += word; }}); };
  // Entry 8 has no view to shrink, so it goes at once and is heard first. That leaves eight
  // entries, so the second removal at 8 is out of range, and the second one at 0 meets an entry
  // that is already on its way out.
  remove(8, "unseen ");
  remove(0, "first ");
  remove(0, "twice ");
  remove(8, "outside ");
  Run(0.25f);
  EXPECT_EQ(heard, "unseen ");
  // Eight rows measure 8 * 44 + 4 = 356, and the one that shrinks has lost about half of its 40.
  EXPECT_NEAR(content->Size().y, 8 * 44 + 4 - 20, 6);
  Run(0.5f);
  EXPECT_EQ(heard, "unseen first ");
  EXPECT_EQ(content->Size().y, 7 * 44 + 4);

  remove(0, "hidden ");
  Run(0.1f);
  // Hiding the list halfway drops both removal and callback, so there are still seven rows
  // afterwards.
  list->OnHide();
  Run(1);
  EXPECT_EQ(heard, "unseen first ");
  EXPECT_EQ(content->Size().y, 7 * 44 + 4);

  remove(0, "cut short");
  Run(0.1f);
  // Setting the items ends the running removal at once, callback included: seven less one is six,
  // and the tween must not take another one later.
  list->SetItemAndRefresh(0, 6);
  EXPECT_EQ(heard, "unseen first cut short");
  Run(1);
  EXPECT_EQ(content->Size().y, 6 * 44 + 4);

  list->SetVisible(false);
  remove(0, " at once");
  EXPECT_EQ(heard, "unseen first cut short at once");
  list->SetVisible(true);
  // With room for all the rows that are left, views from the pool are put to use again. If a
  // removal tween still held on to one of them, the scale set below wouldn't arrive at 2.
  viewport->transform()->rectTransform()->SetSize(1, 500);
  Settle();
  for (auto [control, index] : shown) VkGUI::TweenScale::Begin(control->gameObject.get(), 0.1f, host::Vec3(2));
  Run(0.2f);
  for (auto [control, index] : shown) EXPECT_EQ(control->Widget()->LocalScale().x, 2) << "its view serves another one now";
}

TEST_F(ListLoops, PullingPastAnEndIsTold) {
  Build();
  Make();
  list->AddItem(0, 3);
  Settle();
  std::string heard;
  auto pull = [&](float distance) {
    Vec2 from = Middle(viewport) + Vec2(0, 10);  // on a row
    Touch(host::TouchPhase::Began, from);
    // A small first step and then the full distance, so that the drag is recognised before most of
    // the way is covered.
    Touch(host::TouchPhase::Moved, from + Vec2(0, distance / 10));
    Touch(host::TouchPhase::Moved, from + Vec2(0, distance));
    Touch(host::TouchPhase::Ended, from + Vec2(0, distance));
    // Gives the content two seconds to spring back, so that each pull starts from rest.
    Run(2);
    return std::exchange(heard, "");
  };
  list->SetOverDrag({screen, [&](bool atEnd) { heard += atEnd ? "end" : "start"; }}, 20);
  EXPECT_EQ(pull(-200), "start");
  EXPECT_EQ(pull(250), "end");
  for (auto [control, index] : shown) {
    control->gameObject->AddComponent<host::Image>();
    VkGUI::DragEventTriggerListener::Get(control->gameObject.get(), 20);
  }
  Settle();
  EXPECT_EQ(pull(-200), "start") << "also by a row that takes drags itself";
  list->SetItemAndRefresh(0, 1);
  Settle();
  // One row with its padding takes 48, so the content's end lies 52 short of the viewport's even
  // at rest. That must not count as pulled, and 19 is still below the threshold of 20.
  EXPECT_EQ(pull(19), "") << "a list with room left isn't past its end yet";
  EXPECT_EQ(pull(250), "end");
  list->OverDragThreshold = -1;
  EXPECT_EQ(pull(250), "");
}

TEST_F(ListLoops, OutsideAScrollAreaAListStaysEmpty) {
  auto lost = Bind<GameListLoop>(Node(Node(screen, "Viewport"), "Content"));
  lost->InsertItem(0, 0);
  lost->RepositionNow();
  lost->ScrollToEnd();
  EXPECT_FALSE(lost->ScrollToItem(0));
  // One message from binding and none after it: without a layout the later calls return quietly.
  EXPECT_EQ(log.Take(), "[GameListLoop.OnInit] get scrollRect error !\n");
}

TEST_F(ListLoops, ATreeShowsWhatIsExpanded) {
  Build();
  viewport->transform()->rectTransform()->SetSize(1, 500);
  auto tree = Bind<GameUITree>(content->gameObject());
  std::map<int, std::string> ids;
  tree->SetNodeUICallBack({GameListLoop::Control<GameUITreeComponent>},
                          {{screen, [&](GameUITreeComponent* row, int index, int) { ids[index] = row->Node->GetId(); }}});
  auto rows = [&] {
    Settle();
    ids.clear();
    tree->RefreshVisible();
    std::string all;
    for (auto& [index, id] : ids) all += id + " ";
    return all;
  };
  auto one = tree->AddNode({}, 0), two = tree->AddNode({}, 0), twig = tree->AddNode(one, 0), leaf = tree->AddNode(twig, 0);
  auto last = tree->AddNode(two, 0), first = tree->InsertNode(two, 0, 0);
  // The twig is expanded while its parent is still closed. Nothing shows of that yet, but it is
  // remembered, so opening the parent below brings up the leaf as well.
  tree->SetNodeExpandAndRefresh(twig, true);
  EXPECT_EQ(rows(), "/1 /2 ");
  tree->SetNodeExpandAndRefresh(one, true);
  EXPECT_EQ(rows(), "/1 /1/1 /1/1/1 /2 ");
  tree->SetNodeExpandAndRefresh(two, true);
  // Opening one root closes the other. The ids number the children in the order they were made, so
  // the child inserted in front is /2/2.
  EXPECT_EQ(rows(), "/1 /2 /2/2 /2/1 ");
  // The leaf lies below a closed root and has no row to scroll to.
  EXPECT_TRUE(!tree->ScrollToNode(leaf) && tree->ScrollToNode(last));

  auto isLeaf = [](GameTreeNode& node) { return node.IsLeaf(); };
  EXPECT_EQ(tree->FindNode(isLeaf), leaf);
  tree->FindNodes(isLeaf);
  EXPECT_EQ(tree->FindNodes(isLeaf).size(), 6u);

  tree->RemoveLeafNodeAndRefresh(first);
  tree->RemoveItemWithTween(last);
  tree->RemoveItemWithTween(one);
  EXPECT_THAT(log.Take(), testing::HasSubstr("only leaf node supported"));
  EXPECT_EQ(rows(), "/1 /2 ");
  tree->SetNodeIndex(tree->AddNode({}, 0), 0);
  // The new child becomes /2/3, as the numbers of the two removed children aren't given out again.
  // It shows at once, since its parent is still expanded.
  tree->AddNode(two, 0);
  tree->RefreshAll();
  EXPECT_EQ(rows(), "/3 /2 /2/3 ");
  tree->SortNodeChildren({}, [](GameTreeNode& a, GameTreeNode& b) { return a.GetId().compare(b.GetId()); });
  EXPECT_EQ(tree->GetFirst(), two);
  tree->Clear();
  // Clear starts the numbering over.
  EXPECT_EQ(tree->AddNode({}, 0)->GetId(), "/1");
  // TearDown disposes of the list member alone, so the tree has to be disposed of here.
  tree->Dispose(false);
}

}  // namespace
