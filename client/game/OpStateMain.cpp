/*
 * Defines the shared state of map input and hands AtRestart a function that puts both starting
 * values back.
 */
#include "game/OpStateMain.h"

#include "engine/core/AtRestart.h"

namespace SlgGame {

eOpState OpStateMain::CurrentState = eOpState::None;
int64_t OpStateMain::SelectedMapArmyId = 0;
static const VlkGame::AtRestart renewOpState([] {
  OpStateMain::CurrentState = eOpState::None;
  OpStateMain::SelectedMapArmyId = 0;
});

}  // namespace SlgGame
