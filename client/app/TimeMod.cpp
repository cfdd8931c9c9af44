/*
 * Answers for the server's time with the device's own UTC clock.
 */
#include "app/TimeMod.h"

#include "host/base/Clock.h"

namespace SlgGame {

TimeMod& TimeMod::Inst() {
  static TimeMod inst;
  return inst;
}

int64_t TimeMod::GetServerTimeMS() const { return host::Clock::UtcMilliseconds(); }

}  // namespace SlgGame
