#pragma once
#include "engine/core/GameObjectUtil.h"
#include "host/objects/GameObject.h"

namespace Velkin::Utils {

struct GameObjectUtils : VlkGame::Utils::GameObjectUtil {
  // Of the object alone.
  static void impGameObjectlayer(host::GameObject* obj, int layer) { obj->Layer(layer); }
};

}  // namespace Velkin::Utils
