#pragma once
// The timers of something that is pooled. Cancel ends them all, so that none reaches its next user.
#include <optional>
#include <vector>

#include "host/base/Action.h"

namespace SlgGame {

class DelayedSteps {
 public:
  DelayedSteps() = default;
  DelayedSteps(const DelayedSteps&) = delete;
  ~DelayedSteps() { Cancel(); }

  // As TimerMod::SetTimeout: in real time, at once without a delay, and nothing new for a step that waits already.
  void After(float seconds, Func<void> step, bool loop = false, bool canPause = true, bool scaledTime = false);
  void NextFrame(Func<void> step);
  bool Waits(const Func<void>& step) const;
  void Cancel(const Func<void>& step);
  void Cancel();
  // For callbacks of others, such as loads: does nothing after Cancel.
  template <class F>
  Func<void> Guard(F step) {
    return {&Lease(), std::move(step)};
  }

 private:
  struct Term : host::Tracked {};
  struct Timer {
    Func<void> step, wrapped;
  };
  Term& Lease() { return term_ ? *term_ : term_.emplace(); }

  std::optional<Term> term_;
  std::vector<Timer> timers_;
};

}  // namespace SlgGame
