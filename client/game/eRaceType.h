/*
 * Numbers the races 1 to 5, between None and Max.
 */
#pragma once
#include <cstdint>

namespace SlgGame {

enum class eRaceType : int32_t { None, Human, Elf, Orc, Undead, Dragonborn, Max };

}  // namespace SlgGame
