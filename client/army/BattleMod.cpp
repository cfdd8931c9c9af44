#include "army/BattleMod.h"

namespace SlgGame {

BattleMod& BattleMod::Inst() {
  static auto* inst = new BattleMod;
  return *inst;
}

}  // namespace SlgGame
