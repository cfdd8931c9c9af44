#include "worldmap/objects/MapObjMgrMod.h"
#include "worldmap/objects/cities/MapCity.h"
#include "worldmap/objects/cities/buildings/CityBuildingBase.h"
#include "worldmap/objects/cities/buildings/MapCityBuilding.h"

namespace SlgGame {

MapCityMapObj* MapObjMgrMod::CreateCity(MapCity* mapCity) {
  RemoveMapObj(mapCity->id);
  AddMapObj(owned_.emplace_back(std::make_unique<MapCityMapObj>(mapCity)).get());
  return mapCity->MapCityMapObj = static_cast<MapCityMapObj*>(GetMapObj(mapCity->id));
}

MapCityBuilding* MapObjMgrMod::CreateCityBuilding(CityBuildingBase* cityBuilding) {
  RemoveMapObj(cityBuilding->id);
  AddMapObj(owned_.emplace_back(std::make_unique<MapCityBuilding>(cityBuilding)).get());
  return static_cast<MapCityBuilding*>(GetMapObj(cityBuilding->id));
}

}  // namespace SlgGame
