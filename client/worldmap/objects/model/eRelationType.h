#pragma once
#include <cstdint>

namespace SlgGame {

// How a map object stands to the player.
enum class eRelationType : int32_t { None, My, Ally, Other, Enemy };

}  // namespace SlgGame
