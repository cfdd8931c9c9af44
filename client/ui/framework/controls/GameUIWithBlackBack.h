#pragma once
#include "ui/framework/GameUIComponent.h"

namespace VlkGame {

// A panel that a click on its close button or on the dark image behind it, "Backblackimage", hides.
class GameUIWithBlackBack : public GameUIComponent {
 public:
  void CloseButtonId(std::string_view id);
  void OnInit() override;

 protected:
  virtual void onClickClose(GameObject*) { Visible(false); }
  virtual void onClickBack(GameObject*) { Visible(false); }
};

}  // namespace VlkGame
