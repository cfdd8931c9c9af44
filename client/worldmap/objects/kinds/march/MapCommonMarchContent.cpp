/*
 * Shows a march on the map through two view states and keeps the model state in step with the
 * march's data, its selection and the view level. Enabling the model readies the fight logic and
 * then runs a full refresh; later refreshes bring a mask of what changed. Disabling takes back
 * line, parts, name, selection and camera, and hands the way over to the march's line object. The
 * states store nothing themselves, as selection and visibility flags live on the march.
 */
#include "worldmap/objects/kinds/march/MapCommonMarchContent.h"

#include "facade/Player.h"
#include "worldmap/objects/MapKinds.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/display/layers/MapObjectLayerHandler.h"
#include "worldmap/objects/hooks/HotfixMods.h"
#include "worldmap/objects/kinds/march/MapMarchline.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"

using enum SlgGame::Message::HMarchType;

namespace SlgGame {

MAP_KIND(March, MapCommonMarch, MapObjectLayerHandler<MapCommonMarch, MapCommonMarchContent>);

namespace {
using Changed = DataRefreshedBitFlag;
using ModelState = MapCommonMarchViewState_Model;

bool InvadesPlayer(const MapCommonMarch& march) {
  return march.HMarchType() == HM_ALNCINVADER && march.TargetId() == PlayerBaseDataMain::Inst().PlayerId;
}
// These names do not depend on a selection, so code that hides a name on deselection has to ask
// here first. The view level still applies to them.
bool IsAlwaysNamed(const MapCommonMarch& march) { return march.HMarchType() == HM_ESCORT || InvadesPlayer(march); }

void ShowName(MapCommonMarchContent& content, bool show) {
  content.ResProxy->ShowOrHide3DUI(ModelState::GetSelectUIType(*content.OBJ), show);
}

MapMarchline* LineOf(const MapCommonMarch& march) { return MapObjMgrMod::Inst().GetMapObj<MapMarchline>(march.MarchLineObjId()); }
}  // namespace

MapCommonMarchContent::MapCommonMarchContent() {
  ResProxy = MakeResProxy<MapCommonMarchContentResProxy>(this);
  ViewFSM = MakeFSM<MapCommonMarchViewFSM>(this);
  ViewFSM->RegisterState(EObjectViewStateType::Model, std::make_shared<ModelState>());
  ViewFSM->RegisterState(EObjectViewStateType::Icon, std::make_shared<MapCommonMarchViewState_Icon>());
}

void MapCommonMarchContent::ReleaseContent() {
  CommonObjectContent::ReleaseContent();
  // OBJ is tested because there may be no march at this point.
  if (OBJ && OBJ->IsMy()) ResProxy->fightLogic.OnHide();
}

EHeadUIType ModelState::GetSelectUIType(const MapCommonMarch& march) {
  switch (march.HMarchType()) {
    case HM_ALNCINVADER: return EHeadUIType::BiohazardRiotMonsterName;
    case HM_ESCORT: return EHeadUIType::MarchEscortName;
    default: return EHeadUIType::SelectCommonMarch;
  }
}

void ModelState::OnEnable(MapCommonMarchContent* owner) {
  MapCommonMarch& march = *owner->OBJ;
  auto& proxy = *owner->ResProxy;
  // Has to come before the full refresh below, which runs through the fight logic and may start a
  // fight at once.
  proxy.fightLogic.OnShow();
  if (!march.IsBossInvade) {
    proxy.ShowOrHide3DUI(EHeadUIType::MarchSelected, march.IsSelect);
    proxy.ShowOrHide3DUI(EHeadUIType::MarchProgress, false);
  }
  OnRefresh(owner, Changed::All);
  // No level is at hand here, hence the -1. The name shows at level 2 only, the same rule as in
  // OnViewLodChanged.
  if (IsAlwaysNamed(march)) ShowName(*owner, MarchSteps::ViewLevel(-1) == 2);
  if (march.IsMy()) march.InViewPort = true;
}

void ModelState::OnDisable(MapCommonMarchContent* owner) {
  MapCommonMarch& march = *owner->OBJ;
  march.InViewPort = false;
  owner->ResProxy->ReleaseLine();
  owner->ResProxy->PartModelHide();
  ShowName(*owner, false);
  // Deselect returns the old value, so the end of a selection is reported only if there was one.
  if (Deselect(march)) MarchSteps::ReportSelected(march, false);
  MarchSteps::LeaveArmy(*owner->ResProxy);
  CameraViewMod::Inst().ClearLookAtArmy(&march);
  if (auto* line = LineOf(march)) line->TakeOverFromItsMarch();
}

void ModelState::OnRefresh(MapCommonMarchContent* owner, uint64_t mask) {
  MapCommonMarch& march = *owner->OBJ;
  auto& proxy = *owner->ResProxy;
  if (mask & MarchSteps::LineChanged) proxy.RefreshLine(&march);
  proxy.fightLogic.OnRefresh(mask);
  if (mask & Changed::MapMarchEscortChanged) proxy.ShowCommonMarchModel();
  // A march that stands still has no way to draw and loses its selection. Its name goes too,
  // unless it shows without one.
  if (!march.IsMoving()) {
    proxy.ReleaseLine();
    if (Deselect(march) && !IsAlwaysNamed(march)) ShowName(*owner, false);
  }
  proxy.UIProxy->OnRefresh(mask);
  if (auto* line = LineOf(march)) line->HideBehindItsMarch();
}

void ModelState::OnSelect(MapCommonMarchContent* owner, bool isSelect, bool) {
  MapCommonMarch& march = *owner->OBJ;
  // A repeated call with the same value stops here, so the report and the camera follow real
  // changes only.
  if (isSelect == march.IsSelect || march.IsBossInvade) return;
  march.IsSelect = isSelect;
  // An invader of the player goes to the player facade, and an escort's name is left alone, since
  // neither name hangs on the selection.
  if (InvadesPlayer(march)) Facade::Player::OnMarchModelSelected(march.id, isSelect);
  else if (march.HMarchType() != HM_ESCORT) ShowName(*owner, isSelect);
  MarchSteps::ReportSelected(march, isSelect);
  if (isSelect) CameraViewMod::Inst().LookAtArmy(&march, true, true, {});
}

void ModelState::OnClick(MapCommonMarchContent* owner, int64_t) {
  if (owner->OBJ->HMarchType() == HM_ESCORT && MapModMain::Inst().ViewLod == 2) UI3DInteractionMod::Inst().Show(owner->OBJ, false);
}

void ModelState::OnViewLodChanged(MapCommonMarchContent* owner, int32_t viewLod) {
  // Other levels leave the name as it is. A selected march going from level 2 to 3 loses its name
  // but keeps IsSelect, so on the way back to 2 the name returns.
  if (int32_t level = MarchSteps::ViewLevel(viewLod); level == 2 || level == 3)
    ShowName(*owner, level == 2 && (owner->OBJ->IsSelect || IsAlwaysNamed(*owner->OBJ)));
  if (viewLod == 2 || viewLod == 3) owner->ResProxy->ShowCommonMarchModel();
  // A cast made while nobody could see it is repeated now, if the fight is still on.
  if (viewLod == 2) owner->ResProxy->fightLogic.ComeIntoSight();
}

}  // namespace SlgGame
