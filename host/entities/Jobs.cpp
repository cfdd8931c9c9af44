#include "host/entities/Jobs.h"

#include <pthread.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <condition_variable>
#include <mutex>
#include <thread>
#include <utility>
#include <vector>

namespace host::entities {
namespace {

// Systems follow each other closely: a worker looks out for the next job this long before it sleeps.
constexpr std::chrono::microseconds kLookOut{100};
// More win little: most jobs are short, and each worker that waits for the next one costs as much as one that works.
constexpr int kUsualThreads = 5;

struct Local {
  int index = 0;
  bool working = false;
  uint64_t turn = 0;
};
thread_local Local local;

void Relax() {
#if defined(__x86_64__)
  __builtin_ia32_pause();
#else
  std::this_thread::yield();
#endif
}

class Pool {
 public:
  ~Pool() { Stop(); }

  int Size() const { return size_; }
  void Resize(int size) {
    std::lock_guard hold(caller_);
    size_ = std::clamp(size, 1, Jobs::kMaxThreads);
  }

  void Run(int count, FunctionRef<void(int)> work) {
    std::lock_guard hold(caller_);
    while (int(workers_.size()) < size_ - 1) workers_.emplace_back(&Pool::Serve, this, int(workers_.size()) + 1, round_.load());
    work_ = &work;
    count_ = count;
    next_ = 0;
    batch_ = std::max(1, count / (size_ * 8));
    firstTurn_ = local.turn + 1;
    open_ = true;
    Announce();
    Work();
    // Workers that are still waking up are not waited for: they find the job closed.
    open_ = false;
    for (int spins = 0; inside_; ++spins) spins < 2000 ? Relax() : std::this_thread::yield();
    local.turn = firstTurn_ + count;
    if (failure_) std::rethrow_exception(std::exchange(failure_, nullptr));
  }

 private:
  void Announce() {
    ++round_;
    if (!sleepers_) return;
    // Waking them all would hold the caller up for longer than many a job takes: the first wakes the others.
    std::lock_guard hold(lock_);
    stop_ ? wake_.notify_all() : wake_.notify_one();
  }

  void Stop() {
    stop_ = true;
    Announce();
    for (std::thread& worker : workers_) worker.join();
  }

  void Work() {
    Local& mine = local;
    mine.working = true;
    for (int first; (first = next_.fetch_add(batch_, std::memory_order_relaxed)) < count_;) {
      for (int index = first; index < std::min(first + batch_, count_); ++index) {
        mine.turn = firstTurn_ + index;
        try {
          (*work_)(index);
        } catch (...) {
          std::lock_guard hold(lock_);
          if (!failure_ || index < failed_) {
            failure_ = std::current_exception();
            failed_ = index;
          }
        }
      }
    }
    mine.working = false;
  }

  void AwaitRoundAfter(uint32_t seen) {
    auto until = std::chrono::steady_clock::now() + kLookOut;
    while (round_ == seen && std::chrono::steady_clock::now() < until) Relax();
    if (round_ != seen) return;
    std::unique_lock hold(lock_);
    ++sleepers_;
    wake_.wait(hold, [&] { return round_ != seen; });
    if (--sleepers_ == 0 || std::exchange(woken_, round_) == round_) return;
    hold.unlock();
    wake_.notify_all();
  }

  void Serve(int index, uint32_t seen) {
    pthread_setname_np(pthread_self(), "jobs");
    local.index = index;
    while (true) {
      AwaitRoundAfter(seen);
      seen = round_;
      if (stop_) return;
      ++inside_;
      if (open_ && index < size_) Work();
      --inside_;
    }
  }

  std::atomic<int> size_ = std::clamp(int(std::thread::hardware_concurrency()), 1, kUsualThreads);
  std::vector<std::thread> workers_;
  std::mutex caller_, lock_;
  std::condition_variable wake_;
  const FunctionRef<void(int)>* work_ = nullptr;
  int count_ = 0, batch_ = 1, failed_ = 0;
  uint64_t firstTurn_ = 0;
  uint32_t woken_ = 0;  // the last round for which all were woken
  std::exception_ptr failure_;
  alignas(64) std::atomic<int> next_ = 0;
  alignas(64) std::atomic<uint32_t> round_ = 0;
  std::atomic<int> inside_ = 0, sleepers_ = 0;
  std::atomic<bool> open_ = false, stop_ = false;
};

Pool& ThePool() {
  static Pool pool;
  return pool;
}

}  // namespace

void Jobs::ParallelFor(int count, FunctionRef<void(int)> work) {
  if (count > 1 && CanFork()) return ThePool().Run(count, work);
  std::exception_ptr failure;
  for (int index = 0; index < count; ++index) {
    try {
      work(index);
    } catch (...) {
      if (!failure) failure = std::current_exception();
    }
  }
  if (failure) std::rethrow_exception(failure);
}

bool Jobs::CanFork() { return !local.working && ThreadCount() > 1; }
int Jobs::ThreadCount() { return ThePool().Size(); }
void Jobs::ThreadCount(int count) { ThePool().Resize(count); }
int Jobs::ThreadIndex() { return local.index; }
uint64_t Jobs::Turn() { return local.turn; }

}  // namespace host::entities
