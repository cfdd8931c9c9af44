#include "resources/pools/DorrelObjectPoolManager.h"

namespace Dorrel {

DorrelObjectPoolManager& DorrelObjectPoolManager::Instance() {
  static auto* instance = new DorrelObjectPoolManager;
  return *instance;
}

// One that stays is on its own.
void DorrelObjectPoolManager::Release(ObjectPoolBase<void>& pool) {
  pool.ReleasePool();
  pool.internalActionOnNew -= {this, &DorrelObjectPoolManager::Created};
}

void DorrelObjectPoolManager::ReleasePool(const std::type_info& type) {
  auto found = mPoolMap.find(type);
  if (found == mPoolMap.end())
    return host::Console::Write(host::LogType::Warning, "Invalid type [" + host::ShortName(type) + "]! no such pool");
  Release(*found->second);
  if (found->second->CountCreate == 0) mPoolMap.erase(found);
}

void DorrelObjectPoolManager::ReleasePools(bool force) {
  for (auto& [type, pool] : mPoolMap) Release(*pool);
  std::erase_if(mPoolMap, [&](auto& entry) { return force || entry.second->CountCreate == 0; });
}

}  // namespace Dorrel
