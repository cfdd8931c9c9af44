#pragma once
#include "engine/core/EngineModule.h"

namespace Velkin::Scenes {

// The engine's module for scenes within the scene. It is ready at once; it holds none yet.
class SubSceneManager : public EngineModule {
  DESCRIBE_AS("Velkin.Scenes.SubSceneManager", SubSceneManager, EngineModule)

 protected:
  void OnInitialize() override { initialized = true; }
};

}  // namespace Velkin::Scenes
