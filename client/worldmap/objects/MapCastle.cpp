/*
 * Holds the shared castle pointer, which starts as null, so readers must check it.
 */
#include "worldmap/objects/MapCastle.h"

namespace SlgGame {
MapCastle* MapCastle::MyCastle = nullptr;
}  // namespace SlgGame
