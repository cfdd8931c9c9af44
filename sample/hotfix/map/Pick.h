#pragma once
#include "host/base/Math.h"

namespace SlgGame {
class ObjectDataBase;
}

namespace SlgGame::Hotfix {

// Also one that only this client knows.
ObjectDataBase* FindOnMap(int64_t id);
// What lies at that point of the screen; none where that is open land.
ObjectDataBase* Pick(host::Vec2 point, bool armies = true);

}  // namespace SlgGame::Hotfix
