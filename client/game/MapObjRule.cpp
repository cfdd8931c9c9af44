#include "game/MapObjRule.h"

namespace SlgGame {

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
    case MapSpace: return "MapSpace";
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

eMapObjType MapObjRule::ToClientObjType(int64_t id) {
  using enum eMapObjType;
  switch (ToServerObjTypeDefine(id)) {
    case 1: return Castle;
    case 2: return March;
    case 3: return ResMine;
    case 4: return Monster;
    case 6: return Drop;
    case 10: return AllianceMapTrap;
    case 14: return City;
    case 19: return AllianceBuilding;
    case 21: return Bounty;
    case 23: return AllianceMapRes;
    case 30: return MapWormTower;
    case 31: return MapWormVortex;
    case 32: return LeagueDuelBuild;
    case 33: return LeagueDuelDrop;
    default: return Invalid;
  }
}

}  // namespace SlgGame
