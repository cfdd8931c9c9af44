/*
 * Gives the turning rate, renewed once updateInterval has passed since the last reading, and zero
 * while absent or off.
 */
#include "host/device/Gyroscope.h"

#include "host/base/Clock.h"

namespace host {

Gyroscope& Gyroscope::Current() {
  static Gyroscope gyroscope;
  return gyroscope;
}

Vec3 Gyroscope::RotationRateUnbiased() {
  if (!present || !enabled) return Vec3(0);
  if (double now = Clock::RealTime(); std::abs(now - readAt_) >= updateInterval) {
    reading_ = rate;
    readAt_ = now;
  }
  return reading_;
}

}  // namespace host
