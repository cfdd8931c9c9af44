/*
 * Gives components checked access to the scene object render of their visual.
 */
#include "worldmap/view/visuals/IGameObjectComponent.h"

#include "engine/core/D.h"
#include "worldmap/view/visuals/IGameObj.h"
#include "worldmap/view/visuals/components/GameObjectRender.h"

namespace Velkin::BigSceneFx::View {

GameObjectRender* IGameObjectComponent::RequireRender() const {
  // Needs an owner to be set already; callers must handle null, which follows the log.
  auto* render = owner_->GetArchetypeComponent<GameObjectRender>();
  if (!render) VlkGame::D::Error(owner_->Name + " doesn't have GameObjectRender component");
  return render;
}

}  // namespace Velkin::BigSceneFx::View
