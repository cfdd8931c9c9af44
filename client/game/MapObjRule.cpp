#include "game/MapObjRule.h"

namespace SlgGame {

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
