#pragma once
#include <atomic>
#include <memory>

namespace Utils {

// Work for a background thread, step by step:
//
//   struct Hash : Utils::Task {
//     void Run() override { if (ReadBlock()) Finish(); }               // again and again, on the worker
//     void OnQuit(bool finished) override { if (finished) Show(); }    // once, on the main thread
//   };
//   std::make_shared<Hash>()->Schedule(false);
class Task : public std::enable_shared_from_this<Task> {
 public:
  enum class EState { WaitRun, Running, WaitQuit, WaitFinish, None };

  virtual ~Task() = default;
  virtual void Run() = 0;
  virtual void OnQuit(bool finished) {}

  // On a thread of its own, or on one that it shares. A task runs once in its life.
  void Schedule(bool individualThread);
  // Ends the work from any thread: given up, or done.
  void Stop() { Leave(EState::WaitQuit); }
  void Finish() { Leave(EState::WaitFinish); }

  std::atomic<EState> mState{EState::None};

 private:
  void Leave(EState state) {
    EState running = EState::Running;
    mState.compare_exchange_strong(running, state);
  }
};

}  // namespace Utils
