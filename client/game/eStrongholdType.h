#pragma once
#include <cstdint>

namespace SlgGame {

// The kinds of what stands on the map by a table, numbered as the server numbers its objects.
enum class eStrongholdType : int32_t {
  MapBarbarianFortress = 8,
  MapTreasure = 9,
  Lighthouse = 11,
  Village = 12,
  Flying = 13,
  City = 14,
  MapCave = 17,
  MapBarbarianCamp = 18,
  AllianceMapRes = 19,
};

}  // namespace SlgGame
