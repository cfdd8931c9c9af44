#pragma once
#include <vector>

#include "host/objects/GameObject.h"
#include "host/objects/Scene.h"

// Whatever comes next is made anew: the spare instances may bear what the history has done to them.
inline void DropSpares() {
  for (host::Scene* scene : host::Scene::All())
    for (host::Transform* root : std::vector(scene->Roots()))
      if (!root->gameObject()->ActiveSelf() && root->Name().ends_with("(Clone)")) host::DestroyNow(root->gameObject());
}
