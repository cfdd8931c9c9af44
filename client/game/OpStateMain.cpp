#include "game/OpStateMain.h"

SlgGame::eOpState SlgGame::OpStateMain::CurrentState = eOpState::None;
