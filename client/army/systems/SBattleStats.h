#pragma once
#include "ecs/Ecs.h"
#include "host/entities/System.h"

namespace ECS::Zarn {

// Counts what takes part in fights, at the start of each frame. Units are of type Other, so the counts by type are of armies.
class SBattleStats : public System {
 public:
  // None while there is no default world.
  static SBattleStats* Inst();

  int32_t CBattleUnitCount() const { return all_; }
  int32_t BattleCBattleUnitCount() const { return battle_; }
  int32_t MarchCBattleUnitCount() const { return march_; }
  int32_t MonsterCBattleUnitCount() const { return monster_; }

 protected:
  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override;

 private:
  struct Counted {
    const Chunk* chunk = nullptr;
    int32_t all = 0, battle = 0, march = 0, monster = 0;
  };

  Query query_;
  std::vector<Counted> chunks_;  // in the order of the walk: most are as they were
  int32_t all_ = 0, battle_ = 0, march_ = 0, monster_ = 0;
};

}  // namespace ECS::Zarn
