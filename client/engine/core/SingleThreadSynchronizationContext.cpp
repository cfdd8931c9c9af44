/*
 * Runs posted callbacks on the main thread and completes the tasks that wait for several others.
 * Other threads push onto a lock-free stack, which Update takes over whole, reverses and works
 * off. WhenAll and WhenAny queue a source unless their condition already holds, and Update polls
 * these queues before it turns to the callbacks. Such a queued task therefore ends in an update,
 * not inside the call that completed its last part.
 */
#include "engine/core/SingleThreadSynchronizationContext.h"

#include <algorithm>

#include "host/base/MainThread.h"

namespace Velkin::Tasks {

struct SingleThreadSynchronizationContext::Posted {
  Func<void> callback;
  Posted* next;
};

SingleThreadSynchronizationContext& SingleThreadSynchronizationContext::Instance() {
  static auto* instance = new SingleThreadSynchronizationContext;
  return *instance;
}

void SingleThreadSynchronizationContext::Post(Func<void> callback) {
  if (host::MainThread::IsCurrent()) return callback();
  auto* posted = new Posted{std::move(callback), posted_.load(std::memory_order_relaxed)};
  // A failed exchange writes the current head into posted->next, so the empty loop just tries
  // again. Release pairs with the acquire in Update, which makes the callback visible there.
  while (!posted_.compare_exchange_weak(posted->next, posted, std::memory_order_release, std::memory_order_relaxed)) {
  }
}

void SingleThreadSynchronizationContext::Update() {
  Check(whenAllQueue_, &AggregateTaskCompletionSource::CheckAllCompleted);
  Check(whenAnyQueue_, &AggregateTaskCompletionSource::CheckAnyCompleted);
  for (;;) {
    if (!next_) {
      // Each one posted leads to the one before it; turned around, they run in the order in which they came.
      Posted* newest = posted_.exchange(nullptr, std::memory_order_acquire);
      while (newest) {
        Posted* before = newest->next;
        newest->next = next_;
        next_ = newest;
        newest = before;
      }
      if (!next_) return;
    }
    // Unlinked before the call: a callback that throws is freed and not run again, and next_ still
    // holds the rest.
    std::unique_ptr<Posted> one(next_);
    next_ = one->next;
    one->callback();
  }
}

void SingleThreadSynchronizationContext::Check(Queue& queue, void (AggregateTaskCompletionSource::*check)()) {
  // A waiter that runs here may queue further ones, which are looked at in the same round.
  for (size_t i = 0; i < queue.size(); ++i)
    if (!queue[i]->IsCompleted()) ((*queue[i]).*check)();
  // Skipped when a waiter throws. The completed sources then stay for a later round, which passes
  // over them and removes them here.
  std::erase_if(queue, [](const auto& source) { return source->IsCompleted(); });
}

void AggregateTaskCompletionSource::CheckAllCompleted() {
  if (std::ranges::all_of(array_, &STTask<>::IsCompleted)) SetResult();
}
void AggregateTaskCompletionSource::CheckAnyCompleted() {
  // any_of is false for an empty list, so that case is asked for separately; otherwise such a task
  // would never end.
  if (array_.empty() || std::ranges::any_of(array_, &STTask<>::IsCompleted)) SetResult();
}

namespace {

using Context = SingleThreadSynchronizationContext;
STTask<> Wait(std::vector<STTask<>> tasks, void (Context::*queue)(std::unique_ptr<AggregateTaskCompletionSource>)) {
  auto source = std::make_unique<AggregateTaskCompletionSource>(std::move(tasks));
  STTask<> task = source->Task();
  (Context::Instance().*queue)(std::move(source));
  return task;
}

}  // namespace

template <>
STTask<> STTask<>::WhenAll(std::vector<STTask<>> tasks) {
  if (std::ranges::all_of(tasks, &STTask<>::IsCompleted)) return {};
  return Wait(std::move(tasks), &Context::QueueWhenAll);
}
template <>
STTask<> STTask<>::WhenAny(std::vector<STTask<>> tasks) {
  if (std::ranges::any_of(tasks, &STTask<>::IsCompleted)) return {};
  return Wait(std::move(tasks), &Context::QueueWhenAny);
}

}  // namespace Velkin::Tasks
