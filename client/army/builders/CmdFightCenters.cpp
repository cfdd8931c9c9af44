/*
 * Fills the commands for fights, gluing, skills and buffs from the present state of a map object.
 * Fight commands are dispatched on ObjType and then cast, and the typed overloads turn a failed
 * cast into null. Marches and teams share TargetTypeOf, which derives the kind of target from the
 * march type, while defenders name EArmy::Army as their target type. The callers post what they
 * get, and must expect null from the builders that check their input.
 */
#include "army/builders/CmdFightCenters.h"

#include "army/builders/CommandFor.h"
#include "config/tables/TableBuff_Battle.h"
#include "worldmap/objects/cities/MapCityMapObj.h"
#include "worldmap/objects/cities/buildings/MapCityBuilding.h"
#include "worldmap/objects/kinds/army/MapBattleArmy.h"
#include "worldmap/objects/kinds/building/MapBuildBattle.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"

namespace SlgGame {

using namespace ECS::Zarn;

// Judges by the march's purpose alone and doesn't look at the target object, which may be of
// another kind. March types not listed count as aimed at an army.
static EArmy TargetTypeOf(const MapSingle& march) {
  switch (march.MarchType()) {
    case Message::MOT_CITY:
    case Message::MOT_ATTCOLLECT:
    case Message::MOT_ATTBUILD:
    case Message::MOT_ATTACK_ALLIANCE_BUILDING: return EArmy::Build;
    case Message::MOT_MONSTER: return EArmy::Monster;
    case Message::MOT_NPC:
    case Message::MOT_ATTNPC: return EArmy::SingleUnit;
    default: return EArmy::Army;
  }
}

// Shared by cities and their buildings. It sets no targetId, so the fight has a target type but no
// particular opponent.
static CmdArmyFight* Defend(const StrongholdMapObj* obj, int32_t cityMainHeroId) {
  if (!obj) return nullptr;
  auto* cmd = CommandFor<CmdArmyFight>(obj);
  cmd->targetType = EArmy::Army;
  cmd->position = obj->Position();
  cmd->CityMainHeroId = cityMainHeroId;
  return cmd;
}

// No case leads to the MapCityBuilding overload; that one is reached only by callers that hold the
// type. Kinds not listed are tried as a MapMarchBattle.
CmdArmyFight* CmdArmyFightCenter::FightArmyCmd(MapObjBase* obj, int32_t cityMainHeroId) {
  switch (obj->ObjType()) {
    case eMapObjType::Castle:
    case eMapObjType::ResMine:
    case eMapObjType::AllianceFlag: return FightArmyCmd(dynamic_cast<MapBuildBattle*>(obj), cityMainHeroId);
    case eMapObjType::City: return FightArmyCmd(dynamic_cast<MapCityMapObj*>(obj), cityMainHeroId);
    default: return FightArmyCmd(dynamic_cast<MapMarchBattle*>(obj), cityMainHeroId);
  }
}

CmdArmyFight* CmdArmyFightCenter::FightArmyCmd(MapBuildBattle* obj, int32_t) {
  if (!obj) return nullptr;
  auto* cmd = CommandFor<CmdArmyFight>(obj);
  cmd->targetType = EArmy::Army;
  cmd->targetId = obj->BattleTargetObjectId();
  cmd->position = obj->Position();
  cmd->isLocalArmy = obj->IsMy();
  return cmd;
}

CmdArmyFight* CmdArmyFightCenter::FightArmyCmd(MapMarchBattle* obj, int32_t) {
  if (!obj) return nullptr;
  auto* cmd = CommandFor<CmdArmyFight>(obj);
  cmd->targetType = TargetTypeOf(*obj);
  // An attack on a building faces the march's destination; other marches face their current
  // opponent in battle.
  int64_t goal = obj->TargetObjectId(), foe = cmd->targetType == EArmy::Build ? goal : obj->BattleTargetObjectId();
  // Both halves must hold for targetId to stay unset. With goal 0 and a foe that is an archer
  // tower it stays unset; with goal 0 and an ordinary foe 42 it becomes 42; with an ordinary goal
  // even an archer tower is taken as the target.
  bool facesNobody = (goal == 0 || MapObjRule::IsCenterCity(goal)) && (foe == 0 || MapObjRule::IsArcherTower(foe));
  if (!facesNobody) cmd->targetId = foe;
  cmd->position = obj->Position();
  cmd->rotation = obj->Rotation();
  cmd->isLocalArmy = obj->IsMy();
  return cmd;
}

CmdArmyFight* CmdArmyFightCenter::FightArmyCmd(MapCityBuilding* obj, int32_t cityMainHeroId) { return Defend(obj, cityMainHeroId); }
CmdArmyFight* CmdArmyFightCenter::FightArmyCmd(MapCityMapObj* obj, int32_t cityMainHeroId) { return Defend(obj, cityMainHeroId); }

CmdStopSkill* CmdArmyFightCenter::StopSkill(MapObjBase* obj) { return CommandFor<CmdStopSkill>(obj); }

CmdArmyGluing* CmdArmyGluingCenter::GluingArmyCmd(MapObjBase* obj) {
  auto* team = dynamic_cast<MapTeam*>(obj);
  if (!team) return nullptr;
  auto* cmd = CommandFor<CmdArmyGluing>(obj);
  cmd->targetType = TargetTypeOf(*team);
  cmd->targetId = team->BattleTargetObjectId();
  cmd->position = team->Position();
  cmd->rotation = team->Rotation();
  const MapObjBase* target = MapObjMgrMod::Inst().GetMapObj(cmd->targetId);
  // Reads target unchecked, so it may be called only after the null test that comes first in the
  // condition below.
  auto isTarget = [&](EArmy type, eMapObjType kind) { return cmd->targetType == type && target->ObjType() == kind; };
  // The offset is set only if the march type and the object found agree on a monster or an army. A
  // team at x 5 with its target at x 2 gets an offset of 3 in x; otherwise Offset keeps its
  // default.
  if (target && (isTarget(EArmy::Monster, eMapObjType::Monster) || isTarget(EArmy::Army, eMapObjType::Army)))
    cmd->Offset = cmd->position - target->Position();
  return cmd;
}

CmdArmySkill* CmdArmySkillCenter::SkillArmyCmd(MapObjBase* obj, int64_t unitId, std::string_view skillId, int64_t targetArmyId,
                                               bool isBreak, const host::Color& relationColor, int32_t customId,
                                               int32_t sceneEffect, std::span<const int64_t> targetArmyIds, float atkRandomTime) {
  if (skillId.empty()) return nullptr;
  auto* cmd = CommandFor<CmdArmySkill>(obj);
  cmd->unitId = unitId;
  cmd->skillId = skillId;
  cmd->CustomId = customId;
  cmd->SceneEffectID = sceneEffect;
  cmd->CampColor = relationColor;
  cmd->RandomTimeRange = atkRandomTime;
  cmd->InterruptCurSkill = isBreak;
  cmd->TargetArmyId = targetArmyId;
  // Copies the ids, so the caller's span needs to live only for this call.
  cmd->TargetArmysId.assign(targetArmyIds.begin(), targetArmyIds.end());
  // Other classes keep the default of IsCannon.
  if (auto* army = dynamic_cast<MapBattleArmy*>(obj)) cmd->IsCannon = army->IsCannon();
  return cmd;
}

CmdArmySubSkill* CmdArmySkillCenter::SubSkillArmyCmd(MapObjBase* obj, const std::string& skillId) {
  if (skillId.empty()) return nullptr;
  auto* cmd = CommandFor<CmdArmySubSkill>(obj);
  cmd->skillId = skillId;
  return cmd;
}

CmdArmyMarchSkill* CmdArmySkillCenter::MarchSkill(MapObjBase* obj) { return CommandFor<CmdArmyMarchSkill>(obj); }
CmdPlaySkillAsset* CmdArmySkillCenter::PlaySkillAsset(MapObjBase* obj) { return CommandFor<CmdPlaySkillAsset>(obj); }

// Unlike the two skill builders above that check their name, this one gives a command even for
// empty asset names.
CmdArmyPassiveSkill* CmdArmySkillCenter::ArmyPassiveSkillCmd(MapObjBase* obj, int64_t unitId, const std::string& skillAsset,
                                                             const std::string& targetEffectAsset,
                                                             std::span<const int64_t> targetArmyIds, bool careLod) {
  auto* cmd = CommandFor<CmdArmyPassiveSkill>(obj);
  cmd->unitId = unitId;
  cmd->skillAsset = skillAsset;
  cmd->targetEffectAsset = targetEffectAsset;
  cmd->CareLod = careLod;
  cmd->TargetArmysId.assign(targetArmyIds.begin(), targetArmyIds.end());
  return cmd;
}

CmdArmyBuff* CmdArmyBuffCenter::BuffArmyCmd(MapObjBase* obj, ECmdBuffStatus status, std::span<const int32_t> param) {
  // The buff's id is at index 1, so fewer than two entries can't name a buff.
  if (param.size() < 2 || (!dynamic_cast<MapTeam*>(obj) && !dynamic_cast<MapBuildBattle*>(obj))) return nullptr;
  const auto* row = TableMain::TableBuff_Battle::Get(param[1], true);
  if (!row || row->BuffStartVision.empty()) return nullptr;

  // Entries cut off at the end read as 0. With four entries, the last two being 30 and 8, Value is
  // 30 and at(3) is 8, while at(4) and at(5) give 0.
  auto at = [&](size_t index) { return index < param.size() ? param[index] : 0; };
  auto* cmd = CommandFor<CmdArmyBuff>(obj);
  cmd->Status = status;
  cmd->SkillName = row->BuffStartVision;
  cmd->Value = at(2);
  cmd->CastTimes = at(5);
  // Only a row with 1 here takes the caster from param; for other rows the object itself counts as
  // the caster and CasterUnitId is left unset.
  if (row->BuffEffectIsSelf == 1) {
    cmd->CasterArmyId = at(3);
    cmd->CasterUnitId = at(4);
  } else {
    cmd->CasterArmyId = obj->id;
  }
  return cmd;
}

// Doesn't check the object's class, so it also gives a command where BuffArmyCmd would give none.
CmdArmyBuff* CmdArmyBuffCenter::ClearBuffArmyCmd(MapObjBase* obj) {
  auto* cmd = CommandFor<CmdArmyBuff>(obj);
  cmd->Status = ECmdBuffStatus::Clear;
  return cmd;
}

}  // namespace SlgGame
