/*
 * Turns the table's rows into cities, finds them by id or place, and moves them to new ids when
 * the server changes. The array serves for walking in row order, while the map shares ownership
 * and is keyed by id, so both have to be kept in step. Ids include the server number, which is why
 * a change of server touches the map, the registry and the shown objects together.
 */
#include "worldmap/objects/cities/MapCityMgr.h"

#include "config/tables/TableFamousCity_Main.h"
#include "engine/core/D.h"
#include "worldmap/objects/MapKinds.h"
#include "worldmap/objects/cities/MapCityMapObj.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"
#include "worldmap/scene/nodes/NodeHelper.h"
#include "worldmap/view/ActiveMap.h"

namespace SlgGame {

using VlkGame::D;

MAP_LAYER(City, ClientObjectLayerHandler<MapCity, MapCityContent>);

MapCityMgr& MapCityMgr::Inst() {
  static auto* inst = new MapCityMgr;
  return *inst;
}

// Row 7001 on server 12 gives 70011400012, and dividing by the row step gives 7001 back. That
// holds as long as the server number stays below 8,600,000.
int64_t MapCityMgr::ConfigIdToObjId(int32_t rowId) {
  return ConfigIdToObjIdByServerId(rowId, PlayerBaseDataMain::Inst().CurrentServerID());
}

// False means there is no table or it has no rows. Rows that InitData refuses are skipped, and the
// result is still true.
bool MapCityMgr::InitDataFromTable() {
  auto rows = TableMain::TableFamousCity_Main::array();
  if (!rows) return D::Error("[MapCityMgr.InitDataFromTable] TableFamousCity_Main.array is null!"), false;
  if (rows.empty()) {  // a world needs none
    host::Console::Write(host::LogType::Log, "[MapCityMgr.InitDataFromTable] TableFamousCity_Main.array.cout=0!");
    return false;
  }
  for (const auto* row : rows) {
    auto city = std::make_shared<MapCity>();
    if (!row || !city->InitData(row)) continue;
    // The index is taken before the push, so it equals the city's place in the array.
    city->IndexInMgr = int32_t(_dataArray.size());
    _dataArray.push_back(city.get());
    _dataMap[city->id] = city;
  }
  return true;
}

// The registry outlasts the map, and the next one brings the same ids again.
void MapCityMgr::Clear() {
  // The copy shares ownership, so the cities outlive the base class's Clear and the loop can still
  // read them.
  auto cities = _dataMap;
  ClientObjectMgrBase::Clear();
  for (const auto& [id, city] : cities)
    if (city->MapCityMapObj) MapObjMgrMod::Inst().RemoveMapObj(id);
}

void MapCityMgr::CrossServerSynCityID() {
  // Who hears that a city has another holder may end the map.
  for (size_t i = 0; i < _dataArray.size(); ++i) {
    MapCity* city = _dataArray[i];
    const int64_t oldId = city->id, newId = ConfigIdToObjId(city->CityPosCfg()->id);
    if (newId != oldId) {
      // The registry is told while the city still has its old id.
      if (city->MapCityMapObj) MapObjMgrMod::Inst().ChangeObjId(oldId, newId);
      // Extracting the node lets its key change without releasing the city it owns.
      auto entry = _dataMap.extract(oldId);
      entry.key() = city->id = newId;
      _dataMap.insert(std::move(entry));
      MapObjMgrMod::RekeyShown(*city, oldId, _ownerLayer);
      if (city->Content()) city->Content()->ResProxy->ReAddClickInfo();
    }
    if (!city->MapCityMapObj) MapObjMgrMod::Inst().CreateCity(city);
    // This comes last because it sends out notices under the city's id, which must be the new one
    // by then. Nothing uses the city after it in this round.
    if (newId != oldId) city->ForgetRecords();
  }
}

// Compares squared distances on the ground, which gives the same order without a root. There is no
// limit on distance, so null comes back only when there are no cities; on a tie the earlier row
// wins.
MapCity* MapCityMgr::FindCityBuilding(const host::Vec3& position) const {
  auto nearest = std::ranges::min_element(_dataArray, {}, [&](const MapCity* city) {
    host::Vec3 way = city->Position() - position;
    return way.x * way.x + way.z * way.z;
  });
  return nearest == _dataArray.end() ? nullptr : *nearest;
}

MapCity* MapCityMgr::FindCityBuildingByGridSize(const host::Vec3& position) const {
  for (MapCity* city : _dataArray)
    if (city->ContainsGridSize(position)) return city;
  return nullptr;
}

// The same list is emptied and filled on each call, and stays empty without a loaded scene or a
// layer. The layer's ID becomes one bit of a 64-bit mask.
const std::vector<int64_t>& MapCityMgr::GetShowCitys() {
  _borderList.clear();
  if (const auto* scene = Velkin::BigSceneFx::LoadedScene(); scene && _ownerLayer)
    Velkin::BigSceneFx::NodeHelper::QueryObjects(scene->currentKnow.ViewPos, scene->currentKnow.ViewRadius, 1ull << _ownerLayer->ID,
                                                 0, false, _borderList, false);
  return _borderList;
}

void MapCityMgr::RefreshTheCityUI() {
  for (MapCity* city : _dataArray)
    if (city->IsLoadedAndVisible()) city->Content()->ResProxy->ShowOrRefreshUI();
}

}  // namespace SlgGame
