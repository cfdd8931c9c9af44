#pragma once
#include <unordered_set>

#include "host/base/Action.h"
#include "host/objects/GameObject.h"

namespace SlgGame {

// Objects that are switched on and off together: group->SetActive(false).
class UIGroup : public host::Component {
  DESCRIBE(UIGroup, host::Component)

 public:
  Action<bool> SetActive;

  // An object is a member once, however often it is added.
  void AddGameObject(host::GameObject* object);
  void RemoveGameObject(host::GameObject* object);
  void RegisterGameObject(host::GameObject* object) { SetActive += {object, &host::GameObject::SetActive}; }
  void UnregisterGameObject(host::GameObject* object) { SetActive -= {object, &host::GameObject::SetActive}; }
  void Fields(host::FieldList& f) override { f("gameObjects", _GameObjectList); }

 protected:
  void Awake() override;

 private:
  std::vector<Ref<host::GameObject>> _GameObjectList;  // the template's
  std::unordered_set<Ref<host::GameObject>, host::RefHash, host::RefSame> _GameObjectSet;
};

}  // namespace SlgGame
