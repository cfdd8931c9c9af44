#include <algorithm>

#include "game/TimeMod.h"
#include "localization/Lang.h"
#include "sample/hotfix/town/TownMod.h"
#include "sample/hotfix/world/WorldDots.h"
#include "sample/hotfix/world/WorldMod.h"
#include "ui/framework/UIControllerList.h"
#include "ui/framework/UILogicBase.h"
#include "ui/framework/controls/GameButton.h"
#include "ui/framework/lists/GameTileLoop.h"

using namespace VlkGame;

namespace SlgGame::Hotfix {
namespace {

struct ObjectItem : GameTileItem {
  void Controllers(UIControllerList& ui) override {
    ui("Castle", icons[0]), ui("March", icons[1]), ui("Mine", icons[2]);
    ui("Kind", kind), ui("Owner", owner), ui("Level", level), ui("Distance", distance), ui("Time", time);
  }
  Ptr<GameUIComponent> icons[3];
  Ptr<GameLabel> kind, owner, level, distance, time;
};

}  // namespace

// What lies around the player's castle, the nearest first, in step with the server's clock.
class WorldUI : public UILogicBase {
 public:
  WorldUI() { NeedUpdateByFrame = true; }

  void OnInit() override {
    UILogicBase::OnInit();
    list_->onUpdateItem = {this, &WorldUI::ShowObject};
  }
  void OnShow(const std::any& param) override {
    UILogicBase::OnShow(param);
    constexpr const char* keys[] = {"world_castle", "world_march", "world_mine"};
    for (int i = 0; i < 3; ++i) kinds_[i] = Lang::Get(keys[i]);
    title_->Text(WorldMod::Inst().Server());
    ShowKind(0);
  }
  void Update() override {
    UILogicBase::Update();
    const WorldMod& world = WorldMod::Inst();
    if (!world.Objects().empty()) dots_->SetVerticesDirty();
    uint32_t second = TimeMod::Inst().GetServerTime();
    if (shownSecond_ == second && shownState_ == world.State()) return;
    shownSecond_ = second, shownState_ = world.State();
    ShowHead();
    ShowObjects();
  }

 protected:
  void Controllers(UIControllerList& ui) override {
    ui("Top:Title", title_);
    ui("Top:Time", time_);
    ui("Top:Count", count_);
    ui("Top:Back", back_, {this, [](GameObject*) { WorldMod::Inst().Leave(); }});
    ui("Top:Town", town_, {this, [](GameObject*) { TownMod::Inst().Open(); }});
    for (int i = 0; i < 4; ++i) ui("Tabs:Tab" + std::to_string(i), tabs_[i], {this, &WorldUI::SelectKind});
    ui("List:Content", list_);
    ui("Map:Dots", map_);
    dots_ = map_->GetComponent<WorldDots>();
  }

 private:
  void SelectKind(GameObject* tab) {
    ShowKind(int(std::ranges::find(tabs_, tab, [](auto& one) { return one->gameObject.get(); }) - tabs_));
  }
  // 0 for all.
  void ShowKind(int kind) {
    kind_ = kind;
    for (int i = 0; i < 4; ++i) FindChild(tabs_[i]->gameObject, "Selected")->SetActive(i == kind);
    ShowHead();
    ShowObjects();
    list_->ScrollToIndex(0);
  }

  void ShowHead() {
    const WorldMod& world = WorldMod::Inst();
    if (world.State() == WorldMod::Link::Connecting) count_->SetLanguageKey("world_connecting");
    else if (world.State() == WorldMod::Link::Lost) count_->SetLanguageKey("world_lost");
    else count_->SetLanguageParams("world_count", world.Objects().size());
    host::Date date = TimeMod::Inst().GetServerUtcTime();
    time_->Text(TimeMod::Inst().HasSyncServerTime ? host::Format("{0:D2}:{1:D2}:{2:D2}", date.hour, date.minute, date.second)
                                                  : "--:--:--");
  }

  void ShowObjects() {
    const WorldMod& world = WorldMod::Inst();
    int64_t now = TimeMod::Inst().GetServerTimeMS();
    shown_.clear();
    for (auto& [id, object] : world.Objects())
      if (kind_ == 0 || object.kind == kind_) shown_.push_back({glm::distance(object.PlaceAt(now), world.Home()), id});
    std::ranges::sort(shown_);
    list_->EnsureSize<ObjectItem>(int(shown_.size()));
  }

  void ShowObject(GameObject* node, int index) {
    auto item = list_->GetComponentByObjectRecursion<ObjectItem>(node);
    auto [distance, id] = shown_[size_t(index)];
    auto found = WorldMod::Inst().Objects().find(id);
    if (found == WorldMod::Inst().Objects().end()) return;  // gone since the list was made
    const WorldObject* object = &found->second;
    for (int i = 0; i < 3; ++i) item->icons[i]->SetActive(object->kind == i + 1);
    item->kind->Text(object->name.empty() ? kinds_[object->kind - 1] : object->name);
    item->owner->Text(object->owner.empty() ? "–" : object->owner);
    item->level->Text(object->level > 0 ? std::to_string(object->level) : "–");
    item->distance->Text(std::to_string(int(distance)));
    int64_t left = std::max<int64_t>(object->reach - TimeMod::Inst().GetServerTimeMS(), 0);
    if (object->kind != WorldObject::March) return item->time->Text("");
    item->time->SetLanguageParams(object->back ? "world_returns" : "world_arrives",
                                  TimeMod::FormatRemainTime(int32_t((left + 999) / 1000), false));
  }

  std::vector<std::pair<float, int64_t>> shown_;  // distance and id
  std::string kinds_[3];
  int kind_ = 0;
  uint32_t shownSecond_ = 0;
  WorldMod::Link shownState_ = WorldMod::Link::None;

  Ptr<GameLabel> title_, time_, count_;
  Ptr<GameButton> back_, town_, tabs_[4];
  Ptr<GameTileLoop> list_;
  Ptr<GameUIComponent> map_;
  Ref<WorldDots> dots_;
};
REGISTER_UI(WorldMod::ScreenName, WorldUI);

}  // namespace SlgGame::Hotfix
