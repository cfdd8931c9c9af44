/*
 * Opens a list of options by cloning a template, and keeps the chosen index and the caption that
 * shows it. Show prepares the template's item, clones the template, fills the clone with an entry
 * per option, raises it above the other canvases and lays an invisible blocker right below it. A
 * toggled entry goes through Chosen to Value and then Hide; a press on the blocker goes straight
 * to Hide. The open state is held in list_ and blocker_, which Hide clears together, and a list_
 * that is set keeps Show from opening a second one.
 */
#include "host/canvas/Dropdown.h"

#include "host/base/Format.h"
#include "host/base/Log.h"
#include "host/canvas/Canvas.h"
#include "host/canvas/GraphicRaycaster.h"
#include "host/canvas/Image.h"
#include "host/canvas/RectTransform.h"
#include "host/canvas/Text.h"
#include "host/draw/Sprite.h"
#include "host/objects/Copies.h"
#include "host/objects/GameObject.h"

namespace host {

REGISTER(Dropdown);
REGISTER(DropdownItem);

namespace {

constexpr int kListOrder = 30000;  // over everything else

// Either target may be null and is then left alone. An option without a sprite switches the image
// off, so that no empty box is drawn in its place.
void Show(TextGraphic* text, Image* image, const Dropdown::OptionData& option) {
  if (text) text->text(option.text);
  if (!image) return;
  image->Sprite(option.image);
  image->Enabled(option.image.get() != nullptr);
}

// A canvas of its own, to lie over the others.
void Raise(GameObject* object, int order) {
  // The template may have brought a canvas or raycaster along, hence get or add. The raycaster
  // makes the raised canvas reachable by pointers whatever the canvases above it say.
  auto* canvas = object->GetOrAddComponent<Canvas>();
  canvas->OverrideSorting(true);
  canvas->SortingOrder(order);
  object->GetOrAddComponent<GraphicRaycaster>();
}

// A list that would leave the screen opens to the other side.
void KeepInside(RectTransform& list, const RectTransform& root) {
  const Rect place = list.RectIn(root);
  if (place.y >= root.Rect().y && place.yMax() <= root.Rect().yMax()) return;
  auto flip = [](Vec2 v) { return Vec2(v.x, 1 - v.y); };
  const Vec2 position = list.AnchoredPosition();
  // Mirrors the vertical part and keeps x. The new lower anchor comes from the old upper one, so
  // min stays below max: anchors 0 to 0.25 become 0.75 to 1, a pivot of 1 becomes 0 and an offset
  // of -2 becomes 2.
  list.Anchors(flip(list.AnchorMax()) * Vec2(0, 1) + list.AnchorMin() * Vec2(1, 0),
               flip(list.AnchorMin()) * Vec2(0, 1) + list.AnchorMax() * Vec2(1, 0));
  list.Pivot(flip(list.Pivot()));
  list.AnchoredPosition({position.x, -position.y});
}

}  // namespace

void Dropdown::OptionData::Fields(FieldList& f) {
  f("text", text);
  f("image", image);
}
void DropdownItem::Fields(FieldList& f) {
  f("text", text);
  f("image", image);
  f("toggle", toggle);
}

TextGraphic* Dropdown::CaptionText() const { return captionText_; }
void Dropdown::CaptionText(TextGraphic* text) {
  captionText_ = text;
  RefreshShownValue();
}
TextGraphic* Dropdown::ItemText() const { return itemText_; }
void Dropdown::ItemText(TextGraphic* text) { itemText_ = text; }

void Dropdown::Set(int value, bool notify) {
  // With three options 7 becomes 2 and -1 becomes 0; without options the value is 0. The
  // comparison comes after the clamp, so a value that lands on the current one raises no event.
  value = std::clamp(value, 0, std::max(int(options_.size()) - 1, 0));
  if (value == value_) return;
  // The value and the caption are up to date before the handlers run, so they can read either.
  value_ = value;
  RefreshShownValue();
  if (notify) OnValueChanged(value);
}

void Dropdown::AddOptions(const std::vector<std::string>& texts) {
  for (const std::string& text : texts) options_.push_back({text, nullptr});
  RefreshShownValue();
}
void Dropdown::AddOptions(const std::vector<OptionData>& options) {
  options_.insert(options_.end(), options.begin(), options.end());
  RefreshShownValue();
}
void Dropdown::ClearOptions() {
  Hide();  // the open list shows those
  options_.clear();
  // Set directly and not through Set, so OnValueChanged isn't raised.
  value_ = 0;
  RefreshShownValue();
}
void Dropdown::RefreshShownValue() {
  static const OptionData none;
  // Options() hands out the list itself, so value_ may point past its end by now. The clamp is for
  // display and leaves value_ as it is; without options the caption is emptied.
  host::Show(captionText_, captionImage_,
             options_.empty() ? none : options_[size_t(std::clamp(value_, 0, int(options_.size()) - 1))]);
}

GameObject* Dropdown::CreateItem(GameObject* item, const OptionData& option, int index) {
  // The copy becomes a sibling of the item, so both share the content object that FillList
  // measures. An override must also answer an object with a DropdownItem whose toggle is set,
  // since FillList uses it unchecked.
  GameObject* made = GameObject::Instantiate(item, item->transform()->Parent());
  made->Name(Format("Item {0}: {1}", index, option.text));
  auto* parts = made->GetComponent<DropdownItem>();
  host::Show(parts->text, parts->image, option);
  return made;
}

// False where the template has none.
bool Dropdown::PrepareItem() {
  auto* toggle = template_ ? template_->gameObject()->GetComponentInChildren<Toggle>(true) : nullptr;
  // The item can't be the template itself: its parent serves as the content, and its copies have
  // to end up inside the list.
  if (!toggle || !toggle->transform()->Parent() || toggle->gameObject() == template_->gameObject()) return false;
  // Written to the template before it is cloned, which is how FillList finds the item in the
  // clone. It is repeated at each opening, so a changed ItemText counts from the next one.
  auto* parts = toggle->gameObject()->GetOrAddComponent<DropdownItem>();
  parts->text = itemText_;
  parts->image = itemImage_;
  parts->toggle = toggle;
  return true;
}

void Dropdown::Show() {
  host::Canvas* canvas = rectTransform() ? rectTransform()->Canvas() : nullptr;
  if (!ActiveAndEnabled() || !IsInteractable() || list_ || !canvas) return;
  if (!PrepareItem()) {
    Console::Write(LogType::Error, "The dropdown \"" + Name() + "\" can't open: its template has no item with a toggle");
    return;
  }
  list_ = GameObject::Instantiate(template_->gameObject(), template_->Parent());
  list_->Name("Dropdown List");
  // Filled before it is switched on, and before KeepInside, which needs the final height to tell
  // whether the list fits.
  Toggle* chosen = FillList();
  list_->SetActive(true);
  Raise(list_, kListOrder);
  RectTransform* root = canvas->RootCanvas()->rectTransform();
  KeepInside(*list_->transform()->rectTransform(), *root);
  Cover(*root);
  if (chosen) chosen->Select();  // whoever loses the selection may close the list
}

// Answers the entry that is chosen already.
Toggle* Dropdown::FillList() {
  auto* item = list_->GetComponentInChildren<DropdownItem>(true)->rectTransform();
  RectTransform *content = item->Parent()->rectTransform(), *list = list_->transform()->rectTransform();
  // What the list has around its content, such as margins. With a list of 150 and a content of 140
  // that is 10.
  const float height = item->Size().y, outside = list->Size().y - content->Size().y;
  Toggle* chosen = nullptr;
  for (size_t i = 0; i < options_.size(); ++i) {
    GameObject* made = CreateItem(item->gameObject(), options_[i], int(i));
    made->transform()->rectTransform()->SetInsetAndSize(1, height * float(i), height);
    auto* choice = made->GetComponent<DropdownItem>()->toggle.get();
    // Marked before the handler is attached and without notifying, or filling the list would
    // already choose an entry and close it.
    choice->SetIsOnWithoutNotify(int(i) == value_);
    if (choice->IsOn()) chosen = choice;
    // The toggle's new state is ignored: pressing the entry that is already on switches it off,
    // and that too must count as a choice and close the list.
    choice->OnValueChanged += {this, [this, i](bool) { Chosen(int(i)); }};
    made->SetActive(true);
  }
  // Hidden after the loop, as the entries are copied from it.
  item->gameObject()->SetActive(false);
  content->SetSize(1, height * float(options_.size()));
  // No larger than its entries.
  if (float full = content->Size().y + std::max(outside, 0.0f); full < list->Size().y) list->SetSize(1, full);
  return chosen;
}

// A press anywhere else closes the list.
void Dropdown::Cover(RectTransform& root) {
  blocker_ = GameObject::CreateWith<RectTransform>("Blocker", &root);
  auto* cover = blocker_->transform()->rectTransform();
  cover->Anchors({0, 0}, {1, 1});
  cover->SizeDelta({0, 0});
  Raise(blocker_, kListOrder - 1);
  // Fully transparent, but a graphic is needed: raycasts hit graphics, and without one the button
  // would get no press.
  blocker_->AddComponent<Graphic>()->Color({0, 0, 0, 0});
  blocker_->AddComponent<Button>()->OnClick += {this, &Dropdown::Hide};
}

void Dropdown::Chosen(int index) {
  // Choosing the current value again raises no event, yet the list still closes.
  Value(index);
  Hide();
}

void Dropdown::Hide() {
  Destroy(list_);
  Destroy(blocker_);
  // Switched off as well as destroyed, so that neither is seen or hit for as long as the object
  // still exists.
  if (list_) list_->SetActive(false);
  if (blocker_) blocker_->SetActive(false);
  list_ = blocker_ = nullptr;
}

void Dropdown::OnPointerClick(PointerEventData& data) {
  if (data.button == InputButton::Left) Show();
}
void Dropdown::OnEnable() {
  Selectable::OnEnable();
  // The template is a pattern and not to be seen. Its clone is switched on by Show once it is
  // filled.
  if (template_) template_->gameObject()->SetActive(false);
  RefreshShownValue();
}
void Dropdown::OnDisable() {
  Hide();
  Selectable::OnDisable();
}

// In the copy it is closed.
void Dropdown::OnCopied(const Copies& copies) {
  Selectable::OnCopied(copies);
  // An open list stands beside the template, so copying the objects around it copies the list too.
  // The copied dropdown would not know of it, as list_ and blocker_ aren't among the Fields.
  DestroyNow(copies.Of(list_.get()));
  DestroyNow(copies.Of(blocker_.get()));
}

void Dropdown::Fields(FieldList& f) {
  Selectable::Fields(f);
  f("template", template_);
  f("captionText", captionText_);
  f("captionImage", captionImage_);
  f("itemText", itemText_);
  f("itemImage", itemImage_);
  f("options", options_);
  f("value", value_);
}

}  // namespace host
