#include "worldmap/objects/MapModMain.h"

namespace SlgGame {

MapModMain& MapModMain::Inst() {
  static auto* inst = new MapModMain;
  return *inst;
}

}  // namespace SlgGame
