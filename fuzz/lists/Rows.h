#pragma once
// The rows that lists show, and how each looks: a plain one, a letter that changes its length by itself, or one with a list of its own.
#include "host/canvas/LayoutElement.h"
#include "host/canvas/ScrollRect.h"
#include "host/canvas/Text.h"
#include "ui/framework/controls/GameCountDown.h"
#include "ui/framework/controls/GameImage.h"
#include "ui/framework/controls/GameInputField.h"
#include "ui/framework/controls/GameProgressBar.h"
#include "ui/framework/controls/GameTextScroll.h"
#include "ui/framework/lists/GameTileLoop.h"
#include "ui/widgets/lists/GameListLoop.h"

namespace Lists {

using namespace VlkGame;
using host::Format, host::GameObject, host::RectTransform, host::Vec2;
using SlgGame::GameListLoop;
using std::string;

struct Row {
  int name, kind, length;  // a name is never used twice; some have nothing to show, and a letter is as long as what it holds
  bool open = true;        // of a branch in a tree, or a letter
};
inline std::vector<std::shared_ptr<Row>> rows;
inline string language;
inline constexpr float kGlide = 0.4f;  // seconds
inline Func<void> whenOneShows;        // once, from within the list's own callback
inline Func<void, int> tapped;         // with the row's name
inline Func<void, int> linked;         // a link in a letter
inline Func<void, bool> reached;       // the start or the end of a chat
inline Func<void, bool> pulled;        // a list beyond its start or end

// A row's own list, which goes the same way, or across.
class Shelf {
 public:
  explicit Shelf(GameUIComponent& row) {
    tiles = row.TryMake<GameTileLoop>("Goods:Tiles");
    list = row.TryMake<GameListLoop>("Goods:Rows");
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
    if (tiles) {
      tiles->EnsureSize<GameUIComponent>(Count());
      other ? tiles->ScrollToIndex(0) : void();
    }
    if (list) {
      list->Clear();
      list->AddItem(0, Count());
      other ? list->ScrollToBegin() : void();
    }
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
    GameTextComponent::OnInit();
    AddClickCallBack({this, &Item::Tapped});
    if (gameObject->transform()->Find("Goods")) shelf = std::make_unique<Shelf>(*this);
    icon = Make<GameImage>("Icon");
    words = TryMake<GameLabel>("Words");
    note = TryMake<GameRichText>("Note");
    if (!words) return;
    more = TryMake<GameUIComponent>("More");
    strip = TryMake<GameUIComponent>("Strip");
    news = TryMake<GameTextScroll>("News");
    bar = TryMake<GameProgressBar>("Bar");
    time = TryMake<GameCountDown>("Time");
    field = TryMake<GameInputField>("Field");
    note->OnClickAction({{this, [this](const string& link) { linked(link == std::to_string(name) ? name : -1); }}});
  }
  void Show(const Row& row) {
    const bool other = std::exchange(name, row.name) != row.name;
    Text(std::to_string(name));
    icon->Sprite(Format("icon{0}", name % 3));
    for (host::Transform* part : gameObject->transform()->Children()) part->gameObject()->SetActive(row.length != 0);
    if (words) ShowLetter(row, other);
    if (shelf) shelf->Show(name);
    if (auto now = std::exchange(whenOneShows, nullptr)) now();
  }
  void ShowLetter(const Row& row, bool other) {
    words->SetLanguageKey(Format("words{0}", name));
    note->SetLanguageKey(Format("note{0}", name));
    more->Visible(row.open);
    Unfold(0);
    if (!other) return;
    strip->GetComponent<host::ScrollRect>()->HorizontalNormalizedPosition(0);
    field->SetTextWithoutNotify("");
    bar->SetValueWithoutNotify(0);
    bar->TweenValueWithTime(1, 0.5f, nullptr, 0, {});
    time->StartRun(name % 5, ECountDownOpt::SecondValid);
    news->SetLanguageKey(Format("news{0}", name));
    news->StartRun(1, 200);
  }
  // What it shows then doesn't depend on its past.
  void Rest() {
    Unfold(0);
    bar->StopTween();
    bar->Value(1);
    news->Stop();
    time->StopAndSetText("over");
    strip->GetComponent<host::ScrollRect>()->HorizontalNormalizedPosition(0);
    field->SetTextWithoutNotify("");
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

}  // namespace Lists
