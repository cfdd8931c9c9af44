/*
 * Holds the game's one shared state value, NONE until another is set.
 */
#include "app/GameState.h"

namespace SlgGame {

int GameState::CurrentState = GameState::NONE;

}  // namespace SlgGame
