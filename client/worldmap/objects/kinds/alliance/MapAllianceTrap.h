/*
 * Describes a trap of an alliance on the world map, with its state, times, target and owner read
 * straight from the trap component. Its size and bounds come from the config row and are computed
 * at each call, so they follow a change of row without any update. The overload of LoadData for a
 * whole map object uses the one for the trap part, then applies the row to rotation and look.
 */
#pragma once
#include <array>

#include "worldmap/objects/components/buildings/MapObjAllianceTrapComponent.h"
#include "worldmap/objects/components/troops/MapObjArmySoldierComponent.h"
#include "worldmap/objects/constants/MapConst.h"
#include "worldmap/objects/kinds/building/MapBuild.h"

namespace SlgGame {

class MapAllianceTrapContent;

// Numbered from 0, so None is 0 and Trap_CD is 4. State() returns a plain int32_t, and a scoped
// enum needs a cast to be compared with it.
enum class ETrapState : int32_t { None, TrapEmpty, Trap_P1, Trap_P2, Trap_CD };

// Where an alliance lures a boss. The row of its state says whether it is a model or an army of monsters.
class MapAllianceTrap : public MapBuild {
 public:
  static constexpr KindInfo Kind{.type = eMapObjType::AllianceMapTrap,
                                 .contentFlag = ContentFlags::FocusMoveCityCollider | ContentFlags::FocusLod |
                                                ContentFlags::FocusAllianceBuildingCollider | ContentFlags::AllianceTrap,
                                 .clickType = MapConst::ClickType_Monster,
                                 .layer = 14,
                                 .colliders = true,
                                 .node = {.viewLodMask = 62, .tag = 8},
                                 .states = KindInfo::ModelAt(2, 2)};

  MapAllianceTrap();
  MapAllianceTrapContent* Content() const;

  int32_t State() const { return _basicesData->State; }
  int64_t StartTime() const { return _basicesData->StateStartTime; }
  int64_t EndTime() const { return _basicesData->StateEndTime; }
  bool IsPlayAttackAction() const { return _basicesData->IsPlayAttackAction; }
  int64_t AttackTargetId() const { return _basicesData->TargetId; }

  int64_t AllianceId() const override { return _basicesData->AllianceId; }
  std::string AllianceNick() const override { return _basicesData->allianceNick; }
  const std::string& AllianceName() const { return _basicesData->allianceName; }
  bool IsMyAlliance() const override;

  // A trap in the registry always has this row.
  const TableMain::TableAlliance_Boss_Main* AllianceBossMainConfig() const { return _basicesData->BossMainConfig(); }
  // Null until LoadData meets a row whose ModelId is 0, so callers have to check it.
  const TableMain::TableMonster_Deploy* MonsterDeploy() const { return monsterDeploy; }
  const std::vector<::ECS::Zarn::UnitInfoEx>& UnitInfos() const { return _armySoldierData->UnitInfos(); }
  host::Quat Rotation() const;
  std::array<int32_t, 2> Size() const;
  int32_t ModelWidth() const override { return Size()[0]; }
  int32_t ModelHeight() const override { return Size()[1]; }
  // Half the width: 3 tiles give 1.5. Without a row it is 2, not the 0.5 that the fallback width
  // of 1 would give. The height plays no part.
  float BoundRadius() const override { return AllianceBossMainConfig() ? float(ModelWidth()) / 2 : 2; }

  bool LoadData(const Message::MapObject& msg) override;
  // Updates the component alone; rotation, model and units change only through the overload above.
  bool LoadData(const Message::MapObjectAllianceTrap* trap) { return _basicesData->LoadData(trap); }

 private:
  // Both pointers are fixed in the constructor's initializer list and stay the same for the life
  // of the trap.
  MapObjAllianceTrapComponent* const _basicesData;
  MapObjArmySoldierComponent* const _armySoldierData;
  const TableMain::TableMonster_Deploy* monsterDeploy = nullptr;
};

}  // namespace SlgGame
