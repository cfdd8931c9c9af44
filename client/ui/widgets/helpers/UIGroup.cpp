/*
 * Turns one call of SetActive into a call on each member; the set lets an object in once, so one
 * removal is enough.
 */
#include "ui/widgets/helpers/UIGroup.h"

namespace SlgGame {

REGISTER(UIGroup);

void UIGroup::Awake() {
  for (const auto& object : _GameObjectList) AddGameObject(object);
}
void UIGroup::AddGameObject(host::GameObject* object) {
  if (object && _GameObjectSet.emplace(object).second) RegisterGameObject(object);
}
void UIGroup::RemoveGameObject(host::GameObject* object) {
  if (_GameObjectSet.erase(object)) UnregisterGameObject(object);
}

}  // namespace SlgGame
