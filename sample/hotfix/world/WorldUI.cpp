#include "game/TimeMod.h"
#include "host/canvas/RectTransform.h"
#include "sample/hotfix/home/HomeMod.h"
#include "sample/hotfix/map/MapMod.h"
#include "sample/hotfix/map/MapOrders.h"
#include "sample/hotfix/map/MapPlay.h"
#include "sample/hotfix/map/Trial.h"
#include "sample/hotfix/world/WorldMod.h"
#include "ui/framework/UIControllerList.h"
#include "ui/framework/UILogicBase.h"
#include "ui/framework/controls/GameButton.h"
#include "worldmap/objects/marks/MapAssistMod.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"

using namespace VlkGame;

namespace SlgGame::Hotfix {

// What lies over the map: a bar while it loads, then the server's clock, the last news, and the player's orders.
class WorldUI : public UILogicBase {
 public:
  WorldUI() { NeedUpdateByFrame = true; }

  void OnShow(const std::any& param) override {
    UILogicBase::OnShow(param);
    title_->Text(WorldMod::Inst().Server());
    shownSecond_ = 0;
    Update();
  }

  void Update() override {
    UILogicBase::Update();
    bool stands = MapMod::Inst().Stands();
    loading_->SetActive(!stands), play_->SetActive(stands);
    if (!stands) done_->Widget()->AnchorMax({MapMod::Inst().Progress(), 1});
    Show(*captionBox_, *caption_, MapPlay::Inst().News());
    Show(*tipBox_, *tip_, MapPlay::Inst().Tip());
    redPoint_->SetActive(MapAssistMod::Inst().AlncMarkRedPoint());
    const auto& menu = MapOrders::Inst().Menu();
    for (size_t i = 0; i < MapOrders::kMostChoices; ++i)
      Show(*choices_[i], *choiceLabels_[i], i < menu.size() ? std::string_view(menu[i].label) : "");

    const WorldMod& world = WorldMod::Inst();
    uint32_t second = TimeMod::Inst().GetServerTime();
    if (shownSecond_ == second && shownState_ == world.State()) return;
    shownSecond_ = second, shownState_ = world.State();
    if (world.State() == WorldMod::Link::Connecting) count_->SetLanguageKey("world_connecting");
    else if (world.State() == WorldMod::Link::Lost) count_->SetLanguageKey("world_lost");
    else count_->SetLanguageParams("world_count", MapObjMgrMod::Inst().AllMapObjs().Count());
    host::Date date = TimeMod::Inst().GetServerUtcTime();
    time_->Text(TimeMod::Inst().HasSyncServerTime ? host::Format("{0:D2}:{1:D2}:{2:D2}", date.hour, date.minute, date.second)
                                                  : "--:--:--");
  }

 protected:
  void Controllers(UIControllerList& ui) override {
    ui("Top:Title", title_), ui("Top:Time", time_), ui("Top:Count", count_);
    ui("Loading", loading_), ui("Loading:Bar:Done", done_);
    ui("Play", play_), ui("Play:Caption", captionBox_), ui("Play:Caption:Text", caption_);
    Ptr<GameButton>* button = buttons_;
    ui("Top:Back", *button++, [](GameObject*) { WorldMod::Inst().Leave(); });
    ui("Top:Town", *button++, [](GameObject*) { HomeMod::Inst().Enter(); });
    ui("Play:Home", *button++, [](GameObject*) { MapPlay::Inst().GoHome(); });
    ui("Play:Coast", *button++, [](GameObject*) { MapPlay::Inst().GoTo({618, 356}, 80, "the coast"); });
    ui("Play:Mountains", *button++, [](GameObject*) { MapPlay::Inst().GoTo({690, 530}, 180, "the mountains"); });
    ui("Play:Move castle", *button++, [](GameObject*) { MapPlay::Inst().ToggleMoving(); });
    ui("Play:Fly-over", *button++, [](GameObject*) { MapPlay::Inst().FlyOver(); });
    ui("Play:Tower view", *button++, [](GameObject*) { MapPlay::Inst().LookFromTower(); });
    ui("Play:Orbit", *button++, [](GameObject*) { MapPlay::Inst().Orbit(); });
    ui("Play:Trial", *button++, [](GameObject*) { Trial::Inst().Enter(); });
    ui("Play:Marks", *button++, [](GameObject*) { MapPlay::Inst().GoToMark(); });
    ui("Play:Marks:New", redPoint_), ui("Play:Tip", tipBox_), ui("Play:Tip:Text", tip_);
    for (size_t i = 0; i < MapOrders::kMostChoices; ++i) {
      const std::string path = host::Format("Play:Choice{0}", i);
      ui(path, choices_[i], [i](GameObject*) { MapOrders::Inst().Choose(i); });
      ui(path + ":Label", choiceLabels_[i]);
    }
  }

 private:
  static void Show(GameUIComponent& box, GameLabel& label, std::string_view text) {
    box.SetActive(!text.empty());
    if (label.Shown()->text() != text) label.Text(std::string(text));
  }

  uint32_t shownSecond_ = 0;
  WorldMod::Link shownState_ = WorldMod::Link::None;

  Ptr<GameLabel> title_, time_, count_, caption_, tip_, choiceLabels_[MapOrders::kMostChoices];
  Ptr<GameUIComponent> loading_, done_, play_, captionBox_, tipBox_, redPoint_;
  Ptr<GameButton> buttons_[11], choices_[MapOrders::kMostChoices];
};
REGISTER_UI(WorldMod::ScreenName, WorldUI);

}  // namespace SlgGame::Hotfix
