#pragma once
#include <memory>

#include "army/home/HomeAIAgent.h"
#include "engine/core/VlkModule.h"

namespace host {
class Transform;
}

// Lets people walk through the home base. They stand still while the player is out on the map.
class HomeAIMod : public VlkGame::VlkModule {
 public:
  using Agent = std::shared_ptr<HomeAIAgent>;
  using Entity = ECS::Entity;

  static HomeAIMod& Inst();

  // For the hot-update half to remember.
  void SetIsInHome(bool isIn) { isInHome = isIn; }
  bool IsInHome() const { return isInHome; }

  // An agent's callbacks may add and remove agents.
  Agent AddAgent(int32_t groupId, const std::string& resName, const host::Vec3& pos, const host::Quat& rot, float scale,
                 const host::Color& color, int32_t layer);
  // With all entities that were made for it. False where it was not one of these.
  bool RemoveAgent(Agent agent);
  // Those of its EntityPool, or else its present one.
  void RemoveAgentEntities(const Agent& agent);
  // Another model, for good.
  void ChangeEntity(const Agent& agent, const std::string& resName, const host::Vec3& pos, const host::Quat& rot, float scale,
                    const host::Color& color, int32_t layer);
  // Another model; the present one is kept for the way back.
  void SwitchEntity(const Agent& agent, const std::string& resName);

  Entity AddEntity(int32_t groupId, const std::string& resName, const host::Vec3& pos, const host::Quat& rot, float scale,
                   const host::Color& color, int32_t layer);
  Entity AddEntity(int32_t groupId, const std::string& resName, host::Transform* transform, const host::Color& color,
                   int32_t layer);
  void RemoveEntity(int32_t groupId, Entity entity);

  void UpdateAgent();
  bool NeedUpdate() const override { return true; }
  void Start() override { Enable(true); }
  void Update() override;
  void Dispose() override {
    _lstAgents.clear();  // a restart destroys their entities
    isInHome = false;
  }

 private:
  void RemovePooledEntities(HomeAIAgent& agent);

  bool isInHome = false;
  std::vector<Agent> _lstAgents, walked_;
};
