#pragma once
// Commands that show fights, skills and buffs. With `CareLod` they do nothing beyond view level 2.
#include <vector>

#include "army/commands/ArmyCommandBase.h"

namespace ECS::Zarn {

enum class ECmdBuffStatus : int32_t { None, Add, Update, Remove, Clear };

struct CmdArmySkill : ArmyCommand<CmdArmySkill> {
  std::string ToDebug() const override;
  void OnExecute(Entity army, Units units) override;

  int64_t unitId = 0;
  std::string skillId;
  int64_t TargetArmyId = 0;
  std::vector<int64_t> TargetArmysId;  // the main target first
  bool isHero = false;
  host::Color CampColor = kNoColor;
  bool InterruptCurSkill = true;
  float SkillWarningRatio = 1;
  int32_t CustomId = 0, SceneEffectID = 0;
  float RandomTimeRange = 0;  // all units but the first start up to this late
  std::string MultiTargetRes;
  int32_t SkillEffectType = 0;      // 1: MultiTargetRes on each target; 2: bounce; 4: aim amid the targets
  bool MultipleTrajectory = false;  // every unit aims at every target
  bool CareLod = false, IsCannon = false, IgnoreRotation = false;
};

struct CmdArmyFight : ArmyCommand<CmdArmyFight> {
  std::string ToDebug() const override;
  void OnExecute(Entity army, Units units) override;

  int64_t targetId = 0;
  EArmy targetType = EArmy::End;
  std::vector<Vec3> buildSize;
  Vec3 position{0};
  Quat rotation = kNoRotation;
  bool isLocalArmy = false;
  int32_t CityMainHeroId = 0;
};

struct CmdArmyLeaveFight : ArmyCommand<CmdArmyLeaveFight> {
  void OnExecute(Entity army, Units units) override;
};

// Cast on the army itself, beside whatever its units do.
struct CmdArmySubSkill : ArmyCommand<CmdArmySubSkill> {
  void OnExecute(Entity army, Units units) override;

  std::string skillId;
  bool CareLod = false;
};

struct CmdArmyPassiveSkill : ArmyCommand<CmdArmyPassiveSkill> {
  std::string ToDebug() const override;
  void OnExecute(Entity army, Units units) override;

  int64_t unitId = 0;
  std::string skillAsset, targetEffectAsset;  // from each own unit; on each target
  bool MultipleTrajectory = false;
  std::vector<int64_t> TargetArmysId;
  bool CareLod = false, SkipSkillPlay = false;
};

struct CmdPlaySkillAsset : ArmyCommand<CmdPlaySkillAsset> {
  std::string ToDebug() const override { return "CmdPlaySkillAsset"; }
  void OnExecute(Entity army, Units units) override;

  int64_t TargetArmyId = 0;
  bool CareLod = false;
  std::string SkillAsset;
};

struct CmdStopSkill : ArmyCommand<CmdStopSkill> {
  std::string ToDebug() const override { return "CmdStopSkill"; }
  void OnExecute(Entity army, Units units) override;
};

struct CmdArmyBuff : ArmyCommand<CmdArmyBuff> {
  std::string ToDebug() const override;
  void OnExecute(Entity army, Units units) override;

  int64_t Value = 0;  // the custom id by which it is stopped
  ECmdBuffStatus Status = ECmdBuffStatus::None;
  std::string SkillName;
  int64_t CasterArmyId = 0, CasterUnitId = 0, CastTimes = 0;
  int32_t BuffSceneEffect = 0;
  int64_t SubUnitId = 0, BuffLayerIndex = 0;
};

}  // namespace ECS::Zarn
