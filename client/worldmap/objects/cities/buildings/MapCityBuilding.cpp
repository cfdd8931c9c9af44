/*
 * Stands in for a city building as a map object by asking the linked CityBuildingBase for its
 * answers, with neutral values once the link is gone. LoadData hands the battle and build parts of
 * a record on to the building.
 */
#include "worldmap/objects/cities/buildings/MapCityBuilding.h"

#include "messages/game/map_objects.h"
#include "worldmap/objects/cities/buildings/CityBuildingBase.h"

namespace SlgGame {

// The building must not be null, because its id is read here.
MapCityBuilding::MapCityBuilding(CityBuildingBase* cityBuilding) : StrongholdMapObj(cityBuilding->id), CityBuilding(cityBuilding) {}

MapCity* MapCityBuilding::MapCity() const { return CityBuilding ? CityBuilding->MapCity() : nullptr; }
eMapObjType MapCityBuilding::ObjType() const { return CityBuilding ? CityBuilding->ObjType() : eMapObjType{}; }
host::Vec3 MapCityBuilding::Position() const { return CityBuilding ? CityBuilding->Position() : host::Vec3(0); }
std::string MapCityBuilding::AllianceNick() const { return CityBuilding ? CityBuilding->AllianceNick() : ""; }

bool MapCityBuilding::LoadData(const Message::MapObject& record) {
  StrongholdMapObj::LoadData(record);
  if (CityBuilding && record.BattleState()) CityBuilding->LoadData(*record.BattleState());
  if (CityBuilding && record.Build()) CityBuilding->LoadData(*record.Build());
  return true;
}

void MapCityBuilding::OnRemove() {
  StrongholdMapObj::OnRemove();
  // The link is cut on both sides, so neither object keeps a pointer to the other.
  if (CityBuildingBase* building = std::exchange(CityBuilding, nullptr)) building->MapCityBuilding = nullptr;
}

}  // namespace SlgGame
