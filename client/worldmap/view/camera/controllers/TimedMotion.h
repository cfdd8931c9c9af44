#pragma once
#include "host/base/Action.h"
#include "host/base/Clock.h"
#include "worldmap/view/ViewMath.h"
#include "worldmap/view/camera/Interpolation.h"

namespace Velkin::BigSceneFx {

// The clock of a move, a zoom or a turn, in real seconds, and what is to be called at its end.
class TimedMotion {
 public:
  // One that runs is replaced, and never calls back.
  void Begin(float duration, Interpolation::Method method, Func<void> completeAct) {
    running_ = true;
    startTime_ = host::Clock::RealTime();
    endTime_ = startTime_ + duration;
    method_ = method;
    completeAct_ = std::move(completeAct);
  }
  bool Running() const { return running_; }
  bool TimeIsUp() const { return !(host::Clock::RealTime() < endTime_); }
  float Progress() const {
    return host::Clamp01(
        Interpolation::GetProgress(float(host::Clock::RealTime() - startTime_), 0, float(endTime_ - startTime_), method_));
  }

  // Hands out the action, so that it is free to begin the next motion.
  Func<void> End() {
    running_ = false;
    return std::exchange(completeAct_, nullptr);
  }
  void Complete(bool callback) {
    if (Func<void> complete = End(); callback && complete) complete();
  }

 private:
  bool running_ = false;
  double startTime_ = 0, endTime_ = 0;
  Interpolation::Method method_ = Interpolation::Method::Linear;
  Func<void> completeAct_;
};

}  // namespace Velkin::BigSceneFx
