#include "resources/pools/GameObjectPoolManager.h"

#include "engine/core/AtRestart.h"
#include "resources/pools/ComponentPoolManager.h"
#include "resources/pools/DorrelObjectPoolManager.h"

namespace Dorrel {

// What lies in them was made from the old content, or by the half that an update has replaced.
static const VlkGame::AtRestart renew([] {
  GameObjectPoolManager::Instance().ReleasePools(true);
  GameObjectPoolByLocalScaleManager::Instance().ReleasePools(true);
  ComponentPoolManager::Instance().ReleasePools(true);
  DorrelObjectPoolManager::Instance().ReleasePools(true);
});

GameObjectPoolManager& GameObjectPoolManager::Instance() {
  static auto* instance = new GameObjectPoolManager;
  return *instance;
}

GameObjectPoolByLocalScaleManager& GameObjectPoolByLocalScaleManager::Instance() {
  static auto* instance = new GameObjectPoolByLocalScaleManager;
  return *instance;
}

}  // namespace Dorrel
