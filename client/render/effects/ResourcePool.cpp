/*
 * Makes the nodes that pooled instances hang below, at the first call that needs them. Both
 * getters go through MakeRoots, which creates only what its references lack.
 */
#include "render/effects/ResourcePool.h"

#include "host/objects/GameObject.h"
#include "host/objects/Scene.h"

using host::GameObject;

namespace Zarn::Effect {
namespace {

Ref<GameObject> root, mRootEnabled, mRootDisabled;

void MakeRoots() {
  if (!root) {
    root = GameObject::Create("ResourcePoolRoot");
    host::Scene::DontDestroyOnLoad(root);
  }
  // The root has to exist by now, as both nodes become its children.
  if (!mRootEnabled) mRootEnabled = GameObject::Create("Enabled", root->transform());
  if (!mRootDisabled) {
    mRootDisabled = GameObject::Create("Disabled", root->transform());
    mRootDisabled->SetActive(false);
  }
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
