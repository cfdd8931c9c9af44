/*
 * Runs the list controls on small node trees built in code and checks what a player or a calling
 * screen would notice. A typical test builds a view with Scrolled, puts a control on the content
 * with Bind, fills it with EnsureSize, lets frames pass with Run and compares the outcome. Control
 * and test meet in the callbacks: they write a row's index into `texts` through Show, and Shown
 * reads the active items back in order of place. Much of what the lists do waits for the next
 * frame, so it matters whether a Run stands between a call and its check. Where there is none, the
 * effect is expected within the call itself.
 */
#include "host/canvas/InputField.h"
#include "host/canvas/LayoutElement.h"
#include "host/canvas/Text.h"
#include "ui/framework/UIControllerList.h"
#include "ui/framework/UITest.h"
#include "ui/framework/lists/GameScrollView.h"
#include "ui/framework/lists/GameTileLoop2.h"
#include "ui/framework/lists/GameTileLoopPer.h"
#include "ui/framework/lists/GameUIContainerPer.h"
#include "ui/framework/lists/GameUILayoutTween.h"
#include "ui/widgets/lists/LayoutTweenConfig.h"
#include "ui/widgets/scrollers/ScrollRectDragAdapter.h"
#include "ui/widgets/tween/TweenLook.h"
#include "ui/widgets/tween/TweenPlace.h"
#include "ui/widgets/tween/TweenValue.h"

using namespace VlkGame;
using host::GameObject;
using host::Vec2;

namespace {

// Counts constructions, not shows, so it tells a new item from a reused one: growing 3, shrinking
// to 1 and growing to 3 again leaves it at 3. It is shared by all tests, which is why SetUp puts
// it back to 0.
int made;  // items

class Item : public GameTileItem {
 public:
  Item() { ++made; }
  // Comes again when an item returns from the pool, so an item shown, removed and taken back has 2
  // in `shows` though it was made once.
  void OnShow(const std::any& param) override {
    ++shows;
    GameTileItem::OnShow(param);
  }
  int shows = 0;
};

// Common ground for the tests: one screen, helpers that hang nodes and controls below it, and a
// record of what was bound to which node.
class Lists : public UITest {
 protected:
  void SetUp() override {
    UITest::SetUp();
    made = 0;
    // The prefab is only the source. The next line replaces the pointer with a copy, and the tests
    // work on that copy, hence the "(Clone)" in the paths they expect in the log.
    screen = Template("Lists.prefab", 1);
    screen = GameObject::Instantiate(screen);
  }
  // A view of 300 by 300 with a content that grows with its items, 100 by 100 each.
  template <class Layout>
  GameObject* Scrolled(Layout** layout = nullptr) {
    GameObject* view = Panel(screen, "View", {300, 300});
    scroll = view->AddComponent<host::ScrollRect>();
    scroll->Horizontal(false);
    scroll->MovementType(host::ScrollRect::MovementKind::Clamped);
    GameObject* content = Node(view, "Content", {300, 0});
    auto* rect = content->transform()->rectTransform();
    // Anchors and pivot both lie on the upper edge, so the content's AnchoredPosition y says how
    // far the list has been scrolled: 0 is the start, and 1000 means that ten rows of 100 have
    // left at the top.
    rect->Anchors({0.5f, 1}, {0.5f, 1});
    rect->Pivot({0.5f, 1});
    rect->AnchoredPosition({0, 0});
    scroll->Content(rect);
    auto* group = content->AddComponent<Layout>();
    if (layout) *layout = group;
    // The height comes from what the layout group asks for. A loop list has only a few real items,
    // so a content of full height proves that the list makes up for the rows that have none.
    content->AddComponent<host::ContentSizeFitter>()->VerticalFit(host::ContentSizeFitter::FitMode::PreferredSize);
    ItemTemplate(content);
    return content;
  }
  // The controls look for this name below their node and copy what they find. Without it, adding a
  // child logs an error and gives nothing.
  static GameObject* ItemTemplate(GameObject* parent) { return Node(parent, "Template"); }
  template <class T>
  std::shared_ptr<T> Bind(GameObject* node) {
    // No screen opens this control, so the next line marks it as on show by hand. The caller must
    // hold the pointer for as long as it wants to use the list.
    auto control = GameUIComponent::Make<T>(node, nullptr, nullptr);
    control->IsOnShow = true;
    return control;
  }
  // What the items show, from top to bottom.
  std::string Shown(GameTileLoop& list) {
    std::map<float, std::string> rows;
    for (int i = 0; i < list.ChildCount(); ++i) {
      auto* item = list.GetChildByIndex(i);
      // Items lie at negative y, so the key grows downward and then to the right: x 50, y -50
      // gives 50050, its neighbour at x 150 gives 50150, and the next row starts at 150050. This
      // sorts properly as long as the x values in a row differ by less than 1000. An active item
      // without a text still makes an entry, so "0  2 " stands for three items with a blank one in
      // the middle.
      if (item->gameObject()->ActiveSelf())
        rows[-item->AnchoredPosition().y * 1000 + item->AnchoredPosition().x] += texts[item->gameObject()];
    }
    std::string text;
    for (auto& [place, row] : rows) text += row + " ";
    return text;
  }
  // A node that is reused for another row overwrites its old text. Each call counts, also one for
  // the same row, so `binds` measures work and not distinct rows.
  void Show(GameObject* node, int index) {
    texts[node] = std::to_string(index);
    ++binds;
  }

  GameObject* screen = nullptr;
  // The view made last. A second call of Scrolled moves it on, so tests that resize or scroll
  // through it reach only the newest list.
  host::ScrollRect* scroll = nullptr;
  std::map<GameObject*, std::string> texts;
  // Never put back by the helpers; a test that wants the binds of a single step sets it to 0
  // first.
  int binds = 0;
};

TEST_F(Lists, ContainersReuseTheirItems) {
  GameObject* node = Node(screen, "Rewards");
  GameObject* left = Node(ItemTemplate(node), "Inner");
  Node(node, "Template(Clone)");  // of an earlier life
  auto list = Bind<GameUIContainer>(node);
  std::string heard;
  list->OnAddChild += [&](const std::shared_ptr<GameUIComponent>&) { heard += "+"; };
  list->OnRemovedChild += [&](int index) { heard += "-" + std::to_string(index); };
  // The leftover copy among the children is not taken for an item of this control.
  EXPECT_EQ(list->ChildCount(), 0);
  list->EnsureSize<Item>(3);
  auto first = list->GetChild<Item>(0), last = list->GetChild<Item>(2);
  EXPECT_TRUE(first && first->shows == 1 && last->Visible() && !left->ActiveInHierarchy());
  // This container shrinks from its end: index 2 leaves first, then 1. The order shows in the
  // "-2-1" below.
  list->EnsureSize<Item>(1);
  EXPECT_EQ(list->ChildCount(), 1);
  EXPECT_FALSE(last->IsOnShow || last->VisibleInHierarchy());
  list->EnsureSize<Item>(3);
  EXPECT_EQ(made, 3);
  EXPECT_TRUE(last->FromPool && last->shows == 2);
  EXPECT_EQ(heard, "+++-2-1++");
  // An index past the end gives nothing and removes nothing; it does not throw.
  EXPECT_FALSE(list->GetChild(3) || list->RemoveChildByIndex(3));

  list->UseChildPool(false);
  list->Clear();
  EXPECT_TRUE(list->ChildCount() == 0 && list->Children().empty());

  EXPECT_FALSE(Bind<GameUIContainer>(Node(screen, "Bare"))->AddChild<Item>());
  EXPECT_THAT(log.Take(), testing::HasSubstr("template is null, parentName=//Lists.prefab(Clone)//Bare"));
}

TEST_F(Lists, AnItemThatWasHidingShowsAgainFromThePool) {
  GameObject* node = Node(screen, "Rewards");
  auto* fade = ItemTemplate(node)->AddComponent<VkGUI::TweenScale>();
  fade->style = VkGUI::UITweener::Style::OnHide;
  fade->duration = 0.25f;
  auto list = Bind<GameUIContainer>(node);
  auto item = list->AddChild<Item>();
  // Starts a hide tween of 0.25 s, and Clear puts the item into the pool while it still runs. The
  // second AddChild must stop it: after the full second below, a tween left running would have
  // ended and hidden the item again.
  item->Visible(false);
  list->Clear();
  EXPECT_EQ(list->AddChild<Item>(), item);
  Run(1);
  EXPECT_TRUE(item->Visible() && item->CachedVisible());
}

TEST_F(Lists, AListThatWasFilledWhileItWasHiddenShowsItsItems) {
  GameObject* node = Node(screen, "Rewards");
  ItemTemplate(node);
  auto list = Bind<GameUIContainer>(node);
  list->Visible(false);
  list->EnsureSize<Item>(2);
  auto item = list->GetChild<Item>(1);
  // The items exist while their list is hidden, but their OnShow is held back until the list
  // becomes visible, and then comes once.
  EXPECT_EQ(item->shows, 0);
  list->Visible(true);
  EXPECT_TRUE(item->VisibleInHierarchy() && item->shows == 1);
}

TEST_F(Lists, LongContainersFillFrameByFrame) {
  GameObject* node = Node(screen, "Rewards");
  ItemTemplate(node);
  auto list = Bind<GameUIContainerPer>(node);
  int ends = 0;
  list->OnEnsureSizeEnd += [&] { ++ends; };
  list->onAddItem = {screen, [&](GameObject* item, int index) { Show(item, index); }};
  list->EnsureSize<Item>(3);
  std::string counts;
  for (int i = 0; i < 5; ++i) {
    counts += std::to_string(list->ChildCount()) + " ";
    Run(0);
  }
  // One item is there as soon as EnsureSize returns. Each further one takes two more frames, so
  // the third is seen after four and the end is reported by the fifth.
  EXPECT_EQ(counts, "1 1 2 2 3 ");
  EXPECT_TRUE(ends == 1 && binds == 3);
  auto last = list->GetChild(2);
  list->EnsureSize<Item>(1);  // the latest stay
  // The plain container drops items from its end, this one from its front: of three items the
  // third is left and now has index 0.
  EXPECT_EQ(list->GetChild(0), last);
  list->EnsureSize<Item>(9);
  list->SetVisible(false);
  Run(0.2f);
  // One item was left and EnsureSize added the next at once, which makes 2. The other seven wait
  // while the list is hidden.
  EXPECT_EQ(list->ChildCount(), 2);
  list->SetVisible(true);
  list->perAddNum = 9;
  // With 0 before, the callback comes for an item just made; with 1, for one that was there
  // already. Both ways the request for 2 made inside the callback must win over the request for 1
  // that led to it.
  for (int before : {0, 1}) {
    // The preparing call must not set off the callback of the previous round, which would ask for
    // a second item too early.
    list->onAddItem = nullptr;
    list->EnsureSize<Item>(before);
    // Asks only while the total is 1. Once its own request has raised that to 2 it does nothing,
    // which ends the recursion.
    list->onAddItem = {screen, [&](GameObject*, int) { list->totalCount == 1 ? list->EnsureSize<Item>(2) : void(); }};
    list->EnsureSize<Item>(1);
    Run(0.2f);
    EXPECT_EQ(list->ChildCount(), 2) << "the first has asked for another";
  }
  ends = 0;
  list->onAddItem = {screen, [&](GameObject*, int) { list->Visible(false); }};
  // A batch of nine would be enough to finish at once, but the callback hides the list on the way,
  // so the fill must not report its end.
  list->EnsureSize<Item>(9);
  Run(0.2f);
  EXPECT_EQ(ends, 0) << "the next one has hidden the list";
}

TEST_F(Lists, ItemsComeAndGoWithTweens) {
  GameObject* node = Node(screen, "Rewards", {300, 300});
  auto* grid = node->AddComponent<host::GridLayoutGroup>();
  grid->Constraint(host::GridConstraint::FixedColumnCount);
  grid->ConstraintCount(3);
  ItemTemplate(node);
  auto& come = node->AddComponent<VkGUI::LayoutTweenConfig>()->TweenData;
  come.groupType = VkGUI::TweenGroupType::RowCol;
  come.spaceTime = 0.125f;
  come.allDelayTime = 0.25f;
  // Without the fade each item gets a single tween, so the delays read below are one per item.
  come.bAlpha = false;
  auto list = Bind<GameUIContainer>(node);
  list->EnsureSize<Item>(7);
  std::vector<float> delays;
  for (auto* tween : node->GetComponentsInChildren<VkGUI::UITweener>()) delays.push_back(tween->staticDelay);
  // All wait 0.25 s. The first item leads, then groups of three follow, as many as the grid has
  // columns, each 0.125 s after the one before: item 0 at 0.25, items 1 to 3 at 0.375, items 4 to
  // 6 at 0.5.
  EXPECT_THAT(delays, testing::ElementsAre(0.25f, 0.375f, 0.375f, 0.375f, 0.5f, 0.5f, 0.5f));
  Run(1);
  // A tween that has played out stays on its node, switched off, for the next run.
  EXPECT_FALSE(node->GetComponentsInChildren<VkGUI::UITweener>()[0]->Enabled());
  // Takes up the tween that item 6 has from the list, with its delay of 0.5 s. Together with the
  // 0.1 s of this scaling it is over within the 0.7 s that follow.
  VkGUI::TweenScale::Begin(list->GetChildByIndex(6)->gameObject(), 0.1f, host::Vec3(2));
  Run(0.7f);  // it keeps its delay
  EXPECT_EQ(list->GetChildByIndex(6)->LocalScale().x, 2);

  std::string heard;
  auto gone = [&](std::string name) { return Func<void>([&heard, name] { heard += name + " "; }); };
  // The node has no settings for removal yet, so the callback comes before the call returns. Of
  // seven items six are left.
  list->RemoveChildWithTween(0, true, gone("nothing to play"));
  EXPECT_EQ(heard, "nothing to play ");
  node->AddComponent<VkGUI::LayoutItemRemoveTweenConfig>()->TweenData.bAlpha = true;
  // Held here so that the items can still be looked at after the list has let them go.
  auto first = list->GetChild(0), second = list->GetChild(1);
  list->RemoveChildWithTween(0, true, gone("first"));
  Run(0.25f);
  EXPECT_LT(first->gameObject->transform()->LocalScale().x, 0.6f);
  // The first item keeps index 0 until its tween is over, so the second is still found at 1.
  list->RemoveChildWithTween(1, true, gone("second"));
  Run(0.4f);
  // The first has played for 0.65 s by now and is over, the second only for 0.4 s.
  EXPECT_EQ(heard, "nothing to play first ");
  // An item is put back to its full size when it leaves; otherwise it would come out of the pool
  // shrunken.
  EXPECT_EQ(first->gameObject->transform()->LocalScale().x, 1);
  list->SetVisible(false);  // ends what still runs
  EXPECT_EQ(heard, "nothing to play first second ");
  EXPECT_EQ(list->ChildCount(), 4);
}

TEST_F(Lists, ItemsWithoutSettingsComeWithTheirOwnTweens) {
  GameObject* node = Node(screen, "Rewards");
  auto* own = ItemTemplate(node)->AddComponent<VkGUI::TweenScale>();
  own->style = VkGUI::UITweener::Style::ListShow;
  own->Enabled(false);
  auto list = Bind<GameUIContainer>(node);
  list->EnsureSize<Item>(4);
  // Declared after the list and so destroyed before it, which lets it release the tweens while the
  // items still exist.
  GameUILayoutTween come(*list);
  come.RunTween();
  std::vector<float> delays;
  for (auto* tween : node->GetComponentsInChildren<VkGUI::UITweener>())
    if (tween->Enabled()) delays.push_back(tween->staticDelay);
  // With no LayoutTweenConfig on the node, the copies of the template's ListShow tween are used,
  // one item after the other, 0.25 s apart.
  EXPECT_THAT(delays, testing::ElementsAre(0, 0.25f, 0.5f, 0.75f));
}

TEST_F(Lists, AnItemAtItsPlaceMayLetTheListComeAnew) {
  GameObject* node = Node(screen, "Rewards");
  ItemTemplate(node)->AddComponent<VkGUI::TweenVector3>()->style = VkGUI::UITweener::Style::ListShow;
  auto list = Bind<GameUIContainer>(node);
  list->EnsureSize<Item>(3);
  GameUILayoutTween come(*list);
  auto tweens = node->GetComponentsInChildren<VkGUI::TweenVector3>();
  come.RunTween();
  Run(0.1f);
  tweens[0]->valueUpdateCall = {screen, [&](const host::Vec3&, bool) {
                                  // Cleared before the new run starts, so the values that run sets
                                  // don't call back in here.
                                  tweens[0]->valueUpdateCall = nullptr;
                                  come.RunTween();
                                }};
  // Moving the first tween to its end calls the callback above, which starts a new run while this
  // call is still at work. It must then leave the tweens alone, or it would end the run that has
  // just begun.
  come.checkTween();
  for (auto* tween : tweens) EXPECT_TRUE(tween->Enabled());
}

// A screen with one list, for what depends on screens opening and closing. The key "List" must be
// the name of the node that the tests put below the prefab.
struct RewardsUI : UILogicBase {
  void Controllers(UIControllerList& ui) override { ui("List", list); }
  Ptr<GameUIContainer> list;
};
REGISTER_UI("Rewards.prefab", RewardsUI);
TEST_F(Lists, ItemsFadeInWhateverWasHiddenBefore) {
  GameObject* item = ItemTemplate(Node(Template("Rewards.prefab", 1), "List"));
  item->AddComponent<host::CanvasGroup>();
  auto* fade = item->AddComponent<VkGUI::TweenAlpha>();
  fade->style = VkGUI::UITweener::Style::OnShow;
  fade->from = 0;
  fade->to = 1;
  fade->duration = 0.25f;
  auto open = [&] {
    UI::ShowUI("Rewards.prefab");
    Run(1);
  };
  open();
  // This reference points into the screen's logic object and is used again after HideUI, so the
  // test relies on a closed screen keeping that object.
  auto& list = static_cast<RewardsUI*>(frames.GetFrame("Rewards.prefab")->LogicHandler())->list;
  // Looks the item up at each call, because the one at index 0 is replaced further down.
  auto alpha = [&] { return list->GetChildByIndex(0)->GetComponent<host::CanvasGroup>()->Alpha(); };
  list->Visible(false);
  Run(1);
  list->Visible(true);
  list->EnsureSize<Item>(1);
  Run(1);
  EXPECT_EQ(alpha(), 1);
  // Without the pool the next item is a new one. It starts its fade from 0, so the alpha of 1 at
  // the end can't be left over from the earlier show.
  list->UseChildPool(false);
  list->Clear();
  UI::HideUI("Rewards.prefab");
  Run(1);
  list->EnsureSize<Item>(1);
  open();
  EXPECT_EQ(alpha(), 1) << "filled while its screen was closed";
}

TEST_F(Lists, WhoeverHearsTweensStartIsLetGoWithTheShow) {
  GameObject* node = Node(Template("Rewards.prefab", 1), "List");
  ItemTemplate(node);
  // The delay leaves time to add the listener: the tween must not have started when EnsureSize
  // returns.
  node->AddComponent<VkGUI::LayoutTweenConfig>()->TweenData.allDelayTime = 0.25f;
  int sounds = 0;
  for (int show = 1; show <= 3; ++show) {
    UI::ShowUI("Rewards.prefab");
    auto& list = static_cast<RewardsUI*>(frames.GetFrame("Rewards.prefab")->LogicHandler())->list;
    list->EnsureSize<Item>(1);
    list->GetChildByIndex(0)->GetComponent<VkGUI::UITweener>()->AddDelayStartEvent([&] { ++sounds; });
    Run(1);
    // One more sound for each show. If listeners of earlier shows stayed on the reused tween, the
    // sum would go 1, 3, 6 instead of 1, 2, 3.
    EXPECT_EQ(sounds, show);
    UI::HideUI("Rewards.prefab");
    Run(1);
  }
}

TEST_F(Lists, ATweenThatStartsMayChangeItsList) {
  GameObject* node = Node(screen, "Rewards");
  ItemTemplate(node);
  // Lets the tweens play at each EnsureSize, even if the number of items is the same. The second
  // call for 2 below depends on it.
  node->AddComponent<VkGUI::LayoutTweenConfig>()->TweenData.loopType = VkGUI::TweenLoopType::Always;
  node->AddComponent<VkGUI::LayoutItemRemoveTweenConfig>()->TweenData.bAlpha = true;
  auto list = Bind<GameUIContainer>(node);
  list->EnsureSize<Item>(2);
  GameObject* item = list->GetChildByIndex(0)->gameObject();
  int starts = 0;
  // The second EnsureSize(2) starts the tween, and this listener asks for 40 from inside that
  // start. Their run starts the same tween again, and now the listener clears the tweens
  // altogether. Both outer runs must notice that they have been overtaken and stop.
  item->GetComponent<VkGUI::UITweener>()->AddDelayStartEvent([&] {
    if (++starts == 1) list->EnsureSize<Item>(40);
    else list->ClearLayoutTween();
  });
  list->EnsureSize<Item>(2);
  EXPECT_EQ(list->ChildCount(), 40);
  EXPECT_EQ(starts, 2) << "and once more with the others";

  // With false the item plays its removal but stays in the list. This gives it the tweens that the
  // next line listens to.
  list->RemoveChildWithTween(0, false);
  for (auto* tween : item->GetComponents<VkGUI::UITweener>()) tween->AddDelayStartEvent([&] { list->OnHide(); });
  bool over = false;
  list->RemoveChildWithTween(0, true, [&] { over = true; });
  // The start of the tween hides the list, which ends the removal on the spot: the callback has
  // come and one of 40 is gone without a frame passing.
  EXPECT_TRUE(over && list->ChildCount() == 39);
}

TEST_F(Lists, AnItemMayBlinkForEver) {
  GameObject* node = Node(screen, "Rewards");
  ItemTemplate(node);
  node->AddComponent<VkGUI::LayoutItemRemoveTweenConfig>();
  auto list = Bind<GameUIContainer>(node);
  list->EnsureSize<Item>(2);
  int blinks = 0;
  // The end of each play asks for the next one, and the item is never taken out. The count makes
  // odd plays go forward and even ones in reverse, so it vanishes on the first, returns on the
  // second and so on.
  Func<void> blink{screen, [&] { list->RemoveChildWithTween(0, false, blink, ++blinks % 2 == 0); }};
  blink();
  auto blinksIn = [&](float seconds) {
    const int before = blinks;
    Run(seconds);
    return blinks - before;
  };
  EXPECT_GT(blinksIn(2), 1);
  // A play has to take its time here too. If the callback came within the call, blink would call
  // itself without end.
  list->OnHide();  // its screen closes, and stays for a while
  EXPECT_GT(blinksIn(2), 1);
  list->SetVisible(false);
  EXPECT_GT(blinksIn(2), 1);
  list->SetVisible(true);
  EXPECT_GT(blinksIn(2), 1);
}

TEST_F(Lists, AnItemMayDestroyItsScreenAsItShows) {
  // Static because a local class can't use the local variables of the function around it.
  static GameObject* gone;
  struct Last : Item {
    void OnShow(const std::any&) override { host::DestroyNow(gone); }
  };
  gone = screen;
  auto list = Bind<GameTileLoopPer>(Scrolled<host::VerticalLayoutGroup>());
  list->EnsureSize<Last>(1);
  // The whole screen went while EnsureSize was still at work. The control itself lives on through
  // the pointer held here, but its node is gone.
  EXPECT_FALSE(list->gameObject);
}

TEST_F(Lists, AnItemMayClearItsListAsItIsMade) {
  static GameUIContainer* list;
  struct Hasty : Item {
    void OnInit() override {
      Item::OnInit();
      // Empties the list in the middle of making this very item, before the list has bound any
      // data to it.
      list->Clear();
    }
  };
  auto tiles = Bind<GameTileLoopPer>(Scrolled<host::VerticalLayoutGroup>());
  list = tiles.get();
  tiles->EnsureSize<Hasty>(5);
  Run(0);
  EXPECT_EQ(tiles->ChildCount(), 0);
  GameObject* node = Node(screen, "Rewards");
  ItemTemplate(node);
  auto rewards = Bind<GameUIContainerPer>(node);
  list = rewards.get();
  rewards->onAddItem = {screen, [&](GameObject* item, int index) { Show(item, index); }};
  rewards->EnsureSize<Hasty>(1);
  EXPECT_EQ(binds, 0) << "there is nothing to show it on";
}

TEST_F(Lists, ItemsThatLeaveOutOfTurnHarmNoOthers) {
  GameObject* node = Node(screen, "Rewards");
  ItemTemplate(node);
  node->AddComponent<VkGUI::LayoutItemRemoveTweenConfig>();
  auto list = Bind<GameUIContainerPer>(node);
  list->perAddNum = 9;
  list->onAddItem = {screen, [&](GameObject* item, int index) { Show(item, index); }};
  list->EnsureSize<Item>(3);
  // The node goes without the list being told. The next EnsureSize must find that out by itself
  // and not count the dead one among its two.
  host::DestroyNow(list->GetChildByIndex(1)->gameObject());
  list->EnsureSize<Item>(2);
  EXPECT_TRUE(list->ChildCount() == 2 && list->GetChild(1));

  // Given back twice, and while it is on its way out.
  bool over = false;
  host::Transform* twice = list->GetChildByIndex(0);
  list->RemoveChildWithTween(0, true, [&] { over = true; });
  list->DisposeChild(twice);
  list->DisposeChild(twice);
  // If the item had entered the pool twice, one node could be handed out for two places. The
  // removal that was under way must not take one of the new three with it either.
  list->EnsureSize<Item>(3);
  Run(1);
  EXPECT_TRUE(over);
  EXPECT_EQ(list->ChildCount(), 3);
}

TEST_F(Lists, GroupsAtAnyDepthAreLaidOutAtOnce) {
  GameObject* node = Node(screen, "Rewards");
  GameObject* row = Node(Node(node, "Plain"), "Row");
  row->AddComponent<host::HorizontalLayoutGroup>();
  ItemTemplate(row);
  auto list = Bind<GameTile>(node);
  list->EnsureSize<Item>(2);
  // No frame has passed since EnsureSize, so the two differ in x only if the group two levels
  // below the list's node was laid out within that call.
  EXPECT_GT(list->GetChildByIndex(1)->AnchoredPosition().x, list->GetChildByIndex(0)->AnchoredPosition().x);
}

TEST_F(Lists, ATileMayClearOrScrollItsList) {
  auto list = Bind<GameTileLoop>(Scrolled<host::GridLayoutGroup>());
  list->UseChildPool(false);
  list->onUpdateItem = {screen, [&](GameObject*, int) {
                          ++binds;
                          // The list empties itself while it binds its first tile, so the loop
                          // over the tiles in view must end there instead of going on to the next.
                          list->Clear();
                        }};
  list->EnsureSize<Item>(100);
  Run(0);
  EXPECT_TRUE(binds == 1 && list->ChildCount() == 0);

  auto other = Bind<GameTileLoop>(Scrolled<host::VerticalLayoutGroup>());
  bool scrolled = false;
  other->onUpdateItem = {screen, [&](GameObject* node, int index) {
                           Show(node, index);
                           // The flag is set before the scroll starts, so the binds which that
                           // scroll brings about don't scroll again.
                           if (!std::exchange(scrolled, true)) other->ScrollToIndex(2);
                         }};
  other->EnsureSize<Item>(100);
  Run(0);
  EXPECT_EQ(Shown(*other), "2 3 4 5 ");
  host::DestroyNow(screen);
  other->ScrollToIndex(3);  // an answer that comes too late
}

TEST_F(Lists, TilesFollowTheView) {
  host::GridLayoutGroup* grid = nullptr;
  GameObject* content = Scrolled<host::GridLayoutGroup>(&grid);
  grid->Constraint(host::GridConstraint::FixedColumnCount);
  grid->ConstraintCount(3);
  auto list = Bind<GameTileLoop>(content);
  list->onUpdateItem = {screen, [&](GameObject* node, int index) { Show(node, index); }};
  list->EnsureSize<Item>(100);
  Run(0);
  // Three rows fill the view and a fourth is kept for the one that is partly in sight: 4 rows of 3
  // are 12 tiles for 100 data.
  EXPECT_EQ(made, 12);
  EXPECT_EQ(Shown(*list), "0 1 2 3 4 5 6 7 8 9 10 11 ");
  auto* rect = content->transform()->rectTransform();
  // 100 data in 3 columns need 34 rows of 100, the last with a single item.
  EXPECT_EQ(rect->Size().y, 3400);

  struct Step {
    float to;
    const char* shown;
    int binds;
  };
  // At 120 row 0 is out of view and its three tiles become 12 to 14; at 90 they turn back. At 1000
  // no row is shared with before, so all 12 are bound. At 3100, the very end, the four rows are
  // held back to 30 to 33, which have only ten data; the other two tiles are hidden and not bound.
  for (const Step& step :
       {Step{120, "3 4 5 6 7 8 9 10 11 12 13 14 ", 3}, Step{90, "0 1 2 3 4 5 6 7 8 9 10 11 ", 3},
        Step{1000, "30 31 32 33 34 35 36 37 38 39 40 41 ", 12}, Step{3100, "90 91 92 93 94 95 96 97 98 99 ", 10}}) {
    binds = 0;
    rect->AnchoredPosition({0, step.to});
    Run(0);
    EXPECT_EQ(Shown(*list), step.shown) << step.to;
    EXPECT_EQ(binds, step.binds) << step.to;
    EXPECT_EQ(rect->Size().y, 3400);
  }
  // The first tile shows 90, so 91 is at 1. Data without a tile, or beyond the count, give -1.
  EXPECT_TRUE(list->GetViewIndexByDataIndex(91) == 1 && list->GetViewIndexByDataIndex(89) == -1 &&
              list->GetViewIndexByDataIndex(100) == -1);

  rect->AnchoredPosition({0, 1000});
  Run(0);
  auto* field = list->GetChildByIndex(0)->gameObject()->AddComponent<host::InputField>();
  field->ActivateInputField();
  // The same count again binds the data anew, but the tile keeps its row, so whoever types in it
  // may go on.
  list->DataCount(100);
  EXPECT_TRUE(field->IsFocused());
  rect->AnchoredPosition({0, 1100});
  Run(0);
  EXPECT_FALSE(field->IsFocused()) << "it belongs to another row now";
  rect->AnchoredPosition({0, 1000});
  Run(0);
  const float row = Middle(list->GetChildByIndex(3)->gameObject()).y;
  list->OnHide();
  Run(0);
  EXPECT_EQ(Middle(list->GetChildByIndex(3)->gameObject()).y, row) << "it fades out as it is";
  list->EnsureSize<Item>(100);
  Run(0);
  EXPECT_EQ(rect->AnchoredPosition().y, 0) << "and begins at its start";
  list->OnHide();
  list->ScrollTo(50);
  list->EnsureSize<Item>(100);
  Run(0);
  // Datum 50 lies in row 16, since 50 / 3 is 16 and a rest, and 16 rows of 100 are above it.
  EXPECT_EQ(rect->AnchoredPosition().y, 1600) << "or where it is told to";

  // Speed left from a flick must not carry the content on from the place it is sent to.
  scroll->Velocity({0, 900});  // the player has flicked it
  list->ScrollToIndex(10);
  Run(0);
  EXPECT_EQ(rect->AnchoredPosition().y, 400);
  list->ScrollToIndex(0);
  Run(0);
  // No frame passes between these three calls, and the content ends where it began. A check for
  // movement alone would find none and leave the tiles as they were bound for 30.
  list->ScrollToIndex(30);
  list->EnsureSize<Item>(100);
  list->ScrollToIndex(0);
  Run(0);
  EXPECT_TRUE(Shown(*list).starts_with("0 1 2 ")) << "there and back in one frame";
  list->DataCount(5);
  Run(0);
  EXPECT_EQ(Shown(*list), "0 1 2 3 4 ");
  list->EnsureSize<Item>(100);
  list->Clear();
  Run(0);
  EXPECT_EQ(rect->Size().y, 0);

  // The target is kept until there are data to scroll through.
  list->ScrollTo(50);  // before there is anything
  list->EnsureSize<Item>(100);
  Run(0);
  EXPECT_EQ(rect->AnchoredPosition().y, 1600);
  EXPECT_TRUE(Shown(*list).starts_with("48 "));
  scroll->rectTransform()->SizeDelta({300, 500});  // a turned phone
  Run(0);
  // The rows that fit plus one, times three: a height of 500 gives 6 rows and 18 tiles, 700 gives
  // 24 and 900 gives 30.
  EXPECT_EQ(list->ChildCount(), 18);
  scroll->rectTransform()->SizeDelta({300, 700});
  // The new size and the new count fall into the same frame, and neither may hide the other.
  list->RemoveOneData();  // at that very moment
  Run(0);
  EXPECT_EQ(list->ChildCount(), 24);
  scroll->rectTransform()->SizeDelta({300, 900});
  list->AddOneData<Item>();
  Run(0);
  EXPECT_EQ(list->ChildCount(), 30);
  scroll->rectTransform()->SizeDelta({300, -150});  // it leaves its pane no room
  Run(0);
  EXPECT_EQ(list->ChildCount(), 0);
  scroll->rectTransform()->SizeDelta({300, 300});
  Run(0);
  EXPECT_EQ(list->ChildCount(), 12);

  auto own = Bind<GameTileLoop>(Scrolled<host::VerticalLayoutGroup>());
  // These tiles come from the caller, not from the list. A view of 500 would take six, yet the
  // list must not add to the four it was given.
  for (int i = 0; i < 4; ++i) own->AddChild_T<Item>();
  for (int i = 0; i < 6; ++i) own->AddOneData<Item>();
  Run(0);
  scroll->rectTransform()->SizeDelta({300, 500});
  Run(0);
  EXPECT_EQ(own->ChildCount(), 4) << "its screen makes the items";
}

TEST_F(Lists, TilesMayLieApart) {
  host::VerticalLayoutGroup* column = nullptr;
  GameObject* content = Scrolled<host::VerticalLayoutGroup>(&column);
  column->Spacing(10);
  column->Padding({.top = 40, .bottom = 30});
  auto list = Bind<GameTileLoop>(content);
  list->onUpdateItem = {screen, [&](GameObject* node, int index) { Show(node, index); }};
  list->EnsureSize<Item>(20);
  Run(0);
  // With 40 above it, item 0 reaches from 40 to 140, so 10 of it are still in view. The step from
  // item to item is 110, the spacing included.
  scroll->Content()->AnchoredPosition({0, 130});
  Run(0);
  EXPECT_EQ(Shown(*list), "0 1 2 3 ") << "the first one ends at 140";
  list->ScrollTo(19);
  Run(0);
  // The last item can't reach the upper edge, so the content stops at its end: 40 + 20 * 100 + 19
  // * 10 + 30 is 2260, less 300 for the view.
  EXPECT_EQ(scroll->Content()->AnchoredPosition().y, scroll->Content()->Size().y - 300);
}

// Six rows of 50 are in view, below a banner of 500.
TEST_F(Lists, TilesLieInTheirPlacesWhateverWasBeforeTheirDataCame) {
  std::shared_ptr<GameTileLoop> list;
  auto bind = [&](GameObject* rows) {
    list = Bind<GameTileLoop>(rows);
    // The rows begin below the banner, so the list has to take its height off before it works out
    // which row is at the top.
    list->m_itemStartPosOffset = {0, 500};
    list->onUpdateItem = {screen, [&](GameObject* node, int index) { Show(node, index); }};
  };
  auto fill = [&](int count) {
    list->EnsureSize<Item>(count);
    Run(0);
  };
  // What happens between the first frame and the fill that counts. Each case must lead to the same
  // picture in the end.
  struct Case {
    const char* before;
    std::function<void(GameObject* rows)> happens;
  };
  for (const Case& one :
       {Case{"nothing", [](GameObject*) {}}, Case{"fewer data", [&](GameObject*) { fill(2); }},
        Case{"the player has scrolled past the banner", [&](GameObject*) { scroll->VerticalNormalizedPosition(0); }},
        Case{"they came while it was hidden",
             [&](GameObject*) {
               screen->SetActive(false);
               fill(50);
               screen->SetActive(true);
             }},
        Case{"another control had them", [&](GameObject* rows) {
               fill(50);
               list->ScrollToIndex(30);
               Run(0);
               // A new control takes over nodes that the old one has filled and scrolled. It must
               // not mistake what it finds there for its own rows.
               bind(rows);
             }}}) {
    SCOPED_TRACE(one.before);
    host::VerticalLayoutGroup* column = nullptr;
    GameObject* content = Scrolled<host::VerticalLayoutGroup>(&column);
    // Here the items belong to "Rows", so the template directly below the content would only take
    // up height.
    host::DestroyNow(content->transform()->Find("Template")->gameObject());
    Node(content, "Banner")->AddComponent<host::LayoutElement>()->PreferredHeight(500);
    GameObject* rows = Node(content, "Rows", {300, 0});
    for (auto* group : {column, rows->AddComponent<host::VerticalLayoutGroup>()}) {
      group->ChildControlHeight(true);
      group->ChildForceExpandHeight(false);
    }
    ItemTemplate(rows)->AddComponent<host::LayoutElement>()->PreferredHeight(50);
    bind(rows);
    Run(0);
    one.happens(rows);
    fill(50);
    EXPECT_EQ(scroll->Content()->Size().y, 500 + 50 * 50);
    scroll->Content()->AnchoredPosition({0, 500 + 10 * 50});
    Run(0);
    EXPECT_EQ(Shown(*list), "10 11 12 13 14 15 16 ");
    // The rectangle is measured from the middle of the view, which is 300 high, so its upper edge
    // is at 150.
    EXPECT_EQ(list->GetChildByIndex(0)->RectIn(*scroll->rectTransform()).yMax(), 150) << "at the upper edge";
    host::DestroyNow(scroll->gameObject());
  }
}

TEST_F(Lists, TilesGrowAndShrinkByOne) {
  auto list = Bind<GameTileLoop>(Scrolled<host::VerticalLayoutGroup>());
  list->onUpdateItem = {screen, [&](GameObject* node, int index) {
                          // Thrown before Show, so this tile never gets a text and appears as a
                          // blank in the expected rows. The failure must not keep the later ones
                          // from being bound.
                          if (index == 1) throw std::runtime_error("oops");
                          Show(node, index);
                        }};
  // One more datum each time. Four tiles are enough for the view, so the fifth and sixth change
  // the count but make no item.
  for (const char* shown : {"0 ", "0  ", "0  2 ", "0  2 3 ", "0  2 3 ", "0  2 3 "}) {
    list->AddOneData<Item>();
    EXPECT_EQ(Shown(*list), shown) << "no item is seen before it shows its data";
  }
  EXPECT_THAT(log.Take(), testing::HasSubstr("Content, item 1: std::runtime_error: oops"));
  EXPECT_TRUE(made == 4 && list->TotalItemRowOrCol() == 6);
  EXPECT_EQ(Shown(*list), "0  2 3 ");
  for (int i = 0; i < 3; ++i) {
    list->RemoveOneData();
    Run(0);
  }
  EXPECT_EQ(list->ChildCount(), 3);
  // Empties the log of what item 1 may have added since, so that the next look finds the message
  // of the other list.
  log.Take();

  auto lost = Bind<GameTileLoop>(Node(screen, "Lost"));
  lost->EnsureSize<Item>(5);
  EXPECT_THAT(log.Take(), testing::HasSubstr("Lost has no layout group"));
}

TEST_F(Lists, TilesCanComeFrameByFrame) {
  auto list = Bind<GameTileLoopPer>(Scrolled<host::VerticalLayoutGroup>());
  int ends = 0;
  list->OnEnsureSizeEnd += [&] { ++ends; };
  list->onUpdateItem = {screen, [&](GameObject* node, int index) { Show(node, index); }};
  list->SetScrollIndex(50);
  list->EnsureSize<Item>(100);
  // Asked for while the tiles are still coming, and not taken up: the count stays at 100.
  list->AddOneData<Item>();
  std::string counts;
  for (int i = 0; i < 4; ++i) {
    // The mark shows that the view can be scrolled. It is off until the last tile is there, so the
    // player can't move a list that is half filled.
    counts += std::to_string(list->ChildCount()) + (scroll->Enabled() ? "! " : " ");
    Run(0);
  }
  EXPECT_EQ(counts, "3 3 4! 4! ");
  EXPECT_TRUE(ends == 1 && list->dataCount == 100);
  EXPECT_EQ(Shown(*list), "50 51 52 53 ");
  scroll->Content()->AnchoredPosition({0, 200});
  Run(0);
  EXPECT_EQ(Shown(*list), "2 3 4 5 ");
  const Vec2 finger = Middle(scroll->gameObject());
  list->SmoothScrollToPosition({0, 0}, 10, host::Clock::Time());
  Touch(host::TouchPhase::Began, finger);
  Touch(host::TouchPhase::Moved, finger + Vec2(0, 20));
  // Read after the drag has begun, because the drag itself moves the content. From here on only a
  // glide that was not stopped could change it.
  const float held = scroll->Content()->AnchoredPosition().y;
  Run(0.5f);
  EXPECT_EQ(scroll->Content()->AnchoredPosition().y, held) << "a finger has caught it";
  Touch(host::TouchPhase::Ended, finger);
  list->EnsureSize<Item>(2);
  Run(0);
  EXPECT_TRUE(Shown(*list) == "0 1 " && ends == 2);

  GameObject* node = Node(screen, "Mails");
  node->AddComponent<host::VerticalLayoutGroup>();
  ItemTemplate(node);
  auto mails = Bind<GameTilePerUpdate>(node);
  std::string heard;
  // This list makes the first item itself. For the others it passes the number to be reached, and
  // the callback has to add the item: calls for 2, 3 and 4 make four in all.
  mails->onAddItem = {screen, [&](int count) {
                        heard += std::to_string(count) + " ";
                        mails->AddChild<Item>();
                      }};
  mails->OnAddEnd += [&] { heard += "end "; };
  mails->EnsureSize<Item>(4);
  for (int i = 0; i < 6; ++i) Run(0);
  EXPECT_TRUE(heard == "2 3 4 end " && mails->ChildCount() == 4) << heard;
  mails->EnsureSize<Item>(9);
  host::DestroyNow(node);
  Run(0);
  EXPECT_EQ(heard, "2 3 4 end ") << "its screen is gone";
}

TEST_F(Lists, AListThatIsHiddenStopsComingAndGliding) {
  auto list = Bind<GameTileLoopPer>(Scrolled<host::VerticalLayoutGroup>());
  int ends = 0, hides = 3;  // the row that finds that the screen must close
  list->OnEnsureSizeEnd += [&] { ++ends; };
  // Rows other than `hides` ask for what is already so. Row 3 hides the list in the middle of its
  // fill, which then must not report an end.
  list->onUpdateItem = {screen, [&](GameObject*, int row) { list->Visible(row != hides); }};
  list->EnsureSize<Item>(100);
  Run(0.5f);
  EXPECT_EQ(ends, 0);
  hides = -1;
  list->Visible(true);
  // The target must outlast the fill with no data, so that row 50 is at the top once the real data
  // are here.
  list->ScrollTo(50);
  list->EnsureSize<Item>(0);  // until the server has answered
  list->EnsureSize<Item>(100);
  Run(0.5f);
  EXPECT_TRUE(ends == 2 && list->GetViewIndexByDataIndex(50) == 0);
  list->SmoothScrollToPosition({0, 0}, 1, host::Clock::Time());
  list->Visible(false);
  list->Visible(true);
  list->EnsureSize<Item>(100);
  Run(2);
  EXPECT_EQ(list->GetViewIndexByDataIndex(0), 0);
}

TEST_F(Lists, ARowThatShowsMayAskForMore) {
  static GameTileLoopPer* rows;
  struct First : Item {
    void OnShow(const std::any& param) override {
      Item::OnShow(param);
      // Asks only while there is a single datum, so the rows of the larger fill don't ask again.
      if (rows->dataCount == 1) rows->EnsureSize<First>(100);
    }
  };
  auto list = Bind<GameTileLoopPer>(Scrolled<host::VerticalLayoutGroup>());
  rows = list.get();
  std::string ends;
  // Notes how many tiles there are at each end; if the small fill reported as well, there would be
  // a second number.
  list->OnEnsureSizeEnd += [&] { ends += std::to_string(list->ChildCount()) + " "; };
  list->EnsureSize<First>(1);
  Run(0.5f);
  EXPECT_EQ(ends, "4 ") << "once, when all are there";
}

TEST_F(Lists, ARowOnItsWayOutIsNotCounted) {
  GameObject* node = Node(screen, "Mails");
  node->AddComponent<host::VerticalLayoutGroup>();
  node->AddComponent<VkGUI::LayoutItemRemoveTweenConfig>();
  ItemTemplate(node);
  auto list = Bind<GameUIContainer>(node);
  list->EnsureSize<Item>(5);
  list->RemoveChildWithTween(0);
  Run(0);
  // Five less the one that is leaving are already the four asked for. If that one counted, another
  // would be dropped, and three would be left after its tween.
  list->EnsureSize<Item>(4);
  Run(2);
  EXPECT_EQ(list->ChildCount(), 4);
}

// Items as high as their data says.
TEST_F(Lists, ItemsOfAnyHeightFollowTheView) {
  GameObject* view = Panel(screen, "View", {300, 300});
  // Off while it is put together, so that the scroll view goes to work only when its content and
  // template are in place.
  view->SetActive(false);
  GameObject* content = Node(view, "Content", {300, 0});
  auto* rect = content->transform()->rectTransform();
  rect->Anchors({0.5f, 1}, {0.5f, 1});
  rect->Pivot({0.5f, 1});
  content->AddComponent<host::VerticalLayoutGroup>()->ChildForceExpandHeight(false);
  ItemTemplate(content)->transform()->rectTransform()->SizeDelta({300, 50});
  auto* area = view->AddComponent<UIScrollRect>();
  area->Horizontal(false);
  area->MovementType(host::ScrollRect::MovementKind::Unrestricted);
  area->Content(rect);
  view->SetActive(true);
  auto list = Bind<GameTileLoop2>(content);
  std::map<int, int> shown;  // how often
  list->AddListener<int, Item>({screen, [&](const std::shared_ptr<int>& height, const std::shared_ptr<Item>& item, int index) {
                                  texts[item->gameObject] = std::to_string(index);
                                  item->Widget()->SizeDelta({300, float(*height)});
                                  ++shown[index];
                                  // Rows 0, 3, 6 and so on return -1 and leave their height to
                                  // their node, which has just been given the same size. Both ways
                                  // must lead to the same layout.
                                  return index % 3 ? float(*height) : -1;
                                }});
  // Goes by the order of the children, not by their place as Shown does, so a row added at the top
  // must also come first among its siblings.
  auto rows = [&] {
    std::string text;
    for (auto* child : content->transform()->Children())
      if (child->gameObject()->ActiveSelf()) text += texts[child->gameObject()] + " ";
    return text;
  };
  std::shared_ptr<int> last;
  // Row 8 is higher than the rest, so a list that took one height for all would go wrong around
  // it.
  for (int i = 0; i < 100; ++i) list->AddData(last = std::make_shared<int>(i == 8 ? 80 : 50));
  int finished = 0;
  float pulled = -1;
  list->AddListenerUpdateToTopOrBottom({screen, [&](float end) { pulled = end; }});
  list->JumpTo(0, {screen, [&] { ++finished; }});
  Run(0);
  EXPECT_EQ(rows(), "0 1 2 3 4 5 6 ");
  EXPECT_TRUE(finished == 1 && made == 7);

  rect->AnchoredPosition({0, 220});
  Run(0);
  EXPECT_EQ(rows(), "3 4 5 6 7 8 9 ");
  // Rows 0 to 2 are given up at the top, which makes the content 150 shorter: 220 less 150. What
  // is in view doesn't move on the screen.
  EXPECT_FLOAT_EQ(rect->AnchoredPosition().y, 70);  // the content has moved along
  EXPECT_TRUE(list->IsShowIndex(5) && !list->IsShowIndex(3) && !list->IsShowIndex(50));
  rect->AnchoredPosition({0, -10});
  Run(0);
  EXPECT_TRUE(rows().starts_with("2 3 4 ")) << rows();

  list->JumpTo(98, {screen, [&] { ++finished; }});
  Run(0);
  EXPECT_EQ(rows(), "93 94 95 96 97 98 99 ");
  EXPECT_TRUE(finished == 2 && pulled == -1);
  std::shared_ptr<int> got;
  EXPECT_TRUE(list->TryGetLastData(got) && got == last && list->GetDataIndex(last) == 99 && !list->GetData<float>(3));
  list->JumpTo(50);
  Run(0);
  // Moves each index up by one, but items in view are not bound again and keep their old texts.
  // The row added at the end is bound with its true index, 58, right after the one that still says
  // 56.
  list->Insert(0, std::make_shared<int>(50));  // as old lines of a chat that come late
  rect->AnchoredPosition({0, 100});
  Run(0);
  EXPECT_TRUE(rows().ends_with("55 56 58 ")) << rows() << "57 is the one that was 56";
  list->RemoveAt(0);
  list->JumpTo(98);
  Run(0);
  shown.clear();
  list->RemoveAt(0);
  // One row out and one in leave the count at 100, so the list can't tell from the count alone
  // that its last row is new.
  list->AddData(last = std::make_shared<int>(50));  // as a log that keeps its last hundred lines
  Run(0);
  rect->AnchoredPosition({0, 60});
  Run(0);
  EXPECT_EQ(shown.count(99), 1u) << "the new one can be reached";
  list->JumpTo(99);
  Run(0);
  // Both calls take a row away, from 100 to 98: a negative index is not ignored.
  list->RemoveAt(-3);
  list->Remove(last);
  EXPECT_EQ(list->DataCount(), 98);
  Run(0);
  EXPECT_TRUE(rows().ends_with("97 ")) << rows();
  for (int i = 0; i < 60; ++i) list->RemoveAt(0);
  rect->AnchoredPosition({0, -10});
  Run(0);
  // The first row in view still says 91, but with 60 gone before it, its index is 31. The one
  // bound above it is therefore 30.
  EXPECT_TRUE(rows().starts_with("30 91 ")) << rows() << "the one before those in view";
  rect->AnchoredPosition({0, 80});
  Run(0);
  area->Velocity({0, 900});  // the player has flicked it
  list->RemoveAll();
  for (int i = 0; i < 60; ++i) list->AddData(last);
  Run(0.5f);
  EXPECT_EQ(rows(), "0 1 2 3 4 5 6 ") << "other data stand still";

  auto heightOf = [&](const char* row) {
    for (auto* child : content->transform()->Children())
      if (child->gameObject()->ActiveSelf() && texts[child->gameObject()] == row) return Middle(child->gameObject()).y;
    return -1.f;
  };
  list->JumpTo(59);
  Run(0);
  const Vec2 finger = Middle(view);
  Touch(host::TouchPhase::Began, finger);
  for (float up : {10, 20}) Touch(host::TouchPhase::Moved, finger + Vec2(0, up));
  const float height = heightOf("57");
  // Makes this row bind again. With one row gone before it, it is then 56, which is the text to
  // look for below; without this it would still say 57.
  list->SetData(57, last);
  list->RemoveAt(0);
  list->AddData(last);
  Run(0);
  EXPECT_NEAR(heightOf("56"), height, 0.1f) << "news don't move what the player looks at";
  Touch(host::TouchPhase::Moved, finger + Vec2(0, 30));
  EXPECT_NEAR(heightOf("56"), height + 10, 0.1f) << "nor what he drags";
  Touch(host::TouchPhase::Ended, finger);

  list->RemoveAllOnlyData();
  for (int i = 0; i < 2; ++i) list->AddData(last);
  Run(0);
  EXPECT_EQ(rows(), "0 1 ");
  // An index equal to the count is allowed and adds at the end.
  list->Insert(2, last);
  Run(0);
  EXPECT_EQ(rows(), "0 1 2 ") << "there is room for it";
  list->RemoveAll();
  for (int i = 0; i < 60; ++i) list->AddData(std::make_shared<int>(i == 7 ? 0 : 50));
  list->JumpTo(1);
  Run(0);
  rect->AnchoredPosition({0, -1});
  Run(0);
  // Rows 1 to 6 fill the 300 and row 7 adds nothing to them, so row 8 has to come as well. The
  // pull by 1 brings in row 0 above.
  EXPECT_EQ(rows(), "0 1 2 3 4 5 6 7 8 ") << "one of them has no height";

  list->RemoveAll();
  for (int i = 0; i < 60; ++i) list->AddData(last);
  list->JumpTo(0);
  Run(0);
  GameObject* unfolds = content->transform()->Child(2)->gameObject();
  auto* wish = unfolds->AddComponent<host::LayoutElement>();
  wish->PreferredHeight(50);
  unfolds->AddComponent<host::ContentSizeFitter>()->VerticalFit(host::ContentSizeFitter::FitMode::PreferredSize);
  Run(0);
  // Grows in the same frame in which the scroll brings in other rows, so the content's height must
  // take in both changes.
  wish->PreferredHeight(90);
  rect->AnchoredPosition({0, 60});
  Run(0);
  Run(0);
  float all = 0;
  for (auto* child : content->transform()->Children())
    if (child->gameObject()->ActiveSelf()) all += child->rectTransform()->Size().y;
  EXPECT_NEAR(rect->Size().y, all, 0.1f) << "one has unfolded just as others were added";

  list->JumpTo(50);
  Run(0);
  for (const char* first : {"49 ", "48 ", "47 "}) {
    rect->AnchoredPosition({0, -10});
    Run(0);
    EXPECT_TRUE(rows().starts_with(first)) << rows() << "a finger that moves by a row a frame";
  }
  EXPECT_EQ(GameObject::Instantiate(view)->transform()->Find("Content")->ChildCount(), 1) << "a copy has the template alone";
  list->RemoveAll();
  Run(0);
  EXPECT_EQ(rows(), "");
}

TEST_F(Lists, DataAreReadBackAsABaseOfTheirClass) {
  struct Line {
    int text = 1;
  };
  struct Shared {
    int owner = 2;
  };
  struct SharedLine : Shared, Line {};
  const ScrollData data = std::make_shared<SharedLine>();
  ASSERT_TRUE(data.As<Line>() && data.As<SharedLine>());
  // Line is the second base and doesn't lie at the start of the object. The pointer must be
  // adjusted on the way back; read from the start, it would give the 2 of Shared.
  EXPECT_EQ(data.As<Line>()->text, 1);
  EXPECT_FALSE(data.As<int>());
}

TEST_F(Lists, ChatsFillTheirViewWhateverHappens) {
  GameObject* view = Panel(screen, "View", {300, 300});
  view->SetActive(false);
  GameObject* content = Node(view, "Content", {300, 0});
  content->transform()->rectTransform()->Anchors({0.5f, 1}, {0.5f, 1});
  content->transform()->rectTransform()->Pivot({0.5f, 1});
  ItemTemplate(content);
  auto* area = view->AddComponent<UIScrollRect>();
  area->Horizontal(false);
  area->Content(content->transform()->rectTransform());
  view->SetActive(true);
  const auto row = std::make_shared<int>();
  area->OnUpdateItem = {screen, [&](const ScrollData&, GameObject*, int) {
                          // Changes the data while a row is being bound. The count is 3
                          // afterwards, so it happens only once.
                          if (area->DataCount() == 2) area->Insert(0, row);
                          return 50.0f;
                        }};
  area->AddData(row);
  area->AddData(row);
  area->JumpTo(1);
  Run(0);
  Run(0);
  EXPECT_EQ(content->transform()->ChildCount(), 1 + 3) << "the template and each row once";

  for (int i = 0; i < 50; ++i) area->AddData(row);
  area->JumpTo(0);
  Run(0);
  area->Content()->AnchoredPosition({0, -50});
  area->rectTransform()->SizeDelta({300, 600});
  Run(0);
  EXPECT_EQ(content->transform()->ChildCount(), 1 + 12) << "the view has grown while it was pulled";
  // Child 0 is the template. Twelve rows of 30 leave 240 of the 600 empty, and five more rows of
  // 50 are needed to cover that.
  for (int i = 1; i <= 12; ++i) {
    auto* shown = content->transform()->Child(i)->rectTransform();
    shown->SetSize(1, shown->Size().y - 20);
  }
  Run(1);
  EXPECT_EQ(content->transform()->ChildCount(), 1 + 12 + 5) << "all are shorter in another language";

  // Starts low in the view, so that the way of 330 upward ends at 130 above its middle, still
  // inside.
  const Vec2 finger = Middle(view) - Vec2(0, 200);
  Touch(host::TouchPhase::Began, finger);
  for (int i = 1; i < 12; ++i) Touch(host::TouchPhase::Moved, finger + Vec2(0, 30 * i));
  EXPECT_NEAR(area->Velocity().y, 30 * 32, 50) << "a flick goes on as fast as the finger";
  Touch(host::TouchPhase::Ended, finger + Vec2(0, 330));

  area->RemoveAll();
  for (int i = 0; i < 9; ++i) area->AddData(std::make_shared<int>());
  area->JumpTo(0);
  Run(0);
  GameObject* first = area->GetFirstObject();
  auto* field = first->AddComponent<host::InputField>();
  field->ActivateInputField();
  // The new row comes right after the template, so the old first one becomes child 2. Its node
  // must move along and not be handed to the new row, or the typing would land in the wrong line.
  area->Insert(0, row);
  Run(0);
  EXPECT_TRUE(content->transform()->Child(2)->gameObject() == first && field->IsFocused()) << "it goes with its row";
  area->SetData(1, row);
  Run(0);
  EXPECT_TRUE(field->IsFocused());
  area->RemoveAt(1);
  Run(0);
  EXPECT_FALSE(field->IsFocused()) << "and with it alone";

  for (int i = 0; i < 9; ++i) area->AddData(row);
  Run(0);
  // The 18 rows are only 900 high, so nothing would be in view here. The list has to come back to
  // its last row.
  area->Content()->AnchoredPosition({0, 2000});
  Run(0);
  EXPECT_TRUE(area->IsShowIndex(area->DataCount() - 1)) << "flung far beyond the end in a slow frame";

  auto* layout = screen->AddComponent<host::VerticalLayoutGroup>();
  layout->ChildControlHeight(true);
  layout->ChildForceExpandHeight(false);
  // The view's height now follows this element through the layout of the screen: first 0, then
  // 300.
  auto* room = view->AddComponent<host::LayoutElement>();
  room->PreferredHeight(0);
  Run(0);
  int shown = 0;
  area->OnUpdateItem = {screen, [&](const ScrollData&, GameObject*, int) {
                          ++shown;
                          return 50.0f;
                        }};
  room->PreferredHeight(300);
  // Asked for before the layout has given the view its new height. The jump must wait for it and
  // then bind each of the seven rows just once.
  area->JumpTo(0);
  Run(0);
  EXPECT_EQ(shown, 7) << "its pane has just opened";
  shown = 0;
  area->OnUpdateItem = {screen, [&](const ScrollData&, GameObject*, int index) {
                          ++shown;
                          return index == 1 ? throw std::runtime_error("?") : 50.0f;
                        }};
  area->JumpTo(0);
  Run(0);
  EXPECT_EQ(shown, 6) << "one of them fails, and is as high as its node";
  EXPECT_EQ(log.Take(), "std::runtime_error: ?\n");
}

TEST_F(Lists, ScrollViewsAskForMore) {
  GameObject* content = Scrolled<host::VerticalLayoutGroup>();
  // No list hides the template here, so it counts as a row: ten nodes of 100 make 1000.
  for (int i = 0; i < 9; ++i) Node(content, "Row");
  // Lets the content be pulled past its end and, without inertia, stay where the finger has put
  // it.
  scroll->MovementType(host::ScrollRect::MovementKind::Unrestricted);
  scroll->Inertia(false);
  auto view = Bind<GameScrollView>(scroll->gameObject());
  int asked = 0;
  view->RequestDataAction({screen, [&] { ++asked; }});
  auto up = Bind<GameUIComponent>(Node(screen, "Up")), bottom = Bind<GameUIComponent>(Node(screen, "Bottom"));
  view->AddVerticalAutoHide(up, bottom);
  Run(0);
  view->ScrollTo(0.2f, 0.7f);
  Run(0);
  EXPECT_NEAR(view->VerticalValue(), 0.7f, 0.001f);
  Run(0);
  EXPECT_TRUE(up->Visible() && bottom->Visible());
  auto* row = content->transform()->Child(5)->rectTransform();  // 500 to 600 of 1,000
  // The content can move by 1000 less 300, which is 700. The value runs from 1 at the top to 0 at
  // the bottom.
  EXPECT_NEAR(view->GetScrollToPoint(row, GameScrollView::ScrollType::Top).y, 1 - 500 / 700.0f, 0.001f);
  EXPECT_EQ(view->GetScrollToPoint(row, GameScrollView::ScrollType::Top).x, view->HorizontalValue());
  view->ScrollTopToItem(row);
  row->SetSize(1, 150);
  host::Layout::Update();  // it unfolds meanwhile
  Run(0);
  EXPECT_NEAR(view->GetPosInRect(*Bind<GameUIComponent>(row->gameObject())).y, 0.5f, 0.001f);
  view->ScrollTo(0, 0);
  Run(0);
  // At scale 0 all points of the screen fall together and the row's place can't be measured, so
  // the request has to wait until the screen has a size.
  screen->transform()->LocalScale(host::Vec3(0));
  view->ScrollTopToItem(row);
  Run(0);
  screen->transform()->LocalScale(host::Vec3(1));
  Run(0);
  EXPECT_NEAR(view->GetPosInRect(*Bind<GameUIComponent>(row->gameObject())).y, 0.5f, 0.001f) << "its screen grows from nothing";

  view->ScrollToBottom();
  view->ScrllToTop();
  // After both calls the view stands at the end of the content: the last but one is in sight, and
  // the row from 500 to 650 is not.
  Run(0);
  auto shown = Bind<GameUIComponent>(content->transform()->Child(8)->gameObject());  // the last but one
  EXPECT_TRUE(view->CheckInView(*shown) && !view->CheckInView(*Bind<GameUIComponent>(row->gameObject())));
  // The value is the item's lower edge, counted from the bottom of the view: the last row of 100
  // lies below it, 100 of 300.
  EXPECT_NEAR(view->GetPosInRect(*shown).y, 1 / 3.0f, 0.001f);
  Vec2 at = Middle(scroll->gameObject());
  Touch(host::TouchPhase::Began, at);
  for (float pull : {15, 20, 50, 65, 100, 120}) {
    Touch(host::TouchPhase::Moved, at + Vec2(0, pull));
    // Nothing up to 50, then exactly one request from 65 on. Pulling further with the same finger
    // must not ask again.
    EXPECT_EQ(asked, pull >= 65) << pull;
  }
  scroll->Enabled(false);
  Touch(host::TouchPhase::Ended, at);
  scroll->Enabled(true);  // whoever fetches more holds it meanwhile

  auto* strip = Panel(content, "Strip", {300, 100})->AddComponent<host::ScrollRect>();
  strip->Vertical(false);
  strip->gameObject()->AddComponent<ScrollRectDragAdapter>()->parentScrollRect = scroll;
  Run(0);
  // Back to the end of the content, since the request comes from a pull beyond it.
  view->VerticalValue(0);
  Run(0);
  at = Middle(strip->gameObject());
  Touch(host::TouchPhase::Began, at);
  for (float pull : {15, 65}) Touch(host::TouchPhase::Moved, at + Vec2(0, pull));
  Touch(host::TouchPhase::Ended, at);
  // The second request also shows that the first pull, whose release the view missed while it was
  // off, doesn't block the next.
  EXPECT_EQ(asked, 2) << "pulled by a row that scrolls sideways";
  // The callback refers to `asked`, which is destroyed before `view`.
  view->RequestDataAction({});
}

}  // namespace
