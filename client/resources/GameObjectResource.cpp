/*
 * Puts a scene object into the handle and lets it go again: SetGameObject forgets the old one and
 * passes the new one to OnLoadRes, which keeps it over scene loads or sets the status to ERROR.
 */
#include "resources/GameObjectResource.h"

#include "host/objects/Scene.h"

namespace Velkin::Resources {

void GameObjectResource::SetGameObject(host::GameObject* gameObject) {
  if (gameObject && gameObject == Shown()) return;
  Forget();
  mResStatus = ResStatus::OK;
  mObject = gameObject;
  OnLoadRes(gameObject ? gameObject->Name() : "");
}

void GameObjectResource::OnLoadRes(const std::string&) {
  mGameObject = dynamic_cast<host::GameObject*>(Object());
  if (mGameObject) host::Scene::DontDestroyOnLoad(mGameObject);
  else mResStatus = ResStatus::ERROR;
}

void GameObjectResource::DestoryObject() {
  mGameObject = nullptr;
  ObjectResource::DestoryObject();
}

}  // namespace Velkin::Resources
