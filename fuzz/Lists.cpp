// Does a control with many rows show the right ones at every moment, whatever is done to it? One goes through a random history;
// at its end it must look as if freshly opened and scrolled to the same place. fuzz/play starts it.
#include <gmock/gmock.h>

#include "fuzz/ScreenHistory.h"
#include "fuzz/Seeds.h"
#include "host/canvas/LayoutElement.h"
#include "host/canvas/LayoutGroup.h"
#include "host/canvas/ScrollRect.h"
#include "host/canvas/Selectable.h"
#include "host/canvas/Slider.h"
#include "ui/framework/UIControllerList.h"
#include "ui/framework/VlkGuiExtensions.h"
#include "ui/framework/controls/GameCountDown.h"
#include "ui/framework/controls/GameImage.h"
#include "ui/framework/controls/GameInputField.h"
#include "ui/framework/controls/GameProgressBar.h"
#include "ui/framework/controls/GameTextScroll.h"
#include "ui/framework/lists/GameCarousel.h"
#include "ui/framework/lists/GameScrollPage.h"
#include "ui/framework/lists/GameScrollView.h"
#include "ui/framework/lists/GameTileLoop2.h"
#include "ui/framework/lists/GameTileLoopPer.h"
#include "ui/framework/lists/GameUIContainerPer.h"
#include "ui/widgets/lists/GameUITree.h"
#include "ui/widgets/scrollers/GameLoopScrollView.h"
#include "ui/widgets/scrollers/ScrollRectDragAdapter.h"
#include "ui/widgets/text/AdvancedText.h"
#include "ui/widgets/text/TextLocalize.h"

namespace {

using namespace VlkGame;
using Externals = Facade::UI::Externals;
using host::Format, host::GameObject, host::RectTransform, host::Vec2;
using SlgGame::GameListLoop, SlgGame::GameTreeNode, SlgGame::GameUITree, SlgGame::GameUITreeComponent;
using std::string;

// ---- What the controls show.

struct Row {
  int name, kind, length;  // a name is never used twice; some have nothing to show, and a letter is as long as what it holds
  bool open = true;        // of a branch in a tree, or a letter
};
std::vector<std::shared_ptr<Row>> rows;
string language;
constexpr float kGlide = 0.4f;  // seconds
Func<void> whenOneShows;        // once, from within the list's own callback
Func<void, int> tapped;         // with the row's name
Func<void, int> linked;         // a link in a letter
Func<void, bool> reached;       // the start or the end of a chat
Func<void, bool> pulled;        // a list beyond its start or end

// A row's own list, which goes the same way, or across.
class Shelf {
 public:
  explicit Shelf(GameUIComponent& row) {
    tiles = row.TryMake<GameTileLoop>("Goods:Tiles"), list = row.TryMake<GameListLoop>("Goods:Rows");
    auto show = [this](GameObject* node, int index) {
      node->GetComponentInChildren<host::Text>(true)->text(std::to_string(name * 10 + index));
    };
    if (tiles) tiles->onUpdateItem = {&row, show};
    if (list)
      list->SetUICallBack({GameListLoop::Control<GameUIComponent>},
                          {{&row, [show](GameUIComponent* good, int index, int) { show(good->gameObject, index); }}});
  }
  void Show(int row) {
    const bool other = std::exchange(name, row) != row;
    if (tiles) tiles->EnsureSize<GameUIComponent>(Count()), other ? tiles->ScrollToIndex(0) : void();
    if (list) list->Clear(), list->AddItem(0, Count()), other ? list->ScrollToBegin() : void();
  }
  // All goods in view are there, in order.
  string Wrong(const GameObject& row) const {
    const auto& area = *row.transform()->Find("Goods")->GetComponent<host::ScrollRect>();
    const RectTransform& view = *area.rectTransform();
    std::map<int, std::pair<float, float>> goods;  // from where to where in the view
    for (auto* text : view.gameObject()->GetComponentsInChildren<host::Text>()) {
      const host::Rect box = text->transform()->Parent()->rectTransform()->RectIn(view);
      const float from = area.Vertical() ? view.Rect().yMax() - box.yMax() : box.x - view.Rect().x;
      goods[std::atoi(text->text().c_str()) - name * 10] = {from, from + (area.Vertical() ? box.height : box.width)};
    }
    if (goods.empty()) return Count() ? "no goods " : "";
    const int first = goods.begin()->first, last = goods.rbegin()->first;
    if (first < 0 || last >= Count() || last - first + 1 != int(goods.size())) return "another row's goods ";
    const float start = goods[first].first, end = goods[last].second;
    for (float place = start; const auto& [index, good] : goods)
      if (std::abs(std::exchange(place, good.second) - good.first) > 0.1f) return "goods apart ";
    return (first > 0 && start > 0.1f) || (last + 1 < Count() && end < view.Size()[area.Vertical()] - 0.1f) ? "goods missing " : "";
  }

 private:
  int Count() const { return name % 7; }
  std::shared_ptr<GameTileLoop> tiles;
  std::shared_ptr<GameListLoop> list;
  int name = -1;
};

class Item : public GameTextComponent {
 public:
  void OnInit() override {
    GameTextComponent::OnInit(), AddClickCallBack({this, &Item::Tapped});
    if (gameObject->transform()->Find("Goods")) shelf = std::make_unique<Shelf>(*this);
    icon = Make<GameImage>("Icon"), words = TryMake<GameLabel>("Words"), note = TryMake<GameRichText>("Note");
    if (!words) return;
    more = TryMake<GameUIComponent>("More"), strip = TryMake<GameUIComponent>("Strip"), news = TryMake<GameTextScroll>("News");
    bar = TryMake<GameProgressBar>("Bar"), time = TryMake<GameCountDown>("Time"), field = TryMake<GameInputField>("Field");
    note->OnClickAction({{this, [this](const string& link) { linked(link == std::to_string(name) ? name : -1); }}});
  }
  void Show(const Row& row) {
    const bool other = std::exchange(name, row.name) != row.name;
    Text(std::to_string(name)), icon->Sprite(Format("icon{0}", name % 3));
    for (host::Transform* part : gameObject->transform()->Children()) part->gameObject()->SetActive(row.length != 0);
    if (words) ShowLetter(row, other);
    if (shelf) shelf->Show(name);
    if (auto now = std::exchange(whenOneShows, nullptr)) now();
  }
  void ShowLetter(const Row& row, bool other) {
    words->SetLanguageKey(Format("words{0}", name)), note->SetLanguageKey(Format("note{0}", name));
    more->Visible(row.open), Unfold(0);
    if (!other) return;
    strip->GetComponent<host::ScrollRect>()->HorizontalNormalizedPosition(0), field->SetTextWithoutNotify("");
    bar->SetValueWithoutNotify(0), bar->TweenValueWithTime(1, 0.5f, nullptr, 0, {});
    time->StartRun(name % 5, ECountDownOpt::SecondValid);
    news->SetLanguageKey(Format("news{0}", name)), news->StartRun(1, 200);
  }
  // What it shows then doesn't depend on its past.
  void Rest() {
    Unfold(0), bar->StopTween(), bar->Value(1), news->Stop(), time->StopAndSetText("over"),
        strip->GetComponent<host::ScrollRect>()->HorizontalNormalizedPosition(0), field->SetTextWithoutNotify("");
  }
  void Unfold(int further) { more->GetComponent<host::LayoutElement>()->PreferredHeight(float(40 + further)); }
  void Tapped(GameObject*) { tapped(name); }
  Ptr<GameImage> icon;
  Ptr<GameLabel> words;
  Ptr<GameRichText> note;
  Ptr<GameUIComponent> more, strip;
  Ptr<GameTextScroll> news;
  Ptr<GameProgressBar> bar;
  Ptr<GameCountDown> time;
  Ptr<GameInputField> field;
  std::unique_ptr<Shelf> shelf;
  int name = -1;
};

// ---- The controls, each on a screen of its own.

class ListUI : public UILogicBase {
 public:
  virtual void Fill() = 0;
  // One row more, less or otherwise.
  virtual void Added(int /*at*/) { Fill(); }
  virtual void Removed(int /*at*/) { Fill(); }
  virtual void Changed(int /*at*/) { Fill(); }
  virtual void Folded(int at) { Changed(at); }
  // A row shrinks away, and is there until `gone`. False where the list can't do that.
  virtual bool RemoveSlowly(int /*at*/, const Func<void>& /*gone*/) { return false; }
  virtual void ScrollTo(int row) = 0;
  virtual void Place(int row) = 0;  // at the start of the view, as far as there are rows

  virtual GameUIComponent& List() = 0;
  virtual bool Shows(const Row& row) const { return row.length != 0; }  // or it is folded away
  virtual bool Complete() { return true; }                              // or there are rows to come
  virtual bool Whole() const { return true; }                           // its content is as long as all rows
  virtual bool Recycles() const { return true; }                        // it has only the rows in view
  virtual bool Tells() const { return false; }                          // of a pull beyond its start
  virtual bool Glides() const { return false; }                         // to a page
  virtual bool Steady() const { return true; }                          // it knows how long rows are before they show

  virtual bool Backwards() const { return false; }  // upward, or to the left
  virtual bool Runs() const { return true; }        // its rows follow each other in a scroll area
  virtual int Middle() const { return 0; }          // of a carousel
  virtual string Wrong(bool /*atRest*/) { return ""; }

  host::ScrollRect& Scroll() { return *List().gameObject->GetComponentInParent<host::ScrollRect>(); }
  int Axis() { return Scroll().Vertical() ? 1 : 0; }
  void OnShow(const std::any& param) override { UILogicBase::OnShow(param), Fill(); }
};
void SetLength(RectTransform* node, int axis, const Row& row) {
  if (row.length >= 0) node->SetSize(axis, float(row.length));
}
void ShowAt(GameObject* node, int index) {
  static_cast<Item&>(*VlkGuiExtensions::ToGameUIComponent(node)).Show(*rows.at(size_t(index)));
}

struct TilesUI : ListUI {
  void Controllers(UIControllerList& ui) override { ui("Content", list); }
  void OnInit() override { ListUI::OnInit(), list->onUpdateItem = ShowAt; }
  void Fill() override { list->EnsureSize<Item>(int(rows.size())); }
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
  void OnInit() override { TilesUI::OnInit(), list->IsUpToDownOrLeftToRight = false; }
  bool Backwards() const override { return true; }
};
REGISTER_UI("TilesUp.prefab", TilesBackUI);
REGISTER_UI("TilesLeft.prefab", TilesBackUI);
REGISTER_UI("Picker.prefab", TilesUI);

// Another area shows the same part of it, and the player may scroll either.
struct TwinsUI : TilesUI {
  void Controllers(UIControllerList& ui) override { TilesUI::Controllers(ui), ui("Twin", twin); }
  void OnInit() override {
    TilesUI::OnInit();
    auto follow = [](host::ScrollRect& area, host::ScrollRect& other) {
      area.OnValueChanged += {&area, [&other](Vec2 value) { other.VerticalNormalizedPosition(value.y); }};
    };
    follow(Scroll(), Twin()), follow(Twin(), Scroll());
  }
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
  void OnInit() override { ListUI::OnInit(), list->onUpdateItem = ShowAt, list->perAddNum = 3; }
  void Fill() override { list->EnsureSize<Item>(int(rows.size())); }
  void ScrollTo(int row) override {
    if (row % 2 == 0) return list->ScrollToIndex(row);
    list->SmoothScrollToPosition({0, 1 - float(row) / float(rows.size() + 1)}, kGlide, host::Clock::Time());
  }
  void Place(int row) override { list->ScrollToIndex(row); }
  bool Complete() override { return Scroll().Enabled(); }
  GameUIComponent& List() override { return *list; }
  Ptr<GameTileLoopPer> list;
};
REGISTER_UI("Slow.prefab", SlowUI);

// Those with a node for each row.
template <class Container>
struct AllUI : ListUI {
  void Controllers(UIControllerList& ui) override { ui("View", view), ui("Content", list); }
  void OnInit() override {
    ListUI::OnInit();
    view->RequestDataAction([] { pulled(true); }), view->RequestDataActionOpposite([] { pulled(false); });
  }
  static void ShowRow(GameObject* node, int index) {
    SetLength(node->transform()->rectTransform(), 1, *rows.at(size_t(index)));
    ShowAt(node, index);
  }
  void Show() {
    host::EventSystem::Current()->SetSelected(nullptr);  // each node may show another row
    for (int i = 0; i < list->ChildCount() && size_t(i) < rows.size(); ++i) ShowRow(list->GetChildByIndex(i)->gameObject(), i);
  }
  void Fill() override { list->template EnsureSize<Item>(int(rows.size())), Show(); }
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
struct StepsUI : AllUI<GameUIContainerPer> {
  void OnInit() override { AllUI::OnInit(), list->onAddItem = ShowRow, list->perAddNum = 3; }
  void Fill() override { list->EnsureSize<Item>(int(rows.size())), Show(); }
  bool Complete() override { return list->IsPerAddFinish(); }
};
REGISTER_UI("Steps.prefab", StepsUI);
REGISTER_UI("StepsThatFade.prefab", StepsUI);
struct MailsUI : AllUI<GameTilePerUpdate> {
  void OnInit() override {
    AllUI::OnInit(), list->onUpdateItem = ShowRow;
    list->onAddItem = [this](int count) { ShowRow(list->AddChild<Item>()->gameObject, count - 1); };
  }
  void Fill() override { list->EnsureSize<Item>(int(rows.size())); }
  bool Complete() override { return list->ChildCount() == int(rows.size()); }
};
REGISTER_UI("Mails.prefab", MailsUI);
REGISTER_UI("MailsThatFade.prefab", MailsUI);

struct ChatUI : ListUI {
  void Controllers(UIControllerList& ui) override { ui("Content", list); }
  void OnInit() override {
    ListUI::OnInit();
    list->AddListener<Row, Item>({list, [this](const Ptr<Row>& row, const Ptr<Item>& item, int) {
                                    SetLength(item->Widget(), Axis(), *row);
                                    item->Show(*row);
                                    const float gap = list->GetComponent<host::HorizontalOrVerticalLayoutGroup>()->Spacing();
                                    if (gap > 0) return float(row->length) + gap;
                                    return item->shelf ? 90 : row->kind && row->length > 0 ? float(row->length) : -1;
                                  }});
    list->AddListenerUpdateToTopOrBottom({list, [](float end) { reached(end > 0); }});
  }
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

struct RowsUI : ListUI {
  void Controllers(UIControllerList& ui) override { ui("Content", list); }
  void OnInit() override {
    ListUI::OnInit();
    GameListLoop::CallBack show([this](GameUIComponent* item, int index, int) {
      const auto row = rows.at(size_t(index));
      SetLength(item->Widget(), Axis(), *row);
      static_cast<Item*>(item)->Show(*row);
    });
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
    const auto row = rows[size_t(at)];
    list->RemoveItem(at);
    if (std::ranges::count(rows, row)) Added(at);  // it may have been on its way out
  }
  void Folded(int at) override { list->ModifyItem(at + 1); }
  bool Tells() const override { return true; }
  bool RemoveSlowly(int at, const Func<void>& gone) override { return list->RemoveItemWithTween(at, gone), true; }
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
  void OnInit() override { RowsUI::OnInit(), list->SetInstantiateCountPerFrame(2); }
  bool Complete() override {
    const int before = std::exchange(made, list->Widget()->ChildCount());
    return before == made;
  }
  int made = 0;
};
REGISTER_UI("RowsInSteps.prefab", RowsInStepsUI);

// As large as their templates.
struct CellsUI : RowsUI {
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
    tree->SetIsSingleExpand(false);
    GameUITree::CallBack show([](GameUITreeComponent* row, int, int) {
      auto text = row->GetComponent<host::Text>();
      text->text(std::to_string(std::any_cast<int>(row->Node->UserData)));
    });
    tree->SetNodeUICallBack({2, GameListLoop::Control<GameUITreeComponent>}, {2, show});
  }
  void Fill() override {
    tree->Clear();
    GameTreeNode::Ptr branch;
    for (const auto& row : rows) {
      const bool leaf = branch && row->kind;
      auto node = tree->AddNode(leaf ? branch : nullptr, row->kind, row->name);
      if (!leaf) tree->SetNodeExpand(branch = node, row->open);
    }
    tree->RefreshAll();
  }
  void Removed(int at) override { Fill(); }
  bool RemoveSlowly(int at, const Func<void>& gone) override {
    const auto node = NodeOf(at);
    return node && node->IsLeaf() && node->Visible && (tree->RemoveItemWithTween(node, gone), true);
  }
  void Changed(int at) override {
    auto node =
        tree->FindNode([name = rows[size_t(at)]->name](GameTreeNode& node) { return std::any_cast<int>(node.UserData) == name; });
    node ? tree->SetNodeExpandAndRefresh(node, rows[size_t(at)]->open) : Fill();
  }
  bool Shows(const Row& one) const override {
    const Row* branch = nullptr;
    for (const auto& row : rows) {
      const bool leaf = branch && row->kind;
      if (row.get() == &one) return !leaf || branch->open;
      if (!leaf) branch = row.get();
    }
    return false;
  }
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
    list->SelectItem += {list, [this](int item) { heard = item; }};
  }
  void Fill() override {
    list->template EnsureSize<Item>(int(rows.size()));
    for (int i = 0; i < list->ChildCount() && size_t(i) < rows.size(); ++i)
      list->template GetChild<Item>(i)->Show(*rows[size_t(i)]);
    list->SetStartIndex(0), list->StartScroll();
  }
  void ScrollTo(int row) override {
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
      if (atRest && item->IsCenter() != (i == heard)) return "middle";
      if (atRest && i == heard && std::abs(item->transform()->LocalPosition().x) > 0.5f) return "place";
    }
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
  void OnInit() override { AllUI::OnInit(), pages = Make<GameScrollPage>("View"); }
  void Fill() override { AllUI::Fill(), pages->RefreshScrollPage(); }
  void ScrollTo(int row) override {
    if (row < pages->GetComponent<ScrollPage>()->PageCount()) pages->ScrollToPage(row);  // hidden, it has none yet
  }
  void Place(int row) override { ScrollTo(row); }
  bool Glides() const override { return true; }
  bool Tells() const override { return false; }
  string Wrong(bool) override {
    const auto dots = Root()->GetComponentsInChildren<host::Toggle>();
    if (dots.size() != rows.size()) return "dots";
    return std::ranges::count_if(dots, [](host::Toggle* dot) { return dot->IsOn(); }) == !rows.empty() ? "" : "page";
  }
  Ptr<GameScrollPage> pages;
};
REGISTER_UI("Pages.prefab", PagesUI);

// Three cells that a swipe moves on by one, round and round.
struct LoopUI : ListUI {
  void Controllers(UIControllerList& ui) override { ui("View", view), ui("Content", list); }
  void Fill() override {
    at = 0, Strip().ResetPos();
    if (!rows.empty()) Strip().Init({view, [this](int index) { at = index, Show(), Strip().ResetPos(); }}, int(rows.size()));
    Show();
  }
  void Show() {
    list->EnsureSize<Item>(rows.empty() ? 0 : 3);
    for (int i = 0; i < list->ChildCount(); ++i)
      list->GetChild<Item>(i)->Show(*rows[(size_t(at + i) + rows.size() - 1) % rows.size()]);
  }
  void ScrollTo(int row) override {
    Strip().PlayMove(row % 2 ? SlgGame::Direction_LoopScroll::Left : SlgGame::Direction_LoopScroll::Right, 0);
  }
  void Place(int /*row*/) override { Fill(); }
  GameUIComponent& List() override { return *list; }
  bool Runs() const override { return false; }
  string Wrong(bool atRest) override { return atRest && list->Widget()->LocalPosition().x != 0 ? "place" : ""; }
  SlgGame::GameLoopScrollView& Strip() { return *view->GetComponent<SlgGame::GameLoopScrollView>(); }
  Ptr<GameUIComponent> view;
  Ptr<GameUIContainer> list;
  int at = 0;
};
REGISTER_UI("Loop.prefab", LoopUI);
REGISTER_UI("Other.prefab", UILogicBase);

// ---- Their templates.

// clang-format off
const std::vector<string> kItem{Node("Icon", 2, 2, 16, 16, R"(, "LazyLoadImage": {})"),
                                Node("Text", 2, 2, 16, 10, R"(, "Text": {"font": "Main.ttf", "fontSize": 8})")};
string Template(const string& name, int width, int height, const string& more = "") {
  return Node(name, 0, 0, width, height, R"(, "Button": {}, "EmptyGraphic": {})" + more, kItem);
}
const string kSide = Node("Side", 700, 0, 10, 200, R"(, "LayoutElement": {"ignoreLayout": true}, "EmptyGraphic": {}, "Scrollbar": {"direction": "BottomToTop"})");
// The view grows with the window, and its content with the view.
string Screen(const std::vector<string>& children) {
  return Thing("", kCanvas, {Thing("Safe", R"("RectTransform": {"anchorMin": [0, 0], "anchorMax": [1, 1], "size": [0, 0]})", children)});
}
string Area(const string& name, const char* right, const char* top, const string& components, const std::vector<string>& children) {
  return Thing(name, Format(R"("RectTransform": {{"anchorMin": [0, 0], "anchorMax": [{0}, {1}], "size": [0, 0]}},
                               "RectMask2D": {{}}, "EmptyGraphic": {{}}, {2})", right, top, components), children);
}
string View(const string& components, const std::vector<string>& children) {
  return Screen({Area("View", "0.4", "0.45", components, children), kSide});
}
const char *const kFromTop = "[0, 1]", *const kFromBelow = "[0, 0]";
string Pile(const string& layout, const std::vector<string>& items, const char* from = kFromTop) {
  return Thing("Content", Format(R"("RectTransform": {{"anchorMin": {0}, "anchorMax": [1, {1}], "pivot": {0}, "size": [0, 0]}})",
                                 from, int(from == kFromTop)) + layout, items);
}
string Down(const char* kind, const string& layout, const std::vector<string>& items, const string& more = "", const char* from = kFromTop) {
  return View(Format(R"("{0}": {{"content": "Safe/View/Content", "horizontal": false, "verticalScrollbar": "Safe/Side"{1}}})", kind, more),
              {Pile(layout, items, from)});
}
string Across(const char* kind, const string& layout, const std::vector<string>& items, const string& more = "", const string& beside = "",
              const char* from = kFromTop) {
  return View(Format(R"("{0}": {{"content": "Safe/View/Content", "vertical": false}}{1})", kind, more),
              {Thing("Content", Format(R"("RectTransform": {{"anchorMin": [{0}, 0], "anchorMax": {1}, "pivot": {1}, "size": [0, 0]}})",
                                       int(from != kFromTop), from) + layout, items),
               beside.empty() ? Node("None", 0, 0, 0, 0) : beside});
}
// With a bar that takes room while there is something to scroll.
string WithBar(const string& layout, const std::vector<string>& items) {
  return Screen({Area("View", "0.4", "0.45", R"("ScrollRect": {"content": "Safe/View/Port/Content", "viewport": "Safe/View/Port", "horizontal": false,
                     "verticalScrollbar": "Safe/View/Bar", "verticalScrollbarVisibility": "AutoHideAndExpandViewport"})", {
      Area("Port", "1", "1", R"("CanvasGroup": {})", {Pile(layout, items)}),
      Thing("Bar", R"("RectTransform": {"anchorMin": [1, 0], "anchorMax": [1, 1], "pivot": [1, 1], "size": [10, 0]}, "EmptyGraphic": {}, "Scrollbar": {"direction": "BottomToTop"})")})});
}
const string kColumn = R"(, "VerticalLayoutGroup": {"childControlHeight": false, "childForceExpandHeight": false})",
             kLine = R"(, "HorizontalLayoutGroup": {"childControlWidth": false, "childForceExpandWidth": false})",
             kFits = R"(, "ContentSizeFitter": {"verticalFit": "PreferredSize"})",
             kFitsAcross = R"(, "ContentSizeFitter": {"horizontalFit": "PreferredSize"})",
             kAsks = R"(, "EmptyGraphic": {}, "LayoutElement": {})" + kFits,
             kShrinks = R"(, "LayoutItemRemoveTweenConfig": {})",
             kStrip = R"("cellWidth": 60, "yFixedPositionValue": 0, "scaleCurve": {"keys": [[0, 1, 0, 0], [1, 1, 0, 0]]},
                         "positionCurve": {"keys": [[0, 0, 1, 1], [1, 1, 1, 1]])",
             kDots = Node("Dots", 0, 0, 100, 20, R"(, "ToggleGroup": {})", {Node("Dot", 0, 0, 9, 9, R"(, "Toggle": {})")});
// A row with all that makes it longer or shorter by itself, and an area of its own that scrolls sideways.
string Letter(const string& name, const string& list = "Safe/View") {
  const string path = list + "/Content/" + name;
  auto part = [&](const char* part, int height, const string& more, const std::vector<string>& children = {}) {
    return Node(part, 0, 0, 100, height, Format(R"(, "LayoutElement": {{"preferredHeight": {0}}}, )", height) + Format(more, path), children);
  };
  return Node(name, 0, 0, 330, 100, R"(, "EmptyGraphic": {}, "Button": {}, "ContentSizeFitter": {"verticalFit": "PreferredSize"},
      "VerticalLayoutGroup": {"childControlWidth": true, "childControlHeight": true, "childForceExpandHeight": false})", {
      Node("Text", 0, 0, 100, 10, R"(, "Text": {"font": "Main.ttf", "fontSize": 8})"),
      Node("Words", 0, 0, 100, 10, R"(, "LazyLoadText": {"fontSize": 8})"),
      Node("Note", 0, 0, 100, 10, R"(, "AdvancedText": {"font": "Main.ttf", "fontSize": 8}, "LazyImageLoader": {"imageFontName": "Symbols.prefab"})"),
      Node("Icon", 0, 0, 16, 16, R"(, "LazyLoadImage": {})"),
      part("Strip", 20, R"("EmptyGraphic": {{}}, "RectMask2D": {{}}, "ScrollRect": {{"content": "{0}/Strip/Way", "vertical": false}},
                           "ScrollRectDragAdapter": {{"parentScrollRect": ")" + list + R"("}})", {Node("Way", 0, 0, 900, 20)}),
      part("Board", 10, R"("RectMask2D": {{}})", {Node("News", 0, 0, 200, 10, R"(, "LazyLoadText": {"fontSize": 8, "horizontalOverflow": "Overflow"})")}),
      part("Bar", 5, R"("Image": {{}}, "Slider": {{"fillRect": "{0}/Bar/Fill"}})", {Node("Fill", 0, 0, 10, 5, R"(, "Image": {"color": "#ff0000"})")}),
      Node("Time", 0, 0, 100, 10, R"(, "Text": {"font": "Main.ttf", "fontSize": 8})"),
      part("Field", 10, R"("EmptyGraphic": {{}}, "InputField": {{"textComponent": "{0}/Field/Typed"}})",
           {Node("Typed", 0, 0, 100, 10, R"(, "Text": {"font": "Main.ttf", "fontSize": 8})")}),
      part("More", 40, R"("EmptyGraphic": {{}})")});
}
string WithGoods(const string& name, const char* list, const string& layout, const char* good, bool across = false) {
  const string adapter = R"(, "ScrollRectDragAdapter": {"parentScrollRect": "Safe/View"})";
  return Node(name, 0, 0, 330, 90, R"(, "EmptyGraphic": {}, "Button": {})", {
      kItem[0], kItem[1],
      Node("Goods", 150, 5, 150, 80, Format(R"(, "EmptyGraphic": {{}}, "RectMask2D": {{}}, "ScrollRect": {{"content": "Safe/View/Content/{0}/Goods/{1}", "{2}": false}})",
                                            name, list, across ? "vertical" : "horizontal") + (across ? adapter : ""),
           {Node(list, 0, 0, across ? 0 : 150, across ? 80 : 0, layout, {
               Node(good, 0, 0, across ? 45 : 150, across ? 80 : 30, "", {Node("Good", 0, 0, 40, 10, R"(, "Text": {"font": "Main.ttf", "fontSize": 8})")})})})});
}
const string kRow = Template("Template", 300, 40), kCard = Thing("Template", R"("RectTransform": {"size": [60, 40]}, "EmptyGraphic": {}, "Button": {})", kItem);
const string kFades = R"(, "CanvasGroup": {})" + Tween("TweenAlpha", "OnShow", "0", "1") + Tween("TweenAlpha", "OnHide", "1", "0", false),
             kFadingRow = Template("Template", 300, 40, kFades);
const ScreenHistory::Files kScreens{
    {"ui/Twins.prefab", Screen({Area("View", "0.4", "0.45", R"("ScrollRect": {"content": "Safe/View/Content", "horizontal": false, "movementType": "Clamped"})", {Pile(kColumn + kFits, {kRow})}),
                                Node("Twin", 400, 10, 200, 200, R"(, "EmptyGraphic": {}, "ScrollRect": {"content": "Safe/Twin/Way", "horizontal": false, "movementType": "Clamped"})", {Node("Way", 0, 0, 200, 900)})})},
    {"ui/FewThatFade.prefab", Down("ScrollRect", kColumn + kFits + kShrinks, {kFadingRow})},
    {"ui/MailsThatFade.prefab", Down("ScrollRect", kColumn + kFits, {kFadingRow})},
    {"ui/StepsThatFade.prefab", Down("ScrollRectCustom", kColumn + kFits, {kFadingRow})},
    {"ui/ChatThatFade.prefab", Down("UIScrollRect", kColumn, {kFadingRow})},
    {"ui/TilesThatFade.prefab", Down("ScrollRect", kColumn + kFits, {kFadingRow})},
    {"ui/RowsThatFade.prefab", Down("ScrollRect", "", {Template("Template0", 330, 40, kFades), Template("Template1", 330, 60, kFades)})},
    {"ui/Tiles.prefab", Down("ScrollRect", R"(, "GridLayoutGroup": {"cellSize": [90, 40]})" + kFits, {Template("Template", 90, 40)})},
    {"ui/TilesUp.prefab", Down("ScrollRect", R"(, "GridLayoutGroup": {"cellSize": [90, 40], "startCorner": "LowerLeft"})" + kFits, {Template("Template", 90, 40)}, "", kFromBelow)},
    {"ui/TilesLeft.prefab", Across("ScrollRect", R"(, "GridLayoutGroup": {"cellSize": [90, 40], "startCorner": "UpperRight", "startAxis": "Vertical", "constraint": "FixedRowCount", "constraintCount": 3})" + kFitsAcross, {Template("Template", 90, 40)}, "", "", "[1, 1]")},
    {"ui/TilesInColumns.prefab", Across("ScrollRect", R"(, "GridLayoutGroup": {"cellSize": [90, 40], "startAxis": "Vertical", "constraint": "FixedRowCount", "constraintCount": 3})" + kFitsAcross, {Template("Template", 90, 40)})},
    {"ui/TilesAcross.prefab", Across("ScrollRect", kLine + kFitsAcross + R"(, "LayoutTweenConfig": {"TweenData": {"loopType": "Always"}})", {Template("Template", 90, 40)})},
    {"ui/TilesApart.prefab", Down("ScrollRect", R"(, "VerticalLayoutGroup": {"childControlHeight": false, "childForceExpandHeight": false, "spacing": 8, "padding": {"top": 30, "bottom": 20}})" + kFits, {kRow})},
    {"ui/TilesApartAcross.prefab", Across("ScrollRect", R"(, "GridLayoutGroup": {"cellSize": [90, 40], "spacing": [8, 4], "padding": {"left": 30, "right": 20, "top": 5}, "startAxis": "Vertical", "constraint": "FixedRowCount", "constraintCount": 3})" + kFitsAcross, {Template("Template", 90, 40)})},
    {"ui/RowsApart.prefab", Down("ScrollRect", "", {Template("Template0", 330, 40, R"(, "GameListLoopLayout": {"Space": {"y": 8}, "Padding": {"top": 10, "bottom": 10}})"), Template("Template1", 330, 60, R"(, "GameListLoopLayout": {"Space": {"y": 3}, "Padding": {"top": 5}})")})},
    {"ui/TilesWithBar.prefab", WithBar(R"(, "GridLayoutGroup": {"cellSize": [90, 40]})" + kFits, {Template("Template", 90, 40)})},
    {"ui/FewWithBar.prefab", WithBar(kColumn + kFits + kShrinks, {kRow})},
    {"ui/RowsWithBar.prefab", WithBar("", {Template("Template0", 330, 40), Template("Template1", 330, 60)})},
    {"ui/Slow.prefab", Down("ScrollRect", kColumn + kFits, {kRow})},
    {"ui/Picker.prefab", Down("ScrollRectCenter", kColumn + kFits, {kRow}, R"(, "upOffset": 120, "targetHeight": 40)")},
    {"ui/Few.prefab", Down("ScrollRect", kColumn + kFits + kShrinks, {kRow})},
    {"ui/Letters.prefab", Down("ScrollRect", kColumn + kFits + kShrinks, {Letter("Template")})},
    {"ui/LettersInRows.prefab", Down("ScrollRect", kShrinks, {Letter("Template0"), Letter("Template1")})},
    {"ui/LettersInChat.prefab", Down("UIScrollRect", kColumn, {Letter("Template")})},
    {"ui/ShelvesInTiles.prefab", Down("ScrollRect", kColumn + kFits, {WithGoods("Template", "Tiles", kColumn + kFits, "Template")})},
    {"ui/ShelvesInRows.prefab", Down("ScrollRect", kShrinks, {WithGoods("Template0", "Rows", "", "Template0"), WithGoods("Template1", "Rows", "", "Template0")})},
    {"ui/ShelvesAcrossTiles.prefab", Down("ScrollRect", kColumn + kFits, {WithGoods("Template", "Tiles", kLine + kFitsAcross, "Template", true)})},
    {"ui/ShelvesAcrossRows.prefab", Down("ScrollRect", kShrinks, {WithGoods("Template0", "Rows", "", "Template0", true), WithGoods("Template1", "Rows", "", "Template0", true)})},
    {"ui/ShelvesInChat.prefab", Down("UIScrollRect", kColumn, {WithGoods("Template", "Rows", "", "Template0")})},
    {"ui/LettersInBook.prefab", Screen({Area("Book", "0.4", "0.45", R"("ScrollPage": {"rect": "Safe/Book", "pageCount": 3}, "ScrollRect": {"content": "Safe/Book/Sheets", "vertical": false})", {
        Thing("Sheets", R"("RectTransform": {"anchorMin": [0, 0], "anchorMax": [3, 1], "pivot": [0, 1], "size": [0, 0]})", {
            Area("View", "0.333333", "1", R"("ScrollRect": {"content": "Safe/Book/Sheets/View/Content", "horizontal": false, "verticalScrollbar": "Safe/Side"},
                                             "ScrollRectDragAdapter": {"parentScrollRect": "Safe/Book"})",
                 {Pile(kColumn + kFits, {Letter("Template", "Safe/Book/Sheets/View")})})})}), kSide})},
    {"ui/Steps.prefab", Down("ScrollRectCustom", kColumn + kFits + R"(, "LayoutTweenConfig": {})", {kRow})},
    {"ui/Mails.prefab", Down("ScrollRect", kColumn + kFits, {kRow})},
    {"ui/Chat.prefab", Down("UIScrollRect", kColumn, {kRow})},
    {"ui/ChatApart.prefab", Down("UIScrollRect", R"(, "VerticalLayoutGroup": {"childControlHeight": false, "childForceExpandHeight": false, "spacing": 8})", {kRow})},
    {"ui/ChatAcross.prefab", Across("UIScrollRect", kLine, {Template("Template", 40, 300)})},
    {"ui/Rows.prefab", Down("ScrollRect", "", {Template("Template0", 330, 40), Template("Template1", 330, 60)})},
    {"ui/RowsInSteps.prefab", Down("ScrollRect", kShrinks, {Template("Template0", 330, 40), Template("Template1", 330, 60)})},
    {"ui/RowsAcross.prefab", Across("ScrollRect", "", {Template("Template0", 40, 330), Template("Template1", 60, 330)})},
    {"ui/Fits.prefab", Down("ScrollRect", "", {Node("Template0", 0, 0, 330, 40, kAsks, kItem), Node("Template1", 0, 0, 330, 60, kAsks, kItem)})},
    {"ui/Cells.prefab", Down("ScrollRect", kShrinks, {Template("Template0", 100, 40), Template("Template1", 60, 30)})},
    {"ui/Tree.prefab", Down("ScrollRect", kShrinks, {Template("Template0", 330, 40), Template("Template1", 330, 30)})},
    {"ui/Pages.prefab", Across("ScrollRect", R"(, "GridLayoutGroup": {"cellSize": [320, 100], "constraint": "FixedRowCount", "constraintCount": 1})" + kFitsAcross,
                               {Template("Template", 320, 100)}, R"(, "ScrollPage": {"pageToggle": "Safe/View/Dots/Dot"})", kDots)},
    {"ui/Loop.prefab", View(R"("GameLoopScrollView": {"content": "Safe/View/Content", "template": "Safe/View/Cell"})", {
        Thing("Content", R"("RectTransform": {"size": [960, 40]}, "TweenPosition": {}, "HorizontalLayoutGroup": {})", {Template("Template", 320, 40)}), Node("Cell", 0, 0, 320, 40)})},
    {"ui/Ring.prefab", View(R"("ScrollEllipse": {"r": 30, "longR": 120})", {kCard})},
    {"ui/Strip.prefab", View(R"("ScrollView3D": {"loop": false, )" + kStrip + "}}", {kCard})},
    {"ui/StripRound.prefab", View(R"("ScrollView3D": {)" + kStrip + R"(, "wrap": "Loop"}})", {kCard})}};
// clang-format on

// ---- What happens to them.

enum class Step {
  Fill,
  Add,
  Remove,
  Change,
  Fold,
  More,
  Scroll,
  Within,
  Tap,
  Press,
  Move,
  Release,
  Wheel,
  Wait,
  Load,
  Hide,
  Sleep,
  Open,
  Close,
  Other,
  Clean,
  Window,
  Language,
  Unfold,
  Pane,
  Write,
  Refresh,
  Restart,
  Hitch
};
constexpr Step kData[] = {Step::Fill, Step::Add, Step::Remove, Step::Change, Step::Fold, Step::Scroll, Step::Close, Step::Hide};
constexpr Step kSteps[] = {Step::Fill,     Step::More,   Step::Add,     Step::Add,     Step::Add,    Step::Remove, Step::Remove,
                           Step::Change,   Step::Fold,   Step::Scroll,  Step::Within,  Step::Tap,    Step::Press,  Step::Press,
                           Step::Move,     Step::Move,   Step::Move,    Step::Move,    Step::Move,   Step::Move,   Step::Release,
                           Step::Wheel,    Step::Wait,   Step::Wait,    Step::Wait,    Step::Load,   Step::Hide,   Step::Sleep,
                           Step::Open,     Step::Open,   Step::Open,    Step::Close,   Step::Other,  Step::Clean,  Step::Window,
                           Step::Language, Step::Unfold, Step::Hitch,   Step::Hitch,   Step::Pane,   Step::Pane,   Step::Write,
                           Step::Write,    Step::Write,  Step::Restart, Step::Refresh, Step::Refresh};
constexpr int kLength = 60;
constexpr const char* kOther = "Other.prefab";

class History : public ScreenHistory {
 public:
  explicit History(int seed) : ScreenHistory(With(kScreens, seed / int(kScreens.size()) % 4)), seed_(seed) {
    name_ = kScreens[size_t(seed) % kScreens.size()].first.substr(3);
    Tell("{0}", name_);
    tapped = [this](int name) { Tapped(name); };
    linked = [this](int name) { Linked(name); };
    reached = [this](bool atEnd) { Reached(atEnd); };
    pulled = [this](bool atEnd) { Pulled(atEnd); };
    language = "Main";
    Externals::GetFontByUsage = [](VkGUI::FontUsage) { return language + ".ttf"; };
    VkGUI::TextLocalize::GetLang = [](std::string_view key) { return Translated(string(key)); };
  }
  ~History() override { tapped = linked = nullptr, reached = pulled = nullptr, whenOneShows = nullptr; }

  // What is wrong in its course, or at its end.
  string Play(const std::vector<bool>& steps) {
    rows.clear();
    for (int i = 0; i < 60; ++i) rows.push_back(New());
    UI::ShowUI(name_), Settle(), Close();
    rows.clear();

    const auto before = Count();
    UI::ShowUI(name_), Settle();
    for (size_t step = 0; step < steps.size() && wrong_.empty(); ++step)
      if (random_.seed(unsigned(seed_ * kLength + int(step))); steps[step]) Take(Any(kSteps));
    whenOneShows = nullptr, more_ = 0;
    if (std::exchange(finger_, false)) Touch(host::TouchPhase::Ended, at_);
    host::Input::SendMouseMove({-1, -1});
    UI::HideUI(kOther), Settle();
    if (!UI::IsVisible(name_)) UI::ShowUI(name_), Settle();
    if (!List()->List().Visible()) List()->List().Visible(true), List()->Fill();
    fold_ = folded_ = 0, FoldPane();
    unfolds_ = -1, unfolded_ = 0, EachLetter([](Item& letter) { letter.Unfold(0); });
    unsettled_ = 0, Settle(), Watch(true);
    if (List()->Runs() && wrong_.empty() && !rows.empty()) GoBack(seed_ % int(rows.size()));
    const auto seen = Rows();
    const auto first = std::ranges::find_if(seen, [](const Seen& row) { return row.to > 0; });
    const int place = !List()->Runs() ? List()->Middle() : first == seen.end() ? 0 : IndexOf(*first);
    const Lines shown = Look(place), fresh = (Close(), UI::ShowUI(name_), Settle(), Look(place));
    Close();
    return wrong_ + Left(before, Count()) + Compared(shown, fresh) + log.Take();
  }

 private:
  // The view gets its size from a layout, once the list has been filled.
  static string Late(string text) {
    constexpr std::string_view size = R"("anchorMax": [0.4, 0.45], "size": [0, 0]})";
    const size_t at = text.find(size);
    if (at == text.npos) return text;
    text.replace(at, size.size(),
                 R"("anchorMax": [0, 0], "size": [0, 0]}, "LayoutElement": {"preferredWidth": 320, "preferredHeight": 270})");
    return Opening(
        text,
        R"(, "VerticalLayoutGroup": {"childAlignment": "LowerLeft", "childControlWidth": true, "childControlHeight": true, "childForceExpandWidth": false, "childForceExpandHeight": false})");
  }
  static Files With(Files screens, int opening) {
    for (auto& [name, text] : screens)
      if (opening) text = opening == 1 ? Growing(text) : opening == 2 ? Turning(text) : Late(text);
    screens.emplace_back("ui/Symbols.prefab",
                         R"({"components": {"ImageFont": {"data": [{"sprite": "icon1.png", "value": "[coin]"}]}}})");
    screens.emplace_back("ui/Other.prefab",
                         R"({"components": {"RectTransform": {}, "Canvas": {"renderMode": 1, "sortingOrder": 50}}})");
    return screens;
  }
  ListUI* List() const {
    Frame* frame = UI::GetFrame(name_);
    return frame ? static_cast<ListUI*>(frame->LogicHandler()) : nullptr;
  }
  std::shared_ptr<Row> New() {
    const int kind = Below(2), length = 20 + Below(6) * 10;
    static constexpr const char* kSized[] = {"Few", "Steps", "Mails", "Chat", "Rows", "Fits"};
    const bool nothing =
        !Below(5) && Gap() == 0 && std::ranges::any_of(kSized, [this](const char* list) { return name_.starts_with(list); });
    return std::make_shared<Row>(Row{names_++, kind, Letters() || Shelves() ? -1 : nothing ? 0 : length});
  }
  bool Letters() const { return name_.starts_with("Letters"); }
  float Gap() const { return name_.find("Apart") == string::npos ? 0 : 23; }  // the most that lies between two rows
  bool Shelves() const { return name_.starts_with("Shelves"); }
  template <class Do>
  void EachLetter(const Do& run) {
    if (Letters()) EachItem(run);
  }
  template <class Do>
  void EachItem(const Do& run) {
    if (!List()) return;
    for (auto* text : List()->List().gameObject->GetComponentsInChildren<host::Text>())
      if (auto item =
              std::dynamic_pointer_cast<Item>(VlkGuiExtensions::ToGameUIComponent(text->transform()->Parent()->gameObject())))
        run(*item);
  }
  string Misstocked() {
    string wrong;
    EachItem([&](Item& item) { wrong += item.shelf->Wrong(*item.gameObject); });
    return wrong;
  }
  static string Translated(const string& key) {
    const int name = std::atoi(key.c_str() + key.find_first_of("0123456789"));
    string text = Format("{0} {1}", language, name);
    for (int i = name * (language == "Main" ? 7 : 11) % 13; i > 0; --i) text += " and so on";
    return key[0] == 'n' ? text + Format(" [coin] <a href={0}>{0}</a>", name) : text;
  }
  void Close() {
    frames.RemoveModalNoDestroy(name_);  // it may have opened the other
    UI::HideAllFrames(true), Settle();
  }
  Lines Look(int place) {
    for (int i = 0; i < 5; ++i) List()->Place(place), Run(0.2f);  // rows may tell their lengths only in view
    host::EventSystem::Current()->SetSelected(nullptr);
    ToFirstPage();
    EachLetter([](Item& letter) { letter.Rest(); });
    if (Letters()) List()->Scroll().Content()->AnchoredPosition(List()->Scroll().Content()->AnchoredPosition() + Vec2(0, 3));
    Run(0.5f), Tell("rows{0}", Listed());
    return Picture(*List()->Canvas());
  }

  template <auto What, class... Args>
  void Command(Args... args) {
    if (ListUI* list = List()) (list->*What)(args...);
    unsettled_ = std::max(unsettled_, 1);
  }
  // A chat stays where it is while rows come and go above it.
  template <auto What>
  void CommandOf(int place, const Row* next) {
    const bool above = place == 0 && List() && !List()->Whole() && !places_.empty() && next && !places_.contains(next->name);
    const int before = unsettled_;
    Command<What>(place);
    if (above) unsettled_ = before;
  }
  void Take(Step step) {
    const int count = int(rows.size()), at = Below(count + 1);
    switch (step) {
      case Step::Fill:
        rows.clear();
        for (int i = Below(2) ? Below(60) : Below(5); i > 0; --i) rows.push_back(New());
        return Tell("{0} new rows", rows.size()), Command<&ListUI::Fill>();
      case Step::Add: {
        const int place = Any({0, at, count});
        rows.insert(rows.begin() + place, New());
        return Tell("row {0}, {1} long, at {2}", rows[size_t(place)]->name, rows[size_t(place)]->length, place),
               CommandOf<&ListUI::Added>(place, count > 0 && place == 0 ? rows[1].get() : nullptr);
      }
      case Step::Remove: {
        if (rows.empty()) return;
        const int place = Any({0, at % count, count - 1});
        const bool slowly = Below(2);
        Tell("without row {0} at {1}{2}", rows[size_t(place)]->name, place, slowly ? ", slowly" : "");
        auto gone = [this, row = rows[size_t(place)]] {
          Tell("- row {0} has left", row->name), std::erase(rows, row);
          if (!List()->Recycles()) Command<&ListUI::Fill>();
        };
        if (slowly && List() && List()->RemoveSlowly(place, gone)) return void(unsettled_ = 25);
        const auto row = rows[size_t(place)];
        return void(rows.erase(rows.begin() + place)), CommandOf<&ListUI::Removed>(place, row.get());
      }
      case Step::Change: {
        if (rows.empty()) return;
        const int before = rows[size_t(at % count)]->name;
        rows[size_t(at % count)] = New();
        if (written_.contains(before)) written_.insert(rows[size_t(at % count)]->name);  // the same row, told anew
        return Tell("row {0}, {1} long, instead at {2}", rows[size_t(at % count)]->name, rows[size_t(at % count)]->length,
                    at % count),
               Command<&ListUI::Changed>(at % count);
      }
      case Step::Fold: {
        if (rows.empty()) return;
        Row& row = *rows[size_t(at % count)];
        row.open = !row.open, row.length = row.length < 0 ? -1 : 90 - row.length;
        return Tell("row {0} folds or unfolds, {1} long", row.name, row.length), Command<&ListUI::Folded>(at % count);
      }
      case Step::More: return Tell("more at the ends"), void(more_ = 10);
      case Step::Scroll: return Tell("scroll to {0}", at), glides_ = int(kGlide * 32) + 2, Command<&ListUI::ScrollTo>(at);
      case Step::Within: {
        const Step then = Any(kData);
        Tell("when a row shows next, step {0}", int(then));
        return void(whenOneShows = [this, then] { Tell("- it shows:"), Take(then), ++unsettled_; });
      }
      case Step::Tap: {
        if (finger_ || !Showing()) return;
        const auto seen = Rows();
        if (seen.empty()) return;
        at_ = seen[size_t(Below(int(seen.size())))].middle;
        Tell("tap {0}, {1}", at_.x, at_.y), then_ = Any(kData), Tap(at_);
        return;
      }
      case Step::Press:
        if (std::exchange(finger_, true)) return;
        strayed_ = false, lead_ = nullptr, ++press_;
        at_ = Vec2(Below(300), Below(260));
        if (auto* bar = Showing() && List()->Runs() ? List()->Scroll().VerticalScrollbar() : nullptr; bar && !Below(4))
          onBar_ = true, at_ = Middle(bar->gameObject()) + Vec2(0, Below(160) - 80);
        return Tell("press {0}, {1}", at_.x, at_.y), Move(host::TouchPhase::Began);
      case Step::Move: {
        if (!finger_) return;
        const Vec2 by(Below(200) - 100, Below(200) - 100);
        return Tell("move to {0}, {1}", at_.x + by.x, at_.y + by.y), Drag(by);
      }
      case Step::Release:
        if (!std::exchange(finger_, false)) return;
        strayed_ = onBar_ = false;
        return Tell("let go"), Move(host::TouchPhase::Ended);
      case Step::Wheel: {
        const float notches = Any({-3.0f, -1.0f, 1.0f, 3.0f});
        host::Input::SendMouseMove({100, 100}), host::Input::SendScroll({0, notches});
        return Tell("wheel {0}", notches), wheeled_ = true, Frames(1);
      }
      case Step::Wait: {
        const int frames = Below(20);
        return Tell("wait {0} frames", frames), Frames(frames);
      }
      case Step::Load: return Tell("load"), Load();
      case Step::Hide: {
        if (!List()) return;
        const bool show = !List()->List().Visible();
        Tell(show ? "show the list" : "hide the list"), List()->List().Visible(show);
        return show ? Command<&ListUI::Fill>() : void();
      }
      case Step::Sleep: {
        const float seconds = Below(2) ? 17 : 33;  // a closed screen goes to sleep, or for good
        return Tell("wait {0} s", seconds), Run(seconds, 0.5f);
      }
      case Step::Open:
        if (UI::IsVisible(name_)) return;
        return Tell("open"), UI::ShowUI(name_), void(unsettled_ = std::max(unsettled_, 1));
      case Step::Close: return Tell("close"), strayed_ |= finger_, places_.clear(), UI::HideUI(name_);
      case Step::Other:
        strayed_ |= finger_, places_.clear();
        if (UI::IsVisible(kOther)) return Tell("close the other"), UI::HideUI(kOther);
        if (List() && Below(2)) return Tell("open another in its place"), List()->ShowFrameByPanel(kOther);
        return Tell("open another"), void(UI::ShowUI(kOther));
      case Step::Clean: return Tell("destroy what is closed"), UI::DestroyAllHiddenFrames();
      case Step::Hitch: Tell("a slow frame"), glides_ += 2; return Run(0, 0.3f), Watch();
      case Step::Unfold:
        if (!Showing() || !Letters()) return;
        for (const Seen& row : Rows())
          if (row.from >= 0 && row.from < 200) unfolds_ = row.name, unfolded_ = 20;
        return Tell("row {0} unfolds slowly", unfolds_);
      case Step::Pane:
        fold_ = Any({0.0f, 0.0f, 0.5f, 0.9f, 1.0f});
        return Tell("the pane around it folds to {0}", 1 - fold_), Frames(Below(12));
      case Step::Refresh: return finger_ || !Showing() || whenOneShows || more_ > 0 ? void() : TapRefreshed();
      case Step::Write: return finger_ || !Showing() ? void() : Write();
      case Step::Restart: strayed_ |= finger_, written_.clear(); return Tell("restart the game"), frames.Dispose();
      case Step::Language:
        language = Below(2) ? "Main" : "Other";
        Tell("language {0}", language), unsettled_ = std::max(unsettled_, 1);
        return Externals::OnLanguageChanged(), frames.OnLanguageChanged();
      case Step::Window: return TurnWindow(), strayed_ |= finger_, void(unsettled_ = std::max(unsettled_, 1));
    }
  }
  void Tapped(int name) { tapped_ = name, Tell("- row {0} is tapped:", name), Take(then_); }
  void Linked(int name) {
    if (name < 0) wrong_ += "  another row's link\n";
    Tell("- a link in row {0} is tapped", name);
  }
  // Once for each finger.
  void Pulled(bool atEnd) {
    Tell("- pulled at the {0}", atEnd ? "end" : "start");
    if (std::exchange(pulledBy_[atEnd], press_) == press_) wrong_ += "  pulled twice\n";
    ++told_;
    Reached(atEnd);
  }
  void Reached(bool atEnd) {
    if (more_ == 0) return;
    const int place = atEnd ? int(rows.size()) : 0;
    --more_, rows.insert(rows.begin() + place, New());
    Tell("- an end is reached: row {0} at {1}", rows[size_t(place)]->name, place), Command<&ListUI::Added>(place), ++unsettled_;
  }
  // The list is shown anew under the finger: where the row stays, it is tapped all the same.
  void TapRefreshed() {
    auto row = [this](int name) {
      const auto seen = Rows();
      const auto found = std::ranges::find(seen, name, &Seen::name);
      return found == seen.end() ? Seen{-1, 0, 0, 0, {0, 0}} : *found;
    };
    Settle();
    if (!Showing()) return;
    const auto seen = Rows();
    if (name_ == "Tree.prefab" || !List()->Runs() || seen.empty() || !wrong_.empty()) return;
    if (std::ranges::count(rows, 0, &Row::length)) return;  // until it is shown, it may take another one's node
    const Seen one = seen[size_t(Below(int(seen.size())))];
    std::vector<host::RaycastResult> hits;
    host::EventSystem::RaycastAll(one.middle, hits);
    auto* item = hits.empty() ? nullptr : host::EventSystem::HandlerOf<host::IPointerClickHandler>(hits[0].gameObject.get());
    if (!item || !item->transform()->Find("Text") ||
        std::atoi(item->transform()->Find("Text")->GetComponent<host::Text>()->text().c_str()) != one.name)
      return;
    Tell("tap row {0} as the list is shown anew", one.name), then_ = Step::Load, tapped_ = -1;
    Touch(host::TouchPhase::Began, one.middle), List()->Fill(), Run(0);
    const bool stays = glm::distance(row(one.name).middle, one.middle) < 5;
    Touch(host::TouchPhase::Ended, one.middle);
    if (!Showing() || UI::IsVisible(kOther)) return;
    if (stays && tapped_ != one.name) wrong_ += Format("  row {0} was tapped, not {1}\n", tapped_, one.name);
    unsettled_ = std::max(unsettled_, 1);
  }
  // Into a row's field. What is written may never get into another one's.
  void Write() {
    Frames(1);
    std::vector<Item*> letters;  // whose fields can be touched
    EachLetter([&](Item& letter) {
      std::vector<host::RaycastResult> hits;
      host::EventSystem::RaycastAll(Middle(letter.field->gameObject), hits);
      if (!hits.empty() && hits[0].gameObject == letter.field->gameObject) letters.push_back(&letter);
    });
    if (letters.empty()) return;
    Item& letter = *letters[size_t(Below(int(letters.size())))];
    Tell("write into row {0}", letter.name), written_.insert(letter.name), Tap(at_ = Middle(letter.field->gameObject));
    host::Input::SendText("7"), Frames(1);
    if (Maybe()) Take(Step::Wheel);
  }
  string Miswritten() {
    string wrong;
    EachLetter([&](Item& letter) {
      if (!written_.contains(letter.name) && !letter.field->Text().empty())
        wrong = Format("row {0} holds another one's words ", letter.name);
    });
    return wrong;
  }
  void FoldPane() {
    host::Transform* root = List() ? List()->Root()->transform() : nullptr;
    host::Transform* pane = root ? root->Find("Safe/Book") ? root->Find("Safe/Book") : root->Find("Safe/View") : nullptr;
    if (!pane) return;
    strayed_ |= finger_ && folded_ != fold_;  // it may have pulled further than there is room then
    unsettled_ = std::max(unsettled_, int(folded_ != fold_ && name_ == "Twins.prefab"));  // they keep to their ends
    folded_ += std::clamp(fold_ - folded_, -0.125f, 0.125f);
    RectTransform* rect = pane->rectTransform();
    if (auto* wish = pane->GetComponent<host::LayoutElement>()) return wish->PreferredHeight(270 * (1 - folded_));
    rect->OffsetMin({0, folded_ * pane->Parent()->rectTransform()->Size().y * (rect->AnchorMax() - rect->AnchorMin()).y});
  }
  // And folds again.
  void Unfold() {
    FoldPane();
    if (unfolded_ == 0) return void(unfolds_ = -1);
    const int further = std::min(unfolded_ - 1, 20 - unfolded_) * 15;
    --unfolded_, EachLetter([&](Item& letter) { letter.name == unfolds_ ? letter.Unfold(further) : void(); });
  }
  void Move(host::TouchPhase phase) { wheeled_ |= onBar_, Unfold(), Touch(phase, at_), Watch(); }
  void Drag(Vec2 by) {
    at_ += by, pushed_ += by * std::max(800.0f / float(host::Screen::Width()), 600.0f / float(host::Screen::Height()));
    Move(host::TouchPhase::Moved);
  }
  void ToFirstPage() {
    if (auto* book = List()->Root()->GetComponentInChildren<ScrollPage>(); book && name_ != "Pages.prefab") book->ResetToStart();
  }
  // A jump to a row ends there, and from there a finger takes the list slowly to others and beyond its start.
  void GoBack(int row) {
    ListUI& list = *List();
    ToFirstPage(), Tell("to row {0}", row), list.Place(row), unsettled_ = 5, Frames(6);
    const auto seen = Rows();
    const float end = list.Scroll().rectTransform()->Size()[list.Axis()];
    const bool there = std::ranges::any_of(seen, [&](const Seen& one) { return IndexOf(one) == row && std::abs(one.from) < 1.5f; });
    if (!list.Steady() && list.Shows(*rows[size_t(row)]) && !there &&
        (seen.empty() || (std::abs(seen.back().to - end) > 4 + Gap() && (seen[0].from < -1.5f || seen.back().to > end))))
      wrong_ += "  the jump ends elsewhere:" + Listed() + "\n";
    DragSlowly(12, 12);
    list.ScrollTo(row), unsettled_ = 2, glides_ = int(kGlide * 32) + 2, Frames(3), DragSlowly(-12, 25);
    list.Place(0), unsettled_ = 5, Frames(6), told_ = 0, DragSlowly(12, 15);
    if (wrong_.empty() && list.Tells() && told_ != 1) wrong_ += Format("  the pull was told {0} times\n", told_);
    list.Place(0), unsettled_ = 5, Frames(6), DragSlowly(-20, 15), DragSlowly(60, 4, 0.3f);
  }
  // From an area of their own, where rows have one.
  void DragSlowly(float back, int moves, float lastFrame = 0.03f) {
    ListUI& list = *List();
    at_ = {100, 100};
    for (auto* area : list.List().gameObject->GetComponentsInChildren<host::ScrollRect>())
      if (const Vec2 middle = Middle(area->gameObject()); middle.y > 10 && middle.y < 250) at_ = {100, middle.y};
    finger_ = true, strayed_ = false, lead_ = nullptr, ++press_;
    Move(host::TouchPhase::Began);
    const Vec2 way = list.Axis() ? Vec2(0, -back) : Vec2(back, 0);
    for (int i = 0; i < moves && wrong_.empty(); ++i) Drag(list.Backwards() ? -way : way);
    glides_ = lastFrame > 0.1f ? 40 : 0, caught_ = false;
    finger_ = false, host::Input::SendTouch(0, host::TouchPhase::Ended, at_), Run(0, lastFrame), Watch(), Frames(3), Settle();
  }
  void Frames(int count) {
    while (count-- > 0 && wrong_.empty()) {
      // By keys, or by an input method, which composes it first.
      if (!written_.empty()) Maybe() ? host::Input::SendText("7") : host::Input::SendComposing(Maybe() ? "7" : "");
      Unfold(), Run(0), Watch();
    }
  }

  // A row that shows, and where it lies in the view: from its start, along the list and across.
  struct Seen {
    int name;
    float from, to, across;
    Vec2 middle;  // on the screen
  };
  std::vector<Seen> Rows() {
    std::vector<Seen> seen;
    ListUI& list = *List();
    const int axis = list.Runs() ? list.Axis() : 0;
    const RectTransform& view =
        list.Runs() ? *list.Scroll().rectTransform() : *list.Root()->transform()->Find("Safe/View")->rectTransform();
    for (auto* text : list.List().gameObject->GetComponentsInChildren<host::Text>()) {
      if (text->Name() != "Text") continue;
      const host::Rect box = text->transform()->Parent()->rectTransform()->RectIn(view);
      Vec2 from(box.x - view.Rect().x, view.Rect().yMax() - box.yMax());
      if (list.Backwards()) from[axis] = (axis ? box.y - view.Rect().y : view.Rect().xMax() - box.xMax());
      seen.push_back({std::atoi(text->text().c_str()), from[axis], from[axis] + (axis ? box.height : box.width), from[1 - axis],
                      Middle(text->transform()->Parent()->gameObject())});
    }
    std::ranges::sort(seen, {}, [](const Seen& row) { return std::tuple(std::round(row.from), row.across, row.to); });
    return seen;
  }
  static int IndexOf(const Seen& row) { return int(std::ranges::find(rows, row.name, &Row::name) - rows.begin()); }
  bool Showing() const { return UI::IsVisible(name_) && List() && List()->List().VisibleInHierarchy(); }
  void Watch(bool atRest = false) {
    if (!Showing()) return void((unsettled_ = 0, strayed_ |= finger_, frame_ = 0));
    string wrong = List()->Wrong(atRest) + Unled() + (Letters() ? Misread() + Miswritten() : "") + (Shelves() ? Misstocked() : "") +
                   (atRest ? Barred() : "");
    if (List()->Runs())
      for (const string& one : {Jump(), Misplaced()}) wrong += one;  // both also remember this frame
    if (unsettled_ > 0) return void(--unsettled_);
    if (!wrong.empty()) wrong_ = Format("  {0}:{1}, of {2}\n", wrong, Listed(), rows.size());
  }
  // Of areas that lie in each other the same follows the finger from its first move to its last.
  string Unled() {
    host::ScrollRect* leader = nullptr;
    for (auto* area : List()->Root()->GetComponentsInChildren<host::ScrollRect>())
      if (area->IsDragging() && std::exchange(leader, area)) return "two areas dragged ";
    const bool lost = finger_ && !strayed_ && lead_ && lead_->ActiveAndEnabled() && leader != lead_;
    lead_ = leader;
    return lost ? "the finger is lost " : "";
  }
  // Texts are whole, and in the language that holds.
  string Misread() {
    for (auto* text : List()->List().gameObject->GetComponentsInChildren<host::Text>()) {
      if (text->Name() != "Words" && text->Name() != "Note") continue;
      if (!text->text().starts_with(language)) return "text in another language ";
      const auto& shown = text->Generator();
      if (text->Font() && shown.VisibleCharacters() + 1 < int(shown.Characters().size())) return "text is cut ";
    }
    return "";
  }
  string Barred() {
    host::ScrollRect* area = List()->Runs() && List()->Whole() ? &List()->Scroll() : nullptr;
    host::Scrollbar* bar = area ? area->VerticalScrollbar() : nullptr;
    if (!bar) return "";
    const float view = area->rectTransform()->Size().y, part = std::min(view / area->Content()->Size().y, 1.0f);
    if (std::abs(bar->Size() - part) > 0.001f) return Format("bar of {0} for {1} ", bar->Size(), part);
    return part < 1 && std::abs(bar->Value() - std::clamp(area->VerticalNormalizedPosition(), 0.0f, 1.0f)) > 0.001f
               ? "bar is elsewhere "
               : "";
  }
  // Nothing moves but by the finger, or by its own speed.
  string Jump() {
    ListUI& list = *List();
    const int axis = list.Axis();
    const float sign = (axis == 0) == list.Backwards() ? -1.0f : 1.0f, finger = std::exchange(pushed_, Vec2(0))[axis] * sign,
                speed = list.Scroll().Velocity()[axis] * sign / 32 * 1.5f * !list.Scroll().IsDragging(),
                earlier = std::exchange(speed_, list.Scroll().Velocity()[axis] * sign / 32 * 1.5f) * !list.Scroll().IsDragging();
    const float most = std::exchange(wheeled_, false) ? 800 : 4, least = std::min({0.0f, finger, speed, earlier}) - most,
                furthest = std::max({0.0f, finger, speed, earlier}) + most;
    const auto before = std::exchange(places_, {});
    for (const Seen& row : Rows()) places_[row.name] = row.from;
    const bool next = host::Clock::FrameCount() == std::exchange(frame_, host::Clock::FrameCount() + 1);
    // One that had all its rows out of sight, as it has fewer now, may come back at once.
    const bool wasSeen = std::ranges::any_of(before, [](const auto& row) { return row.second > -90; });
    // What glides to a place lets itself be caught.
    const bool glides = glides_ > 0 && glides_-- && !(std::exchange(caught_, list.Scroll().IsDragging()) && caught_);
    if (!next || !wasSeen || strayed_ || glides || list.Glides()) return "";
    if (list.Scroll().rectTransform()->Size().y < 70) return "";  // folded away, with no room for a row
    if (unfolds_ >= 0) return "";                                 // perhaps one that has left the view by now
    // Where rows tell their lengths only in view, the first one there holds still.
    auto first = [](const auto& one) { return one.second < 0 ? INFINITY : one.second; };
    const auto held = std::ranges::min_element(before, {}, first);
    for (const auto& [name, place] : places_)
      if (auto was = before.find(name); was != before.end() && (place - was->second < least || place - was->second > furthest) &&
                                        ((list.Steady() && !Letters()) || was == held))
        return Format("jump of {0} by {1} ", name, place - was->second);
    return "";
  }
  // The rows in view are there, in order and side by side.
  string Misplaced() {
    ListUI& list = *List();
    const int axis = list.Axis();
    const host::Rect view = list.Scroll().rectTransform()->Rect(),
                     content = list.Scroll().Content()->RectIn(*list.Scroll().rectTransform());
    if (view.height < 10) return "";  // folded away
    const float start = list.Backwards() ? axis ? content.y - view.y : view.xMax() - content.xMax()
                        : axis ? view.yMax() - content.yMax()
                                         : content.x - view.x,
                length = axis ? content.height : content.width, end = axis ? view.height : view.width;
    constexpr float hair = 0.1f;
    const auto seen = Rows();
    std::vector<int> names;
    for (const auto& row : rows)
      if (list.Shows(*row)) names.push_back(row->name);
    auto indexOf = [&](const Seen& row) { return std::ranges::find(names, row.name) - names.begin(); };
    for (size_t i = 1; i < seen.size(); ++i) {
      if (indexOf(seen[i]) != indexOf(seen[i - 1]) + 1) return "order";
      if (const float gap = seen[i].from - seen[i - 1].to; gap < -0.1f || gap > Gap() + 0.1f)
        if (std::abs(seen[i].from - seen[i - 1].from) > 0.1f) return "gap";
    }
    // Some more than are in view may be left of a larger view.
    if (list.Recycles() && start <= 0 && start + length >= end)
      for (const Seen& row : seen)
        if (row.to < -700 - hair || row.from > end + 700 + hair) return "more than needed";
    if (!list.Complete() || names.empty()) return "";
    const float from = list.Whole() ? std::max(0.0f, start) + hair : hair,
                to = list.Whole() ? std::min(end, start + length) - hair : end - hair;
    if (length >= end && (start > end || start + length < 0) && end > 70) return "out of sight";
    if (seen.empty()) return from + Gap() < to ? "nothing" : "";
    if (seen.back().to > start + length + hair) return "beyond the end";
    if (indexOf(seen[0]) > 0 && seen[0].from > from + Gap()) return "start";
    return indexOf(seen.back()) + 1 < int(names.size()) && seen.back().to < to - Gap() ? "end" : "";
  }
  string Listed() {
    string all;
    for (const Seen& row : Rows()) all += Format(" {0} at {1:F1} to {2:F1}", IndexOf(row), row.from, row.to);
    return all;
  }

  const int seed_;
  string name_, wrong_;
  int names_ = 0, more_ = 0;               // rows that come when a chat's end is reached
  bool finger_ = false, strayed_ = false;  // the screen was closed or turned under it
  Step then_ = Step::Wait;                 // what a tap leads to
  int unsettled_ = 0;                      // frames in which a change may not show yet
  Vec2 pushed_{0};                         // how far the finger has moved since the last frame
  bool wheeled_ = false, onBar_ = false;
  int glides_ = 0;                   // frames in which it may still be on its way to a row
  int unfolds_ = -1, unfolded_ = 0;  // a row, and for how many frames yet
  bool caught_ = false;              // on that way
  float fold_ = 0, folded_ = 0;      // how much of the pane shall be folded, and is
  int tapped_ = -1;                  // the last row
  std::set<int> written_;            // rows with something in their fields
  // Of the last frame.
  float speed_ = 0;                               // of the content
  int frame_ = 0, press_ = 0, pulledBy_[2] = {};  // which finger
  int told_ = 0;                                  // of pulls
  Ref<host::ScrollRect> lead_;                    // that follows it
  std::map<int, float> places_;                   // of the rows
  Vec2 at_{0};
};

}  // namespace

int main(int count, char** words) { return PlayHistories<History>(count, words, kLength); }
