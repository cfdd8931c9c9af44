#pragma once
#include "ecs/Ecs.h"
#include "host/entities/System.h"

namespace ECS::Zarn {

// Fits the markers of ArmyHelper::CreateBoundingMesh to their armies. It runs only once World::GetOrCreateSystem has made it.
class SArmyBounds : public System {
 protected:
  void OnCreate() override;
  void OnUpdate() override;

 private:
  Query query_;
};

}  // namespace ECS::Zarn
