/*
 * Translates the server's object types and the stronghold types into the client's own map object
 * types, and gives those as text. The functions keep no state. An object's id reaches OfServerType
 * through ToClientObjType, which first cuts the server's type out of the id. What has no
 * counterpart ends as Invalid, so callers must be ready for that answer.
 */
#include "game/MapObjRule.h"

#include "engine/core/D.h"
#include "game/eStrongholdType.h"

namespace SlgGame {

// Has no default case, so a compiler that checks switches can point at a new enumerator without a
// name. Values outside the list, such as 202, leave the switch and come out as digits.
std::string NameOf(eMapObjType type) {
  using enum eMapObjType;
  switch (type) {
    case Invalid: return "Invalid";
    case Castle: return "Castle";
    case March: return "March";
    case Army: return "Army";
    case Assemble: return "Assemble";
    case Hero: return "Hero";
    case Rally: return "Rally";
    case Reward: return "Reward";
    case ResMine: return "ResMine";
    case Monster: return "Monster";
    case InsEnemy: return "InsEnemy";
    case Drop: return "Drop";
    case AllianceBuilding: return "AllianceBuilding";
    case AllianceFlag: return "AllianceFlag";
    case AllianceRes: return "AllianceRes";
    case AllianceFortress: return "AllianceFortress";
    case AllianceMapRes: return "AllianceMapRes";
    case AllianceMapTrap: return "AllianceMapTrap";
    case LeagueDuelBuild: return "LeagueDuelBuild";
    case LeagueDuelDrop: return "LeagueDuelDrop";
    case MapModel: return "MapModel";
    case MapModel_Monster: return "MapModel_Monster";
    case City: return "City";
    case CityFlag: return "CityFlag";
    case MapAssistMark: return "MapAssistMark";
    case MapLine: return "MapLine";
    case CityTerritory: return "CityTerritory";
    case MapSpace: return "MapSpace";
    case MapSubArea: return "MapSubArea";
    case MapRescue: return "MapRescue";
    case MapAllianceMark: return "MapAllianceMark";
    case CreateSeat: return "CreateSeat";
    case MapWormTower: return "MapWormTower";
    case MapWormVortex: return "MapWormVortex";
    case BattleArmy: return "BattleArmy";
    case ClientEmptyObject: return "ClientEmptyObject";
    case MarchLine: return "MarchLine";
    case Bounty: return "Bounty";
  }
  return std::to_string(int32_t(type));
}

// The two numberings are unrelated, so a cast won't do: id 31412345 leaves 1412345, divided by
// 100000 gives 14, the server's City, which is 900 for the client.
eMapObjType MapObjRule::OfServerType(int32_t type) {
  using enum eMapObjType;
  switch (type) {
    case Server_ObjectType_Castle: return Castle;
    case Server_ObjectType_March: return March;
    case Server_ObjectType_ResMine: return ResMine;
    case Server_ObjectType_Monster: return Monster;
    case Server_ObjectType_Drop: return Drop;
    case Server_ObjectType_MapAllianceTrap: return AllianceMapTrap;
    case Server_ObjectType_City: return City;
    // The whole server type becomes AllianceBuilding; AllianceFlag, AllianceRes and
    // AllianceFortress never come from here.
    case Server_ObjectType_AlncBuildNew: return AllianceBuilding;
    case Server_ObjectType_Bounty: return Bounty;
    case Server_ObjectType_AlncBuildRes: return AllianceMapRes;
    case Server_ObjectType_WormTower: return MapWormTower;
    case Server_ObjectType_WormVortex: return MapWormVortex;
    case Server_ObjectType_LeagueDuelBuild: return LeagueDuelBuild;
    case Server_ObjectType_LeagueDuelDrop: return LeagueDuelDrop;
    // Also takes server types that the header does name, such as Treasure and CityFlag, and
    // without a log.
    default: return Invalid;
  }
}

eMapObjType MapObjRule::StrongholdTypeToClientObjType(eStrongholdType type) {
  if (type == eStrongholdType::City) return eMapObjType::City;
  if (type == eStrongholdType::AllianceMapRes) return eMapObjType::AllianceMapRes;
  VlkGame::D::Error("MapObjRule::StrongholdTypeToClientObjType 未处理的eStrongholdType:{0}", int32_t(type));
  return eMapObjType::Invalid;
}

}  // namespace SlgGame
