#pragma once
#include "host/canvas/Dropdown.h"
#include "ui/framework/controls/GameTextComponent.h"

class DropdownEx;

namespace VlkGame {

// A choice from a list that opens.
class GameDropdown : public GameTextComponent {
 public:
  using ChangeCallBack = Func<void, int>;

  bool Interactable() const { return dropdown && dropdown->Interactable(); }
  void Interactable(bool interactable);
  int Value() const { return dropdown ? dropdown->Value() : 0; }
  void Value(int value);
  void AddChangeCallBack(const ChangeCallBack& call);  // each is held once
  void RemoveChangeCallBack(const ChangeCallBack& call);
  void AddOption(const std::vector<std::string>& optDatas);
  void AddOption(const std::vector<host::Dropdown::OptionData>& optDatas);
  void ClearOptions();
  void ChangeOption(int index, const std::string& optionName);  // of a DropdownEx
  void OnInit() override;

 protected:
  Ref<host::Dropdown> dropdown;
  Ref<DropdownEx> dropdownEx;  // the same, where it is one
};

}  // namespace VlkGame
