#pragma once
#include <string>

#include "host/base/Action.h"

namespace host {
class GameObject;
}  // namespace host

namespace SlgGame {

// A question to the player before the game's own windows work. There is one at a time: the next replaces it. A button
// without an action isn't there; any button closes the question, then runs its action. Main thread only.
class AlertLogic {
 public:
  static AlertLogic& Inst();

  void ShowAlert(const std::string& title, const std::string& desc, Func<void> okAction, Func<void> cancelAction = {},
                 Func<void> closeAction = {}, const std::string& okStr = {}, const std::string& cancelStr = {});
  void OnDestroy();
  bool Shown() const { return shown_; }
  const std::string& Text() const { return text_; }  // title and text

  // What the buttons do.
  void PressOk() { Press(ok_); }
  void PressCancel() { Press(cancel_); }
  void PressClose() { Press(close_); }

 private:
  void Press(const Func<void>& action);
  void Bind(const std::string& path, const Func<void>& action, void (AlertLogic::*press)());

  Ref<host::GameObject> _alertRoot;
  Func<void> ok_, cancel_, close_;
  std::string text_;
  bool shown_ = false;
};

}  // namespace SlgGame
