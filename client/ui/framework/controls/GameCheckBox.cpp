#include "ui/framework/controls/GameCheckBox.h"

#include "ui/framework/facade/UI.h"
#include "ui/widgets/input/ControlSound.h"

namespace VlkGame {

void GameCheckBox::OnInit() {
  GameTextComponent::OnInit();
  tog_ = GetComponent<host::Toggle>();
  uiAudio_ = GetComponent<VkGUI::UIAudio>();
  if (!tog_ || !tog_->Graphic()) return;
  background_ = tog_->transform()->Find("Background");
  tog_->OnValueChanged += {this, &GameCheckBox::Refresh};
  Refresh(tog_->IsOn());
}

void GameCheckBox::Refresh(bool on) {
  if (!background_) return;
  for (host::Transform* child : std::vector(background_->Children())) child->gameObject()->SetActive(!on);
  if (tog_ && tog_->Graphic()) tog_->Graphic()->gameObject()->SetActive(on);
}

void GameCheckBox::Clicked(GameObject* node) {
  if (!Enabled()) return Facade::UI::InValidAudio(uiAudio_ ? uiAudio_->InvalidAudio : "");
  Call("clickAction", clickAction_, node);
  Facade::UI::ValidAudio(uiAudio_ ? uiAudio_->ValidAudio : "");
}
void GameCheckBox::Flip(GameObject*) {
  bool byItself = tog_ && tog_->gameObject() == gameObject && tog_->ActiveAndEnabled();
  if (tog_ && !byItself) tog_->IsOn(!tog_->IsOn());
}

void GameCheckBox::Checked(bool checked) {
  if (tog_) tog_->IsOn(checked);
}
void GameCheckBox::Enabled(bool enabled) {
  if (tog_) tog_->Interactable(enabled);
}
void GameCheckBox::Activated(bool activated) {
  if (tog_) tog_->Enabled(activated);
}

void GameCheckBox::AddChangeCallBack(const ChangeCallBack& call) {
  RemoveChangeCallBack(call);
  if (tog_) tog_->OnValueChanged += call;
}
void GameCheckBox::RemoveChangeCallBack(const ChangeCallBack& call) {
  if (tog_) tog_->OnValueChanged -= call;
}
void GameCheckBox::RemoveAllChangeCalback() {
  if (!tog_) return;
  tog_->OnValueChanged = nullptr;
  if (tog_->Graphic()) tog_->OnValueChanged += {this, &GameCheckBox::Refresh};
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
  AddClickCallBack({this, &GameSpecialCheckBox::Flip});
}
void GameSpecialCheckBox::Checked(bool checked) {
  GameCheckBox::Checked(checked);
  if (selectSprite) selectSprite->Visible(checked);
  if (normalSprite) normalSprite->Visible(!checked);
}

}  // namespace VlkGame
