/*
 * Loads an alliance trap and decides from its config row how it looks. The base data and the trap
 * data are read first, because the row is looked up from the trap component. The row then gives
 * the rotation and either a fixed model or a group of monsters.
 */
#include "worldmap/objects/kinds/alliance/MapAllianceTrap.h"

#include "config/tables/TableAlliance_Boss_Main.h"
#include "config/tables/TableMonster_Deploy.h"
#include "engine/core/D.h"
#include "messages/game/map_objects.h"
#include "worldmap/objects/components/MapObjModelInfoComponent.h"
#include "worldmap/objects/components/MapObjPositionComponent.h"
#include "worldmap/objects/kinds/alliance/MapAllianceTrapContent.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"

namespace SlgGame {

using VlkGame::D;

MapAllianceTrap::MapAllianceTrap()
    : MapBuild(Kind),
      _basicesData(AddComponent<MapObjAllianceTrapComponent>()),
      _armySoldierData(AddComponent<MapObjArmySoldierComponent>()) {}

MapAllianceTrapContent* MapAllianceTrap::Content() const { return dynamic_cast<MapAllianceTrapContent*>(baseContent); }
bool MapAllianceTrap::IsMyAlliance() const { return PlayerBaseDataMain::Inst().AllianceId == AllianceId(); }
host::Quat MapAllianceTrap::Rotation() const { return _positionData->Rotation(); }

std::array<int32_t, 2> MapAllianceTrap::Size() const {
  const auto* row = AllianceBossMainConfig();
  // A missing row or a Size with fewer than two numbers counts as one tile by one.
  return row && row->Size.size() >= 2 ? std::array{row->Size[0], row->Size[1]} : std::array{1, 1};
}

bool MapAllianceTrap::LoadData(const Message::MapObject& msg) {
  // Remembered so that a faulty Size is reported when the row changes and not on each message.
  const auto* before = AllianceBossMainConfig();
  // A message without a trap part is accepted and keeps the earlier state; if either load fails,
  // the steps below are skipped.
  if (!MapBuild::LoadData(msg) || (msg.AllianceTrap() && !LoadData(msg.AllianceTrap()))) return false;
  const auto* row = AllianceBossMainConfig();
  if (!row) return D::Error("[MapAllianceTrap.LoadData] id={0}: Alliance_Boss_Main has no row of state {1}", id, State()), false;
  if (row != before && row->Size.size() < 2) D::Error("Alliance_Boss_Main {0}: Size needs a width and a height", row->id);

  _positionData->Direction(row->FacsLockRotation);
  if (row->ModelId != 0) {
    _modelInfoData->SetModel(row->ModelId);
  } else {
    monsterDeploy = TableMain::TableMonster_Deploy::Get(row->MonsterId);
    // The units are laid out with the trap's size, so the row must already be in place when Size()
    // is called.
    _armySoldierData->SetUnitInfos(monsterDeploy, Size());
  }
  return true;
}

}  // namespace SlgGame
