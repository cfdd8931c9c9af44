/*
 * Keeps one component pool per template and passes requests on to it, making the pool at the first
 * need. Register is the one way into the map: it refuses a second pool for a template, links the
 * pool's news of new objects to OnCreate and hangs its root below the manager's. Get and Put let
 * the pool do its work first and then tell OnGet or OnPut.
 */
#include "resources/pools/ComponentPoolManager.h"

#include <stdexcept>

#include "resources/pools/GameObjectPoolPrefabMap.h"

namespace Dorrel {

using host::Console, host::LogType;

ComponentPoolManager& ComponentPoolManager::Instance() {
  // Made with new and not deleted, so it is still there while other statics are destroyed at exit.
  static auto* instance = new ComponentPoolManager;
  return *instance;
}

ComponentPoolManager::Pool ComponentPoolManager::Find(host::GameObject* prefab) const {
  auto found = mPoolMap.find(prefab);
  return found == mPoolMap.end() ? nullptr : found->second;
}

ComponentPoolManager::Pool ComponentPoolManager::Register(Pool pool) {
  if (!mPoolMap.try_emplace(pool->Prefab(), pool).second)
    throw std::invalid_argument("There is a pool of " + pool->Prefab()->Name());
  pool->internalActionOnNew += {this, &ComponentPoolManager::Created};
  pool->SetPoolRoot(PoolRoot());
  return pool;
}

ComponentPoolManager::Pool ComponentPoolManager::CreatePool(host::GameObject* prefab, const Type& objectType) {
  if (!objectType.Is(TypeOf<Component>()))
    throw std::invalid_argument(
        "Type [" + objectType.Name() +
        "] is not valid for CreatPool with object type,may caused by use type from different assembly. try use Generic method");
  return Instance().Register(std::make_shared<AnyComponentPool>(prefab, objectType));
}

ComponentPoolManager::Pool ComponentPoolManager::GetPool(host::GameObject* prefab, const Type& type) {
  Pool pool = Find(prefab);
  // The type counts only when the pool is made; a known pool comes back whatever class it holds.
  return pool ? pool : CreatePool(prefab, type);
}

host::Component* ComponentPoolManager::Get(const Type& type, host::GameObject* prefab) {
  if (!prefab) {
    Console::Write(LogType::Error, "Can NOT get a copy of NULL prefab");
    return nullptr;
  }
  Component* element = GetPool(prefab, type)->GetPoolObject();
  PoolUtility::SafeInvoke(OnGet, element);
  return element;
}

host::Component* ComponentPoolManager::GetByName(const Type& type, const std::string& name) {
  return Get(type, GameObjectPoolPrefabMap::Instance().GetPrefab(name));
}

void ComponentPoolManager::Put(Component* toPutObject, host::GameObject* prefab) {
  if (!toPutObject) return Console::Write(LogType::Warning, "Put a null Objet into [Dorrel.ComponentPoolManager]");
  GetPool(prefab, toPutObject->GetType())->PutPoolOject(toPutObject);
  PoolUtility::SafeInvoke(OnPut, toPutObject);
}

void ComponentPoolManager::ReleasePool(host::GameObject* prefab, bool force) {
  Pool pool = Find(prefab);
  if (!pool) return Console::Write(LogType::Warning, "Invalid prefab [" + (prefab ? prefab->Name() : "") + "]! no such pool");
  pool->ReleasePool();
  // Of 3 made with 1 out, the two free ones are destroyed and the count stays at 1, so only force
  // drops the pool. Holders of the shared pointer keep it even then.
  if (force || pool->CountCreate == 0) mPoolMap.erase(prefab);
}

void ComponentPoolManager::ReleasePools(bool force) {
  for (auto& [prefab, pool] : mPoolMap) pool->ReleasePool();
  std::erase_if(mPoolMap, [&](auto& entry) { return force || entry.second->CountCreate == 0; });
}

}  // namespace Dorrel
