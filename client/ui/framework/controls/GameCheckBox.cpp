/*
 * Couples a toggle with its look, its sounds and the click callbacks of a control. The toggle
 * holds the on/off state; Refresh hangs on its change event and switches the check mark against
 * the background's children. Clicked leaves the state alone, so the kinds that need it add Flip as
 * a click callback.
 */
#include "ui/framework/controls/GameCheckBox.h"

#include "ui/framework/facade/UI.h"
#include "ui/widgets/input/ControlSound.h"

namespace VlkGame {

void GameCheckBox::OnInit() {
  GameTextComponent::OnInit();
  tog = GetComponent<host::Toggle>();
  uiAudio_ = GetComponent<VkGUI::UIAudio>();
  if (!tog || !tog->Graphic()) return;
  background_ = tog->transform()->Find("Background");
  tog->OnValueChanged -= {this, &GameCheckBox::Refresh};  // a control may be bound once more
  tog->OnValueChanged += {this, &GameCheckBox::Refresh};
  // The event tells only of changes, so the present state is drawn once here.
  Refresh(tog->IsOn());
}

void GameCheckBox::Refresh(bool on) {
  if (!background_) return;
  for (host::Transform* child : std::vector(background_->Children())) child->gameObject()->SetActive(!on);
  if (tog && tog->Graphic()) tog->Graphic()->gameObject()->SetActive(on);
}

void GameCheckBox::Clicked(GameObject* node) {
  // Without a toggle Enabled() is false, so such a control gives only the invalid sound.
  if (!Enabled()) return Facade::UI::InValidAudio(uiAudio_ ? uiAudio_->InvalidAudio : "");
  Call("clickAction", clickAction_, node);
  Facade::UI::ValidAudio(uiAudio_ ? uiAudio_->ValidAudio : "");
}
void GameCheckBox::Flip(GameObject*) {
  // A live toggle on this very object flips at the same click; a second flip would undo it.
  bool byItself = tog && tog->gameObject() == gameObject && tog->ActiveAndEnabled();
  if (tog && !byItself) tog->IsOn(!tog->IsOn());
}

void GameCheckBox::Checked(bool checked) {
  if (tog) tog->IsOn(checked);
}
void GameCheckBox::Enabled(bool enabled) {
  if (tog) tog->Interactable(enabled);
}
void GameCheckBox::Activated(bool activated) {
  if (tog) tog->Enabled(activated);
}

void GameCheckBox::AddChangeCallBack(const ChangeCallBack& call) {
  RemoveChangeCallBack(call);
  if (tog) tog->OnValueChanged += call;
}
void GameCheckBox::RemoveChangeCallBack(const ChangeCallBack& call) {
  if (tog) tog->OnValueChanged -= call;
}
void GameCheckBox::RemoveAllChangeCalback() {
  if (!tog) return;
  // This drops Refresh, too, so it is put back below; else the check mark would stand still.
  tog->OnValueChanged = nullptr;
  if (tog->Graphic()) tog->OnValueChanged += {this, &GameCheckBox::Refresh};
}

void GameCheckBox::SetGray(bool gray) {
  SetGrayColor(gray);
  for (auto* image : GetComponents<host::Image>()) image->Material(gray ? GrayMaterial() : nullptr);
}

void GameToggleEx::Text(std::string_view text) {
  auto texts = GetComponents<host::TextMesh>();
  for (auto* one : texts) one->text(text);
  if (texts.empty()) GameCheckBox::Text(text);
}

void GameToggleButton::OnInit() {
  GameCheckBox::OnInit();
  // OnInit may run again, and two of these would cancel each other out at a click.
  RemoveClickCallBack({this, &GameToggleButton::Flip});
  AddClickCallBack({this, &GameToggleButton::Flip});
}

void GameIndicateCheckBox::OnInit() {
  GameCheckBox::OnInit();
  badge_.Bind(*this);
}

void GameSpecialCheckBox::OnInit() {
  GameIndicateCheckBox::OnInit();
  normalSprite = Make<GameImage>("Background");
  selectSprite = Make<GameImage>("Checkmark");
  RemoveClickCallBack({this, &GameSpecialCheckBox::Flip});
  AddClickCallBack({this, &GameSpecialCheckBox::Flip});
}
void GameSpecialCheckBox::Checked(bool checked) {
  GameCheckBox::Checked(checked);
  // Set even where the toggle's value stays the same or there is no toggle.
  if (selectSprite) selectSprite->Visible(checked);
  if (normalSprite) normalSprite->Visible(!checked);
}

}  // namespace VlkGame
