#pragma once
#include <string>

#include "host/base/Action.h"
#include "host/objects/GameObject.h"

namespace Dorrel {

// The object under which a pool parks what is free, made when it is first needed.
class PoolRoot {
 public:
  explicit PoolRoot(std::string name, bool kept = false) : name_(std::move(name)), kept_(kept) {}
  host::Transform* Get();
  bool Holds(const host::GameObject* thing) const { return root_ && thing->transform()->Parent() == root_->transform(); }
  void Destroy();  // alone: what is out may still lie under it

 private:
  const std::string name_;
  const bool kept_;  // through scene loads
  Ref<host::GameObject> root_;
};

}  // namespace Dorrel
