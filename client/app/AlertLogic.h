#pragma once
#include <string>

#include "host/base/Action.h"

namespace SlgGame {

// A question to the player before the game's own windows work. A button without an action isn't there.
class AlertLogic {
 public:
  static AlertLogic& Inst();

  void ShowAlert(const std::string& title, const std::string& desc, Func<void> okAction, Func<void> cancelAction,
                 Func<void> closeAction, const std::string& okStr, const std::string& cancelStr);
  bool Shown() const { return shown_; }
  const std::string& Text() const { return text_; }
  void PressOk();
  void PressCancel();

 private:
  bool shown_ = false;
  std::string text_;
  Func<void> ok_, cancel_;
};

}  // namespace SlgGame
