#pragma once
// Hand-off between threads. Anybody writes; one reader flips, works through what it got without holding the lock, and
// empties it before it flips again.
#include <deque>
#include <mutex>
#include <utility>
#include <vector>

namespace Utils {

template <class T, class Side = std::vector<T>>
class FlipList {
 public:
  void Create() {}  // its sides are there from the beginning
  void Write(T msg) {
    std::lock_guard hold(lock_);
    sides_[writing_].push_back(std::move(msg));
  }
  // Everything written since the last flip, in order.
  Side& Flip() {
    std::lock_guard hold(lock_);
    writing_ = !writing_;
    return sides_[!writing_];
  }
  int WritingCount() const {
    std::lock_guard hold(lock_);
    return int(sides_[writing_].size());
  }

 private:
  mutable std::mutex lock_;
  Side sides_[2];
  bool writing_ = false;
};

template <class T>
using FlipQueue = FlipList<T, std::deque<T>>;

}  // namespace Utils
