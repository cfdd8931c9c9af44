/*
 * Keeps the last alert, logs it as a warning and calls the matching action when a button is
 * pressed.
 */
#include "app/AlertLogic.h"

#include "host/base/Log.h"

namespace SlgGame {

AlertLogic& AlertLogic::Inst() {
  static AlertLogic inst;
  return inst;
}

void AlertLogic::ShowAlert(const std::string& title, const std::string& desc, Func<void> okAction, Func<void> cancelAction, Func<void>,
                           const std::string&, const std::string&) {
  shown_ = true;
  text_ = title + ": " + desc;
  ok_ = okAction, cancel_ = cancelAction;
  host::Console::Write(host::LogType::Warning, text_);
}

void AlertLogic::PressOk() {
  shown_ = false;
  // Emptied before the call, so an action may show a new alert, and a second press does nothing.
  if (auto pressed = std::exchange(ok_, {})) pressed();
}

void AlertLogic::PressCancel() {
  shown_ = false;
  if (auto pressed = std::exchange(cancel_, {})) pressed();
}

}  // namespace SlgGame
