/*
 * Merges records of an alliance's trap into the component and picks the boss row that belongs to
 * its state. Two bits tell readers apart what happened: one for a new state, one for an attack to
 * play. Times, names and target are overwritten without raising either.
 */
#include "worldmap/objects/components/buildings/MapObjAllianceTrapComponent.h"

#include "config/tables/TableAlliance_Boss_Main.h"
#include "messages/game/map_objects.h"

namespace SlgGame {

bool MapObjAllianceTrapComponent::LoadData(const Message::MapObjectAllianceTrap* record) {
  if (!record) return false;
  // The query runs only when the state moves, so the row stays paired with State; Clear resets
  // both together.
  if (record->HasState() && Store(State, record->State(), Bit::MapAllianceTrapChanged))
    _BossMainConfig = TableMain::TableAlliance_Boss_Main::Query().Key_State(State).ReadOne();
  if (record->HasStateStartTime()) StateStartTime = record->StateStartTime();
  if (record->HasStateEndTime()) StateEndTime = record->StateEndTime();
  if (record->HasAllianceId()) AllianceId = record->AllianceId();
  if (record->HasAllianceNick()) allianceNick = record->AllianceNick();
  if (record->HasAllianceName()) allianceName = record->AllianceName();
  // Raised for each record that carries the action, even with the same value, so a second attack
  // is reported again.
  if (record->HasAttackAction()) {
    IsPlayAttackAction = record->AttackAction();
    _dirty |= Bit::MapAllianceTrapPlaySkill;
  }
  if (record->HasAttacActionkTargetId()) TargetId = record->AttacActionkTargetId();
  return true;
}

void MapObjAllianceTrapComponent::Clear() {
  AllianceId = StateStartTime = StateEndTime = State = 0;
  IsPlayAttackAction = false;
  TargetId = 0;
  allianceNick.clear();
  allianceName.clear();
  _BossMainConfig = nullptr;
  _dirty = 0;
}

}  // namespace SlgGame
