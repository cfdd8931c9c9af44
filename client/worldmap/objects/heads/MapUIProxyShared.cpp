/*
 * Tries BattleUIMod first for the pop-up; when that returns false, the same arguments go to the
 * MapMainFix hook, with the type as an int.
 */
#include "worldmap/objects/heads/MapUIProxyShared.h"

#include "worldmap/objects/heads/popups/BattleUIMod.h"
#include "worldmap/objects/hooks/MapMainFix.h"

namespace SlgGame {

void MapUIProxyShared::PopUp3DHead(ObjectDataBase* objData, EHeadUIType type, const host::Vec3& pos, const std::string& value,
                                   int frequency) {
  if (!BattleUIMod::Inst().PopUp3DHead(objData, type, pos, value, frequency))
    MapMainFix::PopUp3DHead(objData, int(type), pos, value, frequency);
}

}  // namespace SlgGame
