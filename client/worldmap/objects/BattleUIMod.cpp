/*
 * Makes the module on the first call of Inst and returns that same object afterwards.
 */
#include "worldmap/objects/BattleUIMod.h"

namespace SlgGame {

BattleUIMod& BattleUIMod::Inst() {
  static auto* inst = new BattleUIMod;
  return *inst;
}

}  // namespace SlgGame
