/*
 * Hands out plain objects by their run-time class from one pool for each class. The maker
 * functions that the typed CreatePool leaves in makers_ lead from a type_info to a pool of the
 * right class. Get and Put go through GetPool, which makes a missing pool, and then tell OnGet or
 * OnPut.
 */
#include "resources/pools/DorrelObjectPoolManager.h"

#include <stdexcept>

namespace Dorrel {

DorrelObjectPoolManager& DorrelObjectPoolManager::Instance() {
  static auto* instance = new DorrelObjectPoolManager;
  return *instance;
}

std::shared_ptr<AnyObjectPool> DorrelObjectPoolManager::CreatePool(const std::type_info& objectType) const {
  auto found = makers_.find(objectType);
  if (found != makers_.end()) return found->second();
  throw std::invalid_argument(
      "Type [" + host::ShortName(objectType) +
      "] is not valid for CreatPool with object type,may caused by use type from different assembly. try use Generic method");
}

std::shared_ptr<AnyObjectPool> DorrelObjectPoolManager::GetPool(const std::type_info& type) {
  auto found = mPoolMap.find(type);
  // CreatePool runs before the emplace, so a class without a maker throws and leaves no entry
  // behind.
  return found != mPoolMap.end() ? found->second : mPoolMap.emplace(type, CreatePool(type)).first->second;
}

AnyObject DorrelObjectPoolManager::Get(const std::type_info& type) {
  AnyObject element = GetPool(type)->GetPoolObject();
  PoolUtility::SafeInvoke(OnGet, element.object.get());
  return element;
}

void DorrelObjectPoolManager::Put(const AnyObject& toPutObject) {
  if (!toPutObject.object) return;
  GetPool(*toPutObject.type)->PutPoolOject(toPutObject);
  PoolUtility::SafeInvoke(OnPut, toPutObject.object.get());
}

// One that stays is on its own.
void DorrelObjectPoolManager::Release(ObjectPoolBase<void>& pool) {
  pool.ReleasePool();
  // The pool may outlive its place in the map through other shared pointers; from here on OnCreate
  // no longer hears of it.
  pool.internalActionOnNew -= {this, &DorrelObjectPoolManager::Created};
}

void DorrelObjectPoolManager::ReleasePool(const std::type_info& type) {
  auto found = mPoolMap.find(type);
  if (found == mPoolMap.end())
    return host::Console::Write(host::LogType::Warning, "Invalid type [" + host::ShortName(type) + "]! no such pool");
  Release(*found->second);
  // Objects still out keep the count above zero, and with it the pool in the map.
  if (found->second->CountCreate == 0) mPoolMap.erase(found);
}

void DorrelObjectPoolManager::ReleasePools(bool force) {
  for (auto& [type, pool] : mPoolMap) Release(*pool);
  std::erase_if(mPoolMap, [&](auto& entry) { return force || entry.second->CountCreate == 0; });
}

}  // namespace Dorrel
