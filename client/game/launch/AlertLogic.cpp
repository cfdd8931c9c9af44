/*
 * Puts one question with up to three buttons on screen and keeps its text and actions in the
 * single AlertLogic. ShowAlert stores the actions, reports the question to analytics, makes the
 * screen, fills its labels and binds the buttons. A press goes through Press, which closes the
 * question before the action runs. Where no screen can be made the question still counts as shown,
 * and its actions can be run through the public press methods.
 */
#include "game/launch/AlertLogic.h"

#include "facade/Game.h"
#include "host/assets/BuiltIn.h"
#include "host/base/Log.h"
#include "host/canvas/Selectable.h"
#include "host/canvas/Text.h"
#include "host/objects/GameObject.h"
#include "platform/AnalyticsUtils.h"
#include "ui/framework/UIUtils.h"

using host::GameObject;

namespace SlgGame {
namespace {

constexpr const char *kAlert = "UI-Alert", *kAlertTemplate = "Launch/AlertUI/UI-Alert";

GameObject* Child(GameObject* root, const std::string& path) {
  host::Transform* found = root ? root->transform()->Find("Root/InterfaceSecondary/" + path) : nullptr;
  return found ? found->gameObject() : nullptr;
}

void SetText(GameObject* root, const std::string& path, const std::string& text) {
  GameObject* node = Child(root, path);
  if (auto* label = node ? node->GetComponent<host::Text>() : nullptr) label->text(text);
}

}  // namespace

AlertLogic& AlertLogic::Inst() {
  static auto* inst = new AlertLogic;
  return *inst;
}

void AlertLogic::ShowAlert(const std::string& title, const std::string& desc, Func<void> okAction, Func<void> cancelAction,
                           Func<void> closeAction, const std::string& okStr, const std::string& cancelStr) {
  shown_ = true;
  text_ = title + ": " + desc;
  ok_ = std::move(okAction);
  cancel_ = std::move(cancelAction);
  close_ = std::move(closeAction);
  // Reported before the screen is made, so a question that ends up only in the log counts too.
  Analytics::TracePopUpData data;
  data.popUpWindowUITemplate = kAlertTemplate;
  data.popUpWindowTitle = title;
  data.popUpWindowContent = desc;
  Facade::Game::OnTracePopUpEventLog(data);

  // A story has hidden it with all screens. It would be back after the story, and nobody could close it.
  if (_alertRoot && !_alertRoot->ActiveInHierarchy()) host::DestroyNow(_alertRoot);
  _alertRoot = host::BuiltIn::Bundle() ? UIUtils::PreloadUI(kAlert, kAlertTemplate) : nullptr;
  if (!_alertRoot) {
    host::Console::Write(host::LogType::Warning, text_);
    return;
  }
  SetText(_alertRoot, "TxtTitle", title);
  SetText(_alertRoot, "TxtDes", desc);
  SetText(_alertRoot, "BtnsRoot/BtnOk/TxtOk", okStr);
  SetText(_alertRoot, "BtnsRoot/BtnCancel/TxtCancel", cancelStr);
  Bind("BtnsRoot/BtnOk", ok_, &AlertLogic::PressOk);
  Bind("BtnsRoot/BtnCancel", cancel_, &AlertLogic::PressCancel);
  Bind("BtnClose", close_, &AlertLogic::PressClose);
}

// The button shows only if it has an action. OnClick is assigned, not added to, so binding again
// leaves one handler.
void AlertLogic::Bind(const std::string& path, const Func<void>& action, void (AlertLogic::*press)()) {
  GameObject* node = Child(_alertRoot, path);
  auto* button = node ? node->GetComponent<host::Button>() : nullptr;
  if (!button) return;
  node->SetActive(bool(action));
  button->OnClick = {this, press};
}

// `action` refers to a member that OnDestroy empties, hence the copy. It runs last, so it may call
// ShowAlert itself without the new question being closed.
void AlertLogic::Press(const Func<void>& action) {
  Func<void> pressed = action;
  OnDestroy();
  if (pressed) pressed();
}

void AlertLogic::OnDestroy() {
  shown_ = false;
  ok_ = cancel_ = close_ = nullptr;
  host::DestroyNow(_alertRoot.get());
}

}  // namespace SlgGame
