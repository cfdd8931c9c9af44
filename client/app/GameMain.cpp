#include "app/GameMain.h"

#include "host/objects/Loop.h"

namespace SlgGame {

void GameMain::GameQuit() { host::Application::Quit(); }

}  // namespace SlgGame
