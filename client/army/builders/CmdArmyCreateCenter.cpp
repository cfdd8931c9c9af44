#include "army/builders/CmdArmyCreateCenter.h"

#include "army/builders/CommandFor.h"
#include "army/commands/LifeCommands.h"
#include "battle/FightConst.h"
#include "host/objects/Transform.h"
#include "worldmap/objects/kinds/alliance/MapAllianceTrap.h"
#include "worldmap/objects/kinds/army/MapArmy.h"
#include "worldmap/objects/kinds/army/MapBattleArmy.h"
#include "worldmap/objects/kinds/client/MapSceneMonster.h"
#include "worldmap/objects/kinds/march/MapCommonMarch.h"
#include "worldmap/objects/kinds/monster/MapMonster.h"

namespace SlgGame {

using namespace ECS::Zarn;

static const std::string& FarViewIcon(const MapSingle& obj) {
  return obj.IsMy() ? FightConst::MyArmyFarViewResName : FightConst::OtherArmyFarViewResName;
}

CmdArmyCreate* CmdArmyCreateCenter::CreateArmyCmd(MapObjBase* mapObj, host::Transform* transform, float scaleRatio) {
  if (!mapObj) return nullptr;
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

CmdArmyCreate* CmdArmyCreateCenter::CreateCmd(MapSingle* mapSingle, host::Transform* transform, float scaleRatio) {
  auto* cmd = CommandFor<CmdArmyCreate>(mapSingle);
  cmd->isLocalArmy = mapSingle->IsMy(), cmd->unitInfo = mapSingle->UnitInfo(), cmd->scaleRatio = scaleRatio;
  cmd->position = mapSingle->Position(), cmd->rotate = mapSingle->Rotation(), cmd->birthPos = mapSingle->EnterMapPos();
  cmd->transform = transform, cmd->radius = mapSingle->Radius();
  if (mapSingle->ObjType() == eMapObjType::March) {
    cmd->IconResName = FarViewIcon(*mapSingle);
    if (mapSingle->IsMy() && !mapSingle->LogicVisible()) cmd->CityId = mapSingle->TargetObjectId();
  }
  return cmd;
}

CmdArmyCreate* CmdArmyCreateCenter::CreateArmyCmd(MapSingle* mapSingle, host::Transform* transform, float scaleRatio) {
  if (!mapSingle) return nullptr;
  CmdArmyCreate* cmd = CreateCmd(mapSingle, transform, scaleRatio);
  eMapObjType kind = mapSingle->ObjType();
  cmd->mArmyType = EArmy::SingleUnit;
  cmd->DropAndDestroy = kind != eMapObjType::Hero;
  cmd->color = mapSingle->PlayerInfoColor(), cmd->CampColor = mapSingle->RelationColor();
  cmd->State = mapSingle->IsInDeath() ? EArmyState::Death : EArmyState::Normal;
  if (kind == eMapObjType::Hero || kind == eMapObjType::Assemble || kind == eMapObjType::Reward)
    cmd->IconResName = FarViewIcon(*mapSingle);
  return cmd;
}

}  // namespace SlgGame
