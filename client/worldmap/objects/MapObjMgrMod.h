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
};

}  // namespace SlgGame
