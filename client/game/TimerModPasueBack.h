#pragma once
#include <vector>

#include "engine/core/VlkModule.h"
#include "host/base/Action.h"

namespace SlgGame {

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

  void Update() override;
  void Dispose() override { ClearAllActions(); }
  bool NeedUpdate() const override { return true; }

 private:
  struct TimeFunc {
    Func<void> handler;
    double time = 0;  // when it is due
    float maxTime = 0;
    bool loop = false, canPause = true;
  };
  static std::vector<TimeFunc> funs_;
  static bool pause_;
};

}  // namespace SlgGame
