/*
 * Keeps the current scheduler and runs its actions. FixedUpdate raises the frame count and ticks
 * the lists in priority order; each list hands its live handles to Step and unlinks those marked
 * Deleted. Cancelling only sets that mark, so actions may cancel themselves or others while a list
 * is being walked.
 */
#include "puzzle/basics/FrameSchedule.h"

#include "host/base/Numbers.h"
#include "puzzle/basics/RunningCall.h"

namespace Assets::AOTAssembly::Game::Link {
namespace {

using ActionHandle = FrameTickList::ActionHandle;

std::shared_ptr<FrameSchedule>& Current() {
  // Allocated and never freed, so it can still be used while other statics are destroyed at exit.
  static auto* _inst = new std::shared_ptr<FrameSchedule>;
  return *_inst;
}

// Counts one frame, and runs the action where it is due.
void Step(ActionHandle& handle) {
  if (handle.UseDelay) {
    // A delay of 1 ends at the first visit, a delay of 8 at the eighth.
    if (--handle.DelayFrame >= 1) return;
    handle.UseDelay = false;
    // Makes the action due at once instead of after another DeltaFrame frames.
    handle.PastFrame = handle.DeltaFrame;
  }
  if (handle.PastFrame < handle.DeltaFrame) {
    ++handle.PastFrame;
  } else {
    // Reset before the call, so the count begins anew even if the action throws.
    handle.PastFrame = 0;
    if (handle.Action) handle.Action();
    if (handle.UseCallbackTimes) --handle.CallbackTimes;
  }
  if (handle.UseCallbackTimes && handle.CallbackTimes <= 0) handle.Deleted = true;
}

}  // namespace

void ActionHandle::Init(Func<void> action, int delayFrame, int callbackTimes, int deltaFrame) {
  Action = std::move(action);
  DelayFrame = delayFrame;
  CallbackTimes = callbackTimes;
  DeltaFrame = deltaFrame;
  UseDelay = delayFrame > 0;
  UseCallbackTimes = callbackTimes > 0;
  Deleted = false;
  PastFrame = 0;
  // A handle from the pool must not point to a node of its former list.
  Node(nullptr);
}

std::shared_ptr<ActionHandle> ActionHandle::Get(Func<void> action, int delayFrame, int callbackTimes, int deltaFrame) {
  auto handle = PoolUtils<ActionHandle>::Get();
  handle->Init(std::move(action), delayFrame, callbackTimes, deltaFrame);
  return handle;
}

void ActionHandle::Return(std::shared_ptr<ActionHandle> handle) {
  if (handle) handle->Init(nullptr, 0, 0, 0);
  PoolUtils<ActionHandle>::Return(std::move(handle));
}

FrameAction FrameTickList::RegisterAction(Func<void> action, int delayFrame, int callbackTimes, int deltaFrame) {
  return LinkedListExtend::AddNode(_handles,
                                   std::make_shared<ActionHandle>(std::move(action), delayFrame, callbackTimes, deltaFrame));
}

void FrameTickList::Tick() {
  for (auto* node = _handles.First(); node;) {
    ActionHandle& handle = *node->Value;
    if (!handle.Deleted) Step(handle);
    // Read only after the action ran, so that what it appended is visited, and before the node is
    // unlinked.
    node = node->Next;
    if (handle.Deleted) LinkedListExtend::RemoveNode(_handles, handle);
  }
}

FrameSchedule& FrameSchedule::Inst() {
  auto& current = Current();
  if (!current) current = std::make_shared<FrameSchedule>();
  return *current;
}

void FrameSchedule::Inst(FrameSchedule*) { Current() = nullptr; }

FrameAction FrameSchedule::RegisterDelayAction(Priority priority, Func<void> action, int delayFrame, int callbackTimes,
                                               int deltaFrame) {
  return m_tickLst.at(size_t(priority)).RegisterAction(std::move(action), delayFrame, callbackTimes, deltaFrame);
}

void FrameSchedule::FixedUpdate() {
  RunningCall call;
  auto hold = weak_from_this().lock();  // an action may close the screen, which drops the scheduler
  // Counted before the lists run: actions see the number of their own frame, 1 for the first.
  frameCount_ = host::WrapAdd(frameCount_, 1);
  for (FrameTickList& list : m_tickLst) list.Tick();
}

FrameQueue& FrameQueue::Append(Func<void> action, int delay, eFrameActionPriority priority) {
  // Delays add up: 10, 0 and 5 give 10, 10 and 15, each counted from the moment of its Append.
  lastDelay = host::WrapAdd(lastDelay, delay);
  actions.push_back(FrameSchedule::Inst().RegisterDelayAction(priority, std::move(action), lastDelay, -1));
  return *this;
}

void FrameQueue::Remove() {
  // Handles that already ran are still held here, and marking them again does nothing.
  for (const FrameAction& action : actions) action->Remove();
  actions.clear();
  lastDelay = 0;
}

}  // namespace Assets::AOTAssembly::Game::Link
