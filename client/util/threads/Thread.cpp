/*
 * Runs one step after the other on a thread of its own until a step returns false, something
 * throws or Stop is called. Start ends an earlier run first, then sets the shared fields before
 * the new thread can read them. Loop looks at quit_ and suspended_ between steps.
 */
#include "util/threads/Thread.h"

#include <pthread.h>
#include <unistd.h>

#include <chrono>

#include "host/base/Sleep.h"

namespace Utils {
namespace {
thread_local std::string currentName;  // the system keeps only 15 characters
}

void Thread::Start(std::string name, std::function<bool()> worker, bool enableSleep) {
  Stop();
  worker_ = std::move(worker);
  needSleep_ = enableSleep;
  suspended_ = false;
  quit_ = false;
  thread_ = std::thread([this, name = std::move(name)] {
    currentName = name;
    // The system takes at most 16 bytes with the closing zero and refuses a longer name as a
    // whole.
    pthread_setname_np(pthread_self(), name.substr(0, 15).c_str());
    Loop();
  });
}

void Thread::Stop() {
  quit_ = true;
  // Wakes a paused loop, which would otherwise never end and hang the join. As it takes the lock
  // after quit_ is set, a loop about to wait can't miss it.
  Resume();
  if (thread_.joinable()) thread_.join();
  worker_ = nullptr;
}

void Thread::SetSuspended(bool suspended) {
  std::lock_guard hold(lock_);
  suspended_ = suspended;
  wake_.notify_all();
}

void Thread::Loop() {
  try {
    ThreadInit();
    while (!quit_) {
      if (worker_ && !worker_()) break;
      if (!ThreadRun()) break;
      if (needSleep_) Sleep(1);
      std::unique_lock hold(lock_);
      wake_.wait(hold, [this] { return !suspended_ || quit_; });
    }
    ThreadExit();
  } catch (...) {
    // Workers report their own errors; whatever else escapes ends this thread and no other.
  }
}

int Thread::CurrentThreadID() { return int(gettid()); }

std::string Thread::CurrentThreadName() {
  if (!currentName.empty()) return currentName;
  char name[16] = "";
  pthread_getname_np(pthread_self(), name, sizeof name);
  return name;
}

void Thread::Sleep(int milliseconds) { host::Sleep(std::chrono::milliseconds(milliseconds)); }

}  // namespace Utils
