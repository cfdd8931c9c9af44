// What a hero's march adds to the commands that make, move and show its army.
#include "army/builders/CmdArmyCreateCenter.h"
#include "army/builders/CmdArmyMoveCenter.h"
#include "army/builders/CmdArmyShowCenter.h"
#include "army/commands/LifeCommands.h"
#include "army/commands/MoveCommands.h"
#include "battle/FightConst.h"
#include "worldmap/objects/kinds/march/MapCommonMarch.h"

using namespace ECS::Zarn;

namespace SlgGame {

namespace {
bool IsEscort(const MapCommonMarch& march) { return march.HMarchType() == Message::HMarchType::HM_ESCORT; }
// Creating, moving and showing an army share this choice of gate state.
EArmyInOutBuildingState Exit(bool throughGate) {
  return throughGate ? EArmyInOutBuildingState::OutBuilding : EArmyInOutBuildingState::Normal;
}
}  // namespace

CmdArmyCreate* CmdArmyCreateCenter::CreateArmyCmd(MapCommonMarch* march, host::Transform* transform, float scaleRatio) {
  if (!march) return nullptr;
  auto* cmd = CreateCmd(march, transform, scaleRatio);
  const bool escort = IsEscort(*march);
  cmd->mArmyType = march->GetArmyType();
  // Only an army of soldiers carries units; for other types unitInfos keeps its default.
  if (cmd->mArmyType == EArmy::March) cmd->unitInfos = march->unitInfos();
  cmd->MechaUnitsInfos = march->MechoUnitInfo();
  // The player's own march is tested first. Whoever is neither his nor his ally's gets a default
  // Color, enemies too, and is told apart by CampColor.
  cmd->color = march->IsMy() ? FightConst::BattleAtkColor : march->IsMyAlliance() ? FightConst::MapAllyColor : host::Color{};
  cmd->CampColor = march->RelationColor();
  // The flag is only read here. The move command uses it up, so an army that is created and then
  // sent off leaves by the gate in both.
  cmd->armyMoveState = Exit(!escort && march->IsOutBuilding);
  cmd->UseMonsterRot = escort || IsInCenter(cmd->position);
  if (escort) cmd->LogicFlags |= FlagMask(EArmyLogicFlags::IgnoreSmoothRotate);
  cmd->IsSelfArmy = march->RelationType() == eRelationType::My;
  cmd->NeedPlaySpeedChg = false;
  cmd->MoveSpeed = march->Speed();
  return cmd;
}

CmdArmyMove* CmdArmyMoveCenter::MoveArmyCmd(MapCommonMarch* obj, bool isMoveFight, const std::string& runAnim) {
  auto* cmd = CreateCmdArmyMove(obj, isMoveFight, runAnim);
  // Without a command both flags below stay set, and the next move still gets them.
  if (!cmd) return nullptr;
  cmd->ForceSynPos = obj->RoutePathDataSynPos();
  // Cleared once handed over, so one request forces the position of one move.
  obj->RoutePathDataSynPos(false);
  // The exchange stands before the && so that an escort uses the flag up as well, though its state
  // stays Normal. For others the first move gives OutBuilding and the way back Normal.
  cmd->armyMoveState = Exit(std::exchange(obj->IsOutBuilding, false) && !IsEscort(*obj));
  return cmd;
}

CmdArmyShow* CmdArmyShowCenter::ShowArmyCmd(MapCommonMarch* obj, host::Transform* transform) {
  auto* cmd = CreateCmd(obj, true, transform);
  if (cmd) cmd->armyMoveState = Exit(obj->IsOutBuilding);
  return cmd;
}

}  // namespace SlgGame
