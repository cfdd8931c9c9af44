/*
 * Takes each request through two stages: a worker thread prepares it, then the main thread builds
 * it and tells those who wait. Begin puts it into a LoadQueue, Work moves it from `waiting_` to
 * `prepared_`, and BuildSome, posted to the main thread, builds from there until the frame's share
 * is used up. Finish is the short way for a caller that needs the result now. The lock guards the
 * lists and counts and is let go around Prepare and Build, so that other requests can move on.
 */
#include "host/assets/LoadRequest.h"

#include <locale.h>
#include <pthread.h>

#include <algorithm>
#include <chrono>
#include <condition_variable>
#include <map>
#include <mutex>
#include <thread>
#include <vector>

#include "host/base/Guarded.h"
#include "host/base/InvokeEach.h"
#include "host/base/MainThread.h"

namespace host {

// Waiting requests by priority, the highest first and then the oldest.
class LoadQueue {
 public:
  using Request = std::shared_ptr<LoadRequest>;
  using State = LoadRequest::State;
  using List = std::multimap<int, Request, std::greater<>>;

  // Each queue has its own lock, lists and threads, so foreign requests take no worker from the
  // others. HighPriority and FrameTime reach only the first.
  static LoadQueue& The(bool foreign = false) {
    static LoadQueue own("assets"), others("media");
    return foreign ? others : own;
  }

  explicit LoadQueue(const char* name) : name_(name) {}
  ~LoadQueue() { EndThreads(); }

  // The lock must be free before the join, as a thread needs it to see `ending_` and return.
  // Waiting requests stay listed, and the next Add starts a thread that takes them up.
  void EndThreads() {
    std::unique_lock guard(lock_);
    ending_ = true;
    guard.unlock();
    changed_.notify_all();
    for (auto& thread : threads_) thread.join();
    threads_.clear();
    ending_ = false;
  }

  void Add(Request request) {
    std::lock_guard guard(lock_);
    waiting_.emplace(request->priority_, std::move(request));
    if (threads_.size() < allowed_) {
      threads_.emplace_back([this] { Work(); });
      pthread_setname_np(threads_.back().native_handle(), name_);
    }
    changed_.notify_all();
  }

  // Starts no thread itself; later calls of Add do, one each. Lowered from 4 to 1 it ends none
  // either, but `busy_` then lets only one at a time take a request.
  void Allow(size_t threads) {
    std::lock_guard guard(lock_);
    allowed_ = threads;
    changed_.notify_all();
  }

  // A waiting request is prepared right here, while one that a worker has is waited for. Once it
  // is off the list, no worker can take it too. MayBuild isn't asked.
  void Finish(const Request& request) {
    std::unique_lock guard(lock_);
    if (request->state_ == State::Waiting) {
      Remove(waiting_, request);
      request->state_ = State::Preparing;
      guard.unlock();
      Prepare(*request);
      guard.lock();
    } else {
      changed_.wait(guard, [&] { return request->state_ >= State::Prepared; });
      Remove(prepared_, request);
    }
    guard.unlock();
    Build(*request);
    MainThread::Post([request] { request->Tell(); });
  }

  int frameTime = 2;

 private:
  static void Remove(List& list, const Request& request) {
    auto [at, end] = list.equal_range(request->priority_);
    while (at != end && at->second != request) ++at;
    if (at != end) list.erase(at);
  }

  void Work() {
    // While the window opens, the process speaks the player's language for a moment, in which "0.5" may be no number.
    uselocale(newlocale(LC_ALL_MASK, "C", nullptr));
    std::unique_lock guard(lock_);
    for (;;) {
      changed_.wait(guard, [this] { return ending_ || (!waiting_.empty() && busy_ < allowed_); });
      if (ending_) return;
      Request request = std::move(waiting_.begin()->second);
      waiting_.erase(waiting_.begin());
      request->state_ = State::Preparing;
      ++busy_;
      guard.unlock();
      Prepare(*request);
      guard.lock();
      --busy_;
      request->state_ = State::Prepared;
      int priority = request->priority_;
      prepared_.emplace(priority, std::move(request));
      // All are woken, because workers and a caller in Finish wait on the same condition.
      changed_.notify_all();
      BuildSoon();
    }
  }

  // Under the lock.
  void BuildSoon() {
    if (posted_) return;
    posted_ = true;
    MainThread::Post([this] { BuildSome(); });
  }

  // At least one a frame, then as many as the frame's share allows.
  void BuildSome() {
    auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(frameTime);
    std::vector<Request> held;
    std::unique_lock guard(lock_);
    // Cleared before building, so that whatever gets ready meanwhile can post another round.
    posted_ = false;
    while (!prepared_.empty()) {
      Request request = std::move(prepared_.begin()->second);
      prepared_.erase(prepared_.begin());
      if (!request->MayBuild()) {
        // Put back at once, it would come up again in this loop and keep those behind it from
        // their turn.
        held.push_back(std::move(request));
        continue;
      }
      guard.unlock();
      Build(*request);
      request->Tell();
      guard.lock();
      if (std::chrono::steady_clock::now() >= end) break;
    }
    // One of the others may have finished it meanwhile.
    for (Request& request : held)
      if (!request->done_) prepared_.emplace(request->priority_, std::move(request));
    if (!prepared_.empty()) BuildSoon();
  }

  static void Prepare(LoadRequest& request) {
    Guarded([&] { request.Prepare(); });
  }
  static void Build(LoadRequest& request) {
    Guarded([&] { request.Build(); });
    request.done_ = true;
  }

  const char* const name_;
  std::mutex lock_;
  std::condition_variable changed_;
  List waiting_, prepared_;
  std::vector<std::thread> threads_;
  size_t allowed_ = 1, busy_ = 0;
  bool posted_ = false, ending_ = false;
};

float LoadRequest::Progress() const { return done_ ? 1 : 0; }

void LoadRequest::Then(Func<void> done) {
  if (told_) done();
  else then_ += std::move(done);
}

// `told_` is set and the list emptied first, so a callback that calls Then has its function run at
// once and doesn't change the list being gone through.
void LoadRequest::Tell() {
  told_ = true;
  InvokeEach(std::exchange(then_, {}));
}

// The request must be owned by a shared_ptr already, so this can't be called from a constructor.
void LoadRequest::Begin(int priority, bool foreign) {
  priority_ = priority;
  foreign_ = foreign;
  LoadQueue::The(foreign).Add(shared_from_this());
}

void LoadRequest::Finish() {
  if (!done_) LoadQueue::The(foreign_).Finish(shared_from_this());
}

void LoadRequest::HighPriority(bool high) {
  // Half of the machine's threads, within 2 to 4: 6 give 3, 16 give 4, and 0, for unknown, gives
  // 2.
  LoadQueue::The().Allow(high ? std::clamp(std::thread::hardware_concurrency() / 2, 2u, 4u) : 1);
}
void LoadRequest::FrameTime(int milliseconds) { LoadQueue::The().frameTime = milliseconds; }
void LoadRequest::EndThreads() {
  for (bool foreign : {false, true}) LoadQueue::The(foreign).EndThreads();
}

}  // namespace host
