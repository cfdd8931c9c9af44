/*
 * Fixes where things sit on the map, how high flat markers lie, what a tap has hit and which bits
 * select levels and scenery. The tap numbers follow a pattern from Hero to Rally: an alliance's is
 * the player's own plus 110 and another's is plus 120, so a castle is 12, 122 or 132. The pattern
 * ends there, since 126 is a flag and 136 a business.
 */
#pragma once
#include "worldmap/scene/Const.h"

namespace SlgGame {

// Places, heights and masks of the things on the map.
struct MapConst {
  // InvalidPos repeats the scene's own constant, so a position marked by either name compares
  // equal to the other.
  static constexpr host::Vec3 InvalidPos = Velkin::BigSceneFx::Const::InvalidPos, InnerCityPos{0, 800, 0};
  static constexpr host::Quat InnerCityRotate{1, 0, 0, 0};
  // The height 0.1 is written again as ColliderRing_H_Offset below; change both together.
  static constexpr host::Vec3 ColliderRing_LocalPos{0, 0.1f, 0};
  static constexpr host::Vec3 DefaultHomeGroundOffset{0}, DefaultHomeGridOffset{0}, DefaultBuildingOffset{0},
      DefaultBulildingSinkOffset{0}, DefaultBuildingBottomOffset{0};
  static constexpr float DefaultBuildingFloatOffsetMin = 0.007f, DefaultBuildingFloatOffsetMax = 0.015f,
                         DefaultBuildingFloatDuration = 0.8f;
  static constexpr int32_t MonsterCityKeeperBirthRadius = 10;

  // What a tap has hit.
  static constexpr int32_t ClickType_MyHero = 10, ClickType_MyArmy = 11, ClickType_MyCastle = 12, ClickType_MyScout = 13,
                           ClickType_MyAssemble = 14, ClickType_MyRally = 15, ClickType_MyBusiness = 16,
                           ClickType_MyReinforcements = 16, ClickType_Lighthouse = 56, ClickType_Goods = 57, ClickType_Fishing = 58,
                           ClickType_Treasure = 59, ClickType_Archeology = 60, ClickType_Flying = 64, ClickType_ExploreIcon = 65,
                           ClickType_RemainBox = 66, ClickType_Relic = 67, ClickType_Rescue = 68, ClickType_Cave = 69,
                           ClickType_BarbarianCamp = 70, ClickType_BarbarianFortress = 71, ClickType_CityBuilding = 80,
                           ClickType_City = 89, ClickType_CityFlag = 91, ClickType_Village = 90, ClickType_AllianceHero = 120,
                           ClickType_AllianceArmy = 121, ClickType_AllianceCastle = 122, ClickType_AllianceScout = 123,
                           ClickType_AllianceAssemble = 124, ClickType_AllianceRally = 125, ClickType_AllianceFlag = 126,
                           ClickType_AllianceRes = 127, ClickType_AllianceMapRes = 128, ClickType_OtherHero = 130,
                           ClickType_OtherArmy = 131, ClickType_OtherCastle = 132, ClickType_OtherScout = 133,
                           ClickType_OtherAssemble = 134, ClickType_OtherRally = 135, ClickType_OtherBusiness = 136,
                           ClickType_OtherReinforcements = 137, ClickType_Npc = 100, ClickType_ResMine = 101,
                           ClickType_Monster = 102, ClickType_HomeBuilding = 103, ClickType_AltarSceneModel = 104,
                           ClickType_Drop = 105, ClickType_HomeAI = 106, ClickType_Bounty = 107, ClickType_TreasureRelic = 108,
                           ClickType_LeagueDuelBuild = 109, ClickType_LeagueDuelDrop = 110, ClickType_CreateSeat = 141;

  static constexpr int32_t MAPLOD1_HOME = 1, MAPLOD2_FIGHT = 2, MAPLOD3_MAP3D = 3, MAPLOD4_MAP2D = 4;
  static constexpr bool isUseInnerCityPos = true, MapWithHeight = true;
  static constexpr int32_t InnerCityBuildingScale = 2;
  // The line for moving an army lies at 0.05, above march lines and city borders at 0.01, which
  // share one height.
  static constexpr float MapCityBorder_H_Offset = 0.01f, MoveArmyLine_H_Offset = 0.05f, MarchLine_H_Offset = 0.01f,
                         ColliderRing_H_Offset = 0.1f, CastleColliderRingRadius = 0.8f;
  // Plain numbers, not bits: 1 | 2 would read as ServerRemoved. Compare them with ==.
  static constexpr int32_t Object_HideReason_ClientViewportCulling = 1, Object_HideReason_ServerViewportNotContain = 2,
                           Object_HideReason_ServerRemoved = 3, Object_HideReason_ClientClear = 4;
  // 62 is bits 1 to 5, and 126 adds bit 6 (62 + 64). Bit 0 is clear in both.
  static constexpr uint32_t DefalutMapObjViewLodMask = 62, VIEWLODMASK_NPC = 126;
  // The last two are sums written out by hand: 129 + 32 is 161, and 161 + 64 is 225. A changed bit
  // must be carried into them.
  static constexpr uint32_t SceneResType_Filter_Default = 129, SceneResType_Filter_Tree = 32, SceneResType_Filter_Grass = 64,
                            SceneResType_Filter_Default_Tree = 161, SceneResType_Filter_Default_Tree_Grass = 225;
  // Bits again: 1 | 2 is 3, both effects at once.
  static constexpr uint32_t OverrideEffectMask_Falling = 1, OverrideEffectMask_Fire = 2, OverrideEffectMask_Fall_Fire = 3;
};

}  // namespace SlgGame
