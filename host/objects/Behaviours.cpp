/*
 * Calls components' Start and update methods, and steps their coroutines. Components and routines
 * may come and go while a list is walked, so removal only leaves a hole or a mark, and the lists
 * are tidied when no walk depends on their positions. Add queues a component for RunStarts, and
 * Run passes over it until it has started. A routine takes its first step in Start and the later
 * ones in RunRoutines.
 */
#include "host/objects/Behaviours.h"

#include <algorithm>

#include "host/base/Clock.h"
#include "host/base/Guarded.h"
#include "host/base/Log.h"
#include "host/objects/GameObject.h"

namespace host {
namespace {

struct Running {
  // Counted up and not used again, so a handle to a routine that has ended matches nothing.
  uint64_t id;
  Component* owner;
  Routine::Handle routine;
  bool stepping = false, stopped = false;
};

std::vector<Component*> listed;  // with holes, closed between passes
bool holes = false;
std::vector<Ref<Component>> starting, startingNow;
std::vector<Running> routines;
uint64_t lastRoutine = 0;

bool Ready(Routine::promise_type& promise, bool endOfFrame) {
  using Wait = Routine::Wait;
  // Waits for the end of the frame are met only in that pass, all others only in the ordinary one.
  if ((promise.wait == Wait::EndOfFrame) != endOfFrame) return false;
  switch (promise.wait) {
    case Wait::Frames: return Clock::FrameCount() >= promise.until;
    case Wait::Seconds: return Clock::Time() >= promise.until;
    case Wait::RealSeconds: return Clock::RealTime() >= promise.until;
    case Wait::Until: return promise.ready();
    default: return true;
  }
}

// True once the routine has ended.
bool Step(Routine::Handle routine, bool endOfFrame) {
  auto& promise = routine.promise();
  // The innermost routine moves first. When it ends, the outer one resumes within the same step,
  // with no frame lost between them.
  if (promise.inner) {
    if (!Step(promise.inner, endOfFrame)) return false;
    promise.inner.destroy();
    promise.inner = {};
  } else if (!Ready(promise, endOfFrame)) {
    return false;
  }
  routine.resume();
  // What it waits for now may be a routine of its own, whose first step belongs to this one.
  return routine.done() || (promise.inner && Step(routine, endOfFrame));
}

void StepAt(size_t at, bool endOfFrame) {
  // A copy, because the step may start another routine and so move the vector. The index stays
  // good, since Sweep erases nothing while a routine is stepping.
  Running running = routines[at];
  routines[at].stepping = true;
  // Stays true if the step throws, so a broken routine counts as ended.
  bool done = true;
  Guarded([&] { done = Step(running.routine, endOfFrame); });
  routines[at].stepping = false;
  // Only ever set, so a Stop that came from inside the step is not undone.
  if (done) routines[at].stopped = true;
}

void Sweep() {
  for (size_t i = 0; i < routines.size(); ++i)
    if (routines[i].stepping) return;  // a routine started another one
  std::erase_if(routines, [](Running& running) {
    if (running.stopped) running.routine.destroy();
    return running.stopped;
  });
}

template <class Match>
void StopWhere(Match match) {
  // Marks first and destroys in Sweep, which lets a routine stop itself: its frame survives until
  // its step is over.
  for (size_t i = 0; i < routines.size(); ++i)
    if (match(routines[i])) routines[i].stopped = true;
  Sweep();
}

}  // namespace

void RoutineWait::await_suspend(Routine::Handle routine) {
  auto& promise = routine.promise();
  promise.wait = wait;
  promise.ready = std::move(ready);
  promise.inner = inner;
  // The end is stored as an absolute value: a wait of 2 frames begun in frame 100 is ready at 102.
  if (wait == Routine::Wait::Frames) promise.until = Clock::FrameCount() + amount;
  else if (wait == Routine::Wait::Seconds) promise.until = Clock::Time() + amount;
  else if (wait == Routine::Wait::RealSeconds) promise.until = Clock::RealTime() + amount;
}

void Behaviours::Add(Component* component) {
  // Start runs once in a component's life, so one that is enabled again is not queued again.
  if (!component->started_) starting.push_back(component);
  component->passes_ = component->Passes() & ~kOnlyOnShow;
  if (!component->passes_) return;
  // Remembers its own place, so that Remove needs no search.
  component->listed_ = int(listed.size());
  listed.push_back(component);
}

void Behaviours::Remove(Component* component) {
  if (component->listed_ < 0) return;
  listed[size_t(component->listed_)] = nullptr;
  component->listed_ = -1;
  holes = true;
}

void Behaviours::RunStarts() {
  while (!starting.empty()) {
    // The swap leaves a Start free to enable further components: they land in the other list, and
    // the outer loop starts them in this same call.
    startingNow.swap(starting);
    for (const auto& waiting : startingNow) {
      Component* component = waiting.get();
      // Passes over those destroyed or disabled since, and those queued twice. A disabled one has
      // not started, so the next Add queues it again.
      if (!component || !component->running_ || component->started_) continue;
      // Set before the call, so a Start that throws is not repeated.
      component->started_ = true;
      Guarded([&] { component->Start(); });
    }
    startingNow.clear();
  }
}

void Behaviours::Run(Pass pass) {
  if (holes) {
    holes = false;
    std::erase(listed, nullptr);
    // Erasing has shifted the components, and Remove relies on these places.
    for (size_t i = 0; i < listed.size(); ++i) listed[i]->listed_ = int(i);
  }
  // What is enabled meanwhile joins in with the next pass.
  for (size_t i = 0, count = listed.size(); i < count; ++i) {
    Component* component = listed[i];
    if (!component || !(component->passes_ & pass) || !component->started_) continue;
    try {
      if (pass == kUpdate) component->Update();
      else if (pass == kLateUpdate) component->LateUpdate();
      else component->FixedUpdate();
    } catch (...) {
      Console::WriteException(std::current_exception());
    }
  }
}

RoutineHandle Behaviours::Start(Component* owner, Routine::Handle routine) {
  routines.push_back({++lastRoutine, owner, routine});
  // Taken before the first step, which may itself start a routine and raise the counter.
  RoutineHandle handle{lastRoutine};
  // Runs up to the first wait before the caller goes on. A routine that never waits is over
  // already when its handle is returned.
  StepAt(routines.size() - 1, false);
  Sweep();
  return handle;
}

void Behaviours::Stop(RoutineHandle handle) {
  StopWhere([&](const Running& running) { return running.id == handle.id; });
}
void Behaviours::StopAll(const Component* owner) {
  StopWhere([&](const Running& running) { return running.owner == owner; });
}
void Behaviours::StopAll(const GameObject* object) {
  // Looks into the owner of each routine in the list, so a component's routines must be stopped
  // before it is freed.
  StopWhere([&](const Running& running) { return running.owner->gameObject() == object; });
}

void Behaviours::RunRoutines(bool endOfFrame) {
  // Routines started during the pass have had their first step already, and the fixed count spares
  // them a second.
  for (size_t i = 0, count = routines.size(); i < count; ++i)
    if (!routines[i].stopped) StepAt(i, endOfFrame);
  Sweep();
}

}  // namespace host
