/*
 * Runs a number up to its target on a timer and writes it as text. Run shows the start and sets
 * the timer, Step adds a fixed amount, and StopRun ends on the exact target; the derived classes
 * format in Show.
 */
#include "ui/framework/controls/GameJumpNumber.h"

#include "engine/core/TimerMod.h"
#include "host/base/Numbers.h"

using host::Format;

namespace VlkGame {

void JumpingNumber::Run(int64_t from, int64_t to, float time, float perTime, const Func<void>& endCall) {
  StopTimer();
  EndCall = endCall;
  fromNum_ = from;
  toNum_ = to;
  Show(from);
  if (to < 0 || time <= 0) return;
  if (perTime <= 0) return StopRun();
  int steps = host::Truncate(time / perTime);
  // From 0 to 100 in 1 second at 0.08 gives 12 steps of 8. At least 1, so a target below the start
  // ends the run at the first Step.
  perChange_ = std::max<int64_t>(steps > 0 ? (to - from) / steps : 1, 1);
  TimerMod::SetTimeInterval({this, &JumpingNumber::Step}, perTime);
}

void JumpingNumber::Step() {
  if (fromNum_ >= toNum_ - perChange_) return StopRun();
  fromNum_ += perChange_;
  Show(fromNum_);
}
void JumpingNumber::StopRun() {
  StopTimer();
  // toNum_ is -1 until the first Run, so disposing of an unused label writes nothing.
  if (toNum_ >= 0) Show(toNum_);
}
void JumpingNumber::StopTimer() { TimerMod::RemoveTimeaction({this, &JumpingNumber::Step}); }

void GameJumpNumber::SetFormatText(int64_t num) {
  // 1234 becomes "12.3%".
  if (PercentageFormat) Text(Format("{0:F1}%", float(num) * 0.01f));
  else if (ThousandFormat) Text(Format("{0:N0}", num));
  else Text(std::to_string(num));
}

void GameCurrencyJumpNumber::StartRun(int type, const std::vector<std::string>& typeSize, int64_t from, int64_t to, float time,
                                      float perTime, const Func<void>& endCall) {
  type_ = type;
  typeSize_ = typeSize;
  Run(from, to, time, perTime, endCall);
}

void GameCurrencyJumpNumber::SetFormatText(int type, const std::vector<std::string>& typeSize, double num) {
  if (type < 0 || type > 2) return;
  double unit = type == 2 ? 1000 : 10000;
  size_t at = 0;
  while (num >= unit && at + 1 < typeSize.size()) {
    num /= unit;
    ++at;
  }
  if (at == 0) Text(Format(type == 2 ? "{0:N0}" : "{0:0}", num));
  else if (num >= unit && type != 2) Text(Format("{0:0}{1}", std::trunc(num), typeSize[at]));  // there is no larger one
  else Text(Format("{0:0.0}{1}", std::trunc(num * 10) / 10, typeSize[at]));
}

}  // namespace VlkGame
