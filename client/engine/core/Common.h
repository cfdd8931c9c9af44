#pragma once
#include "host/base/Action.h"

namespace VlkGame::Facade {

// Where the engine, the game and its hot-updated half meet without knowing each other.
struct Common {
  struct External {
    // Runs once, at the start of the application's next update. What is added while it runs waits for one frame more.
    // To run something only once, take it out before adding it.
    static Action<> NextFrameExecute;
  };
};

}  // namespace VlkGame::Facade
