#include "worldmap/objects/kinds/army/MapArmyContent.h"

#include "army/builders/CmdArmyCreateCenter.h"
#include "army/builders/CmdArmyMoveCenter.h"
#include "army/builders/CmdArmyShowCenter.h"
#include "army/commands/LifeCommands.h"
#include "army/commands/MoveCommands.h"
#include "worldmap/objects/MapKinds.h"
#include "worldmap/objects/display/layers/MapObjectLayerHandler.h"

namespace SlgGame {

using Changed = DataRefreshedBitFlag;

MAP_KIND(Army, MapArmy, MapObjectLayerHandler<MapArmy, MapArmyContent>);

MapArmyContent::MapArmyContent(const KindInfo& kind) : ArmyContent(kind) {
  Compose<MapArmyContentResProxy, MapArmyContentFightLogic, MapArmyViewState_Model, MapArmyViewState_Icon, MapArmyViewState_Hide>();
}

void MapArmyContentFightLogic::OnRefresh(uint64_t mask) {
  MapTeam* army = OBJ();
  if (mask != Changed::All) {
    if ((mask & MarchSteps::ColorChanged) && MarchSteps::Recolor(_color, army->PlayerInfoColor()))
      StrategyCenter::Color(army, _color);
    if ((mask & Changed::RelationChanged) && MarchSteps::Recolor(_campColor, army->RelationColor()))
      StrategyCenter::CampColor(army);
    if ((mask & Changed::BattleStateChanged) && army->BattleTargetObjectId() == 0 && !army->GetInBattle() &&
        army->GetLastInBattle()) {
      army->SetLastInBattle(false);
      StrategyCenter::LeaveFight(army);
    }
  }
  if ((mask & Changed::RoutePathChanged) && army->IsState(MapObjConst::MSB_Going))
    StrategyCenter::Move(army, army->IsFighting(), "", false);
  RefreshState(mask);
}

void MapArmyContentFightLogic::OnRelease() {
  _color = {};
  ArmyFightLogic::OnRelease();
}

void MapArmyContentResProxy::OnRelease() {
  _cacheShowHeadUI.clear();
  ArmyResProxy::OnRelease();
}

void MapArmyContentResProxy::ShowOrHide3DUI(EHeadUIType type, bool isShow) {
  if (type == EHeadUIType::BattleSkill) type = EHeadUIType::HeadHp;
  if (isShow ? _cacheShowHeadUI.insert(type).second || type == EHeadUIType::HeadHp : _cacheShowHeadUI.erase(type))
    ArmyResProxy::ShowOrHide3DUI(type, isShow);
}

void MapArmyViewState_Model::HideAllUIs(ArmyContent* owner) {
  ArmyViewState_Model::HideAllUIs(owner);
  if (MapLod() != 2) static_cast<MapArmy*>(owner->OBJ)->InOutBuildingState = {};
}

CmdArmyCreateCenter::Cmd* CmdArmyCreateCenter::CreateArmyCmd(MapArmy* army, host::Transform* transform, float scaleRatio) {
  if (!army) return nullptr;
  Cmd* cmd = CreateCmd(army, transform, scaleRatio);
  cmd->mArmyType = ::ECS::Zarn::EArmy::Army;
  cmd->unitInfos = army->unitInfos();
  cmd->color = army->PlayerInfoColor(), cmd->CampColor = army->RelationColor();
  cmd->armyMoveState = army->InOutBuildingState;
  cmd->NeedPlaySpeedChg = true;
  cmd->IsSelfArmy = army->RelationType() == eRelationType::My;
  return cmd;
}

CmdArmyMoveCenter::Cmd* CmdArmyMoveCenter::MoveArmyCmd(MapArmy* obj, bool isMoveFight, const std::string& runAnim) {
  Cmd* cmd = CreateCmdArmyMove(obj, isMoveFight, runAnim);
  if (cmd) cmd->armyMoveState = std::exchange(obj->InOutBuildingState, {});
  return cmd;
}

CmdArmyShowCenter::Cmd* CmdArmyShowCenter::ShowArmyCmd(MapArmy* obj, host::Transform* transform) {
  Cmd* cmd = CreateCmd(obj, true, transform);
  if (cmd) cmd->armyMoveState = obj->InOutBuildingState;
  return cmd;
}

CmdArmyShowCenter::Cmd* CmdArmyShowCenter::HideArmyCmd(MapArmy* obj, host::Transform* transform) {
  Cmd* cmd = ShowArmyCmd(obj, transform);
  if (cmd) cmd->isShow = false;
  return cmd;
}

}  // namespace SlgGame
