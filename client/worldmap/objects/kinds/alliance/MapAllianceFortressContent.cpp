/*
 * Shows an alliance fortress as a model when the camera is near and as an icon when it is far.
 * ShowOrHideModelAndLod3Icon makes that choice in one place, and the Model state calls it on
 * enabling, on changes of the view LOD and on the toggle for LOD 3 icons. Data changes instead go
 * through OnRefresh, which updates battle, dome, animation and labels without choosing again. The
 * proxy also holds two things that must be dropped with the view: the icon component and the dome
 * effect.
 */
#include "worldmap/objects/kinds/alliance/MapAllianceFortressContent.h"

#include "config/CommonParam.h"
#include "engine/core/D.h"
#include "game/OpStateMain.h"
#include "worldmap/objects/MapKinds.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/display/layers/MapObjectLayerHandler.h"
#include "worldmap/objects/heads/icons/UILODCommonIcon.h"
#include "worldmap/objects/kinds/castle/MapCastleContentResProxy.h"

namespace SlgGame {

using enum EHeadUIType;
using Changed = DataRefreshedBitFlag;
using FortressProxy = MapAllianceFortressContentResProxy;

MAP_KIND(AllianceFortress, MapAllianceFortress, MapObjectLayerHandler<MapAllianceFortress, MapAllianceFortressContent>);

MapAllianceFortressContent::MapAllianceFortressContent() {
  ResProxy = MakeResProxy<FortressProxy>(this);
  ViewFSM = MakeFSM<MapAllianceFortressViewFSM>(this);
  ViewFSM->RegisterState(EObjectViewStateType::Model, MapAllianceFortressViewState_Model::Inst());
}

void MapAllianceFortressContent::ShowColliderRing() {
  TerritoryContent::ShowColliderRing();
  const eOpState state = OpStateMain::CurrentState;
  // The base has just shown the ring, so it is taken back unless the player is moving a city or
  // placing an alliance building or trap.
  if (state != eOpState::MoveCity && state != eOpState::AllianceBuilding && state != eOpState::AllianceTrap)
    ResProxy->HideFlagEffectRing();
}

const std::vector<std::string>& FortressProxy::RelationIcons() {
  // Two equal entries, so that both relation indexes have an icon when the parameter is absent.
  static const std::vector<std::string> fallback(2, "main_icon_mengyouchengbao.png");
  return CommonParam<std::vector<std::string>>::GetValue("Lod_lianmengyaosai", fallback);
}

const std::vector<int32_t>& FortressProxy::LodIconSize() { return MapCastleContentResProxy::LodIconSize(); }

float FortressProxy::GetEffectScale() const { return CommonParam<float>::GetValue("YaosaiEffectScale"); }

void FortressProxy::HideModel() {
  TerritoryResProxy::HideModel();
  HideUI();
  // This has to follow the hiding of the model: RefreshStateEffect finds the model no longer
  // visible and stops the dome.
  RefreshStateEffect();
}

void FortressProxy::DestroyModel() {
  TerritoryResProxy::DestroyModel();
  DestroyMapCityKernelEffect();
}

void FortressProxy::OnRelease() {
  // The reference is released before the base tears down the rest, so that the proxy does not keep
  // an old icon for its next use.
  uiLodComponent = nullptr;
  TerritoryResProxy::OnRelease();
}

void FortressProxy::SetAllianceInfo() {
  TerritoryResProxy::SetAllianceInfo();
  RefreshFire();
}

void FortressProxy::ShowOrRefreshUI(EHeadUIType type) {
  if (type == CityBuildingHp || type == AllianceName || type == AllianceSmallName) Show3DUI(type);
}

void FortressProxy::HideUI() {
  uiLodComponent = nullptr;
  Hide3DUI({CityBuildingHp, LodCommonIconStatic, AllianceName, AllianceSmallName, SelectMapBuild, MapBattleBuildInfo});
}

void FortressProxy::RefreshStateEffect() {
  // The dome needs both an object and a visible model; a fortress drawn as an icon has none.
  const bool stands = Obj() && VF::IsRenderVisible(_modelHandle);
  if (!stands || !Obj()->BuildingInfoComponent()->IsMapCityKernel) DestroyMapCityKernelEffect();
  else if (!mapCityKernelEffect) mapCityKernelEffect.Play("eff_sj_baohuzhao.prefab", _mainGo, GetEffectScale(), -1);
}

void FortressProxy::ShowOrHideModelAndLod3Icon() {
  // At map LOD 2 the model shows, unless the map is seen from afar; then the icon replaces it. At
  // LOD 3 the model is gone in either case, and the icon shows unless DisableLOD3UI is set. That
  // switch has no say below LOD 3.
  const bool high = _owner->MapLod() >= 3;
  const bool near = !high && !MapModMain::Inst().IsSeenFromAfar();
  const bool iconsOff = high && _owner->GetSharedData().DisableLOD3UI;
  if (near) ShowModel();
  SetRenderVisible(near);
  ShowOrHideLodIcon(!near && !iconsOff);
  ShowOrHide3DUI(AllianceName, near);
  if (!iconsOff) ShowOrHide3DUI(AllianceSmallName, !near);
  FireInSight(near);
  // Kept last because it reads the render visibility that SetRenderVisible changed above.
  RefreshStateEffect();
}

void FortressProxy::ShowOrHideLodIcon(bool show) {
  if (!show) {
    uiLodComponent = nullptr;
    return HideUI(LodCommonIconStatic);
  }
  // An open icon is only given new data. Colour and size are set once, when it is created.
  if (uiLodComponent) return RefreshLodIconInfo();
  // Show3DUI returns a general UI component; if there is none, or it is of another type, the cast
  // gives null and the next line leaves.
  uiLodComponent = std::dynamic_pointer_cast<UILODCommonIcon>(Show3DUI(LodCommonIconStatic));
  if (!uiLodComponent) return;
  RefreshLodIconInfo();
  uiLodComponent->SetIconColor({1, 1, 1, 1});
  uiLodComponent->SetSize(LodIconSize()[0], LodIconSize()[1]);
}

void FortressProxy::RefreshLodIconInfo() {
  if (!uiLodComponent || !Obj()) return;
  // The order matches RelationIcons: 0 for the player's own alliance, 1 for others. A configured
  // list with a single entry serves index 0, but index 1 logs an error and leaves the icon as it
  // was.
  const size_t index = Obj()->IsMyAlliance() ? 0 : 1;
  if (index >= RelationIcons().size()) return VlkGame::D::Error("Lod_lianmengyaosai needs two icons");
  uiLodComponent->SetVisible(true);
  uiLodComponent->SetDataInfo(RelationIcons()[index], "", 0);
}

void MapAllianceFortressViewState_Model::OnEnable(MapAllianceFortressContent* owner) {
  owner->ResProxy->ShowOrHideModelAndLod3Icon();
  OnRefresh(owner, Changed::All);
}

void MapAllianceFortressViewState_Model::OnRefresh(MapAllianceFortressContent* owner, uint64_t mask) {
  FortressProxy& proxy = *owner->ResProxy;
  owner->RefreshBattle(mask);
  proxy.RefreshStateEffect();
  proxy.UpdateBuildingAnimation();
  proxy.UIProxy->OnRefresh(mask);
  // The picture depends on whose alliance this is, so other changes, such as durability, need not
  // touch it.
  if (mask & (Changed::AllianceChanged | Changed::RelationChanged | Changed::AllianceLeaderChange)) proxy.RefreshLodIconInfo();
}

void MapAllianceFortressViewState_Model::OnViewLodChanged(MapAllianceFortressContent* owner, int32_t viewLod) {
  // Covers the switch between model and icon and the step beyond it; other levels keep the current
  // display.
  if (viewLod >= 2 && viewLod <= 4) {
    owner->ResProxy->ShowOrHideModelAndLod3Icon();
    owner->ResProxy->UpdateBuildingAnimation();
  }
}

}  // namespace SlgGame
