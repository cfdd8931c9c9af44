#pragma once
// An army is one entity, whose translation is the origin of its formation. Its units and its icon are its children.
#include "army/data/ArmyEnums.h"

namespace ECS::Zarn {

struct BlobCityConfig;
struct BlobUnitConfig;

struct CArmy {
  bool IsIgnoreHeight() const { return IgnoreHeightFlags != 0; }
  bool ToCity() const {
    return MoveState == EArmyInOutBuildingState::InBuilding || MoveState == EArmyInOutBuildingState::OutAndInBuilding;
  }
  bool FromCity() const {
    return MoveState == EArmyInOutBuildingState::OutBuilding || MoveState == EArmyInOutBuildingState::OutAndInBuilding;
  }
  int32_t GetRowCount() const { return State == EArmyState::Fight ? FightRowCount : IdleRowCount; }
  const BoundingSphere& GetBoundingSphere() const {
    return State == EArmyState::Fight ? FightBounding : State == EArmyState::Move ? MoveBounding : StandBounding;
  }
  FixedString32 GetDefaultClipName() const;
  void EntityFields(EntityVisitor visit) {
    visit(Icon);
    visit(MoveEffect);
    visit(TargetArmy);
  }

  int64_t Id = 0;  // of its map object
  int32_t Version = 0;
  EArmy ArmyType{};
  Entity Icon, MoveEffect;
  bool IsRally = false, IsLocalArmy = false;
  Vec3 BirthPosition{0};
  float Radius = 0;
  float Scale = 0, FormationScale = 0, ArmyEffectScale = 0, SingleEffectScale = 0, BulletSpeedScale = 0;
  int32_t EffectLayer = 0;                                    // below 1 it is BattleLayer::Effect
  BoundingSphere StandBounding, MoveBounding, FightBounding;  // of its formations, in its own frame
  int32_t IdleRowCount = 0, FightRowCount = 0;
  int32_t PickPriority = 0;
  EArmyState State{};
  EArmyInOutBuildingState MoveState{};
  bool InFighting = false;  // while it marches
  int32_t MoveVersion = 0;  // of the last move command
  float MoveSpeed = 0;
  Entity TargetArmy;  // of a building, its defenders
  Vec3 TargetPosition{0};
  int32_t IgnoreHeightFlags = 0;  // EIgnoreHeightMask
  bool IgnoreRotation = false;
  Blob<BlobCityConfig> BirthCityConfig, TargetCityConfig;
  host::Color CampColor = kNoColor;
  int32_t MaxColumn = 0;
  bool DisableTransArmyOrigin = false;  // its origin stays when its units are made
  int64_t CityId = 0;
  bool DeathStay = false;           // its dead stay on the ground
  bool SmoothRotate = false;        // of its scene object
  FixedString32 IdleAnim, RunAnim;  // in place of the usual clips
  bool IsMoveReverse = false, IsTooFarInFighting = false, IsArmyOriginTransed = false;
  bool DisableUnitGlobalScale = false, IsArmyBounce = false, IsSelfArmy = false;
  bool DontEnterFightFormation = false, UseMonsterRot = false;
  bool NeedChangePlaySpeed = false;  // it follows the speed of a replay
  bool IsBattleArmy = false;         // it has one ArmyUnitInfo for each slot
  int32_t GridWidth = 0, GridHeight = 0;
  bool AutoPatrol = false;
  // What lies on the ground under a monster.
  bool BaseDecorationFollow = false, BaseDecoration = false;
  float BaseDecorationRotation = 0;  // degrees
  bool IgnoreLowQualityDecoration = false;
  int32_t LogicFlags = 0;  // EArmyLogicFlags
};

struct CArmyUnit {
  int32_t GetRowIndex(EArmyState armyState) const { return (armyState == EArmyState::Fight ? FightIndex : IdleIndex).y; }
  const Vec3& GetOffset(EArmyState armyState) const {
    return armyState == EArmyState::Fight ? FightOffset : armyState == EArmyState::Move ? MoveOffset : StandOffset;
  }
  // For sprints and shifts, which keep the order of the march in a fight.
  const Vec3& GetOffet(EActorOffset offset) const {
    return offset == EActorOffset::Move || offset == EActorOffset::Fight ? MoveOffset : StandOffset;
  }
  bool IsHero() const { return Zarn::IsHero(FormationPosition); }
  bool IsSoldier() const { return Zarn::IsSoldier(FormationPosition); }
  void EntityFields(EntityVisitor visit) {
    visit(Army);
    visit(Unit);
    visit(PlaneEntity);
    visit(PlaneEntity_Right);
  }

  Entity Army, Unit;
  Entity PlaneEntity, PlaneEntity_Right;  // that carry a marching mecha
  int64_t UnitId = 0;
  EFormationPosition FormationPosition{};
  float MoveSpeed = 0;
  Blob<BlobUnitConfig> Config;
  Vec3 StandOffset{0}, MoveOffset{0}, FightOffset{0};  // from the army's origin, in its frame
  bool EnableSurround = false, EnableHittedMotion = false;
  glm::ivec2 IdleIndex{0}, FightIndex{0};  // column and row
  EFormationType FormationType{};
  float FightDistance = 0;
  int32_t UnitLevel = 0;
  bool IsJoinOther = false, IsSelfArmyUnit = false;
  int32_t Layer = 0;  // of its effects
  int32_t UnitLayoutInddex = 0;
  int32_t LogicFlags = 0;
};

// A building that can be attacked.
struct CBuild {
  // It looks the outline up, so not from a job while the cache may change.
  static CBuild Create(int64_t cfgId, int64_t armyId, const host::Color& campColor, const Vec3& battlePos, const Vec3& bloodPos,
                       const Vec3& basePos, const Quat& baseRot, int64_t siegeId);

  Blob<BlobCityConfig> Config;
  int64_t ArmyId = 0;  // of its defenders
  host::Color CampColor = kNoColor;
  Vec3 BattlePosOffset{0}, BloodPosOffset{0};
  int64_t SiegeId = 0;
  Vec3 SiegeBasePos{0};
  Quat SiegeBaseRot = kNoRotation;
};

}  // namespace ECS::Zarn
