#pragma once

namespace SlgGame {

// What the game as a whole is doing.
struct GameState {
  static constexpr int NONE = 0, RESTART = 5, RESSYNC = 10, PreLOADING = 15, LOADING = 20, LOGIN = 30, CREATE_ROLE = 40,
                       ENTERING_MAP = 45, NORMAL = 50, RECONNECT = 60, QUIT = 90;
  static int CurrentState;
};

}  // namespace SlgGame
