/*
 * Collects work from any thread in a locked list, which Run takes over and carries out in the
 * order of posting.
 */
#include "host/base/MainThread.h"

#include <atomic>
#include <mutex>
#include <thread>
#include <vector>

#include "host/base/Guarded.h"

namespace host {
namespace {

struct Queue {
  std::mutex lock;
  std::vector<std::function<void()>> waiting, running;
  // The thread that creates the queue counts as the main one until Adopt is called.
  std::atomic<std::thread::id> main{std::this_thread::get_id()};
};

Queue& TheQueue() {
  static Queue* queue = new Queue;
  return *queue;
}
// Made as the program is loaded: a worker that came first would count as the main thread.
[[maybe_unused]] const Queue& made = TheQueue();

}  // namespace

void MainThread::Post(std::function<void()> work) {
  std::lock_guard guard(TheQueue().lock);
  TheQueue().waiting.push_back(std::move(work));
}

void MainThread::Run() {
  Queue& queue = TheQueue();
  {
    std::lock_guard guard(queue.lock);
    // `running` still holds work when a piece of work calls Run itself; that inner call returns at
    // once.
    if (queue.waiting.empty() || !queue.running.empty()) return;
    // The work runs outside the lock, so it may post more, which waits for the next Run.
    std::swap(queue.waiting, queue.running);
  }
  for (auto& work : queue.running) {
    Guarded([&] { work(); });
  }
  queue.running.clear();
}

bool MainThread::IsCurrent() { return TheQueue().main == std::this_thread::get_id(); }
void MainThread::Adopt() { TheQueue().main = std::this_thread::get_id(); }

}  // namespace host
