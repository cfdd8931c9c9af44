#include "battle/FightShared.h"

#include <unordered_map>

#include "army/UnitInfo.h"
#include "engine/core/D.h"

namespace SlgGame {

namespace {
std::unordered_map<int64_t, ECS::Zarn::UnitInfo> units;
}

ECS::Zarn::UnitInfo* FightShared::AddOrGetUnitInfo(int64_t unitId, EUnitType, int32_t layer) {
  if (unitId <= 0) {
    VlkGame::D::Error("unitId={0} is Null.", unitId);
    return nullptr;
  }
  auto& unit = units[unitId];
  unit.unitId = unitId;
  unit.layer = layer;
  return &unit;
}

}  // namespace SlgGame
