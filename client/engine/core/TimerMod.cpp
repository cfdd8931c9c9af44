/*
 * Hands callbacks over for execution once their delay has passed, measured on four clocks:
 * pausable or not, scaled or in real time. SetTimeout puts an entry into the shared list, with its
 * due time on the clock that its flags select. Update advances the clocks and scans the list only
 * when a clock has reached its next due time. Fired callbacks go to NextFrameExecute and are not
 * called during the scan. The module turns itself off when the list is empty, and adding a timer
 * turns it on again.
 */
#include "engine/core/TimerMod.h"

#include <algorithm>
#include <limits>

#include "engine/core/TakeOut.h"
#include "engine/core/facade/Common.h"
#include "engine/core/facade/TimerHooks.h"
#include "host/base/Clock.h"

using VlkGame::Facade::Common;

namespace VlkGame {
namespace {

// Marks a step or entry that is done: it never compares as due, and any outstanding time wins the
// minimum against it.
constexpr double kNever = std::numeric_limits<double>::infinity();

}  // namespace

bool TimerMod::pause_ = false;
std::vector<TimerMod::TimeFunc> TimerMod::timeouts_;
TimerMod::TimeClock TimerMod::clocks_[2][2];
double TimerMod::lastTime_ = 0;

float TimerMod::TimeFunc::time() const { return float(due_ - ClockOf(*this).now); }

void TimerMod::TimeFunc::SetFunc(Func<void> fun, float tm) {
  Clear();
  handler = std::move(fun);
  maxTime = tm;
  Reset();
}

// All steps count from the same moment, not from one another. With the clock at 10, times 1 and 3
// give dues 11 and 13, and due_ is the earlier, 11.
void TimerMod::TimeFunc::SetFuncs(const std::vector<Func<void>>& funs, const std::vector<float>& tms) {
  Clear();
  handlers = funs;
  due_ = kNever;
  for (float tm : tms) {
    due_ = std::min(due_, dues_.emplace_back(ClockOf(*this).now + tm));
    maxTime = std::max(maxTime, tm);
  }
}

void TimerMod::TimeFunc::Reset() { due_ = ClockOf(*this).now + maxTime; }

TimerMod& TimerMod::Inst() {
  static auto* inst = new TimerMod;
  return *inst;
}

void TimerMod::SetTimeout(Func<void> fun, float time, bool loop, bool canPause, bool scaledTime) {
  // Written this way round so that NaN, like zero and negative times, also runs at once.
  if (!(time > 0)) {
    if (fun) fun();
    return;
  }
  if (HasAction(fun)) return;
  Inst().Enable(true);
  TimeFunc timeout;
  timeout.SetFunc(std::move(fun), time);
  timeout.loop = loop;
  timeout.canPause = canPause;
  timeout.scaledTime = scaledTime;
  // SetFunc took the due time before the flags were set. They select the clock, and the clocks
  // show different times, so it is taken again.
  timeout.Reset();
  Add(std::move(timeout));
}

void TimerMod::SetTimeout(const std::vector<float>& times, const std::vector<Func<void>>& funs) {
  if (times.size() != funs.size() || times.empty()) return;
  if (std::ranges::find(timeouts_, funs, &TimeFunc::handlers) != timeouts_.end()) return;
  Inst().Enable(true);
  TimeFunc timeout;
  timeout.SetFuncs(funs, times);
  Add(std::move(timeout));
}

void TimerMod::Add(TimeFunc timeout) {
  TimeClock& clock = ClockOf(timeout);
  // The clock stands at the last frame, and this one may have been long.
  double since = timeout.canPause && pause_ ? 0 : host::Clock::RealTimeNow() - lastTime_;
  if (timeout.scaledTime) since *= host::Clock::TimeScale();
  // With the clock at 10 and the last frame 0.25 s ago, a timer of 1 s gets due 11.25 instead of
  // 11, so it doesn't fire early.
  timeout.due_ += since;
  for (double& due : timeout.dues_) due += since;
  clock.next = std::min(clock.next, timeout.due_);
  timeouts_.push_back(std::move(timeout));
}

bool TimerMod::HasAction(const Func<void>& fun) {
  return std::ranges::any_of(timeouts_,
                             [&](const TimeFunc& timeout) { return timeout.handlers.empty() && timeout.handler == fun; });
}

void TimerMod::RemoveTimeaction(const Func<void>& fun) {
  Common::External::Withdraw(fun);
  TakeOut(timeouts_, [&](const TimeFunc& timeout) { return timeout.handlers.empty() && timeout.handler == fun; });
}

void TimerMod::RemoveTimeaction(const std::vector<Func<void>>& funs) {
  for (const Func<void>& fun : funs) Common::External::Withdraw(fun);
  // Single actions have an empty handlers list, so an empty funs would match and remove all of
  // them.
  if (!funs.empty()) TakeOut(timeouts_, [&](const TimeFunc& timeout) { return timeout.handlers == funs; });
}

void TimerMod::ClearAllCanPaused() {
  TakeOut(timeouts_, [](const TimeFunc& timeout) {
    if (timeout.canPause) Withdraw(timeout);
    return timeout.canPause;
  });
}

void TimerMod::ClearAllAction() {
  TakeOut(timeouts_, [](const TimeFunc& timeout) {
    Withdraw(timeout);
    return true;
  });
}

// Steps that already wait for the next frame are taken back; single actions there are not.
void TimerMod::Withdraw(const TimeFunc& timeout) {
  for (const Func<void>& fun : timeout.handlers) Common::External::Withdraw(fun);
}

std::string TimerMod::GetDoubleTimer(int time) { return (time <= 9 ? "0" : "") + std::to_string(time); }

void TimerMod::Start() {
  pause_ = false;  // whoever paused before a restart won't end it
  VkGUI::TimerHooks::SetTimeout = [](Func<void> fun, float time, bool loop, bool canPause) {
    SetTimeout(std::move(fun), time, loop, canPause);
  };
  VkGUI::TimerHooks::RemoveTimeaction = [](const Func<void>& fun) { RemoveTimeaction(fun); };
}

void TimerMod::SetEnable(bool enable) {
  VlkModule::SetEnable(enable);
  // Time spent disabled must not count as elapsed in the next Update.
  if (enable) lastTime_ = host::Clock::RealTime();
}

void TimerMod::Update() {
  double now = host::Clock::RealTime(), elapsed = now - lastTime_;
  lastTime_ = now;
  bool due = false;
  // While paused, the pausable clocks stand still, so their timers keep the time they had left.
  for (int canPause = 0; canPause < (pause_ ? 1 : 2); ++canPause)
    for (int scaled = 0; scaled < 2; ++scaled) {
      TimeClock& clock = clocks_[canPause][scaled];
      clock.now += scaled ? elapsed * host::Clock::TimeScale() : elapsed;
      due |= clock.next <= clock.now;
    }
  if (!due) return;

  // Rebuilt from the entries that remain. Removing a timer doesn't raise next, so a stale value
  // costs one needless scan at most and is put right here.
  for (auto& pair : clocks_)
    for (TimeClock& clock : pair) clock.next = kNever;
  TakeOut(timeouts_, [](TimeFunc& timeout) {
    TimeClock& clock = ClockOf(timeout);
    if (timeout.due_ <= clock.now && !(timeout.canPause && pause_)) Fire(timeout, clock.now);
    clock.next = std::min(clock.next, timeout.due_);
    return timeout.due_ == kNever;
  });
  if (timeouts_.empty()) Enable(false);
}

void TimerMod::Fire(TimeFunc& timeout, double now) {
  if (timeout.handlers.empty()) {
    Common::External::NextFrameExecute += timeout.handler;
    // Counts from now, not from the missed due time: with a period of 1, due at 5 and now at 8.5,
    // it fires once and is next due at 9.5.
    timeout.due_ = timeout.loop && timeout.handler ? now + timeout.maxTime : kNever;  // a long frame counts once
    return;
  }
  for (size_t i = 0; i < timeout.handlers.size(); ++i) {
    if (timeout.dues_[i] > now) continue;
    Common::External::NextFrameExecute += timeout.handlers[i];
    timeout.dues_[i] = kNever;
  }
  // With dues 11 and 13 at time 12, the first step has fired and due_ becomes 13. After the last
  // step it is kNever, and Update drops the entry.
  timeout.due_ = *std::ranges::min_element(timeout.dues_);
}

}  // namespace VlkGame
