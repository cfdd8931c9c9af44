/*
 * Shows an alliance resource field, the signs of work on it, and the player's own march there.
 * RefreshCollectingEffect is the centre: it runs when a model appears and on each data refresh,
 * and sets the animation or effect for the currency, the registered march and the collection
 * label. The march id is kept in the content and mirrored in MapObjMgrMod, so hiding the model
 * must clear it. Effects hang on a bone that is found once and remembered until release.
 */
#include "worldmap/objects/kinds/alliance/MapAllianceResContent.h"

#include "engine/core/D.h"
#include "worldmap/objects/MapKinds.h"
#include "worldmap/objects/constants/ResDef.h"
#include "worldmap/objects/display/layers/MapObjectLayerHandler.h"
#include "worldmap/objects/kinds/building/BuildingSteps.h"
#include "worldmap/objects/kinds/moving/MapSingle.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"

namespace SlgGame {

using enum EHeadUIType;
using MineProxy = MapAllianceResContentResProxy;

MAP_KIND(AllianceRes, MapAllianceRes, MapObjectLayerHandler<MapAllianceRes, MapAllianceResContent>);

MapAllianceResContent::MapAllianceResContent() {
  ResProxy = MakeResProxy<MineProxy>(this);
  ViewFSM = MakeFSM<MapAllianceResViewFSM>(this);
  ViewFSM->RegisterState(EObjectViewStateType::Model, MapAllianceResViewState_Model::Inst());
}

void MapAllianceResContent::CollectingMyArmyId(int64_t armyId) {
  // The old id is needed for removal from the registry, so it is taken out in the same step that
  // stores the new one. An unchanged id returns early, which lets refreshes call this freely.
  const int64_t before = std::exchange(_collectingMyArmyId, armyId);
  if (armyId == before) return;
  if (armyId != 0) MapObjMgrMod::Inst().AddArmyToAlncRes(armyId, OBJ->id);
  else MapObjMgrMod::Inst().RemoveArmyToAlncRes(before);
}

MineProxy::MapAllianceResContentResProxy(MapAllianceResContent* content)
    : AllianceBuildingResProxy(content, 2), _content(content) {}

void MineProxy::OnRelease() {
  // The bone belongs to the model being released; the next RefreshEffect must search again.
  _effectBone = nullptr;
  AllianceBuildingResProxy::OnRelease();
}

void MineProxy::HideModel() {
  AllianceBuildingResProxy::HideModel();
  // Takes the march out of the registry, which would otherwise go on tying it to a field that is
  // no longer shown.
  _content->CollectingMyArmyId(0);
}

// The work's effect went with the model.
void MineProxy::ShowLodModel() {
  AllianceBuildingResProxy::ShowLodModel();
  RefreshCollectingEffect();
}

void MineProxy::SetAllianceFlag() {
  if (!Obj()) return VlkGame::D::Error("[AllianceResContentResProxy] SetAllianceFlag mapAllianceRes is null ! ");
  AllianceBuildingResProxy::SetAllianceFlag();
}

void MineProxy::ShowOrRefreshUI(EHeadUIType type) {
  if (type == CityBuildingHp || type == CollectionState || type == AllianceName) Show3DUI(type);
}

void MineProxy::HideUI() { Hide3DUI({CityBuildingHp, CollectionState, AllianceName, SelectMapBuild}); }

void MineProxy::RefreshCollectingEffect() {
  if (!Obj()) return;
  // Counts anybody's marches, not just the player's: with a count of 2 and none of them the
  // player's, the work is shown but the label is not.
  const bool gathered = Obj()->CollectingCount() >= 1;
  // Ore has animations alone, Wood and Crystal have effects alone, and Food has both. A currency
  // of -1 matches no case, yet the march and the label below are still updated.
  switch (Obj()->CurrencyType()) {
    case MapAllianceRes::Ore: PlayAnim(gathered ? ResDef::ANIM_RES_ORE_STATE_COLLECTING : ResDef::ANIM_RES_ORE_STATE_NORMAL); break;
    case MapAllianceRes::Food:
      PlayAnim(gathered ? ResDef::ANIM_RES_FOOD_STATE_COLLECTING : ResDef::ANIM_RES_FOOD_STATE_NORMAL);
      RefreshEffect(gathered ? ResDef::EFFECT_RES_FOOD_STATE_COLLECTING : "");
      break;
    case MapAllianceRes::Wood: RefreshEffect(gathered ? ResDef::EFFECT_RES_WOOD_STATE_COLLECTING : ""); break;
    case MapAllianceRes::Crystal: RefreshEffect(gathered ? ResDef::EFFECT_RES_CRYSTAL_STATE_COLLECTING : ""); break;
  }
  // A count of 0 gives null without a search, so the id becomes 0 and the label is hidden.
  const MapSingle* gatherer = gathered ? Obj()->MineMarchInBuild() : nullptr;
  _content->CollectingMyArmyId(gatherer ? gatherer->id : 0);
  ShowOrHide3DUI(CollectionState, gatherer != nullptr);
}

void MineProxy::RefreshEffect(const std::string& effectName) {
  // Comes before the checks, so that an empty name or a hidden model still ends the effect that
  // was playing.
  HideAllEffect();
  if (effectName.empty() || !Obj() || !VF::IsLoaded(_modelHandle) || !VF::IsRenderVisible(_modelHandle)) return;
  if (!_effectBone) {
    host::GameObject* model = VF::TryGetGameObject(_modelHandle);
    // The main object is searched first and the loaded model second. If neither has the child, the
    // error is logged and the main object itself serves, so the effect still has a parent and the
    // search is not repeated.
    host::Transform* bone = _mainGo->transform()->Find("effect");
    if (!bone && model) bone = model->transform()->Find("effect");
    if (!bone) VlkGame::D::Error("[AllianceResMine] {0} find effect bone Error !", _mainGo->Name());
    _effectBone = bone ? bone->gameObject() : _mainGo.get();
  }
  LoadEffect(effectName, _effectBone, Obj()->version);
}

void MapAllianceResViewState_Model::OnEnable(MapAllianceResContent* owner) {
  owner->ResProxy->ShowModel();
  OnRefresh(owner, DataRefreshedBitFlag::All);
}

void MapAllianceResViewState_Model::OnRefresh(MapAllianceResContent* owner, uint64_t mask) {
  owner->RefreshBattleWidget();
  owner->ResProxy->RefreshCollectingEffect();
  owner->ResProxy->UpdateBuildingAnimation();
  owner->ResProxy->UIProxy->OnRefresh(mask);
}

void MapAllianceResViewState_Model::OnViewLodChanged(MapAllianceResContent* owner, int32_t viewLod) {
  // Crossing between 2 and 3 turns the battle layer on or off; other levels change nothing here.
  if (viewLod == 2 || viewLod == 3) owner->ResProxy->OnBattleLayerViewLodChange(viewLod == 2);
}

void MapAllianceResViewState_Model::OnHomeStateChange(MapAllianceResContent* owner, EHomeState state) {
  BuildingSteps::FollowHomeState(*owner, state);
}

}  // namespace SlgGame
