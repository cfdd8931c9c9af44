#pragma once
#include "ecs/Ecs.h"
#include "host/entities/System.h"

namespace ECS::Zarn {

// One factor on the size of all units, which sinks as the camera enters the castle.
class SArmyUnitGlobalScale : public System {
 public:
  // None while there is no default world.
  static SArmyUnitGlobalScale* Inst();

  float GlobalScale() const { return mGlobalScale; }
  // A change of less than 0.001 is none, and so much always remains.
  void GlobalScale(float scale);

 protected:
  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override;

 private:
  Query query_;
  float mGlobalScale = 1;
  bool mDirty = false;
};

}  // namespace ECS::Zarn
