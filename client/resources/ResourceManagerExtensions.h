#pragma once
#include "engine/core/VlkRoot.h"
#include "resources/IResourceManager.h"

namespace Velkin::Resources {

struct ResourceManagerExtensions {
  // None where the root has none yet.
  static IResourceManager* GetResourceManager(const IVlkRoot* root) {
    return root ? root->GetComponent<IResourceManager>() : nullptr;
  }
};

}  // namespace Velkin::Resources
