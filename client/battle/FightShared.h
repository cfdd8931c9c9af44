#pragma once
#include <cstdint>

namespace ECS::Zarn {
struct UnitInfo;
}

namespace SlgGame {

struct FightShared {
  enum class EUnitType : int32_t { Soldier = 3 };

  // One record a unit, made at the first request. None, with an error in the log, for an id that can't be a unit.
  static ECS::Zarn::UnitInfo* AddOrGetUnitInfo(int64_t unitId, EUnitType unitType, int32_t layer);
};

}  // namespace SlgGame
