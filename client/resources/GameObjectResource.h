/*
 * Adds a scene object to a resource handle: OnLoadRes takes the object from the base once it is
 * loaded or handed over by SetGameObject, and the component methods work on it while the status is
 * OK. GameObjectResource is this template over ObjectResource.
 */
#pragma once
#include "host/objects/GameObject.h"
#include "host/objects/Scene.h"
#include "resources/ObjectResource.h"

namespace Velkin::Resources {

// A handle whose resource is a scene object made from a template. It outlives scene loads.
template <class Handle>
class SceneObjectHandle : public Handle {
 public:
  // Doesn't look at the status, unlike the component methods below, which go through Shown.
  host::GameObject* GameObject() const { return mGameObject; }
  void GameObject(host::GameObject* gameObject) { SetGameObject(gameObject); }
  host::Transform* Transform() const { return mGameObject ? mGameObject->transform() : nullptr; }
  // Takes over an object that is there already.
  void SetGameObject(host::GameObject* gameObject) {
    // The object that is shown already stays untouched, as Forget would otherwise run on the
    // handle that holds it.
    if (gameObject && gameObject == Shown()) return;
    this->Forget();
    // Status and object must be set before OnLoadRes, which reads the object and can only turn the
    // status to ERROR.
    this->mResStatus = Resources::ResStatus::OK;
    this->mObject = gameObject;
    OnLoadRes(gameObject ? gameObject->Name() : "");
  }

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

  void DestoryObject() override {
    // Cleared before the base does its part, so the handle no longer gives out the object
    // meanwhile.
    mGameObject = nullptr;
    Handle::DestoryObject();
  }

 protected:
  void OnLoadRes(const std::string&) override {
    // A resource of another kind, such as a texture, gives null here and ends as ERROR.
    mGameObject = dynamic_cast<host::GameObject*>(this->Object());
    if (mGameObject) host::Scene::DontDestroyOnLoad(mGameObject);
    else this->mResStatus = Resources::ResStatus::ERROR;
  }

 private:
  host::GameObject* Shown() const { return this->mResStatus == Resources::ResStatus::OK ? mGameObject : nullptr; }
  Ref<host::GameObject> mGameObject;
};

class GameObjectResource : public SceneObjectHandle<ObjectResource> {
 public:
  // Declaring this overload hides the inherited one with a single argument; the using below brings
  // that back for derived classes.
  void OnLoadRes(const std::string& name, host::Object* object) { ObjectResource::OnLoadRes(name, object); }

 protected:
  using SceneObjectHandle::OnLoadRes;
};

}  // namespace Velkin::Resources
