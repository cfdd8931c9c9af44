/*
 * Fills the commands that show or hide a map object, and leaves posting them to the caller. The
 * MapObjBase overloads go through ByKind, which casts the object by its ObjType and hands it to
 * the overload for that class. The typed builders start from CreateCmd and add at most an
 * armyMoveState.
 */
#include "army/builders/CmdArmyShowCenter.h"

#include "army/builders/CommandFor.h"
#include "army/builders/MarchExit.h"
#include "army/commands/LifeCommands.h"
#include "host/objects/Transform.h"
#include "worldmap/objects/kinds/army/MapArmy.h"
#include "worldmap/objects/kinds/march/MapCommonMarch.h"

namespace SlgGame {

using ECS::Zarn::CmdArmyShow;

// A march must be exactly a MapCommonMarch, so a subclass of it reaches build as null, as does an
// object whose class doesn't fit its ObjType.
template <class Build>
static CmdArmyShow* ByKind(MapObjBase* obj, Build build) {
  switch (obj->ObjType()) {
    case eMapObjType::March: return build(Exactly<MapCommonMarch>(obj));
    case eMapObjType::Army: return build(dynamic_cast<MapArmy*>(obj));
    default: return build(dynamic_cast<MapSingle*>(obj));
  }
}

CmdArmyShow* CmdArmyShowCenter::ShowArmyCmd(MapObjBase* obj, host::Transform* transform) {
  // The lambda is instantiated once per pointer type, so the call inside it resolves to that
  // kind's own overload.
  return ByKind(obj, [&](auto* kind) { return kind ? ShowArmyCmd(kind, transform) : nullptr; });
}

CmdArmyShow* CmdArmyShowCenter::HideArmyCmd(MapObjBase* obj, host::Transform* transform) {
  return ByKind(obj, [&](auto* kind) { return kind ? HideArmyCmd(kind, transform) : nullptr; });
}

CmdArmyShow* CmdArmyShowCenter::CreateCmd(MapSingle* obj, bool isShow, host::Transform* transform) {
  auto* cmd = CommandFor<CmdArmyShow>(obj);
  cmd->isShow = isShow;
  cmd->transform = transform;
  cmd->position = obj->Position();
  cmd->rotation = obj->Rotation();
  cmd->birthPos = obj->EnterMapPos();
  return cmd;
}

CmdArmyShow* CmdArmyShowCenter::ShowArmyCmd(MapCommonMarch* obj, host::Transform* transform) {
  auto* cmd = CreateCmd(obj, true, transform);
  cmd->armyMoveState = ExitThrough(obj->IsOutBuilding);
  return cmd;
}

CmdArmyShow* CmdArmyShowCenter::ShowArmyCmd(MapArmy* obj, host::Transform* transform) {
  Cmd* cmd = CreateCmd(obj, true, transform);
  cmd->armyMoveState = obj->InOutBuildingState;
  return cmd;
}

CmdArmyShow* CmdArmyShowCenter::HideArmyCmd(MapArmy* obj, host::Transform* transform) {
  // Built by way of ShowArmyCmd so that hiding carries the InOutBuildingState too; only isShow
  // differs.
  Cmd* cmd = ShowArmyCmd(obj, transform);
  cmd->isShow = false;
  return cmd;
}

}  // namespace SlgGame
