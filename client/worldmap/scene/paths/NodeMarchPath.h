#pragma once
#include "host/entities/EntityManager.h"
#include "worldmap/scene/paths/MarchPath.h"

namespace ECS::Zarn {

// Sends a node along what is left of the route, timed in seconds from now. False, and nothing changes, where the march stays,
// or has no way left to go.
bool SetupNodeMarchPath(host::entities::Entity entity, const Velkin::BigSceneFx::MarchPath& marchPath,
                        host::entities::EntityManager& entities);

}  // namespace ECS::Zarn
