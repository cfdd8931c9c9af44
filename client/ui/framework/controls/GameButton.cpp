/*
 * Answers clicks with a callback and a sound, and changes a button's look by colours, captions and
 * a gray material. Whether it reacts and how it looks are separate states: Enable sets the first,
 * ShowEnable and SetGray the second. Both looks hand the original to OwnLook when they change it,
 * and OnInit has to run first to find the parts and the colours.
 */
#include "ui/framework/controls/GameButton.h"

#include "host/base/Clock.h"
#include "host/base/Text.h"
#include "host/draw/Material.h"
#include "ui/framework/facade/UI.h"
#include "ui/widgets/helpers/OwnLook.h"
#include "ui/widgets/input/ControlSound.h"
#include "ui/widgets/input/UIButtonScale.h"

using VkGUI::OwnLook;

namespace VlkGame {

void GameButton::OnInit() {
  GameTextComponent::OnInit();
  button_ = GetComponent<host::Button>();
  image_ = GetComponent<host::Image>();
  uiAudio_ = GetComponent<VkGUI::UIAudio>();
  if (!button_) return;
  showEnable_ = button_->Interactable();
  colors_ = OwnLook::Of(*button_, &OwnLook::button, button_->Colors());
  lbEnable = TryMake<GameUIComponent>("Label");
  if (!lbEnable) lbEnable = TryMake<GameUIComponent>("Label1");
  lbDisable = TryMake<GameUIComponent>("Label2");
}

void GameButton::Clicked(GameObject* node) {
  double now = host::Clock::RealTime();
  // With 2 seconds and a click at 10, one at 11 goes to cdTips_ and one at 12 passes. Refused
  // clicks don't prolong the wait, but a click on a disabled button starts it, as the time is
  // noted before Enable is asked.
  if (clicked_ > 0 && now - clicked_ < cdTime_) {
    if (cdTips_) cdTips_();
    return;
  }
  clicked_ = now;
  if (!Enable()) return Facade::UI::InValidAudio(uiAudio_ ? uiAudio_->InvalidAudio : "");
  if (clickAction_) {
    Call("clickAction", clickAction_, node);
    Call("Facade.UI.OnClick", Facade::UI::OnClick, node);
  }
  Facade::UI::ValidAudio(uiAudio_ ? uiAudio_->ValidAudio : "");
}

void GameButton::Enable(bool enable) {
  if (button_) button_->Interactable(enable);
}
void GameButton::ShowEnable(bool enable) {
  showEnable_ = enable;
  if (button_) {
    host::ColorBlock colors = button_->Colors();
    colors.normal = enable ? colors_.normal : colors.disabled;
    colors.selected = enable ? colors_.selected : colors.disabled;  // the one that was tapped last
    OwnLook::Keep(*button_, &OwnLook::button, colors_, !enable);
    button_->Colors(colors);
  }
  if (lbEnable) lbEnable->Visible(enable);
  if (lbDisable) lbDisable->Visible(!enable);
}

void GameButton::SetGray(bool gray) {
  // Also keeps a second call with gray from noting the gray material as the original.
  if (!image_ || (image_->Material() == GrayMaterial()) == gray) return;
  Ref<host::Material> own;  // none for the default
  if (!gray) own = OwnLook::Of(*image_, &OwnLook::material, own);
  else if (image_->Material() != image_->DefaultMaterial()) own = image_->Material();
  OwnLook::Keep(*image_, &OwnLook::material, own, gray);
  image_->Material(gray ? GrayMaterial() : own.get());
  auto* scale = gray || own ? nullptr : image_->GetComponent<VkGUI::UIButtonScale>();
  if (scale) scale->ChangeBtnColor();
}

void NumberBadge::Bind(GameUIComponent& control) {
  imgSign = control.Make<GameImage>("numkuang");
  lbNum = control.Make<GameLabel>("num");
  if (imgSign) imgSign->Visible(false);
  if (lbNum) lbNum->Visible(false);
}
void NumberBadge::Show(bool show, int num) {
  if (imgSign) imgSign->Visible(show);
  if (!lbNum) return;
  // The sign can show alone: Show(true, 0) hides the number, but still writes "0", which Number()
  // reads back.
  lbNum->Visible(num > 0);
  lbNum->Text(std::to_string(num));
}

void GameIndicateButton::OnInit() {
  GameButton::OnInit();
  badge_.Bind(*this);
}
int GameIndicateButton::Number() const { return badge_.lbNum ? host::ParseNumber<int32_t>(badge_.lbNum->Text()).value_or(-1) : -1; }

}  // namespace VlkGame
