#pragma once
#include "engine/core/CountDownMod.h"
#include "ui/framework/GameUIComponent.h"

namespace VkGUI {
class AdvancedText;
}

namespace VlkGame {

// Counts seconds with pictures as digits.
class GameAdvancedCountDown : public GameUIComponent, public ICountDownControl {
 public:
  static int FrameLimit;  // it looks at the time only after so many frames

  Ref<VkGUI::AdvancedText> AdvancedText;
  std::string RepalceStr;  // before each digit, to make a picture of it
  float countDownSecond = 0;
  bool IsAddMode = false;
  int mShowValue = 0;
  bool isRemove = false;  // it has ended, and leaves the countdown module at its next step
  Action<> EndCall;
  std::string showFarmat;  // for the owner, as is the next
  bool IsZeroNoShow = false;

  void StartRun();
  void EndRun();
  void SetEndCallBack(const Func<void>& action) { EndCall = action; }
  void EndTime() { EndCall(); }
  bool ChangeUpdate(float ft) override;
  void OnHide() override { EndRun(); }
  using GameUIComponent::Dispose;
  void Dispose() override { EndRun(); }

 private:
  void Draw();
  float gathered_ = 0;
  int frames_ = 0;
};

}  // namespace VlkGame
