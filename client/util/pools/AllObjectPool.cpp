/*
 * Keeps one locked list of pools for the whole process, so that all of them can be emptied with
 * one call.
 */
#include "util/pools/AllObjectPool.h"

#include <mutex>
#include <vector>

#include "host/base/Format.h"

namespace Utils {
namespace {

struct Registry {
  std::mutex lock;
  std::vector<IObjectPool*> pools;
};

Registry& TheRegistry() {
  // Never deleted, so it can still be used while other statics are destroyed.
  static Registry* registry = new Registry;
  return *registry;
}

}  // namespace

void AllObjectPool::Register(IObjectPool* pool) {
  std::lock_guard hold(TheRegistry().lock);
  TheRegistry().pools.push_back(pool);
}

void AllObjectPool::Clear() {
  std::unique_lock hold(TheRegistry().lock);
  // Works on a copy, so a pool's Clear may register another pool without a deadlock.
  auto pools = TheRegistry().pools;
  hold.unlock();
  for (IObjectPool* pool : pools) pool->Clear();
}

std::string ObjectPoolStatus::ToString() const { return Format("{0}/{1}/{2}/{3}/{4}", mCreate, mRelease, mKeep, mFree, mAll); }

}  // namespace Utils
