#pragma once
#include <cstdint>

namespace SlgGame {

// What the client takes an object of the world map for.
enum class eMapObjType : int32_t {
  Invalid = 0,
  Castle = 100,
  March = 200,
  ResMine = 300,
  Monster = 400,
  Drop = 600,
  AllianceBuilding = 700,
  AllianceMapRes = 704,
  AllianceMapTrap = 705,
  LeagueDuelBuild = 800,
  LeagueDuelDrop = 801,
  City = 900,
  MapWormTower = 1200,
  MapWormVortex = 1201,
  Bounty = 2100
};

// Ids of map objects carry the server's type of the object.
struct MapObjRule {
  static int32_t ToServerObjTypeDefine(int64_t id) { return int32_t(id % 10'000'000 / 100'000); }
  static eMapObjType ToClientObjType(int64_t id);
};

}  // namespace SlgGame
