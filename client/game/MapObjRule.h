#pragma once
#include <cstdint>
#include <string>

namespace SlgGame {

// What the client takes an object of the world map for.
enum class eMapObjType : int32_t {
  Invalid = 0,
  Castle = 100,
  March = 200,
  Army = 201,
  Assemble = 203,
  Hero = 204,
  Rally = 206,
  Reward = 207,
  ResMine = 300,
  Monster = 400,
  InsEnemy = 404,
  Drop = 600,
  AllianceBuilding = 700,
  AllianceFlag = 701,
  AllianceRes = 702,
  AllianceFortress = 703,
  AllianceMapRes = 704,
  AllianceMapTrap = 705,
  LeagueDuelBuild = 800,
  LeagueDuelDrop = 801,
  MapModel = 892,
  MapModel_Monster = 893,
  City = 900,
  CityFlag = 901,
  MapAssistMark = 1001,
  MapLine = 1002,
  CityTerritory = 1003,
  MapSpace = 1004,
  MapSubArea = 1007,
  MapRescue = 1009,
  MapAllianceMark = 1010,
  CreateSeat = 1101,
  MapWormTower = 1200,
  MapWormVortex = 1201,
  BattleArmy = 1300,
  ClientEmptyObject = 1400,
  MarchLine = 1500,
  Bounty = 2100
};
std::string NameOf(eMapObjType type);  // its number where it has no name

class ObjectDataBase;
enum class eStrongholdType : int32_t;

// Ids of map objects carry the server's type of the object.
struct MapObjRule {
  static constexpr int32_t Server_ObjectType_Castle = 1, Server_ObjectType_March = 2, Server_ObjectType_ResMine = 3,
                           Server_ObjectType_Monster = 4, Server_ObjectType_Drop = 6, Server_ObjectType_BarbarianFortress = 8,
                           Server_ObjectType_Treasure = 9, Server_ObjectType_MapAllianceTrap = 10,
                           Server_ObjectType_Lighthouse = 11, Server_ObjectType_City = 14, Server_ObjectType_CityFlag = 15,
                           Server_ObjectType_Cave = 17, Server_ObjectType_BarbarianCamp = 18, Server_ObjectType_AlncBuildNew = 19,
                           Server_ObjectType_Bounty = 21, Server_ObjectType_AlncBuildRes = 23, Server_ObjectType_RtsMonster = 24,
                           Server_ObjectType_RtsArmy = 25, Server_ObjectType_TreasureRelic = 26,
                           Server_ObjectType_CustomMonster = 27, Server_ObjectType_MarchLine = 28, Server_ObjectType_WormTower = 30,
                           Server_ObjectType_WormVortex = 31, Server_ObjectType_LeagueDuelBuild = 32,
                           Server_ObjectType_LeagueDuelDrop = 33;
  static constexpr int32_t Server_ObjectType_Lighthouse_MinRange = 100'000, Server_ObjectType_Lighthouse_MaxRange = 199'990;
  static constexpr int32_t Server_ObjectType_MapAlncRes_MinRange = 16'000'000, Server_ObjectType_MapAlncRes_MaxRange = 16'999'999;

  static int32_t ToServerObjTypeDefine(int64_t id) { return int32_t(id % 10'000'000 / 100'000); }
  static eMapObjType ToClientObjType(int64_t id) { return OfServerType(ToServerObjTypeDefine(id)); }
  static eMapObjType OfServerType(int32_t type);
  // Logs, and answers Invalid, for what is neither a city nor an alliance's resource point.
  static eMapObjType StrongholdTypeToClientObjType(eStrongholdType type);
  // The row of March_TargetSelectDisPlay for a march to it: its type, and for a monster its monster type on top.
  static int32_t ToMarch_TargetSelectDisPlayType(const ObjectDataBase* obj);
  // No id tells the buildings of a city apart, so an army keeps its target there as anywhere.
  static bool IsCenterCity(int64_t id) { return false; }
  static bool IsArcherTower(int64_t id) { return false; }
};

}  // namespace SlgGame
