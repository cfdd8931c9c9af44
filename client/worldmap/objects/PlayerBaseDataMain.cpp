/*
 * Makes the one shared record on first use and keeps it.
 */
#include "worldmap/objects/PlayerBaseDataMain.h"

namespace SlgGame {

PlayerBaseDataMain& PlayerBaseDataMain::Inst() {
  static auto* inst = new PlayerBaseDataMain;
  return *inst;
}

}  // namespace SlgGame
