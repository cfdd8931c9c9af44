#pragma once
#include "worldmap/objects/cities/MapCityMapObj.h"

namespace SlgGame {

class CityBuildingBase;

// Takes the server's records for a building of a city, and is what marches aim at.
class MapCityBuilding : public StrongholdMapObj {
 public:
  explicit MapCityBuilding(CityBuildingBase* cityBuilding);

  CityBuildingBase* CityBuilding;  // none once either has ended

  SlgGame::MapCity* MapCity() const override;
  eMapObjType ObjType() const override;
  host::Vec3 Position() const override;
  std::string AllianceNick() const override;
  bool CanRelease() const override { return false; }  // no record could make it anew
  bool LoadData(const Message::MapObject& record) override;
  void OnRemove() override;
};

}  // namespace SlgGame
