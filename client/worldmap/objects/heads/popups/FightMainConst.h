#pragma once

namespace SlgGame {

// Battles set the power and the time of a round from their parameters.
struct FightMainConst {
  static float MIN_BATTLE_DAMAGE_RANDOM_OFFSET, MAX_BATTLE_DAMAGE_RANDOM_OFFSET, MAX_POWER;
  static float ROUNDTIME, SKILLEFFECTTIME;  // seconds
};

}  // namespace SlgGame
