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
  host::Destroy(root_);
  root_ = nullptr;
}

}  // namespace Dorrel
