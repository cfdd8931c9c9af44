/*
 * Connects a city in view with its picture. View events reach MapCityViewState_Model, which passes
 * them to the resource proxy, while selection and operation changes come to the content itself and
 * end in RefreshArea. That method works out the city's square afresh from the current operation,
 * the selection and the view level, so callers must update those first. The fight registration
 * made when the state is first entered outlasts hiding and ends in OnRelease.
 */
#include "worldmap/objects/cities/view/MapCityContent.h"

#include "config/tables/TableFamousCity_Main.h"
#include "game/OpStateMain.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/cities/StrongholdMgrMod.h"
#include "worldmap/objects/constants/ResDef.h"

namespace SlgGame {

MapCityContent::MapCityContent() {
  ResProxy = MakeResProxy<MapCityContentResProxy>(this);
  ViewFSM = MakeFSM<MapCityViewFSM>(this);
  ViewFSM->RegisterState(EObjectViewStateType::Model, std::make_shared<MapCityViewState_Model>());
}

// OBJ is tested first because AreaSide reads it; a city without data collides with nothing.
bool MapCityContent::IsCollideWith(const host::Vec3& targetCenter, int targetWidth, int targetHeight) const {
  return OBJ && IsCollideWith(AreaSide(), AreaSide(), targetCenter, targetWidth, targetHeight);
}

host::Color MapCityContent::RelationColor() const { return ResDef::OwnColor; }
// Forgetting the selection keeps a hidden city from drawing its square when it comes back into
// view. The pedestal has its own handle, so it is hidden separately.
void MapCityContent::HideContent() {
  selected_ = false;
  CommonContent::HideContent();
  ResProxy->HideBaseDecoration();
}
void MapCityContent::RemoveContent() { StrongholdMgrMod::Inst().RemoveContent(this); }
void MapCityContent::OnOperationStateChanged() {
  CommonContent::OnOperationStateChanged();
  RefreshArea();
}
void MapCityContent::ShowColliderRing() {
  CommonContent::ShowColliderRing();
  RefreshArea();
}

void MapCityContent::OnSelect(bool isSelect, bool isShowControlMenu) {
  selected_ = isSelect;
  RefreshArea();
  CommonContent::OnSelect(isSelect, isShowControlMenu);
}

// Both coloured squares are hidden first, since the right one may have changed. At view level 5 a
// selected city still gets its square, at 6 it gets none.
void MapCityContent::RefreshArea() {
  using enum eOpState;
  const eOpState state = OpStateMain::CurrentState;
  const bool places = state == MoveCity || state == AllianceBuilding || state == AllianceTrap || state == CommonBuilding;
  const bool isSeen = IsShowing() && MapModMain::Inst().ViewLod <= MapCityViewState_Model::kLastViewLodWithModel;
  ResProxy->HideFlagEffectRing();
  if (!isSeen || !(places || selected_)) return;
  if (places && OBJ->IsCenterCity()) ResProxy->ShowFlagEffectRoyal(float(AreaSide()), false);
  else ResProxy->ShowFlagEffectRing(float(AreaSide()), selected_);
}

void MapCityViewState_Model::OnEnable(MapCityContent* owner) {
  MapCityContentResProxy& proxy = *owner->ResProxy;
  if (MapModMain::Inst().ViewLod <= kLastViewLodWithModel) proxy.ShowModel();
  proxy.ShowOrRefreshUI();
  if (IsFirstEnterState) proxy.fightLogic.OnCreate();
  OnRefresh(owner, DataRefreshedBitFlag::All);
}

void MapCityViewState_Model::OnDisable(MapCityContent* owner) {
  selectUIBase.Hide(*owner->ResProxy);
  owner->ResProxy->HideModel();
  owner->ResProxy->HideUI();
}

void MapCityViewState_Model::OnRelease(MapCityContent* owner) {
  owner->ResProxy->fightLogic.OnRelease();
  IsFirstEnterState = true;
}

// Transparency is touched when the battle bit is set, and needs both a battle and its expanded
// form; otherwise the model is turned back.
void MapCityViewState_Model::OnRefresh(MapCityContent* owner, uint64_t mask) {
  MapCityContentResProxy& proxy = *owner->ResProxy;
  BuildingSteps::RefreshAttackers(proxy, *owner->OBJ, mask);
  if (mask & DataRefreshedBitFlag::MapBattleObjBattleStateChanged)
    owner->OBJ->InBattle() && owner->OBJ->IsExpandBattle() ? proxy.StartChangeModelToTransparent()
                                                           : proxy.RevertModelToTransparent();
  proxy.ShowOrRefreshUI();
  proxy.UIProxy->OnRefresh(mask);
}

void MapCityViewState_Model::OnLodChanged(MapCityContent* owner, int32_t lod) {
  owner->ResProxy->ShowOrRefreshUI();
  owner->ResProxy->OnLodChanged(lod);
}

// The model is switched first, because the steps after it depend on whether it is in sight. Level
// 5 shows it, level 6 hides it.
void MapCityViewState_Model::OnViewLodChanged(MapCityContent* owner, int32_t viewLod) {
  owner->ResProxy->OnBattleLayerViewLodChange(viewLod <= kLastViewLodWithModel);
  owner->RefreshArea();
  owner->ResProxy->RefreshLineEffect();
  owner->ResProxy->RefreshModelBaseDecoration();
}

// A mask of 4 shows the mark, 8 hides it, 12 shows it, and a mask with neither bit leaves it
// alone.
void MapCityViewState_Model::OnSCDoAction(MapCityContent* owner, uint64_t mask) {
  constexpr uint64_t kShowBounty = 4, kHideBounty = 8;
  if (mask & (kShowBounty | kHideBounty)) owner->ResProxy->SetTreasureTaskEffect(mask & kShowBounty);
}

}  // namespace SlgGame
