/*
 * Declares how a bounty rescue march is displayed: a content that owns the march's resources and
 * view states, one state for the model and one for the icon. The content's constructor registers
 * both states, and the view level chooses between them. What vehicles have in common comes from
 * VehicleViewState and VehicleIconState.
 */
#pragma once
#include "worldmap/objects/constants/MapConst.h"
#include "worldmap/objects/kinds/march/MapReward.h"
#include "worldmap/objects/kinds/march/VehicleViewState.h"

namespace SlgGame {

using MapRewardContentResProxy =
    ArmyOwningResProxy<OwnClickResProxy<CommonContentResProxy, MapConst::ClickType_MyScout>, MapReward>;
using MapRewardViewFSM = ObjectViewFSM<MapRewardContent, MapReward>;

class MapRewardContent : public CommonObjectContent<MapReward> {
 public:
  MapRewardContent();
  MapRewardContentResProxy* ResProxy;
  MapRewardViewFSM* ViewFSM;

  bool EnableAllianceBuildCollider() const override { return true; }
};

class MapRewardViewState_Model : public VehicleViewState<MapRewardContent, MapReward> {
 public:
  void OnEnable(MapRewardContent* owner) override;
  void OnRefresh(MapRewardContent* owner, uint64_t mask) override;
  void OnSelect(MapRewardContent* owner, bool isSelect, bool isShowControlMenu) override;
  void OnDisable(MapRewardContent* owner) override;
  void OnViewLodChanged(MapRewardContent* owner, int32_t viewLod) override;
};

class MapRewardViewState_Icon : public VehicleIconState<MapRewardContent, MapReward> {
 public:
  // From afar the shared steps do the whole refresh; the plates and army commands of the model
  // state aren't touched here.
  void OnRefresh(MapRewardContent* owner, uint64_t mask) override { MarchSteps::RefreshFromAfar(*owner->ResProxy, mask); }
};

}  // namespace SlgGame
