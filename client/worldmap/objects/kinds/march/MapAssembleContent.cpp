/*
 * Shows a rally's convoy as a model when near and as an icon when far. Both states redraw the
 * route line and tell the StrategyCenter when the convoy moves or stands, but the icon state does
 * so just for the player's own. The model state also shows the army, its colour, widgets and
 * selection. Each change is picked out of the refresh mask, so a refresh without the fitting bit
 * costs nothing.
 */
#include "worldmap/objects/kinds/march/MapAssembleContent.h"

#include "worldmap/objects/MapKinds.h"
#include "worldmap/objects/display/layers/MapObjectLayerHandler.h"

namespace SlgGame {

using Changed = DataRefreshedBitFlag;

MAP_KIND(Assemble, MapAssemble, MapObjectLayerHandler<MapAssemble, MapAssembleContent>);

MapAssembleContent::MapAssembleContent() {
  ResProxy = MakeResProxy<MapAssembleContentResProxy>(this);
  ViewFSM = MakeFSM<MapAssembleViewFSM>(this);
  // Made anew for each content, since the model state remembers whether its convoy is selected;
  // sharing one would mix the selections up.
  ViewFSM->RegisterState(EObjectViewStateType::Model, std::make_shared<MapAssembleViewState_Model>());
  ViewFSM->RegisterState(EObjectViewStateType::Icon, std::make_shared<MapAssembleViewState_Icon>());
}

void MapAssembleViewState_Model::OnEnable(MapAssembleContent* owner) {
  // The army is shown first, so the refresh below finds something to colour. The selection mark is
  // restored from the remembered flag, as the convoy may have been selected before the state was
  // enabled.
  MarchSteps::ShowArmy(*owner->ResProxy);
  owner->ResProxy->ShowOrHide3DUI(EHeadUIType::MarchSelected, _isSelect);
  OnRefresh(owner, Changed::All);
}

void MapAssembleViewState_Model::OnRefresh(MapAssembleContent* owner, uint64_t mask) {
  MapAssemble* rally = owner->OBJ;
  if (mask & MarchSteps::LineChanged) owner->ResProxy->RefreshLine(rally);
  // Needs both a new path and the going state: a path that arrives while the convoy stands starts
  // no movement.
  if ((mask & Changed::RoutePathChanged) && rally->IsState(MapObjConst::MSB_Going)) StrategyCenter::Move(rally, false, "", false);
  RefreshColor(rally, mask);
  // Standing is reported on a change of state alone, so new path data do not repeat it.
  if ((mask & Changed::StateChanged) && rally->IsState(MapObjConst::MSB_Stay)) StrategyCenter::Normal(rally, "", false, false);
  owner->ResProxy->UIProxy->OnRefresh(mask);
}

void MapAssembleViewState_Model::OnSelect(MapAssembleContent* owner, bool isSelect, bool) {
  // The selection itself is passed on unchanged, but the last argument is false for a convoy in
  // death. The menu flag of the caller is not used.
  Select(owner, isSelect, isSelect && !owner->OBJ->IsInDeath());
}

void MapAssembleViewState_Icon::OnRefresh(MapAssembleContent* owner, uint64_t mask) {
  MapAssemble* rally = owner->OBJ;
  // Convoys of others get neither line nor report in this state.
  if (!rally->IsMy()) return;
  if (mask & MarchSteps::LineChanged) owner->ResProxy->RefreshLine(rally);
  if (!(mask & Changed::StateChanged)) return;
  // Here a change of state triggers both reports, whereas the model state reports movement on a
  // new path.
  if (rally->IsState(MapObjConst::MSB_Going)) StrategyCenter::Move(rally, false, "", false);
  else if (rally->IsState(MapObjConst::MSB_Stay)) StrategyCenter::Normal(rally, "", false, false);
}

}  // namespace SlgGame
