#pragma once

namespace SlgGame {

struct GameMain {
  static void GameQuit();
};

}  // namespace SlgGame
