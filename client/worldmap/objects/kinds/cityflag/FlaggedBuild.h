/*
 * Common base of buildings that belong to an alliance. It keeps the alliance's data in a component
 * added on construction, fills that from server records through LoadAlliance, and describes the
 * map kind through KindOf for whatever type a subclass passes.
 */
#pragma once
#include "worldmap/objects/components/owner/MapObjAllianceInfoComponent.h"
#include "worldmap/objects/constants/MapConst.h"
#include "worldmap/objects/kinds/building/MapBuildBattle.h"

namespace SlgGame {

// A building that an alliance has put up, and that shows by an effect whether that is the player's.
class FlaggedBuild : public MapBuildBattle {
 public:
  const std::string& NickName() const { return _allianceData->AllianceNick(); }
  const std::string& AllianceName() const { return _allianceData->AllianceName(); }
  const SlgGame::AllianceFlagData& AllianceFlagData() const { return _allianceData->AllianceFlagData(); }

  static constexpr KindInfo KindOf(eMapObjType type) {
    return {.type = type,
            .contentFlag = KindInfo::kBuildingFlags,
            .clickType = MapConst::ClickType_CityFlag,
            .colliders = true,
            .node = {.vertexInfogHide = true, .overrideRadius = 1},
            .states = KindInfo::ModelAt(1, 2)};
  }

 protected:
  explicit FlaggedBuild(const KindInfo& kind) : MapBuildBattle(kind), _allianceData(AddComponent<MapObjAllianceInfoComponent>()) {}

  // Works for any record with these Has and get methods. Fields the record lacks keep their
  // earlier values, so a partial update does not wipe the alliance.
  template <class Record>
  void LoadAlliance(const Record& record) {
    if (record.HasAllianceId()) _allianceData->AllianceId(record.AllianceId());
    if (record.HasAllianceName()) _allianceData->AllianceName(record.AllianceName());
    if (record.HasAllianceNick()) _allianceData->AllianceNick(record.AllianceNick());
  }

  MapObjAllianceInfoComponent* const _allianceData;
};

}  // namespace SlgGame
