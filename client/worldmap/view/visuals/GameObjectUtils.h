#pragma once
#include "host/objects/GameObject.h"

namespace Velkin::BigSceneFx::View {

// Searches include the object that they start at, and answer none where there is no such name.
struct GameObjectUtils {
  static void SetLayer(host::GameObject* go, int layer) { go->SetLayerRecursively(layer); }
  static void SetLayerSub(host::Transform* tran, int layer) { SetLayer(tran->gameObject(), layer); }
  static void impGameObjectlayer(host::GameObject* obj, int layer) { obj->Layer(layer); }

  // Depth first.
  static host::GameObject* GetGameObjectByName(host::GameObject* obj, std::string_view name) {
    return GetGameObjectByNameSub(obj->transform(), name);
  }
  static host::GameObject* GetGameObjectByNameSub(host::Transform* t, std::string_view name);
  // "self" is always the object itself.
  static host::Transform* GetBindPoint(host::GameObject* obj, std::string_view name);
  static host::GameObject* GetGameObjectFormParentByName(host::GameObject* gameObject, std::string_view name);
  static void DetachChild(host::Transform* obj);
};

}  // namespace Velkin::BigSceneFx::View
