/*
 * Walks the tree of transforms: downwards to find an object by name, upwards to collect the names
 * of its parents.
 */
#include "engine/core/GameObjectUtil.h"

#include "host/objects/GameObject.h"

using host::GameObject;
using host::Transform;

namespace VlkGame::Utils {

GameObject* GameObjectUtil::GetGameObjectByName(GameObject* obj, std::string_view name) {
  // A null object is returned as it is, which also ends a search that starts from nothing.
  if (!obj || obj->Name() == name) return obj;
  for (Transform* child : obj->transform()->Children())
    if (GameObject* found = GetGameObjectByName(child->gameObject(), name)) return found;
  return nullptr;
}

Transform* GameObjectUtil::GetBindPoint(GameObject* obj, std::string_view name) {
  // "self" is decided before any search, so a child of that name can't be reached here.
  GameObject* found = name == "self" ? obj : GetGameObjectByName(obj, name);
  return found ? found->transform() : nullptr;
}

void GameObjectUtil::SetLayer(GameObject* go, int layer, bool) { go->SetLayerRecursively(layer); }

void GameObjectUtil::GetParentName(GameObject* obj, std::string& parentName) {
  for (Transform* at = obj->transform()->Parent(); at; at = at->Parent()) parentName += "/" + at->gameObject()->Name();
}

}  // namespace VlkGame::Utils
