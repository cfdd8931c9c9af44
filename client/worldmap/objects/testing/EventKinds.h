/*
 * Makes one record per call for each kind of event object, with the rows and effect prefabs to go
 * with them. A test hands Files and kRows to the rig, builds a record, and may change it further,
 * as Dig does for a bounty. The ids set in the records, such as ActId 1 and TabId 1, match first
 * rows in the tables below, and the model ids there lead to the rig's own Model_Map.
 */
#pragma once
// Records, rows and effects of the kinds that tasks and activities put on the map. The models are those of KindsRig.
#include "game/TimeMod.h"
#include "worldmap/objects/testing/KindsRig.h"

namespace SlgGame {

struct EventKinds {
  using Record = Message::Held<Message::MapObject>;
  // Defaults, distinct for each kind; give another id to have two of one kind.
  static constexpr int64_t kFlag = 1'500'001, kBounty = 2'100'001, kTower = 3'000'001, kVortex = 3'100'001, kArsenal = 3'200'001,
                           kDrop = 3'300'001;

  // A stranger's treasure, at which nobody digs yet.
  static Record Bounty(int64_t id = kBounty) {
    // The type 4 is written twice, in the header's BountyHead and as SubType in the body. Change
    // both for another type.
    auto record = KindsRig::Record(id);
    record->ObjHeader()->BountyHead(Message::BountyHeadMapObject::New());
    record->ObjHeader()->BountyHead()->BountyType(4);
    record->ObjHeader()->BountyHead()->OwnerPlayerId(7);
    record->Bounty(Message::MapObjectBounty::New());
    record->Bounty()->SubType(4);
    record->Bounty()->ModelId(1);
    record->Bounty()->BountyId(55);
    return record;
  }
  // Puts ProBar 4 ahead of the server clock at the moment of the call, so the rig, whose
  // constructor sets that clock, must exist first. The record needs its Bounty part.
  static void Dig(Message::MapObject& record) { record.Bounty()->ProBar(int32_t(TimeMod::Inst().GetServerTime()) + 4); }
  static Record Flag(int64_t id = kFlag) {
    auto record = KindsRig::Record(id);
    record->FamousCityFlag(Message::MapObjectFamousCityFlag::New());
    record->FamousCityFlag()->AllianceId(5);
    record->FamousCityFlag()->State(2);
    return record;
  }
  static Record Tower(int64_t id = kTower) {
    auto record = KindsRig::Record(id);
    record->WormTower(Message::MapObjectWormTower::New());
    record->WormTower()->ActId(1);
    record->WormTower()->AllianceId(5);
    return record;
  }
  static Record Vortex(int64_t id = kVortex) {
    auto record = KindsRig::Record(id);
    record->WormVortex(Message::MapObjectWormVortex::New());
    record->WormVortex()->ActId(1);
    record->WormVortex()->AllianceId(5);
    return record;
  }
  // Starts at State 0; a test of a later state sets it on the record. TabId 1 is the one row of
  // Arsenal_Building.
  static Record Arsenal(int64_t id = kArsenal) {
    auto record = KindsRig::Record(id);
    record->ArsenalCity(Message::MapObjectArsenalCity::New());
    record->ArsenalCity()->TabId(1);
    record->ArsenalCity()->State(0);
    return record;
  }
  static Record Drop(int64_t id = kDrop) {
    auto record = KindsRig::Record(id);
    record->InstanceDrop(Message::MapObjectInstanceDrop::New());
    record->InstanceDrop()->TabId(1);
    record->InstanceDrop()->DropCnt(30);
    return record;
  }

  // None of these five names stands in kRows, so they must match the code that asks for them.
  // Birth.prefab, which kRows does name, comes with the rig.
  static KindsRig::Files Files() {
    KindsRig::Files files;
    for (std::string name : {"Eff_dashijie_baoxiangshanguang", "eff_cj_xzdzq11_qizi01", "eff_cj_xzdzq11_qizi02",
                             "eff_lianmeng_trail", "eff_lianmeng_trailbloom"})
      files.push_back({"events/" + name + ".prefab", "{}"});
    return files;
  }

  // In Worm_Para, row 1 has two different models, 101 and 201, so a switch between them can be
  // seen, while row 2 has 301 for both. Camp 2020 has no CampModelId, which gives a test the case
  // of a camp without one.
  static constexpr const char* kRows = R"({
    "Mercenary_Camp": [{"id": 1, "CampModelId": 101}, {"id": 2020}],
    "LodUIControl": [{"id": 43, "showViewlod": 2}],
    "FamousCity_Param": [{"id": 1, "FlagModelID": 201}],
    "Worm_Para": [{"id": 1, "TowerModel": 101, "P2RedayModel": 201}, {"id": 2, "TowerModel": 301, "P2RedayModel": 301}],
    "Arsenal_Building": [{"id": 1, "model": 401, "protect": 3, "bing_model": 401, "bing_size": [5, 1]}],
    "Common_Params": [{"id": 8101, "ParameterName": "Mercenary_Dig_boxtime", "ParameterValue": "2"},
                      {"id": 8102, "ParameterName": "Mercenary_Dig_QualityEffect", "ParameterValue": "Birth.prefab"}]})";
};

}  // namespace SlgGame
