#pragma once
#include <vector>

#include "host/base/Action.h"
#include "host/objects/Component.h"

namespace Utils {

struct TimerEvent {
  int id = 0;
  float time = 0;  // due, in real seconds since the start
  Func<void> call;
  void Reset() { *this = {}; }
};

// Calls back after so many real seconds. Main thread.
class TimerEventCtrl : public host::Component {
  DESCRIBE_AS("Utils.TimerEventCtrl", TimerEventCtrl, host::Component)

 public:
  // Made on first use, and anew after Clear.
  static TimerEventCtrl* Instance();

  // 0 without a call. Once an event has fired its id means nothing.
  int AddTimerCall(float delay, Func<void> call);
  TimerEvent* operator[](int id) const;
  // Counts from the end of the next frame's calls: what is due by then is still called.
  void RemoveTimerCall(int id) { RemoveTimerCall((*this)[id]); }
  void RemoveTimerCall(TimerEvent* event);
  // Forgets all events and destroys itself.
  void Clear();

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void Update() override;
  void OnDestroy() override { ReleaseAll(); }

 private:
  void ReleaseAll();
  std::vector<TimerEvent*> timerEvents_, removeEvents_;
};

}  // namespace Utils
