/*
 * Times the shared object pool against a bare mutex, both without contention.
 */
#include <mutex>

#include "benchmarks/Bench.h"
#include "util/pools/SimpleObjectPool.h"

namespace {
struct Order {
  int64_t id = 0;
  float place[3] = {};
};
}  // namespace

RATIO("take an object from a locked pool and give it back / two lock-and-unlock pairs of a std::mutex", 1.3) {
  auto& pool = Utils::SimpleObjectPool<Order>::Inst();
  std::mutex lock;
  int work = 0;
  bench.Ours([&] {
    for (int i = 0; i < 1000; ++i) {
      Order* order = pool.CreateObject();
      bench::Keep(order);
      pool.Release(order);
    }
  });
  bench.Theirs([&] {
    // Twice as many rounds as above, for a pool that locks once to take and once to give back.
    for (int i = 0; i < 2000; ++i) {
      std::lock_guard hold(lock);
      bench::Keep(++work);
    }
  });
}
