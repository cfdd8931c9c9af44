/*
 * Keeps the table inside a function, so that static registrations in other files find it built,
 * whatever their order.
 */
#include "worldmap/objects/MapKinds.h"

namespace SlgGame {

std::map<eMapObjType, MapKinds::Kind>& MapKinds::All() {
  static std::map<eMapObjType, Kind> kinds;
  return kinds;
}

}  // namespace SlgGame
