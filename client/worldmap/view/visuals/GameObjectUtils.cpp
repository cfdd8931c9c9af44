/*
 * Finds objects in the transform tree by name, downwards through children or upwards through
 * parents, and cuts children loose.
 */
#include "worldmap/view/visuals/GameObjectUtils.h"

namespace Velkin::BigSceneFx::View {

using host::GameObject;
using host::Transform;

GameObject* GameObjectUtils::GetGameObjectByNameSub(Transform* t, std::string_view name) {
  if (t->Name() == name) return t->gameObject();
  for (Transform* child : t->Children())
    if (GameObject* found = GetGameObjectByNameSub(child, name)) return found;
  return nullptr;
}

Transform* GameObjectUtils::GetBindPoint(GameObject* obj, std::string_view name) {
  // Names other than "self" go to a search that dereferences obj, so obj must not be null there.
  GameObject* found = name == "self" ? obj : GetGameObjectByName(obj, name);
  return found ? found->transform() : nullptr;
}

GameObject* GameObjectUtils::GetGameObjectFormParentByName(GameObject* gameObject, std::string_view name) {
  for (Transform* at = gameObject ? gameObject->transform() : nullptr; at; at = at->Parent())
    if (at->Name() == name) return at->gameObject();
  return nullptr;
}

void GameObjectUtils::DetachChild(Transform* obj) {
  // Runs from the last child down because each detached child shortens the list: with three, 2, 1,
  // 0 stay valid. A null obj starts at -1 and does nothing.
  for (int i = obj ? obj->ChildCount() - 1 : -1; i >= 0; --i) obj->Child(i)->Parent(nullptr);
}

}  // namespace Velkin::BigSceneFx::View
