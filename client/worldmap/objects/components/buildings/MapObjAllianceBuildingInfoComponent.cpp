/*
 * Merges server records of an alliance building into the component and resolves its config rows.
 * LoadData goes through the setters, so each field keeps its own rule for reporting a change, and
 * the building id pulls its rows in at once. HasMyGarrison then reads the garrison list that the
 * last LoadData built.
 */
#include "worldmap/objects/components/buildings/MapObjAllianceBuildingInfoComponent.h"

#include "config/tables/TableAlliance_Build.h"
#include "config/tables/TableAlliance_Build_Show.h"
#include "config/tables/TableModel_Map.h"
#include "messages/game/map_objects.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"

namespace SlgGame {

using namespace TableMain;
using Building = MapObjAllianceBuildingInfoComponent;

void Building::AllianceBuildingId(int32_t id) {
  // The same id again leaves the rows alone, so they are looked up only when the id changes.
  if (!Store(_allianceBuildingId, id)) return;
  AllianceBuildingConfig = TableAlliance_Build::Get(id);
  AllianceBuildShowConfig = TableAlliance_Build_Show::Get(id);
  // The model id stands in the show row, but the model is left null unless the build row exists
  // too.
  ModelMapConfig =
      AllianceBuildingConfig && AllianceBuildShowConfig ? TableModel_Map::Get(AllianceBuildShowConfig->ModelId) : nullptr;
  if (AllianceBuildingConfig) AllianceBuildingType = eAllianceBuildingType(AllianceBuildingConfig->BuildingType);
}

void Building::Speed(float speed) {
  // Equal speeds differ by 0 and are dropped here. A NaN fails the comparison as well, so it is
  // never stored.
  if (std::abs(speed - _speed) > std::numeric_limits<float>::denorm_min()) Store(_speed, speed, Bit::ResourceNum);
}

bool Building::HasMyGarrison() const {
  int64_t own = PlayerBaseDataMain::Inst().PlayerId;
  return own >= 1 && std::ranges::count(GarrisonPlayerList, own);
}

void Building::LoadData(const Message::MapObjectAllianceBuilding& record) {
  // A field that the record lacks keeps its former value, so a partial record is enough for an
  // update.
  if (record.HasBuildId()) AllianceBuildingId(record.BuildId());
  if (record.HasState()) AlncBuildState(record.State());
  if (record.HasSpeed()) Speed(record.Speed());
  if (record.HasLastCalcTime()) LastCalcTime = record.LastCalcTime();
  if (record.HasExpiredTime()) ExpiredTime = record.ExpiredTime();
  if (record.HasPlayerNum()) CollectingCount(record.PlayerNum());
  if (record.HasRemainRes()) RemainRes(record.RemainRes());
  if (record.HasHp()) Durability(record.Hp());
  if (record.HasMaxHp()) DurabilityMax(record.MaxHp());
  if (record.HasBattle()) IsBattle(record.Battle());
  if (record.HasFire()) IsFire(record.Fire());
  if (record.HasFireOrRecoverSpeed()) FireOrRecoverSpeed(record.FireOrRecoverSpeed());
  if (record.HasObtainBuildingTime()) ObtainBuildingTime(record.ObtainBuildingTime());
  if (record.HasNextOutFireTime()) NextOutFireTime(record.NextOutFireTime());
  if (record.HasMaxBuildTime()) MaxBuildTime = record.MaxBuildTime();
  if (record.HasMapCityKernel()) IsMapCityKernel = record.MapCityKernel();
  // The garrison is not merged but rebuilt: a record that lists no armies empties it.
  GarrisonPlayerList.clear();
  for (const auto* garrison : record.ArmyGarrisonList()) GarrisonPlayerList.push_back(garrison->PlayerId());
}

void Building::Clear() {
  _alncBuildState = Message::BUILD_STATE_NORMAL;
  _durability = _durabilityMax = _remainRes = _collectingCount = LastCalcTime = ExpiredTime = 0;
  _obtainBuildingTime = _nextOutFireTime = 0;
  MaxBuildTime = 0;
  _speed = _fireOrRecoverSpeed = 0;
  isBattle = isFire = IsMapCityKernel = false;
  // With -1 here the next id, even the one just cleared, counts as new and brings back the rows
  // that are dropped below.
  _allianceBuildingId = -1;
  ModelMapConfig = nullptr;
  AllianceBuildingConfig = nullptr;
  AllianceBuildShowConfig = nullptr;
  GarrisonPlayerList.clear();
  _dirty = 0;
}

}  // namespace SlgGame
