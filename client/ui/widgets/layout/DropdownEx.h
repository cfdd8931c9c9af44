#pragma once
#include "host/canvas/Dropdown.h"
#include "host/canvas/Image.h"
#include "host/canvas/Text.h"

// A dropdown whose entries have a second label and image, which stand in while an entry hasn't the focus.
class DropdownEx : public host::Dropdown {
  DESCRIBE(DropdownEx, host::Dropdown)

 public:
  class DropdownItemEx : public host::Component, public host::ISelectHandler, public host::IDeselectHandler {
    DESCRIBE(DropdownItemEx, host::Component)

   public:
    Ref<host::TextGraphic> textUnSelect;
    Ref<host::Image> imageUnSelect;
    bool isSelect = false;

    void OnSelect(host::BaseEventData&) override { Show(true); }
    void OnDeselect(host::BaseEventData&) override { Show(false); }
    void Fields(host::FieldList& f) override;

   private:
    friend class DropdownEx;
    void Show(bool selected);
  };

  // Inside the template's entry.
  Ref<host::TextGraphic> unSelectItemText;
  Ref<host::Image> unSelectItemImage;

  void RefreshShownValueUnselect() {}
  void OnPointerClick(host::PointerEventData& data) override;
  void Fields(host::FieldList& f) override;

 protected:
  host::GameObject* CreateItem(host::GameObject* item, const OptionData& option, int index) override;

 private:
  void PrepareTemplate();
};
