#pragma once
#include <atomic>
#include <condition_variable>
#include <functional>
#include <mutex>
#include <string>
#include <thread>

namespace Utils {

// A worker that runs one step after the other until it is stopped. Classes that derive from it call Stop in their own
// destructor, while their steps can still run.
class Thread {
 public:
  Thread() = default;
  Thread(const Thread&) = delete;
  Thread& operator=(const Thread&) = delete;
  virtual ~Thread() { Stop(); }

  // `worker`, where given, runs before each step and ends the thread with false. With `enableSleep` a step is followed
  // by a pause of 1 ms.
  void Start(std::string name, std::function<bool()> worker, bool enableSleep);
  void Start(std::string name, bool enableSleep) { Start(std::move(name), nullptr, enableSleep); }
  // Waits for the step that is running.
  virtual void Stop();

  // Takes effect between two steps, so that a paused thread holds no lock.
  void Suspend() { SetSuspended(true); }
  void Resume() { SetSuspended(false); }

  static int CurrentThreadID();
  static std::string CurrentThreadName();
  static void Sleep(int milliseconds);
  std::thread& SysThread() { return thread_; }

 protected:
  virtual void ThreadInit() {}
  virtual bool ThreadRun() { return true; }  // false ends the thread
  virtual void ThreadExit() {}

 private:
  void Loop();
  void SetSuspended(bool suspended);

  std::thread thread_;
  std::function<bool()> worker_;
  bool needSleep_ = false;
  std::atomic<bool> quit_{true};
  std::mutex lock_;
  std::condition_variable wake_;
  bool suspended_ = false;
};

}  // namespace Utils
