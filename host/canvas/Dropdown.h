#pragma once
#include "host/canvas/Selectable.h"

namespace host {

class Image;
class Sprite;
class TextGraphic;

// A choice from a list that opens at a click. The list is a clone of the template, an inactive object below the
// dropdown; inside it stands one item with a Toggle, which is cloned for each option.
class Dropdown : public Selectable, public IPointerClickHandler {
  DESCRIBE(Dropdown, Selectable)

 public:
  struct OptionData {
    std::string text;
    Ref<host::Sprite> image;
    void Fields(FieldList& f);
  };

  Action<int> OnValueChanged;  // also when code changed it

  int Value() const { return value_; }
  void Value(int value) { Set(value, true); }
  void SetValueWithoutNotify(int value) { Set(value, false); }

  // Call RefreshShownValue after a change.
  std::vector<OptionData>& Options() { return options_; }
  void AddOptions(const std::vector<std::string>& texts);
  void AddOptions(const std::vector<OptionData>& options);
  void ClearOptions();
  void RefreshShownValue();

  RectTransform* Template() const { return template_; }
  void Template(RectTransform* list) { template_ = list; }
  // What shows the chosen option, and inside the template each of them.
  TextGraphic* CaptionText() const;
  void CaptionText(TextGraphic* text);
  TextGraphic* ItemText() const;
  void ItemText(TextGraphic* text);

  void Show();
  void Hide();
  // The open list; none while closed.
  GameObject* List() const { return list_; }

  void OnPointerClick(PointerEventData& data) override;
  void Fields(FieldList& f) override;

 protected:
  void OnEnable() override;
  void OnDisable() override;
  void OnScreenShown(bool) override { Hide(); }
  void OnCopied(const Copies& copies) override;
  // An entry of the opening list, made from the template's item.
  virtual GameObject* CreateItem(GameObject* item, const OptionData& option, int index);

 private:
  void Set(int value, bool notify);
  void Chosen(int index);
  bool PrepareItem();
  Toggle* FillList();
  void Cover(RectTransform& root);

  int value_ = 0;
  std::vector<OptionData> options_;
  Ref<RectTransform> template_;
  Ref<TextGraphic> captionText_, itemText_;
  Ref<Image> captionImage_, itemImage_;
  Ref<GameObject> list_, blocker_;
};

// Stands on the entries of an open list.
class DropdownItem : public UIBehaviour {
  DESCRIBE(DropdownItem, UIBehaviour)

 public:
  Ref<TextGraphic> text;
  Ref<Image> image;
  Ref<host::Toggle> toggle;
  void Fields(FieldList& f) override;
};

}  // namespace host
