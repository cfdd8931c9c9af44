/*
 * Fills a long list, a tree and a bag, all with Entry as their control. The long list and numbers_
 * must keep step: AddEntries appends to both, Remove takes from both, and the index that ShowEntry
 * gets is a position in numbers_. Controls are used again for other entries, so the show methods
 * write what differs each time but add their click handler only once.
 */
#include "sample/hotfix/widgets/Gallery.h"
#include "ui/framework/controls/GameButton.h"
#include "ui/framework/controls/GameImage.h"
#include "ui/framework/lists/GameUIContainer.h"
#include "ui/framework/media/GameUIEffect.h"
#include "ui/widgets/layout/GridLayoutGroups.h"
#include "ui/widgets/lists/GameUITree.h"

using namespace VlkGame;

namespace SlgGame::Hotfix {
namespace {

constexpr const char* Treasures[] = {"coin", "gem", "shield", "potion", "sword", "star"};
// Starts over after six names: number 8 gives 8 % 6 = 2, a shield. Numbers are expected from 0 up.
const char* TreasureOf(int number) { return Treasures[size_t(number) % std::size(Treasures)]; }

// One type for templates that differ: TryMake leaves a part null where the template lacks it, so
// such a part has to be tested before use.
struct Entry : GameUITreeComponent {
  void OnInit() override {
    text = TryMake<GameLabel>("Text");
    icon = TryMake<GameImage>("Icon");
    glitter = TryMake<GameUIComponent>("Glitter");
    if ((shine = TryMake<GameUIEffect>("Shine"))) {
      shine->Maskable(true);
      shine->PrefabName("UIGlitter.prefab");
    }
  }
  Ptr<GameLabel> text;
  Ptr<GameImage> icon;
  Ptr<GameUIComponent> glitter;
  Ptr<GameUIEffect> shine;
  // What the control shows at present. The click handler reads it at the tap and not when it was
  // added.
  int number = 0;
  // Set once the click handler is added, or each reuse would add another and one tap would act
  // several times.
  bool hears = false;
};

class ListsPage : public GalleryPage {
 public:
  void OnInit() override {
    GalleryPage::OnInit();
    GameListLoop::CallBack show{this, &ListsPage::ShowEntry};
    // One maker and one callback for each of the three kinds, in the order of Kind.
    list_->SetUICallBack({3, GameListLoop::Control<Entry>}, {3, show});
    // A pull beyond the end adds a whole shelf of 20. At the start the count is 0, which adds
    // nothing and just tells the size again.
    list_->SetOverDrag({this, [this](bool atEnd) { AddEntries(atEnd ? ShelfSize : 0); }}, 60);
    AddEntries(10'000);
    PlantTree();
    for (int i = 0; i < 16; ++i) {
      auto cell = bag_->AddChild<Entry>();
      cell->icon->Sprite(Format("treasure_{0}", TreasureOf(i)));
      cell->AddClickCallBack({this, [this, i](GameObject*) { ShowTip(i); }});
    }
    ShowTip(1);
  }
  void OnShow(const std::any& param) override {
    GalleryPage::OnShow(param);
    list_->RefreshNow();  // effects hide with their screen
  }

 protected:
  void Controllers(UIControllerList& ui) override {
    ui("Page:Long:Scroll:View:Content", list_);
    ui("Page:Tree:Scroll:View:Content", tree_);
    ui("Page:Bag:Cells", bag_);
    ui("Page:Bag:Cells:Tip:Text", tip_);
    ui("Page:Long:End", end_, {this, [this](GameObject*) { list_->ScrollToEnd(); }});
  }

 private:
  enum Kind { Header, Row, Cell };
  static constexpr int ShelfSize = 20, BagColumns = 4;
  static constexpr float BagStep = 133, TipGap = 152;

  // A shelf is a header, four rows and three rows of cells.
  void AddEntries(int count) {
    // made_ only rises, even after a removal, so no number comes twice and numbers_ stays sorted,
    // as Remove needs it.
    for (; count > 0; --count, ++made_) {
      // Before AddItem, so that ShowEntry finds the number even if the list asks for it at once.
      numbers_.push_back(made_);
      // The remainder by 20 decides: 0 is the header, 1 to 4 are rows, and 5 to 19 are the fifteen
      // cells. No. 43 leaves 3 and is a row.
      list_->AddItem(made_ % ShelfSize == 0 ? Header : made_ % ShelfSize < 5 ? Row : Cell);
    }
    Say(Format("The list has {0:N0} entries", numbers_.size()));
  }

  void ShowEntry(GameUIComponent* control, int index, int kind) {
    auto& entry = static_cast<Entry&>(*control);
    // Index and number part ways after a removal: once No. 5 is gone, index 5 shows No. 6.
    int number = entry.number = numbers_[size_t(index)];
    // Headers return here, as they have no treasure and can't be removed by a tap. No. 40 opens
    // shelf 40 / 20 + 1 = 3.
    if (kind == Header) return entry.text->Text(Format("Shelf {0}", number / ShelfSize + 1));
    entry.text->Text(Format(kind == Row ? "No. {0}: a fine {1}" : "No. {0}", number, TreasureOf(number)));
    entry.icon->Sprite(Format("treasure_{0}", TreasureOf(number)));
    const bool rare = number % 3 == 0;
    // Switched off as well as on, or a control that showed a rare entry before would go on
    // glittering.
    if (entry.glitter) entry.glitter->Visible(rare);
    if (entry.shine) entry.shine->Visible(rare);
    if (!std::exchange(entry.hears, true)) entry.AddClickCallBack({this, [this, &entry](GameObject*) { Remove(entry.number); }});
  }

  void Remove(int number) {
    // Runs as the list's callback and not right away, so the numbers don't shift under the list
    // while the entry still moves out.
    auto removed = [this, number] {
      std::erase(numbers_, number);
      Say(Format("No. {0} is gone", number));
    };
    // The numbers are sorted, so a binary search gives the index: in 0, 1, 3, 4 the number 3 is at
    // 2.
    list_->RemoveItemWithTween(int(std::ranges::lower_bound(numbers_, number) - numbers_.begin()), {this, removed});
  }

  // Makes 4 arms, 12 ranks and 24 companies. The depth, 0 to 2, is passed with each node and picks
  // among the three callbacks. The names are std::string on purpose: ShowNode casts UserData to
  // that very type, and any_cast throws for another.
  void PlantTree() {
    tree_->SetNodeUICallBack({3, GameListLoop::Control<Entry>}, {3, GameUITree::CallBack{this, &ListsPage::ShowNode}});
    for (std::string arm : {"Infantry", "Archers", "Riders", "Siege engines"}) {
      auto branch = tree_->AddNode({}, 0, arm);
      for (std::string rank : {"Recruits", "Veterans", "Guards"}) {
        auto twig = tree_->AddNode(branch, 1, rank);
        for (std::string company : {"First company", "Second company"}) tree_->AddNode(twig, 2, company);
      }
    }
    tree_->SetNodeExpandAndRefresh(tree_->GetFirst(), true);
  }

  void ShowNode(GameUITreeComponent* control, int, int) {
    auto& row = static_cast<Entry&>(*control);
    row.text->Text((row.Node->IsLeaf() ? "•  "
                    : row.Node->Expand ? "▾  "
                                       : "▸  ") +
                   std::any_cast<std::string>(row.Node->UserData));
    // The handler asks the row for its node at the tap, so it opens or closes what the row shows
    // by then.
    if (!std::exchange(row.hears, true))
      row.AddClickCallBack({this, [this, &row](GameObject*) { tree_->SetNodeExpandAndRefresh(row.Node, !row.Node->Expand); }});
  }

  // Opens the tip below the row of the tapped cell. For cell 5 that is 5 / 4 + 1 = 2 rows down:
  // the tip takes index 8, after two full rows, and lies at -266.
  void ShowTip(int cell) {
    auto* grid = bag_->GetComponent<BagTipsGridLayoutGroup>();
    int rowsAbove = cell / BagColumns + 1;
    grid->TipsIndex(rowsAbove * BagColumns);
    grid->CustomHeight(TipGap);
    grid->TipsTransform->AnchoredPosition({0, -BagStep * float(rowsAbove)});
    tip_->Text(Format("<b>A {0}</b>\nIt lies in cell {1} of your bag.", TreasureOf(cell), cell + 1));
  }

  Ptr<GameListLoop> list_;
  Ptr<GameUITree> tree_;
  Ptr<GameUIContainer> bag_;
  Ptr<GameLabel> tip_;
  Ptr<GameButton> end_;
  std::vector<int> numbers_;  // of the entries, rising
  int made_ = 0;
};
GALLERY_PAGE(1, "Lists", ListsPage);

}  // namespace
}  // namespace SlgGame::Hotfix
