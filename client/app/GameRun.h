#pragma once
#include <memory>

namespace host::entities {
class World;
}

namespace SlgGame {

// The game from its first scene object to the end of everything that it made. Once a program. Windows, and the phone that
// the game runs on, stand longer.
class GameRun {
 public:
  GameRun();  // throws where the package has no start-up object
  ~GameRun();
  GameRun(const GameRun&) = delete;

 private:
  std::unique_ptr<host::entities::World> world_;  // the default one; it outlasts restarts
};

}  // namespace SlgGame
