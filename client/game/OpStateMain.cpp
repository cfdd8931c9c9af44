#include "game/OpStateMain.h"

SlgGame::eOpState SlgGame::OpStateMain::CurrentState = eOpState::None;
int64_t SlgGame::OpStateMain::SelectedMapArmyId = 0;
