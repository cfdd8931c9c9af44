#pragma once
#include <cstdint>

namespace SlgGame {

enum class eOpState : int32_t {
  None = 0,
  Normal = 1,
  MoveCity = 2,
  MoveArmy = 3,
  MoveHomeBuilding = 4,
  InHome = 5,
  SelectAllArmy = 8,
  AllianceBuilding = 16,
  AllianceTrap = 17,
  CommonBuilding = 22,
};

// What the player's fingers do on the map at present. The hot-update half sets it.
struct OpStateMain {
  static eOpState CurrentState;
  static int64_t SelectedMapArmyId;
};

}  // namespace SlgGame
