/*
 * Builds an alliance resource point from its position row and the tables that the row refers to,
 * and keeps the holder's banner in both raw and decoded form. InitData must succeed before the
 * point is used, as it sets the id, the model and the place.
 */
#include "worldmap/objects/cities/points/MapAlncRes.h"

#include "config/TableResource_IconEx.h"
#include "config/tables/TableAlliance_map_resource.h"
#include "config/tables/TableMapPos_AllianceResource.h"
#include "config/tables/TableModel_Map.h"
#include "engine/core/D.h"
#include "localization/Lang.h"
#include "worldmap/objects/components/MapObjModelInfoComponent.h"

namespace SlgGame {

MapAlncRes::MapAlncRes() : _modelInfoComponent(AddComponent<MapObjModelInfoComponent>()) {}

// The row must not be null, and its pointer is kept in MapPosCfg, so it has to outlive the point.
bool MapAlncRes::InitData(const TableMain::TableMapPos_AllianceResource* row) {
  MapPosCfg = row;
  id = row->id;
  AlncConfig = TableMain::TableAlliance_map_resource::Get(row->ResourcesType, false);
  const auto* model = TableMain::TableModel_Map::Get(row->ModelID, false);
  // The first gap found is the one logged, and Position needs at least three numbers because
  // indices 0 to 2 are read below.
  if (const char* missing = !AlncConfig ? "ResourcesType" : !model ? "ModelID" : row->Position.size() < 3 ? "Position" : nullptr)
    return VlkGame::D::Error("[MapAlncRes.InitData] MapPos_AllianceResource {0} has no valid {1}", id, missing), false;

  GatherSpeed = float(AlncConfig->Production / 720);
  ResourceConfig = TableResource_IconEx::Get(AlncConfig->IncomeResourceType);
  _modelInfoComponent->SetModel(model);
  _position = {row->Position[0], row->Position[1], row->Position[2]};
  // Comes after SetModel because the component is passed along with the position to be corrected.
  CorrectPosition(_position, _modelInfoComponent);
  _radius = {1, 1};
  return true;
}

std::string MapAlncRes::ResourceName() const { return AlncConfig ? Lang::Get(AlncConfig->Name) : ""; }

void MapAlncRes::AllianceBanner(std::string_view banner) {
  _AllianceBanner = banner;
  // An empty banner drops the decoded flag, so AllianceFlagData returns null. Otherwise a fresh
  // flag is built each time and nothing of the previous one remains.
  if (banner.empty()) _allianceFlagData.reset();
  else _allianceFlagData.emplace().Recv(_AllianceBanner);
}

int32_t MapAlncRes::ModelWidth() const { return _modelInfoComponent->ModelWidth; }
int32_t MapAlncRes::ModelHeight() const { return _modelInfoComponent->ModelHeight; }

}  // namespace SlgGame
