/*
 * Builds the module when first asked for and never frees it.
 */
#include "worldmap/objects/TerritoryMod.h"

namespace SlgGame {

TerritoryMod& TerritoryMod::Inst() {
  static auto* inst = new TerritoryMod;
  return *inst;
}

}  // namespace SlgGame
