#pragma once
#include <algorithm>
#include <vector>

#include "host/base/Log.h"

namespace Velkin::Common {

// Things that wait for their next use, the longest waiting first out. T is what holds a thing: a unique_ptr, or a
// pointer or Ref to what belongs elsewhere. It makes nothing itself. Main thread only.
template <class T>
class MemoryPool {
 public:
  explicit MemoryPool(int maxSize = 10) : maxSize_(maxSize) {}

  // Nothing when the pool is empty.
  T Alloc() {
    if (first_ == objs_.size()) return T();
    T obj = std::move(objs_[first_++]);
    if (first_ == objs_.size()) Dispose();
    return obj;
  }
  // False when the pool is full, and doesn't keep it then. Giving back what waits here already is only logged, so that
  // it never goes to two users.
  bool Free(T obj) {
    if (std::find(objs_.begin() + std::ptrdiff_t(first_), objs_.end(), obj) != objs_.end()) {
      host::Console::Write(host::LogType::Error, "[MemoryPool.Free] given back twice");
      return true;
    }
    if (Count() >= maxSize_) return false;
    if (first_ > objs_.size() / 2) {
      objs_.erase(objs_.begin(), objs_.begin() + std::ptrdiff_t(first_));
      first_ = 0;
    }
    objs_.push_back(std::move(obj));
    return true;
  }
  void Dispose() {
    objs_.clear();
    first_ = 0;
  }
  int Count() const { return int(objs_.size() - first_); }

 private:
  std::vector<T> objs_;  // those before first_ are taken
  size_t first_ = 0;
  int maxSize_;
};

}  // namespace Velkin::Common
