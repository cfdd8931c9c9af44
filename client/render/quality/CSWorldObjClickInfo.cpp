/*
 * Registers the click component and lists its three fields by name.
 */
#include "render/quality/CSWorldObjClickInfo.h"

namespace SlgGame::World {

REGISTER(CSWorldObjClickInfo);

void CSWorldObjClickInfo::Fields(host::FieldList& f) {
  f("dataType", dataType);
  f("dataId", dataId);
  f("dataId2", dataId2);
}

}  // namespace SlgGame::World
