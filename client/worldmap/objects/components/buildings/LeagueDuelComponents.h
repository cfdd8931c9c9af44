/*
 * Holds what is known of a league duel building and of its drops. Setters of the building go
 * through Store with one of two bits, one for state and times and one for who holds it, so
 * listeners can refresh either side alone. Its table row is kept beside the id and changes with
 * it. The drop component stores plain values and raises no bits.
 */
#pragma once
#include <string>

#include "worldmap/objects/model/IMapObjDataComponent.h"

namespace SlgGame {

namespace TableMain {
struct TableArsenal_Building;
}

// Protect is 0 and the default, so a new building shows its protected icon once it has a row.
enum class EBuildState : int32_t { Protect, Open };

// A building of the league duel: its state, and who holds it.
class LeagueDuelBuildBasicesComponent : public IMapObjDataComponent {
 public:
  using IMapObjDataComponent::IMapObjDataComponent;

  int32_t TableId() const { return _tabId; }
  // Swaps the row along with the id but raises no bit by itself.
  void TableId(int32_t id);
  // Null until an id other than 0 has been set, so check it before use.
  const TableMain::TableArsenal_Building* Config() const { return _config; }
  std::string MiniMapIcon() const;  // "" where the row has none for this state

  EBuildState State() const { return _state; }
  void State(EBuildState state) { Store(_state, state, kState); }
  int32_t SubState() const { return _subState; }
  // What a phase means depends on State: MiniMapIcon ignores it while the building is protected.
  void SubState(int32_t state) { Store(_subState, state, kState); }
  int32_t StateEndTime() const { return _stateEndTime; }
  void StateEndTime(int32_t time) { Store(_stateEndTime, time, kState); }
  int32_t SubStateEndTime() const { return _subStateEndTime; }
  void SubStateEndTime(int32_t time) { Store(_subStateEndTime, time, kState); }
  int32_t SubStateStartTime() const { return _subStateStartTime; }
  void SubStateStartTime(int32_t time) { Store(_subStateStartTime, time, kState); }

  int64_t AllianceId() const { return _controlAllianceId; }
  // The holder also decides between our icon and the others' in phases 2 and 3, so a minimap has
  // to listen for kInfo as well as kState.
  void AllianceId(int64_t id) { Store(_controlAllianceId, id, kInfo); }
  const std::string& AllianceName() const { return _controlAllianceName; }
  void AllianceName(std::string_view name) { Store(_controlAllianceName, name, kInfo); }
  const std::string& AllianceNick() const { return _controlAllianceNick; }
  void AllianceNick(std::string_view nick) { Store(_controlAllianceNick, nick, kInfo); }
  const std::string& OccupyFirstPlayerName() const { return _occupyFirstPlayerName; }
  void OccupyFirstPlayerName(std::string_view name) { Store(_occupyFirstPlayerName, name, kInfo); }
  const std::string& FirstOccupyPlayerName() const { return _firstOccupyPlayerName; }
  void FirstOccupyPlayerName(std::string_view name) { Store(_firstOccupyPlayerName, name, kInfo); }
  int64_t FirstOccupyAllianceId() const { return _firstOccupyAllianceId; }
  void FirstOccupyAllianceId(int64_t id) { Store(_firstOccupyAllianceId, id, kInfo); }

  void Clear() override;

 private:
  // Names for the two bits, to keep each setter with its group; a new field should take the one
  // whose listeners show it.
  static constexpr uint64_t kState = Bit::LeagueDuelBuildStateChange;
  static constexpr uint64_t kInfo = Bit::LeagueDuelBuildInfoChange;

  const TableMain::TableArsenal_Building* _config = nullptr;
  EBuildState _state = EBuildState::Protect;
  // 0 is also the id of no row: TableId(0) on a new component equals it and looks nothing up.
  int32_t _tabId = 0, _subState = 0, _stateEndTime = 0, _subStateEndTime = 0, _subStateStartTime = 0;
  int64_t _controlAllianceId = 0, _firstOccupyAllianceId = 0;
  std::string _controlAllianceName, _controlAllianceNick, _occupyFirstPlayerName, _firstOccupyPlayerName;
};

// What such a building has dropped.
class LeagueDuelDropBasicesComponent : public IMapObjDataComponent {
 public:
  using IMapObjDataComponent::IMapObjDataComponent;

  const TableMain::TableArsenal_Building* Config = nullptr;
  // Public and written directly, so a change in it isn't reported.
  int32_t DropCnt = 0;
  int32_t BuildingTableID() const { return tabID; }
  // Sets Config too; writing Config alone would leave it out of step with the id.
  void BuildingTableID(int32_t id);
  void Clear() override {
    // The id goes back to 0 together with the row, so that setting the former id again fetches its
    // row anew.
    DropCnt = tabID = 0;
    Config = nullptr;
  }

 private:
  int32_t tabID = 0;
};

}  // namespace SlgGame
