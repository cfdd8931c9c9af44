/*
 * Names the numbers that three columns of the config tables hold. The values are the stored ones,
 * gaps included, so renumbering a name changes which rows it matches.
 */
#pragma once
// What some columns of the config tables say.
#include <cstdint>

namespace SlgGame {

// Monster_Template.Type
enum class eMonsterType : int32_t {
  None = 0,
  Type_Monster = 1,
  Type_Boss = 2,
  Type_Alliance = 3,
  Type_WorldBoss = 5,
  Type_Camp = 6,
  Type_GVECall = 7,
  Type_GVERefresh = 8,
  Type_CityKeeper = 9,
  Type_CityBoss = 10,
  Type_IBMonster = 11,
  Type_GuideMonster = 13,
  Type_BountyMonster = 14,
  Type_BountyBoss = 15,
  Type_BountyCity = 16,
  Type_Pressure = 19,
  Type_BossInvade = 21,
  Type_BossInvadeOnlyShow = 22,
  Type_BountyEpic = 23,
  Type_MechaMonster = 24,
  Type_TreasureMonster = 26,
  Type_BiohazardRiotMonster = 27,
  Type_WormP1Monster = 28,
  Type_WormP2Monster = 29
};

// Alliance_Build.BuildingType
enum class eAllianceBuildingType : int32_t { None = 0, Fortress = 1, Flag = 2, Res = 3 };

// MapPos_InstanceDeploy.ObjType
enum class eInstanceDeployType : int32_t {
  // Counted from 0, so Monster is 1 and RallyTroop 9; a name put in between shifts those after it.
  Invalid,
  Monster,
  NPC,
  OurTroop,
  EnemyTroop,
  NPCTroop,
  OurCastle,
  EnemyCastle,
  AssistanceTroop,
  RallyTroop
};

}  // namespace SlgGame
