#pragma once
#include <cstdint>

namespace SlgGame {

// What a content listens to: a broadcast reaches those whose flags share a bit with its mask.
struct ContentFlags {
  static constexpr uint32_t FocusMoveCityCollider = 1, FocusLod = 2, MonsterAI = 4, NpcAI = 8, FocusAllianceBuildingCollider = 16,
                            FocusLOD3UIToggle = 32, Terrain = 64, AllianceTrap = 128;
  static constexpr int32_t FlagsCount = 7;
};

}  // namespace SlgGame
