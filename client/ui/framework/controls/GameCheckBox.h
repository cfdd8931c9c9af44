#pragma once
#include "ui/framework/controls/GameButton.h"

namespace VlkGame {

// On or off. While it is on, the toggle's check mark shows, else what is below its child "Background".
class GameCheckBox : public GameTextComponent {
 public:
  using ChangeCallBack = Func<void, bool>;

  virtual bool Checked() const { return tog && tog->IsOn(); }
  virtual void Checked(bool checked);
  bool Enabled() const { return tog && tog->Interactable(); }
  void Enabled(bool enabled);
  bool Activated() const { return tog && tog->Enabled(); }
  void Activated(bool activated);

  void AddChangeCallBack(const ChangeCallBack& call);  // each is held once
  void RemoveChangeCallBack(const ChangeCallBack& call);
  void RemoveAllChangeCalback();
  void SetGray(bool gray) override;
  void OnInit() override;

 protected:
  void Clicked(GameObject* node) override;
  // Switches the toggle at a click on the control, where that doesn't do so by itself.
  void Flip(GameObject* node);

  Ref<host::Toggle> tog;

 private:
  void Refresh(bool on);
  Ref<VkGUI::UIAudio> uiAudio_;
  Ref<host::Transform> background_;
};

// With a text for each of its looks.
class GameToggleEx : public GameCheckBox {
 public:
  using GameCheckBox::Text;
  void Text(std::string_view text) override;
};

class GameToggleButton : public GameCheckBox {
 public:
  void OnInit() override;
};

class GameIndicateCheckBox : public GameCheckBox {
 public:
  void ShowSign(bool show, int num) { badge_.Show(show, num); }
  void OnInit() override;

 private:
  NumberBadge badge_;
};

// With two images, "Checkmark" and "Background", that code switches.
class GameSpecialCheckBox : public GameIndicateCheckBox {
 public:
  Ptr<GameImage> normalSprite, selectSprite;
  using GameCheckBox::Checked;
  void Checked(bool checked) override;
  void OnInit() override;
};

}  // namespace VlkGame
