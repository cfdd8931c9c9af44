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
  MapSpace = 1004,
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

// Ids of map objects carry the server's type of the object.
struct MapObjRule {
  static int32_t ToServerObjTypeDefine(int64_t id) { return int32_t(id % 10'000'000 / 100'000); }
  static eMapObjType ToClientObjType(int64_t id);
};

}  // namespace SlgGame
