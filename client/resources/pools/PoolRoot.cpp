/*
 * Makes a pool's root object on demand, anew if the old one was destroyed, and takes it down
 * without its children.
 */
#include "resources/pools/PoolRoot.h"

#include "host/objects/Scene.h"

namespace Dorrel {

host::Transform* PoolRoot::Get() {
  if (!root_) {
    root_ = host::GameObject::Create(name_);
    if (kept_) host::Scene::DontDestroyOnLoad(root_);
  }
  return root_->transform();
}

void PoolRoot::Destroy() {
  if (!root_) return;
  // A copy, as unparenting changes the children.
  const std::vector<host::Transform*> left = root_->transform()->Children();
  for (host::Transform* thing : left) thing->Parent(nullptr);
  host::Destroy(root_);
  root_ = nullptr;
}

}  // namespace Dorrel
