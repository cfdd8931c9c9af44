/*
 * Declares the small builders as structs with static methods alone, so there is no state to set up
 * and no order between the calls. Each method takes the map object first and then whatever the
 * object can't tell by itself, such as a colour, a target or a flag. The return type names the
 * command that gets filled.
 */
#pragma once
// The builders that only copy a few things from a map object. Each gives a filled command to post, or none for an object
// that it doesn't serve.
#include "army/commands/FightCommands.h"
#include "army/commands/LifeCommands.h"
#include "army/commands/LookCommands.h"
#include "army/commands/MoveCommands.h"

namespace SlgGame {

// Forward declarations are enough, as the objects appear here only as pointers; the source file
// includes the full classes that it needs.
class MapObjBase;
class MapTeam;
class ObjectDataBase;

struct CmdArmyAlertCenter {
  static ECS::Zarn::CmdArmyAlert* AlertArmyCmd(MapObjBase* obj, int64_t targetId);
};

// Accepts any ObjectDataBase; one of an unsupported class still gets a command, with the default
// colour.
struct CmdArmyCampColorCenter {
  static ECS::Zarn::CmdArmyCampColor* CampColorArmyCmd(ObjectDataBase* obj);
};

// Null unless the object is a MapSingle.
struct CmdArmyChangeCenter {
  static ECS::Zarn::CmdArmyChange* ChangeArmyCmd(MapObjBase* obj);
};

struct CmdArmyColorCenter {
  static ECS::Zarn::CmdArmyColor* ColorArmyCmd(MapObjBase* obj, const host::Color& color);
};

struct CmdArmyDeathCenter {
  static ECS::Zarn::CmdArmyDeath* DeathArmyCmd(MapObjBase* obj, bool heroPlayDie, bool /*deathing*/);
};

struct CmdArmyDestroyCenter {
  static ECS::Zarn::CmdArmyDestroy* DestroyArmyCmd(MapObjBase* obj, bool isDestroy);
};

struct CmdArmyEnterCityCenter {
  static ECS::Zarn::CmdArmyEnterCity* EnterCityArmyCmd(MapObjBase* obj);
};

struct CmdArmyJoinCenter {
  static ECS::Zarn::CmdArmyJoin* JoinArmyCmd(MapObjBase* obj, int64_t joinId);
};

struct CmdArmyLeaveFightCenter {
  static ECS::Zarn::CmdArmyLeaveFight* LeaveFightCmd(MapObjBase* obj);
};

// Null unless the object is a MapSingle or a MapAllianceTrap.
struct CmdArmyNormalCenter {
  static ECS::Zarn::CmdArmyNormal* NormalArmyCmd(MapObjBase* obj, const std::string& idle, bool forceStay, bool cleanCityInfo);
};

struct CmdArmyPathMoveCenter {
  static ECS::Zarn::CmdArmyPathMove* PathMoveArmyCmd(MapObjBase* obj, int64_t buildId, int32_t pathId, bool isReverse,
                                                     bool isVisible);
};

// Null unless the object is a MapSingle.
struct CmdArmyReliveCenter {
  static ECS::Zarn::CmdArmyRelive* ReliveArmyCmd(MapObjBase* obj, bool isDirectlyRelive);
};

struct CmdArmyRimColorCenter {
  static ECS::Zarn::CmdArmyRimColor* RimColorArmyCmd(MapObjBase* obj, bool isShow);
};

// Gives two kinds of command: one sets position and rotation together, the other only turns the
// object.
struct CmdArmySetPosCenter {
  static ECS::Zarn::CmdArmySetPos* ArmySetPosCmd(MapObjBase* obj, const host::Vec3& pos, const host::Quat& rot);
  static ECS::Zarn::CmdArmyRotate* ArmySetRotateCmd(MapObjBase* obj, const host::Quat& rot, bool careCenter, float addSpeed);
};

// The list is passed by pointer so that null can mean there is nothing to change.
struct CmdArmyUnitChangeCenter {
  static ECS::Zarn::CmdArmyUnitChange* UnitChangeArmyCmd(MapTeam* obj, const std::vector<ECS::Zarn::UnitInfoEx>* unitInfos);
};

struct CmdGameEntityDestroyCenter {
  static ECS::Zarn::CmdGameEntityDestroy* GameEntityDestroyCmd(ObjectDataBase* obj);
};

}  // namespace SlgGame
