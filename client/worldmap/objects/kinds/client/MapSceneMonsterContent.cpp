/*
 * Gives a scene monster its picture: the army through the fight logic, and on the ground either a
 * selection ring or its footprint. Selection and the player's current operation compete for that
 * one ring, so deselecting hands the decision back to OnOperationStateChanged.
 */
#include "worldmap/objects/kinds/client/MapSceneMonsterContent.h"

#include "army/StrategyCenter.h"
#include "game/OpStateMain.h"
#include "worldmap/objects/MapKinds.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/display/layers/MapObjectLayerHandler.h"
#include "worldmap/objects/hooks/HotfixMods.h"

namespace SlgGame {

MAP_LAYER(MapModel_Monster, MapObjectLayerHandler<MapSceneMonster, MapSceneMonsterContent>);

MapSceneMonster* MapSceneMonsterContentFightLogic::OBJ() const { return _content->OBJ; }
CommonContentResProxy* MapSceneMonsterContentFightLogic::ResProxyBase() const { return _content->ResProxy; }

// The fight logic is built before the content's ResProxy is assigned, so it fetches that through
// the content on each call and can't use it while being constructed.
MapSceneMonsterContentResProxy::MapSceneMonsterContentResProxy(MapSceneMonsterContent* content)
    : BattleResProxy(content), fightLogic(content) {}

void MapSceneMonsterContentResProxy::ShowModel() {
  fightLogic.OnShow();
  if (Obj()) StrategyCenter::Skill(Obj(), 0, "jingzhi", 0, Obj()->RelationColor(), true, 0, 0, true, {}, 0, nullptr, false, true);
}

MapSceneMonsterContent::MapSceneMonsterContent() {
  static const auto model = std::make_shared<MapSceneMonsterViewState_Model>();
  ResProxy = MakeResProxy<MapSceneMonsterContentResProxy>(this);
  ViewFSM = MakeFSM<MapSceneMonsterViewFSM>(this);
  ViewFSM->RegisterState(EObjectViewStateType::Model, model);
}

void MapSceneMonsterContent::OnOperationStateChanged() {
  const bool placesBuilding =
      OpStateMain::CurrentState == eOpState::AllianceTrap || OpStateMain::CurrentState == eOpState::CommonBuilding;
  // Either check is enough in either state, so a monster that cares only about moving cities also
  // shows its footprint while an alliance trap is placed.
  if (placesBuilding && (EnableMoveCityCollider() || EnableAllianceBuildCollider()))
    ResProxy->ShowColliderRing(GameConst::AllianceTrapColliderSize, GameConst::AllianceTrapColliderSize);
  else CommonObjectContent::OnOperationStateChanged();
}

void MapSceneMonsterViewState_Model::OnSelect(Owner* owner, bool isSelect, bool) {
  if (!isSelect) {
    // Has to come before the state is looked at again, or it would wipe the footprint just shown.
    owner->ResProxy->HideRing();
    return owner->OnOperationStateChanged();  // it may have to show its footprint instead
  }
  owner->ResProxy->ShowSelectRing(eColliderRingColor::Red, float(owner->OBJ->ModelWidth()), float(owner->OBJ->ModelHeight()));
}

void MapSceneMonsterViewState_Model::OnClick(Owner* owner, int64_t) {
  // The model shows at level 3 too, but a click there opens nothing.
  if (MapModMain::Inst().ViewLod == 2) UI3DInteractionMod::Inst().Show(owner->OBJ, false);
}

}  // namespace SlgGame
