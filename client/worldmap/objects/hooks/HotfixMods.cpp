/*
 * Works out what the map can answer from table rows, a building's component and one cached reply.
 * The alliance figures start from the server's last count and add or subtract the work done since,
 * so they move on between two messages.
 */
#include "worldmap/objects/hooks/HotfixMods.h"

#include "config/tables/TableCity_Level.h"
#include "config/tables/TableMapPos_City.h"
#include "game/TimeMod.h"
#include "localization/Lang.h"
#include "messages/game/map_objects.h"
#include "worldmap/objects/components/buildings/MapObjAllianceBuildingInfoComponent.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"

namespace SlgGame {

HomeLogicMod& HomeLogicMod::Inst() {
  static HomeLogicMod inst;
  return inst;
}

// Only a yes is cached. A no is asked again at each call, and an id below 1 never matches the
// cache.
bool HomeLogicMod::IsExploreCampBuilded() {
  const int64_t player = PlayerBaseDataMain::Inst().PlayerId;
  if (_playerIdCache >= 1 && _playerIdCache == player) return true;
  if (!MapMainFix::Ask(MapMainFix::IsExploreCampBuilded)) return false;
  _playerIdCache = player;
  return true;
}

// Two steps: the place's row gives the BuildingID, whose level row gives the name's key.
std::string MarketMod::GetCityName(int64_t buildId) {
  const auto* place = TableMain::TableMapPos_City::Get(buildId);
  const auto* level = place ? TableMain::TableCity_Level::Get(place->BuildingID) : nullptr;
  return level ? std::string(Lang::Get(level->LangCityName)) : "";
}

namespace {

// What has been built or gathered since the server last counted.
float WorkSince(AllianceTerritoryMod::Building building) {
  // With a speed of -2, a last count at 100 and the server at 130, this is 60.
  return std::abs(building->Speed()) * float(int64_t(TimeMod::Inst().GetServerTime()) - building->LastCalcTime);
}

}  // namespace

bool AllianceTerritoryMod::IsBuildingState(int32_t alncBuildState, int32_t, bool) {
  return alncBuildState == Message::BUILD_STATE_BUILD;
}

float AllianceTerritoryMod::CalcRemainRes(Building building) {
  if (!building) return 0;
  if (IsBuildingState(building->AlncBuildState())) return float(building->RemainRes());
  // While not under construction, the stock is the durability less the work: 500 with 60 gathered
  // leaves 440.
  return std::max(0.0f, float(building->Durability()) - WorkSince(building));
}

float AllianceTerritoryMod::CalcAlncBuildingDurability(Building building) {
  if (!building) return 0;
  const bool isFlag = building->AllianceBuildingType == eAllianceBuildingType::Flag;
  // A failed building, or a flag in its normal state, keeps the counted value, whatever its speed.
  const bool rests = building->AlncBuildState() == Message::BUILD_STATE_FAIL ||
                     (building->AlncBuildState() == Message::BUILD_STATE_NORMAL && isFlag);
  if (rests || building->Speed() == 0) return float(building->Durability());
  return std::max(0.0f, float(building->Durability()) + WorkSince(building));
}

float AllianceTerritoryMod::CalcAlncDurabilityPercent(Building building) {
  // A fraction, not a number out of 100: 300 of 400 at rest gives 0.75. A maximum of 0 gives 0
  // instead of a division.
  return building && building->DurabilityMax() ? CalcAlncBuildingDurability(building) / float(building->DurabilityMax()) : 0;
}

}  // namespace SlgGame
