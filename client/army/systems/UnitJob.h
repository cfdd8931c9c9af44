#pragma once
// What the systems that move units have in common.
#include "army/components/CArmy.h"
#include "army/data/BattleData.h"
#include "battle/BattleJob.h"

namespace ECS::Zarn {

// Where an army stands, by its matrix. Units of one army lie side by side, so the last is remembered.
class ArmyPose {
 public:
  // False where the army is gone.
  bool Find(Entity entity, const EntityManager& entities) {
    if (entity != entity_) Look(entity, entities);
    return army;
  }
  // The unit's slot for this offset, at its height over the ground.
  Vec3 Slot(const CArmyUnit& unit, const Vec3& offset) const;

  const CArmy* army = nullptr;
  Vec3 position{0}, forward{0};
  Quat rotation = kNoRotation;

 private:
  void Look(Entity entity, const EntityManager& entities);

  Entity entity_;
};

struct UnitJob : BattleJob {
  UnitJob(const BattleJob& job) : BattleJob(job) {}

  void Turn(Entity unit, const Quat& rotation) const;
  void TurnAlong(Entity unit, const Vec3& way) const;
  void Loop(Entity unit, const FixedString32& clip, float crossFade = 0.2f);
  void Run(Entity unit, const CArmy& army);
  void Idle(Entity unit, const CArmy& army);
  void StartTimedSkills(Entity unit) const;

  const BlobBattleData& tuning = BattleData::Value();
  const float delta = WorldDeltaTime();
};

// That of the army, unless it has none.
float MoveSpeedOf(const CArmyUnit& unit, const CArmy& army);

}  // namespace ECS::Zarn
