#pragma once
// Tasks of the main thread.
//
//   STTask<int> Load(std::string name) {            a routine starts at once; parameters by value
//     auto file = co_await Open(name);              goes on inside the call that completes the awaited task
//     co_return int(file->Size());
//   }
//   STTaskCompletionSource<int> source;           for what ends elsewhere: hand out source.Task(),
//   source.SetResult(5);                          complete it once, on the main thread
//
// STTask<> has no result. Per-frame code may instead ask IsCompleted() and then take Result().
// A routine doesn't keep `this` alive: one whose object may be destroyed meanwhile takes a Ref of it, and asks that
// after each co_await. A lambda that is a routine captures nothing: its captures die with it.
// An exception that leaves a routine waits in its task for whoever takes the result.
// Keep the source until it is complete. When it goes before, what waits for it goes too: a routine ends where it
// stands, and its locals are destroyed.
#include <coroutine>
#include <exception>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <variant>
#include <vector>

#include "engine/core/Blocks.h"
#include "engine/core/IAwaiter.h"
#include "host/base/Format.h"

namespace Velkin::Tasks {

namespace detail {
template <class T>
class Promise;
}

template <class T = void>
class STTask {
  using Value = std::conditional_t<std::is_void_v<T>, std::monostate, T>;

 public:
  using promise_type = detail::Promise<T>;
  class Awaiter;

  STTask() = default;  // complete
  explicit STTask(Value result)
    requires(!std::is_void_v<T>)
      : result_(std::move(result)) {}
  explicit STTask(std::shared_ptr<IAwaiter<T>> awaiter) : awaiter_(std::move(awaiter)) {}
  // Keeps the completion alone.
  operator STTask<>() const
    requires(!std::is_void_v<T>)
  {
    return STTask<>(awaiter_);
  }

  AwaiterStatus Status() const { return awaiter_ ? awaiter_->Status() : AwaiterStatus::Succeeded; }
  bool IsCompleted() const { return !awaiter_ || awaiter_->IsCompleted(); }
  // Throws what the task failed with, and also when it is not complete yet.
  T GetResult() const {
    if (awaiter_) return awaiter_->GetResult();
    if constexpr (!std::is_void_v<T>) return result_;
  }
  T Result() const { return GetResult(); }
  Awaiter GetAwaiter() const { return {*this}; }

  bool Equals(const STTask& other) const {
    if (awaiter_ || other.awaiter_) return awaiter_ == other.awaiter_;
    if constexpr (std::equality_comparable<Value>) return result_ == other.result_;
    else return false;
  }
  bool operator==(const STTask& other) const { return Equals(other); }
  size_t GetHashCode() const {
    if (awaiter_) return std::hash<std::shared_ptr<IAwaiter<T>>>()(awaiter_);
    if constexpr (!std::is_void_v<T> && requires { std::hash<Value>()(result_); }) return std::hash<Value>()(result_);
    else return 0;
  }
  // The result, or the status in brackets.
  std::string ToString() const {
    static constexpr const char* kNames[] = {"(Pending)", "()", "(Faulted)", "(Canceled)"};
    if constexpr (std::is_constructible_v<host::FormatArg, Value>)
      if (Status() == AwaiterStatus::Succeeded) return host::ToText(GetResult());
    return kNames[int(Status())];
  }

  static STTask<> CompletedTask() { return {}; }
  template <class U>
  static STTask<U> FromResult(U value) {
    return STTask<U>(std::move(value));
  }
  template <class U = void>
  static STTask<U> FromException(std::exception_ptr exception);
  // One shared task a result type.
  template <class U = void>
  static STTask<U> FromCanceled();
  // Faulted, with an OperationCanceled that carries the token.
  template <class U = void>
  static STTask<U> FromCanceled(std::stop_token token) {
    return FromException<U>(std::make_exception_ptr(OperationCanceled(std::move(token))));
  }

  // Succeed in the engine's next update after all, or one, of the tasks completed, whatever came of them.
  static STTask<> WhenAll(std::vector<STTask<>> tasks);
  static STTask<> WhenAny(std::vector<STTask<>> tasks);
  template <class U>
  static STTask<> WhenAll(const std::vector<STTask<U>>& tasks) {
    return WhenAll(std::vector<STTask<>>(tasks.begin(), tasks.end()));
  }
  template <class U>
  static STTask<> WhenAny(const std::vector<STTask<U>>& tasks) {
    return WhenAny(std::vector<STTask<>>(tasks.begin(), tasks.end()));
  }

 private:
  [[no_unique_address]] Value result_{};
  std::shared_ptr<IAwaiter<T>> awaiter_;
};

template <>
STTask<> STTask<>::WhenAll(std::vector<STTask<>> tasks);
template <>
STTask<> STTask<>::WhenAny(std::vector<STTask<>> tasks);

// The same for any sequence of tasks. It is read once, here.
struct STTaskExtensions {
  template <class Tasks>
  static STTask<> WhenAll(const Tasks& tasks) {
    return STTask<>::WhenAll(std::vector<STTask<>>(std::begin(tasks), std::end(tasks)));
  }
  template <class Tasks>
  static STTask<> WhenAny(const Tasks& tasks) {
    return STTask<>::WhenAny(std::vector<STTask<>>(std::begin(tasks), std::end(tasks)));
  }
};

template <class T>
class STTask<T>::Awaiter {
 public:
  Awaiter(STTask task) : task_(std::move(task)) {}

  AwaiterStatus Status() const { return task_.Status(); }
  bool IsCompleted() const { return task_.IsCompleted(); }
  T GetResult() const { return task_.GetResult(); }
  void OnCompleted(Continuation continuation) const {
    if (task_.awaiter_) task_.awaiter_->OnCompleted(std::move(continuation));
    else continuation();
  }
  void UnsafeOnCompleted(Continuation continuation) const { OnCompleted(std::move(continuation)); }

  bool await_ready() const { return IsCompleted(); }
  // The routine may end within this call: when nobody is left to complete the task.
  template <class U>
  void await_suspend(std::coroutine_handle<detail::Promise<U>> routine) {
    auto awaiter = task_.awaiter_;
    awaiter->OnCompleted(Continuation(routine.promise().Suspend()));
  }
  T await_resume() const { return task_.GetResult(); }

 private:
  STTask task_;
};

namespace detail {

// What a source and its tasks share.
class Completion {
 public:
  AwaiterStatus state = AwaiterStatus::Pending;
  std::exception_ptr exception;

  void Check() const;
  void Wait(Continuation continuation, bool several);
  void Run();
  void Abandon();

 private:
  std::vector<Continuation, BlockAllocator<Continuation>> waiting_;
  bool abandoned_ = false;
};

template <class T>
class SourceAwaiter : public IAwaiter<T> {
 public:
  AwaiterStatus Status() const override { return completion.state; }
  void OnCompleted(Continuation continuation) override { completion.Wait(std::move(continuation), std::is_void_v<T>); }
  Completion completion;

 protected:
  void Check() const override { completion.Check(); }
};
template <class T>
struct ValueAwaiter final : SourceAwaiter<T> {
  T value{};
  T Value() const override { return value; }
};
template <>
struct ValueAwaiter<void> final : SourceAwaiter<void> {
  std::monostate value;
};

[[noreturn]] void ThrowCompleted();
bool IsCancellation(const std::exception_ptr& exception);

}  // namespace detail

// The producer's side of a task. The waiters run inside the call that completes it: any number of them here; a source
// with a result serves one, and a second one displaces the first.
template <class T = void>
class STTaskCompletionSource {
  using Awaiter = detail::ValueAwaiter<T>;
  using Value = decltype(Awaiter::value);

 public:
  static constexpr int Pending = 0, Succeeded = 1, Faulted = 2, Canceled = 3;

  STTaskCompletionSource() : awaiter_(std::allocate_shared<Awaiter>(BlockAllocator<Awaiter>())) {}
  STTaskCompletionSource(STTaskCompletionSource&&) noexcept = default;
  STTaskCompletionSource& operator=(STTaskCompletionSource&& other) noexcept {
    std::swap(awaiter_, other.awaiter_);
    std::swap(NextTask, other.NextTask);
    return *this;
  }
  ~STTaskCompletionSource() {
    if (awaiter_) awaiter_->completion.Abandon();
  }

  STTask<T> Task() const { return STTask<T>(awaiter_); }
  AwaiterStatus Status() const { return awaiter_->Status(); }
  bool IsCompleted() const { return awaiter_->IsCompleted(); }
  T GetResult() const { return awaiter_->GetResult(); }
  void OnCompleted(Continuation continuation) { Task().GetAwaiter().OnCompleted(std::move(continuation)); }
  void UnsafeOnCompleted(Continuation continuation) { OnCompleted(std::move(continuation)); }

  // The Try forms do nothing and return false once the source is complete; the others throw.
  bool TrySetResult(Value result = {}) { return End(AwaiterStatus::Succeeded, nullptr, std::move(result)); }
  bool TrySetException(std::exception_ptr exception) { return End(AwaiterStatus::Faulted, std::move(exception)); }
  bool TrySetCanceled(std::exception_ptr exception = nullptr) { return End(AwaiterStatus::Canceled, std::move(exception)); }
  void SetResult(Value result = {}) {
    if (!TrySetResult(std::move(result))) detail::ThrowCompleted();
  }
  void SetException(std::exception_ptr exception) {
    if (!TrySetException(std::move(exception))) detail::ThrowCompleted();
  }

  // For users that queue several sources behind one another.
  std::unique_ptr<STTaskCompletionSource> NextTask;

 private:
  bool End(AwaiterStatus status, std::exception_ptr exception, Value value = {}) {
    auto awaiter = awaiter_;  // a waiter may destroy this source
    if (awaiter->IsCompleted()) return false;
    awaiter->value = std::move(value);
    awaiter->completion.exception = std::move(exception);
    awaiter->completion.state = status;
    awaiter->completion.Run();
    return true;
  }

  std::shared_ptr<Awaiter> awaiter_;
};

template <class T>
template <class U>
STTask<U> STTask<T>::FromException(std::exception_ptr exception) {
  STTaskCompletionSource<U> source;
  source.TrySetException(std::move(exception));
  return source.Task();
}

template <class T>
template <class U>
STTask<U> STTask<T>::FromCanceled() {
  static const auto* task = [] {
    STTaskCompletionSource<U> source;
    source.TrySetCanceled();
    return new STTask<U>(source.Task());
  }();
  return *task;
}

namespace detail {

template <class T>
struct PromiseResult {
  T result{};
  void return_value(T value) { result = std::move(value); }
  STTask<T> Complete() { return STTask<T>(std::move(result)); }
  void Complete(STTaskCompletionSource<T>& source) { source.TrySetResult(std::move(result)); }
};
template <>
struct PromiseResult<void> {
  void return_void() {}
  STTask<> Complete() { return {}; }
  void Complete(STTaskCompletionSource<>& source) { source.TrySetResult(); }
};

template <class T>
struct Outcome : PromiseResult<T> {
  std::exception_ptr exception;
  void Complete(STTaskCompletionSource<T>& source) {
    if (!exception) PromiseResult<T>::Complete(source);
    else if (IsCancellation(exception)) source.TrySetCanceled(std::move(exception));
    else source.TrySetException(std::move(exception));
  }
};

// One running routine.
template <class T>
class Promise final : public Suspended, public Outcome<T> {
  using Source = STTaskCompletionSource<T>;
  using Handle = std::coroutine_handle<Promise>;

  // Stands in the caller's frame during the first step, and then becomes the task: without a source if the routine
  // has ended by then.
  class Start {
   public:
    explicit Start(Promise& promise) : promise_(promise) {
      promise.start_ = this;
      promise.ended_ = &ended_;
    }
    Start(const Start&) = delete;
    operator STTask<T>() {
      if (!ended_) return task;
      Outcome<T> outcome = promise_.Leave();
      if (!outcome.exception) return outcome.PromiseResult<T>::Complete();
      Source source;
      outcome.Complete(source);
      return source.Task();
    }
    STTask<T> task;

   private:
    Promise& promise_;
    bool ended_ = false;
  };

  struct Last : std::suspend_always {
    void await_suspend(Handle handle) const noexcept { *handle.promise().ended_ = true; }
  };

 public:
  static void* operator new(size_t size) { return TakeBlock(size); }
  static void operator delete(void* frame, size_t size) { GiveBlock(frame, size); }

  Start get_return_object() { return Start(*this); }
  std::suspend_never initial_suspend() noexcept { return {}; }
  Last final_suspend() noexcept { return {}; }
  void unhandled_exception() { this->exception = std::current_exception(); }

  template <class U>
  typename STTask<U>::Awaiter await_transform(STTask<U> task) {
    return {std::move(task)};
  }

  Suspended& Suspend() {
    if (start_) {
      source_.emplace();
      std::exchange(start_, nullptr)->task = source_->Task();
    }
    return *this;
  }
  // The routine may be gone when its step returns.
  void Resume() override {
    bool ended = false;
    ended_ = &ended;
    Handle::from_promise(*this).resume();
    if (!ended) return;
    auto source = std::move(source_);
    Leave().Complete(*source);
  }
  void Destroy() override { Handle::from_promise(*this).destroy(); }

 private:
  // The routine's locals and parameters are gone before anybody hears of its end.
  Outcome<T> Leave() {
    Outcome<T> outcome = std::move(*this);
    Destroy();
    return outcome;
  }

  Start* start_ = nullptr;
  bool* ended_ = nullptr;
  std::optional<Source> source_;
};

}  // namespace detail
}  // namespace Velkin::Tasks

using Velkin::Tasks::STTask;
using Velkin::Tasks::STTaskCompletionSource;
