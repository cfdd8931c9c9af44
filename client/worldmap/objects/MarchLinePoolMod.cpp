/*
 * Creates the module on the first call and never deletes it.
 */
#include "worldmap/objects/MarchLinePoolMod.h"

namespace SlgGame {

MarchLinePoolMod& MarchLinePoolMod::Inst() {
  static auto* inst = new MarchLinePoolMod;
  return *inst;
}

}  // namespace SlgGame
