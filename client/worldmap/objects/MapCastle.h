#pragma once
#include "host/base/Math.h"

namespace SlgGame {

// A player's castle on the world map.
class MapCastle {
 public:
  static MapCastle* MyCastle;  // none before the player has one
  int64_t id = 0;
  int Level = 0;
  host::Vec3 Position{0};
  host::Color OwnerColor{1, 1, 1, 1};

  host::Color GetColor() const { return OwnerColor; }
};

}  // namespace SlgGame
