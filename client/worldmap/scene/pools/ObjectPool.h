#pragma once
// One shared pool a class, for any thread:
//
//   auto* entry = ObjectPool<Entry>::Inst().CreateObject();   ...   ObjectPool<Entry>::Inst().Release(entry);
//
// Objects come out as their last user left them; each is given back once. A restart of the game clears all pools: that
// frees the objects that wait, never one that is in use.
#include <mutex>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/core/MemoryPool.h"
#include "util/pools/AllObjectPool.h"

namespace Velkin::BigSceneFx {

using Common::MemoryPool;

struct ObjectPoolStatus {
  int mCreate = 0, mRelease = 0;  // since the counters were last zeroed
  int mKeep = 0, mCSubR = 0;
  int mFree = 0, mAll = 0;

  std::string ToString() const;
};

// What both kinds of pool do, whatever they hold. All but the constructor is called under the lock.
class ObjectPoolCore : public ::Utils::IObjectPool {
 protected:
  using Stack = std::vector<void*>;

  ObjectPoolCore(int inc, void* (*make)(), void (*destroy)(void*));
  ~ObjectPoolCore() = default;

  void Inc(Stack& unused, int size);
  void* Take(Stack& unused);
  void Give(Stack& unused, void* object);
  void Report(ObjectPoolStatus& status, size_t free, bool clear);
  // Frees those that wait, and counts from zero again.
  void Forget(Stack unused);

  std::recursive_mutex _locker;  // what is made or disposed under it may give its own parts back
  int mInc;
  // The first `fromEarlier_` were in use at the last Clear and no longer count.
  std::vector<void*> mAll;
  size_t fromEarlier_ = 0;

 private:
  void* (*make_)();
  void (*destroy_)(void*);
  int mCreateCounter = 0, mReleaseCounter = 0;
};

template <class T>
class ObjectPool final : public ObjectPoolCore {
 public:
  static ObjectPool& Inst() {
    static ObjectPool* pool = new ObjectPool;
    return *pool;
  }

  // Makes `reserve` objects now, and `inc` whenever none is left; with an `inc` below 1 no more.
  void Reserve(int reserve, int inc) {
    std::lock_guard hold(_locker);
    mInc = inc;
    Inc(mUnusedObjectList, reserve);
  }
  // The one given back last; none when the pool may not grow.
  T* CreateObject() {
    std::lock_guard hold(_locker);
    return static_cast<T*>(Take(mUnusedObjectList));
  }
  void Release(T* o) {
    std::lock_guard hold(_locker);
    Give(mUnusedObjectList, o);
  }
  // `mKeep` adds up over the calls with one record.
  void GetStatus(ObjectPoolStatus& s, bool clear) {
    std::lock_guard hold(_locker);
    Report(s, mUnusedObjectList.size(), clear);
    s.mKeep += s.mCSubR;
  }
  void Clear() override {
    std::lock_guard hold(_locker);
    Forget(std::exchange(mUnusedObjectList, {}));
  }

 private:
  ObjectPool() : ObjectPoolCore(10, []() -> void* { return new T; }, [](void* o) { delete static_cast<T*>(o); }) {}

  Stack mUnusedObjectList;
};

// The same with one stack a name, for objects that keep what they loaded under that name. T has Dispose().
template <class T>
class NamedObjectPool final : public ObjectPoolCore {
 public:
  static inline bool DebugInfo = false;
  static NamedObjectPool& Inst() {
    static NamedObjectPool* pool = new NamedObjectPool;
    return *pool;
  }

  T* CreateObject(const std::string& name) {
    std::lock_guard hold(_locker);
    return static_cast<T*>(Take(GetUnusedObjectStack(name)));
  }
  void Release(const std::string& name, T* o) {
    std::lock_guard hold(_locker);
    Give(GetUnusedObjectStack(name), o);
  }
  std::string GetStatus(bool clear) {
    std::lock_guard hold(_locker);
    size_t free = 0;
    for (auto& [name, unused] : mUnusedObjectDict) free += unused.size();
    Report(_status, free, clear);
    _status.mKeep = _status.mCSubR;
    return _status.ToString();
  }
  // Disposes every object, also those in use.
  void Clear() override {
    std::lock_guard hold(_locker);
    for (size_t i = 0; i < mAll.size(); ++i) static_cast<T*>(mAll[i])->Dispose();
    Stack all;
    for (auto& [name, unused] : mUnusedObjectDict) all.insert(all.end(), unused.begin(), unused.end());
    mUnusedObjectDict.clear();
    Forget(std::move(all));
  }

 private:
  NamedObjectPool() : ObjectPoolCore(4, []() -> void* { return new T; }, [](void* o) { delete static_cast<T*>(o); }) {}
  Stack& GetUnusedObjectStack(const std::string& name) { return mUnusedObjectDict[name]; }

  ObjectPoolStatus _status;
  std::unordered_map<std::string, Stack> mUnusedObjectDict;
};

}  // namespace Velkin::BigSceneFx
