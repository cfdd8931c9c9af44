/*
 * Shows a march line through a single view state, Model. Enabling the state, a change of route or
 * line data and a new view level all end in RefreshLine, which decides by itself whether to draw
 * or release; disabling the state releases the line.
 */
#pragma once
#include "worldmap/objects/kinds/march/MapMarchline.h"
#include "worldmap/objects/kinds/moving/MarchSteps.h"

namespace SlgGame {

class MapMarchlineContentResProxy : public ArmyOwningResProxy<CommonContentResProxy, MapMarchline> {
 public:
  using ArmyOwningResProxy::ArmyOwningResProxy;
  void ShowModel() override { RefreshLine(Obj()); }
  void RefreshLine(MapSingle* obj) override;
};

using MapMarchlineViewFSM = ObjectViewFSM<MapMarchlineContent, MapMarchline>;

class MapMarchlineContent : public CommonObjectContent<MapMarchline> {
 public:
  MapMarchlineContent();
  MapMarchlineContentResProxy* ResProxy;
  MapMarchlineViewFSM* ViewFSM;
};

class MapMarchlineViewState_Model : public ObjectViewState<MapMarchlineContent, MapMarchline> {
 public:
  void OnEnable(MapMarchlineContent* owner) override { owner->ResProxy->ShowModel(); }
  void OnDisable(MapMarchlineContent* owner) override { owner->ResProxy->ReleaseLine(); }
  void OnRefresh(MapMarchlineContent* owner, uint64_t mask) override {
    if (mask & (MarchSteps::LineChanged | DataRefreshedBitFlag::MarchLineDataChange)) owner->ResProxy->ShowModel();
  }
  // Called at each new level, as the line has to go beyond level 3 and come back when the camera
  // returns.
  void OnViewLodChanged(MapMarchlineContent* owner, int32_t) override { owner->ResProxy->ShowModel(); }
};

}  // namespace SlgGame
