#pragma once
#include "host/canvas/Selectable.h"
#include "host/canvas/TextGenerator.h"

namespace host {

class CaretGraphic;
class TextGraphic;

// Lets the player write into a text, of either kind. Places and lengths count UTF-16 units; no character is ever cut
// in half.
class InputField : public Selectable,
                   public IPointerClickHandler,
                   public IInitializePotentialDragHandler,
                   public IDragHandler,
                   public IUpdateSelectedHandler {
  DESCRIBE(InputField, Selectable)

 public:
  // Password and Pin show asterisks; the others take only the characters that they are named for.
  enum class Content { Standard, IntegerNumber, DecimalNumber, Alphanumeric, EmailAddress, Password, Pin };
  // Return ends a single line; MultiLineSubmit breaks long ones; MultiLineNewline takes returns as text.
  enum class Lines { SingleLine, MultiLineSubmit, MultiLineNewline };

  Action<const std::string&> OnValueChanged;  // also when code changed it
  Action<const std::string&> OnEndEdit;       // the field was left, by return too
  Action<const std::string&> OnSubmit;        // return

  const std::string& text() const { return text_; }
  void text(std::string_view text) { Set(text, true); }
  void SetTextWithoutNotify(std::string_view text) { Set(text, false); }

  int CharacterLimit() const { return limit_; }  // 0 is none
  void CharacterLimit(int limit);
  Content ContentType() const { return content_; }
  void ContentType(Content content);
  Lines LineType() const { return lines_; }
  void LineType(Lines lines);

  TextGraphic* TextComponent() const;
  void TextComponent(TextGraphic* text);
  // Shown while there is no text.
  host::Graphic* Placeholder() const { return placeholder_; }
  void Placeholder(host::Graphic* placeholder);

  // Escape takes back what was written, and leads no further. One that keeps it leaves the key to the screen.
  void KeepsOnEscape(bool keeps) { keepsOnEscape_ = keeps; }

  bool IsFocused() const { return focused_; }
  void ActivateInputField();
  void DeactivateInputField();
  // For a node that goes on to show something else, as the rows of lists do.
  static void EndWritingIn(GameObject* node);

  // The selection runs from the anchor to the caret; equal, there is none.
  int CaretPosition() const { return caret_; }
  void CaretPosition(int position) { Select(position, position); }
  void Select(int anchor, int caret);
  void SelectAll() { Select(0, int(units_.size())); }

  void OnSelect(BaseEventData& data) override;
  void OnDeselect(BaseEventData& data) override;
  void OnUpdateSelected(BaseEventData& data) override;
  void OnPointerDown(PointerEventData& data) override;
  void OnPointerClick(PointerEventData& data) override;
  void OnInitializePotentialDrag(PointerEventData& data) override;
  void OnDrag(PointerEventData& data) override;
  void Fields(FieldList& f) override;

 protected:
  void OnEnable() override;
  void OnDisable() override;
  unsigned Passes() const override { return kLateUpdate; }
  void LateUpdate() override;

 private:
  friend class CaretGraphic;
  void Set(std::string_view text, bool notify);
  bool Accepts(const std::u16string& text, size_t at, char16_t unit) const;
  bool Hidden() const { return content_ == Content::Password || content_ == Content::Pin; }
  int SelectionStart() const { return std::min(anchor_, caret_); }
  int SelectionEnd() const { return std::max(anchor_, caret_); }
  bool HasSelection() const { return anchor_ != caret_; }
  void Insert(std::u16string_view units);
  void EraseSelection();
  void Changed(bool notify);
  void Type(const std::string& typed);
  void Submit();
  void Compose(std::u16string composed);
  void EndComposing();
  int ShownCaret() const { return caret_ + int(composed_.size()); }
  void Keys();
  void Shortcuts();
  void Move(int to, bool select);
  int LineAway(int lines) const;
  int Leftward() const;
  void MoveUnder(const PointerEventData& data, bool select);
  GameObject* DraggedInstead() const;
  bool Measure();
  int ScrollAlong(int caret, float room);
  void ScrollDown(int caret, float room);
  void Show();
  void ShowCaret();

  std::string text_, before_, measured_;
  std::u16string units_, composed_;                     // composed: by an input method, shows at the caret and is no text yet
  std::u16string shown_;                                // both; stars for a password
  int anchor_ = 0, caret_ = 0, limit_ = 0, first_ = 0;  // first_: where the shown part begins
  Content content_ = Content::Standard;
  Lines lines_ = Lines::SingleLine;
  bool focused_ = false, keepsOnEscape_ = false;
  bool behindLast_ = false;  // the caret stands behind the letter before it, not before the next
  Ref<TextGraphic> label_;
  Ref<host::Graphic> placeholder_;
  Ref<CaretGraphic> mark_;
  TextGenerator measure_;
};

}  // namespace host
