#pragma once
#include "host/canvas/InputField.h"
#include "ui/framework/controls/GameTextComponent.h"

namespace VlkGame {

// A text that the player writes.
class GameInputField : public GameTextComponent {
 public:
  using TextCallBack = Func<void, const std::string&>;

  // One of them is none, by the kind of text that the field writes with.
  host::InputField* PlainInputField() const { return TextMeshInputField() ? nullptr : input_.get(); }
  host::InputField* TextMeshInputField() const {
    return input_ && dynamic_cast<host::TextMesh*>(input_->TextComponent()) ? input_.get() : nullptr;
  }
  std::string Text() const override { return input_ ? input_->text() : ""; }
  void Text(std::string_view text) override {
    if (input_) input_->text(text);
  }
  void SetTextWithoutNotify(std::string_view text) {
    if (input_) input_->SetTextWithoutNotify(text);
  }
  // UTF-16 units; 0 is no limit.
  int MaxCharNum() const { return input_ ? input_->CharacterLimit() : 0; }
  void MaxCharNum(int count) {
    if (input_) input_->CharacterLimit(count);
  }
  bool Editable() const { return input_ && input_->Interactable(); }
  void Editable(bool editable) {
    if (input_) input_->Interactable(editable);
  }
  bool MultipleLine() const { return input_ && input_->LineType() != host::InputField::Lines::SingleLine; }
  void MultipleLine(bool multiple);

  // Each callback is held once.
  void AddChangeCallBack(const TextCallBack& call);
  void RemoveChangeCallBack(const TextCallBack& call);
  void AddEditorEndCallBack(const TextCallBack& call);
  void RemoveEditorEndCallBack(const TextCallBack& call);
  void OnInit() override;

 private:
  Ref<host::InputField> input_;
};

}  // namespace VlkGame
