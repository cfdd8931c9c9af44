#pragma once
#include "host/base/Action.h"

namespace ZarnThird {

struct SDKUtils {
  // Whether the publisher's SDK takes the device for an emulator. Empty until the SDK is there.
  static Func<bool> SDKIsSimulator;
};

}  // namespace ZarnThird
