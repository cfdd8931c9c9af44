#pragma once
#include <tsl/robin_set.h>

#include <cstdint>
#include <memory>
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
    waiting_.erase(Key(obj));
    if (waiting_.empty()) Dispose();
    return obj;
  }
  // False when the pool is full, and doesn't keep it then. Giving back what waits here already is only logged, so that
  // it never goes to two users.
  bool Free(T obj) {
    if (waiting_.contains(Key(obj))) {
      host::Console::Write(host::LogType::Error, "[MemoryPool.Free] given back twice");
      return true;
    }
    if (Count() >= maxSize_) return false;
    if (first_ > objs_.size() / 2) {
      objs_.erase(objs_.begin(), objs_.begin() + std::ptrdiff_t(first_));
      first_ = 0;
    }
    waiting_.insert(Key(obj));
    objs_.push_back(std::move(obj));
    return true;
  }
  void Dispose() {
    objs_.clear();
    first_ = 0;
    waiting_.clear();
  }
  int Count() const { return int(waiting_.size()); }

 private:
  static uint64_t Key(const T& obj) {
    if constexpr (requires { obj.Id(); }) return obj.Id();
    else return reinterpret_cast<uintptr_t>(std::to_address(obj));
  }

  std::vector<T> objs_;  // those before first_ are taken
  size_t first_ = 0;
  tsl::robin_set<uint64_t> waiting_;
  int maxSize_;
};

}  // namespace Velkin::Common
