/*
 * Connects the control to the node's input field: OnInit finds it, and line mode and callbacks
 * then go to it. If there is none, an error is logged and later calls do nothing.
 */
#include "ui/framework/controls/GameInputField.h"

#include "engine/core/D.h"

namespace VlkGame {

void GameInputField::OnInit() {
  GameTextComponent::OnInit();
  input_ = GetComponent<host::InputField>();
  if (!input_) D::Error("[GameInputField.OnInit] InputField component is null! {0}", gameObject->Name());
}

void GameInputField::MultipleLine(bool multiple) {
  using Lines = host::InputField::Lines;
  if (input_) input_->LineType(multiple ? Lines::MultiLineNewline : Lines::SingleLine);
}

void GameInputField::AddChangeCallBack(const TextCallBack& call) {
  // Removing first keeps a callback from being held twice when an owner registers it at each
  // opening.
  RemoveChangeCallBack(call);
  if (input_) input_->OnValueChanged += call;
}
void GameInputField::RemoveChangeCallBack(const TextCallBack& call) {
  if (input_) input_->OnValueChanged -= call;
}
void GameInputField::AddEditorEndCallBack(const TextCallBack& call) {
  RemoveEditorEndCallBack(call);
  if (input_) input_->OnEndEdit += call;
}
void GameInputField::RemoveEditorEndCallBack(const TextCallBack& call) {
  if (input_) input_->OnEndEdit -= call;
}

}  // namespace VlkGame
