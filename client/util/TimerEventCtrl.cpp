/*
 * Keeps pooled timer events in a list and fires each one when its real time has come. Removal is
 * only queued: Update takes events out after its calls, when it no longer walks the list. Clear
 * empties both lists at once, even from within a call.
 */
#include "util/TimerEventCtrl.h"

#include <algorithm>

#include "host/base/Clock.h"
#include "host/base/Guarded.h"
#include "host/objects/GameObject.h"
#include "util/pools/SimpleObjectPool.h"

namespace Utils {
namespace {
Ref<TimerEventCtrl> inst;
int lastId = 0;
}  // namespace

TimerEventCtrl* TimerEventCtrl::Instance() {
  if (!inst) inst = host::GameObject::Create("TimerEventCtrl")->AddComponent<TimerEventCtrl>();
  return inst;
}

int TimerEventCtrl::AddTimerCall(float delay, Func<void> call) {
  if (!call) return 0;
  TimerEvent* event = SimpleObjectPool<TimerEvent>::Inst().CreateObject();
  // Wraps to 1, as 0 means that no timer was made.
  lastId = lastId == INT32_MAX ? 1 : lastId + 1;
  *event = {lastId, host::Clock::Coarse(host::Clock::RealTimeNow() + delay), std::move(call)};
  timerEvents_.push_back(event);
  return event->id;
}

TimerEvent* TimerEventCtrl::operator[](int id) const {
  for (TimerEvent* event : timerEvents_)
    if (event->id == id) return event;
  return nullptr;
}

void TimerEventCtrl::RemoveTimerCall(TimerEvent* event) {
  // Null is what the lookup gives for an unknown id.
  if (event) removeEvents_.push_back(event);
}

void TimerEventCtrl::Update() {
  double now = host::Clock::RealTimeNow();
  // What is added meanwhile has its turn in the next frame, though it be due at once.
  for (size_t i = 0, count = timerEvents_.size(); i < std::min(count, timerEvents_.size()); ++i) {
    TimerEvent* event = timerEvents_[i];
    if (now < event->time) continue;
    // Queued before the call, so that a Clear from within it also drops this entry.
    removeEvents_.push_back(event);
    // The call may clear everything, its own event included.
    Func<void> call = event->call;
    host::Guarded([&] { call(); });
  }
  // Once each, however often it was due or removed.
  for (TimerEvent* event : removeEvents_) {
    // An event queued twice is found only the first time; a second release would put it in the
    // pool twice.
    if (std::erase(timerEvents_, event) == 0) continue;
    // Lets go of the call and what it captured before the event goes back to the pool.
    event->Reset();
    SimpleObjectPool<TimerEvent>::Inst().Release(event);
  }
  removeEvents_.clear();
}

void TimerEventCtrl::Clear() {
  ReleaseAll();
  inst = nullptr;
  host::Destroy(gameObject());
}

void TimerEventCtrl::ReleaseAll() {
  for (TimerEvent* event : timerEvents_) {
    event->Reset();
    SimpleObjectPool<TimerEvent>::Inst().Release(event);
  }
  timerEvents_.clear();
  removeEvents_.clear();
}

}  // namespace Utils
