#pragma once
// Routines that go on over several frames:
//
//   Routine Blink() {
//     for (;;) {
//       lamp->Enabled(!lamp->Enabled());
//       co_await Seconds(0.5f);
//     }
//   }
//   StartRoutine(Blink());
//
// Parameters by value: the routine outlives the call.
#include <coroutine>
#include <cstdint>
#include <exception>
#include <functional>
#include <utility>

namespace host {

class Routine {
 public:
  struct promise_type;
  using Handle = std::coroutine_handle<promise_type>;

  enum class Wait : uint8_t { Frames, Seconds, RealSeconds, EndOfFrame, Until, Routine };
  struct promise_type {
    Wait wait = Wait::Frames;
    double until = 0;             // frame number or time
    std::function<bool()> ready;  // Wait::Until
    Handle inner;                 // Wait::Routine: run to its end first

    Routine get_return_object() { return Routine(Handle::from_promise(*this)); }
    std::suspend_always initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception() { throw; }
    ~promise_type() {
      if (inner) inner.destroy();
    }
  };

  explicit Routine(Handle handle) : handle_(handle) {}
  Routine(Routine&& other) noexcept : handle_(std::exchange(other.handle_, {})) {}
  Routine& operator=(Routine&& other) noexcept {
    std::swap(handle_, other.handle_);
    return *this;
  }
  ~Routine() {
    if (handle_) handle_.destroy();
  }
  Handle Release() { return std::exchange(handle_, {}); }

 private:
  Handle handle_;
};

// Names a started routine; stays valid, and harmless, after the routine has ended.
struct RoutineHandle {
  uint64_t id = 0;
  explicit operator bool() const { return id != 0; }
};

// What a routine can wait for.
struct RoutineWait {
  Routine::Wait wait;
  double amount = 0;
  std::function<bool()> ready = {};
  Routine::Handle inner = {};

  bool await_ready() const { return false; }
  void await_suspend(Routine::Handle routine);
  void await_resume() const {}
};
inline RoutineWait NextFrame() { return {Routine::Wait::Frames, 1}; }
inline RoutineWait Frames(int count) { return {Routine::Wait::Frames, double(count)}; }
inline RoutineWait Seconds(float seconds) { return {Routine::Wait::Seconds, seconds}; }
inline RoutineWait RealSeconds(float seconds) { return {Routine::Wait::RealSeconds, seconds}; }
// After this frame was drawn.
inline RoutineWait EndOfFrame() { return {Routine::Wait::EndOfFrame}; }
inline RoutineWait Until(std::function<bool()> ready) { return {Routine::Wait::Until, 0, std::move(ready)}; }
inline RoutineWait Inner(Routine routine) { return {Routine::Wait::Routine, 0, {}, routine.Release()}; }

}  // namespace host
