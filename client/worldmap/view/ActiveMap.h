#pragma once
#include "worldmap/scene/BigSceneFx.h"
#include "worldmap/scene/Scene.h"

namespace Velkin::BigSceneFx {

// None without a map.
inline Scene* LoadedScene() {
  Scene* scene = ActiveScene();
  return scene && scene->IsInitialized() ? scene : nullptr;
}

// None before the engine has started.
inline SlgCamera* ActiveSlgCamera() {
  BigSceneFx* map = BigSceneFxExtensions::GetBigSceneFx(Vlk::Root());
  return map ? map->Camera : nullptr;
}

}  // namespace Velkin::BigSceneFx
