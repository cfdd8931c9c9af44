#pragma once
// Commands for the mechas and the cannon of a march, and for what hangs on units. Those for mechas and cannon do nothing
// beyond view level 2, unless they have a `CareLod` that is false.
#include <vector>

#include "army/commands/ArmyCommandBase.h"
#include "army/data/UnitConfig.h"
#include "ecs/helper/EntityHelper.h"

namespace host {
class Transform;
}

namespace ECS::Zarn {

enum class EMarchSkillCastType : int32_t { None, OnleyCannon, IgnoreCannon, All, Mecha_First, Mecha_Second };

struct CmdArmyMarchSkill : ArmyCommand<CmdArmyMarchSkill> {
  std::string ToDebug() const override { return "CmdArmyMarchSkill"; }
  void OnExecute(Entity army, Units units) override;

  int64_t TargetArmyId = 0;
  bool CareLod = false;
  EMarchSkillCastType CastType = EMarchSkillCastType::None;  // the soldiers cast with the second mecha
};

struct CmdArmyMarchMechaDrop : ArmyCommand<CmdArmyMarchMechaDrop> {
  static BlobUnitConfig::Skill HeightDropSkillAsset, LowDropSkillAsset;

  std::string ToDebug() const override { return "CmdArmyMarchMechaDrop"; }
  void OnExecute(Entity army, Units units) override;

  bool PlayHeightOrLow = false, CareLod = false;
  EFormationPosition FormationPosition = EFormationPosition::None;  // none: both
};

struct CmdArmyMarchMechaPlaneVisible : ArmyCommand<CmdArmyMarchMechaPlaneVisible> {
  std::string ToDebug() const override { return "CmdArmyMarchMechaPlaneVisible"; }
  void OnExecute(Entity army, Units units) override;

  bool VisibleValue = false;
  EFormationPosition FormationPosition = EFormationPosition::None;  // none: both
};

// The first mecha steps to the left, the second to the right.
struct CmdArmyMarchSecondMeachMoveBattlePos : ArmyCommand<CmdArmyMarchSecondMeachMoveBattlePos> {
  std::string ToDebug() const override { return "CmdArmyMarchSecondMeachMoveBattlePos"; }
  void OnExecute(Entity army, Units units) override;

  float MoveDistance_First = 0, MoveDistance_Second = 0, MoveTime = 0;
};

struct CmdArmyMarchCannonVisible : ArmyCommand<CmdArmyMarchCannonVisible> {
  std::string ToDebug() const override { return "CmdArmyMarchCannonVisible"; }
  void OnExecute(Entity army, Units units) override;

  bool VisibleValue = false;
};

// A scene object follows a bone of the first unit with that id.
struct CmdAttachArmyBone : ArmyCommand<CmdAttachArmyBone> {
  std::string ToDebug() const override;
  void OnExecute(Entity army, Units units) override;

  int32_t AttachTargetUnitId = 0;
  std::string AttachTargetBoneName;
  Ref<host::Transform> Transform;
  Vec3 LocalPosition{0};
  Quat LocalRotation = kNoRotation;
  float LocalScale = 1;
  bool ApplyRotation = false, ApplyScale = false, AttachOnce = false;
};

// Hides what hangs on the units; nothing is removed.
struct CmdArmyRemoveAttach : ArmyCommand<CmdArmyRemoveAttach> {
  std::string ToDebug() const override { return "CmdArmyRemoveAttach"; }
  void OnExecute(Entity army, Units units) override;
};

// Plays every effect on every unit.
struct CmdMonsterAttachmentLinkEffect : ArmyCommand<CmdMonsterAttachmentLinkEffect> {
  std::string ToDebug() const override { return "CmdMonsterAttachmentLinkEffect"; }
  void OnExecute(Entity army, Units units) override;

  std::vector<EntityHelper::PlayEffectParams> EffectParamsList;
};

}  // namespace ECS::Zarn
