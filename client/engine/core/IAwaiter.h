#pragma once
#include <cstdint>
#include <memory>
#include <stdexcept>
#include <stop_token>
#include <utility>

#include "host/base/Action.h"

namespace Velkin::Tasks {

enum class AwaiterStatus : int32_t { Pending = 0, Succeeded = 1, Faulted = 2, Canceled = 3 };

// Ends a routine as canceled rather than faulted.
class OperationCanceled : public std::runtime_error {
 public:
  explicit OperationCanceled(std::stop_token token = {})
      : std::runtime_error("The operation was canceled."), token(std::move(token)) {}
  std::stop_token token;
};

// A suspended routine, seen from what it waits for.
class Suspended {
 public:
  virtual void Resume() = 0;   // to its next suspension, or its end
  virtual void Destroy() = 0;  // it will never go on

 protected:
  ~Suspended() = default;
};

// What runs once when a task completes: a callback, or the rest of a routine. One that is dropped unrun takes its
// routine along.
class Continuation {
 public:
  Continuation() = default;
  template <class... Callback>
    requires(sizeof...(Callback) > 0 && (!std::is_same_v<std::remove_cvref_t<Callback>, Continuation> && ...) &&
             std::is_constructible_v<Func<void>, Callback...>)
  Continuation(Callback&&... callback) : callback_(std::forward<Callback>(callback)...) {}
  explicit Continuation(Suspended& routine) : routine_(&routine) {}
  Continuation(Continuation&& other) noexcept
      : callback_(std::move(other.callback_)), routine_(std::exchange(other.routine_, nullptr)) {}
  Continuation& operator=(Continuation&& other) noexcept {
    std::swap(callback_, other.callback_);
    std::swap(routine_, other.routine_);
    return *this;
  }
  ~Continuation() {
    if (routine_) routine_->Destroy();
  }

  void operator()() {
    if (routine_) std::exchange(routine_, nullptr)->Resume();
    else if (callback_) callback_();
  }
  bool operator==(const Continuation& other) const { return routine_ == other.routine_ && callback_ == other.callback_; }

 private:
  Func<void> callback_;
  Suspended* routine_ = nullptr;
};

// How a task sees its completion.
template <class T = void>
class IAwaiter;

template <>
class IAwaiter<void> {
 public:
  virtual ~IAwaiter() = default;
  virtual AwaiterStatus Status() const = 0;
  bool IsCompleted() const { return Status() != AwaiterStatus::Pending; }
  // Throws what the task failed with.
  void GetResult() const { Check(); }
  // Runs at once when the task is complete already.
  virtual void OnCompleted(Continuation continuation) = 0;
  void UnsafeOnCompleted(Continuation continuation) { OnCompleted(std::move(continuation)); }

 protected:
  virtual void Check() const = 0;
};

template <class T>
class IAwaiter : public IAwaiter<void> {
 public:
  T GetResult() const {
    Check();
    return Value();
  }

 protected:
  virtual T Value() const = 0;
};

}  // namespace Velkin::Tasks
