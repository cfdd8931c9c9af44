#pragma once
#include <atomic>
#include <cstdint>

namespace SlgGame {

// The objects of the world map that the client knows.
class MapObjMgrMod {
 public:
  static MapObjMgrMod& Inst();

  // The latest request for what is in view: its number and its centre in whole units. The connection's thread reads
  // them, to put the answer in order.
  std::atomic<int32_t> _requestingSerialNum{1}, RequestXPos{0}, RequestYPos{0};
  // The highest request at map level 2 whose answer is complete. The map hides objects that only an older one confirmed.
  int32_t LastCompleteSerialNumInLod2 = 0;
};

}  // namespace SlgGame
