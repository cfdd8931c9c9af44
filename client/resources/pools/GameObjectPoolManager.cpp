#include "resources/pools/GameObjectPoolManager.h"

namespace Dorrel {

GameObjectPoolManager& GameObjectPoolManager::Instance() {
  static auto* instance = new GameObjectPoolManager;
  return *instance;
}

GameObjectPoolByLocalScaleManager& GameObjectPoolByLocalScaleManager::Instance() {
  static auto* instance = new GameObjectPoolByLocalScaleManager;
  return *instance;
}

}  // namespace Dorrel
