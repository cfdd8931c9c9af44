#pragma once
#include <typeindex>
#include <unordered_map>

#include "host/base/Type.h"
#include "resources/pools/ObjectPool.h"

namespace Dorrel {

// One pool for each class of plain objects. Main thread only.
class DorrelObjectPoolManager : public host::Tracked {
 public:
  static DorrelObjectPoolManager& Instance();

  Action<void*> OnCreate;      // whatever the pools make
  Action<void*> OnGet, OnPut;  // what goes through here

  int PoolCount() const { return int(mPoolMap.size()); }

  // Callbacks count for the pool that they come with: a pool that is there already keeps its own.
  template <class T>
  std::shared_ptr<ObjectPool<T>> InitPool(Func<void, T*> actionOnNew = {}, Func<void, T*> actionOnGet = {},
                                          Func<void, T*> actionOnRelease = {}) {
    if (auto found = mPoolMap.find(typeid(T)); found != mPoolMap.end()) {
      host::Console::Write(host::LogType::Error, "pool of [" + host::ShortName(typeid(T)) + "] is already created");
      return std::static_pointer_cast<ObjectPool<T>>(found->second);
    }
    auto pool = std::make_shared<ObjectPool<T>>(std::move(actionOnNew), std::move(actionOnGet), std::move(actionOnRelease));
    pool->internalActionOnNew += {this, &DorrelObjectPoolManager::Created};
    mPoolMap[typeid(T)] = pool;
    return pool;
  }
  template <class T>
  std::shared_ptr<ObjectPool<T>> GetPool() {
    auto found = mPoolMap.find(typeid(T));
    return found == mPoolMap.end() ? InitPool<T>() : std::static_pointer_cast<ObjectPool<T>>(found->second);
  }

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

  std::unordered_map<std::type_index, std::shared_ptr<ObjectPoolBase<void>>> mPoolMap;
};

}  // namespace Dorrel
