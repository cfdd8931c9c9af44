#pragma once
#include <unordered_map>

#include "ecs/Ecs.h"
#include "host/base/Action.h"
#include "host/entities/System.h"

namespace ECS {

class SMoveCallback : public System {
 public:
  static SMoveCallback* Inst();

  // Called once, when the entity has neither a CMoveTo nor a CPathMove any more: so add the move first. It takes the
  // place of an earlier one, and is dropped where the entity is destroyed.
  void AddCallback(Entity entity, Action<Entity> callback);

 protected:
  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override;

 private:
  struct Waiting {
    Entity entity;
    Action<Entity> callback;
  };

  uint32_t mNextCallbackId = 1;
  Query mQuery;
  std::unordered_map<uint32_t, Waiting> mCallbacks;
  std::vector<Entity> arrived_;
};

}  // namespace ECS
