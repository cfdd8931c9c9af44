/*
 * Tells the player why he has to wait for the world, and offers a way out. The reason is asked of
 * WorldMod each frame, and the label is set only when the answer changes. When the screen goes
 * away is decided by WorldMod, not here.
 */
#include "sample/hotfix/world/WorldMod.h"
#include "ui/framework/UIControllerList.h"
#include "ui/framework/UILogicBase.h"
#include "ui/framework/controls/GameButton.h"

using namespace VlkGame;

namespace SlgGame::Hotfix {

// Lies over everything while the player's world is out of reach.
class WaitingUI : public UILogicBase {
 public:
  WaitingUI() { NeedUpdateByFrame = true; }
  void OnShow(const std::any& param) override {
    UILogicBase::OnShow(param);
    // Not left to the next frame, or the box could show an old text for a moment.
    Update();
  }

  void Update() override {
    UILogicBase::Update();
    const char* trouble = WorldMod::Inst().Trouble();
    if (!trouble) trouble = "world_connecting";  // the map still loads
    // Compares addresses, not letters. That will do, as the keys are literals that last as long as
    // the program, and two copies of one key would at worst set the label again. shown_ starts as
    // null, so the first key counts as a change.
    if (std::exchange(shown_, trouble) != trouble) text_->SetLanguageKey(trouble);
  }

 protected:
  void Controllers(UIControllerList& ui) override {
    ui("Box:Text", text_);
    ui("Box:Back", back_, [](GameObject*) { WorldMod::Inst().Leave(); });
  }

 private:
  const char* shown_ = nullptr;
  Ptr<GameLabel> text_;
  Ptr<GameButton> back_;
};
REGISTER_UI(WorldMod::WaitingName, WaitingUI);

}  // namespace SlgGame::Hotfix
