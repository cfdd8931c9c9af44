#pragma once
#include "host/canvas/Selectable.h"
#include "ui/framework/controls/GameImage.h"
#include "ui/framework/controls/GameLabel.h"

namespace VkGUI {
class UIAudio;
}

namespace VlkGame {

// Reacts to clicks, with a sound. Its captions are the children "Label" (or "Label1") and "Label2", which shows instead
// while the button looks disabled.
class GameButton : public GameTextComponent {
 public:
  Ptr<GameUIComponent> lbEnable, lbDisable;

  bool IsButton() const { return button_; }
  bool Enable() const { return !button_ || button_->Interactable(); }
  void Enable(bool enable);
  bool GrayEnable() const { return Enable(); }
  void GrayEnable(bool enable) {
    Enable(enable);
    SetGray(!enable);
  }
  // The look alone: the button still reacts.
  bool ShowEnable() const { return showEnable_; }
  void ShowEnable(bool enable);
  // For so many seconds after a click the next ones go to the callback instead.
  void SetClickCD(float interval, const Func<void>& busyCallback) {
    cdTime_ = interval;
    cdTips_ = busyCallback;
  }
  void SetGray(bool gray) override;
  void OnInit() override;

 protected:
  void Clicked(GameObject* node) override;

 private:
  Ref<host::Button> button_;
  Ref<host::Image> image_;
  Ref<VkGUI::UIAudio> uiAudio_;
  host::ColorBlock colors_;  // as the template has them
  bool showEnable_ = true;
  float cdTime_ = 0;
  double clicked_ = 0;
  Func<void> cdTips_;
};

// The number on a control: the image "numkuang" and the label "num".
struct NumberBadge {
  std::shared_ptr<GameImage> imgSign;
  std::shared_ptr<GameLabel> lbNum;
  void Bind(GameUIComponent& control);
  void Show(bool show, int num);
};

class GameIndicateButton : public GameButton {
 public:
  void ShowSign(bool show, int num) { badge_.Show(show, num); }
  int Number() const;  // -1 where there is none
  void OnInit() override;

 private:
  NumberBadge badge_;
};

}  // namespace VlkGame
