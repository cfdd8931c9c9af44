/*
 * Registers the layer of task places and runs the manager that keeps them in step with the
 * player's tasks. The manager subscribes to single task updates on start, and both such an update
 * and an entry of the map lead to the same hook, which does the work. Each place's content gets a
 * proxy and a state machine with one model state.
 */
#include "worldmap/objects/kinds/client/MapSpace.h"

#include "facade/Player.h"
#include "worldmap/objects/MapKinds.h"
#include "worldmap/objects/hooks/MapMainFix.h"

namespace SlgGame {

MAP_LAYER(MapSpace, ClientObjectLayerHandler<MapSpace, MapSpaceContent>);

MapSpaceContent::MapSpaceContent() {
  // One state object serves all contents of this kind, so it must never hold anything that belongs
  // to a single place.
  static const auto model = std::make_shared<MapSpaceViewState_Model>();
  ResProxy = MakeResProxy<MapSpaceContentResProxy>(this);
  ViewFSM = MakeFSM<MapSpaceViewFSM>(this);
  ViewFSM->RegisterState(EObjectViewStateType::Model, model);
}

Ref<MapSpaceMgr> MapSpaceMgr::Inst;

void MapSpaceMgr::Start() {
  Inst = this;
  Facade::Task::OnSingleTaskUpdate += {this, &MapSpaceMgr::OnSingleTaskUpdate};
}

void MapSpaceMgr::Dispose() {
  // The base is disposed of first and the subscription ends after it; the pair given here must
  // match the one in Start for the removal to find it.
  ClientObjectMgr_Dynamic::Dispose();
  Facade::Task::OnSingleTaskUpdate -= {this, &MapSpaceMgr::OnSingleTaskUpdate};
}

bool MapSpaceMgr::InitDataFromTable() {
  _dataMap.clear();  // what was made without a map has no node
  // Runs after the clearing, so the places are made anew, now that there is a map to put them on.
  OnSingleTaskUpdate();
  return false;
}

void MapSpaceMgr::OnSingleTaskUpdate() { MapMainFix::MapSpaceMgr_OnSingleTaskUpdate(); }

}  // namespace SlgGame
