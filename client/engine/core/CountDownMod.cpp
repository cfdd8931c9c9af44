#include "engine/core/CountDownMod.h"

#include <algorithm>

#include "engine/core/D.h"
#include "host/base/Clock.h"

namespace VlkGame {
namespace {

using TimeSpan = CountDownMod::TimeSpan;

TimeSpan Now() { return TimeSpan(host::Clock::UtcMilliseconds()); }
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

bool CountDownMod::pause_ = false;

CountDownMod& CountDownMod::Inst() {
  static auto* inst = new CountDownMod;
  return *inst;
}

void CountDownMod::TimerFunc::Restart() {
  lastUpdate = Now();
  end = lastUpdate + Seconds(time);
}

CountDownMod::TimerFunc* CountDownMod::Find(const Callback& handler) {
  auto found = std::ranges::find(funs_, handler, &TimerFunc::handler);
  return found == funs_.end() ? nullptr : &*found;
}

void CountDownMod::SetCountdown(Callback callBack, float time, float delyTime, bool loop, bool canPause, bool opposite,
                                Func<void> backOff) {
  if (time <= 0 && !opposite) {
    if (callBack) callBack(TimeSpan(0), true);
    return;
  }
  if (TimerFunc* known = Find(callBack)) loop = false, canPause = true, opposite = known->opposite;
  Set({std::move(callBack), std::move(backOff), time, delyTime, loop, canPause, opposite});
}

void CountDownMod::Reset(Callback callBack, const Callback& old_CallBack, float time, float delyTime, bool loop, bool canPause,
                         bool opposite, Func<void> backOff) {
  if (time <= 0) {
    if (old_CallBack) old_CallBack(TimeSpan(0), true);
    return;
  }
  if (!Find(callBack)) RemoveTimeaction(old_CallBack);
  Set({std::move(callBack), std::move(backOff), time, delyTime, loop, canPause, opposite});
}

void CountDownMod::Set(TimerFunc fun) {
  fun.start = Now();
  fun.Restart();
  if (TimerFunc* known = Find(fun.handler)) *known = std::move(fun);
  else funs_.push_back(std::move(fun));
  Enable(true);
}

bool CountDownMod::RemoveTimeaction(const Callback& fun) {
  TimerFunc* found = Find(fun);
  if (found) funs_.erase(funs_.begin() + (found - funs_.data()));
  return found != nullptr;
}

void CountDownMod::ClearAllCanPaused() { std::erase_if(funs_, &TimerFunc::canPause); }

void CountDownMod::AddToUpdateList(ICountDownControl* control) {
  if (std::ranges::find(controls_, control) == controls_.end()) controls_.push_back(control);
}
void CountDownMod::DeleteToUpdateList(ICountDownControl* control) { std::ranges::replace(controls_, control, nullptr); }

ICountDownControl::~ICountDownControl() { CountDownMod::Inst().DeleteToUpdateList(this); }

void CountDownMod::Start() { lastTime_ = host::Clock::RealTimeDouble(); }

void CountDownMod::Update() {
  UpdateControls();
  TimeSpan now = Now();
  // What is set meanwhile waits for the next frame; so may one behind a countdown that a callback removes.
  for (size_t i = 0, left = funs_.size(); left > 0 && i < funs_.size(); --left) {
    TimerFunc& fun = funs_[i];
    bool due = !(fun.canPause && pause_) && now - fun.lastUpdate >= Seconds(fun.delyTime);
    if (!due) {
      ++i;
      continue;
    }
    TimeSpan span = fun.opposite ? now + Seconds(fun.time) - fun.start : fun.end - now;
    bool finished = !fun.opposite && fun.end <= now;
    Callback handler = fun.handler;
    Func<void> backOff = fun.backOff;
    fun.lastUpdate = now;
    if (finished && fun.loop) fun.Restart();
    // Before the report, in which the callback may set itself anew.
    if (finished && !fun.loop) funs_.erase(funs_.begin() + std::ptrdiff_t(i));
    else ++i;
    Guarded([&] {
      if (handler) handler(span, finished);
    });
    if (finished)
      Guarded([&] {
        if (backOff) backOff();
      });
  }
}

void CountDownMod::UpdateControls() {
  double now = host::Clock::RealTimeDouble();
  auto passed = float(now - lastTime_);
  lastTime_ = now;
  for (size_t i = 0, count = controls_.size(); i < count; ++i)
    Guarded([&] {
      ICountDownControl* control = controls_[i];
      if (control && control->ChangeUpdate(passed)) DeleteToUpdateList(control);
    });
  std::erase(controls_, nullptr);
}

}  // namespace VlkGame
