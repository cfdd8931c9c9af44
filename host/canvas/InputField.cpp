/*
 * Turns keys, clipboard, pointer and input-method text into edits of units_, and shows the part
 * around the caret through a label. Insert and EraseSelection change only units_ and the caret;
 * Changed then copies them to text_, calls Show and tells the listeners. Show lays out the whole
 * text in measure_, chooses first_ from it and gives the label the piece that has room. Places in
 * measure_ therefore count from the start of the text, those in the label's own generator from
 * first_, and the caret graphic and the pointer code convert between the two.
 */
#include "host/canvas/InputField.h"

#include "host/base/Clock.h"
#include "host/base/Text.h"
#include "host/canvas/Canvas.h"
#include "host/canvas/EventSystem.h"
#include "host/canvas/RectTransform.h"
#include "host/canvas/Text.h"
#include "host/window/Clipboard.h"
#include "host/window/Desktop.h"
#include "host/window/Input.h"

namespace host {
namespace {

// A flag is two of them.
bool IsFlagLetter(std::u16string_view text, size_t at) {
  // Such a letter is a surrogate pair from U+1F1E6 to U+1F1FF, so both halves have to match.
  return at + 1 < text.size() && text[at] == 0xD83C && text[at + 1] >= 0xDDE6 && text[at + 1] <= 0xDDFF;
}

// An emoji goes on with its second half, what colours or frames it, and others that are joined to it.
bool GoesOn(std::u16string_view text, size_t at) {
  const char16_t unit = text[at], next = at + 1 < text.size() ? text[at + 1] : 0;
  constexpr char16_t kJoiner = 0x200D, kKeycap = 0x20E3, kRegion = 0xDB40;
  const bool isSkin = unit == 0xD83C && next >= 0xDFFB;
  // A letter alone doesn't tell whether it begins or ends a flag, only its distance from the start
  // of the row does.
  size_t flags = at;  // where the row of them begins
  while (IsFlagLetter(text, at) && flags >= 2 && IsFlagLetter(text, flags - 2)) flags -= 2;
  // A letter takes two units and a flag four. In a row that begins at 0, the places 2 and 6 lie
  // inside a flag, while 4 begins the next one.
  const bool endsFlag = (at - flags) % 4 == 2;
  // Reads the unit before, so at must be above 0; Beside asks only for such places.
  return endsFlag || (unit >= 0xDC00 && unit < 0xE000) || (unit >= 0xFE00 && unit < 0xFE10) || isSkin || unit == kJoiner ||
         text[at - 1] == kJoiner || unit == kKeycap || unit == kRegion;
}

// The next place where a character begins.
int Beside(std::u16string_view text, int position, int step) {
  // Steps before it tests, so a position inside the text always moves. Callers use Beside(text, p
  // - 1, 1) to round p up to the next beginning of a character; p itself stays if it is one.
  do position = std::clamp(position + step, 0, int(text.size()));
  while (position > 0 && position < int(text.size()) && GoesOn(text, size_t(position)));
  return position;
}

// The last line that starts at or before the character; 0 where there are no lines.
size_t LineOf(const TextGenerator& text, int character) {
  size_t line = 0;
  while (line + 1 < text.Lines().size() && text.Lines()[line + 1].start <= character) ++line;
  return line;
}

// Where Arabic meets other words, behind a letter is elsewhere than before the next.
struct Place {
  int character = 0;
  bool behindLast = false;
};

// The place in one line that is closest to x, counted in the generator's own text.
Place Nearest(const TextGenerator& text, size_t line, float x) {
  const auto& lines = text.Lines();
  const auto& characters = text.Characters();
  if (characters.empty()) return {};
  const int start = line < lines.size() ? lines[line].start : 0;
  // Holds the answer in this line: if the next one starts at 6, the last place here is 5. The
  // final line runs to the entry that stands for the end of the text.
  const int last = line + 1 < lines.size() ? lines[line + 1].start - 1 : int(characters.size()) - 1;
  auto away = [x](const TextGenerator::Character& c) {
    // Zero anywhere inside the letter. What has no width can win only if the whole line has none,
    // and then the first of the line is taken.
    return c.width > 0 ? std::max({c.x - x, x - c.x - c.width, 0.0f}) : std::numeric_limits<float>::max();
  };
  const auto letters = std::span(characters).subspan(size_t(start), size_t(last + 1 - start));
  const auto letter = std::ranges::min_element(letters, {}, away);
  int at = start + int(letter - letters.begin());
  // With edges at 10 and 20, an x of 17 is 7 from the one and 3 from the other, so the caret goes
  // behind the letter.
  if (letter->width <= 0 || std::abs(letter->before - x) <= std::abs(letter->Behind() - x)) return {at, false};
  ++at;
  while (at < last && characters[size_t(at)].width <= 0) ++at;  // what is drawn with it
  // Going on from the last unit of the line would lead into the next line, hence the min.
  return {std::min(at, last), true};
}

}  // namespace

// The selection and the blinking caret, behind the text.
class CaretGraphic : public Graphic {
  DESCRIBE(CaretGraphic, Graphic)

 public:
  Ref<InputField> field;
  // Restarts the blinking, so that the caret is lit while it moves or the text changes.
  void Touched() {
    since_ = Clock::RealTime();
    SetVerticesDirty();
  }
  // Goes through Caret, which needs the field and its label; the caller checks the label first.
  host::Rect OnScreen() const {
    const host::Rect caret = Caret();
    const Camera* camera = Canvas() ? Canvas()->EventCamera() : nullptr;
    const Vec2 from = RectTransform::WorldToScreen(camera, transform()->TransformPoint({caret.x, caret.y, 0}));
    const Vec2 to = RectTransform::WorldToScreen(camera, transform()->TransformPoint({caret.xMax(), caret.yMax(), 0}));
    return {from.x, from.y, to.x - from.x, to.y - from.y};
  }

 protected:
  unsigned Passes() const override { return kLateUpdate; }
  void LateUpdate() override {
    // Lit for the first half of each second: 1.3 seconds after the last touch it shows, after 1.7
    // it doesn't.
    bool lit = std::fmod(Clock::RealTime() - since_, 1.0f) < 0.5f;
    // The mesh is made anew only when the light flips, not in each frame.
    if (std::exchange(lit_, lit) != lit) SetVerticesDirty();
  }

  void OnPopulateMesh(UIMesh& mesh) override {
    TextGraphic* label = field ? field->label_.get() : nullptr;
    if (!label || !field->focused_) return;
    const TextGenerator& text = label->Generator();
    const bool composes = !field->composed_.empty();
    // The generator holds one entry more than there are units, for the end. Taking off first_ may
    // make from negative: a selection from 3 to 12 with first_ at 5 becomes -2 to 7.
    int count = int(text.Characters().size()) - 1, from = field->SelectionStart() - field->first_;
    // While an input method composes, the range covers its text instead, which gets a thin line
    // below and no filled background.
    int to = (composes ? field->ShownCaret() : field->SelectionEnd()) - field->first_;
    for (size_t i = 0; i < text.Lines().size() && from < to; ++i) {
      const auto& line = text.Lines()[i];
      int end = i + 1 < text.Lines().size() ? text.Lines()[i + 1].start : count;
      // A selection over several lines is cut to each of them, which also drops what lies before
      // the shown part.
      for (int at = std::max(from, line.start); at < std::min(to, end); ++at) {
        const auto& character = text.Characters()[size_t(at)];
        const float bottom = line.top - line.height;
        mesh.AddQuad({character.x, bottom}, {character.x + character.width, composes ? bottom + kThickness : line.top},
                     composes ? ToColor32(label->Color()) : Color32(168, 206, 255, 192), {0, 0}, {1, 1});
      }
    }
    const host::Rect caret = Caret();
    // A selection hides the caret, but composed text doesn't.
    if (lit_ && (from == to || composes) && caret.height > 0)
      mesh.AddQuad({caret.x, caret.y}, {caret.xMax(), caret.yMax()}, ToColor32(label->Color()), {0, 0}, {1, 1});
  }

 private:
  static constexpr float kThickness = 1.5f;

  // Without height where it isn't in the part that shows.
  host::Rect Caret() const {
    const TextGenerator& text = field->label_->Generator();
    const int caret = field->ShownCaret() - field->first_;
    if (caret < 0 || caret >= int(text.Characters().size()) || text.Lines().empty()) return {};
    const auto& line = text.Lines()[LineOf(text, caret)];
    // At the start of a line the letter before it stands in the line above, so there the caret
    // goes by the next one.
    const bool behind = field->behindLast_ && caret > line.start;
    const float x = behind ? text.Characters()[size_t(caret) - 1].Behind() : text.Characters()[size_t(caret)].before;
    return {x, line.top - line.height, kThickness, line.height};
  }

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
  // Runs the present text through Insert again, which cuts it: "hello" under a limit of 3 becomes
  // "hel", and the listeners hear of it.
  Set(std::string(text_), true);
}
void InputField::ContentType(Content content) {
  content_ = content;
  Set(std::string(text_), true);
  // Set shows nothing anew if the text stays the same, yet the stars of a password may have to
  // come or go.
  Show();
}
void InputField::LineType(Lines lines) {
  lines_ = lines;
  // Leaving MultiLineNewline drops the returns and tabs that the text already has.
  Set(std::string(text_), true);
  Show();
}

// Judges one unit by the text as it is before the insertion. Of a surrogate pair Insert passes
// only the first half.
bool InputField::Accepts(const std::u16string& text, size_t at, char16_t unit) const {
  bool digit = unit >= '0' && unit <= '9', letter = (unit >= 'a' && unit <= 'z') || (unit >= 'A' && unit <= 'Z');
  // A carriage return is never taken, so a pasted "\r\n" leaves a single newline.
  if (unit == '\n' || unit == '\r') return unit == '\n' && lines_ == Lines::MultiLineNewline;
  if (unit < ' ') return unit == '\t' && lines_ == Lines::MultiLineNewline;
  switch (content_) {
    case Content::Pin: return digit;
    case Content::IntegerNumber:
    case Content::DecimalNumber:
      if (at == 0 && text.starts_with(u'-')) return false;  // nothing before the sign
      // A sign goes only to the very start, and a second point is refused: "1.5" takes no other.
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

// Puts units in at the caret and doesn't look at the selection, so callers erase that first. They
// also have to call Changed.
void InputField::Insert(std::u16string_view units) {
  for (size_t i = 0; i < units.size();) {
    // A surrogate pair goes in whole or not at all.
    size_t length = units[i] >= 0xD800 && units[i] < 0xDC00 && i + 1 < units.size() ? 2 : 1;
    // Stops at the first character that doesn't fit: with a limit of 5 and 4 units there, an emoji
    // of two units ends it, even if a single letter follows.
    if (limit_ && units_.size() + length > size_t(limit_)) break;
    if (Accepts(units_, size_t(caret_), units[i])) {
      units_.insert(size_t(caret_), units.substr(i, length));
      anchor_ = caret_ += int(length);
      behindLast_ = true;
    }
    i += length;
  }
}
// Without a selection this removes nothing and leaves the caret where it is.
void InputField::EraseSelection() {
  const int from = SelectionStart();
  units_.erase(size_t(from), size_t(SelectionEnd() - from));
  anchor_ = caret_ = from;
  behindLast_ = true;
}

// Builds the text anew from nothing, so that each character passes the same tests as a typed one.
// The caret returns to its old place as far as the new length allows.
void InputField::Set(std::string_view text, bool notify) {
  int caret = caret_;
  units_.clear();
  anchor_ = caret_ = 0;
  Insert(ToUtf16(text));
  anchor_ = caret_ = std::min(caret, int(units_.size()));
  if (ToUtf8(units_) != text_) Changed(notify);
}

void InputField::Changed(bool notify) {
  text_ = ToUtf8(units_);
  Show();
  // Comes last, so that a listener finds text_ and the label up to date.
  if (notify) OnValueChanged(text_);
}

void InputField::Select(int anchor, int caret) {
  // Has to be read before caret_ is overwritten: a caret that went forwards stays with the letter
  // it has passed.
  behindLast_ = caret > caret_;
  anchor_ = std::clamp(anchor, 0, int(units_.size()));
  caret_ = std::clamp(caret, 0, int(units_.size()));
  Show();
}

// Also among lines that have scrolled out of sight.
int InputField::LineAway(int lines) const {
  // Keeps to the horizontal place of the caret; above the first line it answers the start of the
  // text, below the last one the end.
  if (!label_) return caret_;
  const int to = int(LineOf(measure_, caret_)) + lines;
  if (to < 0) return 0;
  if (to >= int(measure_.Lines().size())) return int(units_.size());
  return Beside(units_, Nearest(measure_, size_t(to), measure_.Characters()[size_t(caret_)].before).character - 1, 1);
}

// In a line that runs from right to left, the key to the left goes on.
int InputField::Leftward() const {
  return !measure_.Lines().empty() && measure_.Lines()[LineOf(measure_, caret_)].leftward ? 1 : -1;
}

void InputField::Move(int to, bool select) { Select(select ? anchor_ : to, to); }

void InputField::Keys() {
  const bool select = Input::GetKey(Key::Shift), command = Input::GetKey(Key::Control) || Input::GetKey(Key::Command);
  // Taken before any move, as Move changes the selection.
  const bool leavesSelection = HasSelection() && !select;
  const int from = SelectionStart(), to = SelectionEnd();
  for (const Key key : {Key::Left, Key::Right}) {
    if (!Input::KeyTyped(key)) continue;
    const int step = key == Key::Left ? Leftward() : -Leftward();
    // An arrow without shift drops the selection and goes to its edge: from 2 to 6, a step back
    // leads to 2 and a step on to 6.
    Move(!leavesSelection ? Beside(units_, caret_, step) : step < 0 ? from : to, select);
  }
  if (Input::KeyTyped(Key::Up)) Move(LineAway(-1), select);
  if (Input::KeyTyped(Key::Down)) Move(LineAway(1), select);
  if (Input::KeyDown(Key::Home)) Move(0, select);
  if (Input::KeyDown(Key::End)) Move(int(units_.size()), select);

  // Cutting, pasting and deleting in one frame are compared as a whole, so the listeners hear of
  // them once.
  const std::u16string old = units_;
  if (command) Shortcuts();
  if (Input::KeyTyped(Key::Delete)) {
    // The anchor stays, so the next character becomes the selection that is erased. At the end of
    // the text nothing is.
    if (!HasSelection()) caret_ = Beside(units_, caret_, 1);
    EraseSelection();
  }
  if (units_ != old) Changed(true);
}

void InputField::Shortcuts() {
  if (Input::KeyDown(Key::A)) SelectAll();
  const bool cuts = Input::KeyDown(Key::X);
  // A hidden text never reaches the clipboard, and cutting it leaves it in place.
  if ((cuts || Input::KeyDown(Key::C)) && HasSelection() && !Hidden()) {
    const auto from = size_t(SelectionStart()), to = size_t(SelectionEnd());
    Clipboard::Text(ToUtf8(std::u16string_view(units_).substr(from, to - from)));
    if (cuts) EraseSelection();
  }
  if (Input::KeyTyped(Key::V)) {
    EraseSelection();
    Insert(ToUtf16(Clipboard::Text()));
  }
}

// Takes the typed text in runs: "ab\bc" inserts "ab", erases the "b" and inserts "c", which leaves
// "ac".
void InputField::Type(const std::string& typed) {
  const std::u16string old = units_, units = ToUtf16(typed);
  for (size_t at = 0, end; at < units.size(); at = end) {
    end = at + 1;
    if (units[at] == '\n' && lines_ != Lines::MultiLineNewline) {
      // text_ must be current before Submit hands it on. What was typed after the return is
      // dropped.
      if (units_ != old) Changed(true);
      return Submit();
    }
    if (units[at] == '\b') {
      if (!HasSelection()) anchor_ = Beside(units_, caret_, -1);
      EraseSelection();
      continue;
    }
    end = std::min(units.find_first_of(u"\b\n", end), units.size());
    EraseSelection();
    Insert(std::u16string_view(units).substr(at, end - at));
  }
  if (units_ != old) Changed(true);
}

void InputField::Submit() {
  // A copy, as a listener may set the text while it is being told.
  std::string text = text_;
  OnSubmit(text);
  // A listener may already have ended the writing; then the selection is no longer this field's to
  // clear.
  if (EventSystem* events = EventSystem::Current(); events && focused_) events->SetSelected(nullptr);
}

void InputField::Compose(std::u16string composed) {
  // Also the usual frame without an input method: both are empty, and the selection must survive
  // it.
  if (composed == composed_) return;
  if (HasSelection()) {
    EraseSelection();
    Changed(true);
  }
  composed_ = std::move(composed);
  Show();
}

// What shows already becomes text.
void InputField::EndComposing() {
  const std::string composed = Input::Composing();
  Desktop::EndWriting();
  // Emptied before Type, whose Show would otherwise draw the same text twice, once as text and
  // once as composed.
  composed_.clear();
  Type(composed);
}

void InputField::OnUpdateSelected(BaseEventData&) {
  if (!focused_) return;
  if (Input::KeyDown(Key::Escape)) {
    Input::EndComposing();  // given up, too
    if (!keepsOnEscape_) {
      // Put back before the field is left, so that OnEndEdit reports the old text.
      Set(before_, true);
      Input::Use(Key::Escape);
    }
    if (EventSystem* events = EventSystem::Current()) events->SetSelected(nullptr);
    return;
  }
  Keys();
  // Keys may call listeners that end the writing, and Type may submit, so the focus is asked for
  // again each time.
  if (focused_ && !Input::Text().empty()) Type(Input::Text());
  if (focused_) Compose(ToUtf16(Input::Composing()));
}

void InputField::ActivateInputField() {
  if (!ActiveAndEnabled() || !IsInteractable()) return;
  // Selecting comes back here through OnSelect, and then the field is the selected one and goes on
  // below. Without an event system it takes the focus at once.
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
  // Cleared first, so that a second call returns at once and a return in the composed text doesn't
  // clear the selection again.
  focused_ = false;
  EndComposing();
  Show();
  std::string text = text_;
  OnEndEdit(text);
}

void InputField::EndWritingIn(GameObject* node) {
  EventSystem* events = EventSystem::Current();
  GameObject* selected = events ? events->CurrentSelected() : nullptr;
  // Goes for whatever is selected at or below the node, a field or not.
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

void InputField::MoveUnder(const PointerEventData& data, bool select) {
  Vec2 point;
  if (!label_ || !label_->rectTransform()->ScreenToLocal(data.position, data.pressCamera, point)) return;
  const TextGenerator& text = label_->Generator();
  // Tops fall from line to line, so this ends at the last one whose top is above the point; a
  // point above them all gets the first.
  size_t line = 0;
  while (line + 1 < text.Lines().size() && text.Lines()[line + 1].top > point.y) ++line;
  const Place place = Nearest(text, line, point.x);
  Move(Beside(units_, first_ + place.character - 1, 1), select);
  // After Move, since Select sets its own guess.
  behindLast_ = place.behindLast;
}

// In a list a finger may only be about to scroll: there a tap begins the writing, not a press.
GameObject* InputField::DraggedInstead() const {
  return focused_ || !transform()->Parent() ? nullptr : EventSystem::HandlerOf<IDragHandler>(transform()->Parent()->gameObject());
}
void InputField::OnPointerDown(PointerEventData& data) {
  if (DraggedInstead()) return;
  Selectable::OnPointerDown(data);
  if (!focused_ || data.button != InputButton::Left) return;
  // Composed text belongs to the old caret; it has to become text there before the caret moves
  // away.
  if (!composed_.empty()) EndComposing();
  MoveUnder(data, false);
}
void InputField::OnInitializePotentialDrag(PointerEventData& data) {
  if (GameObject* list = DraggedInstead()) data.pointerDrag = list;
  else data.useDragThreshold = false;
}
void InputField::OnPointerClick(PointerEventData& data) {
  // If the field had the focus, the press has already placed the caret.
  if (data.button != InputButton::Left || focused_) return;
  ActivateInputField();
  // Activating may be refused, as for a field that isn't interactable.
  if (focused_) MoveUnder(data, false);
}
void InputField::OnDrag(PointerEventData& data) {
  if (focused_ && data.button == InputButton::Left) MoveUnder(data, true);
}

// False when nothing has changed since the last time.
bool InputField::Measure() {
  TextSettings settings = label_->GenerationSettings(label_->rectTransform()->Size());
  settings.vertical = VerticalWrapMode::Overflow;
  settings.anchor = TextAnchor::UpperLeft;
  // Show gives the label a direction that it took from here; left in, the measure would follow its
  // own last answer.
  settings.leftward = {};
  return measure_.Populate(measured_, settings);
}
// The font may come late, and the room change.
void InputField::LateUpdate() {
  if (label_ && label_->rectTransform() && Measure()) Show();
  if (focused_) Desktop::WriteAt(mark_ && label_ ? mark_->OnScreen() : host::Rect());
}

// Of a single line that is longer than its room: moves on only as far as the caret needs it. Answers where it ends.
int InputField::ScrollAlong(int caret, float room) {
  const int all = int(shown_.size());
  // Summed up, as places fall where the text runs from right to left.
  std::vector<float> before(1);
  // Widths of 5, 7 and 6 give 0, 5, 12 and 18, so the units from 1 to 3 take 13.
  for (const auto& character : measure_.Characters()) before.push_back(before.back() + character.width);
  auto width = [&](int from, int to) { return before[size_t(to)] - before[size_t(from)]; };
  // First the start moves on until the caret fits, then the end comes back, but not past the
  // caret. With six letters of 10, a room of 35 and the caret at 5, first_ goes from 0 to 2 and
  // the end from 6 to 5. If the end of the text shows, the start goes back to fill the room that
  // deleting has left.
  int end = all;
  while (first_ < caret && width(first_, caret) > room) first_ = Beside(shown_, first_, 1);
  while (end > first_ + 1 && end > caret && width(first_, end) > room + 0.5f) end = std::max(Beside(shown_, end, -1), first_);
  if (end == all)
    while (first_ > 0 && width(Beside(shown_, first_, -1), end) <= room) first_ = Beside(shown_, first_, -1);
  return end;
}

// The same for several lines. All that follow are drawn.
void InputField::ScrollDown(int caret, float room) {
  const auto& lines = measure_.Lines();
  // Show has already taken first_ back to the caret if that was further up, so only the way down
  // is left.
  size_t top = LineOf(measure_, first_);
  const size_t bottom = LineOf(measure_, caret);
  while (top < bottom && lines[top].top - lines[bottom].top + lines[bottom].height > room + 0.5f) ++top;
  // The part begins with a whole line. With lines of 20 and a room of 50, a caret in the fourth
  // puts the third on top.
  first_ = lines[top].start;
}

// Shows the part of the text around the caret that has room.
void InputField::Show() {
  shown_ = units_;
  if (!composed_.empty()) shown_.insert(size_t(caret_), composed_);
  if (placeholder_) placeholder_->Enabled(shown_.empty());
  // One star for each unit, not for each character, so that the caret and first_ count the same in
  // both.
  if (Hidden()) shown_.assign(shown_.size(), u'*');
  measured_ = ToUtf8(shown_);
  // Without a label the text is still kept, and measured_ is ready for when one comes.
  if (!label_ || !label_->rectTransform()) return;
  // What the player types must show as it is, not be read as markup.
  label_->RichText(false);
  label_->HorizontalOverflow(lines_ == Lines::SingleLine ? HorizontalWrapMode::Overflow : HorizontalWrapMode::Wrap);
  Measure();
  const Vec2 room = label_->rectTransform()->Size();
  // A field without the focus shows its beginning, as the min below then takes first_ to 0.
  const int caret = focused_ ? ShownCaret() : 0;
  const bool along = label_->Font() && lines_ == Lines::SingleLine;
  int end = int(shown_.size());
  first_ = std::min(first_, caret);
  if (along) end = ScrollAlong(caret, room.x);
  else if (label_->Font() && !measure_.Lines().empty()) ScrollDown(caret, room.y);
  // Also where the part begins with a word of the other kind.
  label_->Leftward(along ? std::optional(measure_.Lines()[0].leftward) : std::nullopt);
  auto show = [&] { label_->text(ToUtf8(std::u16string_view(shown_).substr(size_t(first_), size_t(end - first_)))); };
  show();
  // Joined letters may take a wider form where their word is cut.
  while (along && end > first_ + 1 && label_->Generator().Extents().width > room.x + 0.5f) {
    // Takes from the end as long as that lies behind the caret, and only then from the start, so
    // the caret stays in the part.
    if (end > caret) end = std::max(Beside(shown_, end, -1), first_);
    else first_ = Beside(shown_, first_, 1);
    show();
  }
  ShowCaret();
}

void InputField::ShowCaret() {
  // Made when the field first has the focus, then kept; without the focus it draws nothing.
  if (focused_ && !mark_) {
    mark_ = GameObject::CreateWith<RectTransform>("Caret", label_->transform()->Parent())->AddComponent<CaretGraphic>();
    mark_->field = this;
    mark_->RaycastTarget(false);
    // Takes the label's place among its siblings, which puts it before the label and so behind the
    // letters.
    mark_->transform()->SiblingIndex(label_->transform()->SiblingIndex());
  }
  if (!mark_) return;
  RectTransform *from = label_->rectTransform(), *to = mark_->rectTransform();
  // With the same rectangle as the label, the places of the label's generator hold for the caret
  // without conversion.
  to->Anchors(from->AnchorMin(), from->AnchorMax());
  to->Pivot(from->Pivot());
  to->SizeDelta(from->SizeDelta());
  to->AnchoredPosition(from->AnchoredPosition());
  mark_->Touched();
}

void InputField::OnEnable() {
  Selectable::OnEnable();
  // Fields reads and writes only text_, so the units have to be made from it before anything is
  // shown or edited.
  units_ = ToUtf16(text_);
  Show();
}
void InputField::OnDisable() {
  // While the base is still enabled, so that composed text is kept and OnEndEdit is called.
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
  f("keepsOnEscape", keepsOnEscape_);
}

}  // namespace host
