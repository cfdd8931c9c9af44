/*
 * Counts seconds up or down and writes them as text in the units that the option bits ask for.
 * StartRun enters the control in the update list, and ChangeUpdate then moves the time on until it
 * returns true. The exact time and the last whole second are kept apart, so that the text is made
 * anew only when the whole second changes.
 */
#include "ui/framework/controls/GameCountDown.h"

#include "host/base/Numbers.h"

namespace VlkGame {

using Opt = ECountDownOpt;

std::string GameCountDown::ENDLESS = "遥遥无期";
std::string GameCountDown::DAYSTRING = "天";
std::string GameCountDown::HOURSTRING = "时";
std::string GameCountDown::MINUTESTRING = "分";
std::string GameCountDown::SECONDSTRING = "秒";

void GameCountDown::StartRun(double second, int opt) {
  totalSecond = second;
  isRemove = false;
  AddToUpdateList(this);
  ChangeShowTimeOnly(second, opt);
}
void GameCountDown::ChangeShowTimeOnly(double second, int opt) {
  opt_ = opt;
  countDownSecond_ = second;
  lastCountSecond_ = host::Truncate(second);
  ChangeShowTime();
}
void GameCountDown::Stop() {
  isRemove = true;
  FastDecay = false;
  DeleteToUpdateList(this);
}

float GameCountDown::SetDecayState(int coefficient) {
  FastDecay = coefficient > 0;
  DecayParameter = coefficient;
  // With 600 seconds left and a coefficient of 10, each step takes 10 off, and the result is 600 /
  // 10 / 30 = 2.
  return coefficient > 0 ? float(countDownSecond_ / coefficient / 30) : 0;
}

bool GameCountDown::ChangeUpdate(float ft) {
  if (isRemove) return true;
  bool down = !(opt_ & Opt::ADDMode);
  if (down && !FastDecay && countDownSecond_ <= 0) return false;  // set to 0 by hand
  if (!down) countDownSecond_ += ft;
  else countDownSecond_ -= FastDecay ? float(DecayParameter) : ft;
  if (down && (countDownSecond_ < 0 || (countDownSecond_ == 0 && !FastDecay))) {
    countDownSecond_ = 0;
    FastDecay = false;
    // Set before the callback, so that a StartRun in there can clear it again.
    isRemove = true;
    EndCall();
    return isRemove;  // it may have begun anew
  }
  // Counting down, rounding up keeps 10 on show until 9 is reached.
  auto second = host::Truncate<int64_t>(std::ceil(countDownSecond_));
  if (second == lastCountSecond_) return false;
  lastCountSecond_ = second;
  ChangeShowTime();
  // A condition of 5 calls at 15, 10 and 5; below 1 there is no call and no division by zero.
  if (RemainderCondition >= 1 && int64_t(mShowValue) % RemainderCondition == 0) RemainderCall();
  return isRemove;
}

void GameCountDown::ChangeShowTime() {
  int64_t all = std::max<int64_t>(lastCountSecond_, 0), days = all / 86400, rest = all % 86400;
  mShowValue = double(all);
  if (days >= 1000) return Text(ENDLESS);
  if (opt_ & Opt::SecondValid_Only && !(opt_ & Opt::SecondValueHaveShow)) return Text(std::to_string(all));

  std::string text;
  auto add = [&](int64_t value, bool zero, const std::string& unit) {
    text += (zero && value < 10 ? "0" : "") + std::to_string(value) + unit;
  };
  // Five minutes are "05" with always, "5" with plain and "05" with ifAny, which leaves out a
  // zero; always wins over plain.
  auto part = [&](int64_t value, int always, int plain, int ifAny, const std::string& unit) {
    if (opt_ & (always | plain) || (value > 0 && opt_ & ifAny)) add(value, opt_ & always || !(opt_ & plain), unit);
  };
  if (opt_ & Opt::SecondValueHaveShow) {
    add(all, true, SECONDSTRING);
  } else {
    if (days > 0 && opt_ & Opt::DayValid) add(days, false, DAYSTRING + " ");
    part(rest / 3600, Opt::HourValid, Opt::HourValid_NO, Opt::HourValueHaveShow, HOURSTRING);
    part(rest % 3600 / 60, Opt::MinuteValid, Opt::MinuteValid_NO, Opt::MinuteValueHaveShow, MINUTESTRING);
    if (opt_ & Opt::SecondValid) add(all % 60, true, SECONDSTRING);
    if (opt_ & Opt::SecondValid_NO) add(all % 60, false, SECONDSTRING);
  }
  // Works on a copy, so the pattern stays for the next second.
  size_t at = ShowFormat.find("{0}");
  Text(at == std::string::npos ? text : std::string(ShowFormat).replace(at, 3, text));
}

}  // namespace VlkGame
