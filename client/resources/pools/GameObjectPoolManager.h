/*
 * Keeps one pool per scene template and hands out clones by template or by registered name. A
 * request goes from Get or Put through GetPool, which makes a pool the first time a template is
 * asked for, and on to that pool; GetByName first turns its name into a template.
 * InstancePoolManager does the work, while its two subclasses pick the kind of pool and name the
 * root object under which the pools' own roots are gathered. Releasing destroys free clones and
 * then drops a pool that has nothing out, or any pool when forced.
 */
#pragma once
#include <stdexcept>
#include <string>
#include <unordered_map>

#include "resources/pools/GameObjectPool.h"
#include "resources/pools/GameObjectPoolPrefabMap.h"

namespace Dorrel {

// One pool for each template. Main thread only.
template <class Pool>
class InstancePoolManager {
 public:
  using GameObject = host::GameObject;
  using Callback = InstancePool::Callback;
  // The true keeps the root through scene loads, and with it the pool roots that hang under it.
  explicit InstancePoolManager(const char* rootName) : root_(rootName, true) {}

  host::Transform* PoolRoot() { return root_.Get(); }
  int PoolCount() const { return int(mPoolMap.size()); }

  // A template that has a pool is thrown at by CreatePoolForPrefab, and keeps that pool with InitPool.
  std::shared_ptr<Pool> CreatePoolForPrefab(GameObject* prefab, Callback actionOnCreate = {}, Callback actionOnGet = {},
                                            Callback actionOnPut = {}, bool usePoolRoot = true) {
    if (Find(prefab)) throw std::invalid_argument("There is a pool of " + prefab->Name());
    auto pool = std::make_shared<Pool>(prefab, actionOnCreate, actionOnGet, actionOnPut, usePoolRoot);
    mPoolMap[prefab] = pool;
    // A pool that uses no root gives null here, and nothing is hung under the manager's.
    if (host::Transform* root = pool->PoolRoot()) root->Parent(PoolRoot());
    return pool;
  }
  std::shared_ptr<Pool> InitPool(GameObject* prefab, Callback actionOnCreate = {}, Callback actionOnGet = {},
                                 Callback actionOnPut = {}, bool usePoolRoot = true) {
    auto known = Find(prefab);
    if (!known) return CreatePoolForPrefab(prefab, actionOnCreate, actionOnGet, actionOnPut, usePoolRoot);
    host::Console::Write(host::LogType::Warning, "pool for [" + prefab->Name() + "] already exist");
    return known;
  }
  std::shared_ptr<Pool> GetPool(GameObject* prefab) {
    auto known = Find(prefab);
    return known ? known : CreatePoolForPrefab(prefab);
  }
  // None where the template has none.
  std::shared_ptr<Pool> Find(GameObject* prefab) const {
    // Get, Put, InitPool and ReleasePool all come through here, so a null template ends in this
    // throw and is never a key of the map.
    if (!prefab) throw std::invalid_argument("prefab");
    auto found = mPoolMap.find(prefab);
    return found == mPoolMap.end() ? nullptr : found->second;
  }

  GameObject* Get(GameObject* prefab) { return GetPool(prefab)->Get(); }
  // By its name in the GameObjectPoolPrefabMap.
  GameObject* GetByName(const std::string& name) { return Get(GameObjectPoolPrefabMap::Instance().GetPrefab(name)); }
  // The same, put in its place.
  GameObject* Get(GameObject* prefab, const host::Vec3& worldPosition, const host::Quat& worldRotation = {1, 0, 0, 0},
                  host::Transform* parent = nullptr) {
    return GetPool(prefab)->Get(worldPosition, worldRotation, parent);
  }
  GameObject* GetByName(const std::string& name, const host::Vec3& worldPosition, const host::Quat& worldRotation = {1, 0, 0, 0},
                        host::Transform* parent = nullptr) {
    return Get(GameObjectPoolPrefabMap::Instance().GetPrefab(name), worldPosition, worldRotation, parent);
  }
  void Put(GameObject* prefab, GameObject* instance) { GetPool(prefab)->Put(instance); }

  // Destroys what is free. A pool of which something is out stays, unless it is forced to go.
  void ReleasePool(GameObject* prefab, bool force = false) {
    auto pool = Find(prefab);
    if (!pool) return host::Console::Write(host::LogType::Error, "Prefab [" + prefab->Name() + "] is never pooled");
    // This must come before the count is read, as it takes the free ones out of it. With three
    // made and one out the count falls from 3 to 1 and the pool stays; with none out it reaches 0
    // and the pool goes.
    pool->ReleasePool();
    if (force || pool->CountCreate() == 0) mPoolMap.erase(prefab);
  }
  void ReleasePools(bool force = false) {
    for (auto& [prefab, pool] : mPoolMap) pool->ReleasePool();
    // A second pass, since erasing within the loop above would invalidate its iterator.
    std::erase_if(mPoolMap, [&](auto& entry) { return force || entry.second->CountCreate() == 0; });
  }

 private:
  Dorrel::PoolRoot root_;
  // Ownership is shared: a pool that was forced out lives on for whoever still holds it, such as a
  // group.
  std::unordered_map<Ref<GameObject>, std::shared_ptr<Pool>, host::RefHash, host::RefSame> mPoolMap;
};

class GameObjectPoolManager : public InstancePoolManager<GameObjectPool> {
 public:
  static GameObjectPoolManager& Instance();
  GameObjectPoolManager() : InstancePoolManager("GameObjectPool") {}
};

class GameObjectPoolByLocalScaleManager : public InstancePoolManager<GameObjectPoolByLocalScale> {
 public:
  static GameObjectPoolByLocalScaleManager& Instance();
  GameObjectPoolByLocalScaleManager() : InstancePoolManager("GameObjectPoolByLocalScale") {}
};

}  // namespace Dorrel
