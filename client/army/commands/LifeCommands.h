#pragma once
// Commands that make, re-compose, show, kill, revive and remove armies. Their positions are centres, not origins.
#include <optional>
#include <vector>

#include "army/commands/ArmyCommandBase.h"
#include "army/data/UnitInfo.h"
#include "battle/combat/CDead.h"
#include "host/base/Ref.h"

namespace host {
class Transform;
}
namespace SlgGame {
struct SubUnitInfo;
}

namespace ECS::Zarn {

using SubUnitInfos = std::optional<std::vector<std::shared_ptr<SlgGame::SubUnitInfo>>>;

// An army that is there already stays as it is, unless its city differs.
struct CmdArmyCreate : ArmyCommand<CmdArmyCreate> {
  bool IsCreation() const override { return true; }
  std::string ToDebug() const override;
  void OnExecute(Entity army, Units units) override;

  std::vector<UnitInfoEx> unitInfos;
  std::shared_ptr<UnitInfo> unitInfo;  // of a single unit, or a march's own
  std::vector<std::shared_ptr<UnitInfo>> MechaUnitsInfos;
  Ref<host::Transform> transform;
  EArmy mArmyType = EArmy::End;
  bool IsRally = false;
  Vec3 position{0};
  host::Color color = kNoColor;  // a clear one counts as white
  float radius = 0;
  Quat rotate = kNoRotation;
  Vec3 birthPos{0};
  float scale = 1, scaleRatio = 1;
  EArmyState State = EArmyState::Normal;
  float MoveSpeed = 0;
  EArmyInOutBuildingState armyMoveState = EArmyInOutBuildingState::Normal;
  bool isLocalArmy = false;
  host::Color CampColor = kNoColor;
  bool DisableTransArmyOrigin = false;
  int64_t CityId = 0;
  std::string IconResName;
  bool EnableShadowCast = false, EnableFakeShadow = false, IgnoreHeight = false, CopyWorldTransform = false;
  bool DropAndDestroy = true;
  bool DisableUnitGlobalScale = false, IsSelfArmy = false, IgnoreRotation = false, IgnoreLowQualityDecoration = false;
  float ArmyEffectScale = 1, FormationScale = 1, SingleEffectScale = 1, BulletSpeedScale = 1;
  int32_t EffectLayer = 0;
  bool DontEnterFightFormation = false, UseMonsterRot = false, NeedPlaySpeedChg = false, IsBattleArmy = false, AutoPatrol = false;
  bool BaseDecoration = false, BaseDecorationFollow = false;
  float BaseDecorationRotation = 0;
  int32_t GridWidth = 0, GridHeight = 0;
  // Of a battle army: how large its units are, and the slots that stay empty until CmdArmyAddUnit fills them.
  float UnitEffectScale = 1;
  std::vector<int32_t> EmptySlots;
  int32_t LogicFlags = 0;  // bits, numbered by EArmyLogicFlags
};

struct CmdArmyDestroy : ArmyCommand<CmdArmyDestroy> {
  // Also where there is no such army.
  void TellHotUpdateHalf() const;
  void OnExecute(Entity army, Units units) override;

  bool IsDestroy = true;  // the hot-update half destroys its own object too
};

struct CmdArmyShow : ArmyCommand<CmdArmyShow> {
  std::string ToDebug() const override;
  void OnExecute(Entity army, Units units) override;

  bool isShow = false;
  EArmyInOutBuildingState armyMoveState = EArmyInOutBuildingState::Normal;
  Quat rotation = kNoRotation;
  Vec3 position{0}, birthPos{0};
  Ref<host::Transform> transform;
};

// Another kind of army, with new units.
struct CmdArmyChange : ArmyCommand<CmdArmyChange> {
  std::string ToDebug() const override;
  void OnExecute(Entity army, Units units) override;

  std::vector<UnitInfoEx> unitInfos;
  std::shared_ptr<UnitInfo> unitInfo;
  SubUnitInfos subUnitsInfos;
  EArmy mArmyType = EArmy::Army;
  bool isLocalArmy = false;
  host::Color CampColor = kNoColor;
  bool EnableShadowCast = false;
};

struct CmdArmyUnitChange : ArmyCommand<CmdArmyUnitChange> {
  std::string ToDebug() const override;
  void OnExecute(Entity army, Units units) override;

  std::optional<std::vector<UnitInfoEx>> unitInfos;  // none changes nothing; an empty list empties the army
  bool ForceRefresh = false, EnableDeadAction = false, EnableShadowCast = false;
};

// Fills slots of a battle army again.
struct CmdArmyAddUnit : ArmyCommand<CmdArmyAddUnit> {
  struct Unit {
    void Clear() { *this = {}; }

    std::shared_ptr<UnitInfo> unitInfo;
    int32_t LayoutIndex = 0;
  };

  void AddUnit(int32_t layoutIndex, std::shared_ptr<UnitInfo> unitInfo) {
    mUnitIndexs.push_back({std::move(unitInfo), layoutIndex});
  }
  std::string ToDebug() const override;
  void OnExecute(Entity army, Units units) override;

  std::vector<Unit> mUnitIndexs;
  bool ForceRefresh = false, EnableDeadAction = false;
};

struct CmdArmyUnitNumChange : ArmyCommand<CmdArmyUnitNumChange> {
  struct Unit {
    void Clear() { *this = {}; }

    int64_t UnitId = 0;
    std::shared_ptr<UnitInfo> unitInfo;  // for a kind that the army lacks
    int32_t Count = 0;
  };

  void AddUnit(int64_t unitId, int32_t count, std::shared_ptr<UnitInfo> unitInfo) {
    mUnits.push_back({unitId, std::move(unitInfo), count});
  }
  std::string ToDebug() const override;
  void OnExecute(Entity army, Units units) override;

  std::vector<Unit> mUnits;
  bool ForceRefresh = false, EnableDeadAction = false;
};

// The army comes back as one hero.
struct CmdArmyRelive : ArmyCommand<CmdArmyRelive> {
  std::string ToDebug() const override;
  void OnExecute(Entity army, Units units) override;

  std::shared_ptr<UnitInfo> unitInfo;
  std::vector<std::shared_ptr<UnitInfo>> MechaUnitsInfos;
  bool isLocalArmy = false;
  host::Color CampColor = kNoColor;
  bool EnableShadowCast = false;
  bool IsDirectlyRelive = false;  // without the effect
  SubUnitInfos subUnitsInfos;
};

struct CmdArmyDeath : ArmyCommand<CmdArmyDeath> {
  std::string ToDebug() const override;
  void OnExecute(Entity army, Units units) override;

  EDeadAction Action = EDeadAction::Random;
  bool HeroPlayDie = false;
  Vec3 position{0};
  bool DropAndDestroy = true, Deathing = false;
  int32_t UnitLayoutIndex = -1;  // from 1 on: only this slot dies
};

// The soldiers of some slots die, and the army fights on.
struct CmdArmyUnitDeath : ArmyCommand<CmdArmyUnitDeath> {
  std::string ToDebug() const override;
  void OnExecute(Entity army, Units units) override;

  EDeadAction Action = EDeadAction::Random;
  bool HeroPlayDie = false;
  Vec3 position{0};  // zero: where it is
  bool DropAndDestroy = true, Deathing = false;
  std::vector<int32_t> UnitLayoutIndex;
};

// The soldiers of another army come over; its heroes stay.
struct CmdArmyJoin : ArmyCommand<CmdArmyJoin> {
  std::string ToDebug() const override;
  void OnExecute(Entity army, Units units) override;

  int64_t JoinedId = 0;
};

struct CmdArmyEnterCity : ArmyCommand<CmdArmyEnterCity> {
  std::string ToDebug() const override;
  void OnExecute(Entity army, Units units) override;

  int64_t CityId = 0;
};

}  // namespace ECS::Zarn
