/*
 * Loads the flag of a famous city from server messages and decides who may see it. Each refresh
 * event recomputes the visibility from state and alliance, and the view state swaps the effect
 * when the alliance changes.
 */
#include "worldmap/objects/kinds/cityflag/MapFamousCityFlag.h"

#include "config/tables/TableFamousCity_Param.h"
#include "messages/game/map_objects.h"
#include "worldmap/objects/MapKinds.h"
#include "worldmap/objects/cities/MapCityUtil.h"
#include "worldmap/objects/components/MapObjModelInfoComponent.h"
#include "worldmap/objects/display/layers/MapObjectLayerHandler.h"

namespace SlgGame {

MAP_KIND(CityFlag, MapFamousCityFlag, MapObjectLayerHandler<MapFamousCityFlag, MapFamousCityFlagContent>);

bool MapFamousCityFlag::LoadData(const Message::MapObject& msg) {
  FlaggedBuild::LoadData(msg);
  if (msg.FamousCityFlag()) LoadData(*msg.FamousCityFlag());
  // The model comes from the configuration, not the message; without a configuration it stays as
  // it was.
  if (const auto* parameters = MapCityUtil::GetConfig()) _modelInfoData->SetModel(parameters->FlagModelID);
  return true;
}

void MapFamousCityFlag::LoadData(const Message::MapObjectFamousCityFlag& flag) {
  LoadAlliance(flag);
  if (flag.HasAllianceIcon()) _allianceData->AllianceBanner(flag.AllianceIcon());
  if (flag.HasState()) _flagData->State(flag.State());
  if (flag.HasCityObjId()) _flagData->CityObjId(flag.CityObjId());
  if (flag.HasEndTime()) _flagData->StateEndTime(flag.EndTime());
}

void MapFamousCityFlag::OnRefreshEvent(uint64_t& mask) {
  FlaggedBuild::OnRefreshEvent(mask);
  RefreshForceInVisible();
}

// In states 0 and 1 only the owning alliance sees the flag, in state 2 everyone does. Any other
// state keeps the last visibility.
void MapFamousCityFlag::RefreshForceInVisible() {
  if (State() == 0 || State() == 1) ForceInVisible(!IsMyAlliance());
  else if (State() == 2) ForceInVisible(false);
}

void MapFamousCityFlagViewState_Model::OnRefresh(Content* owner, uint64_t mask) {
  // The effect depends on whose alliance it is, so it must be chosen again.
  if (mask & DataRefreshedBitFlag::AllianceChanged) owner->ResProxy->RefreshAllianceFlagEffect();
  BuildingModelState::OnRefresh(owner, mask);
}

}  // namespace SlgGame
