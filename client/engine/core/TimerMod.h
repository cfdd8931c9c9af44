#pragma once
#include <vector>

#include "engine/core/VlkModule.h"
#include "host/base/Action.h"

namespace VlkGame {

// Delayed and repeated calls, in seconds of real time. What is due runs through NextFrameExecute, one frame after it
// was found due. A timeout is known by its action: each action has one at most, and setting it again changes nothing.
class TimerMod : public VlkModule {
 public:
  // A timeout that waits: one action, or several steps.
  class TimeFunc {
   public:
    Func<void> handler;
    std::vector<Func<void>> handlers;  // instead of one
    float maxTime = 0;                 // what a repeating one starts anew with
    bool loop = false, canPause = true, scaledTime = false;

    float time() const;  // seconds until it is due, or its next step is
    void SetFunc(Func<void> fun, float tm);
    void SetFuncs(const std::vector<Func<void>>& funs, const std::vector<float>& tms);
    void Reset();
    void Clear() { *this = {}; }

   private:
    friend class TimerMod;
    double due_ = 0;            // on the clock of its kind
    std::vector<double> dues_;  // of each step
  };

  static TimerMod& Inst();
  // In the order in which they were set.
  static const std::vector<TimeFunc>& Functions() { return timeouts_; }

  // Timeouts that can pause stand still meanwhile.
  static bool Pause() { return pause_; }
  static void Pause(bool pause) { pause_ = pause; }

  // Without a time to wait, `fun` runs at once. A scaled timeout follows the clock's time scale.
  static void SetTimeout(Func<void> fun, float time, bool loop = false, bool canPause = true, bool scaledTime = false);
  static void SetTimeoutScaled(Func<void> fun, float time, bool loop = false, bool canPause = true) {
    SetTimeout(std::move(fun), time, loop, canPause, true);
  }
  // Nothing happens without an interval.
  static void SetTimeInterval(Func<void> fun, float interval, bool canPause = true) {
    if (interval > 0) SetTimeout(std::move(fun), interval, true, canPause);
  }
  static void SetTimeIntervalScaled(Func<void> fun, float interval, bool canPause = true) {
    if (interval > 0) SetTimeout(std::move(fun), interval, true, canPause, true);
  }
  // The delay counts seconds, too.
  static void SetFrameDelay(Func<void> fun, int frameDelay, bool loop = false, bool canPause = true) {
    SetTimeout(std::move(fun), float(frameDelay), loop, canPause);
  }
  // Several actions, each after its own time. Lists of different lengths are ignored.
  static void SetTimeout(const std::vector<float>& times, const std::vector<Func<void>>& funs);

  static bool HasAction(const Func<void>& fun);
  // Also takes back what already waits for the next frame.
  static void RemoveTimeaction(const Func<void>& fun);
  static void RemoveTimeaction(const std::vector<Func<void>>& funs);
  static void ClearAllCanPaused();
  static void ClearAllAction();

  // With a 0 in front below 10.
  static std::string GetDoubleTimer(int time);

  void Start() override;
  void Update() override;
  void Dispose() override { ClearAllAction(); }
  bool NeedUpdate() const override { return true; }
  void OnStateChange() override {}

 protected:
  void SetEnable(bool enable) override;

 private:
  // There is a clock for each kind of timeouts; a timeout knows when it is due on its clock. A frame in which nothing
  // is due looks at the clocks alone.
  struct TimeClock {
    double now = 0;
    double next = 0;  // nothing is due before
  };
  static TimeClock& ClockOf(const TimeFunc& timeout) { return clocks_[timeout.canPause][timeout.scaledTime]; }
  static void Add(TimeFunc timeout);
  static void Fire(TimeFunc& timeout, double now);
  static void Withdraw(const TimeFunc& timeout);

  static bool pause_;
  static std::vector<TimeFunc> timeouts_;
  static TimeClock clocks_[2][2];
  static double lastTime_;
};

}  // namespace VlkGame
