/*
 * Keeps the list of walking agents and the entities that show them, and updates the agents unless
 * the player is out. Beside its present entity an agent has a pool of entities by model name:
 * SwitchEntity goes back to a model through it, while ChangeEntity and RemoveAgent empty it.
 * EntityGroupManager makes and destroys the entities, and is given the agent's group id both
 * times.
 */
#include "army/home/HomeAIMod.h"

#include "army/managers/EntityGroupManager.h"
#include "game/GameState.h"

using ECS::Zarn::EntityGroupManager;

HomeAIMod& HomeAIMod::Inst() {
  // Made on first use and not deleted, so no destructor runs for it at exit.
  static auto* inst = new HomeAIMod;
  return *inst;
}

HomeAIMod::Agent HomeAIMod::AddAgent(int32_t groupId, const std::string& resName, const host::Vec3& pos, const host::Quat& rot,
                                     float scale, const host::Color& color, int32_t layer) {
  auto agent = std::make_shared<HomeAIAgent>();
  agent->SetEntity(groupId, resName, scale, color, layer, AddEntity(groupId, resName, pos, rot, scale, color, layer), true);
  return _lstAgents.emplace_back(std::move(agent));
}

bool HomeAIMod::RemoveAgent(Agent agent) {
  if (!agent) return false;
  RemovePooledEntities(*agent);
  RemoveEntity(agent->GroupId, std::exchange(agent->AIEntity, {}));
  // Compares pointers, not contents, so a second call for the same agent gives false.
  return std::erase(_lstAgents, agent) > 0;
}

void HomeAIMod::RemoveAgentEntities(const Agent& agent) {
  for (const auto& [name, entity] : agent->EntityPool) RemoveEntity(agent->GroupId, entity);
  if (agent->EntityPool.empty()) RemoveEntity(agent->GroupId, agent->AIEntity);
}

void HomeAIMod::RemovePooledEntities(HomeAIAgent& agent) {
  for (const auto& [name, entity] : std::exchange(agent._entityPool, {})) RemoveEntity(agent.GroupId, entity);
}

void HomeAIMod::ChangeEntity(const Agent& agent, const std::string& resName, const host::Vec3& pos, const host::Quat& rot,
                             float scale, const host::Color& color, int32_t layer) {
  // The same name leaves everything as it is, even where position, scale, colour or layer differ.
  if (resName == agent->ResName) return;
  RemoveAgentEntities(agent);
  RemovePooledEntities(*agent);
  agent->SetEntity(agent->GroupId, resName, scale, color, layer, AddEntity(agent->GroupId, resName, pos, rot, scale, color, layer),
                   true);
}

void HomeAIMod::SwitchEntity(const Agent& agent, const std::string& resName) {
  if (!agent || resName == agent->ResName) return;
  // A new name enters an empty entity here, and only then is one made, at the agent's present
  // place.
  Entity& entity = agent->_entityPool[resName];
  if (!entity)
    entity = AddEntity(agent->GroupId, resName, agent->Position(), agent->Rotation(), agent->Scale, agent->Color, agent->Layer);
  agent->SwitchEntity(resName, entity);
}

HomeAIMod::Entity HomeAIMod::AddEntity(int32_t groupId, const std::string& resName, const host::Vec3& pos, const host::Quat& rot,
                                       float scale, const host::Color& color, int32_t layer) {
  return EntityGroupManager::Inst().CreateEntity(groupId, resName, pos, rot, scale, color, layer, false);
}

HomeAIMod::Entity HomeAIMod::AddEntity(int32_t groupId, const std::string& resName, host::Transform* transform,
                                       const host::Color& color, int32_t layer) {
  return EntityGroupManager::Inst().CreateEntity(groupId, resName, transform, color, layer, false);
}

void HomeAIMod::RemoveEntity(int32_t groupId, Entity entity) { EntityGroupManager::Inst().DestroyEntity(groupId, entity); }

void HomeAIMod::UpdateAgent() {
  // One that is removed meanwhile has no entity, and does nothing.
  walked_ = _lstAgents;
  // Walks a copy, since callbacks may change `_lstAgents`; whoever is added meanwhile starts next
  // frame. A callback must not call UpdateAgent, which would replace the copy under this loop.
  for (const Agent& agent : walked_) agent->Update();
  walked_.clear();
}

void HomeAIMod::Update() {
  if (SlgGame::GameState::HomeState() != SlgGame::EHomeState::OutHome) UpdateAgent();
}
