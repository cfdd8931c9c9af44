#pragma once
#include <array>
#include <limits>
#include <map>
#include <optional>
#include <span>

#include "army/data/UnitInfo.h"
#include "protocol/worldmap/MessageBase.h"
#include "worldmap/objects/components/troops/Troops.h"
#include "worldmap/objects/model/IMapObjDataComponent.h"

namespace SlgGame {

namespace Message {
class ArmyInfo;
}
namespace TableMain {
struct TableMonster_Deploy;
struct TableUnit_General;
}  // namespace TableMain

// An object's soldiers, and the units that stand for them on the map.
class MapObjArmySoldierComponent : public IMapObjDataComponent {
 public:
  using IMapObjDataComponent::IMapObjDataComponent;
  using UnitInfoEx = ::ECS::Zarn::UnitInfoEx;
  using Soldiers = Message::List<Message::ArmyInfo*>;
  using UnitRow = const TableMain::TableUnit_General*;
  struct UnitGeneralEx {
    UnitRow Config = nullptr;
    int32_t Count = 0, MonterDeployId = 0;
  };
  // The places in a march, from its head to its tail.
  static constexpr std::array<int32_t, 4> UnitAddSortArray{1, 2, 3, 6};

  int32_t ArmyCountScale = 1, ShowInLayer = -1;
  bool IsBossInvadeMarch = false, IsBattleArmy = false;
  int32_t TotalArmyCnt = 0, CurArmyCnt = 0, InjuredArmyCnt = 0;
  // Of a hero march: set them before its soldiers.
  std::vector<MechaInfo> HMarchMechaList;
  std::vector<GiantInfo> HMarchGiantList;

  const std::vector<UnitInfoEx>& UnitInfos() const { return unitInfos_; }
  // These pointers last until the units are set again.
  UnitInfoEx* GetUnitInfoEx(int64_t soldierId);
  const UnitInfoEx* MechaUnitInfo() const { return mechaUnitInfo_.unitInfo ? &mechaUnitInfo_ : nullptr; }
  bool HaveCannon() const { return haveCannon_; }
  float MinSpeed() const { return minSpeed_; }
  const std::vector<SoldierCount>& ArmyList() const { return armyList_; }
  const std::vector<SoldierCount>& InjuredArmyList() const { return injuredList_; }
  void InjuredArmyList(Soldiers list);
  void RefreshSoldierCnt(int32_t soldierId, int32_t soldierCnt);

  // Of a monster or a trap.
  void SetUnitInfos(const TableMain::TableMonster_Deploy* monsterDeployCfg, std::span<const int32_t> size = {});
  // Of an army, which lists its soldiers and shows none.
  void SetUnitInfos(Soldiers armyInfos, bool isDeath, int32_t /*race*/);
  // Takes every unit's models away.
  void SetUnitInfos(const std::map<int32_t, int32_t>& /*soldierInfoDic*/, int32_t /*race*/);
  // Of an army in a battle; the mecha may be none.
  UnitInfoEx* SetUnitInfos(UnitRow general, const MechaInfo* mecha);
  // Of a hero march: a row for each kind of soldier, and the cannon.
  void SetUnitInfos(Soldiers armyInfos);
  void SetUnitInfos(std::span<const SoldierCount> armyInfos);

  // Adds one unit, or gives it its number of models again. None where its rows are missing.
  UnitInfoEx* SetUnitInfo(const TableMain::TableUnit_General& config, int32_t realSoldierCnt, int32_t& totalSoldierCnt,
                          float& minSpeed, bool& unitInfoDirty, const MechaInfo* mecha = nullptr);
  // Armies have no models for their soldiers and heroes.
  void SetUnitInfo(int32_t soldierId, int32_t soldierCnt, int32_t& totalSoldierCnt, float& minSpeed, bool& unitInfoDirty) {}
  void SetHeroUnitInfo(int32_t race) {}

  void Clear() override;
  void OnRefreshEvent(uint64_t& mask) override;

 private:
  using Places = std::array<UnitGeneralEx, 7>;
  void StartCounting() {
    CurArmyCnt = 0;
    minSpeed_ = std::numeric_limits<float>::max();
  }
  void BuildMarch();
  Places PlacesInBattle() const;
  Places PlacesOnTheMarch(int32_t& marchKind);

  std::vector<UnitInfoEx> unitInfos_;
  UnitInfoEx mechaUnitInfo_;
  std::vector<SoldierCount> armyList_, injuredList_;
  float minSpeed_ = 0;
  bool unitsChanged_ = false, haveCannon_ = false;
};

}  // namespace SlgGame
