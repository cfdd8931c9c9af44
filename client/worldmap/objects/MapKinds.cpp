#include "worldmap/objects/MapKinds.h"

#include <map>

namespace SlgGame {

MapKinds::Kind& MapKinds::Get(eMapObjType type) {
  static std::map<eMapObjType, Kind> kinds;
  return kinds[type];
}

}  // namespace SlgGame
