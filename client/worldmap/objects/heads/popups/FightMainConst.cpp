/*
 * Sets the starting values of shared battle figures: a round of 2 seconds, a skill effect of 1.5,
 * the others zero.
 */
#include "worldmap/objects/heads/popups/FightMainConst.h"

namespace SlgGame {

float FightMainConst::MIN_BATTLE_DAMAGE_RANDOM_OFFSET = 0, FightMainConst::MAX_BATTLE_DAMAGE_RANDOM_OFFSET = 0;
float FightMainConst::MAX_POWER = 0, FightMainConst::ROUNDTIME = 2, FightMainConst::SKILLEFFECTTIME = 1.5f;

}  // namespace SlgGame
