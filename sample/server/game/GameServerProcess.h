/*
 * Ties the shared `ServerProcess` to the name "game_server".
 */
#pragma once
#include "sample/server/ServerProcess.h"

namespace sample {

struct GameServer : ServerProcess {
  GameServer() : ServerProcess("game_server") {}
};

}  // namespace sample
