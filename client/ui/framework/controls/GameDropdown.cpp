#include "ui/framework/controls/GameDropdown.h"

#include "engine/core/D.h"

namespace VlkGame {

void GameDropdown::OnInit() {
  GameTextComponent::OnInit();
  dropdown_ = GetComponent<host::Dropdown>();
  if (!dropdown_) D::Error("[GameDropdown] {0} has no dropdown", gameObject->Name());
}

void GameDropdown::Interactable(bool interactable) {
  if (dropdown_) dropdown_->Interactable(interactable);
}
void GameDropdown::Value(int value) {
  if (dropdown_) dropdown_->Value(value);
}
void GameDropdown::AddChangeCallBack(const ChangeCallBack& call) {
  RemoveChangeCallBack(call);
  if (dropdown_) dropdown_->OnValueChanged += call;
}
void GameDropdown::RemoveChangeCallBack(const ChangeCallBack& call) {
  if (dropdown_) dropdown_->OnValueChanged -= call;
}
void GameDropdown::AddOption(const std::vector<std::string>& optDatas) {
  if (dropdown_) dropdown_->AddOptions(optDatas);
}
void GameDropdown::AddOption(const std::vector<host::Dropdown::OptionData>& optDatas) {
  if (dropdown_) dropdown_->AddOptions(optDatas);
}
void GameDropdown::ClearOptions() {
  if (dropdown_) dropdown_->ClearOptions();
}
void GameDropdown::ChangeOption(int index, const std::string& optionName) {
  if (!dropdown_ || index < 0 || size_t(index) >= dropdown_->Options().size()) return;
  dropdown_->Options()[size_t(index)].text = optionName;
  dropdown_->RefreshShownValue();
}

}  // namespace VlkGame
