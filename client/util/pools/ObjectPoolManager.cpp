/*
 * Keeps the process-wide list of pools, looked up by type under one mutex, and carries out the
 * manager's reports. A pool is added on first request or through InitPool and is never removed, so
 * pointers to pools stay good after the lock is released. Work that can call back into the
 * manager, such as filling a pool, logging or printing, is done after unlocking, because the mutex
 * can't be taken twice by one thread.
 */
#include "util/pools/ObjectPoolManager.h"

#include <algorithm>
#include <fstream>

#include "host/base/Format.h"
#include "host/base/Log.h"
#include "host/base/Strings.h"
#include "util/Timer.h"

namespace Utils {
namespace {

struct Pools {
  std::mutex lock;
  std::vector<std::unique_ptr<ObjectPool<>>> list;

  // The caller must hold the lock. Types are compared by address, so a type needs one single Type
  // object.
  ObjectPool<>* Find(const Type& type) {
    for (auto& pool : list)
      if (&pool->mType == &type) return pool.get();
    return nullptr;
  }
};

Pools& ThePools() {
  // Never deleted, so pools can still be used while static objects are being destroyed.
  static Pools* pools = new Pools;
  return *pools;
}

}  // namespace

std::atomic<bool> ObjectPoolManager::IsTrace{false};
FlipList<std::string> ObjectPoolManager::mError;

ObjectPool<>* ObjectPoolManager::GetPool(const Type& type, bool create) {
  Pools& pools = ThePools();
  std::lock_guard hold(pools.lock);
  ObjectPool<>* pool = pools.Find(type);
  // Search and insertion share one lock, so two threads asking at once get the same pool.
  if (!pool && create) pool = pools.list.emplace_back(std::make_unique<ObjectPool<>>(type)).get();
  return pool;
}

ObjectPool<>* ObjectPoolManager::InitPool(const Type& type, int reserve, int inc) {
  ObjectPool<>* pool = GetPool(type, true);
  pool->Reserve(reserve, inc);
  return pool;
}

ObjectPool<>* ObjectPoolManager::Add(std::unique_ptr<ObjectPool<>> pool, int reserve, int inc) {
  Pools& pools = ThePools();
  std::unique_lock hold(pools.lock);
  if (ObjectPool<>* old = pools.Find(pool->mType)) {
    hold.unlock();
    host::Console::Write(host::LogType::Error,
                         Format("XObjectPoolManager.InitPool<{0}>() failed! The pool is exist!", old->mType.Name()));
    return old;
  }
  ObjectPool<>* added = pools.list.emplace_back(std::move(pool)).get();
  hold.unlock();
  added->Reserve(reserve, inc);
  return added;
}

void ObjectPoolManager::ShowError() {
  auto& errors = mError.Flip();
  for (const std::string& error : errors) host::Console::Write(host::LogType::Error, error);
  // Emptied after logging, or these errors would be logged again when the buffer's turn comes
  // round.
  errors.clear();
}

void ObjectPoolManager::PrintUsed(const Func<void, const std::string&>& output) {
  std::vector<ObjectPool<>*> pools;
  {
    std::lock_guard hold(ThePools().lock);
    for (auto& pool : ThePools().list) pools.push_back(pool.get());
  }
  for (ObjectPool<>* pool : pools) pool->ShowAllUsed(output);
}

void ObjectPoolManager::PrintUsed(bool) {
  int64_t time = Timer::CurTime() % 86'400'000;
  std::string name = Format("ObjectPoolTrace [{0:D2}_{1:D2}_{2:D2}", time / 3'600'000, time / 60'000 % 60, time / 1000 % 60);
  // The fraction is left out on a whole second. For example, 3,661,005 ms after midnight gives
  // 01_01_01 and then .0050000.
  if (time % 1000) name += Format(".{0:D3}0000", time % 1000);
  std::ofstream file(name + "].txt", std::ios::app);
  if (file.tellp() == 0) file << host::kByteOrderMark;
  PrintUsed([&file](const std::string& line) { file << line << '\n'; });
}

int ObjectPoolManager::GetPoolSize() {
  int size = 0;
  std::lock_guard hold(ThePools().lock);
  for (auto& pool : ThePools().list) size += pool->Size();
  return size;
}

}  // namespace Utils
