#pragma once
#include "engine/core/CountDownMod.h"
#include "ui/framework/controls/GameLabel.h"

namespace VlkGame {

// How a count-down is written. Flags; the kinds named NO have no leading zero, those named HaveShow only show where there
// is something to show.
struct ECountDownOpt {
  enum : int {
    ADDMode = 2,  // counts up, and never ends
    DayValid = 4,
    HourValid = 16,
    HourValid_NO = 32,
    MinuteValid = 64,
    MinuteValid_NO = 128,
    SecondValid = 256,
    SecondValid_NO = 512,
    SecondValid_Only = 1024,  // all seconds as a plain number
    HourValueHaveShow = 2048,
    MinuteValueHaveShow = 4096,
    SecondValueHaveShow = 8192,  // all seconds with their unit
    All = DayValid | HourValid | MinuteValid | SecondValid,
  };
};

// Counts seconds down in its text, also while it is hidden.
class GameCountDown : public GameLabel, public ICountDownControl {
 public:
  static std::string ENDLESS, DAYSTRING, HOURSTRING, MINUTESTRING, SECONDSTRING;

  Action<> EndCall;        // once, when the time is up
  Action<> RemainderCall;  // whenever the seconds shown are a multiple of the condition
  int RemainderCondition = 0;
  std::string ShowFormat;  // "{0}" in it becomes the time
  double totalSecond = 0, mShowValue = 0;
  bool isRemove = false;  // it has ended, and leaves the countdown module at its next step

  void StartRun(double second, int opt = ECountDownOpt::All);
  void ChangeShowTimeOnly(double second, int opt = ECountDownOpt::All);  // without counting
  void Stop();
  void StopAndSetText(std::string_view textInfo) {
    Stop();
    Text(textInfo);
  }
  void SetEndCallBack(const Func<void>& action) { EndCall = action; }
  void Reset() { countDownSecond_ = 0; }
  float GetSliderValue() const { return totalSecond == 0 ? 1 : float(countDownSecond_ / totalSecond); }
  // Takes so many seconds off each frame from now on; the result is how many seconds that takes at 30 frames a second.
  float SetDecayState(int coefficient);

  bool ChangeUpdate(float ft) override;
  void OnHide() override {}
  using GameUIComponent::Dispose;
  void Dispose() override { Stop(); }

 protected:
  bool FastDecay = false;
  int DecayParameter = 300;  // seconds a frame

 private:
  void ChangeShowTime();
  double countDownSecond_ = 0;
  int64_t lastCountSecond_ = 0;
  int opt_ = 0;
};

}  // namespace VlkGame
