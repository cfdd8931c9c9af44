/*
 * Answers small questions about the player's home, city names and alliance buildings from a hook,
 * the tables or the argument itself.
 */
#include "worldmap/objects/SmallMods.h"

#include "config/tables/TableCity_Level.h"
#include "config/tables/TableMapPos_City.h"
#include "localization/Lang.h"
#include "worldmap/objects/PlayerBaseDataMain.h"

namespace SlgGame {

HomeLogicMod& HomeLogicMod::Inst() {
  static HomeLogicMod inst;
  return inst;
}

bool HomeLogicMod::IsExploreCampBuilded() {
  const int64_t player = PlayerBaseDataMain::Inst().PlayerId;
  // Only a yes is remembered, and only for the player who got it; a no is asked again each time.
  if (_playerIdCache >= 1 && _playerIdCache == player) return true;
  if (!MapMainFix::Ask(MapMainFix::IsExploreCampBuilded)) return false;
  _playerIdCache = player;
  return true;
}

std::string MarketMod::GetCityName(int64_t buildId) {
  const auto* place = TableMain::TableMapPos_City::Get(buildId);
  // A missing row at either step ends in an empty name.
  const auto* level = place ? TableMain::TableCity_Level::Get(place->BuildingID) : nullptr;
  return level ? std::string(Lang::Get(level->LangCityName)) : "";
}

bool AllianceTerritoryMod::IsBuildingState(int32_t alncBuildState, int32_t, bool) { return alncBuildState == 1; }

}  // namespace SlgGame
