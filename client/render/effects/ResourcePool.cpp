#include "render/effects/ResourcePool.h"

#include "host/objects/GameObject.h"
#include "host/objects/Scene.h"

using host::GameObject;

namespace Zarn::Effect {
namespace {

Ref<GameObject> root, mRootEnabled, mRootDisabled;

void MakeRoots() {
  if (!root) host::Scene::DontDestroyOnLoad(root = GameObject::Create("ResourcePoolRoot"));
  if (!mRootEnabled) mRootEnabled = GameObject::Create("Enabled", root->transform());
  if (!mRootDisabled) (mRootDisabled = GameObject::Create("Disabled", root->transform()))->SetActive(false);
}

}  // namespace

host::Transform* PoolRoot::RootEnabled() {
  MakeRoots();
  return mRootEnabled->transform();
}
host::Transform* PoolRoot::RootDisabled() {
  MakeRoots();
  return mRootDisabled->transform();
}

}  // namespace Zarn::Effect
