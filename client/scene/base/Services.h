#pragma once
// What everything in this folder asks of the engine's root.
#include "engine/core/VlkRoot.h"
#include "host/base/Log.h"
#include "host/base/Raised.h"
#include "resources/TheResources.h"
#include "scene/scenes/ISceneManager.h"

namespace Velkin::Scenes::Base {

using host::Raised;
inline ISceneManager* TheScenes() { return SceneManagerExtensions::GetSceneManager(Vlk::Root()); }
using Resources::TheResources;

inline void LogError(const std::string& text) { Vlk::Root()->LogError(text); }
// Within a catch.
inline void LogException(const std::string& before = {}) { LogError(before + host::ExceptionText()); }

// What it throws is logged and goes no further.
template <class Work>
void Guarded(Work work) {
  try {
    work();
  } catch (...) {
    LogException();
  }
}

}  // namespace Velkin::Scenes::Base
