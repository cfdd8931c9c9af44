#pragma once
#include <string>

#include "host/base/Action.h"

namespace ZarnThird {

struct SDKUtils {
  // Whether the publisher's SDK takes the device for an emulator. Empty until the SDK is there.
  static Func<bool> SDKIsSimulator;
  // The publisher's number for this service, and the player's region. Empty until the SDK is there.
  static Func<std::string> SDKGetServiceId, SDKGetLocaleId;
};

}  // namespace ZarnThird
