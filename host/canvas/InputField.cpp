#include "host/canvas/InputField.h"

#include "host/base/Clock.h"
#include "host/base/Text.h"
#include "host/canvas/EventSystem.h"
#include "host/canvas/RectTransform.h"
#include "host/canvas/Text.h"
#include "host/window/Clipboard.h"
#include "host/window/Input.h"

namespace host {

// The selection and the blinking caret, behind the text.
class CaretGraphic : public Graphic {
  DESCRIBE(CaretGraphic, Graphic)

 public:
  Ref<InputField> field;
  void Touched() { since_ = Clock::RealTime(), SetVerticesDirty(); }

 protected:
  unsigned Passes() const override { return kLateUpdate; }
  void LateUpdate() override {
    bool lit = std::fmod(Clock::RealTime() - since_, 1.0f) < 0.5f;
    if (std::exchange(lit_, lit) != lit) SetVerticesDirty();
  }

  void OnPopulateMesh(UIMesh& mesh) override {
    TextGraphic* label = field ? field->label_.get() : nullptr;
    if (!label || !field->focused_) return;
    const TextGenerator& text = label->Generator();
    int count = int(text.Characters().size()) - 1, from = std::min(field->anchor_, field->caret_) - field->first_;
    int to = std::max(field->anchor_, field->caret_) - field->first_, caret = field->caret_ - field->first_;
    for (size_t i = 0; i < text.Lines().size() && from < to; ++i) {
      const auto& line = text.Lines()[i];
      int end = i + 1 < text.Lines().size() ? text.Lines()[i + 1].start : count;
      for (int at = std::max(from, line.start); at < std::min(to, end); ++at) {
        const auto& character = text.Characters()[size_t(at)];
        mesh.AddQuad({character.x, line.top - line.height}, {character.x + character.width, line.top}, {168, 206, 255, 192}, {0, 0},
                     {1, 1});
      }
    }
    if (!lit_ || from != to || caret < 0 || caret > count || text.Lines().empty()) return;
    size_t line = 0;
    while (line + 1 < text.Lines().size() && text.Lines()[line + 1].start <= caret) ++line;
    float x = text.Characters()[size_t(caret)].x, top = text.Lines()[line].top;
    mesh.AddQuad({x, top - text.Lines()[line].height}, {x + 1.5f, top}, ToColor32(label->Color()), {0, 0}, {1, 1});
  }

 private:
  double since_ = 0;
  bool lit_ = true;
};

REGISTER(InputField);
REGISTER(CaretGraphic);

TextGraphic* InputField::TextComponent() const { return label_; }
void InputField::TextComponent(TextGraphic* text) {
  label_ = text;
  Show();
}
void InputField::Placeholder(host::Graphic* placeholder) {
  placeholder_ = placeholder;
  Show();
}
void InputField::CharacterLimit(int limit) {
  limit_ = std::max(limit, 0);
  Set(std::string(text_), true);
}
void InputField::ContentType(Content content) {
  content_ = content;
  Set(std::string(text_), true);
  Show();
}
void InputField::LineType(Lines lines) {
  lines_ = lines;
  Set(std::string(text_), true);
  Show();
}

bool InputField::Accepts(const std::u16string& text, size_t at, char16_t unit) const {
  bool digit = unit >= '0' && unit <= '9', letter = (unit >= 'a' && unit <= 'z') || (unit >= 'A' && unit <= 'Z');
  if (unit == '\n' || unit == '\r') return unit == '\n' && lines_ == Lines::MultiLineNewline;
  if (unit < ' ') return unit == '\t' && lines_ == Lines::MultiLineNewline;
  switch (content_) {
    case Content::Pin: return digit;
    case Content::IntegerNumber:
    case Content::DecimalNumber:
      if (at == 0 && text.starts_with(u'-')) return false;  // nothing before the sign
      return digit || (unit == '-' && at == 0) ||
             (unit == '.' && content_ == Content::DecimalNumber && text.find(u'.') == text.npos);
    case Content::Alphanumeric: return digit || letter;
    case Content::EmailAddress:
      return digit || letter ||
             (unit == '@' ? text.find(u'@') == text.npos
                          : std::u16string_view(u"!#$%&'*+-/=?^_`{|}~.").find(unit) != std::u16string_view::npos);
    default: return true;
  }
}

void InputField::Insert(std::u16string_view units) {
  for (size_t i = 0; i < units.size();) {
    size_t length = units[i] >= 0xD800 && units[i] < 0xDC00 && i + 1 < units.size() ? 2 : 1;
    if (limit_ && units_.size() + length > size_t(limit_)) break;
    if (Accepts(units_, size_t(caret_), units[i])) {
      units_.insert(size_t(caret_), units.substr(i, length));
      anchor_ = caret_ += int(length);
    }
    i += length;
  }
}
void InputField::Erase(int from, int to) {
  units_.erase(size_t(from), size_t(to - from));
  anchor_ = caret_ = from;
}

void InputField::Set(std::string_view text, bool notify) {
  int caret = caret_;
  std::u16string old = std::move(units_);
  units_.clear();
  anchor_ = caret_ = 0;
  Insert(ToUtf16(text));
  anchor_ = caret_ = std::min(caret, int(units_.size()));
  if (units_ != old) Changed(notify);
}

void InputField::Changed(bool notify) {
  text_ = ToUtf8(units_);
  Show();
  if (notify) OnValueChanged(text_);
}

void InputField::Select(int anchor, int caret) {
  anchor_ = std::clamp(anchor, 0, int(units_.size())), caret_ = std::clamp(caret, 0, int(units_.size()));
  Show();
}

// The next place where a character begins.
int InputField::Beside(int position, int step) const {
  position = std::clamp(position + step, 0, int(units_.size()));
  bool inside =
      position > 0 && position < int(units_.size()) && units_[size_t(position)] >= 0xDC00 && units_[size_t(position)] < 0xE000;
  return inside ? position + step : position;
}

int InputField::LineAway(int lines) const {
  if (!label_) return caret_;
  const TextGenerator& text = label_->Generator();
  int caret = caret_ - first_, line = 0, count = int(text.Lines().size());
  while (line + 1 < count && text.Lines()[size_t(line) + 1].start <= caret) ++line;
  int to = line + lines;
  if (to < 0) return 0;
  if (to >= count) return int(units_.size());
  int start = text.Lines()[size_t(to)].start,
      end = to + 1 < count ? text.Lines()[size_t(to) + 1].start - 1 : int(text.Characters().size()) - 1;
  float x = text.Characters()[size_t(caret)].x;
  while (start < end && text.Characters()[size_t(start)].x + text.Characters()[size_t(start)].width / 2 < x) ++start;
  return first_ + start;
}

void InputField::Move(int to, bool select) { Select(select ? anchor_ : to, to); }

void InputField::Keys() {
  bool select = Input::GetKey(Key::Shift), command = Input::GetKey(Key::Control) || Input::GetKey(Key::Command);
  int from = std::min(anchor_, caret_), to = std::max(anchor_, caret_);
  if (Input::KeyTyped(Key::Left)) Move(from != to && !select ? from : Beside(caret_, -1), select);
  if (Input::KeyTyped(Key::Right)) Move(from != to && !select ? to : Beside(caret_, 1), select);
  if (Input::KeyTyped(Key::Up)) Move(LineAway(-1), select);
  if (Input::KeyTyped(Key::Down)) Move(LineAway(1), select);
  if (Input::KeyDown(Key::Home)) Move(0, select);
  if (Input::KeyDown(Key::End)) Move(int(units_.size()), select);
  if (command && Input::KeyDown(Key::A)) SelectAll();
  const std::u16string old = units_;
  auto eraseSelection = [this] { Erase(std::min(anchor_, caret_), std::max(anchor_, caret_)); };
  const bool cuts = command && Input::KeyDown(Key::X);
  if ((cuts || (command && Input::KeyDown(Key::C))) && from != to && !Hidden()) {
    Clipboard::Text(ToUtf8(std::u16string_view(units_).substr(size_t(from), size_t(to - from))));
    if (cuts) eraseSelection();
  }
  if (command && Input::KeyTyped(Key::V)) eraseSelection(), Insert(ToUtf16(Clipboard::Text()));
  if (Input::KeyTyped(Key::Delete)) {
    if (anchor_ == caret_) caret_ = Beside(caret_, 1);
    eraseSelection();
  }
  if (units_ != old) Changed(true);
}

void InputField::Type(const std::string& typed) {
  std::u16string old = units_;
  for (char16_t unit : ToUtf16(typed)) {
    int from = std::min(anchor_, caret_), to = std::max(anchor_, caret_);
    if (unit == '\n' && lines_ != Lines::MultiLineNewline) {
      if (units_ != old) Changed(true);
      std::string text = text_;
      OnSubmit(text);
      if (EventSystem* events = EventSystem::Current(); events && focused_) events->SetSelected(nullptr);
      return;
    }
    if (unit == '\b') {
      if (from < to || from > 0) Erase(from < to ? from : Beside(from, -1), to);
      continue;
    }
    // The halves of a character come one after the other.
    if (unit >= 0xD800 && unit < 0xDC00) {
      half_ = unit;
      continue;
    }
    if (from < to) Erase(from, to);
    char16_t both[2] = {half_, unit};
    bool second = unit >= 0xDC00 && unit < 0xE000;
    if (!second || half_) Insert(second ? std::u16string_view(both, 2) : std::u16string_view(&unit, 1));
    half_ = 0;
  }
  if (units_ != old) Changed(true);
}

void InputField::OnUpdateSelected(BaseEventData&) {
  if (!focused_) return;
  if (Input::KeyDown(Key::Escape)) {
    Set(before_, true);
    if (EventSystem* events = EventSystem::Current()) events->SetSelected(nullptr);
    return;
  }
  Keys();
  if (focused_ && !Input::Text().empty()) Type(Input::Text());
}

void InputField::ActivateInputField() {
  if (!ActiveAndEnabled() || !IsInteractable()) return;
  if (EventSystem* events = EventSystem::Current(); events && events->CurrentSelected() != gameObject())
    return events->SetSelected(gameObject());
  if (focused_) return;
  focused_ = true;
  before_ = text_;
  anchor_ = caret_ = int(units_.size());
  Show();
}
void InputField::DeactivateInputField() {
  if (!focused_) return;
  focused_ = false;
  Show();
  std::string text = text_;
  OnEndEdit(text);
}

void InputField::EndWritingIn(GameObject* node) {
  EventSystem* events = EventSystem::Current();
  GameObject* selected = events ? events->CurrentSelected() : nullptr;
  if (selected && selected->transform()->IsChildOf(node->transform())) events->SetSelected(nullptr);
}

void InputField::OnSelect(BaseEventData& data) {
  Selectable::OnSelect(data);
  ActivateInputField();
}
void InputField::OnDeselect(BaseEventData& data) {
  DeactivateInputField();
  Selectable::OnDeselect(data);
}

int InputField::Under(const PointerEventData& data) const {
  Vec2 point;
  if (!label_ || !label_->rectTransform()->ScreenToLocal(data.position, data.pressCamera, point)) return caret_;
  const TextGenerator& text = label_->Generator();
  size_t line = 0;
  while (line + 1 < text.Lines().size() && text.Lines()[line + 1].top > point.y) ++line;
  int at = text.Lines().empty() ? 0 : text.Lines()[line].start;
  int end = line + 1 < text.Lines().size() ? text.Lines()[line + 1].start - 1 : int(text.Characters().size()) - 1;
  while (at < end && text.Characters()[size_t(at)].x + text.Characters()[size_t(at)].width / 2 < point.x) ++at;
  return Beside(first_ + at - 1, 1);
}

// In a list a finger may only be about to scroll: there a tap begins the writing, not a press.
GameObject* InputField::DraggedInstead() const {
  return focused_ || !transform()->Parent() ? nullptr : EventSystem::HandlerOf<IDragHandler>(transform()->Parent()->gameObject());
}
void InputField::OnPointerDown(PointerEventData& data) {
  if (DraggedInstead()) return;
  Selectable::OnPointerDown(data);
  if (focused_ && data.button == InputButton::Left) Move(Under(data), false);
}
void InputField::OnInitializePotentialDrag(PointerEventData& data) {
  if (GameObject* list = DraggedInstead()) data.pointerDrag = list;
  else data.useDragThreshold = false;
}
void InputField::OnPointerClick(PointerEventData& data) {
  if (data.button != InputButton::Left || focused_) return;
  ActivateInputField();
  if (focused_) Move(Under(data), false);
}
void InputField::OnDrag(PointerEventData& data) {
  if (focused_ && data.button == InputButton::Left) Move(Under(data), true);
}

// False when nothing has changed since the last time.
bool InputField::Measure() {
  TextSettings settings = label_->GenerationSettings(label_->rectTransform()->Size());
  settings.vertical = VerticalWrapMode::Overflow;
  settings.anchor = TextAnchor::UpperLeft;
  return measure_.Populate(disguised_, settings);
}
// The font may come late, and the room change.
void InputField::LateUpdate() {
  if (label_ && label_->rectTransform() && Measure()) Show();
}

// Shows the part of the text around the caret that has room.
void InputField::Show() {
  if (placeholder_) placeholder_->Enabled(units_.empty());
  if (!label_ || !label_->rectTransform()) return;
  label_->RichText(false);
  label_->HorizontalOverflow(lines_ == Lines::SingleLine ? HorizontalWrapMode::Overflow : HorizontalWrapMode::Wrap);
  const std::u16string shown = Hidden() ? std::u16string(units_.size(), u'*') : units_;
  disguised_ = ToUtf8(shown);
  const int caret = focused_ ? caret_ : 0;
  int first = std::min(first_, caret), end = int(shown.size());
  const Vec2 room = label_->rectTransform()->Size();
  Measure();
  const auto& characters = measure_.Characters();
  const auto& lines = measure_.Lines();
  if (label_->Font() && lines_ == Lines::SingleLine) {
    auto x = [&](int at) { return characters[size_t(at)].x; };
    while (first < caret && x(caret) - x(first) > room.x) first = Beside(first, 1);
    while (end > first + 1 && end > caret && x(end) - x(first) > room.x + 0.5f) end = std::max(Beside(end, -1), first);
    if (end == int(shown.size()))
      while (first > 0 && x(end) - x(Beside(first, -1)) <= room.x) first = Beside(first, -1);
  } else if (label_->Font() && !lines.empty()) {
    size_t top = 0, caretLine = 0;
    while (top + 1 < lines.size() && lines[top + 1].start <= first) ++top;
    while (caretLine + 1 < lines.size() && lines[caretLine + 1].start <= caret) ++caretLine;
    while (top < caretLine && lines[top].top - lines[caretLine].top + lines[caretLine].height > room.y + 0.5f) ++top;
    first = lines[top].start;
  }
  first_ = first;
  label_->text(ToUtf8(std::u16string_view(shown).substr(size_t(first), size_t(end - first))));

  if (focused_ && !mark_) {
    mark_ = GameObject::CreateWith<RectTransform>("Caret", label_->transform()->Parent())->AddComponent<CaretGraphic>();
    mark_->field = this;
    mark_->RaycastTarget(false);
    mark_->transform()->SiblingIndex(label_->transform()->SiblingIndex());
  }
  if (mark_) {
    RectTransform *from = label_->rectTransform(), *to = mark_->rectTransform();
    to->Anchors(from->AnchorMin(), from->AnchorMax());
    to->Pivot(from->Pivot());
    to->SizeDelta(from->SizeDelta());
    to->AnchoredPosition(from->AnchoredPosition());
    mark_->Touched();
  }
}

void InputField::OnEnable() {
  Selectable::OnEnable();
  units_ = ToUtf16(text_);
  Show();
}
void InputField::OnDisable() {
  DeactivateInputField();
  Selectable::OnDisable();
}

void InputField::Fields(FieldList& f) {
  Selectable::Fields(f);
  f("text", text_);
  f("textComponent", label_);
  f("placeholder", placeholder_);
  f("characterLimit", limit_);
  f("contentType", content_);
  f("lineType", lines_);
}

}  // namespace host
