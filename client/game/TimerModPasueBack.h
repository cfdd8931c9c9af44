#pragma once
#include <vector>

#include "engine/core/VlkModule.h"
#include "host/base/Action.h"

namespace SlgGame {

struct TimeFuncPauseBack {
  TimeFuncPauseBack(Func<void> fun, float duration) : handler(std::move(fun)) { Reset(duration); }
  void Reset(float duration);  // from now on
  void Reset() { Reset(maxTime); }

  Func<void> handler;
  double time = 0;  // when it is due
  float maxTime = 0;
  bool Loop = false, CanPause = true;
};

// Delayed calls that are due at a fixed moment of real time: a pause only holds them back, and the time goes on meanwhile.
// (VlkGame::TimerMod's stand still.) A timeout is known by its action; setting it again starts it anew. What is due runs
// one frame later. Main thread only.
class TimerModPasueBack : public VlkGame::VlkModule {
 public:
  static TimerModPasueBack& Inst();

  static bool Pause() { return pause_; }
  static void Pause(bool pause) { pause_ = pause; }

  // Without a time to wait, `fun` runs at once.
  static void SetTimeout(Func<void> fun, float time, bool loop = false, bool canPause = false);
  static bool HaveTimeaction(const Func<void>& fun);
  static void RemoveTimeaction(const Func<void>& fun);
  static void ClearAllCanPaused();
  static void ClearAllActions();
  // In the order in which they were set. An entry stays where it is until the next one is set, fires or is removed.
  static std::vector<TimeFuncPauseBack>& Functions() { return funs_; }
  static bool checkDuplicate(const Func<void>& fun, TimeFuncPauseBack*& entry);

  void Update() override;
  void Dispose() override {
    ClearAllActions();
    pause_ = false;
  }
  bool NeedUpdate() const override { return true; }

 private:
  static std::vector<TimeFuncPauseBack> funs_;
  static bool pause_;
};

}  // namespace SlgGame
