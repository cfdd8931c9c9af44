/*
 * Lets a part of the game ask for pooled things by name, loading the template through its own
 * callback when a name is first used. Hold is the way in for Get and Put: it returns the
 * remembered pool, or loads the template, fetches the pool from the manager and hooks in the
 * naming of new objects. A pool is shared with the manager and perhaps other groups, so
 * ReleasePool empties it directly and then drops it from the manager too.
 */
#pragma once
// Pools by name, for a part of the game that loads its templates itself: ComponentPoolGroup for components,
// GameObjectPoolGroup for whole objects. The pools are those of the managers; several groups may share one.
#include <string>
#include <unordered_map>

#include "resources/pools/ComponentPoolManager.h"
#include "resources/pools/GameObjectPoolManager.h"

namespace Dorrel {

template <class Manager, class Pool, class Element>
class PoolGroup : public host::Tracked {
 public:
  using LoadCallback = Func<host::GameObject*, const std::string&>;
  explicit PoolGroup(LoadCallback loadCallback) : mloadCallback(std::move(loadCallback)) {}

  // For each new one; it is named after its key by then.
  Func<void, const std::string&, Element*> onPooledGOInitiated;

  host::GameObject* LoadPrefab(const std::string& name) const {
    if (!mloadCallback) throw std::logic_error("loadCallback is not assigend!");
    return mloadCallback(name);
  }
  // The pools go, whatever is out.
  void ReleasePool(const std::string& name) {
    // Taken out of the map first; the node keeps the pool alive to the end of this method.
    auto entry = mPoolMap.extract(name);
    if (!entry) return;
    entry.mapped()->ReleasePool();  // also what came back after others had released it
    host::GameObject* prefab = entry.mapped()->Prefab();
    // By now the manager may have another pool for this template, or none; only the one that was
    // held here is forced out.
    if (prefab && Manager::Instance().Find(prefab) == entry.mapped()) Manager::Instance().ReleasePool(prefab, true);
  }
  void ReleasePools() {
    while (!mPoolMap.empty()) ReleasePool(std::string(mPoolMap.begin()->first));
  }

 protected:
  // Kind is empty for whole objects and the component type for components. It counts only when a
  // pool is fetched: a name already held gives its pool, whatever kind is asked for.
  template <class... Kind>
  std::shared_ptr<Pool> Hold(const std::string& name, const Kind&... kind) {
    auto found = mPoolMap.find(name);
    // Once the template is destroyed the name is loaded again, and the new pool replaces the old
    // entry.
    if (found != mPoolMap.end() && found->second->Prefab()) return found->second;
    auto pool = Manager::Instance().GetPool(LoadPrefab(name), kind...);
    pool->internalActionOnNew += {this, [this, name](Element* element) {
                                    element->Name(name);
                                    PoolUtility::SafeInvoke(onPooledGOInitiated, name, element);
                                  }};
    return mPoolMap[name] = pool;
  }

 private:
  const LoadCallback mloadCallback;
  std::unordered_map<std::string, std::shared_ptr<Pool>> mPoolMap;
};

class ComponentPoolGroup : public PoolGroup<ComponentPoolManager, AnyComponentPool, host::Component> {
 public:
  using PoolGroup::PoolGroup;
  std::shared_ptr<AnyComponentPool> EnsureGetPool(const Type& type, const std::string& name) { return Hold(name, type); }
  template <class T>
  std::shared_ptr<AnyComponentPool> EnsureGetPool(const std::string& name) {
    return EnsureGetPool(TypeOf<T>(), name);
  }
  template <class T>
  T* Get(const std::string& name) {
    return As<T>(Get(TypeOf<T>(), name));
  }
  host::Component* Get(const Type& type, const std::string& name) { return EnsureGetPool(type, name)->GetPoolObject(); }
  // The object's own class picks the kind of pool, should the name have to be loaded again.
  void Put(host::Component* toPutObject, const std::string& name) {
    if (toPutObject) EnsureGetPool(toPutObject->GetType(), name)->PutPoolOject(toPutObject);
    else host::Console::Write(host::LogType::Warning, "Put a null Objet into [Dorrel.ComponentPoolGroup]");
  }
};

class GameObjectPoolGroup : public PoolGroup<GameObjectPoolManager, GameObjectPool, host::GameObject> {
 public:
  using PoolGroup::PoolGroup;
  std::shared_ptr<GameObjectPool> EnsureGetPool(const std::string& name) { return Hold(name); }
  host::GameObject* Get(const std::string& name) { return EnsureGetPool(name)->Get(); }
  void Put(host::GameObject* toPutObject, const std::string& name) {
    if (toPutObject) EnsureGetPool(name)->Put(toPutObject);
  }
};

}  // namespace Dorrel
