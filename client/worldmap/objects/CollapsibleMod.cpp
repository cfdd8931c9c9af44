/*
 * Builds the module on first use and gives each caller the same object.
 */
#include "worldmap/objects/CollapsibleMod.h"

namespace SlgGame::Collapsiable {

CollapsibleMod& CollapsibleMod::Inst() {
  static auto* inst = new CollapsibleMod;
  return *inst;
}

}  // namespace SlgGame::Collapsiable
