/*
 * Ties the nodes' entity world to the coming and going of maps. Initialize makes the world once,
 * then for each map clears the nodes, fits the cells to the map and only then starts NodeHelper on
 * it. Clear and Dispose empty the world but keep it for the next map; both may come before there
 * is one.
 */
#include "worldmap/scene/nodes/NodeWorldySystem.h"

#include "worldmap/scene/nodes/Cells.h"
#include "worldmap/scene/nodes/NodeHelper.h"

namespace Velkin::BigSceneFx {

namespace entities = host::entities;

NodeWorldySystem& NodeWorldySystem::Inst() {
  // Not deleted anywhere here, so the world does not depend on the order of destruction at exit.
  static NodeWorldySystem* system = new NodeWorldySystem;
  return *system;
}

void NodeWorldySystem::Initialize(class Scene* scene, const SceneInitParam& para) {
  SystemBase::Initialize(scene, para);
  if (!_world) {
    _world = std::make_unique<entities::World>(kNodeWorld);
    _world->JoinLoop(entities::World::Presents::BeforeLateUpdate);
    _commandBufferSystem = &_world->GetOrCreateSystem<entities::BeginInitializationCommands>();
  }
  NodeHelper::Clear();  // what was made since the last map would hold its ids here
  // This map may be of another size than the last.
  _world->GetOrCreateSystem<SCellMaintain>().Cover(*scene);
  NodeHelper::Initialize(scene, *_world);
}

void NodeWorldySystem::Clear() {
  if (_world) NodeHelper::Clear();
}

void NodeWorldySystem::Dispose() {
  SystemBase::Dispose();
  if (_world) NodeHelper::Dispose();
  _scene = nullptr;
}

std::vector<std::string> NodeWorldySystem::GetAllSystems() {
  // These five are named by hand; the loop adds the automatic systems marked for this world.
  std::vector<std::string> names{"BeginInitializationCommands", "EndInitializationCommands", "BeginSimulationCommands",
                                 "EndSimulationCommands", "BeginPresentationCommands"};
  for (const entities::SystemType* type : entities::SystemType::All())
    if (type->marks.world == kNodeWorld && type->marks.automatic) names.push_back(type->name);
  return names;
}

}  // namespace Velkin::BigSceneFx
