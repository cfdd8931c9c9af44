#pragma once
#include <string>

#include "game/eRaceType.h"

namespace SlgGame {

class MapCastle;

// What the world map knows of the player.
class PlayerBaseDataMain {
 public:
  static PlayerBaseDataMain& Inst();

  eRaceType RaceType = eRaceType::None;
  MapCastle* MyCastle = nullptr;
  std::string MapConfID;  // the row of the map that he is on
};

}  // namespace SlgGame
