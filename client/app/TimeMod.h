#pragma once
#include <cstdint>

namespace SlgGame {

// The game server's clock.
struct TimeMod {
  static TimeMod& Inst();
  bool HasSyncServerTime = false;
  int64_t GetServerTimeMS() const;
};

}  // namespace SlgGame
