#pragma once
#include <atomic>
#include <memory>
#include <mutex>
#include <vector>

#include "util/pools/AllObjectPool.h"
#include "util/pools/PoolObjectBase.h"

namespace Utils {

// What all pools of PoolObjectBase do: they own every object they made, tell which are still out, and for how long.
class TracedPool {
 public:
  TracedPool(const TracedPool&) = delete;
  TracedPool& operator=(const TracedPool&) = delete;

  // Makes `reserve` objects now, and `inc` whenever none is left; with an `inc` below 1 no more.
  void Reserve(int reserve, int inc);
  // Giving back what is not out changes nothing and is reported through ObjectPoolManager::mError.
  void Release(PoolObjectBase* object);
  // With traces on, also lists what has been out for `objTraceTime`, in milliseconds.
  static inline std::atomic<int64_t> objTraceTime = 3 * 3'600'000;
  void ShowAllUsed(const Func<void, const std::string&>& output);
  void GetStatus(ObjectPoolStatus& status, bool clear);
  int Size();

 protected:
  explicit TracedPool(std::string typeName) : typeName_(std::move(typeName)) {}
  virtual ~TracedPool() = default;
  // None ends the growing.
  virtual PoolObjectBase* NewObject() = 0;
  PoolObjectBase* Take();

 private:
  // Not under the lock: a new object may use pools, too, and so may those who listen to the log. False when none could be made.
  bool Inc(int size);

  std::mutex lock_;
  std::vector<std::unique_ptr<PoolObjectBase>> all_;
  std::vector<PoolObjectBase*> unused_;
  std::string typeName_;
  std::atomic<int64_t> nextTraceId_ = 1;
  int inc_ = 10, created_ = 0, released_ = 0;
};

// Objects of one class, for all threads.
template <class T>
class ObjectPool : public TracedPool {
 public:
  ObjectPool() : TracedPool(host::FullName(typeid(T))) {}
  static ObjectPool& Inst() {
    static ObjectPool* pool = new ObjectPool;
    return *pool;
  }
  T* CreateObject() { return static_cast<T*>(Take()); }

 protected:
  PoolObjectBase* NewObject() override { return new T; }
};

// Objects of a class that is known only at run time.
template <>
class ObjectPool<void> : public TracedPool {
 public:
  explicit ObjectPool(const Type& type) : TracedPool(type.Name()), mType(type) {}
  PoolObjectBase* CreateObject() { return Take(); }

  // As ObjectPoolManager's.
  static PoolObjectBase* CreateObject(const Type& type);
  template <class T>
  static T* CreateObject() {
    return dynamic_cast<T*>(CreateObject(TypeOf<T>()));
  }
  static void ReleaseObject(PoolObjectBase* object) { object->ReturnToPool(); }

  const Type& mType;

 protected:
  PoolObjectBase* NewObject() override;
};

}  // namespace Utils
