/*
 * Measures the time between frames by the local wall clock and converts local ticks to universal
 * ones.
 */
#include "util/Timer.h"

#include "host/base/Clock.h"

namespace Utils {
namespace {
constexpr int64_t kTicksAMillisecond = 10'000, kTicksAMinute = 60'000 * kTicksAMillisecond;
constexpr int64_t kTicksAt1970 = 621'355'968'000'000'000;
}  // namespace

Timer& Timer::Inst() {
  static Timer timer;
  return timer;
}

void Timer::Run() {
  ++mFrames;
  int64_t now = CurTime();
  // The first call has no earlier reading, so both deltas stay 0.
  if (mLastTime > 0) {
    mDeltaTime = now - mLastTime;
    mDeltaTime2 = float(mDeltaTime) * 0.001f;
  }
  mLastTime = now;
}

int64_t Timer::CurTime() { return host::Clock::UtcMilliseconds() + host::Clock::LocalOffsetMinutes() * int64_t(60'000); }
int64_t Timer::Ticks() { return kTicksAt1970 + CurTime() * kTicksAMillisecond; }

int64_t Timer::ConvertToUniversalTime(int64_t ticks) {
  // The offset is looked up twice: for the local time taken as universal, then for the estimate
  // that gives.
  int64_t local = (ticks - kTicksAt1970) / kTicksAMillisecond;
  // Summer time may begin or end between the two readings.
  int offset = host::Clock::LocalOffsetMinutes(local - host::Clock::LocalOffsetMinutes(local) * int64_t(60'000));
  // Subtracted from the ticks themselves, which keeps fractions of a millisecond.
  return ticks - offset * kTicksAMinute;
}

}  // namespace Utils
