/*
 * Builds the command that sends a map object along its route. The general overload picks the class
 * by ObjType, and CreateCmdArmyMove copies the route and the motion. Marches and armies then add
 * how they leave or enter a building. Those states are used once: building a command clears them
 * on the object, so each command built should be posted.
 */
#include "army/builders/CmdArmyMoveCenter.h"

#include "army/builders/CommandFor.h"
#include "army/builders/MarchExit.h"
#include "army/commands/MoveCommands.h"
#include "battle/FightConst.h"
#include "worldmap/objects/kinds/army/MapArmy.h"
#include "worldmap/objects/kinds/march/MapCommonMarch.h"

namespace SlgGame {

using ECS::Zarn::CmdArmyMove;

CmdArmyMove* CmdArmyMoveCenter::MoveArmyCmd(MapObjBase* obj, bool isMoveFight, const std::string& runAnim) {
  auto build = [&](auto* kind) { return kind ? MoveArmyCmd(kind, isMoveFight, runAnim) : nullptr; };
  switch (obj->ObjType()) {
    case eMapObjType::March: return build(Exactly<MapCommonMarch>(obj));
    case eMapObjType::Army: return build(dynamic_cast<MapArmy*>(obj));
    default: return build(dynamic_cast<MapSingle*>(obj));
  }
}

CmdArmyMove* CmdArmyMoveCenter::CreateCmdArmyMove(MapSingle* obj, bool isMoveFight, const std::string& runAnim) {
  // Without a route there is no command, and the callers must pass the null on.
  if (obj->RoutePosList().empty()) return nullptr;
  auto* cmd = CommandFor<CmdArmyMove>(obj);
  cmd->routePosList = obj->RoutePosList();
  // Steps back one point but never below 0: an index of 0 or 1 gives 0, and 3 gives 2.
  cmd->routeIndex = std::max(obj->CurRouteIndex(), 1) - 1;
  cmd->version = obj->MoveVersion();
  cmd->position = obj->Position();
  cmd->rotation = obj->Rotation();
  cmd->birthPos = obj->EnterMapPos();
  cmd->moveSpeed = obj->Speed();
  cmd->rotSpeed = FightConst::TEAM_TURN_ROTATE_SPEED;
  cmd->isPause = obj->GoingStatusPause();
  cmd->runAni = runAnim;
  cmd->isMoveFighting = isMoveFight;
  cmd->PlayMoveEffect = obj->ObjType() == eMapObjType::Army || obj->ObjType() == eMapObjType::Rally;
  cmd->DontFixPos = true;
  return cmd;
}

CmdArmyMove* CmdArmyMoveCenter::MoveArmyCmd(MapCommonMarch* obj, bool isMoveFight, const std::string& runAnim) {
  auto* cmd = CreateCmdArmyMove(obj, isMoveFight, runAnim);
  if (!cmd) return nullptr;
  // Read first and cleared next, so one command alone carries the forced sync. With no route the
  // return above leaves it pending.
  cmd->ForceSynPos = obj->RoutePathDataSynPos();
  obj->RoutePathDataSynPos(false);
  // The exchange stands first so that the flag is cleared for an escort too.
  cmd->armyMoveState = ExitThrough(std::exchange(obj->IsOutBuilding, false) && !IsEscort(*obj));
  return cmd;
}

CmdArmyMove* CmdArmyMoveCenter::MoveArmyCmd(MapArmy* obj, bool isMoveFight, const std::string& runAnim) {
  Cmd* cmd = CreateCmdArmyMove(obj, isMoveFight, runAnim);
  // Reset only if a command was made; otherwise the state waits for the next move.
  if (cmd) cmd->armyMoveState = std::exchange(obj->InOutBuildingState, {});
  return cmd;
}

}  // namespace SlgGame
