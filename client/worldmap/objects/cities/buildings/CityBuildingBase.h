#pragma once
// A building inside a city, such as a gate, from a row of MapPos_City_Building. The hot-update half derives the kinds and owns them.
#include "worldmap/objects/cities/bases/MapStronghold.h"

namespace SlgGame {

class CityBuildingContentBase;
class MapCity;
class MapCityBuilding;
class MapCommonMarch;
namespace Message {
class BattleState;
class CityBuildBase;
class MapObjectCityBuild;
class ScoutMapCityMsg;
}  // namespace Message
namespace TableMain {
struct TableMapPos_City_Building;
}

class CityBuildingBase : public Placed<ClientObjBase> {
 public:
  // It stands in the registry, under its row's id, until it ends.
  CityBuildingBase(SlgGame::MapCity* mapCity, const TableMain::TableMapPos_City_Building* buildingPosCfg);
  ~CityBuildingBase() override;

  SlgGame::MapCityBuilding* MapCityBuilding = nullptr;  // none once the registry has removed it
  CityBuildingContentBase* Content = nullptr;           // the kind sets it
  SlgGame::MapCity* MapCity() const;
  const TableMain::TableMapPos_City_Building* BuildingPosCfg() const { return _buildingPosCfg; }
  bool IsLoadData() const { return _isLoadData; }
  int32_t Level() const { return _level; }

  // The city's.
  int32_t ModelWidth() const override;
  int32_t ModelHeight() const override;
  int64_t AllianceId() const override;
  std::string AllianceNick() const override;

  bool Contains(const host::Vec3& pos) const;
  host::Vec3 GetMinDistanceCenterBattlePointPos(const host::Vec3& pos) const;  // where an army that comes from there fights

  virtual MapCommonMarch* MineMarchInBuild() const;
  virtual void LoadData(const Message::CityBuildBase& msg);
  virtual void LoadData(const Message::MapObjectCityBuild&) {}
  virtual void LoadData(const Message::BattleState&) {}

 private:
  Ref<SlgGame::MapCity> _mapCity;
  const TableMain::TableMapPos_City_Building* _buildingPosCfg;
  std::vector<host::Vec3> _battlePointPosList;
  bool _isLoadData = false;
  int32_t _level = 0;
};

// One that has a garrison, and can be scouted.
class CityBuildingDefendBase : public CityBuildingBase {
 public:
  using CityBuildingBase::CityBuildingBase;

  int32_t ScoutSec() const { return _scoutSec; }
  int32_t ScoutIndex() const { return _scoutIndex; }
  int64_t ShareMailId() const { return _shareMailId; }
  virtual void LoadScoutData(const Message::ScoutMapCityMsg& msg);

 private:
  int32_t _scoutSec = 0, _scoutIndex = 0;
  int64_t _shareMailId = 0;
};

}  // namespace SlgGame
