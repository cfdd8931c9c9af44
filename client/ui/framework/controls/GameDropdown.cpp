/*
 * Passes calls on to the dropdown found on the node; without one, setters do nothing. OnInit has
 * to run first, as it looks that dropdown up.
 */
#include "ui/framework/controls/GameDropdown.h"

#include "engine/core/D.h"
#include "ui/widgets/layout/DropdownEx.h"

namespace VlkGame {

void GameDropdown::OnInit() {
  GameTextComponent::OnInit();
  // A DropdownEx is looked for first, so that both references then hold the same object; a plain
  // one leaves dropdownEx null.
  dropdownEx = GetComponent<DropdownEx>();
  dropdown = dropdownEx ? dropdownEx.get() : GetComponent<host::Dropdown>();
  if (!dropdown) D::Error("[GameDropdown] {0} has no dropdown", gameObject->Name());
}

void GameDropdown::Interactable(bool interactable) {
  if (dropdown) dropdown->Interactable(interactable);
}
void GameDropdown::Value(int value) {
  if (dropdown) dropdown->Value(value);
}
void GameDropdown::AddChangeCallBack(const ChangeCallBack& call) {
  // Taken off before it is added, so adding the same callback twice still calls it once.
  RemoveChangeCallBack(call);
  if (dropdown) dropdown->OnValueChanged += call;
}
void GameDropdown::RemoveChangeCallBack(const ChangeCallBack& call) {
  if (dropdown) dropdown->OnValueChanged -= call;
}
void GameDropdown::AddOption(const std::vector<std::string>& optDatas) {
  if (dropdown) dropdown->AddOptions(optDatas);
}
void GameDropdown::AddOption(const std::vector<host::Dropdown::OptionData>& optDatas) {
  if (dropdown) dropdown->AddOptions(optDatas);
}
void GameDropdown::ClearOptions() {
  if (dropdown) dropdown->ClearOptions();
}
void GameDropdown::ChangeOption(int index, const std::string& optionName) {
  // The sign is tested before the cast, as -1 would become a huge size_t.
  if (!dropdownEx || index < 0 || size_t(index) >= dropdown->Options().size()) return;
  dropdown->Options()[size_t(index)].text = optionName;
  dropdown->RefreshShownValue();
}

}  // namespace VlkGame
