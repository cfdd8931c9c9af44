/*
 * Turns map objects into commands for the army view, mostly by copying the caller's arguments and
 * a few properties of the object. Builders that need a certain kind of object find it with
 * dynamic_cast and return null before a command is taken if the kind doesn't fit. Others return a
 * command with some fields left at their defaults. Posting is left to the caller.
 */
#include "army/builders/CmdArmyCenters.h"

#include "army/builders/CommandFor.h"
#include "worldmap/objects/cities/MapCity.h"
#include "worldmap/objects/cities/MapCityMapObj.h"
#include "worldmap/objects/kinds/alliance/MapAllianceTrap.h"
#include "worldmap/objects/kinds/building/MapBuild.h"
#include "worldmap/objects/kinds/moving/MapTeam.h"

namespace SlgGame {

using namespace ECS::Zarn;

CmdArmyAlert* CmdArmyAlertCenter::AlertArmyCmd(MapObjBase* obj, int64_t targetId) {
  auto* cmd = CommandFor<CmdArmyAlert>(obj);
  cmd->targetArmyId = targetId;
  return cmd;
}

// Takes the wider ObjectDataBase, so it has to find the class that knows the relation. The tests
// are independent, not a chain: if more than one matched, the last would win, and if none does the
// command still goes out with its default colour.
CmdArmyCampColor* CmdArmyCampColorCenter::CampColorArmyCmd(ObjectDataBase* obj) {
  auto* cmd = CommandFor<CmdArmyCampColor>(obj);
  if (auto* single = dynamic_cast<MapSingle*>(obj)) cmd->CampColor = single->RelationColor();
  if (auto* build = dynamic_cast<MapBuild*>(obj)) cmd->CampColor = build->RelationColor();
  // A part of a city takes the colour of its city, not one of its own. Without a city the default
  // stays.
  if (auto* part = dynamic_cast<StrongholdMapObj*>(obj); part && part->MapCity()) cmd->CampColor = part->MapCity()->RelationColor();
  return cmd;
}

CmdArmyChange* CmdArmyChangeCenter::ChangeArmyCmd(MapObjBase* obj) {
  auto* single = dynamic_cast<MapSingle*>(obj);
  if (!single) return nullptr;
  auto* cmd = CommandFor<CmdArmyChange>(obj);
  // Taken from ChangeUnitInfoData, whereas ReliveArmyCmd uses UnitInfo.
  cmd->unitInfo = single->ChangeUnitInfoData();
  cmd->mArmyType = EArmy::SingleUnit;
  cmd->CampColor = obj->RelationColor();
  cmd->isLocalArmy = obj->IsMy();
  return cmd;
}

CmdArmyColor* CmdArmyColorCenter::ColorArmyCmd(MapObjBase* obj, const host::Color& color) {
  auto* cmd = CommandFor<CmdArmyColor>(obj);
  cmd->color = color;
  return cmd;
}

// The last argument is accepted but has no effect on the command.
CmdArmyDeath* CmdArmyDeathCenter::DeathArmyCmd(MapObjBase* obj, bool heroPlayDie, bool) {
  auto* cmd = CommandFor<CmdArmyDeath>(obj);
  cmd->HeroPlayDie = heroPlayDie;
  cmd->position = obj->Position();
  return cmd;
}

CmdArmyDestroy* CmdArmyDestroyCenter::DestroyArmyCmd(MapObjBase* obj, bool isDestroy) {
  auto* cmd = CommandFor<CmdArmyDestroy>(obj);
  cmd->IsDestroy = isDestroy;
  return cmd;
}

CmdArmyEnterCity* CmdArmyEnterCityCenter::EnterCityArmyCmd(MapObjBase* obj) {
  auto* cmd = CommandFor<CmdArmyEnterCity>(obj);
  // Both the class and the object type must fit before the target counts as a city. For other
  // objects CityId keeps its default.
  if (auto* army = dynamic_cast<MapSingle*>(obj); army && obj->ObjType() == eMapObjType::Army) cmd->CityId = army->TargetObjectId();
  return cmd;
}

CmdArmyJoin* CmdArmyJoinCenter::JoinArmyCmd(MapObjBase* obj, int64_t joinId) {
  auto* cmd = CommandFor<CmdArmyJoin>(obj);
  cmd->JoinedId = joinId;
  return cmd;
}

CmdArmyLeaveFight* CmdArmyLeaveFightCenter::LeaveFightCmd(MapObjBase* obj) { return CommandFor<CmdArmyLeaveFight>(obj); }

CmdArmyNormal* CmdArmyNormalCenter::NormalArmyCmd(MapObjBase* obj, const std::string& idle, bool forceStay, bool cleanCityInfo) {
  auto* single = dynamic_cast<MapSingle*>(obj);
  auto* trap = dynamic_cast<MapAllianceTrap*>(obj);
  if (!single && !trap) return nullptr;
  auto* cmd = CommandFor<CmdArmyNormal>(obj);
  cmd->position = obj->Position();
  // The position comes from the base class, but the rotation is asked of the concrete class. The
  // check above guarantees that trap is set whenever single is not.
  cmd->rotation = single ? single->Rotation() : trap->Rotation();
  cmd->idleAni = idle;
  cmd->ForceStay = forceStay;
  cmd->CleanCityInfo = cleanCityInfo;
  return cmd;
}

CmdArmyPathMove* CmdArmyPathMoveCenter::PathMoveArmyCmd(MapObjBase* obj, int64_t buildId, int32_t pathId, bool isReverse,
                                                        bool isVisible) {
  auto* cmd = CommandFor<CmdArmyPathMove>(obj);
  cmd->BuildId = buildId;
  cmd->PathId = pathId;
  cmd->IsReverse = isReverse;
  cmd->IsVisible = isVisible;
  return cmd;
}

// Serves a MapSingle and gives null for other objects, so the caller must test the result before
// posting.
CmdArmyRelive* CmdArmyReliveCenter::ReliveArmyCmd(MapObjBase* obj, bool isDirectlyRelive) {
  auto* single = dynamic_cast<MapSingle*>(obj);
  if (!single) return nullptr;
  auto* cmd = CommandFor<CmdArmyRelive>(obj);
  cmd->unitInfo = single->UnitInfo();
  cmd->IsDirectlyRelive = isDirectlyRelive;
  cmd->CampColor = obj->RelationColor();
  cmd->isLocalArmy = obj->IsMy();
  return cmd;
}

CmdArmyRimColor* CmdArmyRimColorCenter::RimColorArmyCmd(MapObjBase* obj, bool isShow) {
  auto* cmd = CommandFor<CmdArmyRimColor>(obj);
  cmd->IsShowRimColor = isShow;
  return cmd;
}

// Uses the place passed in, not the object's own, and leaves the object itself unchanged.
CmdArmySetPos* CmdArmySetPosCenter::ArmySetPosCmd(MapObjBase* obj, const host::Vec3& pos, const host::Quat& rot) {
  auto* cmd = CommandFor<CmdArmySetPos>(obj);
  cmd->pos = pos;
  cmd->rot = rot;
  return cmd;
}

// Sits beside the position builder but fills a different command, which carries no position.
CmdArmyRotate* CmdArmySetPosCenter::ArmySetRotateCmd(MapObjBase* obj, const host::Quat& rot, bool careCenter, float addSpeed) {
  auto* cmd = CommandFor<CmdArmyRotate>(obj);
  cmd->Rotation = rot;
  cmd->CareOriCenter = careCenter;
  cmd->AddSpeed = addSpeed;
  return cmd;
}

CmdArmyUnitChange* CmdArmyUnitChangeCenter::UnitChangeArmyCmd(MapTeam* obj, const std::vector<UnitInfoEx>* unitInfos) {
  // A null list means no command at all, while an empty list still gives a command, with no units
  // in it.
  if (!unitInfos) return nullptr;
  auto* cmd = CommandFor<CmdArmyUnitChange>(obj);
  cmd->unitInfos = *unitInfos;
  return cmd;
}

// No id is given to GetCommand here; the object is named through the command's own Id field
// instead.
CmdGameEntityDestroy* CmdGameEntityDestroyCenter::GameEntityDestroyCmd(ObjectDataBase* obj) {
  auto* cmd = CommandCenter::GetCommand<CmdGameEntityDestroy>();
  cmd->Id = obj->id;
  return cmd;
}

}  // namespace SlgGame
