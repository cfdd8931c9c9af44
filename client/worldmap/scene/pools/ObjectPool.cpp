/*
 * Does the bookkeeping that the typed pools share: making objects in batches, lending them, taking
 * them back and counting. Objects are untyped here, and the two functions given to the constructor
 * know the class. The stacks of unused objects belong to the derived pools and are passed in.
 */
#include "worldmap/scene/pools/ObjectPool.h"

#include <algorithm>

#include "host/base/Format.h"

namespace Velkin::BigSceneFx {

std::string ObjectPoolStatus::ToString() const {
  return Format("mCreate = {0}/ mRelease = {1}/ mKeep = {2}/\nmFree = {3}/ mAll = {4}", mCreate, mRelease, mKeep, mFree, mAll);
}

ObjectPoolCore::ObjectPoolCore(int inc, void* (*make)(), void (*destroy)(void*)) : mInc(inc), make_(make), destroy_(destroy) {
  Utils::AllObjectPool::Register(this);
}

void ObjectPoolCore::Inc(Stack& unused, int size) {
  for (int i = 0; i < size; ++i) {
    mAll.push_back(make_());
    unused.push_back(mAll.back());
  }
}

void* ObjectPoolCore::Take(Stack& unused) {
  if (unused.empty()) Inc(unused, mInc);
  // Still empty when `mInc` is below 1, as the batch then adds nothing.
  if (unused.empty()) return nullptr;
  void* object = unused.back();
  unused.pop_back();
  ++mCreateCounter;
  return object;
}

void ObjectPoolCore::Give(Stack& unused, void* object) {
  if (!object) return;
  unused.push_back(object);
  ++mReleaseCounter;
}

void ObjectPoolCore::Report(ObjectPoolStatus& status, size_t free, bool clear) {
  status.mCreate = mCreateCounter;
  status.mRelease = mReleaseCounter;
  status.mCSubR = mCreateCounter - mReleaseCounter;
  status.mFree = int(free);
  status.mAll = int(mAll.size() - fromEarlier_);
  if (clear) mCreateCounter = mReleaseCounter = 0;
}

void ObjectPoolCore::Forget(Stack unused) {
  mCreateCounter = mReleaseCounter = 0;
  std::ranges::sort(unused);
  // An object that was given back twice must be destroyed only once.
  unused.erase(std::unique(unused.begin(), unused.end()), unused.end());
  std::erase_if(mAll, [&](void* object) { return std::ranges::binary_search(unused, object); });
  // Those left are in use. If one of ten is out, nine go, and the one left is no longer reported
  // in `mAll`.
  fromEarlier_ = mAll.size();
  // Comes last, so that a destructor that gives parts back to this pool finds its lists settled.
  for (void* object : unused) destroy_(object);
}

}  // namespace Velkin::BigSceneFx
