/*
 * Holds constant table rows and the prefabs they name, so that a test of cities needs no real game
 * data. Files and kRows belong together and are meant for the rig's constructor. The four cities
 * and both resource points share model 1, City.prefab, so they differ by their rows and not by
 * their looks. Some references lead out to the rig's own rows, such as FlagModelID 201.
 */
#pragma once
// Models and rows for a KindsRig whose map has a famous city at the camera, the royal centre and two towers beside it, and a
// resource point.
#include "worldmap/objects/testing/KindsRig.h"

namespace SlgGame {

struct CityTables {
  // Ids of FamousCity_Main rows. The centre lies 800 from the town along the first coordinate, and
  // the towers 500 to either side of it along the second.
  static constexpr int32_t kTown = 5, kCentre = 7001, kTower = 8003, kOddTower = 8007;
  static constexpr int64_t kPoint = 2'300'001;

  // The child names are referred to elsewhere: Gate by AttackList and by ColliderName in
  // MapPos_City_Building, Top by the bind points, where CustomBindPoint lists it twice. Rename
  // them together.
  static KindsRig::Files Files() {
    KindsRig::Files files{{"c/City.prefab", R"({"components": {"MeshFilter": {}, "MeshRenderer": {"materials": ["Stone.mat"]},
        "TweenShaderFloatProperty": {"enabled": false, "propertyName": "_Glow", "startValue": 0, "endValue": 1},
        "SlgGame.MapModelSetting": {"CityMeshRenderer": [{"MeshRenderer": ""}], "AttackList": ["Gate"]},
        "SlgGame.MapCityModelSetting": {"tween": [""], "FlyScoreBindPoint": ["Top"], "CustomBindPoint": ["Top", "Top"]}},
        "children": [{"name": "Top"}, {"name": "Gate", "components": {"BoxCollider": {"size": [1, 3, 2]}}}]})"}};
    // Burst to Mark are named by rows below; the names that begin with eff_ are in no row and must
    // match the code that asks for them.
    for (std::string name :
         {"eff_mc_baohuzhao", "eff_mc_baohuzhao01", "eff_mc_baohuzhao_low", "eff_mc_baohuzhao01_low", "Burst", "Glow", "Plinth",
          "Belt1", "Belt2", "Belt3", "Sword", "Mark", "eff_mc_attacktrail03", "eff_mc_attackhit03"})
      files.push_back({"c/" + name + ".prefab", "{}"});
    return files;
  }

  // The Areaid values 5 and 7 have their rows in MapPos_FamousCity, while the towers have no
  // Areaid. The second resource point has ResourcesType 9, an id that Alliance_map_resource lacks
  // here, in contrast to the first with 1. BigRobotStripe joins three prefabs with #.
  static constexpr const char* kRows = R"({
    "FamousCity_Main": [
      {"id": 5, "Name": "town", "Areaid": 5, "Level": 1, "CityModel": 1, "BuildingArea": [4, 4], "RavagesofWar": [10], "RealCityPos": [50000, 50000]},
      {"id": 7001, "Name": "centre", "Areaid": 7, "Level": 7, "buildingType": 2, "CityModel": 1, "BuildingArea": [4, 4], "RealCityPos": [50800, 50000]},
      {"id": 8003, "Name": "tower", "Level": 8, "buildingType": 3, "CityModel": 1, "BuildingArea": [2, 2], "RealCityPos": [50800, 50500]},
      {"id": 8007, "Name": "tower", "Level": 8, "buildingType": 3, "CityModel": 1, "BuildingArea": [2, 2], "RealCityPos": [50800, 49500]}],
    "MapPos_FamousCity": [{"id": 5, "CityType": 1}, {"id": 7, "CityType": 7}],
    "FamousCity_Param": [{"id": 1, "FlagModelID": 201, "CityModelBlink": "Burst.prefab", "CityModelLight": "Glow.prefab", "Pedestal": "Plinth.prefab",
      "LowPedestal": "Plinth.prefab", "BigRobotStripe": "Belt1.prefab#Belt2.prefab#Belt3.prefab", "BigSwordEffect": "Sword.prefab"}],
    "RoyalCity_Param": [{"id": 1, "EnergyTowerFirstFireTime": 1}],
    "Activity_FamousCity": [{"id": 1, "Stage": 1, "CityLevelUnlock": [1, 2]}],
    "Model_Map": [{"id": 1, "ResName": "City.prefab", "ModelScale": 1, "ModelSize": [3, 3], "LodUI_id": 1}],
    "LodUIControl": [{"id": 1, "showViewlod": 3}],
    "MapPos_AllianceResource": [{"id": 2300001, "ModelID": 1, "ResourcesType": 1, "Position": [495.2, 105, 500.2]},
                                {"id": 2300002, "ModelID": 1, "ResourcesType": 9, "Position": [490, 105, 500]}],
    "Alliance_map_resource": [{"id": 1, "Name": "farm", "Production": 1500}],
    "MapPos_City_Building": [{"id": 77, "ColliderName": "Gate", "Position": [500, 0, 498], "BattlePointPos": ["1|0|0", "5|0|0"]}],
    "Common_Params": [{"id": 1, "ParameterName": "Mercenary_CityBattle_eff", "ParameterValue": "Mark.prefab"},
                      {"id": 2, "ParameterName": "ChengshiEffectScale", "ParameterValue": "1"}]})";
};

}  // namespace SlgGame
