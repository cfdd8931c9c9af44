/*
 * Fills the command that creates the view of an army, a monster or a single unit. The MapObjBase
 * overload chooses by ObjType and passes the cast object to the overload for its class. Singles,
 * marches, armies, battle armies and monsters start from CreateCmd and then add or overwrite
 * fields; traps and scene monsters fill a command from the start. A null object, a failed cast or
 * a monster, trap or scene monster without units gives null. Marches and armies have their
 * building state read but not cleared here.
 */
#include "army/builders/CmdArmyCreateCenter.h"

#include "army/builders/CommandFor.h"
#include "army/builders/MarchExit.h"
#include "army/commands/LifeCommands.h"
#include "battle/FightConst.h"
#include "config/tables/TableAlliance_Boss_Main.h"
#include "config/tables/TableMonster_Template.h"
#include "engine/core/D.h"
#include "facade/Assets.h"
#include "host/objects/Transform.h"
#include "worldmap/objects/kinds/alliance/MapAllianceTrap.h"
#include "worldmap/objects/kinds/army/MapArmy.h"
#include "worldmap/objects/kinds/army/MapBattleArmy.h"
#include "worldmap/objects/kinds/client/MapSceneMonster.h"
#include "worldmap/objects/kinds/march/MapCommonMarch.h"
#include "worldmap/objects/kinds/monster/MapMonster.h"

namespace SlgGame {

using namespace ECS::Zarn;
using host::Quat;
using host::Vec3;
using VlkGame::D;

namespace {

const std::string& FarViewIcon(const MapSingle& obj) {
  return obj.IsMy() ? FightConst::MyArmyFarViewResName : FightConst::OtherArmyFarViewResName;
}

// A model that isn't on the device is replaced.
void ChooseModel(UnitInfo* unit) {
  // Reads oriPrefabName and writes prefabName, so a second run starts from the original name again
  // and can pick the real model once it is there. Null is allowed.
  if (unit)
    unit->prefabName =
        Facade::Assets::AssetIsExist(unit->oriPrefabName) ? unit->oriPrefabName : FightConst::BigSceneDefaultMonsterRes;
}

// None where either is zero.
Quat FromToRotation(const Vec3& from, const Vec3& to) {
  // A zero vector has no direction, and normalizing it would give NaN, so the identity rotation,
  // with w first, is returned instead.
  return from == Vec3(0) || to == Vec3(0) ? Quat(1, 0, 0, 0) : Quat(glm::normalize(from), glm::normalize(to));
}

}  // namespace

CmdArmyCreate* CmdArmyCreateCenter::CreateArmyCmd(MapObjBase* mapObj, host::Transform* transform, float scaleRatio) {
  if (!mapObj) return nullptr;
  // The static type of the argument picks the overload, so each case must cast to its own class. A
  // failed cast ends in null rather than falling back to the MapSingle overload.
  auto build = [&](auto* kind) { return kind ? CreateArmyCmd(kind, transform, scaleRatio) : nullptr; };
  switch (mapObj->ObjType()) {
    case eMapObjType::Monster: return build(Exactly<MapMonster>(mapObj));
    case eMapObjType::March: return build(Exactly<MapCommonMarch>(mapObj));
    case eMapObjType::Army: return build(dynamic_cast<MapArmy*>(mapObj));
    case eMapObjType::BattleArmy: return build(dynamic_cast<MapBattleArmy*>(mapObj));
    case eMapObjType::MapModel_Monster: return build(Exactly<MapSceneMonster>(mapObj));
    case eMapObjType::AllianceMapTrap: return build(Exactly<MapAllianceTrap>(mapObj));
    default: return build(dynamic_cast<MapSingle*>(mapObj));
  }
}

// Dereferences its argument at once; the overloads that use it test for null first.
CmdArmyCreate* CmdArmyCreateCenter::CreateCmd(MapSingle* mapSingle, host::Transform* transform, float scaleRatio) {
  auto* cmd = CommandFor<CmdArmyCreate>(mapSingle);
  cmd->isLocalArmy = mapSingle->IsMy();
  cmd->unitInfo = mapSingle->UnitInfo();
  cmd->scaleRatio = scaleRatio;
  cmd->position = mapSingle->Position();
  cmd->rotate = mapSingle->Rotation();
  cmd->birthPos = mapSingle->EnterMapPos();
  cmd->transform = transform;
  cmd->radius = mapSingle->Radius();
  if (mapSingle->ObjType() == eMapObjType::March) {
    cmd->IconResName = FarViewIcon(*mapSingle);
    // Only the player's own march that is logically not visible names its target as the city. For
    // others CityId keeps its default.
    if (mapSingle->IsMy() && !mapSingle->LogicVisible()) cmd->CityId = mapSingle->TargetObjectId();
  }
  return cmd;
}

CmdArmyCreate* CmdArmyCreateCenter::CreateArmyCmd(MapSingle* mapSingle, host::Transform* transform, float scaleRatio) {
  if (!mapSingle) return nullptr;
  CmdArmyCreate* cmd = CreateCmd(mapSingle, transform, scaleRatio);
  eMapObjType kind = mapSingle->ObjType();
  cmd->mArmyType = EArmy::SingleUnit;
  // Holds for each type but Hero.
  cmd->DropAndDestroy = kind != eMapObjType::Hero;
  cmd->color = mapSingle->PlayerInfoColor();
  cmd->CampColor = mapSingle->RelationColor();
  cmd->State = mapSingle->IsInDeath() ? EArmyState::Death : EArmyState::Normal;
  // Marches are missing from this list because CreateCmd has already given them their icon.
  if (kind == eMapObjType::Hero || kind == eMapObjType::Assemble || kind == eMapObjType::Reward)
    cmd->IconResName = FarViewIcon(*mapSingle);
  return cmd;
}

CmdArmyCreate* CmdArmyCreateCenter::CreateArmyCmd(MapCommonMarch* march, host::Transform* transform, float scaleRatio) {
  if (!march) return nullptr;
  auto* cmd = CreateCmd(march, transform, scaleRatio);
  const bool escort = IsEscort(*march);
  cmd->mArmyType = march->GetArmyType();
  // Other army types leave the list alone and rely on the single unitInfo from CreateCmd.
  if (cmd->mArmyType == EArmy::March) cmd->unitInfos = march->unitInfos();
  cmd->MechaUnitsInfos = march->MechoUnitInfo();
  cmd->color = march->SoldierColor();
  cmd->CampColor = march->RelationColor();
  // An escort never counts as coming out of a building. IsOutBuilding is only read here, so the
  // first move command can still use it and clear it.
  cmd->armyMoveState = ExitThrough(march->IsOutBuilding && !escort);
  // IsInCenter compares squared distances, so the limit of 756.25 is a radius of 27.5. A march at
  // (720, 105, 700) gives 400 and is inside; one at (728, 105, 700) gives 784 and is outside.
  // Height counts too.
  cmd->UseMonsterRot = escort || IsInCenter(cmd->position);
  // Adds to the flags the command already has, where the monster, trap and scene monster builders
  // assign and so replace them.
  if (escort) cmd->LogicFlags |= FlagMask(EArmyLogicFlags::IgnoreSmoothRotate);
  cmd->IsSelfArmy = march->RelationType() == eRelationType::My;
  cmd->NeedPlaySpeedChg = false;
  cmd->MoveSpeed = march->Speed();
  return cmd;
}

CmdArmyCreate* CmdArmyCreateCenter::CreateArmyCmd(MapArmy* army, host::Transform* transform, float scaleRatio) {
  if (!army) return nullptr;
  Cmd* cmd = CreateCmd(army, transform, scaleRatio);
  cmd->mArmyType = EArmy::Army;
  cmd->unitInfos = army->unitInfos();
  cmd->color = army->PlayerInfoColor();
  cmd->CampColor = army->RelationColor();
  // Read without a reset; the move builder takes the value and clears it.
  cmd->armyMoveState = army->InOutBuildingState;
  cmd->NeedPlaySpeedChg = true;
  cmd->IsSelfArmy = army->RelationType() == eRelationType::My;
  return cmd;
}

CmdArmyCreate* CmdArmyCreateCenter::CreateArmyCmd(MapBattleArmy* army, host::Transform* transform, float scaleRatio) {
  if (!army) return nullptr;
  Cmd* cmd = CreateCmd(army, transform, scaleRatio);
  cmd->mArmyType = EArmy::Army;
  cmd->IsBattleArmy = cmd->NeedPlaySpeedChg = cmd->IgnoreRotation = true;
  // Blue is the defending side; every other colour index is shown as the attacker.
  cmd->color = army->ArmyColor() == EColorIndex::Blue ? FightConst::BattleDefColor : FightConst::BattleAtkColor;
  cmd->unitInfos = army->unitInfos();
  cmd->EmptySlots = army->SettleFallen();
  // Joining decides here, not the relation type that marches and armies use.
  cmd->IsSelfArmy = army->IsMyJoinArmy;
  // One factor goes to all four scales, so that units, formation and effects keep their
  // proportions.
  cmd->UnitEffectScale = cmd->ArmyEffectScale = cmd->FormationScale = cmd->SingleEffectScale =
      MapBattleArmy::FieldScale(FightConst::BattleModelMappingScale);
  return cmd;
}

CmdArmyCreate* CmdArmyCreateCenter::CreateArmyCmd(MapMonster* mapMonster, host::Transform* transform, float scaleRatio) {
  using enum eMonsterType;
  if (!mapMonster) return nullptr;
  const MapMonster& monster = *mapMonster;
  // Tested before CreateCmd, so that no command is taken and then abandoned.
  if (monster.unitInfos().empty()) {
    D::Error(" CreateArmyCmd mapMonster error! unitInfos is null. objId={0} MonsterDeployId={1}", monster.id,
             monster.MonsterDeployId());
    return nullptr;
  }
  Cmd* cmd = CreateCmd(mapMonster, transform, scaleRatio);
  ChooseModel(cmd->unitInfo.get());
  cmd->CampColor = monster.RelationColor();
  cmd->mArmyType = EArmy::Monster;
  cmd->unitInfos = monster.unitInfos();
  // Works on the list in the command, so it has to come after the assignment above.
  for (UnitInfoEx& unit : cmd->unitInfos) ChooseModel(unit.unitInfo.get());
  // Patrolling is for monsters that can't move, except the two types named here.
  cmd->AutoPatrol = !monster.CanMove() && !monster.Is(Type_GVERefresh, Type_WorldBoss);
  cmd->EnableFakeShadow = monster.Is(Type_CityKeeper, Type_CityBoss);
  cmd->UseMonsterRot = monster.Is(Type_BossInvade, Type_BossInvadeOnlyShow);

  // An invading boss with BossInvadeType 1 has no base, and neither has the show-only type. With
  // BossInvadeType 2 the base is on, and IgnoreLowQualityDecoration below becomes true as well,
  // which is why this must be set first.
  cmd->BaseDecoration = !monster.Is(Type_BossInvadeOnlyShow) && !(monster.Is(Type_BossInvade) && monster.BossInvadeType == 1);
  cmd->BaseDecorationRotation = 0;
  cmd->GridWidth = monster.ModelWidth();
  cmd->GridHeight = monster.ModelHeight();
  cmd->IgnoreLowQualityDecoration = monster.Is(Type_BossInvade) && cmd->BaseDecoration;

  cmd->IgnoreRotation = monster.MonsterTemplateCfg()->moveSpeed == 0;
  // Type_GVERefresh keeps the rotation that CreateCmd took from the monster. For the others a zero
  // owner position ends in the identity rotation.
  if (!monster.Is(Type_GVERefresh)) cmd->rotate = FromToRotation(monster.Position(), monster.GveData().OwnerPlayerPos);
  // Has to come after the line above, whose rotation it replaces with the monster's own.
  if (monster.Is(Type_WormP2Monster)) {
    cmd->rotate = monster.Rotation();
    cmd->LogicFlags = FlagMask(EArmyLogicFlags::UnitFollowArmyRotaion);
  }
  return cmd;
}

CmdArmyCreate* CmdArmyCreateCenter::CreateArmyCmd(MapAllianceTrap* trap, host::Transform* transform, float scaleRatio) {
  if (!trap) return nullptr;
  // The comma logs the error and then yields null as the result.
  if (trap->UnitInfos().empty())
    return D::Error(" CreateArmyCmd MapAllianceTrap error! unitInfos is null. objId={0} ", trap->id), nullptr;
  // Skips CreateCmd, so the fields set only there, such as isLocalArmy and unitInfo, keep their
  // defaults.
  auto* cmd = CommandFor<CmdArmyCreate>(trap);
  cmd->mArmyType = EArmy::Monster;
  cmd->unitInfos = trap->UnitInfos();
  cmd->scaleRatio = scaleRatio;
  cmd->position = cmd->birthPos = trap->Position();
  cmd->rotate = trap->Rotation();
  cmd->transform = transform;
  cmd->radius = float(trap->ModelWidth());
  cmd->BaseDecoration = true;
  cmd->BaseDecorationRotation = 45;
  cmd->GridWidth = trap->ModelWidth();
  cmd->GridHeight = trap->ModelHeight();
  cmd->LogicFlags = FlagMask(EArmyLogicFlags::UnitFollowArmyRotaion);
  // Zero counts as set: 0 gives true and -1 gives false.
  cmd->IgnoreRotation = trap->AllianceBossMainConfig()->FacsLockRotation >= 0;
  return cmd;
}

CmdArmyCreate* CmdArmyCreateCenter::CreateArmyCmd(MapSceneMonster* sceneMonster, host::Transform* transform, float scaleRatio) {
  if (!sceneMonster) return nullptr;
  if (sceneMonster->UnitInfos().empty())
    return D::Error("[CmdArmyCreateCenter] the scene monster {0} has no units", sceneMonster->id), nullptr;
  auto* cmd = CommandFor<CmdArmyCreate>(sceneMonster);
  cmd->unitInfos = sceneMonster->UnitInfos();
  cmd->mArmyType = EArmy::Monster;
  cmd->transform = transform;
  cmd->scaleRatio = scaleRatio;
  // Fixed, whereas a trap derives its radius from the width of its model.
  cmd->radius = 2;
  // Birth position and position are the same, as the monster starts where it stands.
  cmd->position = cmd->birthPos = sceneMonster->Position();
  cmd->rotate = sceneMonster->Rotation();
  cmd->IgnoreRotation = true;
  cmd->BaseDecoration = cmd->BaseDecorationFollow = true;
  cmd->BaseDecorationRotation = 45;
  cmd->GridWidth = sceneMonster->Size[0];
  cmd->GridHeight = sceneMonster->Size[1];
  cmd->LogicFlags = FlagMask(EArmyLogicFlags::UnitFollowArmyRotaion) | FlagMask(EArmyLogicFlags::IgnoreLodChg);
  return cmd;
}

}  // namespace SlgGame
