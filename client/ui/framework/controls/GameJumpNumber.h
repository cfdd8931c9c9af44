#pragma once
#include "ui/framework/controls/GameLabel.h"

namespace VlkGame {

// Base of the numbers that run up to their new value.
class JumpingNumber : public GameLabel {
 public:
  Action<> EndCall;  // for the owner

  void StopRun();  // shows where it runs to
  void SetEndCallBack(const Func<void>& action) { EndCall = action; }
  using GameUIComponent::Dispose;
  void Dispose() override { StopRun(); }

 protected:
  void Run(int64_t from, int64_t to, float time, float perTime, const Func<void>& endCall);
  virtual void Show(int64_t number) = 0;
  void StopTimer();

 private:
  void Step();
  int64_t fromNum_ = 0, toNum_ = -1, perChange_ = 1;
};

class GameJumpNumber : public JumpingNumber {
 public:
  bool ThousandFormat = true;
  bool PercentageFormat = false;  // of hundredths of a percent

  void StartRun(int64_t from, int64_t to, float time = 1, float perTime = 0.08f, const Func<void>& endCall = {}) {
    Run(from, to, time, perTime, endCall);
  }
  void SetFormatText(int64_t num);

 protected:
  void Show(int64_t number) override { SetFormatText(number); }
};

// Shortened by units. `typeSize` names them from index 1 on: a step of ten thousand each for the types 0 and 1, of a
// thousand for 2.
class GameCurrencyJumpNumber : public JumpingNumber {
 public:
  void StartRun(int type, const std::vector<std::string>& typeSize, int64_t from, int64_t to, float time = 1, float perTime = 0.08f,
                const Func<void>& endCall = {});
  void SetFormatText(int type, const std::vector<std::string>& typeSize, double num);
  using GameUIComponent::Dispose;
  void Dispose() override { StopTimer(); }

 protected:
  void Show(int64_t number) override { SetFormatText(type_, typeSize_, double(number)); }

 private:
  int type_ = 0;
  std::vector<std::string> typeSize_;
};

}  // namespace VlkGame
