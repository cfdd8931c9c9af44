/*
 * Swaps the parts of a dropdown entry as it gains and loses the focus. A click first prepares the
 * template, then lets the base class open the list through CreateItem, and at last calls Show on
 * each entry. From then on the select and deselect events drive Show.
 */
#include "ui/widgets/layout/DropdownEx.h"

#include "host/base/Format.h"
#include "host/base/Log.h"
#include "host/canvas/RectTransform.h"
#include "host/draw/Sprite.h"
#include "host/objects/GameObject.h"

using host::GameObject;

REGISTER(DropdownEx);
REGISTER(DropdownEx::DropdownItemEx);

namespace {

// A part that lies on the entry's own node would take the whole entry along.
void ShowPart(host::Component* part, const GameObject* entry, bool show) {
  if (part && part->gameObject() == entry) part->Enabled(show);
  else if (part) part->gameObject()->SetActive(show);
}

}  // namespace

void DropdownEx::DropdownItemEx::Show(bool selected) {
  isSelect = selected;
  auto* item = GetComponent<host::DropdownItem>();
  if (!item) return;
  // The second label has no text of its own from the option, so it takes over what the first one
  // says.
  if (textUnSelect && item->text) textUnSelect->text(item->text->text());
  ShowPart(textUnSelect, gameObject(), !selected);
  ShowPart(imageUnSelect, gameObject(), !selected);
  ShowPart(item->text, gameObject(), selected);
}

void DropdownEx::DropdownItemEx::Fields(host::FieldList& f) {
  f("textUnSelect", textUnSelect);
  f("imageUnSelect", imageUnSelect);
}

void DropdownEx::PrepareTemplate() {
  auto* entry = Template() ? Template()->gameObject()->GetComponentInChildren<host::Toggle>(true) : nullptr;
  if (!entry) return;
  auto outside = [&](const host::Component* part) { return part && !part->transform()->IsChildOf(entry->transform()); };
  // The parts have to lie inside the entry to be cloned with it. With a stray one the template
  // isn't set up, but the click goes on to the base class.
  if (const char* stray = outside(unSelectItemImage) ? "Image" : outside(unSelectItemText) ? "Text" : nullptr)
    return host::Console::Write(
        host::LogType::Error,
        Format("The dropdownEx template is not valid. The UnselectItem {0} must be on the item GameObject or children of it.",
               stray));
  auto* item = entry->gameObject()->GetOrAddComponent<DropdownItemEx>();
  item->textUnSelect = unSelectItemText;
  item->imageUnSelect = unSelectItemImage;
}

void DropdownEx::OnPointerClick(host::PointerEventData& data) {
  PrepareTemplate();
  Dropdown::OnPointerClick(data);
  // Entries that got no select event haven't been through Show yet, and their second label would
  // keep the template's text. One that was selected during opening keeps its state through
  // isSelect.
  if (List())
    for (DropdownItemEx* item : List()->GetComponentsInChildren<DropdownItemEx>()) item->Show(item->isSelect);
}

GameObject* DropdownEx::CreateItem(GameObject* item, const OptionData& option, int index) {
  auto* extra = item->GetOrAddComponent<DropdownItemEx>();
  // Set before the base call, so that the entry made from this item already has the current
  // sprite.
  if (extra->imageUnSelect && unSelectItemImage) extra->imageUnSelect->Sprite(unSelectItemImage->Sprite());
  GameObject* made = Dropdown::CreateItem(item, option, index);
  auto* parts = made->GetComponent<host::DropdownItem>();
  ShowPart(parts->text, made, false);
  ShowPart(parts->image, made, false);
  return made;
}

void DropdownEx::Fields(host::FieldList& f) {
  Dropdown::Fields(f);
  f("unSelectItemText", unSelectItemText);
  f("unSelectItemImage", unSelectItemImage);
}
