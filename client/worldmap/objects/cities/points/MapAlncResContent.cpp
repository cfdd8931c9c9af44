/*
 * Shows an alliance resource point as a model or an icon, with the alliance's name and a selection
 * widget. The view state receives enable, level, click and select calls and passes them to the
 * proxy, which picks what to show from the owner's map level. The name plate follows the view
 * level instead, so the two can change separately.
 */
#include "worldmap/objects/cities/points/MapAlncResContent.h"

#include "config/tables/TableMapPos_AllianceResource.h"
#include "engine/core/D.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/cities/StrongholdMgrMod.h"
#include "worldmap/objects/constants/ResDef.h"
#include "worldmap/objects/heads/GameSceneUIMod.h"

namespace SlgGame {

using VlkGame::D;
using Proxy = MapAlncResContentResProxy;

void Proxy::OnRelease() {
  if (_collectingUI) GameSceneUIMod::Free(_collectingUI);
  Model = nullptr;
  CommonContentResProxyWithLodAndEffect::OnRelease();
}

void Proxy::HideModel() {
  CommonContentResProxyWithLodAndEffect::HideModel();
  UIProxy->Free();
}

void Proxy::OnModelLoaded(int32_t handle) {
  // The assignment is also the test: without a model there is no refresh of the collecting UI.
  if ((Model = LoadedModel(handle))) RefreshCollectingEffect();
}

// Level 2 shows the model, while 3 and above go to the icon.
void Proxy::RefreshModelInfoWithLod() { _owner->MapLod() >= 3 ? ShowOrHideLod3Icon() : ShowModel(); }

void Proxy::RefreshCollectingEffect() {
  // Frees the UI when the point has no holder, but doesn't create one when it has.
  if (_collectingUI && _baseData && static_cast<MapAlncRes*>(_baseData)->AlncID < 1) GameSceneUIMod::Free(_collectingUI);
}

void Proxy::ShowOrRefreshUI(EHeadUIType headUIType) {
  if (headUIType == EHeadUIType::AllianceName) Show3DUI(headUIType);
}

MapAlncResContent::MapAlncResContent() {
  ResProxy = MakeResProxy<Proxy>(this);
  ViewFSM = MakeFSM<MapAlncResViewFSM>(this);
  ViewFSM->RegisterState(EObjectViewStateType::Model, std::make_shared<MapAlncResViewState_Model>());
}

host::Color MapAlncResContent::RelationColor() const { return ResDef::OwnColor; }
void MapAlncResContent::RemoveContent() { StrongholdMgrMod::Inst().RemoveContent(this); }

void MapAlncResViewState_Model::OnEnable(MapAlncResContent* owner) {
  owner->ResProxy->RefreshModelInfoWithLod();
  // View levels up to 2 show the name and 3 hides it. The level is read from MapModMain here
  // because OnEnable isn't given one.
  owner->ResProxy->ShowOrHide3DUI(EHeadUIType::AllianceName, MapModMain::Inst().ViewLod <= 2);
}

void MapAlncResViewState_Model::OnDisable(MapAlncResContent* owner) {
  // The widget is hidden first, before HideModel frees the head UI.
  selectUIBase.Hide(*owner->ResProxy);
  owner->ResProxy->HideModel();
}

void MapAlncResViewState_Model::OnViewLodChanged(MapAlncResContent* owner, int32_t viewLod) {
  owner->ResProxy->RefreshModelInfoWithLod();
  owner->ResProxy->ShowOrHide3DUI(EHeadUIType::AllianceName, viewLod <= 2);
}

void MapAlncResViewState_Model::OnClick(MapAlncResContent* owner, int64_t) {
  // A click on a point that isn't loaded and visible opens nothing.
  if (owner->OBJ->IsLoadedAndVisible()) selectUIBase.Show(*owner->ResProxy);
}

void MapAlncResViewState_Model::OnSelect(MapAlncResContent* owner, bool isSelect, bool) {
  BuildingSteps::MarkSelected(*owner, isSelect);
  selectUIBase.OnSelect(*owner->ResProxy, isSelect);
}

}  // namespace SlgGame
