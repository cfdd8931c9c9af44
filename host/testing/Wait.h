#pragma once
// For tests of work that other threads hand back to the main one.
#include <chrono>
#include <thread>

#include "host/base/MainThread.h"

namespace host {

// Runs the main thread's work until `ready`; says whether it came to that within a minute, which even a busy machine keeps.
template <class Ready>
bool WaitFor(Ready ready, double seconds = 60) {
  auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(seconds);
  for (;;) {
    MainThread::Run();
    if (ready()) return true;
    if (std::chrono::steady_clock::now() > end) return false;
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
}

}  // namespace host
