#pragma once
// The builders of commands for fights, skills and buffs.
#include "army/commands/FightCommands.h"
#include "army/commands/MarchCommands.h"
#include "army/commands/MoveCommands.h"

namespace SlgGame {

class MapBuildBattle;
class MapCityBuilding;
class MapCityMapObj;
class MapMarchBattle;
class MapObjBase;

struct CmdArmyFightCenter {
  using Cmd = ECS::Zarn::CmdArmyFight;
  // By its kind; none where its class doesn't fit that.
  static Cmd* FightArmyCmd(MapObjBase* obj, int32_t cityMainHeroId);
  static Cmd* FightArmyCmd(MapBuildBattle* obj, int32_t /*cityMainHeroId*/);
  static Cmd* FightArmyCmd(MapMarchBattle* obj, int32_t /*cityMainHeroId*/);
  static Cmd* FightArmyCmd(MapCityBuilding* obj, int32_t cityMainHeroId);
  static Cmd* FightArmyCmd(MapCityMapObj* obj, int32_t cityMainHeroId);
  static ECS::Zarn::CmdStopSkill* StopSkill(MapObjBase* obj);
};

struct CmdArmyGluingCenter {
  // Only for a MapTeam.
  static ECS::Zarn::CmdArmyGluing* GluingArmyCmd(MapObjBase* obj);
};

struct CmdArmySkillCenter {
  // These two give none without a name.
  static ECS::Zarn::CmdArmySkill* SkillArmyCmd(MapObjBase* obj, int64_t unitId, std::string_view skillId, int64_t targetArmyId,
                                               bool isBreak, const host::Color& relationColor, int32_t customId,
                                               int32_t sceneEffect, std::span<const int64_t> targetArmyIds, float atkRandomTime);
  static ECS::Zarn::CmdArmySubSkill* SubSkillArmyCmd(MapObjBase* obj, const std::string& skillId);
  static ECS::Zarn::CmdArmyMarchSkill* MarchSkill(MapObjBase* obj);
  static ECS::Zarn::CmdPlaySkillAsset* PlaySkillAsset(MapObjBase* obj);
  static ECS::Zarn::CmdArmyPassiveSkill* ArmyPassiveSkillCmd(MapObjBase* obj, int64_t unitId, const std::string& skillAsset,
                                                             const std::string& targetEffectAsset,
                                                             std::span<const int64_t> targetArmyIds, bool careLod);
};

struct CmdArmyBuffCenter {
  // For a MapTeam or a MapBuildBattle. `param` is the server's, and may end early: something, the buff's id, its value,
  // the caster's army and unit, and how often it is cast. None for a buff that has no looks.
  static ECS::Zarn::CmdArmyBuff* BuffArmyCmd(MapObjBase* obj, ECS::Zarn::ECmdBuffStatus status, std::span<const int32_t> param);
  static ECS::Zarn::CmdArmyBuff* ClearBuffArmyCmd(MapObjBase* obj);
};

}  // namespace SlgGame
