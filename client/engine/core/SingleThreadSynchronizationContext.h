#pragma once
#include <any>
#include <atomic>
#include <memory>
#include <vector>

#include "engine/core/STTask.h"

namespace Velkin::Tasks {

// Waits for several tasks at once; always succeeds.
class AggregateTaskCompletionSource : public STTaskCompletionSource<> {
 public:
  explicit AggregateTaskCompletionSource(std::vector<STTask<>> array) : array_(std::move(array)) {}
  template <class T>
  explicit AggregateTaskCompletionSource(const std::vector<STTask<T>>& array) : array_(array.begin(), array.end()) {}
  virtual ~AggregateTaskCompletionSource() = default;
  virtual void CheckAllCompleted();
  void CheckAnyCompleted();

 private:
  std::vector<STTask<>> array_;
};

// Hands work of other threads to the main thread, and looks after WhenAll and WhenAny. The engine root updates it once
// a frame; without that nothing posted runs.
class SingleThreadSynchronizationContext {
 public:
  static SingleThreadSynchronizationContext& Instance();

  // Any thread. From the main thread it runs at once, from any other one in the next update.
  void Post(Func<void> callback);
  void Post(Func<void, const std::any&> callback, std::any state) {
    Post([callback = std::move(callback), state = std::move(state)] { callback(state); });
  }
  // Runs at once, on the calling thread.
  void Send(const Func<void>& callback) { callback(); }
  void Send(const Func<void, const std::any&>& callback, const std::any& state) { callback(state); }

  void QueueWhenAll(std::unique_ptr<AggregateTaskCompletionSource> source) { whenAllQueue_.push_back(std::move(source)); }
  void QueueWhenAny(std::unique_ptr<AggregateTaskCompletionSource> source) { whenAnyQueue_.push_back(std::move(source)); }

  // An exception of a callback or a waiter ends it; what it had not reached yet waits for the next update.
  void Update();

 private:
  using Queue = std::vector<std::unique_ptr<AggregateTaskCompletionSource>>;
  struct Posted;
  static void Check(Queue& queue, void (AggregateTaskCompletionSource::*check)());

  std::atomic<Posted*> posted_{nullptr};  // newest first
  Posted* next_ = nullptr;                // taken over by the main thread, oldest first
  Queue whenAllQueue_, whenAnyQueue_;
};

}  // namespace Velkin::Tasks
