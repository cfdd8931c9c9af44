/*
 * Sets up a city's building from its table row, registers it with the map's objects and answers
 * questions about its place and state. The constructor fills id, battle points and position before
 * it registers, and the destructor undoes the registration. Size and alliance are asked of the
 * city each time, with neutral values if there is none. Server messages change only the fields
 * they carry.
 */
#include "worldmap/objects/cities/buildings/CityBuildingBase.h"

#include "config/tables/TableMapPos_City_Building.h"
#include "engine/core/D.h"
#include "host/base/Text.h"
#include "messages/game/alliance.h"
#include "messages/game/map_objects.h"
#include "worldmap/objects/cities/MapCity.h"
#include "worldmap/objects/cities/buildings/MapCityBuilding.h"
#include "worldmap/objects/player/PlayerMarchData.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"

namespace SlgGame {

using host::Vec3;

namespace {

// Reads "x|y|z", so "10|0|25.5" gives (10, 0, 25.5). Fewer than three parts, or one that is no
// number, gives nothing; further parts are ignored.
std::optional<Vec3> ParsePoint(std::string_view text) {
  auto numbers = host::Split(text, "|");
  if (numbers.size() < 3) return std::nullopt;
  auto x = host::ParseNumber<float>(numbers[0]), y = host::ParseNumber<float>(numbers[1]), z = host::ParseNumber<float>(numbers[2]);
  return x && y && z ? std::optional(Vec3(*x, *y, *z)) : std::nullopt;
}

}  // namespace

// The row is read at once and its pointer kept, so it must not be null and must outlive the
// building.
CityBuildingBase::CityBuildingBase(SlgGame::MapCity* mapCity, const TableMain::TableMapPos_City_Building* buildingPosCfg)
    : _mapCity(mapCity), _buildingPosCfg(buildingPosCfg) {
  // Set first, because the log messages below name the row by it and the registration comes last.
  id = buildingPosCfg->id;
  for (std::string_view text : buildingPosCfg->BattlePointPos) {
    if (auto point = ParsePoint(text)) _battlePointPosList.push_back(*point);
    else if (!text.empty()) VlkGame::D::Error("[CityBuildingBase] MapPos_City_Building {0}: \"{1}\" is no point", id, text);
  }
  SetPosition(buildingPosCfg->Position);
  // Comes after the fields are filled, since it hands out this object. The derived kind is not
  // built yet, so its overrides are not in force during the call.
  MapCityBuilding = MapObjMgrMod::Inst().CreateCityBuilding(this);
}

CityBuildingBase::~CityBuildingBase() {
  if (!MapCityBuilding) return;
  // The link back is cut before the removal, so that nothing reached from there can lead to a
  // building that is half destroyed.
  MapCityBuilding->CityBuilding = nullptr;
  MapObjMgrMod::Inst().RemoveMapObj(MapCityBuilding->id);
}

MapCity* CityBuildingBase::MapCity() const { return _mapCity; }
int32_t CityBuildingBase::ModelWidth() const { return _mapCity ? _mapCity->ModelWidth() : 1; }
int32_t CityBuildingBase::ModelHeight() const { return _mapCity ? _mapCity->ModelHeight() : 1; }
int64_t CityBuildingBase::AllianceId() const { return _mapCity ? _mapCity->AllianceId() : 0; }
std::string CityBuildingBase::AllianceNick() const { return _mapCity ? _mapCity->AllianceNick() : ""; }

bool CityBuildingBase::Contains(const Vec3& pos) const {
  // Distance on the ground plane, height left out, with the edge counted as inside. With a
  // BattleRange of 5, a point 3 and 4 away lies at exactly 5 and is contained. The radius is at
  // least 0.1, even where the row has zero.
  return std::hypot(pos.x - _position.x, pos.z - _position.z) <= std::max(_buildingPosCfg->BattleRange, 0.1f);
}

Vec3 CityBuildingBase::GetMinDistanceCenterBattlePointPos(const Vec3& pos) const {
  // Also guards the next line, as min needs a range that is not empty.
  if (_battlePointPosList.empty()) return _position;
  return std::ranges::min(_battlePointPosList, {}, [&](const Vec3& point) { return glm::distance(point, pos); });
}

MapCommonMarch* CityBuildingBase::MineMarchInBuild() const {
  // In a city that is not my alliance's, no march is looked for and the result is null.
  if (_mapCity && _mapCity->IsMyAlliance()) return PlayerMarchData::Inst().GetArmyByTargetId(id);
  return nullptr;
}

void CityBuildingBase::LoadData(const Message::CityBuildBase& msg) {
  // Set by any such message, even one without a level, in which case the level known before stays.
  _isLoadData = true;
  if (msg.HasBuildLevel()) _level = msg.BuildLevel();
}

void CityBuildingDefendBase::LoadScoutData(const Message::ScoutMapCityMsg& msg) {
  if (msg.HasScoutSec()) _scoutSec = msg.ScoutSec();
  if (msg.HasScoutIndex()) _scoutIndex = msg.ScoutIndex();
  if (msg.HasShareMailId()) _shareMailId = msg.ShareMailId();
  // Sent after all fields are stored, so listeners read the new values together. It is sent even
  // if the message carried none of them.
  EventHandler().Notify_DataRefreshed(0, false);
}

}  // namespace SlgGame
