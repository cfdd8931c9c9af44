/*
 * Defines the enumerations for head widgets, the largest of them from a single list of names and
 * values. HEAD_UI_TYPES applies the macro it is given to each entry: here that makes the
 * enumerators, and in NameOf the cases of a switch, so a new entry reaches both. Two entries must
 * not share a value, or that switch would have the same case twice and not compile. The values
 * have gaps, so a number cast to the type may match no entry.
 */
#pragma once
#include <cstdint>
#include <string>

namespace SlgGame {

// The root below which a head widget hangs.
enum class eUI3DType : int32_t {
  // Counting starts at 1, so the nine roots run to 9 and Num is 10. An array indexed by the root
  // needs Num slots, with slot 0 left over.
  Static = 1,
  LowDynamic,
  Dynamic,
  InCity,
  InCityTop,
  InCityBottom,
  StoryUI,
  CardBattleHP,
  CardBattleHum,
  Num
};

// In GameSceneUIBase, OnInit leads to Inited, OnShow from there or from Hide to Showing, and
// OnHide back to Hide. Dispose ends in Disposed from whichever state it finds.
enum class E3DUIState : int32_t { None, Inited, Showing, Hide, Disposed };

// What can hang over an object of the map, or pop up there.
// clang-format off
#define HEAD_UI_TYPES(X) \
  X(Null, 0) X(LODCastle, 2) X(HeadHp, 8) \
  X(BuildingName, 10) X(MarchSelected, 11) X(BuildingResName, 12) \
  X(CastleOfficer, 13) X(Ctrl, 14) X(LODArmy, 15) \
  X(IronBloodBuff, 16) X(IronBloodStateTime, 17) X(MonsterName, 19) \
  X(MonsterName_CityBoss, 20) X(HeadCityCenter, 21) X(RoyalCityCenter, 22) \
  X(CityBuildingHp, 23) X(RoyalCityTowerCenter, 24) X(MarchProgress, 25) \
  X(MapAssistMark, 26) X(CollectionState, 27) X(AllianceName, 30) \
  X(MonsterBossInvadeName, 33) X(MonsterBossInvadeNameRally, 34) X(LODCastleLeader, 43) \
  X(LODCastleRember, 51) X(Expression, 53) X(ExpressionBubble, 54) \
  X(IntelligenceBubble, 55) X(CaveBubble, 56) X(BountyBubble, 57) \
  X(AllianceSmallName, 58) X(LodCommonIconStatic, 60) X(BountyBubbleItemMonster, 64) \
  X(CityMonsterBubble, 65) X(TowerMonsterName, 66) X(OwnDamage, 101) \
  X(EnemyDamage, 103) X(BattleSkill, 104) X(EnemyHeroSkillDamage, 105) \
  X(OwnHeroSkillDamage, 106) X(Buff, 107) X(DeBuff, 108) \
  X(OwnTreatment, 109) X(Pinch, 110) X(EnemySoldierSkillDamage, 112) \
  X(InHomeHeadHp, 121) X(CommonTextBubble, 122) X(TowerDamage, 125) \
  X(SelectCommonMarch, 200) X(SelectMapBuild, 201) X(SelectMine, 202) \
  X(SelectSpace, 203) X(SelectMoveCityModel, 204) X(SelectCityModel, 205) \
  X(SelectAllianceBuilding, 206) X(SelectAllianceRes, 207) X(SelectAllianceTrap, 208) \
  X(SelectCityFlag, 209) X(CityFlagName, 210) X(SelectBuildCommonBuilding, 211) \
  X(WormVortexName, 212) X(BiohazardRiotMonsterName, 213) X(MarchEscortName, 215) \
  X(LeagueDuelName, 216) X(LeagueDuelBuildSelect, 217) X(LeagueDuelDropName, 218) \
  X(LeagueDuelDropSelect, 219) X(MapSimpleObjName, 220) X(LeagueDuelPop, 241) \
  X(BattleArmyHpInfo, 300) X(MapBattleInfo, 301) X(MapBattleBuildInfo, 302) \
  X(MapBattleInfoSequence, 303) X(BountyMirrorPVPTips, 400) X(BountyMirrorPVPDialogue, 401) \
  X(BountyAlliancHelpDone, 402) X(AllianceTrap, 403) X(CommonDialog, 404) \
  X(SingleKillSteak, 1100) X(SingleOwnDamage, 1101) X(SingleEnemyDamage, 1103) \
  X(SingleEnemySkillDamage, 1105) X(SingleOwnSkillDamage, 1106) X(SingleBuff, 1107) \
  X(SingleDeBuff, 1108) X(SingleOwnTreatment, 1109) X(SingleOwnShield, 1112) \
  X(SingleExtraDamage, 1113) X(SingleImageFont, 1114) X(HBattle_Normal_Damage, 1201) \
  X(HBattle_Add_Unit, 1202) X(HBattle_Mecha_Damage, 1203) X(Story_HeadName, 2000) \
  X(Story_HeadHp, 2001) X(Story_OwnDamage, 2002) X(Story_EnemyDamage, 2003) \
  X(Story_OwnSkillDamage, 2004) X(Story_EnemySkillDamage, 2005) X(Story_BuildHead, 2006)
// clang-format on

enum class EHeadUIType : int32_t {
// Turns X(HeadHp, 8) into "HeadHp = 8,". It is undefined right after use, so that the source file
// can give the same name another meaning.
#define HEAD_UI_TYPE(name, value) name = value,
  HEAD_UI_TYPES(HEAD_UI_TYPE)
#undef HEAD_UI_TYPE
};

// The number, for one that has no name.
std::string NameOf(EHeadUIType type);

}  // namespace SlgGame
