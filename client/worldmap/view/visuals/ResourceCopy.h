#pragma once
// The handles through which visuals hold what they show. Unlike those of the windows they also load shared assets, may be loaded
// again while an old answer is on its way, and take the first answer that bears the name they wait for.
#include "resources/GameObjectResource.h"

namespace Velkin::Resources::Copy {

class ObjectResource : public ResourceHandle {
 public:
  ObjectResource() = default;
  ~ObjectResource() override { DestoryObject(); }

  using ResourceHandle::Name;
  using ResourceHandle::ResStatus;
  void Name(const std::string& name);  // another one drops what it holds
  void ResStatus(Resources::ResStatus status) { mResStatus = status; }

  void Load();
  void Reload();  // throws on a destroyed one
  virtual void Destroy() { DestoryObject(); }
  virtual void DestoryObject();
  // The resource manager's answer. What isn't waited for goes back.
  void OnLoadRes(const std::string& resName, host::Object* object);

 protected:
  using ResourceHandle::OnLoadRes;
  virtual void LoadRes(const std::string& name, Loaded loaded);
  void Forget();

  bool _isInstantiate = false;

 private:
  void GiveBack(const std::string& name, host::Object* object) const;

  std::string mLoadingRes;
};

class GameObjectResource : public SceneObjectHandle<ObjectResource> {
 public:
  GameObjectResource() { _isInstantiate = true; }
  host::GameObject* SceneObject() const { return GameObject(); }
  void SceneObject(host::GameObject* object) { SetGameObject(object); }
};

}  // namespace Velkin::Resources::Copy
