/*
 * Draws an alliance flag and its labels as the camera moves. The content's constructor creates the
 * resource proxy and the state machine, then registers the one Model state. That state's callbacks
 * steer the proxy: enabling shows the model and runs a full refresh, data changes arrive as a bit
 * mask, and LOD changes decide whether the alliance name is displayed.
 */
#include "worldmap/objects/kinds/alliance/MapAllianceFlagContent.h"

#include "config/CommonParam.h"
#include "engine/core/D.h"
#include "worldmap/objects/MapKinds.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/display/layers/MapObjectLayerHandler.h"

namespace SlgGame {

using enum EHeadUIType;
using FlagProxy = MapAllianceFlagContentResProxy;

MAP_KIND(AllianceFlag, MapAllianceFlag, MapObjectLayerHandler<MapAllianceFlag, MapAllianceFlagContent>);

MapAllianceFlagContent::MapAllianceFlagContent() {
  ResProxy = MakeResProxy<FlagProxy>(this);
  ViewFSM = MakeFSM<MapAllianceFlagViewFSM>(this);
  ViewFSM->RegisterState(EObjectViewStateType::Model, MapAllianceFlagViewState_Model::Inst());
}

void FlagProxy::ShowModel() {
  TerritoryResProxy::ShowModel();
  // Fire depends on whether the model is in sight, so this follows the base's ShowModel. Without
  // LodUIControl this step is skipped.
  if (LodUIControl) FireInSight(ModelInSight());
}

host::Color FlagProxy::GetLodUIColor() const { return Obj() ? Obj()->FlagData().BgColor() : LodIcon::GetLodUIColor(); }
float FlagProxy::GetEffectScale() const { return CommonParam<float>::GetValue("QizhiEffectScale"); }

void FlagProxy::SetAllianceInfo() {
  TerritoryResProxy::SetAllianceInfo();
  RefreshLodUIIcon();
}

void FlagProxy::SetAllianceFlag() {
  if (!Obj()) return VlkGame::D::Error("[AllianceFlagResProxy] SetAllianceFlag mapAllianceFlag is null ! ");
  TerritoryResProxy::SetAllianceFlag();
  RefreshFire();
}

void FlagProxy::ShowOrRefreshUI(EHeadUIType type) {
  if (type == CityBuildingHp || type == AllianceName) Show3DUI(type);
}

// The list is longer than what ShowOrRefreshUI opens, so that selection and battle panels raised
// elsewhere close too.
void FlagProxy::HideUI() { Hide3DUI({AllianceName, CityBuildingHp, SelectMapBuild, MapBattleBuildInfo}); }

bool FlagProxy::ConstructionInSight(int32_t lod) const { return lod <= 2 && !MapModMain::Inst().IsSeenFromAfar(); }

// Farther away there is the icon.
static void ShowName(MapAllianceFlagContent& content) {
  content.ResProxy->ShowOrHide3DUI(AllianceName, MapModMain::Inst().ViewLod <= 2);
}

void MapAllianceFlagViewState_Model::OnEnable(MapAllianceFlagContent* owner) {
  owner->ResProxy->ShowModel();
  ShowName(*owner);
  // The full mask makes a newly enabled view draw every part, since no earlier refresh can be
  // relied on.
  OnRefresh(owner, DataRefreshedBitFlag::All);
}

void MapAllianceFlagViewState_Model::OnRefresh(MapAllianceFlagContent* owner, uint64_t mask) {
  owner->RefreshBattle(mask);
  owner->ResProxy->UpdateBuildingAnimation();
  owner->ResProxy->UIProxy->OnRefresh(mask);
}

void MapAllianceFlagViewState_Model::OnLodChanged(MapAllianceFlagContent* owner, int32_t lod) {
  ShowName(*owner);
  owner->ResProxy->OnLodChanged(lod);
}

void MapAllianceFlagViewState_Model::OnViewLodChanged(MapAllianceFlagContent* owner, int32_t viewLod) {
  // Only the border between 2 and 3 matters: at 2 the battle layer and the name are on, at 3 both
  // are off, and a change to 4 or 1 leaves them alone.
  if (viewLod != 2 && viewLod != 3) return;
  owner->ResProxy->OnBattleLayerViewLodChange(viewLod == 2);
  owner->ResProxy->UpdateBuildingAnimation();
  owner->ResProxy->ShowOrHide3DUI(AllianceName, viewLod == 2);
}

}  // namespace SlgGame
