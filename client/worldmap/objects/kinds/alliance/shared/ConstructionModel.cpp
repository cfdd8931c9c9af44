/*
 * Shows the scaffold of an alliance building under construction and keeps its animation in step
 * with progress. UpdateConstruction is the way in: it creates the scaffold, refreshes it or
 * removes it. Loading ends in a callback, and phase and pause are applied only from then on. The
 * fields for phase, visibility and pause remember what the view was last told, so only changes are
 * sent.
 */
#include "worldmap/objects/kinds/alliance/shared/ConstructionModel.h"

#include "config/CommonParam.h"
#include "config/tables/TableAlliance_Build_Show.h"
#include "config/tables/TableModel_Map.h"
#include "engine/core/D.h"
#include "messages/game/map_objects.h"
#include "worldmap/objects/components/buildings/MapObjAllianceBuildingInfoComponent.h"
#include "worldmap/objects/constants/CommonGameParams.h"
#include "worldmap/objects/display/CommonObjectContent.h"
#include "worldmap/objects/hooks/HotfixMods.h"
#include "worldmap/objects/model/ObjectDataBase.h"
#include "worldmap/view/visuals/SimpleGameObjParam.h"

namespace SlgGame {

using namespace Velkin::BigSceneFx::View;

const MapObjAllianceBuildingInfoComponent* ConstructionModel::Building() const {
  const ObjectDataBase* obj = content_.BaseResProxy->BaseData();
  return obj ? obj->GetComponent<MapObjAllianceBuildingInfoComponent>() : nullptr;
}

void ConstructionModel::UpdateConstruction(bool isBuilding) {
  if (!isBuilding) DestroyBuildingAnimation();
  else if (VF::IsInvalid(_buildingModelHandle)) ShowBuildingAnimation();
  else UpdateBuildingPhaseEffect();
}

void ConstructionModel::ShowBuildingAnimation() {
  const auto* building = Building();
  if (!building || !building->AllianceBuildShowConfig || !building->ModelMapConfig || VF::IsValid(_buildingModelHandle)) return;
  const ObjectDataBase& obj = *content_.Data();
  _buildingModelHandle = VF::CreateCommonlyGameObject(CommonlyGameObjType::AnimationGameObject,
                                                      VF::GetKeyForMapObj(int(obj.ObjType()), obj.id, keyIndex_));
  SimpleGameObjParam param;
  param.ResName(std::string(building->AllianceBuildShowConfig->Animation) + ".prefab");
  param.Layer(13);
  param.SetLocalRotationAndScale(float(building->ModelMapConfig->Rotation), building->AllianceBuildShowConfig->AnimationScale);
  VF::SetParam(_buildingModelHandle, param);
  VF::AttachTo(_buildingModelHandle, content_.MainGO());
  VF::SetVisible(_buildingModelHandle, _buildingModelVisible = true);
  VF::Load(_buildingModelHandle, {&content_, [this](int32_t handle) { OnBuildingModelLoaded(handle); }});
}

void ConstructionModel::OnBuildingModelLoaded(int32_t handle) {
  // A scaffold may be destroyed and replaced while it loads; comparing handles ignores the
  // callback of the old one.
  if (content_.IsShowing() && handle == _buildingModelHandle) UpdateBuildingPhaseEffect();
}

void ConstructionModel::UpdateBuildingPhaseEffect(int32_t lod) {
  const auto* building = Building();
  if (!building || !VF::IsLoaded(_buildingModelHandle)) return;
  // A lod of -1 stands for the map's current one.
  const bool inSight = ConstructionInSight(lod == -1 ? content_.MapLod() : lod);
  if (std::exchange(_buildingModelVisible, inSight) != inSight) VF::SetVisible(_buildingModelHandle, inSight);
  if (inSight) PlayPhase(*building);
  else _buildingPhase = 0;
  // Out of sight the pause is lifted too, even for a failed building, and it is set again on
  // return.
  Pause(inSight && building->AlncBuildState() == Message::BUILD_STATE_FAIL);
}

void ConstructionModel::PlayPhase(const MapObjAllianceBuildingInfoComponent& building) {
  const auto& limits = CommonParam<std::vector<float>>::GetValue(CommonGameParams::BuildingAnimation);
  if (limits.size() != 3) return VlkGame::D::Error("TableCommon_GameParams BuildingAnimation is error");
  const float reached = AllianceTerritoryMod::Inst().CalcAlncDurabilityPercent(&building);
  // The limits must ascend. With 30, 60 and 100, say, 45 gives phase 2; anything above the last
  // limit keeps the current phase.
  const int32_t phase = reached <= limits[0] ? 1 : reached <= limits[1] ? 2 : reached <= limits[2] ? 3 : _buildingPhase;
  if (std::exchange(_buildingPhase, phase) != phase && building.AllianceBuildShowConfig)
    VF::PlayAnimation(_buildingModelHandle, Format("{0}@anim0{1}", building.AllianceBuildShowConfig->Animation, phase));
}

void ConstructionModel::Pause(bool pause) {
  if (std::exchange(_buildingPause, pause) != pause) pause ? VF::Pause(_buildingModelHandle) : VF::Resume(_buildingModelHandle);
}

void ConstructionModel::DestroyBuildingAnimation() {
  if (VF::IsInvalid(_buildingModelHandle)) return;
  Pause(false);  // it goes to the cache
  VF::Detach(_buildingModelHandle);
  VF::DestroyGameObject(_buildingModelHandle, true, false);
  // Without this reset, a new scaffold in the same phase as the last would count as already
  // playing.
  _buildingPhase = 0;
  _buildingModelVisible = false;
}

}  // namespace SlgGame
