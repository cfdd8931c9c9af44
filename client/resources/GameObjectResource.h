#pragma once
#include "host/objects/GameObject.h"
#include "resources/ObjectResource.h"

namespace Velkin::Resources {

// Holds one scene object made from a template. It outlives scene loads.
class GameObjectResource : public ObjectResource {
 public:
  host::GameObject* GameObject() const { return mGameObject; }
  // Takes over an object that is there already.
  void SetGameObject(host::GameObject* gameObject);
  void GameObject(host::GameObject* gameObject) { SetGameObject(gameObject); }
  using ObjectResource::OnLoadRes;
  host::Transform* Transform() const { return mGameObject ? mGameObject->transform() : nullptr; }

  // None while there is no object.
  template <class T>
  T* AddEngineComponent() {
    return Shown() ? Shown()->template AddComponent<T>() : nullptr;
  }
  template <class T>
  T* GetEngineComponent() const {
    return Shown() ? Shown()->template GetComponent<T>() : nullptr;
  }
  template <class T>
  std::vector<T*> GetEngineComponentsInChildren(bool includeInactive) const {
    return Shown() ? Shown()->template GetComponentsInChildren<T>(includeInactive) : std::vector<T*>();
  }

 protected:
  void OnLoadRes(const std::string& name) override;
  void DestoryObject() override;

 private:
  host::GameObject* Shown() const { return mResStatus == Resources::ResStatus::OK ? mGameObject : nullptr; }
  Ref<host::GameObject> mGameObject;
};

}  // namespace Velkin::Resources
