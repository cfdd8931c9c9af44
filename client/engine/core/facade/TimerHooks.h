#pragma once
#include <chrono>

#include "host/base/Action.h"

namespace VkGUI {

// How the widget kit reaches the timers; it knows them as slots of VkGUITools. Empty until the modules have started.
struct TimerHooks {
  using Tick = Func<void, std::chrono::milliseconds, bool>;  // the time left, and whether it has finished

  static Func<void, Tick, float, float> GetCountDownAction;         // for how many seconds, at which interval
  static Func<bool, const Tick&, bool> GetCountDownActionCallBack;  // removes it; whether by force
  static Func<void, Func<void>, float, bool, bool> SetTimeout;      // seconds, whether it repeats, whether it can pause
  static Func<void, const Func<void>&> RemoveTimeaction;
};

}  // namespace VkGUI
