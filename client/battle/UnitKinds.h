#pragma once
// What a row of Unit_General stands for in a battle. One that is none of these is a block of soldiers.
#include "battle/FightConst.h"
#include "config/tables/TableUnit_General.h"

namespace SlgGame {

inline bool IsMechaUnit(const TableMain::TableUnit_General* row) {
  return row && (row->UnitSubType == 97 || row->UnitSubType == 99);
}
inline bool IsMonsterUnit(const TableMain::TableUnit_General* row) { return row && row->UnitType == 2; }
inline bool IsCannonUnit(const TableMain::TableUnit_General* row) {
  return row && float(row->UnitType) == FightConst::BattleCannonUnitType;
}

}  // namespace SlgGame
