#pragma once
#include "ecs/Ecs.h"
#include "host/base/Action.h"
#include "host/entities/System.h"

namespace ECS::Zarn {

// Starts and stops the managers of armies, and runs their commands at the start of each frame.
class BattleSystem : public System {
 public:
  // None while there is no default world.
  static BattleSystem* Inst();

  void Init() {
    CreateImpl();
    PreLoad();
  }
  // For a restart: the entities' assets go too.
  void Release();
  void ReLogin() {
    DestroyImpl();
    Init();
  }
  void PreLoad();
  void CreateImpl();
  void DestroyImpl();

  Action<> OnEnterLowFPSEvent;  // only while there are enough armies to blame
  Action<> OnLeaveLowFPSEvent;

 protected:
  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override;
};

}  // namespace ECS::Zarn
