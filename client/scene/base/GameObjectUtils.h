/*
 * Adds a layer setter to the engine's object helpers; the object passed in must not be null.
 */
#pragma once
#include "engine/core/GameObjectUtil.h"
#include "host/objects/GameObject.h"

namespace Velkin::Scene::Utils {

struct GameObjectUtils : VlkGame::Utils::GameObjectUtil {
  // Of the object alone.
  static void impGameObjectlayer(host::GameObject* object, int layer) { object->Layer(layer); }
};

}  // namespace Velkin::Scene::Utils
