#pragma once
#include <deque>
#include <mutex>
#include <stdexcept>
#include <vector>

namespace Utils {

// First in, first out, for any thread. Take items with Dequeue alone: a count is old as soon as it is read.
template <class T>
class ThreadSafeQueue {
 public:
  ThreadSafeQueue() = default;
  template <class Items>
  static ThreadSafeQueue InitFromArray(const Items& items) {
    return ThreadSafeQueue(items.begin(), items.end());
  }

  int Count() const {
    std::lock_guard hold(lock_);
    return int(queue_.size());
  }
  void Enqueue(T item) {
    std::lock_guard hold(lock_);
    queue_.push_back(std::move(item));
  }
  // False, and an empty item, when there is none.
  bool Dequeue(T& item) {
    std::lock_guard hold(lock_);
    if (queue_.empty()) {
      item = T();
      return false;
    }
    item = std::move(queue_.front());
    queue_.pop_front();
    return true;
  }
  T Peek() const {
    std::lock_guard hold(lock_);
    if (queue_.empty()) throw std::logic_error("The queue is empty.");
    return queue_.front();
  }
  void Clear() {
    std::lock_guard hold(lock_);
    queue_.clear();
  }
  std::vector<T> CopyToArray() const {
    std::lock_guard hold(lock_);
    return {queue_.begin(), queue_.end()};
  }

 private:
  template <class At>
  ThreadSafeQueue(At begin, At end) : queue_(begin, end) {}

  mutable std::mutex lock_;
  std::deque<T> queue_;
};

}  // namespace Utils

namespace VlkGame::Utils {
using ::Utils::ThreadSafeQueue;
}
