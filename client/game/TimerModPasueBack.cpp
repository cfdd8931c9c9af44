/*
 * Keeps delayed actions in one shared list and hands those that have come due to the next frame's
 * queue. SetTimeout adds an entry, or restarts the one whose action is equal, and switches the
 * module on; Update switches it off again once it finds the list empty.
 */
#include "game/TimerModPasueBack.h"

#include <algorithm>

#include "engine/core/TakeOut.h"
#include "engine/core/facade/Common.h"
#include "host/base/Clock.h"

using VlkGame::TakeOut;
using VlkGame::Facade::Common;

namespace SlgGame {

void TimeFuncPauseBack::Reset(float duration) {
  time = host::Clock::RealTimeNow() + duration;
  maxTime = duration;
}

std::vector<TimeFuncPauseBack> TimerModPasueBack::funs_;
bool TimerModPasueBack::pause_ = false;

TimerModPasueBack& TimerModPasueBack::Inst() {
  static auto* inst = new TimerModPasueBack;
  return *inst;
}

void TimerModPasueBack::SetTimeout(Func<void> fun, float time, bool loop, bool canPause) {
  // The negated test also catches NaN. Nothing is stored on this path, so an entry already set for
  // the same action keeps its time.
  if (!(time > 0)) {
    fun();
    return;
  }
  TimeFuncPauseBack* entry;
  if (checkDuplicate(fun, entry)) entry->Reset(time);
  else entry = &funs_.emplace_back(std::move(fun), time);
  entry->Loop = loop;
  entry->CanPause = canPause;
  Inst().Enable(true);
}

bool TimerModPasueBack::checkDuplicate(const Func<void>& fun, TimeFuncPauseBack*& entry) {
  auto found = std::ranges::find(funs_, fun, &TimeFuncPauseBack::handler);
  entry = found == funs_.end() ? nullptr : &*found;
  return entry;
}

bool TimerModPasueBack::HaveTimeaction(const Func<void>& fun) {
  TimeFuncPauseBack* entry;
  return checkDuplicate(fun, entry);
}

void TimerModPasueBack::RemoveTimeaction(const Func<void>& fun) {
  // A one-shot action that came due has left the list for the next frame's queue, where clearing
  // the list wouldn't reach it.
  Common::External::Withdraw(fun);
  TakeOut(funs_, [&](const TimeFuncPauseBack& entry) { return entry.handler == fun; });
}

void TimerModPasueBack::ClearAllCanPaused() {
  TakeOut(funs_, [](const TimeFuncPauseBack& entry) { return entry.CanPause; });
}

void TimerModPasueBack::ClearAllActions() {
  TakeOut(funs_, [](const TimeFuncPauseBack& entry) {
    Common::External::Withdraw(entry.handler);
    return true;
  });
}

void TimerModPasueBack::Update() {
  if (funs_.empty()) {
    Enable(false);
    return;
  }
  double now = host::Clock::RealTime();
  TakeOut(funs_, [&](TimeFuncPauseBack& entry) {
    if ((entry.CanPause && pause_) || now < entry.time) return false;
    Common::External::NextFrameExecute += entry.handler;
    // Counts from now, not from the missed moment: a loop of 5 seconds handled at 5.3 is next due
    // at 10.3.
    entry.Reset();
    return !entry.Loop || !entry.handler;
  });
}

}  // namespace SlgGame
