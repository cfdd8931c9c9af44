#pragma once
// What armies and matrices are to show. CCreateArmyUnits asks for units to be made from these buffers.
#include "army/data/ArmyEnums.h"

namespace ECS::Zarn {

struct ArmyMatrixUnitCreateInfo;
struct BlobUnitConfig;
struct UnitInfo;

// A kind of unit of an army; in a battle army, one slot.
struct ArmyUnitInfo {
  static constexpr int kInlineCapacity = 0;
  static ArmyUnitInfo Create(const UnitInfo& info, EFormationPosition formationPosition, int32_t num, bool enableShadowCast,
                             bool enableFakeShadow, bool isSubUnit = false, int32_t subIndex = -1, bool unitDeath = false,
                             float dynamicScale = 1);
  // For a slot. Its shadow is always a fake one.
  static ArmyUnitInfo Create(const UnitInfo& info, int32_t layoutIndex, int32_t showNum, int32_t totalCount, bool enableShadowCast,
                             bool isSubUnit, int32_t subIndex, bool unitDeath, float dynamicScale);

  bool IsHero() const { return Zarn::IsHero(FormationPosition); }
  bool IsSoldier() const { return Zarn::IsSoldier(FormationPosition); }
  // By SortPriority, then by Count.
  int32_t CompareTo(const ArmyUnitInfo& other) const;

  int32_t Count = 0;
  int64_t UnitId = 0;
  Blob<BlobUnitConfig> UnitConfig;
  EFormationPosition FormationPosition{};
  FixedString64 ResName, Res_SkinLeg;
  FixedString64 Res_LeftHandle;
  FixedString32 Res_LeftHandleBind;
  FixedString64 Res_RightHand;
  FixedString32 Res_RightHandBind;
  FixedString64 Res_JianPao;
  FixedString32 Res_JianPaoBind;
  Vec3 jianPaoOffset{0};
  FixedString32 MonsterSteppingOnModel;
  int32_t Layer = 0;
  bool EnableShadowCast = false, EnableFakeShadow = false;
  float Scale = 0, AspectRatio = 0;
  float DynamicScaleRatio = 0, BaseDistance = 0, MaxDistance = 0;
  float HeightOffset = 0, BattleHeightOffset = 0, UnitMarchHeightOffset = 0;
  float MoveSpeed = 0;
  int32_t ShowCount = 0;  // models; the layout finds it
  int32_t SortPriority = 0;
  bool IsSubUnit = false;
  int32_t SubIndex = 0;
  EFormationType FormationType{};
  float FightDistance = 0;
  int32_t UnitLevel = 0;
  bool UnitDeath = false;
  EUnitLayout UnitLayout{};
  float UnitBattleWidth = 0, UnitBattleHeight = 0, UnitMarchWidth = 0, UnitMarchHeight = 0;
  int32_t UnitLayoutIndex = 0, totalLayoutCount = 0;
  bool IsActive = false;
  int32_t TrailResIndex = 0;
  bool EnableHittedMotion = false;
  float FakeShadowSize = 0;
};

struct ArmyMatrixUnitInfo {
  static constexpr int kInlineCapacity = 0;
  // Empty, with a line in the log, for a position that there isn't.
  static ArmyMatrixUnitInfo Create(const ArmyMatrixUnitCreateInfo& info);
  // By FormationPosition, Count and UnitId.
  int32_t CompareTo(const ArmyMatrixUnitInfo& other) const;

  int32_t UnitId = 0, Count = 0;
  EFormationPosition FormationPosition{};
  FixedString64 ResName;
  int32_t Layer = 0;
  float Scale = 0, UnitOffsetY = 0;
};

}  // namespace ECS::Zarn
