/*
 * Connects a map army to its display parts and filters what reaches them. The fight logic compares
 * remembered colours and battle flags with the army and passes on real changes to StrategyCenter.
 * The resource proxy remembers which head UIs are open, so repeated requests from the view states
 * mostly stop there.
 */
#include "worldmap/objects/kinds/army/MapArmyContent.h"

#include "worldmap/objects/MapKinds.h"
#include "worldmap/objects/display/layers/MapObjectLayerHandler.h"

namespace SlgGame {

using Changed = DataRefreshedBitFlag;

MAP_KIND(Army, MapArmy, MapObjectLayerHandler<MapArmy, MapArmyContent>);

MapArmyContent::MapArmyContent(const KindInfo& kind) : ArmyContent(kind) {
  Compose<MapArmyContentResProxy, MapArmyContentFightLogic, MapArmyViewState_Model, MapArmyViewState_Icon, MapArmyViewState_Hide>();
}

void MapArmyContentFightLogic::OnShow() {
  // A new army comes in the present colours.
  if (OBJ()->ecsState != eObjECSState::Show) {
    _color = OBJ()->PlayerInfoColor();
    _campColor = OBJ()->RelationColor();
  }
  ArmyFightLogic::OnShow();
}

void MapArmyContentFightLogic::OnRefresh(uint64_t mask) {
  MapTeam* army = OBJ();
  if ((mask & MarchSteps::ColorChanged) && MarchSteps::Recolor(_color, army->PlayerInfoColor()))
    StrategyCenter::Color(army, _color);
  if ((mask & Changed::RelationChanged) && MarchSteps::Recolor(_campColor, army->RelationColor())) StrategyCenter::CampColor(army);
  // A full refresh never ends a fight. Otherwise the army leaves once it has no target and is out
  // of battle, and clearing LastInBattle keeps the next refresh from repeating it.
  if (mask != Changed::All && (mask & Changed::BattleStateChanged) && army->BattleTargetObjectId() == 0 && !army->GetInBattle() &&
      army->GetLastInBattle()) {
    army->SetLastInBattle(false);
    StrategyCenter::LeaveFight(army);
  }
  if ((mask & Changed::RoutePathChanged) && army->IsState(MapObjConst::MSB_Going))
    StrategyCenter::Move(army, army->IsFighting(), "", false);
  RefreshState(mask);
}

void MapArmyContentResProxy::OnRelease() {
  // A stale entry would make the next request to show that UI look like a repeat and be dropped.
  _cacheShowHeadUI.clear();
  ArmyResProxy::OnRelease();
}

void MapArmyContentResProxy::ShowOrHide3DUI(EHeadUIType type, bool isShow) {
  if (type == EHeadUIType::BattleSkill) type = EHeadUIType::HeadHp;
  // A second show of MarchProgress fails to insert and stops here, while HeadHp passes every time.
  // Hiding passes just when the type was open.
  if (isShow ? _cacheShowHeadUI.insert(type).second || type == EHeadUIType::HeadHp : _cacheShowHeadUI.erase(type))
    ArmyResProxy::ShowOrHide3DUI(type, isShow);
}

void MapArmyViewState_Model::HideAllUIs(ArmyContent* owner) {
  ArmyViewState_Model::HideAllUIs(owner);
  // At LOD 2 the state survives, since it may still be waiting for its next move.
  if (MapLod() != 2) static_cast<MapArmy*>(owner->OBJ)->InOutBuildingState = {};
}

}  // namespace SlgGame
