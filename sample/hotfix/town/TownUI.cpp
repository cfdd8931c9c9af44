/*
 * Shows the town's count of marches and leads on to the map or the worlds. OnShow and the March
 * button both end in Report, which asks TownMod for the count again, so this screen keeps no
 * number of its own.
 */
#include "sample/hotfix/town/TownMod.h"
#include "sample/hotfix/world/WorldMod.h"
#include "ui/framework/UIControllerList.h"
#include "ui/framework/UILogicBase.h"
#include "ui/framework/controls/GameButton.h"

using namespace VlkGame;

namespace SlgGame::Hotfix {

// The free view of the town.
class TownUI : public UILogicBase {
 public:
  void OnShow(const std::any& param) override {
    UILogicBase::OnShow(param);
    Report();
  }

 protected:
  void Controllers(UIControllerList& ui) override {
    ui("Report", report_);
    ui("March", march_, {this, &TownUI::March});
    // The comma runs CloseFrame first, so this screen has been told to close before the map is
    // asked for.
    ui("Map", map_, {this, [this](GameObject*) { CloseFrame(), WorldMod::Inst().ShowMap(); }});
    ui("Worlds", worlds_, {this, &TownUI::Leave});
  }

 private:
  void March(GameObject*) {
    TownMod::Inst().March();
    Report();
  }
  void Report() {
    int marches = TownMod::Inst().Marches();
    // Zero has a text of its own, which takes no number.
    if (marches > 0) report_->SetLanguageParams("town_sent", marches);
    else report_->SetLanguageKey("town_quiet");
  }
  void Leave(GameObject*) {
    CloseFrame({}, false, true);  // the map's screen stays closed
    WorldMod::Inst().Leave();
  }

  Ptr<GameLabel> report_;
  Ptr<GameButton> march_, map_, worlds_;
};
REGISTER_UI(TownMod::ScreenName, TownUI);

}  // namespace SlgGame::Hotfix
