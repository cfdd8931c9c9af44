#pragma once
#include "host/canvas/Slider.h"
#include "ui/framework/controls/GameImage.h"
#include "ui/framework/controls/GameLabel.h"

namespace VlkGame {

// A bar over a slider, with the image "Foreground" and the label "num" where the template has them.
class GameProgressBar : public GameUIComponent {
 public:
  Action<float> OnValueChanged;

  virtual float Value() const { return pb ? pb->Value() : 0; }
  virtual void Value(float value);
  float MaxValue() const { return pb ? pb->MaxValue() : 0; }
  void MaxValue(float value);
  float MinValue() const { return pb ? pb->MinValue() : 0; }
  void MinValue(float value);
  void SetValueWithoutNotify(float input);
  void SetDirection(host::BarDirection direction);
  void SetWholeNumbers(bool wholeNumbers);
  bool Enable() const { return pb && pb->Interactable(); }
  void Enable(bool enable);
  bool Maskable() const { return frontBar && frontBar->Maskable(); }
  void Maskable(bool maskable);
  std::string ValueStr() const { return lbNum ? lbNum->Text() : ""; }
  void ValueStr(std::string_view text);
  std::string StyleName() const { return frontBar ? frontBar->Sprite() : ""; }
  void StyleName(std::string_view sprite);
  // The handle goes when the bar is nearly full.
  void SetFullHideHandle(bool flag);

  // Runs to the value; `txtpro` shows the part of the total meanwhile. A hidden bar stops, and nobody hears of its end.
  void TweenValueWithTime(float endValue, float duration, const Ptr<GameLabel>& txtpro = nullptr, int total = 0,
                          const Func<void>& callback = {});
  void StopTween();
  void OnInit() override;
  void OnHide() override;

 protected:
  Ref<host::Slider> pb;
  Ptr<GameImage> frontBar;
  Ptr<GameLabel> lbNum;
  bool fullHideHandle = false, currHandleState = true;

 private:
  void Changed(float value);
  void ShowHandle();
  void Tick();

  Ptr<GameLabel> txtPro_;
  Func<void> callback_;
  float startValue_ = 0, endValue_ = 0, duration_ = 0;
  double startTime_ = 0;
  int total_ = 0;
};

}  // namespace VlkGame
