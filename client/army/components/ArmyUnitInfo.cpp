/*
 * Turns unit configs into the slots that an army or a matrix is built from, and gives both kinds
 * of slot an order. The slot for a layout is made by the general one and then corrected, so a
 * field added there reaches both. A matrix slot is checked first, as its position comes in as a
 * plain number.
 */
#include "army/components/ArmyUnitInfo.h"

#include "army/data/ArmyMatrixParams.h"
#include "army/data/BattleConst.h"
#include "army/data/UnitConfig.h"
#include "army/data/UnitInfo.h"
#include "engine/core/D.h"

namespace ECS::Zarn {
namespace {

// Subtracts in 64 bits and clamps, so the sign stays right for far values: INT32_MIN minus 1 gives
// INT32_MIN, where 32 bits would overflow.
int32_t Difference(int32_t a, int32_t b) { return int32_t(std::clamp<int64_t>(int64_t(a) - b, INT32_MIN, INT32_MAX)); }

}  // namespace

ArmyUnitInfo ArmyUnitInfo::Create(const UnitInfo& info, EFormationPosition formationPosition, int32_t num, bool enableShadowCast,
                                  bool enableFakeShadow, bool isSubUnit, int32_t subIndex, bool unitDeath, float dynamicScale) {
  // A layer below 1 counts as not set and becomes the unit layer. The scale is a product of three
  // factors, so a zero in one of them makes the unit vanish.
  return {.Count = num,
          .UnitId = info.unitId,
          .UnitConfig = UnitConfigCache::GetOrAddUnitConfig(info),
          .FormationPosition = formationPosition,
          .ResName = info.prefabName,
          .Res_SkinLeg = info.prefabName_SkinLeg,
          .Res_LeftHandle = info.prefabName_LeftHandle,
          .Res_LeftHandleBind = info.prefabName_LeftHandleBind,
          .Res_RightHand = info.prefabName_RightHand,
          .Res_RightHandBind = info.prefabName_RightHandBind,
          .Res_JianPao = FixedString32(info.prefabName_JianPao).View(),
          .Res_JianPaoBind = info.prefabName_JianPaoBind,
          .jianPaoOffset = info.jianPaoOffset,
          .MonsterSteppingOnModel = info.MonsterSteppingOnModel,
          .Layer = info.layer < 1 ? BattleLayer::Unit : info.layer,
          .EnableShadowCast = enableShadowCast,
          .EnableFakeShadow = enableFakeShadow,
          .Scale = info.scale * dynamicScale * info.marchScale,
          .AspectRatio = info.AspectRatio,
          .DynamicScaleRatio = info.dynamicScaleRatio,
          .BaseDistance = info.baseDistance,
          .MaxDistance = info.maxDistance,
          .HeightOffset = info.HeightOffset,
          .BattleHeightOffset = info.BattleHeightOffset,
          .UnitMarchHeightOffset = info.unitMarchHeightOffset,
          .MoveSpeed = info.moveSpeed,
          .SortPriority = info.sortPriority,
          .IsSubUnit = isSubUnit,
          .SubIndex = subIndex,
          .FormationType = info.formationType,
          .FightDistance = info.fightDistance,
          .UnitLevel = info.unitLevel,
          .UnitDeath = unitDeath,
          .UnitLayout = info.unitLayout,
          .UnitBattleWidth = info.unitBattleWidth,
          .UnitBattleHeight = info.unitBattleHeight,
          .UnitMarchWidth = info.unitMarchLayoutWidth,
          .UnitMarchHeight = info.unitMarchLayoutHeight,
          .IsActive = true,
          .TrailResIndex = info.trailResIndex,
          .EnableHittedMotion = info.EnableHittedMotion,
          .FakeShadowSize = info.fakeShadowSize};
}

ArmyUnitInfo ArmyUnitInfo::Create(const UnitInfo& info, int32_t layoutIndex, int32_t showNum, int32_t totalCount,
                                  bool enableShadowCast, bool isSubUnit, int32_t subIndex, bool unitDeath, float dynamicScale) {
  ArmyUnitInfo slot =
      Create(info, info.formationPosition, showNum, false, enableShadowCast, isSubUnit, subIndex, unitDeath, dynamicScale);
  // Replaces the scale to leave out the march factor: with scale 2, dynamic scale 1.5 and march
  // scale 0.5, the general slot has 1.5 and this one 3.
  slot.Scale = info.scale * dynamicScale;
  slot.UnitLayoutIndex = layoutIndex;
  slot.totalLayoutCount = totalCount;
  return slot;
}

// Lower priority comes first, then the smaller count. Different units can compare as 0, so their
// order then depends on the sort.
int32_t ArmyUnitInfo::CompareTo(const ArmyUnitInfo& other) const {
  return SortPriority != other.SortPriority ? Difference(SortPriority, other.SortPriority) : Difference(Count, other.Count);
}

ArmyMatrixUnitInfo ArmyMatrixUnitInfo::Create(const ArmyMatrixUnitCreateInfo& info) {
  auto position = EFormationPosition(info.FormationPositionId);
  // The check relies on Near1 and Cannon being the first and last valid positions; a new one has
  // to go between them.
  if (position < EFormationPosition::Near1 || position > EFormationPosition::Cannon) {
    VlkGame::D::Error("FormationPositionId {0} is invalid", info.FormationPositionId);
    // The caller gets a default slot and no other sign of failure than the log.
    return {};
  }
  return {info.UnitId, info.Count, position, info.ResName, info.Layer, info.Scale, info.UnitOffsetY};
}

// Orders by position, then count, then unit id, so 0 means that these three are equal, whatever
// the other fields hold.
int32_t ArmyMatrixUnitInfo::CompareTo(const ArmyMatrixUnitInfo& other) const {
  if (FormationPosition != other.FormationPosition) return Difference(int32_t(FormationPosition), int32_t(other.FormationPosition));
  return Count != other.Count ? Difference(Count, other.Count) : Difference(UnitId, other.UnitId);
}

}  // namespace ECS::Zarn
