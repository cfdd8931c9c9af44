/*
 * Looks up the table rows for league duel buildings and their drops, and works out a building's
 * icon on the minimap from its state, phase and holder.
 */
#include "worldmap/objects/components/buildings/LeagueDuelComponents.h"

#include "config/tables/TableArsenal_Building.h"
#include "engine/core/D.h"
#include "host/base/Text.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"

namespace SlgGame {

using TableMain::TableArsenal_Building;

void LeagueDuelBuildBasicesComponent::TableId(int32_t id) {
  // The row is fetched when the id changes, so setting the same one again costs no lookup.
  if (std::exchange(_tabId, id) != id) _config = TableArsenal_Building::Get(id);
}

std::string LeagueDuelBuildBasicesComponent::MiniMapIcon() const {
  // Limits an open building to phases 0 to 3, which keeps the entry number below between 0 and 5.
  bool known = _state == EBuildState::Protect || (_state == EBuildState::Open && _subState >= 0 && _subState <= 3);
  if (!_config || !known) return "";
  // Protected; free; being taken by us, by others; held by us, by others.
  size_t part = _state == EBuildState::Protect ? 0 : 1;
  // Two entries for each phase, ours first: phase 2 gives 2 or 3, and phase 3 gives 4 or 5.
  if (part == 1 && _subState >= 2) part = size_t(_subState * 2 - 2) + (_controlAllianceId != PlayerBaseDataMain::Inst().AllianceId);
  auto icons = host::Split(_config->map_build_icon, "#");
  if (part < icons.size()) return std::string(icons[part]);
  VlkGame::D::Error("Arsenal_Building {0}: map_build_icon has no entry {1}", _tabId, part);
  return "";
}

void LeagueDuelBuildBasicesComponent::Clear() {
  _config = nullptr;
  // With Protect and no row, MiniMapIcon returns "" until TableId is set again.
  _state = EBuildState::Protect;
  _controlAllianceId = _firstOccupyAllianceId = 0;
  _tabId = _subState = _stateEndTime = _subStateEndTime = _subStateStartTime = 0;
  for (std::string* name : {&_controlAllianceName, &_controlAllianceNick, &_occupyFirstPlayerName, &_firstOccupyPlayerName})
    name->clear();
}

void LeagueDuelDropBasicesComponent::BuildingTableID(int32_t id) {
  if (std::exchange(tabID, id) != id) Config = TableArsenal_Building::Get(id);
}

}  // namespace SlgGame
