#pragma once
#include "ui/framework/UILogicBase.h"
#include "ui/framework/controls/GameButton.h"

namespace SlgGame::Hotfix {

// The story's screens: a box for dialogues, and a button for quick-time events.
class StoryUI : public VlkGame::UILogicBase {
 public:
  static constexpr const char* Asset = "UI-Story.prefab";
  void OnInit() override;

 protected:
  void Controllers(VlkGame::UIControllerList& ui) override;

 private:
  void Show(bool box, bool button);

  Ptr<VlkGame::GameButton> box_, heave_;
  Ptr<VlkGame::GameLabel> words_;
};

}  // namespace SlgGame::Hotfix
