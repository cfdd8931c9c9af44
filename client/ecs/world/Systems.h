#pragma once
// What nearly every system of the default world needs.
#include "ecs/world/SWorldTime.h"
#include "ecs/world/WorldSystem.h"

namespace ECS {

inline float WorldDeltaTime() { return SWorldTime::Inst()->DeltaTime(); }
inline CommandBuffer& NextFrameCommands() { return WorldSystem::Inst()->CreateCommandBuffer(); }

}  // namespace ECS
