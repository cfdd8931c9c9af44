#pragma once
#include <cstdint>

#include "host/base/Clock.h"

namespace Tessaly::Net {

// Stands at zero until started; any thread may read the clock under it.
class Stopwatch {
 public:
  bool Running() const { return start_ >= 0; }
  void Restart() { start_ = host::Clock::RealTimeNow(); }
  void Reset() { start_ = -1; }
  double Elapsed() const { return Running() ? (host::Clock::RealTimeNow() - start_) * 1000 : 0; }  // ms
  // True when it runs and has run at least that long.
  bool Reached(int64_t milliseconds) const { return Running() && Elapsed() >= double(milliseconds); }

 private:
  double start_ = -1;
};

}  // namespace Tessaly::Net
