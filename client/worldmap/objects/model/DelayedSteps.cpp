/*
 * Runs steps later, through TimerMod or the next-frame event, each in a guard tied to one shared
 * lease. timers_ pairs a caller's step with its wrapped closure, as TimerMod knows only the
 * latter.
 */
#include "worldmap/objects/model/DelayedSteps.h"

#include <algorithm>

#include "engine/core/TimerMod.h"
#include "engine/core/facade/Common.h"

namespace SlgGame {

using VlkGame::TimerMod;

void DelayedSteps::After(float seconds, Func<void> step, bool loop, bool canPause, bool scaledTime) {
  if (!step || Waits(step)) return;
  // Without a delay even a looping step runs just once, inside this call, and leaves no entry.
  if (seconds <= 0) return step();
  std::erase_if(timers_, [&](const Timer& timer) { return timer.step == step; });  // due, or dropped with all timers
  Func<void> wrapped = Guard([this, step, loop] {
    const Func<void> run = step;  // this closure may go with its entry
    if (!loop) std::erase_if(timers_, [&](const Timer& timer) { return timer.step == run && !TimerMod::HasAction(timer.wrapped); });
    run();
  });
  timers_.push_back({std::move(step), wrapped});
  TimerMod::SetTimeout(std::move(wrapped), seconds, loop, canPause, scaledTime);
}

void DelayedSteps::NextFrame(Func<void> step) {
  if (step) VlkGame::Facade::Common::External::NextFrameExecute += Guard([step = std::move(step)] { step(); });
}

bool DelayedSteps::Waits(const Func<void>& step) const {
  return std::ranges::any_of(timers_, [&](const Timer& timer) { return timer.step == step && TimerMod::HasAction(timer.wrapped); });
}

void DelayedSteps::Cancel(const Func<void>& step) {
  auto found = std::ranges::find(timers_, step, &Timer::step);
  if (found == timers_.end()) return;
  TimerMod::RemoveTimeaction(found->wrapped);
  timers_.erase(found);
}

void DelayedSteps::Cancel() {
  for (const Timer& timer : timers_) TimerMod::RemoveTimeaction(timer.wrapped);
  timers_.clear();
  // Next-frame steps and the guards given to others aren't in timers_; ending the lease silences
  // them. The next Guard starts a new one.
  term_.reset();
}

}  // namespace SlgGame
