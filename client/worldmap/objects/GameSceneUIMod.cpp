/*
 * Gives out one shared module, which the first call of Inst creates.
 */
#include "worldmap/objects/GameSceneUIMod.h"

namespace SlgGame {

GameSceneUIMod& GameSceneUIMod::Inst() {
  static auto* inst = new GameSceneUIMod;
  return *inst;
}

}  // namespace SlgGame
