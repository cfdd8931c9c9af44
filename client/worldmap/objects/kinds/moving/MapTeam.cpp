/*
 * Keeps an army's soldier counts in step with its battle. A battle report goes through the base
 * class first, then the living of each kind of soldier go to the soldier component, whose units
 * also give the total power.
 */
#include "worldmap/objects/kinds/moving/MapTeam.h"

#include "config/IntToStrUtil.h"
#include "host/base/Numbers.h"
#include "messages/game/basics.h"
#include "messages/game/map_objects.h"

namespace SlgGame {

MapTeam::MapTeam() : _armySoldierData(AddComponent<MapObjArmySoldierComponent>()) {}

bool MapTeam::LoadData(const Message::BattleState& state) {
  MapMarchBattle::LoadData(state);
  RefreshUnitInfo(state.UnitsList(), ObjType() != eMapObjType::Monster);
  return true;
}

void MapTeam::OnRefreshEvent(uint64_t& mask) {
  MapMarchBattle::OnRefreshEvent(mask);
  _armySoldierData->OnRefreshEvent(mask);
}

void MapTeam::RefreshUnitInfo(UnitReports units, bool force) {
  if (units.empty() || !(force || IsMy())) return;
  const int32_t chief = IntToStrUtil::ConvertToUnitID(ChiefId()), assistant = IntToStrUtil::ConvertToUnitID(AssistantId());
  // The chief and the assistant are no soldiers, so units with their ids stay out of the counts.
  for (auto* unit : units)
    if (unit->UnitId() != chief && unit->UnitId() != assistant && unit->HasAlive())
      _armySoldierData->RefreshSoldierCnt(ParseSoldierId(unit->UnitId()), unit->Alive());
}

int64_t MapTeam::SoldierPower() const {
  int64_t power = 0;
  // Each product is truncated before it is added, so fractions are lost per unit: two of 4.5 make
  // 8, not 9.
  for (const auto& unit : unitInfos()) power += host::Truncate(unit.unitInfo->combatPower * float(unit.num));
  return power;
}

}  // namespace SlgGame
