#pragma once
#include "scene/entities/IEntity.h"

namespace Velkin::Entities {

// Removes its entity from the scene after a while.
class VlkEntityAutoDestroy : public VlkEntityComponent {
  DESCRIBE(VlkEntityAutoDestroy, VlkEntityComponent)

 public:
  float LifeTime = 0;  // seconds of the game; 0 or less: never

  void Start() override {
    curTime = 0;
    Enable(true);
  }
  void Update() override;

 private:
  float curTime = 0;
};

struct VlkEntityAutoDestroyExtensions {
  static void SetAutoDestroy(IEntity* entity, float lifeTime) {
    if (auto* own = ComponentOf<VlkEntityAutoDestroy>(entity)) own->LifeTime = lifeTime;
  }
};

}  // namespace Velkin::Entities
