#pragma once
// The fork-join pool. The caller works too, and returns when all is done: nothing runs behind anybody's back.
#include <cstdint>

#include "host/entities/Entity.h"

namespace host::entities {

class Jobs {
 public:
  static constexpr int kMaxThreads = 8;

  // Calls `work` once for each of 0 .. count - 1. If some throw, the others still run and the lowest one's exception
  // is passed on. Inside a job it is a plain loop. Waking the workers costs about 0.1 ms: keep small loads away.
  static void ParallelFor(int count, FunctionRef<void(int index)> work);
  static bool CanFork();

  // With the caller; at first as many as there are cores, but five at most.
  static int ThreadCount();
  static void ThreadCount(int count);
  // 0 on the caller, below kMaxThreads on the workers: for scratch memory of a thread's own.
  static int ThreadIndex();
  // Where the work at hand would stand if one thread did everything in order.
  static uint64_t Turn();
};

}  // namespace host::entities
