/*
 * Makes the one shared instance on first use, which C++ keeps to a single construction even across
 * threads.
 */
#include "worldmap/objects/MapObjMgrMod.h"

namespace SlgGame {

MapObjMgrMod& MapObjMgrMod::Inst() {
  static MapObjMgrMod inst;
  return inst;
}

}  // namespace SlgGame
