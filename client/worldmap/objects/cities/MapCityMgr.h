#pragma once
#include "worldmap/objects/cities/MapCity.h"
#include "worldmap/objects/cities/view/MapCityContent.h"
#include "worldmap/objects/display/layers/ClientObjectMgrBase.h"

namespace SlgGame {

// Owns the cities of the loaded map.
class MapCityMgr : public ClientObjectMgrBase<MapCity, MapCityContent> {
 public:
  static MapCityMgr& Inst();

  // An id holds the row, the kind and the server.
  static int64_t ConfigIdToObjId(int32_t rowId);
  static int64_t ConfigIdToObjIdByServerId(int32_t rowId, int32_t serverId) { return rowId * kRowStep + 1'400'000 + serverId; }
  static int32_t ObjIdToConfigId(int64_t objId) { return int32_t(objId / kRowStep); }
  void CrossServerSynCityID();  // after the map has changed its server

  MapCity* FindCityBuilding(const host::Vec3& position) const;  // the nearest
  MapCity* FindCityBuildingByTabId(int32_t rowId) const { return GetObject(ConfigIdToObjId(rowId)); }
  MapCity* FindCityBuildingByGridSize(const host::Vec3& position) const;
  const std::vector<int64_t>& GetShowCitys();  // around the view; until the next call
  void RefreshTheCityUI();
  bool IsShowCenterCityTimeline = false;

  // The map knows no land that belongs to a city.
  bool GetCityIdByCoord(int32_t /*x*/, int32_t /*y*/, int64_t& id) const {
    id = 0;
    return false;
  }
  bool GetCityIdByIndex(int32_t /*index*/, int64_t& id) const {
    id = 0;
    return false;
  }
  bool GetCityIdByTerritoryId(int32_t /*territoryId*/, int64_t& id) const {
    id = 0;
    return false;
  }
  bool GetLandformIdByTerritoryId(int32_t /*territoryId*/, int64_t& id) const {
    id = 0;
    return false;
  }

  host::Vec2 Radius() const override { return {30, 30}; }
  bool InitDataFromTable() override;
  void Clear() override;

 private:
  static constexpr int64_t kRowStep = 10'000'000;
  std::vector<int64_t> _borderList;
};

}  // namespace SlgGame
