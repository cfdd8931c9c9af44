/*
 * Creates the module when Inst is first called; later calls return the same object.
 */
#include "worldmap/objects/CollapsibleAnimationMod.h"

namespace SlgGame::Collapsiable {

CollapsibleAnimationMod& CollapsibleAnimationMod::Inst() {
  static auto* inst = new CollapsibleAnimationMod;
  return *inst;
}

}  // namespace SlgGame::Collapsiable
