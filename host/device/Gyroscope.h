#pragma once
#include "host/base/Math.h"

namespace host {

// How fast the device turns about its own axes, in radians a second. A desktop has none, unless a script gives it one.
class Gyroscope {
 public:
  static Gyroscope& Current();

  bool present = false, enabled = false;
  float updateInterval = 0;  // seconds that a reading stands
  Vec3 rate{0}, bias{0};     // the true turning, and what the sensor adds to it

  // Zero while it is off.
  Vec3 RotationRate() { return present && enabled ? RotationRateUnbiased() + bias : Vec3(0); }
  Vec3 RotationRateUnbiased();

 private:
  Vec3 reading_{0};
  double readAt_ = -1e9;
};

}  // namespace host
