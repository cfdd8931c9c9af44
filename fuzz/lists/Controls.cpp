// The controls, each on a screen of its own.
#include "fuzz/lists/ListUI.h"
#include "host/canvas/LayoutGroup.h"
#include "host/canvas/Selectable.h"
#include "ui/framework/lists/GameCarousel.h"
#include "ui/framework/lists/GameScrollPage.h"
#include "ui/framework/lists/GameScrollView.h"
#include "ui/framework/lists/GameTileLoop2.h"
#include "ui/framework/lists/GameTileLoopPer.h"
#include "ui/framework/lists/GameUIContainerPer.h"
#include "ui/widgets/lists/GameUITree.h"
#include "ui/widgets/scrollers/GameLoopScrollView.h"

namespace Lists {
namespace {

using SlgGame::GameTreeNode, SlgGame::GameUITree, SlgGame::GameUITreeComponent;

// The list knows only how many rows there are; ShowAt fills a node by its index from the shared
// rows. So rows must be changed before the list is told.
struct TilesUI : ListUI {
  void Controllers(UIControllerList& ui) override { ui("Content", list); }
  void OnInit() override {
    ListUI::OnInit();
    list->onUpdateItem = ShowAt;
  }
  void Fill() override { list->EnsureSize<Item>(int(rows.size())); }
  // Odd and even indexes take different ways to the same result, a single step or a new size, so
  // that both are exercised. ScrollTo splits its two calls likewise.
  void Added(int at) override { at % 2 ? list->AddOneData<Item>() : Fill(); }
  void Removed(int at) override { at % 2 ? list->RemoveOneData() : Fill(); }
  void ScrollTo(int row) override { row % 2 ? list->ScrollTo(row) : list->ScrollToIndex(row); }
  void Place(int row) override { list->ScrollToIndex(row); }
  GameUIComponent& List() override { return *list; }
  Ptr<GameTileLoop> list;
};
REGISTER_UI("Tiles.prefab", TilesUI);
REGISTER_UI("ShelvesInTiles.prefab", TilesUI);
REGISTER_UI("ShelvesAcrossTiles.prefab", TilesUI);
REGISTER_UI("TilesThatFade.prefab", TilesUI);
REGISTER_UI("TilesAcross.prefab", TilesUI);
REGISTER_UI("TilesInColumns.prefab", TilesUI);
REGISTER_UI("TilesApart.prefab", TilesUI);
REGISTER_UI("TilesWithBar.prefab", TilesUI);
REGISTER_UI("TilesApartAcross.prefab", TilesUI);
struct TilesBackUI : TilesUI {
  // The direction is turned only after the base has set up the list, and Backwards must say the
  // same, or the checks would expect the rows in the other order.
  void OnInit() override {
    TilesUI::OnInit();
    list->IsUpToDownOrLeftToRight = false;
  }
  bool Backwards() const override { return true; }
};
REGISTER_UI("TilesUp.prefab", TilesBackUI);
REGISTER_UI("TilesLeft.prefab", TilesBackUI);
REGISTER_UI("Picker.prefab", TilesUI);

// Another area shows the same part of it, and the player may scroll either.
struct TwinsUI : TilesUI {
  void Controllers(UIControllerList& ui) override {
    TilesUI::Controllers(ui);
    ui("Twin", twin);
  }
  void OnInit() override {
    TilesUI::OnInit();
    auto follow = [](host::ScrollRect& area, host::ScrollRect& other) {
      // Each area passes its value on to the other, so it takes two calls to tie them both ways.
      // The reference captured is to the component itself and outlives this function.
      area.OnValueChanged += {&area, [&other](Vec2 value) { other.VerticalNormalizedPosition(value.y); }};
    };
    follow(Scroll(), Twin());
    follow(Twin(), Scroll());
  }
  // The two may differ while something moves, and in a short list a small shift is a large share
  // of the range. So they are compared only at rest and with more than 30 rows: 0.50 against 0.52
  // is then reported.
  string Wrong(bool atRest) override {
    const float off = Scroll().VerticalNormalizedPosition() - Twin().VerticalNormalizedPosition();
    return atRest && rows.size() > 30 && std::abs(off) > 0.01f ? Format("twins apart by {0} ", off) : "";
  }
  host::ScrollRect& Twin() { return *twin->GetComponent<host::ScrollRect>(); }
  Ptr<GameUIComponent> twin;
};
REGISTER_UI("Twins.prefab", TwinsUI);

struct SlowUI : ListUI {
  void Controllers(UIControllerList& ui) override { ui("Content", list); }
  void OnInit() override {
    ListUI::OnInit();
    list->onUpdateItem = ShowAt;
    list->perAddNum = 3;
  }
  void Fill() override { list->EnsureSize<Item>(int(rows.size())); }
  void ScrollTo(int row) override {
    if (row % 2 == 0) return list->ScrollToIndex(row);
    // The normalized position is 1 at the top and falls toward 0. Row 3 of 9 gives 1 - 3 / 10 =
    // 0.7. The added 1 also keeps an empty list from dividing by zero.
    list->SmoothScrollToPosition({0, 1 - float(row) / float(rows.size() + 1)}, kGlide, host::Clock::Time());
  }
  void Place(int row) override { list->ScrollToIndex(row); }
  // The enabled scroll area is taken as the sign that the list has finished making its nodes.
  bool Complete() override { return Scroll().Enabled(); }
  GameUIComponent& List() override { return *list; }
  Ptr<GameTileLoopPer> list;
};
REGISTER_UI("Slow.prefab", SlowUI);

// Those with a node for each row.
template <class Container>
struct AllUI : ListUI {
  void Controllers(UIControllerList& ui) override {
    ui("View", view);
    ui("Content", list);
  }
  void OnInit() override {
    ListUI::OnInit();
    // Both ends report through the same function, told apart by the flag.
    view->RequestDataAction([] { pulled(true); });
    view->RequestDataActionOpposite([] { pulled(false); });
  }
  // Static, so that it can serve directly as a callback of the lists below. The length is set
  // before the content, and an index beyond the rows throws instead of showing a wrong row.
  static void ShowRow(GameObject* node, int index) {
    SetLength(node->transform()->rectTransform(), 1, *rows.at(size_t(index)));
    ShowAt(node, index);
  }
  void Show() {
    host::EventSystem::Current()->SetSelected(nullptr);  // each node may show another row
    // Stops at the smaller of the two counts: a list that is still being built has fewer nodes
    // than rows, and one with a node on its way out may have more.
    for (int i = 0; i < list->ChildCount() && size_t(i) < rows.size(); ++i) ShowRow(list->GetChildByIndex(i)->gameObject(), i);
  }
  // EnsureSize settles only the number of nodes, so Show must follow to fill those that were there
  // before.
  void Fill() override {
    list->template EnsureSize<Item>(int(rows.size()));
    Show();
  }
  // A null result means that no removal has begun, which the caller learns as false.
  bool RemoveSlowly(int at, const Func<void>& gone) override { return list->RemoveChildWithTween(at, true, gone) != nullptr; }
  bool Tells() const override { return true; }
  void ScrollTo(int row) override { view->ScrollCenterToItem(list->GetChildByIndex(row)); }
  void Place(int row) override { view->ScrollTopToItem(list->GetChildByIndex(row)); }
  bool Recycles() const override { return false; }
  GameUIComponent& List() override { return *list; }
  Ptr<GameScrollView> view;
  Ptr<Container> list;
};
struct FewUI : AllUI<GameUIContainer> {};
REGISTER_UI("Few.prefab", FewUI);
REGISTER_UI("FewThatFade.prefab", FewUI);
REGISTER_UI("FewWithBar.prefab", FewUI);
REGISTER_UI("Letters.prefab", FewUI);
REGISTER_UI("LettersInBook.prefab", FewUI);
// Nodes come over several frames: Show fills those that exist when Fill is called, and onAddItem
// fills each later one as it is made.
struct StepsUI : AllUI<GameUIContainerPer> {
  void OnInit() override {
    AllUI::OnInit();
    list->onAddItem = ShowRow;
    list->perAddNum = 3;
  }
  void Fill() override {
    list->EnsureSize<Item>(int(rows.size()));
    Show();
  }
  bool Complete() override { return list->IsPerAddFinish(); }
};
REGISTER_UI("Steps.prefab", StepsUI);
REGISTER_UI("StepsThatFade.prefab", StepsUI);
struct MailsUI : AllUI<GameTilePerUpdate> {
  void OnInit() override {
    AllUI::OnInit();
    list->onUpdateItem = ShowRow;
    // The count includes the new node, so it is one more than the row's index: a count of 4 shows
    // row 3. The callback has to add the child itself.
    list->onAddItem = [this](int count) { ShowRow(list->AddChild<Item>()->gameObject, count - 1); };
  }
  // No Show here, as the two callbacks fill both old and new nodes.
  void Fill() override { list->EnsureSize<Item>(int(rows.size())); }
  bool Complete() override { return list->ChildCount() == int(rows.size()); }
};
REGISTER_UI("Mails.prefab", MailsUI);
REGISTER_UI("MailsThatFade.prefab", MailsUI);

struct ChatUI : ListUI {
  void Controllers(UIControllerList& ui) override { ui("Content", list); }
  void OnInit() override {
    ListUI::OnInit();
    // The callback returns the length that the list is to reserve. A gap comes first: length 60
    // and spacing 8 give 68, even for a shelf. Without a gap, a shelf takes 90, a row of nonzero
    // kind its own length if it has one, and all others return -1, naming no length.
    list->AddListener<Row, Item>({list, [this](const Ptr<Row>& row, const Ptr<Item>& item, int) {
                                    SetLength(item->Widget(), Axis(), *row);
                                    item->Show(*row);
                                    const float gap = list->GetComponent<host::HorizontalOrVerticalLayoutGroup>()->Spacing();
                                    if (gap > 0) return float(row->length) + gap;
                                    return item->shelf ? 90 : row->kind && row->length > 0 ? float(row->length) : -1;
                                  }});
    list->AddListenerUpdateToTopOrBottom({list, [](float end) { reached(end > 0); }});
  }
  // This list holds the rows themselves rather than a count, so it is emptied and given each one.
  // For the same reason every single change below must hand over the new row, or the list would
  // keep the old one.
  void Fill() override {
    list->RemoveAll();
    for (const auto& row : rows) list->AddData(row);
  }
  void Added(int at) override { list->Insert(at, rows[size_t(at)]); }
  void Removed(int at) override { list->RemoveAt(at); }
  void Changed(int at) override { list->SetData(at, rows[size_t(at)]); }
  void ScrollTo(int row) override { list->JumpTo(row); }
  void Place(int row) override { list->JumpTo(row); }
  bool Whole() const override { return false; }
  GameUIComponent& List() override { return *list; }
  Ptr<GameTileLoop2> list;
};
REGISTER_UI("Chat.prefab", ChatUI);
REGISTER_UI("ChatThatFade.prefab", ChatUI);
REGISTER_UI("ChatAcross.prefab", ChatUI);
REGISTER_UI("ChatApart.prefab", ChatUI);
REGISTER_UI("LettersInChat.prefab", ChatUI);
REGISTER_UI("ShelvesInChat.prefab", ChatUI);

// The list is told only the kind of each item and asks for the rest by index when it shows one. So
// its items and rows must keep the same order and number.
struct RowsUI : ListUI {
  void Controllers(UIControllerList& ui) override { ui("Content", list); }
  void OnInit() override {
    ListUI::OnInit();
    GameListLoop::CallBack show([this](GameUIComponent* item, int index, int) {
      // Copies the pointer, so that the row stays alive while it is shown even if rows changes
      // meanwhile.
      const auto row = rows.at(size_t(index));
      SetLength(item->Widget(), Axis(), *row);
      static_cast<Item*>(item)->Show(*row);
    });
    // Both kinds get the same control and the same callback, hence two equal entries in each list.
    list->SetUICallBack({2, GameListLoop::Control<Item>}, {2, show});
    list->SetOverDrag([](bool atEnd) { pulled(atEnd); }, 20);
  }
  void Fill() override {
    list->Clear();
    for (const auto& row : rows) list->AddItem(row->kind);
  }
  void Added(int at) override { list->InsertItem(rows[size_t(at)]->kind, at); }
  void Removed(int at) override { list->RemoveItem(at); }
  void Changed(int at) override {
    // Held by value because removing the item may finish a slow removal that takes the row out of
    // rows. The count then finds it gone, and it isn't put back.
    const auto row = rows[size_t(at)];
    list->RemoveItem(at);
    if (std::ranges::count(rows, row)) Added(at);  // it may have been on its way out
  }
  // What folds is the item below the given row, so that is the one to be measured and shown again.
  void Folded(int at) override { list->ModifyItem(at + 1); }
  bool Tells() const override { return true; }
  // Always true: the list takes on any removal and calls gone for it.
  bool RemoveSlowly(int at, const Func<void>& gone) override {
    list->RemoveItemWithTween(at, gone);
    return true;
  }
  void ScrollTo(int row) override { row % 2 ? list->ScrollToItem(row) : list->ScrollToItemMin(row); }
  void Place(int row) override { list->ScrollToItemMin(row); }
  bool Steady() const override { return false; }
  GameUIComponent& List() override { return *list; }
  Ptr<GameListLoop> list;
};
REGISTER_UI("Rows.prefab", RowsUI);
REGISTER_UI("RowsThatFade.prefab", RowsUI);
REGISTER_UI("RowsAcross.prefab", RowsUI);
REGISTER_UI("RowsApart.prefab", RowsUI);
REGISTER_UI("RowsWithBar.prefab", RowsUI);
REGISTER_UI("LettersInRows.prefab", RowsUI);
REGISTER_UI("ShelvesInRows.prefab", RowsUI);
REGISTER_UI("ShelvesAcrossRows.prefab", RowsUI);

// Their nodes are made a few in a frame.
struct RowsInStepsUI : RowsUI {
  void OnInit() override {
    RowsUI::OnInit();
    list->SetInstantiateCountPerFrame(2);
  }
  // Complete once two calls in a row see the same number of nodes: counts of 2, 4, 5 and 5 give
  // true at the fourth. It must be called only once a frame, as a second call would see no growth
  // and end the wait too soon.
  bool Complete() override {
    const int before = std::exchange(made, list->Widget()->ChildCount());
    return before == made;
  }
  int made = 0;
};
REGISTER_UI("RowsInSteps.prefab", RowsInStepsUI);

// As large as their templates.
struct CellsUI : RowsUI {
  // Sets the callbacks again after the base has done so. This one leaves out SetLength, so all
  // items keep the size of their template, and Steady can be true.
  void OnInit() override {
    RowsUI::OnInit();
    GameListLoop::CallBack show(
        [](GameUIComponent* item, int index, int) { static_cast<Item*>(item)->Show(*rows.at(size_t(index))); });
    list->SetUICallBack({2, GameListLoop::Control<Item>}, {2, show});
  }
  bool Steady() const override { return true; }
};
REGISTER_UI("Cells.prefab", CellsUI);

// As long as what they hold asks for.
struct FitsUI : RowsUI {
  void OnInit() override {
    RowsUI::OnInit();
    GameListLoop::CallBack show([](GameUIComponent* item, int index, int) {
      const auto row = rows.at(size_t(index));
      // The height is only asked for through the layout element, not set on the node, so the
      // layout decides the length. It is given before the content is shown.
      item->GetComponent<host::LayoutElement>()->PreferredHeight(float(row->length));
      static_cast<Item*>(item)->Show(*row);
    });
    list->SetUICallBack({2, GameListLoop::Control<Item>}, {2, show});
  }
};
REGISTER_UI("Fits.prefab", FitsUI);

// Rows of kind 1 belong to the branch above them.
struct TreeUI : ListUI {
  void Controllers(UIControllerList& ui) override { ui("Content", tree); }
  void OnInit() override {
    ListUI::OnInit();
    // Several branches may be open at once, as each row keeps its own open flag.
    tree->SetIsSingleExpand(false);
    GameUITree::CallBack show([](GameUITreeComponent* row, int, int) {
      auto text = row->GetComponent<host::Text>();
      // A node carries the name of its row as an int; the cast throws on any other type.
      text->text(std::to_string(std::any_cast<int>(row->Node->UserData)));
    });
    tree->SetNodeUICallBack({2, GameListLoop::Control<GameUITreeComponent>}, {2, show});
  }
  // Builds anew from the flat rows: kinds 0, 1, 1, 0, 1 give one branch with two leaves and one
  // with a single leaf. A row of kind 1 at the very start has no branch above it and becomes one
  // itself.
  void Fill() override {
    tree->Clear();
    GameTreeNode::Ptr branch;
    for (const auto& row : rows) {
      const bool leaf = branch && row->kind;
      auto node = tree->AddNode(leaf ? branch : nullptr, row->kind, row->name);
      // The assignment inside the call makes this node the parent of the leaves that follow. Those
      // leaves must not change it, or they would nest.
      if (!leaf) tree->SetNodeExpand(branch = node, row->open);
    }
    tree->RefreshAll();
  }
  void Removed(int at) override { Fill(); }
  // Only a visible node without children can leave slowly. In any other case nothing is begun and
  // the result is false; the comma gives true once the removal has started.
  bool RemoveSlowly(int at, const Func<void>& gone) override {
    const auto node = NodeOf(at);
    return node && node->IsLeaf() && node->Visible && (tree->RemoveItemWithTween(node, gone), true);
  }
  void Changed(int at) override {
    auto node =
        tree->FindNode([name = rows[size_t(at)]->name](GameTreeNode& node) { return std::any_cast<int>(node.UserData) == name; });
    // Only the open state is passed on to a known node; a row without a node needs the whole tree
    // built again.
    node ? tree->SetNodeExpandAndRefresh(node, rows[size_t(at)]->open) : Fill();
  }
  // Walks the rows by the same rule as Fill, so the two must be changed together. A leaf shows
  // only if its branch is open; a row that isn't in the list doesn't show.
  bool Shows(const Row& one) const override {
    const Row* branch = nullptr;
    for (const auto& row : rows) {
      const bool leaf = branch && row->kind;
      if (row.get() == &one) return !leaf || branch->open;
      if (!leaf) branch = row.get();
    }
    return false;
  }
  // Finds the node by the row's name, so names must be unique. An index out of range, a negative
  // one included, matches no node.
  GameTreeNode::Ptr NodeOf(int row) {
    return tree->FindNode([&](GameTreeNode& node) {
      return size_t(row) < rows.size() && std::any_cast<int>(node.UserData) == rows[size_t(row)]->name;
    });
  }
  void ScrollTo(int row) override { tree->ScrollToNode(NodeOf(row)); }
  void Place(int row) override { tree->ScrollToNodeMin(NodeOf(row)); }
  GameUIComponent& List() override { return *tree; }
  Ptr<GameUITree> tree;
};
REGISTER_UI("Tree.prefab", TreeUI);

// One item is in the middle, and the others stand around it.
template <class Carousel>
struct RoundUI : ListUI {
  void Controllers(UIControllerList& ui) override { ui("View", list); }
  void OnInit() override {
    ListUI::OnInit();
    // Keeps the item last told by the event; Wrong compares it with the one that really stands in
    // the middle.
    list->SelectItem += {list, [this](int item) { heard = item; }};
  }
  void Fill() override {
    list->template EnsureSize<Item>(int(rows.size()));
    for (int i = 0; i < list->ChildCount() && size_t(i) < rows.size(); ++i)
      list->template GetChild<Item>(i)->Show(*rows[size_t(i)]);
    // The start index comes after the children exist and are filled, and scrolling starts last.
    list->SetStartIndex(0);
    list->StartScroll();
  }
  void ScrollTo(int row) override {
    // Row 3 moves to the next item, row 4 goes to ScrollToLast, and only row 5 is a target in
    // itself. Place always uses the exact one.
    row % 3 == 0 ? list->ScrollToNext() : row % 3 == 1 ? list->ScrollToLast() : list->ScrollTo(row);
  }
  void Place(int row) override { list->ScrollTo(row); }
  GameUIComponent& List() override { return *list; }
  bool Runs() const override { return false; }
  int Middle() const override { return heard; }
  string Wrong(bool atRest) override {
    if (list->ChildCount() != int(rows.size())) return "count";
    int middles = 0;
    for (int i = 0; i < list->ChildCount(); ++i) {
      auto* item = list->GetChildByIndex(i)->template GetComponent<VkGUI::CarouselItem>();
      middles += item->IsCenter();
      // At rest the item heard of must be the center and no other may be, and it must stand within
      // 0.5 of the origin. In motion only the number of centers is checked.
      if (atRest && item->IsCenter() != (i == heard)) return "middle";
      if (atRest && i == heard && std::abs(item->transform()->LocalPosition().x) > 0.5f) return "place";
    }
    // The bool turns into 1 or 0: exactly one center if there are rows, none if there aren't.
    return middles == !rows.empty() ? "" : "middles";
  }
  Ptr<Carousel> list;
  int heard = 0;
};
using RingUI = RoundUI<GameScrollEllipse>;
using StripUI = RoundUI<GameScrollView3D>;
REGISTER_UI("Ring.prefab", RingUI);
REGISTER_UI("Strip.prefab", StripUI);
REGISTER_UI("StripRound.prefab", StripUI);

struct PagesUI : AllUI<GameUIContainer> {
  void OnInit() override {
    AllUI::OnInit();
    // Made on the same node as view, so both controls work on one scroll area.
    pages = Make<GameScrollPage>("View");
  }
  void Fill() override {
    AllUI::Fill();
    // The pages are counted from the children, so the refresh must come after they have been made.
    pages->RefreshScrollPage();
  }
  void ScrollTo(int row) override {
    if (row < pages->GetComponent<ScrollPage>()->PageCount()) pages->ScrollToPage(row);  // hidden, it has none yet
  }
  void Place(int row) override { ScrollTo(row); }
  bool Glides() const override { return true; }
  bool Tells() const override { return false; }
  string Wrong(bool) override {
    const auto dots = Root()->GetComponentsInChildren<host::Toggle>();
    if (dots.size() != rows.size()) return "dots";
    // One dot for each row, and exactly one of them on; without rows none may be.
    return std::ranges::count_if(dots, [](host::Toggle* dot) { return dot->IsOn(); }) == !rows.empty() ? "" : "page";
  }
  Ptr<GameScrollPage> pages;
};
REGISTER_UI("Pages.prefab", PagesUI);

// Three cells that a swipe moves on by one, round and round.
struct LoopUI : ListUI {
  void Controllers(UIControllerList& ui) override {
    ui("View", view);
    ui("Content", list);
  }
  // Starts over from row 0. With no rows Init is skipped, as there is nothing to move through.
  void Fill() override {
    at = 0;
    Strip().ResetPos();
    if (!rows.empty())
      Strip().Init({view,
                    [this](int index) {
                      at = index;
                      Show();
                      Strip().ResetPos();
                    }},
                   int(rows.size()));
    Show();
  }
  void Show() {
    list->EnsureSize<Item>(rows.empty() ? 0 : 3);
    for (int i = 0; i < list->ChildCount(); ++i)
      list->GetChild<Item>(i)->Show(*rows[(size_t(at + i) + rows.size() - 1) % rows.size()]);
  }
  // The row only picks the direction, odd for left and even for right, as the strip moves by one
  // cell at a time.
  void ScrollTo(int row) override {
    Strip().PlayMove(row % 2 ? SlgGame::Direction_LoopScroll::Left : SlgGame::Direction_LoopScroll::Right, 0);
  }
  void Place(int /*row*/) override { Fill(); }
  GameUIComponent& List() override { return *list; }
  bool Runs() const override { return false; }
  // Compared exactly with 0, because a finished swipe resets the position rather than easing close
  // to it.
  string Wrong(bool atRest) override { return atRest && list->Widget()->LocalPosition().x != 0 ? "place" : ""; }
  SlgGame::GameLoopScrollView& Strip() { return *view->GetComponent<SlgGame::GameLoopScrollView>(); }
  Ptr<GameUIComponent> view;
  Ptr<GameUIContainer> list;
  int at = 0;
};
REGISTER_UI("Loop.prefab", LoopUI);
REGISTER_UI("Other.prefab", UILogicBase);

}  // namespace
}  // namespace Lists
