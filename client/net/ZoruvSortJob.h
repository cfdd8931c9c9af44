#pragma once
#include <cstdint>

#include "protocol/worldmap/MessageBase.h"

namespace SlgGame::Message {
class MapObject;
}

namespace VlkGame {

struct ZoruvSortJob {
  // Nearest to the centre first, in whole map units; objects without a place come last.
  static void Execute(const SlgGame::Message::List<SlgGame::Message::MapObject*>& objects, int32_t centerX, int32_t centerY);
};

}  // namespace VlkGame
