/*
 * Gives the engine's pool a default size, and adds a variant that holds such a pool and guards
 * each call with a mutex.
 */
#pragma once
#include <mutex>

#include "engine/core/MemoryPool.h"

namespace Utils {

template <class T>
class MemoryPool : public Velkin::Common::MemoryPool<T> {
 public:
  explicit MemoryPool(int maxSize = 10'000) : Velkin::Common::MemoryPool<T>(maxSize) {}
};

// The same for any thread.
template <class T>
class MemoryPoolSafe {
 public:
  explicit MemoryPoolSafe(int maxSize = 10) : pool_(maxSize) {}
  // The mutex is not recursive: whatever the pool runs of T in here must not call this same pool.
  T Alloc() {
    std::lock_guard hold(lock_);
    return pool_.Alloc();
  }
  // Dropped when the pool is full.
  void Free(T obj) {
    std::lock_guard hold(lock_);
    pool_.Free(std::move(obj));
  }
  void Dispose() {
    std::lock_guard hold(lock_);
    pool_.Dispose();
  }
  int Count() const {
    std::lock_guard hold(lock_);
    return pool_.Count();
  }

 private:
  // Mutable so that Count can lock while const.
  mutable std::mutex lock_;
  Velkin::Common::MemoryPool<T> pool_;
};

}  // namespace Utils
