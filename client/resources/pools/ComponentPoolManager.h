#pragma once
#include <string>
#include <unordered_map>

#include "resources/pools/ComponentPool.h"

namespace Dorrel {

// One component pool for each template, with the class of component that was asked for first. Whoever wants another class
// of the same template is thrown at. Main thread only.
class ComponentPoolManager : public host::Tracked {
 public:
  using Component = host::Component;
  using Pool = std::shared_ptr<AnyComponentPool>;
  static ComponentPoolManager& Instance();

  Action<Component*> OnCreate;      // whatever the pools make
  Action<Component*> OnGet, OnPut;  // what goes through here

  host::Transform* PoolRoot() { return root_.Get(); }
  int PoolCount() const { return int(mPoolMap.size()); }

  // A template that has a pool is thrown at by CreatePool, and keeps that pool with InitPool.
  template <class T>
  static Pool CreatePool(host::GameObject* prefab, Func<void, T*> actionOnNew = {}, Func<void, T*> actionOnGet = {},
                         Func<void, T*> actionOnRelease = {}) {
    return Instance().Register(std::make_shared<ComponentPool<T>>(prefab, actionOnNew, actionOnGet, actionOnRelease));
  }
  static Pool CreatePool(host::GameObject* prefab, const Type& objectType);
  template <class T>
  Pool InitPool(host::GameObject* prefab, Func<void, T*> actionOnNew = {}, Func<void, T*> actionOnGet = {},
                Func<void, T*> actionOnRelease = {}) {
    Pool known = Find(prefab);
    if (!known) return CreatePool<T>(prefab, actionOnNew, actionOnGet, actionOnRelease);
    host::Console::Write(host::LogType::Error, "pool of [" + prefab->Name() + "] is already created");
    return known;
  }
  Pool GetPool(host::GameObject* prefab, const Type& type);
  Pool EnsureGetPool(const Type& type, host::GameObject* prefab) { return GetPool(prefab, type); }
  template <class T>
  Pool GetPool(host::GameObject* prefab) {
    return GetPool(prefab, TypeOf<T>());
  }
  template <class T>
  Pool EnsureGetPool(host::GameObject* prefab) {
    return GetPool<T>(prefab);
  }
  Pool Find(host::GameObject* prefab) const;  // none where the template has none

  template <class T>
  T* Get(host::GameObject* prefab) {
    return As<T>(Get(TypeOf<T>(), prefab));
  }
  Component* Get(const Type& type, host::GameObject* prefab);
  // By its name in the GameObjectPoolPrefabMap.
  template <class T>
  T* GetByName(const std::string& name) {
    return As<T>(GetByName(TypeOf<T>(), name));
  }
  Component* GetByName(const Type& type, const std::string& name);
  void Put(Component* toPutObject, host::GameObject* prefab);

  // Drops what is free. A pool of which something is out stays, unless it is forced to go.
  void ReleasePool(host::GameObject* prefab, bool force = false);
  void ReleasePools(bool force = false);

 private:
  Pool Register(Pool pool);
  void Created(Component* element) { PoolUtility::SafeInvoke(OnCreate, element); }

  Dorrel::PoolRoot root_{"ComponentPool", true};
  std::unordered_map<Ref<host::GameObject>, Pool, host::RefHash, host::RefSame> mPoolMap;
};

}  // namespace Dorrel
