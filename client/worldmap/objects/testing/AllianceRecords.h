/*
 * Supplies the fixed data with which a test puts alliance buildings and traps on the map. Files
 * and kRows are meant for the rig's constructor, while Building and Trap make one record per call.
 * They are tied together by ids and names: a BuildId stands in both Alliance_Build and
 * Alliance_Build_Show, whose ModelId 700 is the Model_Map row of Post.prefab, one of the files. A
 * change to one of these has to be made in all the places that name it.
 */
#pragma once
// Models, rows and records of an alliance's buildings and traps, for a KindsRig.
#include "worldmap/objects/testing/KindsRig.h"

namespace SlgGame {

struct AllianceRecords {
  static constexpr int64_t kBuilding = 1'900'001, kTrap = 1'000'001, kAlliance = 7;
  // Each equals an id in the building rows below. The fields 31 to 34 carry Para4 1 to 4 in this
  // order.
  static constexpr int32_t kFortress = 1, kFlag = 2, kOre = 31, kFood = 32, kWood = 33, kCrystal = 34;

  // Pass one of the build ids above, as other ids have no row here. Each nested message is set
  // with New before it is filled through its getter. Hp equals MaxHp, so a test of damage has to
  // lower it.
  static Message::Held<Message::MapObject> Building(int32_t buildId, int64_t id = kBuilding) {
    auto record = KindsRig::Record(id, 1, 1);
    record->AllianceBuilding(Message::MapObjectAllianceBuilding::New());
    auto& building = *record->AllianceBuilding();
    building.BuildId(buildId);
    building.Hp(100);
    building.MaxHp(100);
    building.AlncSimple(Message::AllianceSimpleMsg::New());
    building.AlncSimple()->AllianceId(kAlliance);
    return record;
  }
  // State 1 is a model, 2 an army.
  static Message::Held<Message::MapObject> Trap(int32_t state, int64_t id = kTrap) {
    auto record = KindsRig::Record(id);
    record->AllianceTrap(Message::MapObjectAllianceTrap::New());
    // The two Alliance_Boss_Main rows differ by State: 1 has ModelId 700 and size 3 x 4, 2 has
    // MonsterId 101 and size 5 x 6, so the size alone tells which row was taken.
    record->AllianceTrap()->State(state);
    return record;
  }

  static KindsRig::Files Files() {
    KindsRig::Files files{
        {"alliance/Post.prefab", R"({"components": {"MeshFilter": {}, "MeshRenderer": {"materials": ["Stone.mat"]},
                              "SlgGame.MapModelSetting": {"MeshRenderer": ""}}, "children": [{"name": "effect"}, {"name": "flag",
                              "children": [{"name": "Cloth", "components": {"MeshFilter": {}, "MeshRenderer": {"materials": ["Stone.mat"]}}}]}]})"},
        {"alliance/Scaffold.prefab", "{}"},
        {"alliance/Border.prefab", R"({"components": {"LineRenderer": {}}})"}};
    // These names stand in no row of kRows, so they must match the code that asks for them. An
    // empty object serves as the prefab.
    for (std::string name :
         {"eff_sj_baohuzhao", "Eff_scene_nongchang_on", "Eff_scene_famuchang_on", "Eff_scene_shuijingkuangchang_01"})
      files.push_back({"alliance/" + name + ".prefab", "{}"});
    return files;
  }

  // These join the rig's own rows, on which they lean for LodUI_id 101 and MonsterId 101, so new
  // ids must be free there too. The weights differ, 3, 0.5, 1.5 and 4 for ore, food, wood and
  // crystal, so a mix-up shows in the result. Of the four fields, 31 alone has an Animation, and
  // it has no AnimationScale.
  static constexpr const char* kRows = R"({
    "Model_Map": [{"id": 700, "ResName": "Post.prefab", "ModelScale": 1, "ModelSize": [2, 3], "LodUI_id": 101}],
    "Alliance_Build": [
      {"id": 1, "BuildingType": 1, "TerritoryRange": [5, 6]}, {"id": 2, "BuildingType": 2, "TerritoryRange": [5, 6]},
      {"id": 31, "BuildingType": 3, "Para4": "1"}, {"id": 32, "BuildingType": 3, "Para4": "2"},
      {"id": 33, "BuildingType": 3, "Para4": "3"}, {"id": 34, "BuildingType": 3, "Para4": "4"}],
    "Alliance_Build_Show": [
      {"id": 1, "BuildingName": "fort", "ModelId": 700, "Animation": "Scaffold", "AnimationScale": 1}, {"id": 2, "BuildingName": "flag", "ModelId": 700, "Animation": "Scaffold", "AnimationScale": 1},
      {"id": 31, "BuildingName": "field", "ModelId": 700, "Animation": "Scaffold"}, {"id": 32, "BuildingName": "field", "ModelId": 700}, {"id": 33, "BuildingName": "field", "ModelId": 700}, {"id": 34, "BuildingName": "field", "ModelId": 700}],
    "Alliance_Boss_Main": [{"id": 1, "Name": "trap", "State": 1, "ModelId": 700, "Size": [3, 4]},
                           {"id": 2, "Name": "trap", "State": 2, "MonsterId": 101, "Size": [5, 6], "FacsLockRotation": 90, "StwichAnim": "rise"}],
    "Common_Params": [{"id": 7001, "ParameterName": "BuildingAnimation", "ParameterValue": "0.25#0.5#0.75"},
                      {"id": 7002, "ParameterName": "QizhiEffectScale", "ParameterValue": "2"},
                      {"id": 7004, "ParameterName": "YaosaiEffectScale", "ParameterValue": "1"},
                      {"id": 7005, "ParameterName": "ResOreWeight", "ParameterValue": "3"},
                      {"id": 7006, "ParameterName": "ResFoodWeight", "ParameterValue": "0.5"},
                      {"id": 7007, "ParameterName": "ResCrystalWeight", "ParameterValue": "4"},
                      {"id": 7003, "ParameterName": "ResWoodWeight", "ParameterValue": "1.5"}]})";
};

}  // namespace SlgGame
