#pragma once
// The puzzle's time: actions that run after so many logic frames, or every so many. An action that is registered while
// its list is being ticked is visited in that same frame.
#include <array>
#include <memory>
#include <vector>

#include "host/base/Action.h"
#include "puzzle/basics/LinkedList.h"
#include "puzzle/basics/PoolUtils.h"

namespace Assets::AOTAssembly::Game::Link {

// The lists, in the order in which a frame ticks them.
enum class eFrameActionPriority : int32_t { BirthPoint, CellTickFrame, Other, Replay, UI, COUNT };

class IFrameActionIndex {
 public:
  virtual ~IFrameActionIndex() = default;
  // The action never runs again. Harmless at any time.
  virtual void Remove() = 0;
};
using FrameAction = std::shared_ptr<IFrameActionIndex>;

class FrameTickList {
 public:
  class ActionHandle : public Pooled, public IFrameActionIndex, public ILinkedListNode<std::shared_ptr<ActionHandle>> {
   public:
    ActionHandle() = default;
    ActionHandle(Func<void> action, int delayFrame, int callbackTimes, int deltaFrame) {
      Init(std::move(action), delayFrame, callbackTimes, deltaFrame);
    }
    void Init(Func<void> action, int delayFrame, int callbackTimes, int deltaFrame);
    static std::shared_ptr<ActionHandle> Get(Func<void> action, int delayFrame, int callbackTimes, int deltaFrame);
    static void Return(std::shared_ptr<ActionHandle> handle);
    void Remove() override { Deleted = true; }

    Func<void> Action;
    int32_t DelayFrame = 0, CallbackTimes = 0, DeltaFrame = 0;
    bool Deleted = false, UseDelay = false, UseCallbackTimes = false;
    int32_t PastFrame = 0;
  };

  FrameAction RegisterAction(Func<void> action, int delayFrame, int callbackTimes, int deltaFrame);
  void Tick();

 private:
  LinkedList<std::shared_ptr<ActionHandle>> _handles;
};

// `deltaFrame` frames are skipped between two runs; `callbackTimes` of 0 or less is without end.
class FrameSchedule : public std::enable_shared_from_this<FrameSchedule> {
 public:
  using Priority = eFrameActionPriority;

  static FrameSchedule& Inst();
  // Whatever is given, the next one who asks gets a new scheduler.
  static void Inst(FrameSchedule*);

  FrameAction RegisterAction(Priority priority, Func<void> action, int deltaFrame) {
    return RegisterDelayAction(priority, std::move(action), 0, 0, deltaFrame);
  }
  FrameAction RegisterAction(Priority priority, Func<void> action, int callbackTimes, int deltaFrame) {
    return RegisterDelayAction(priority, std::move(action), 0, callbackTimes, deltaFrame);
  }
  // Runs once.
  FrameAction RegisterDelayAction(Priority priority, Func<void> action, int delayFrame, int deltaFrame) {
    return RegisterDelayAction(priority, std::move(action), delayFrame, 1, deltaFrame);
  }
  FrameAction RegisterDelayAction(Priority priority, Func<void> action, int delayFrame, int callbackTimes, int deltaFrame);
  void RemoveAction(const FrameAction& index) {
    if (index) index->Remove();
  }

  // One logic frame. An action's exception ends it.
  void FixedUpdate();
  void Clear() {}

  int32_t FrameCount() const { return frameCount_; }
  void FrameCount(int32_t count) { frameCount_ = count; }

 private:
  int32_t frameCount_ = 0;
  std::array<FrameTickList, size_t(Priority::COUNT)> m_tickLst;
  FrameTickList m_tickDisplayLst;
};

// Actions one after the other: FrameQueue::DelayQueue().Append(a, 10, Other).Append(b, 5, Other) runs b at frame 15.
class FrameQueue {
 public:
  static FrameQueue DelayQueue() { return {}; }
  FrameQueue& Append(Func<void> action, int delay, eFrameActionPriority priority);
  // Cancels what hasn't run.
  void Remove();

 private:
  int32_t lastDelay = 0;
  std::vector<FrameAction> actions;
};

}  // namespace Assets::AOTAssembly::Game::Link
