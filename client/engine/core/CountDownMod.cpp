/*
 * Runs countdowns and self-updating controls once a frame. Each countdown is an entry in funs_,
 * found by its callback, with its end stored as a point in time, so slow frames don't stretch it.
 * Update first steps the controls, then reports to the countdowns that are due, and takes finished
 * ones out before their callbacks run. Callbacks may change both lists during the update, and the
 * loops are built around that. Start must run before the first Update: it connects the static
 * hooks and sets the time from which controls are stepped.
 */
#include "engine/core/CountDownMod.h"

#include <algorithm>

#include "engine/core/D.h"
#include "engine/core/facade/TimerHooks.h"
#include "host/base/Clock.h"

namespace VlkGame {
namespace {

using TimeSpan = CountDownMod::TimeSpan;

// Since 1970, too, but whoever sets the device's clock moves no countdown.
TimeSpan Now() {
  // The offset is fixed at the first call and only real time is added afterwards. With UTC at
  // 1,000,000 ms and real time at 5,000, began is 995,000; two real seconds later the result is
  // 1,002,000, whatever the device's date says by then.
  auto real = [] { return int64_t(host::Clock::RealTimeNow() * 1000); };
  static const int64_t began = host::Clock::UtcMilliseconds() - real();
  return TimeSpan(began + real());
}
TimeSpan Seconds(float seconds) { return TimeSpan(int64_t(double(seconds) * 1000)); }

// One that throws has been called: it neither comes again nor holds up the others.
template <class Call>
void Guarded(const Call& call) {
  try {
    call();
  } catch (...) {
    D::Error("[CountDownMod.Update] {0}", host::ExceptionText());
  }
}

}  // namespace

Action<ICountDownControl*> ICountDownControl::AddToUpdateList, ICountDownControl::DeleteToUpdateList;
bool CountDownMod::pause_ = false;

CountDownMod& CountDownMod::Inst() {
  // Never destroyed, so controls that die while the process exits can still leave the list.
  static auto* inst = new CountDownMod;
  return *inst;
}

CountDownMod::TimerFunc::TimerFunc(Callback fun, float tm, float delyT, BackOff backOff, std::any parame) {
  ResetWithParam(std::move(fun), tm, delyT, std::move(backOff), std::move(parame));
}

void CountDownMod::TimerFunc::ResetWithParam(Callback fun, float tm, float delyT, BackOff backOff, std::any parame) {
  handler = std::move(fun);
  maxTime = tm;
  delyTime = delyT;
  loop = false;
  canPause = true;
  this->backOff = std::move(backOff);
  this->parame = std::move(parame);
  Reset();
  startDateTime = lastUpdateTime;
}

// Counts from this moment, not from the former end: a repeating countdown that finishes 200 ms
// late ends its next round 200 ms later too.
void CountDownMod::TimerFunc::Reset() {
  time = maxTime;
  lastUpdateTime = Now();
  dateTime = lastUpdateTime + Seconds(time);
}

CountDownMod::TimerFunc* CountDownMod::Find(const Callback& handler) {
  auto found = std::ranges::find(funs_, handler, &TimerFunc::handler);
  return found == funs_.end() ? nullptr : &*found;
}

void CountDownMod::SetCountdown(Callback callBack, float time, float delyTime, bool loop, bool canPause, bool opposite,
                                BackOff backOff, std::any param) {
  if (time <= 0 && !opposite) {
    if (callBack) callBack(TimeSpan(0), true);
    return;
  }
  // Asked before Set, which adds the callback and moves from it. A callback that counts already
  // keeps what ResetWithParam gave it; these flags are only for new ones.
  bool known = Find(callBack);
  TimerFunc& fun = Set(std::move(callBack), time, delyTime, std::move(backOff), std::move(param));
  if (!known) {
    fun.loop = loop;
    fun.canPause = canPause;
    fun.opposite = opposite;
  }
}

void CountDownMod::Reset(Callback callBack, const Callback& old_CallBack, bool forceDelete, float time, float delyTime, bool loop,
                         bool canPause, bool opposite, BackOff backOff, std::any param) {
  if (time <= 0) {
    if (old_CallBack) old_CallBack(TimeSpan(0), true);
    return;
  }
  if (!Find(callBack)) RemoveTimeaction(old_CallBack, forceDelete);
  TimerFunc& fun = Set(std::move(callBack), time, delyTime, std::move(backOff), std::move(param));
  fun.loop = loop;
  fun.canPause = canPause;
  fun.opposite = opposite;
}

// The reference points into funs_, so it holds only until the next countdown is added or removed.
CountDownMod::TimerFunc& CountDownMod::Set(Callback callBack, float time, float delyTime, BackOff backOff, std::any param) {
  Enable(true);
  TimerFunc* known = Find(callBack);
  if (!known) return funs_.emplace_back(std::move(callBack), time, delyTime, std::move(backOff), std::move(param));
  known->ResetWithParam(std::move(callBack), time, delyTime, std::move(backOff), std::move(param));
  return *known;
}

bool CountDownMod::RemoveTimeaction(const Callback& fun, bool forceDelete) {
  TimerFunc* found = Find(fun);
  if (found) funs_.erase(funs_.begin() + (found - funs_.data()));
  return found && forceDelete;
}

void CountDownMod::ClearAllCanPaused() { std::erase_if(funs_, &TimerFunc::canPause); }

void CountDownMod::AddToUpdateList(ICountDownControl* control) {
  if (std::ranges::find(controls_, control) == controls_.end()) controls_.push_back(control);
}
// Leaves a null in place, because erasing would shift the controls that UpdateControls is still
// walking through by index.
void CountDownMod::DeleteToUpdateList(ICountDownControl* control) { std::ranges::replace(controls_, control, nullptr); }

// Without this the list would keep a pointer to a dead control.
ICountDownControl::~ICountDownControl() { CountDownMod::Inst().DeleteToUpdateList(this); }

void CountDownMod::Start() {
  // Taken out before being added, so that another Start doesn't connect the same method twice.
  Func<void, ICountDownControl*> add(this, &CountDownMod::AddToUpdateList), remove(this, &CountDownMod::DeleteToUpdateList);
  (ICountDownControl::AddToUpdateList -= add) += add;
  (ICountDownControl::DeleteToUpdateList -= remove) += remove;
  VkGUI::TimerHooks::GetCountDownAction = {this, &CountDownMod::SetCountdownOverLoad};
  VkGUI::TimerHooks::GetCountDownActionCallBack = {this, &CountDownMod::RemoveTimeaction};
  // Else the first update would hand the controls all the time since the clock began or the module
  // last ran.
  lastTime_ = host::Clock::RealTime();
  // As a restart left them: it ends countdowns like all other timers.
  funs_.clear();
  pause_ = false;
}

void CountDownMod::Update() {
  UpdateControls();
  TimeSpan now = Now();
  // What is set meanwhile waits for the next frame; so may one behind a countdown that a callback removes.
  for (size_t i = 0, left = funs_.size(); left > 0 && i < funs_.size(); --left) {
    TimerFunc& fun = funs_[i];
    // The end is noticed only at a report: with 3 seconds and an interval of 2, the reports come
    // at 2 with 1 second left and at 4 with -1 second, finished.
    bool due = !(fun.canPause && pause_) && now - fun.lastUpdateTime >= Seconds(fun.delyTime);
    if (!due) {
      ++i;
      continue;
    }
    // Counting up from 5, the report after one second says 6.
    TimeSpan span = fun.opposite ? now + Seconds(fun.time) - fun.startDateTime : fun.dateTime - now;
    bool finished = !fun.opposite && fun.dateTime <= now;
    // Copied, since the entry may be erased below, and a callback that sets or removes countdowns
    // can move the vector's items under the reference.
    Callback handler = fun.handler;
    BackOff backOff = finished ? fun.backOff : nullptr;
    std::any param = finished ? fun.parame : std::any();
    fun.lastUpdateTime = now;
    if (finished && fun.loop) fun.Reset();
    // Before the report, in which the callback may set itself anew. An endless one ends with its owner.
    bool endless = fun.loop || fun.opposite;
    // After an erase the next entry stands at i, so the index stays.
    if (endless ? !handler.Alive() : finished) funs_.erase(funs_.begin() + std::ptrdiff_t(i));
    else ++i;
    Guarded([&] {
      if (handler) handler(span, finished);
    });
    // Guarded separately, so that it still runs when the report has thrown.
    Guarded([&] {
      if (backOff) backOff(param);
    });
  }
}

void CountDownMod::UpdateControls() {
  double now = host::Clock::RealTime();
  auto passed = float(now - lastTime_);
  lastTime_ = now;
  // The count is taken beforehand: controls that join during the loop wait for the next frame.
  // Those that leave become null and are swept out after it.
  for (size_t i = 0, count = controls_.size(); i < count; ++i)
    Guarded([&] {
      ICountDownControl* control = controls_[i];
      if (control && control->ChangeUpdate(passed)) DeleteToUpdateList(control);
    });
  std::erase(controls_, nullptr);
}

}  // namespace VlkGame
