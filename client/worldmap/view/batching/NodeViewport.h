#pragma once
#include "host/entities/EntityManager.h"
#include "worldmap/scene/nodes/CViewport.h"
#include "worldmap/scene/nodes/NodeWorldySystem.h"

namespace Velkin::BigSceneFx {

// The node world's view of this frame; none while the map isn't shown.
inline const CViewport* EnabledViewport(host::entities::EntityManager& entities) {
  const CViewport* viewport = entities.HasSingleton<CViewport>() ? &entities.GetSingleton<CViewport>() : nullptr;
  return viewport && viewport->Enable ? viewport : nullptr;
}

// Trees are cleared away, and fall, only at the level at which one plays.
inline bool ShowsTreeEffects(host::entities::EntityManager& entities) {
  const CViewport* viewport = EnabledViewport(entities);
  return viewport && viewport->CurrentLod == Const::MAP_LOD2;
}

}  // namespace Velkin::BigSceneFx
