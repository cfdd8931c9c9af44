#pragma once
#include "worldmap/objects/components/troops/MapObjArmySoldierComponent.h"
#include "worldmap/objects/kinds/moving/MapMarchBattle.h"

namespace SlgGame {

// A moving object that fights with soldiers.
class MapTeam : public MapMarchBattle {
 public:
  MapTeam();

  using MapMarchBattle::LoadData;
  bool LoadData(const Message::BattleState& state) override;
  void OnRefreshEvent(uint64_t& mask) override;
  // Takes who is alive of each kind of soldier; without `force` only for the player's own.
  void RefreshUnitInfo(UnitReports units, bool force);
  virtual int32_t ParseSoldierId(int32_t soldierId) const { return soldierId; }
  void RefreshSoldierCnt() {}

  const std::vector<::ECS::Zarn::UnitInfoEx>& unitInfos() const { return _armySoldierData->UnitInfos(); }
  const std::vector<SoldierCount>& ArmyInfoList() const { return _armySoldierData->ArmyList(); }
  int32_t TotalSoldierCount() const { return _armySoldierData->TotalArmyCnt; }
  int32_t CurSoldierCount() const { return IsInDeath() ? 0 : _armySoldierData->CurArmyCnt; }
  int32_t InjuredSoldierCount() const { return _armySoldierData->InjuredArmyCnt; }
  int32_t ArmyCountScale() const { return _armySoldierData->ArmyCountScale; }
  int64_t SoldierPower() const;
  void ShowInLayer(int32_t layer) { _armySoldierData->ShowInLayer = layer; }

 protected:
  MapObjArmySoldierComponent* const _armySoldierData;
};

}  // namespace SlgGame
