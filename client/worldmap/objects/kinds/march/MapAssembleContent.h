/*
 * Declares the content of a rally's convoy, its resource proxy and its two view states. The proxy
 * is put together from layers: the common one, one that gives the player's own convoy a click type
 * of its own, and one that owns the army. The states extend those for vehicles and override just
 * what a convoy does differently.
 */
#pragma once
#include "worldmap/objects/constants/MapConst.h"
#include "worldmap/objects/kinds/march/MapAssemble.h"
#include "worldmap/objects/kinds/march/VehicleViewState.h"

namespace SlgGame {

using MapAssembleContentResProxy =
    ArmyOwningResProxy<OwnClickResProxy<CommonContentResProxy, MapConst::ClickType_MyAssemble>, MapAssemble>;
using MapAssembleViewFSM = ObjectViewFSM<MapAssembleContent, MapAssemble>;

class MapAssembleContent : public CommonObjectContent<MapAssemble> {
 public:
  MapAssembleContent();
  // Both are made in the constructor through the content itself, so they are there before the
  // state machine enables a state.
  MapAssembleContentResProxy* ResProxy;
  MapAssembleViewFSM* ViewFSM;

  // True without looking at the object, so it also holds while none is bound.
  bool EnableAllianceBuildCollider() const override { return true; }
};

class MapAssembleViewState_Model : public VehicleViewState<MapAssembleContent, MapAssemble> {
 public:
  void OnEnable(MapAssembleContent* owner) override;
  void OnRefresh(MapAssembleContent* owner, uint64_t mask) override;
  // Overridden to take account of a convoy in death, which the caller's flags do not tell.
  void OnSelect(MapAssembleContent* owner, bool isSelect, bool isShowControlMenu) override;
};

class MapAssembleViewState_Icon : public VehicleIconState<MapAssembleContent, MapAssemble> {
 public:
  void OnRefresh(MapAssembleContent* owner, uint64_t mask) override;
};

}  // namespace SlgGame
