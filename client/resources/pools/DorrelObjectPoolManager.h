#pragma once
#include <typeindex>
#include <unordered_map>

#include "host/base/Type.h"
#include "resources/pools/ObjectPool.h"

namespace Dorrel {

// One pool for each class of plain objects. A class may be named at run time once a pool was made of it by its name in the
// code; any other is thrown at. Main thread only.
class DorrelObjectPoolManager : public host::Tracked {
 public:
  static DorrelObjectPoolManager& Instance();

  Action<void*> OnCreate;      // whatever the pools make
  Action<void*> OnGet, OnPut;  // what goes through here

  int PoolCount() const { return int(mPoolMap.size()); }

  // One of the caller's own; OnCreate hears of what it makes.
  template <class T>
  std::shared_ptr<ObjectPool<T>> CreatePool(Func<void, T*> actionOnNew = {}, Func<void, T*> actionOnGet = {},
                                            Func<void, T*> actionOnRelease = {}) {
    makers_[typeid(T)] = []() -> std::shared_ptr<AnyObjectPool> { return Instance().CreatePool<T>(); };
    auto pool = std::make_shared<ObjectPool<T>>(std::move(actionOnNew), std::move(actionOnGet), std::move(actionOnRelease));
    pool->internalActionOnNew += {this, &DorrelObjectPoolManager::Created};
    return pool;
  }
  std::shared_ptr<AnyObjectPool> CreatePool(const std::type_info& objectType) const;

  // Callbacks count for the pool that they come with: a pool that is there already keeps its own.
  template <class T>
  std::shared_ptr<ObjectPool<T>> InitPool(Func<void, T*> actionOnNew = {}, Func<void, T*> actionOnGet = {},
                                          Func<void, T*> actionOnRelease = {}) {
    if (auto found = mPoolMap.find(typeid(T)); found != mPoolMap.end()) {
      host::Console::Write(host::LogType::Error, "pool of [" + host::ShortName(typeid(T)) + "] is already created");
      return std::static_pointer_cast<ObjectPool<T>>(found->second);
    }
    auto pool = CreatePool<T>(std::move(actionOnNew), std::move(actionOnGet), std::move(actionOnRelease));
    mPoolMap[typeid(T)] = pool;
    return pool;
  }
  template <class T>
  std::shared_ptr<ObjectPool<T>> GetPool() {
    auto found = mPoolMap.find(typeid(T));
    return found == mPoolMap.end() ? InitPool<T>() : std::static_pointer_cast<ObjectPool<T>>(found->second);
  }

  template <class T>
  std::shared_ptr<ObjectPool<T>> EnsureGetPool() {
    return GetPool<T>();
  }
  std::shared_ptr<AnyObjectPool> GetPool(const std::type_info& type);
  std::shared_ptr<AnyObjectPool> EnsureGetPool(const std::type_info& type) { return GetPool(type); }

  AnyObject Get(const std::type_info& type);
  void Put(const AnyObject& toPutObject);  // into the pool of its own class
  template <class T>
  std::shared_ptr<T> Get() {
    auto element = GetPool<T>()->Get();
    PoolUtility::SafeInvoke(OnGet, static_cast<void*>(element.get()));
    return element;
  }
  template <class T>
  void Put(std::shared_ptr<T> toPutObject) {
    if (!toPutObject) return;
    GetPool<T>()->Put(toPutObject);
    PoolUtility::SafeInvoke(OnPut, static_cast<void*>(toPutObject.get()));
  }

  // Drops what is free. A pool of which something is out stays, unless it is forced to go.
  template <class T>
  void ReleasePool() {
    ReleasePool(typeid(T));
  }
  void ReleasePools(bool force = false);

 private:
  void Created(void* element) { PoolUtility::SafeInvoke(OnCreate, element); }
  void Release(ObjectPoolBase<void>& pool);
  void ReleasePool(const std::type_info& type);

  std::unordered_map<std::type_index, std::shared_ptr<AnyObjectPool>> mPoolMap;
  std::unordered_map<std::type_index, std::shared_ptr<AnyObjectPool> (*)()> makers_;
};

}  // namespace Dorrel
