/*
 * Shows a bounty rescue march as a model near by and as an icon from afar. The model state creates
 * the army when it is enabled and then refreshes with all bits set, so that first showing and
 * later changes take the same path through OnRefresh. Selection is remembered in _isSelect, and
 * the plates that depend on it are put back from there when the camera comes near again.
 */
#include "worldmap/objects/kinds/march/MapRewardContent.h"

#include "worldmap/objects/MapKinds.h"
#include "worldmap/objects/display/layers/MapObjectLayerHandler.h"

namespace SlgGame {

using Changed = DataRefreshedBitFlag;

MAP_KIND(Reward, MapReward, MapObjectLayerHandler<MapReward, MapRewardContent>);

MapRewardContent::MapRewardContent() {
  ResProxy = MakeResProxy<MapRewardContentResProxy>(this);
  ViewFSM = MakeFSM<MapRewardViewFSM>(this);
  ViewFSM->RegisterState(EObjectViewStateType::Model, std::make_shared<MapRewardViewState_Model>());
  ViewFSM->RegisterState(EObjectViewStateType::Icon, std::make_shared<MapRewardViewState_Icon>());
}

void MapRewardViewState_Model::OnEnable(MapRewardContent* owner) {
  // The army comes first, as the refresh below sends it commands to move or stand.
  MarchSteps::ShowArmy(*owner->ResProxy);
  if (owner->OBJ->IsMy()) owner->ResProxy->ShowOrHide3DUI(EHeadUIType::MarchSelected, _isSelect);
  OnRefresh(owner, Changed::All);
}

void MapRewardViewState_Model::OnDisable(MapRewardContent* owner) {
  owner->ResProxy->Hide3DUI({EHeadUIType::MarchProgress});
  VehicleViewState::OnDisable(owner);
}

void MapRewardViewState_Model::OnRefresh(MapRewardContent* owner, uint64_t mask) {
  MapReward* reward = owner->OBJ;
  auto& proxy = *owner->ResProxy;
  // The order of these steps counts when several bits are set. With All, a march that stays gets
  // its line and a Move here, and then, by its state, Normal and no line.
  if (mask & MarchSteps::LineChanged) proxy.RefreshLine(reward);
  if (mask & Changed::RoutePathChanged) {
    StrategyCenter::Move(reward, false, "", false);
    proxy.ShowOrHide3DUI(EHeadUIType::Ctrl, _isSelect);
  }
  if (mask & Changed::StateChanged) {
    proxy.Hide3DUI({EHeadUIType::MarchProgress});
    if (reward->IsState(MapObjConst::MSB_Stay)) StrategyCenter::Normal(reward, "", false, false);
    if (!reward->IsState(MapObjConst::MSB_Going)) proxy.ReleaseLine();
  }
  RefreshColor(reward, mask);
  proxy.UIProxy->OnRefresh(mask);
}

// The control menu follows the selection; what the caller asks for it is ignored.
void MapRewardViewState_Model::OnSelect(MapRewardContent* owner, bool isSelect, bool) { Select(owner, isSelect, isSelect); }

void MapRewardViewState_Model::OnViewLodChanged(MapRewardContent* owner, int32_t viewLod) {
  auto& proxy = *owner->ResProxy;
  const int32_t level = MarchSteps::ViewLevel(viewLod);
  // At level 3 both plates go, and at level 2 they return if the march is still selected. Other
  // levels leave them alone.
  if (level == 3) proxy.Hide3DUI({EHeadUIType::MarchSelected, EHeadUIType::Ctrl});
  if (level != 2) return;
  if (owner->OBJ->IsMy()) proxy.ShowOrHide3DUI(EHeadUIType::MarchSelected, _isSelect);
  proxy.ShowOrHide3DUI(EHeadUIType::Ctrl, _isSelect);
}

}  // namespace SlgGame
