#pragma once
#include <any>
#include <chrono>
#include <vector>

#include "engine/core/VlkModule.h"
#include "host/base/Action.h"

namespace VlkGame {

// A text that counts down by itself, once a frame while it is in the module's list.
class ICountDownControl {
 public:
  virtual ~ICountDownControl();
  // Real seconds since the last call; true takes it out of the list.
  virtual bool ChangeUpdate(float ft) = 0;

  // How a control joins and leaves the list. Filled when the module starts.
  static Action<ICountDownControl*> AddToUpdateList, DeleteToUpdateList;
};

// Countdowns for all that ends at a date, also while the device sleeps. Each reports at its own interval what is left, and at last
// that it has finished. Callbacks may set, reset and remove countdowns. A countdown is known by its callback.
class CountDownMod : public VlkModule {
 public:
  using TimeSpan = std::chrono::milliseconds;
  using Callback = Func<void, TimeSpan, bool>;  // the time left, and whether it has finished
  using BackOff = Func<void, const std::any&>;

  struct TimerFunc {
    TimerFunc(Callback fun, float tm, float delyT, BackOff backOff, std::any parame);
    // Starts anew, as one that doesn't repeat and can pause.
    void ResetWithParam(Callback fun, float tm, float delyT, BackOff backOff, std::any parame);
    void Reset();  // the same time once more
    void ResetDely(float d) { delyTime = d; }

    Callback handler;
    float time = 0, maxTime = 0;
    bool loop = false, canPause = true, opposite = false;
    TimeSpan startDateTime{}, dateTime{}, lastUpdateTime{};  // since 1970; dateTime is its end
    float delyTime = 1;
    BackOff backOff;
    std::any parame;
  };

  static CountDownMod& Inst();
  // In the order in which they were set.
  std::vector<TimerFunc>& Functions() { return funs_; }

  // Countdowns that can pause report nothing meanwhile; their time goes on.
  static bool Pause() { return pause_; }
  static void Pause(bool pause) { pause_ = pause; }

  // In seconds. `opposite` counts up from `time` and never finishes; `backOff` gets `param` after the last report.
  // Without a time the callback hears at once that it has finished. A callback that counts already starts anew, without `loop`.
  void SetCountdown(Callback callBack, float time = 0, float delyTime = 1, bool loop = false, bool canPause = true,
                    bool opposite = false, BackOff backOff = {}, std::any param = {});
  void SetCountdownOverLoad(Callback callBack, float time = 0, float delyTime = 1) {
    SetCountdown(std::move(callBack), time, delyTime);
  }
  // Puts a countdown in the place of another one, which stays when the new callback counts already.
  void Reset(Callback callBack, const Callback& old_CallBack, bool forceDelete = false, float time = 0, float delyTime = 1,
             bool loop = false, bool canPause = true, bool opposite = false, BackOff backOff = {}, std::any param = {});
  // It reports no more, with or without force. True when there was one to remove by force.
  bool RemoveTimeaction(const Callback& fun, bool forceDelete = false);
  void ClearAllCanPaused();

  void AddToUpdateList(ICountDownControl* control);
  void DeleteToUpdateList(ICountDownControl* control);

  void Start() override;
  void Update() override;
  bool NeedUpdate() const override { return true; }
  void OnStateChange() override {}

 private:
  TimerFunc& Set(Callback callBack, float time, float delyTime, BackOff backOff, std::any param);
  TimerFunc* Find(const Callback& handler);
  void UpdateControls();

  static bool pause_;
  std::vector<TimerFunc> funs_;
  std::vector<ICountDownControl*> controls_;  // none for those that left during the update
  double lastTime_ = 0;
};

}  // namespace VlkGame
