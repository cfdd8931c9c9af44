/*
 * Adds up frame time while a lifetime is set, and removes the entity from the scene once the sum
 * reaches it.
 */
#include "scene/entities/VlkEntityAutoDestroy.h"

#include "host/base/Clock.h"
#include "scene/base/Services.h"
#include "scene/scenes/VlkSceneEntityContainer.h"

namespace Velkin::Entities {

void VlkEntityAutoDestroy::Update() {
  // Leaves before the sum grows, so time spent without a lifetime doesn't count.
  if (LifeTime <= 0) return;
  curTime += host::Clock::DeltaTime();
  if (curTime >= LifeTime) Scenes::VlkSceneEntityExtensions::RemoveEntity(Scenes::Base::TheScenes(), Entity());
}

}  // namespace Velkin::Entities
