#pragma once
#include <string>

#include "host/base/Math.h"
#include "worldmap/objects/heads/EHeadUIType.h"

namespace SlgGame {

class ObjectDataBase;

struct MapUIProxyShared {
  // A number over an object that was hit. A type that BattleUIMod doesn't know goes to the hot-update half.
  static void PopUp3DHead(ObjectDataBase* objData, EHeadUIType type, const host::Vec3& pos, const std::string& value,
                          int frequency = 0);
};

}  // namespace SlgGame
