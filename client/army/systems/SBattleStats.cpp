#include "army/systems/SBattleStats.h"

#include "army/components/CBattleUnit.h"

namespace ECS::Zarn {

REGISTER_SYSTEM(SBattleStats, .group = "BeginInitSystemGroup");

static SBattleStats* instance = nullptr;

SBattleStats* SBattleStats::Inst() { return instance; }

void SBattleStats::OnCreate() {
  instance = this;
  query_ = GetEntityQuery(QueryDesc().All<CBattleUnit>());
}

void SBattleStats::OnUpdate() {
  all_ = battle_ = march_ = monster_ = 0;
  query_.ForEach([this](const CBattleUnit& unit) {
    ++all_;
    battle_ += unit.ArmyType == EArmy::Army;
    march_ += unit.ArmyType == EArmy::March;
    monster_ += unit.ArmyType == EArmy::Monster;
  });
}

void SBattleStats::OnDestroy() { instance = nullptr; }

}  // namespace ECS::Zarn
